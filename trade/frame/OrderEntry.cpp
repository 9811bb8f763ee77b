/*
 * Turns clicks on prices, menu commands and prepared orders into orders and puts them into a form:
 * the order bar, an entry on the page, or the mini or quick window. A click runs through
 * OpenClicked, OpenNew, Route and Fill; OpenOrderEntry joins this path at OpenNew or Route. Apart
 * from that, FollowPage lets the bar take over the page's symbol, and SendOrders hands over a
 * ticket and then shows what became of its orders. GetBarInFront decides which order bar is meant,
 * depending on whether the trade work-space is open.
 */
#include "trade/frame/OrderEntry.h"

#include "app/MainFrameInterface.h"
#include "modules/records/StockKey.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OddShares.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/frames/View.h"
#include "platform/menus/Menu.h"
#include "platform/notices/Slip.h"
#include "platform/resources/Resources.h"
#include "platform/system/Launch.h"
#include "platform/windows/Seen.h"
#include "services/Session.h"
#include "trade/frame/PinnedDlg.h"
#include "trade/frame/SendOrders.h"
#include "trade/frame/TradeDesk.h"
#include "trade/frame/TradeSymbolHelper.h"
#include "trade/frame/TradeViewSpec.h"
#include "trade/frame/TradeWindows.h"
#include "trade/frame/views/VeltView.h"
#include "ui/trade/bars/OrderDraft.h"

using namespace OrderCommand;
using Bar = CTradePaneManager::Bar;

namespace {

constexpr UINT IDS_NO_PRICES = 45954;  // 行情連線中斷，無法點選價格下單

// Searches a window and then its children in depth, and returns the first entry found. A hidden
// window is skipped with everything in it, so an entry on a covered tab page is not used.
IPageOrderEntry* FindPageEntry(CWnd* window)
{
    if (!window || !window->IsWindowVisible())
        return nullptr;
    IPageOrderEntry* entry = dynamic_cast<IPageOrderEntry*>(window);
    for (const HWND child : window->GetChildren())
        entry = entry ? entry : FindPageEntry(CWnd::FromHandle(child));
    return entry;
}

// Replaces a continuous contract by the month that it stands for now, because only months can be ordered.
COrder WithRealMonths(COrder order)
{
    // Both ids are converted, since an order may have a second product. An empty id and orders
    // outside the futures account stay as they are.
    for (CString* id : {&order.prodId, &order.prodId2}) {
        if (!id->empty() && COrderUtil::AccountKindOf(order.dealType) == AccountKind::Futures)
            *id = COrderUtil::ConvertSymbol(*id, order.dealType).id;
    }
    return order;
}

// An explicit `odd` is passed on. Otherwise the result is 1 or 0 if the user has fixed the choice
// and the symbol trades in odd shares, and -1 if nothing is fixed.
int OddSwitchOf(const TradedSymbol& symbol, int odd)
{
    if (odd != IOrderEntry::asOddSurfaceIsSet)
        return odd;
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    const bool isSet = settings && settings->oddSurface != CTradePriceSetting::ByQuote
                       && TradesOddShares(CStaticKey(symbol.id).GetBaseAttr());
    return isSet ? settings->oddSurface == CTradePriceSetting::AlwaysOdd : -1;
}

// An explicit surface wins over the user's setting. Without settings it is the order bar.
int SurfaceOr(int surface)
{
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    if (surface != IOrderEntry::bySettings)
        return surface;
    return settings ? settings->entrySurface : CTradePriceSetting::OrderBar;
}

}  // namespace

const MessageMap COrderEntry::s_messages{&CCmdTarget::s_messages,
                                         {
                                             {Command{BuyLots, Buy}, &COrderEntry::OnOrderCommand},
                                             {Command{Sell}, &COrderEntry::OnOrderCommand},
                                         }};

