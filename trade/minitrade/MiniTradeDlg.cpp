/*
 * Joins an order form and a quote part in one floating window, either of which can be hidden, but
 * not both. Prepare creates the window at first use and links the parts; Present then brings it to
 * the front. A symbol chosen in the quotes goes to the form, and one entered in the form goes to
 * the quotes, with m_isFromQuotes stopping the echo. RecalcLayout must run after a change of the
 * visible parts, as it sets the size, the places and whether the quotes are in sight.
 */
#include "trade/minitrade/MiniTradeDlg.h"

#include "app/MainFrameInterface.h"
#include "modules/common/Messages.h"
#include "modules/records/StockKey.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "pages/view/PageViewWnd.h"
#include "platform/core/ScopeExit.h"
#include "platform/frames/View.h"
#include "platform/notices/PopupPlacement.h"
#include "platform/windows/Monitors.h"
#include "trade/frame/OrderEntry.h"
#include "trade/reports/QuickReportPaneWnd.h"

namespace {

constexpr UINT IDD_MINI_TRADE = 25170;
constexpr UINT IDM_PARTS = 25535;
constexpr UINT IDS_ONE_PART_STAYS = 63006;  // 下單、報價至少要顯示一項

constexpr int leastQuoteWidth = 380;

// Finds the page's order form and chooses its tab. Null unless the user's setting sends orders to the form in the page.
IPageOrderEntry* BringUpPageEntry(IMainFrame& frame)
{
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    auto* page = dynamic_cast<CPageViewWnd*>(frame.GetActiveWorkView());
    if (!settings || settings->entrySurface != CTradePriceSetting::PageEntry || !page || !page->IsWindowVisible())
        return nullptr;
    const CQuickReportPaneWnd* pane = FindQuickReportPane(*page, true);
    // Null as well if the pane's view is not an order form.
    return pane ? dynamic_cast<IPageOrderEntry*>(pane->GetView()) : nullptr;
}

// Registers the dialog under its window kind when the program starts.
const CTradeWindows::Registration<CMiniTradeDlg> registration{TradeWindowKind::MiniTrade};

}  // namespace

const MessageMap CMiniTradeDlg::s_messages{
    &CMiniFloatingDlg::s_messages,
    {
        {WM_TRADE_FRAME, &CMiniTradeDlg::OnTradeFrame},
        {Command{ID_ORDER_PART, ID_QUOTE_PART}, &CMiniTradeDlg::OnTogglePart},
        {CMiniTradeMainTab::WM_TOGGLE_QUOTES, &CMiniTradeDlg::OnToggleQuotes},
        {UpdateCommand{ID_ORDER_PART, ID_QUOTE_PART}, &CMiniTradeDlg::OnUpdatePart},
        {WM_SHOWWINDOW, &CMiniTradeDlg::OnShowWindow},
        {WM_SYSCOMMAND, &CMiniTradeDlg::OnSysCommand},
        {WM_GETMINMAXINFO, &CMiniTradeDlg::OnGetMinMaxInfo},
        {WM_SIZE, &CMiniTradeDlg::OnSize},
    }};

void CMiniTradeDlg::Open(IMainFrame& frame)
{
    // Works as a switch: a window that the user can see is hidden. One that is minimized or lies
    // under a pinned window is brought up instead.
    if (IsWindowVisible() && !IsIconic() && !IsUnderPinnedWindow(*this))
        return void(ShowWindow(SW_HIDE));
    if (!Prepare(frame))
        return;
    Present();
    if (m_showsOrders)
        m_orders.FocusSymbol();
}

bool CMiniTradeDlg::TakeOrder(const COrder& order, IMainFrame& frame)
{
    // The form in the page goes first. If there is none or it doesn't take the order, this window
    // opens for it.
    if (IPageOrderEntry* entry = BringUpPageEntry(frame); entry && entry->TakeOrder(order))
        return true;
    if (!Prepare(frame))
        return false;
    Present();
    return ShowOrder(order);
}

