// The order tabs of the mini trade window inside a page, as a view of the trade query pane.
#include "modules/login/LoginTypes.h"
#include "modules/records/StockKey.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "modules/utility/TextUtil.h"
#include "trade/frame/OrderEntry.h"
#include "trade/minitrade/MiniTradeMainTab.h"
#include "trade/reports/QuickReportModeData.h"
#include "trade/reports/QuickReportPaneWnd.h"
#include "trade/reports/TradeQueryViews.h"

namespace {

constexpr UINT IDD_ORDER_ENTRY = 25172;

class CMiniTradeDlgReport : public CDialog, public IPageOrderEntry {
public:
    static std::unique_ptr<CWnd> CreateDlg(CWnd& pane, CQuickReportModeData& settings)
    {
        auto view = std::make_unique<CMiniTradeDlgReport>();
        if (!view->Create(IDD_ORDER_ENTRY, &pane)
            || !view->m_orders.CreateIn(*view, CMiniTradeMainTab::Place::Page, settings.GetMiniTradeDealType()))
            return nullptr;
        view->m_orders.m_onSymbolChanged = [self = view.get()](cstr) { self->OfferSymbol(); };
        TradeHub()->AddNotifyWnd(view->m_hWnd);
        return view;
    }

    bool TakeOrder(const COrder& order) override
    {
        const bool isShown = m_orders.OpenOrder(order);
        KeepChosenTab();
        return isShown;
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnSize() { m_orders.MoveWindow(GetClientRect()); }

    LRESULT OnTradeFrame(WPARAM code, LPARAM record)
    {
        switch (static_cast<int>(code)) {
        case TradeFrame::SendOrders: return SendMiniOrders(*FromParam<OrderArray>(record), this);
        case TradeFrame::FillOrderBar: return TakeOrder(*std::unique_ptr<COrder>(FromParam<COrder>(record)));
        case TradeFrame::PublishFocus:
            m_orders.ShowOddLotHint();
            KeepChosenTab();
            break;
        }
        return TRUE;
    }

    void OnLoginEvent(int kind, const VELS_NOTIFY* record)
    {
        if (kind == VelsNotify::TradeStatus)
            m_orders.SetTradeServiceState(record->tsid, record->isLoggedIn);
    }

    // The page's own symbol is not offered back to it.
    void OnShowSymbol(WPARAM symbol, LPARAM)
    {
        m_isFollowing = true;
        if (m_orders.FollowSymbol(CStaticKey(GetSubstringBefore(FromParam<const char>(symbol), "|"))))
            KeepChosenTab();
        m_isFollowing = false;
    }

    void OfferSymbol()
    {
        if (!m_isFollowing)
            GetParent()->SendMessage(WM_TRADE_FRAME, TradeFrame::LinkSymbol,
                                     ToParam(new COrder(m_orders.GetEnteredOrder())));
    }

    void KeepChosenTab() { GetParent()->SendMessage(CQuickReportPaneWnd::WM_DEAL_TYPE_CHOSEN, m_orders.GetTrade()); }

    CMiniTradeMainTab m_orders;
    bool m_isFollowing = false;
};

const MessageMap CMiniTradeDlgReport::s_messages{&CDialog::s_messages,
                                                 {
                                                     {WM_SIZE, &CMiniTradeDlgReport::OnSize},
                                                     {WM_TRADE_FRAME, &CMiniTradeDlgReport::OnTradeFrame},
                                                     {WM_LOGIN_EVENT, &CMiniTradeDlgReport::OnLoginEvent},
                                                     {WM_SHOW_SYMBOL, &CMiniTradeDlgReport::OnShowSymbol},
                                                 }};

const TradeQueryView view{{QuickLayout::OrderEntry}, CMiniTradeDlgReport::CreateDlg};

}  // namespace