void COrderEntry::AppendOrderItems(CMenu& menu, const CStockAttr& symbol)
{
    // Kept for OnOrderCommand, which gets only the id of the chosen item. For a symbol that can't
    // be traded it becomes empty, so a command can't use the symbol of an earlier menu.
    m_menuSymbol = FindTradedSymbol(GetTSID(), symbol);
    if (!m_menuSymbol)
        return;
    // Stands for a separator line in the list of commands below.
    constexpr UINT separator = 0;
    const std::vector<UINT> commands =
        TradesOddShares(symbol.GetBaseAttr())
            ? std::vector<UINT>{separator, BuyLots, SellLots, separator, BuyOddShares, SellOddShares}
            : std::vector<UINT>{separator, Buy, Sell};
    for (const UINT command : commands)
        command == separator ? menu.AppendMenu(MF_SEPARATOR) : menu.AppendMenu(MF_STRING, command, LoadString(command));
    menu.AppendMenu(MF_SEPARATOR);
}

// Turns the trade work-space to the order view of the order's market, unless an order bar is shown among views of that
// market.
void COrderEntry::TurnToFormFor(const COrder& order)
{
    // The masks need only share a bit, so a view of a different kind also counts if it serves the
    // same market.
    const int kind = DealTypeToGroupKind(order.dealType);
    const int shownKind = m_desk.GetTradeWorkView().GetGroupKind();
    const CTradeBar* const bar = GetBarInFront();
    if (!bar || !bar->IsWindowVisible() || !(GroupKindToServiceTypeMask(shownKind) & GroupKindToServiceTypeMask(kind)))
        m_desk.OpenTradeView(kind, TradeViewKind::Order);
}

// Tries the possible bars in a fixed order: in the trade work-space the bar there, otherwise the
// page's own bar, then an order page, and at last the bar of the pane manager, which is shown
// first if it is hidden.
bool COrderEntry::FillOrderBar(const COrder& order)
{
    if (m_desk.IsInTradeWorkspace()) {
        TurnToFormFor(order);
        // Asked only after TurnToFormFor, which may have brought another bar to the front.
        return GetBarInFront() && GetBarInFront()->ShowOrder(order);
    }
    if (CTradeBar* own = m_desk.GetPaneManager().GetPageBar())
        return own->ShowOrder(order);
    if (m_desk.GetPaneManager().ShowOrderPage(order))
        return true;
    CTradeBar* bar = m_desk.GetPaneManager().GetOrderBar();
    if (bar && !m_desk.GetPaneManager().IsShown(Bar::Order))
        m_desk.GetPaneManager().ShowBar(Bar::Order, true);
    return bar && bar->ShowOrder(order);
}

bool COrderEntry::FillPageEntry(const COrder& order)
{
    IPageOrderEntry* entry = FindPageEntry(m_desk.GetFrame().GetActiveWorkView());
    // If the page has no entry or it refuses, the order goes to the mini window. It is passed as a
    // double click, so that a form may be opened. This can't go in circles, because from there
    // Fill falls back only to the order bar.
    return (entry && entry->TakeOrder(order)) || Route(order, CTradePriceSetting::MiniWindow, OrderClick::Double);
}

// Announces the market and trade type that the order bar shows now. If a trade program is set it
// is told, otherwise the matching trade view is opened.
void COrderEntry::PublishFocus()
{
    const CTradeBar* bar = m_desk.GetPaneManager().GetOrderBar();
    if (!bar)
        return;
    const COrder order = bar->GetActiveTradeDlgInterface()->GetOrder();
    const CString specification = fmt::format("{}:{}", order.dealType, order.GetTradeType());
    if (!DealMgr()->GetTradeExe().empty())
        return NotifyTradeProgram('F', specification);
    TradeViewSpec spec = TradeViewSpec::Parse(fmt::format("F:{}:{}", GetTSID(), specification));
    // The view kind that Parse has read from the text is dropped, and the rest of the
    // specification stays.
    spec.viewKind.reset();
    m_desk.OpenTradeView(spec);
}

