// The order tabs of the mini trade window inside a page, as a view of the trade query pane.
#include "modules/login/LoginTypes.h"
#include "modules/records/StockKey.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "modules/utility/TextUtil.h"
#include "panekit/framework/SymbolMessages.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/ScrollBarTrack.h"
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
        view->m_orders.m_onSymbolChanged = [self = view.get()](const SymbolChange& change) {
            // The page gets a symbol only if the user has chosen it in this order form. Other symbols have come from
            // the page itself.
            if (change.by == SymbolChange::By::User)
                self->OfferSymbol();
        };
        TradeHub()->AddNotifyWnd(view->m_hWnd);
        return view;
    }

    bool TakeOrder(const COrder& order) override
    {
        const bool isShown = m_orders.OpenOrder(order);
        KeepChosenTab();
        return isShown;
    }

    CTradeBar& GetBar() override { return m_orders; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnSize()
    {
        if (m_orders.m_hWnd)
            ScrollTo(m_scrolled);
    }
    void OnVScroll(UINT code, UINT position, CScrollBar*)
    {
        ScrollTo(ScrollPositionAfter(code, m_scrolled, static_cast<int>(position), Measure::control,
                                     GetClientRect().Height(), m_orders.GetLeastHeight()));
    }
    BOOL OnMouseWheel(UINT, short delta, CPoint)
    {
        ScrollTo(m_scrolled - delta * 2 * Measure::control / WHEEL_DELTA);
        return TRUE;
    }

    // Scrolls the form if the pane is too low to show all its rows.
    void ScrollTo(int top)
    {
        const int room = GetClientRect().Height(), height = std::max(room, m_orders.GetLeastHeight());
        m_scrolled = std::clamp(top, 0, height - room);
        const SCROLLINFO range{.nMax = height - 1, .nPage = room, .nPos = m_scrolled};
        SetScrollInfo(SB_VERT, &range);
        m_orders.MoveWindow(0, -m_scrolled, GetClientRect().Width(), height);
    }

    // When the focus moves from the price to the quantity, also scrolls the Send button into view.
    void FollowFocus()
    {
        const CWnd* focus = GetFocus();
        if (std::exchange(m_focus, HandleOf(focus)) == HandleOf(focus) || !m_orders.IsChild(focus))
            return;
        CRect place = focus->GetWindowRect();
        ScreenToClient(&place);
        if (place.top < 0)
            ScrollTo(m_scrolled + place.top);
        else if (place.bottom + 2 * Measure::control > GetClientRect().bottom)
            ScrollTo(m_scrolled + place.bottom + 2 * Measure::control - GetClientRect().bottom);
    }

    LRESULT OnTradeFrame(WPARAM code, LPARAM record)
    {
        switch (static_cast<int>(code)) {
        case TradeFrame::SendOrders: return SendMiniOrder(*FromParam<COrderTicket>(record), *this);
        case TradeFrame::FillOrderBar: return TakeOrder(*std::unique_ptr<COrder>(FromParam<COrder>(record)));
        case TradeFrame::PublishFocus:
            m_orders.ShowOddLotHint();
            KeepChosenTab();
            break;
        }
        return TRUE;
    }

    void OnLoginEvent(int kind, const VELS_NOTIFY* notice)
    {
        if (kind == VelsNotify::TradeStatus)
            m_orders.SetTradeServiceState(notice->tsid, notice->isLoggedIn);
    }

    // Takes the page's symbol. One that the user did not choose himself is taken only if the form has no product yet.
    void OnShowSymbol(WPARAM symbol, LPARAM by)
    {
        const SymbolChange change = ReadSymbolChange(symbol, by);
        if (change.by != SymbolChange::By::User && !m_orders.GetEnteredOrder().prodId.empty())
            return;
        if (m_orders.FollowSymbol(CStaticKey(GetSubstringBefore(change.symbol, "|"))))
            KeepChosenTab();
    }

    void OfferSymbol()
    {
        GetParent()->SendMessage(WM_TRADE_FRAME, TradeFrame::LinkSymbol,
                                 ToParam(new COrder(m_orders.GetEnteredOrder())));
    }

    void KeepChosenTab()
    {
        OnSize();  // the form on the newly chosen tab may need another height
        GetParent()->SendMessage(CQuickReportPaneWnd::WM_DEAL_TYPE_CHOSEN, m_orders.GetTrade());
    }

    CMiniTradeMainTab m_orders;
    int m_scrolled = 0;  // how far the form is scrolled down, in pixels
    HWND m_focus;
};

const MessageMap CMiniTradeDlgReport::s_messages{&CDialog::s_messages,
                                                 {
                                                     {WM_SIZE, &CMiniTradeDlgReport::OnSize},
                                                     {WM_VSCROLL, &CMiniTradeDlgReport::OnVScroll},
                                                     {WM_MOUSEWHEEL, &CMiniTradeDlgReport::OnMouseWheel},
                                                     {WM_IDLEUPDATECMDUI, &CMiniTradeDlgReport::FollowFocus},
                                                     {WM_TRADE_FRAME, &CMiniTradeDlgReport::OnTradeFrame},
                                                     {WM_LOGIN_EVENT, &CMiniTradeDlgReport::OnLoginEvent},
                                                     {WM_SHOW_SYMBOL, &CMiniTradeDlgReport::OnShowSymbol},
                                                 }};

const TradeQueryView view{{QuickLayout::OrderEntry}, CMiniTradeDlgReport::CreateDlg};

}  // namespace
