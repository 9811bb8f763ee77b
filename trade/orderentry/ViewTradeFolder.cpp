// The order folder as a trade view: the bucket tabs for the market of its group. Each main frame has its own tabs.
#include "app/MainFrameInterface.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "trade/bucket/BucketOrderMgr.h"
#include "trade/bucket/VeltBucketWnd.h"
#include "ui/trade/ViewFooter.h"

namespace {

constexpr UINT IDD_EMPTY_VIEW = 401;
constexpr UINT bucketsId = 6934;

// m_buckets stays empty until OnInitialUpdate has found both a main frame and the bucket manager,
// so the other methods test it first.
class CViewTradeFolder : public CViewStrategyBaseFooter {
public:
    CViewTradeFolder()
        : CViewStrategyBaseFooter(IDD_EMPTY_VIEW)
    {
    }

    void EnableDeal(cstr tsid, bool isOn) override
    {
        if (m_buckets)
            m_buckets->OnDealStateChanged(tsid, isOn);
    }

protected:
    void OnInitialUpdate() override
    {
        const IMainFrame* frame = GetVeltViewFace() ? GetVeltViewFace()->GetMainFrame(this) : nullptr;
        if (!frame || !GetBucketOrderMgr())
            return;
        // The frame number as text, such as "2" for frame 2, keeps the tabs of the main frames
        // apart.
        m_buckets.emplace(*GetBucketOrderMgr(), std::to_string(frame->GetFrameNo()), CVeltBucketWnd::Form::Embedded);
        m_buckets->Create(*this, bucketsId);
        // An earlier layout found no window to place, so it is repeated now that the bucket window
        // exists.
        RecalcLayout();
        m_buckets->ActivateMarket(GetVeltViewFace()->GetGroupKind());
    }

    void LayOutAboveFooter(CRect area) override
    {
        if (m_buckets)
            m_buckets->MoveWindow(area);
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    LRESULT OnTradeFrame(WPARAM code, LPARAM value)
    {
        // The bucket window answers in place of this view, and its result goes back to the sender.
        // Before it exists the answer is 0, which tells the sender that nothing was taken.
        return m_buckets ? m_buckets->SendMessage(WM_TRADE_FRAME, code, value) : 0;
    }

    std::optional<CVeltBucketWnd> m_buckets;
};

const MessageMap CViewTradeFolder::s_messages{&CViewStrategyBaseFooter::s_messages,
                                              {
                                                  {WM_TRADE_FRAME, &CViewTradeFolder::OnTradeFrame},
                                              }};

const MadeByName<CViewTradeFolder> byName{"CViewTradeFolder"};

}  // namespace