BOOL COrderEntry::PassQuoteToOrder(CStockKey* symbol, int field, OrderClick click, int surface, int odd)
{
    // FALSE for a field or symbol that can't be ordered, so the caller knows that the click was
    // not used.
    const std::optional<TradedSymbol> traded = IsOrderQuoteField(field) ? FindClickable(symbol) : std::nullopt;
    if (!traded || !IsQuoteDataFlowing())
        return traded && TellOfLostLine(click);
    // Must run for hovering, too. That is how the price seen before the press gets recorded, and
    // GetAimed can return it below even if the quote has moved meanwhile.
    m_aimedPrice.PointAt(*symbol, field);
    if (click == OrderClick::Hover) {
        ShowOrderCursor();
        return TRUE;
    }
    return OpenClicked(*traded, QuoteFieldToCommand(field), m_aimedPrice.GetAimed(), surface, odd, click);
}

BOOL COrderEntry::PassPriceToOrder(CStockKey* symbol, double price, UINT command, OrderClick click, int surface)
{
    const std::optional<TradedSymbol> traded = FindClickable(symbol);
    if (!traded || !IsQuoteDataFlowing())
        return traded && TellOfLostLine(click);
    if (click == OrderClick::Hover) {
        ShowOrderCursor();
        return TRUE;
    }
    // Without a usable price the last one is taken: a price of 0 while the last trade was at 52.3
    // gives 52.3.
    const bool hasPrice = price != 0 && price != NO_VALUE;
    return OpenClicked(*traded, command, hasPrice ? price : GetFieldPrice(*symbol, Field::Last), surface, bySettings,
                       click);
}

BOOL COrderEntry::PassOrdersToMultiEntry(CStockKey* symbol, int field, OrderClick click, cstr priceText,
                                         const std::vector<COrder>& orders)
{
    // FindClickable must come before the price, because it also rejects a null symbol, which
    // GetFieldText is called on next. Without a text from the caller the field's own text is
    // tested.
    if (!IsOrderQuoteField(field) || !FindClickable(symbol)
        || (priceText.empty() ? symbol->GetFieldText(field) : priceText) == NO_VALUE_TEXT)
        return FALSE;
    if (!IsQuoteDataFlowing())
        return TellOfLostLine(click);
    // The delayed call owns a copy of the orders, since the caller's list may be gone when it
    // runs.
    if (click == OrderClick::Hover)
        ShowOrderCursor();
    else  // HandOverOrders leaves the page whose click is being handled here, so it is called a moment later
        PostCall(m_desk.m_hWnd,
                 [this, copies = orders]() mutable { m_desk.HandOverOrders(CTradeUtility::ArrayOf(copies)); });
    return TRUE;
}

BOOL COrderEntry::PlaceSideOrder(cstr symbol, char side, double price)
{
    const std::optional<TradedSymbol> traded = FindTradedSymbol(GetTSID(), CStaticKey(symbol));
    // The action captures its values as copies, so it doesn't depend on the caller's variables
    // when it runs. It counts as a double click and may therefore open a form.
    return traded && m_desk.GetFrame().ActWhenFree([=, this] {
        return OpenNew(BuildOrder(GetTSID(), *traded, KeepSide, side, price), bySettings, OrderClick::Double);
    });
}

// Makes an order for the page's symbol. While the order bar shows odd shares this is an order for odd shares, too: a
// new symbol must not switch the bar to whole lots.
std::optional<COrder> COrderEntry::FindPageOrder(cstr symbol) const
{
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    const CStaticKey key(symbol);
    const std::optional<TradedSymbol> traded = FindTradedSymbol(GetTSID(), key);
    // Nothing is made unless the user lets the bar follow, the symbol can be traded and the order
    // bar is shown.
    if (!settings || !settings->priceToOrder || !traded || !m_desk.GetPaneManager().IsShown(Bar::Order))
        return std::nullopt;
    const bool isOdd = GetBarInFront()->HasShownOddShares() && TradesOddShares(key.GetBaseAttr());
    // The order has neither a side nor a price: it is only meant to carry the symbol.
    return WithRealMonths(BuildOrder(GetTSID(), *traded, KeepSide, NyT_BS::None, 0, isOdd));
}