void CMiniTradeDlg::OnTradeAccounts(cstr tsid, TradeAccounts news)
{
    // News of accounts can come before the window has first been opened, and then there are no
    // parts to update.
    if (!m_hWnd)
        return;
    m_orders.SetTradeServiceState(tsid, news != TradeAccounts::Gone);
    if (news != TradeAccounts::Back)
        m_quotes.OnTradeLoginChanged();
    RecalcLayout();
}

void CMiniTradeDlg::FillOrder(const COrder& order, OrderClick click)
{
    // A double click always brings the order to the form, even if that part is hidden. A single
    // click does so only if the part is shown and the form gives way to the order.
    if (click == OrderClick::Double || (m_showsOrders && m_orders.TryGiveWayTo(order)))
        ShowOrder(order);
}

bool CMiniTradeDlg::TakeQuote(CStockKey* symbol, int field, OrderClick click)
{
    // While the click is handled, a changed symbol in the form is not sent back to the quotes. The
    // flag gets its old value on return.
    const ScopedValue silence(m_isFromQuotes, true);
    return m_quoteClicks.HandleSymbol(symbol, field, click);
}

void CMiniTradeDlg::OnCancel()
{
    m_orders.Clear();
    CMiniFloatingDlg::OnCancel();
}

LRESULT CMiniTradeDlg::OnTradeFrame(WPARAM code, LPARAM value)
{
    if (static_cast<int>(code) == TradeFrame::PublishFocus)
        m_orders.ShowOddLotHint();
    if (static_cast<int>(code) != TradeFrame::SendOrders)
        return TRUE;
    // The value is a pointer to the ticket for this code only, so other codes must return before
    // it is read. Without a frame nothing is sent and the result is 0.
    return GetFrame() ? SendMiniOrder(*FromParam<COrderTicket>(value), GetFrame()->GetFrameWindow()) : 0;
}

void CMiniTradeDlg::OnTogglePart(UINT command)
{
    bool& isShown = command == ID_ORDER_PART ? m_showsOrders : m_showsQuotes;
    // If this part is shown and the two flags differ, it is the only one in view and must stay.
    if (isShown && m_showsOrders != m_showsQuotes)
        return void(ShowMessageBoxById(this, IDS_ONE_PART_STAYS, MB_ICONEXCLAMATION));
    isShown = !isShown;
    RecalcLayout();
}

void CMiniTradeDlg::OnUpdatePart(CCmdUI* item)
{
    item->SetCheck(item->m_nID == ID_ORDER_PART ? m_showsOrders : m_showsQuotes);
}

void CMiniTradeDlg::OnShowWindow(BOOL isShown)
{
    // The message can arrive before Prepare has created the quotes.
    if (m_quotes.m_hWnd)
        m_quotes.SetInSight(isShown && m_showsQuotes);
}

void CMiniTradeDlg::OnSysCommand(UINT command, LPARAM value)
{
    command == SC_MINIMIZE ? void(ShowWindow(SW_HIDE)) : CMiniFloatingDlg::OnSysCommand(command, value);
}

// The height is fixed. Only the width can change, and only while the quotes are shown.
void CMiniTradeDlg::OnGetMinMaxInfo(MINMAXINFO* limits)
{
    // The sizes depend on the parts, which don't exist yet while the window is being created.
    if (!m_quotes.m_hWnd)
        return;
    const CSize least = GetWindowSize(leastQuoteWidth);
    limits->ptMinTrackSize = {least.cx, least.cy};
    // Without quotes the greatest width equals the least, so the window can't be resized at all.
    limits->ptMaxTrackSize = {m_showsQuotes ? MonitorFromRect(GetWindowRect()).bounds.Width() : least.cx, least.cy};
}

