// Shows a set of trade views where a page's address is "module://23?21", 21 being the number of the set.
#include "modules/trade/logic/DealMgr.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/VelDoc.h"
#include "trade/frame/TradeDesk.h"
#include "trade/frame/views/VeltViewWnd.h"

namespace {

constexpr UINT IDS_TRADE_TAB = 38230;    //  交易／帳務
constexpr UINT IDS_NOT_OFFERED = 20200;  // 本系統暫不提供此功能

constexpr int moduleType = 23;

// A page that is filled by a CVeltViewWnd. The page's address gives the number of the set, and the
// desk remembers the chosen tab for each number, so that the set can open there again.
class CTradeViewWnd : public CChildViewWnd {
public:
    void InitialUpdate() override
    {
        // The host window is made once; a further call only loads a set into it.
        if (!m_host.m_hWnd && !m_host.Create(*this, CTradeViewHost::ID_IN_PAGE))
            return;
        const int setNumber = ToInt(GetViewDocument()->GetPageUrl().GetQuery());
        CTradeDesk* desk = CTradeDesk::Of(this);
        m_host.LoadGroup(setNumber, desk ? desk->LookupViewTabIndex(setNumber) : -1);
        // Kept for ReleaseDocumentData, which files the chosen tab under the set that was loaded.
        m_setNumber = setNumber;
    }

    void ReleaseDocumentData() override
    {
        CTradeDesk* desk = CTradeDesk::Of(this);
        if (!desk || !m_host.m_hWnd)
            return;
        desk->SaveViewTabIndex(m_setNumber, m_host.GetChosenTab());
        // The views store their settings before Save, so that nothing they still hold is left out.
        // Save itself runs only in ConnState::In.
        m_host.StoreViewSettings();
        if (DealMgr()->TradeConnState() == ConnState::In)
            desk->GetPaneManager().GetAppProp().Save();
    }

    BOOL AcceptsTypedText() const override { return FALSE; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnSize() { m_host.MoveWindow(GetClientRect()); }
    void OnSetFocus() { m_host.SetFocus(); }  // the order bar in m_host needs the focus to receive typed codes

    CVeltViewWnd m_host;
    int m_setNumber = -1;
};

const MessageMap CTradeViewWnd::s_messages{&CChildViewWnd::s_messages,
                                           {
                                               {WM_SIZE, &CTradeViewWnd::OnSize},
                                               {WM_SETFOCUS, &CTradeViewWnd::OnSetFocus},
                                           }};

// Lets the page open only in a window that belongs to a trade desk; elsewhere the user gets the
// text of IDS_NOT_OFFERED.
Result<> NeedsBroker(const CPageUrl&, CWnd* view)
{
    return CTradeDesk::Of(view) ? Result<>() : Error{IDS_NOT_OFFERED};
}

const ModuleView<CTradeViewWnd> moduleView{moduleType, IDS_TRADE_TAB, NeedsBroker};

}  // namespace