// Doesn't look at m_followed, so the same symbol can be passed again.
void COrderEntry::PriceToOrder(cstr symbol)
{
    FollowSymbol({symbol});
}

void COrderEntry::FollowSymbol(const SymbolChange& change)
{
    if (const std::optional<COrder> order = FindPageOrder(change.symbol))
        GetBarInFront()->FollowPage(*order, change.by);
}

// Lets the order bar follow the page's symbol. A page without a symbol doesn't change the bar, but is stored in
// m_followed. So the bar follows again when the user goes back to the previous page.
void COrderEntry::FollowPage(const CWnd& page, const SymbolChange& change)
{
    using enum SymbolChange::By;
    // The user is part of the comparison, so after a login as another user the same page and
    // symbol count as new.
    const std::tuple shown(page.m_hWnd, change.symbol, TradeHub()->GetTradeUser());
    if (!m_desk.GetPaneManager().IsShown(Bar::Order) || change.by == Itself || m_followed == shown)
        return;
    // A symbol that the program has set, and not the user, must not replace a product that is
    // already in the bar. It is accepted only while the bar is empty.
    const bool hasProduct = !GetBarInFront()->GetActiveTradeDlgInterface()->GetOrder().prodId.empty();
    // A page that is not followed is not stored: after a login the user's choice of the same page may still come.
    if (hasProduct && change.by == Program && !change.symbol.empty())
        return;
    m_followed = shown;
    if (!change.symbol.empty())
        FollowSymbol(change);
}

// Handles three cases. Prepared orders are routed as they are, closing a position may first turn
// the work-space to the right form, and the remaining commands build an order for the symbol of
// the last menu. The first two need `order` and return FALSE without it.
BOOL COrderEntry::OpenOrderEntry(UINT command, const COrder* order, int surface, int odd, OrderClick click)
{
    if (command == Prepared || command == PreparedForBar)
        return order && Route(*order, command == Prepared ? SurfaceOr(surface) : CTradePriceSetting::OrderBar, click);
    if (command == ClosePosition) {
        // IsKeptOut only spares an order in a visible form.
        if (order && m_desk.IsInTradeWorkspace() && SurfaceOr(surface) == CTradePriceSetting::OrderBar)
            TurnToFormFor(*order);
        // An order that the bar refuses counts as handled, and the form keeps its content. Route
        // makes this test only for single clicks, so it is made here for all. The months are
        // converted first, so that the bar is asked about the same product that Route would fill
        // in.
        return order
               && (IsKeptOut(WithRealMonths(*order), SurfaceOr(surface)) || Route(*order, SurfaceOr(surface), click));
    }
    // A menu command "buy" always means a purchase, whatever the user has set for clicks on bid and ask prices.
    return m_menuSymbol
           && OpenNew(BuildOrder(GetTSID(), *m_menuSymbol, command, SideOfCommand(command), 0, odd), surface, click);
}

int COrderEntry::SendOrders(COrderTicket ticket)
{
    // If there is a report bar, ShowSentOrders runs even when the broker has refused all orders, because the bar shows
    // the reason.
    const bool hasReportBar = !m_desk.IsInTradeWorkspace() && DealMgr()->GetTradeExe().empty();
    // The handle is copied because the desk may be closed while the orders are being sent. After
    // that no member may be used before IsWindow has confirmed the desk.
    const HWND desk = m_desk.m_hWnd;
    const TradeSend sent = SendTradeOrders(std::move(ticket), nullptr);
    // If 3 orders are handed over and none is accepted, they are shown only where there is a
    // report bar. The result is 3 either way.
    if ((hasReportBar ? sent.handed : sent.accepted) > 0 && IsWindow(desk))
        ShowSentOrders(sent.orders);
    return sent.handed;
}