void CMiniTradeDlg::OnSize()
{
    CRect room = GetClientRect();
    // The order part takes its fixed width from the left, and the quotes get the rest.
    if (m_showsOrders)
        m_orders.MoveWindow(TakeLeft(room, m_orders.GetMinMaxSize().cx));
    if (m_showsQuotes && room.Width() >= leastQuoteWidth) {
        m_quotes.MoveWindow(room);
        // Remembered so that RecalcLayout can give the quotes the same width after they have been
        // hidden.
        m_quoteWidth = room.Width();
    }
}

bool CMiniTradeDlg::Prepare(IMainFrame& frame)
{
    if (!m_hWnd) {
        if (!CreateFloating(IDD_MINI_TRADE, IDM_PARTS) || !m_orders.CreateIn(*this, CMiniTradeMainTab::Place::OwnWindow)
            || !m_quotes.Create(*this)) {
            // Removes a half-built window, so that the next call finds no m_hWnd and starts
            // afresh.
            DestroyWindow();
            return false;
        }
        // Links the parts once, when they are created. The quotes follow the form unless they
        // caused the change themselves.
        m_orders.m_onSymbolChanged = [this](const SymbolChange&) {
            if (!m_isFromQuotes)
                m_quotes.GetSymbolPage().FollowOrder(m_orders.GetEnteredOrder());
        };
        m_quotes.m_findAccount = [this] { return m_orders.GetEnteredOrder().accountId; };
        m_quotes.m_onSymbolChosen = [this](const CStockAttr& symbol) { FollowQuotes(symbol); };
        m_quoteWidth = m_orders.GetMinMaxSize().cx;
        RecalcLayout();
    }
    // Done at every call, so that an existing window changes to the frame from which it was opened
    // last.
    SetFrame(frame);
    return true;
}

void CMiniTradeDlg::Present()
{
    // A hidden window is centred over its frame each time it appears; a visible one stays in its
    // place. It moves aside only if it would hide a pinned window.
    if (!IsWindowVisible()) {
        MoveWindow(MovedIntoWorkArea(GetFrame()->GetFrameWindow().GetWindowRect().Centered(GetWindowRect().Size())));
        if (HidesPinnedWindow(*this))
            MoveClearOfOrders(*this, MonitorFromRect(GetWindowRect()).workArea);
    }
    ShowWindow(IsIconic() ? SW_RESTORE : SW_SHOW);
    SetForegroundWindow();
}

// Shows the order part first if it is hidden: the user would think that his click had no effect.
bool CMiniTradeDlg::ShowOrder(const COrder& order)
{
    if (!m_showsOrders)
        OnTogglePart(ID_ORDER_PART);
    return m_orders.OpenOrder(order);
}

void CMiniTradeDlg::FollowQuotes(const CStockAttr& symbol)
{
    // Sets the same flag as TakeQuote, or the form's new symbol would come straight back to the
    // quotes.
    const ScopedValue silence(m_isFromQuotes, true);
    m_orders.FollowSymbol(symbol);
}

CSize CMiniTradeDlg::GetWindowSize(int quoteWidth) const
{
    const CSize orders = m_orders.GetMinMaxSize();
    CRect window(0, 0, (m_showsOrders ? orders.cx : 0) + (m_showsQuotes ? quoteWidth : 0), orders.cy);
    // Adds the caption and borders to the client size. With an order part of 300 and quotes of
    // 400, the client area is 700 wide.
    CalcWindowRect(&window);
    return window.Size();
}

void CMiniTradeDlg::RecalcLayout()
{
    MoveWindow(MovedIntoWorkArea({GetWindowRect().TopLeft(), GetWindowSize(m_quoteWidth)}));
    // Called directly because MoveWindow sends no WM_SIZE if the size stays the same, and the
    // parts must still be placed.
    OnSize();
    m_orders.ShowWindow(m_showsOrders ? SW_SHOWNA : SW_HIDE);
    m_quotes.ShowWindow(m_showsQuotes ? SW_SHOWNA : SW_HIDE);
    // Quotes in a hidden window count as out of sight, even if their part is switched on.
    m_quotes.SetInSight(IsWindowVisible() && m_showsQuotes);
}