// Needs at least one order, because the first one stands for all of them.
void COrderEntry::ShowSentOrders(const std::vector<COrder>& sent)
{
    const COrder& order = sent.front();
    if (!m_desk.IsInTradeWorkspace() && DealMgr()->GetTradeExe().empty())
        return m_desk.CountReportOf(order);
    // A visible report bar makes the further steps needless.
    if (m_desk.GetPaneManager().IsShown(Bar::Report))
        return;
    const CString specification =
        fmt::format("{}:{}:{}:{}", order.dealType, order.GetTradeType(), order.accountId, order.status);
    // If no trade program is set, this opens a trade view instead.
    const auto show = [this, specification] { NotifyTradeProgram('Q', specification); };
    if (!m_desk.IsInTradeWorkspace())
        return PostCall(m_desk.m_hWnd, show);
    CVeltView& view = m_desk.GetTradeWorkView();
    // The second step is passed as a callback to the first, so it is left to TurnToOrders when the
    // part below the bar is turned.
    view.TurnToOrders(sent, [&view, show] { view.TurnBelowBar(show); });
}

void COrderEntry::OpenTradeViewBySpec(cstr specification)
{
    if (!specification.empty())
        m_desk.OpenTradeView(TradeViewSpec::Parse(specification));
}

// A menu choice counts as a double click, so that a form may be opened for it. There is no order:
// OpenOrderEntry takes the symbol from m_menuSymbol.
void COrderEntry::OnOrderCommand(UINT command)
{
    OpenOrderEntry(command, nullptr, bySettings, bySettings, OrderClick::Double);
}

// The name of the active pane is the id of the trading service. It is read each time, so orders go
// to the service that is active now.
CString COrderEntry::GetTSID() const
{
    return m_desk.GetPaneManager().GetActivePaneName();
}

std::optional<TradedSymbol> COrderEntry::FindClickable(const CStockKey* symbol) const
{
    return symbol ? FindTradedSymbol(GetTSID(), *symbol) : std::nullopt;
}

// Only a double click brings the notice and counts as handled. Hovering and single clicks return
// false, so moving the mouse over prices doesn't raise one notice after another.
bool COrderEntry::TellOfLostLine(OrderClick click) const
{
    if (click != OrderClick::Double)
        return false;
    ShowSlip(m_desk.GetFrame().GetFrameWindow(), LoadString(IDS_NO_PRICES));
    return true;
}

bool COrderEntry::OpenClicked(const TradedSymbol& symbol, UINT command, double price, int surface, int odd,
                              OrderClick click)
{
    const char clicked = SideOfCommand(command);
    // The user may have set another side for clicks on bid or ask, or none.
    char side = COrderUtil::GetTradeSetBS(symbol.dealType, clicked);
    // A command without a side takes the one now chosen in the target form. A caller that names
    // the order bar itself gets the side that was clicked: if the settings turn a buy click into a
    // sale, OrderBar still gives a purchase, but bySettings gives the sale, even if the settings
    // then lead to the order bar. A setting of no side is respected in both cases.
    if (clicked == NyT_BS::None)
        side = GetSideOn(SurfaceOr(surface));
    else if (surface == CTradePriceSetting::OrderBar && side != NyT_BS::None)
        side = clicked;
    return OpenNew(BuildOrder(GetTSID(), symbol, command, side, price, OddSwitchOf(symbol, odd)), surface, click);
}

bool COrderEntry::OpenNew(COrder order, int surface, OrderClick click)
{
    // Only an order for the order bar takes over terms from there, namely those of the bar's order
    // of the same kind. This has to happen before Route fills the form.
    if (const CTradeBar* bar = GetBarInFront(); bar && SurfaceOr(surface) == CTradePriceSetting::OrderBar)
        KeepTermsOf(bar->GetOrderOfKind(order), order);
    return Route(order, SurfaceOr(surface), click);
}

// Passes the order to its form. A single click fills only a form that is visible: opening one would move the page, and
// the second press of a double click would hit another price.
bool COrderEntry::Route(const COrder& given, int surface, OrderClick click)
{
    const COrder order = WithRealMonths(given);
    // The quick windows are filled at once, because GetBarOn knows no bar for them and a single
    // click would be refused below.
    if (click != OrderClick::Single || surface == CTradePriceSetting::QuickWindows)
        return Fill(order, surface);
    const CTradeBar* const bar = GetBarOn(surface);
    if (!bar || !bar->IsWindowVisible())
        return false;
    // True although nothing is filled: the click is used up, and the order in the form stays.
    if (IsKeptOut(order, surface))
        return true;
    // Filling a form may take the focus away from the page. The focus is kept as a handle and
    // restored only if that window still exists.
    const HWND focus = HandleOf(CWnd::GetFocus());
    const bool isFilled = Fill(order, surface);
    if (CWnd* window = CWnd::FromHandle(focus))
        window->SetFocus();
    return isFilled;
}

// A missing or hidden bar keeps nothing out. A visible one is asked whether it gives way to this
// order.
bool COrderEntry::IsKeptOut(const COrder& order, int surface) const
{
    CTradeBar* const bar = GetBarOn(surface);
    return bar && bar->IsWindowVisible() && !bar->TryGiveWayTo(order);
}

// Fills the order into the form at `surface`, or into the order bar if that form can't take it.
bool COrderEntry::Fill(const COrder& order, int surface)
{
    if (surface == CTradePriceSetting::PageEntry)
        return FillPageEntry(order);
    // The window stays null for the order bar and when no window of that kind is found. Both
    // cases, and a window that refuses the order, go on to FillOrderBar.
    ITradeWindow* window = surface == CTradePriceSetting::MiniWindow ? CTradeWindows::Find(TradeWindowKind::MiniTrade)
                           : surface == CTradePriceSetting::QuickWindows
                               ? CTradeWindows::Find(TradeWindowKind::QuickTrade)
                               : nullptr;
    if (window && window->TakeOrder(order, m_desk.GetFrame()))
        return true;
    const bool isFilled = FillOrderBar(order);
    // Delayed, so that the second press of a double click does not hit what lies below the moved window.
    KeepBarInSight(static_cast<UINT>(CSeenPicture::timeToAim.count()));
    return isFilled;
}

bool COrderEntry::IsForBar(const MSG& message) const
{
    const CTradeBar* front = GetBarInFront();
    return front && front->HasUseFor(message);
}

// A press inside an order bar is judged by that bar. Elsewhere it may go on if its window still
// exists and is visible.
bool COrderEntry::PassPressOn(MSG& press)
{
    const CWnd* pressed = CWnd::FromHandle(press.hwnd);
    auto* bar = pressed ? pressed->FindAncestor<CTradeBar>() : nullptr;
    return bar ? bar->PassPressOn(press) : pressed && pressed->IsWindowVisible();
}

bool COrderEntry::PassKeyToBar(const MSG& message)
{
    // Only WM_SYSKEYDOWN is passed on, so keys pressed without Alt stay with the page, except F10,
    // which Windows also reports this way.
    CTradeBar* bar = message.message == WM_SYSKEYDOWN ? GetBarInFront() : nullptr;
    return bar && bar->TakeKey(message);
}

bool COrderEntry::TakeTypedCode(const MSG& message)
{
    CTradeBar* bar = GetBarInFront();
    // A hidden bar takes no typed codes.
    return bar && bar->IsWindowVisible() && bar->TakeTypedCode(message);
}

// The order in the bar comes first, then an order made from the page's symbol. If there is
// neither, the result has an empty product id.
COrder COrderEntry::GetChosenOrder(std::chrono::steady_clock::time_point since) const
{
    const CTradeBar* bar = GetBarInFront();
    // A product id proves that there is a bar, so `bar` can be used below without a check. The
    // account is replaced by the one chosen since the given time.
    if (COrder inBar = bar ? bar->GetActiveTradeDlgInterface()->GetOrder() : COrder(); !inBar.prodId.empty()) {
        inBar.accountId = bar->GetActiveTradeDlgDealHelper()->GetAccountChosenSince(since);
        return inBar;
    }
    const std::optional<TradedSymbol> traded = FindTradedSymbol(GetTSID(), CStaticKey(m_desk.GetPageSymbol()));
    return traded ? WithRealMonths(BuildOrder(GetTSID(), *traded, KeepSide, NyT_BS::None, 0)) : COrder();
}

// Empty if there is no bar or it is hidden.
CRect COrderEntry::GetBarRect() const
{
    const CTradeBar* bar = GetBarInFront();
    return bar && bar->IsWindowVisible() ? bar->GetWindowRect() : CRect();
}

// Asks the book and the order folder to keep off the bar's area after the given delay. Windows
// that are not open or not pinned dialogs are skipped.
void COrderEntry::KeepBarInSight(UINT afterMs)
{
    for (const TradeWindowKind kind : {TradeWindowKind::Book, TradeWindowKind::OrderFolder}) {
        ITradeWindow* const keeper = CTradeWindows::Find(kind);
        if (auto* dialog = keeper ? dynamic_cast<CPinnedDlg*>(keeper->GetWindow()) : nullptr)
            dialog->KeepClearOf(GetBarRect(), afterMs);
    }
}

// In the trade work-space the bar of its view counts, elsewhere the page's own bar before that of
// the pane manager. The result may be null or a hidden bar, so callers test both where it matters.
CTradeBar* COrderEntry::GetBarInFront() const
{
    if (m_desk.IsInTradeWorkspace())
        return m_desk.GetTradeWorkView().GetBarInFront();
    CTradePaneManager& panes = m_desk.GetPaneManager();
    return panes.GetPageBar() ? panes.GetPageBar() : panes.GetOrderBar();
}

// Finds the bar in which an order for `surface` would be visible, without opening anything. A page
// without an entry leads to the mini window, which matches the fallback in FillPageEntry.
CTradeBar* COrderEntry::GetBarOn(int surface) const
{
    if (surface == CTradePriceSetting::OrderBar)
        return GetBarInFront();
    if (surface == CTradePriceSetting::QuickWindows)
        return nullptr;
    IPageOrderEntry* page =
        surface == CTradePriceSetting::PageEntry ? FindPageEntry(m_desk.GetFrame().GetActiveWorkView()) : nullptr;
    ITradeWindow* mini = CTradeWindows::Find(TradeWindowKind::MiniTrade);
    return page ? &page->GetBar() : mini ? mini->GetBar() : nullptr;
}

char COrderEntry::GetSideOn(int surface) const
{
    // The quick windows have no bar of their own here, so the side comes from the bar in front.
    const CTradeBar* bar = surface == CTradePriceSetting::QuickWindows ? GetBarInFront() : GetBarOn(surface);
    return bar ? bar->GetActiveTradeDlgInterface()->GetBS() : char{NyT_BS::None};
}

// Builds a notice of kind, service and specification, separated by colons. It is given to the
// trade program as its argument, or opened as a trade view if no program is set.
void COrderEntry::NotifyTradeProgram(char kind, cstr specification)
{
    const CString notice = fmt::format("{}:{}:{}", kind, GetTSID(), specification);
    // Only the file name of the setting is used: "sub/trade.exe" starts trade.exe from the program
    // folder.
    if (const Path program = Path(DealMgr()->GetTradeExe().c_str()).filename(); !program.empty())
        StartProgram(ProgramFolder() / program, {notice});
    else
        OpenTradeViewBySpec(notice);
}
