/*
 * Runs the quick order window: it keeps the bar, ladder and side bars on one symbol and account,
 * and turns presses and keys in them into orders, cancellations and touch orders. ChangeSymbol
 * sets the symbol that the rest reads, then RefreshAll points the order book at it, and the book
 * reports back through ShowTradeData. Each trading method first makes sure that the user saw the
 * current symbol's rows, collects its orders, and has COrderGate admit them before anything is
 * sent or changed. Sending and asking can outlast the window, so these methods keep the window
 * handle and test it before they touch members again.
 */
#include "trade/quickorder/QuickTradeWnd4.h"

#include "modules/common/Messages.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/quotes/Connection.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "platform/notices/Slip.h"
#include "platform/windows/SeenPicture.h"
#include "services/Session.h"
#include "trade/frame/SendOrders.h"
#include "trade/helpers/KeloQTHelper.h"
#include "ui/trade/bars/FormControls.h"

using namespace FormControl;

namespace {

constexpr UINT IDS_ORDERS_UNKNOWN = 63876;  // 資料更新有問題，請按更新重新更新資訊
constexpr UINT IDS_HAS_FIRED = 22605;       // 部分觸價條件單已觸發，請以一般委託刪單。

// None as the wanted side matches orders of both sides.
bool IsOfSide(char side, char wanted)
{
    return wanted == NyT_BS::None || side == wanted;
}

}  // namespace

const MessageMap CQuickTradeWnd4::s_messages{&CWnd::s_messages,
                                             {
                                                 {WM_CREATE, &CQuickTradeWnd4::OnCreate},
                                                 {WM_DESTROY, &CQuickTradeWnd4::OnDestroy},
                                                 {WM_SIZE, &CQuickTradeWnd4::OnSize},
                                                 {WM_QUOTE_EVENT, &CQuickTradeWnd4::OnQuoteEvent},
                                                 {WM_LOGIN_EVENT, &CQuickTradeWnd4::OnLoginEvent},
                                                 {WM_TRADE_FRAME, &CQuickTradeWnd4::OnTradeFrame},
                                                 {WM_SYSCOLORCHANGE, &CQuickTradeWnd4::ShowTradeData},
                                             }};

CQuickTradeWnd4::CQuickTradeWnd4(CQTModeData4& settings, CTaskMgr& touchOrders)
    : m_settings(settings)
    , m_touchOrders(touchOrders)
{
}

void CQuickTradeWnd4::ApplySettings()
{
    // Layout comes last because the bar's height depends on the font size in the settings.
    m_bar.LayoutPage();
    m_ladder.ApplySettings();
    m_stockBar.ApplySettings();
    m_futuresBar.ApplySettings();
    Layout();
}

int CQuickTradeWnd4::GetBarHeight() const
{
    return m_settings.fontSize == CQuickBarBase4::Large ? 128 : 123;
}

bool CQuickTradeWnd4::AcceptOrder(const COrder& order)
{
    // An ended order is refused before the symbol changes, so the window stays as it was.
    if (order.HasEnded() || !ChangeSymbol(order.prodId))
        return false;
    if (!order.accountId.empty()) {
        m_bar.ChooseAccount(order.accountId);
        // ChangeSymbol refreshed for the account chosen before, or not at all if the symbol was
        // already shown, so the new account needs its own refresh.
        RefreshAll();
    }
    return true;
}

void CQuickTradeWnd4::TradeAtPrices(char side, int priceType, const std::vector<double>& prices, COrderGate::Same same,
                                    int typedDay)
{
    // Copied because the window may be gone once the gate or the sending returns, and m_hWnd can't
    // be relied on then.
    const HWND self = m_hWnd;
    std::vector<COrder> orders;
    for (const double price : prices) {
        std::optional<COrder> order = MakeOrder(side, priceType, price);
        // One order that can't be made stops the whole batch. With three prices and a failure at
        // the second, nothing is sent, not even the first.
        if (!order)
            return;
        order->readyDay = typedDay;
        orders.push_back(std::move(*order));
    }
    auto ticket = COrderGate::Admit(*this, CTradeUtility::ArrayOf(orders), AUTH_OPTION::New,
                                    m_bar.GetPage().GetPlaces(*this, {Account, Symbol, Quantity}), WhenToAsk(), same);
    if (!ticket)
        return;
    MainLog().Info("CQuickTradeWnd4::DoTrade()--QuickTrade SendOrder, bNoConfirm = {:d}", ticket->IsConfirmed());
    SendTradeOrders(std::move(*ticket), nullptr);
    // The book is a member of this window, so it is asked to look up the orders only while the
    // window still exists.
    if (IsWindow(self))
        m_book.LookUp(orders);
}

void CQuickTradeWnd4::CancelOrders(char side, std::optional<int> ladderPrice)
{
    // Ends without a message if the press was aimed at the rows of another symbol.
    if (!HasSeenSymbol())
        return;
    // While the orders aren't known, a cancellation could miss some of them, so the user is told
    // instead.
    if (!m_book.AreOrdersKnown())
        return void(ShowMessageBoxById(this, IDS_ORDERS_UNKNOWN, MB_ICONERROR));
    std::vector<COrder> orders;
    for (const COrder& order : m_book.GetOrders()) {
        // The filters add up: side None without a ladder price takes every cancellable order in
        // the book, while a side and a price take just that side's orders in that row.
        if ((order.actionFlags & ActionFlag::Cancel) && IsOfSide(order.bs, side)
            && (!ladderPrice || GetLadderPrice(order, m_symbol) == *ladderPrice))
            orders.push_back(order);
    }
    auto ticket = COrderGate::Admit(*this, CTradeUtility::ArrayOf(orders), AUTH_OPTION::Cancel,
                                    m_bar.GetPage().GetPlaces(*this, {Account, Symbol}), WhenToAsk());
    if (!ticket)
        return;
    MainLog().Info("CQuickTradeWnd4::DoCancel()--QuickTrade Cancel Order, bNoConfirm = {:d}", ticket->IsConfirmed());
    const HWND self = m_hWnd;
    SendTradeOrders(std::move(*ticket), nullptr);
    if (IsWindow(self))
        m_book.LookUp(orders);
}

// Adds a touch order. It is refused now if the broker would refuse it when it fires.
void CQuickTradeWnd4::DoTradeMIT(char side, double touchPrice)
{
    // The price is 0 for now; the touch price goes into userPrice, and into price only for the
    // question.
    std::optional<COrder> order = MakeOrder(side, NyT_PT::Limit, 0);
    if (!order)
        return;
    order->userPrice = touchPrice;
    // Read once, so the task, both checks and the log all work with the same last price.
    const double lastPrice = m_symbol.PriceToDouble(m_ladder.GetGrid().GetAimedMarket().last);
    CMITTask task(*order, m_settings.GetMITPrice(side), lastPrice);
    // Runs twice: before the user is asked, and again after the answer, because the question may
    // stay open for a while.
    const auto isSound = [&] {
        const CString problem = CTaskMgr::FindProblemOfNew(task.GetOrder(), lastPrice);
        if (!problem.empty()) {
            MITLog().Error("CQuickTradeWnd4::DoTradeMIT : {}", problem);
            ShowMessageBox(this, problem);
        }
        return problem.empty();
    };
    if (!isSound())
        return;
    order->price = touchPrice;  // the question to the user names the touch price
    order->cond = task.GetOrder().cond;
    const HWND self = m_hWnd;
    const auto ticket = COrderGate::Admit(*this, {&*order}, AUTH_OPTION::New,
                                          m_bar.GetPage().GetPlaces(*this, {Account, Symbol, Quantity}), WhenToAsk(),
                                          COrderGate::Same::Price);
    if (!ticket)
        return;
    // The lambda refers to locals of this method, so it must run before the method returns.
    ticket->Confirm([&] {
        // The window is tested first because isSound may show a message box that belongs to it.
        if (!IsWindow(self) || !isSound())
            return;
        MITLog().Info(
            "{} CQuickTradeWnd4::DoTradeMIT: Add Task {} RTPrice:{:f} TargetPrice:{:f} MITPriceType:{} MITCond:{}",
            task.GetTaskID(), task.Describe(), lastPrice, touchPrice, m_settings.GetMITPrice(side),
            static_cast<int>(task.GetCondition()));
        // Comes after the log line, which still reads the task; the move gives its contents away.
        m_touchOrders.AddTask(std::move(task));
    });
}

void CQuickTradeWnd4::CancelMITTasks(char side, std::optional<int> ladderPrice)
{
    if (!HasSeenSymbol())
        return;
    std::vector<CString> keys;
    std::vector<COrder> orders;
    // Searches the list last given to the ladder, so a press cancels what the user sees there.
    for (const COrder& order : m_shownTouchOrders) {
        // The touch price is converted to the ladder's whole-number price, so rows are matched
        // without comparing doubles.
        if (IsOfSide(order.bs, side) && (!ladderPrice || m_symbol.PriceFromDouble(order.userPrice) == *ladderPrice)) {
            keys.push_back(order.oid);
            orders.push_back(order);
        }
    }
    const HWND self = m_hWnd;
    const auto ticket = COrderGate::Admit(*this, CTradeUtility::ArrayOf(orders), AUTH_OPTION::Cancel,
                                          m_bar.GetPage().GetPlaces(*this, {Account, Symbol}), WhenToAsk());
    if (!ticket)
        return;
    ticket->Confirm([&] {
        // Fewer removals than keys means that some tasks were already gone: with 3 keys and 2
        // removed, the user is told.
        if (IsWindow(self) && m_touchOrders.RemoveTasks(keys) < std::ssize(keys))
            ShowMessageBoxById(this, IDS_HAS_FIRED);
    });
}

// Switches to another symbol. If `id` can't be traded here, the bar keeps the typed text and marks it as wrong.
bool CQuickTradeWnd4::ChangeSymbol(cstr id)
{
    const SharedAttr symbol = COrderDraft::FindSymbol(id);
    // An ended symbol is refused only as a new choice; the one already shown passes.
    if (symbol && symbol->id != m_symbol.GetID() && COrderUtil::HasEnded(symbol->id)) {
        ShowSlip(*this, COrderUtil::OrderCheckErrorString(ORDER_ENDED));
        return false;
    }
    // m_dealType is handed over here before the code below reads it to save the kind and to pick
    // the side bar.
    if (!id.empty() && !m_bar.GetPage().AcceptSymbol(id, m_dealType))
        return false;
    if (symbol) {
        m_bar.ShowSymbolForKind(m_dealType, symbol->id);
        // The same symbol counts as success but skips the refresh below, so callers that changed
        // something else must refresh themselves.
        if (symbol->id == m_symbol.GetID())
            return true;
        m_settings.lastProdId = symbol->id;
        m_settings.lastDeal = m_dealType;
    }
    // Without a symbol this sets an empty one, and the steps below then clear the window through
    // the same path. Setup must come first, because they all read m_symbol.
    m_symbol.Setup(symbol ? symbol->id : CString());
    m_symbol.UpdateQuote();
    m_ladder.SetSymbol(m_symbol, m_dealType);
    GetSideBar().SetSymbol(m_symbol.GetID());
    // The new symbol may belong to the other side bar, which Layout then shows in place of the
    // former one.
    Layout();
    ShowQuote();
    RefreshAll();
    return true;
}

void CQuickTradeWnd4::RefreshAll()
{
    GetSideBar().FollowHoldings();
    m_book.Follow(m_bar.GetAccount(), m_symbol.GetID());
}

void CQuickTradeWnd4::RequeryTradeData()
{
    m_book.Requery();
}

CString CQuickTradeWnd4::GetHoldingSymbols() const
{
    // Without a chosen account the result is empty.
    const std::optional<AccInfo> account = m_bar.GetAccount();
    return account
               ? CVELSymbolListMgr::GetTSSymbolLists(DealMgr()->GetActServiceTSID(), account->kind, account->accountId)
               : CString();
}

// Shows or hides the side bar by changing the window's width; the ladder's width stays the same.
void CQuickTradeWnd4::ToggleSideBar()
{
    m_settings.sideBar = !m_settings.sideBar;
    // With a side bar of 20 percent, a width of 801 grows to 801 * 100 / 80 = 1001. Going back,
    // (1001 * 80 + 99) / 100 gives 801 again; without the 99 the division would cut it to 800, and
    // the window would shrink with each round trip.
    const int ladderPercent = 100 - m_settings.GetSideBarPercent();
    const CSize size = GetParent()->GetWindowRect().Size();
    GetParent()->SetWindowPos(nullptr, 0, 0,
                              m_settings.sideBar ? size.cx * 100 / ladderPercent : (size.cx * ladderPercent + 99) / 100,
                              size.cy, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    ApplySettings();
}

void CQuickTradeWnd4::FocusLadderInKeyMode()
{
    if (m_settings.keyEnable)
        FocusLadder();
}

// Handles Esc, Home and Insert, unless the focus is in a field or open list that uses the key itself.
bool CQuickTradeWnd4::OnFunctionKey(const MSG& message)
{
    const UINT key = static_cast<UINT>(message.wParam);
    const CWnd* control = FromHandle(message.hwnd);
    // An edit field keeps Home and Insert for moving and editing, but Esc is still handled here
    // unless the control asks for all keys.
    if (message.message != WM_KEYDOWN || (key != VK_ESCAPE && key != VK_HOME && key != VK_INSERT) || !control
        || (control->SendMessage(WM_GETDLGCODE, key) & DLGC_WANTALLKEYS)
        || (key != VK_ESCAPE && dynamic_cast<const CEdit*>(control)))
        return false;
    // Repeats of a held key are swallowed, so holding Esc can't first drop an entry and then close
    // the window, and holding Home doesn't flip the centring back and forth.
    if (HIWORD(message.lParam) & KF_REPEAT)
        return true;
    // Esc first drops a pending entry; it closes the window only if there was none. The close is
    // posted, so it happens after this key has been handled.
    if (key == VK_ESCAPE && !m_bar.GetPage().DropEntry())
        GetParent()->PostMessage(WM_CLOSE);
    else if (key != VK_ESCAPE)
        key == VK_HOME ? m_ladder.ToggleCentring() : RequeryTradeData();
    return true;
}

bool CQuickTradeWnd4::TakeTypedCode(const MSG& message)
{
    return !m_settings.keyEnable && m_bar.GetPage().TakeTypedCode(message);
}

int CQuickTradeWnd4::OnCreate(CREATESTRUCT*)
{
    // All children must exist before ChangeSymbol below, which passes the symbol to the ladder and
    // a side bar.
    const std::pair<CWnd&, UINT> children[] = {
        {m_bar, QuickBar}, {m_ladder, Ladder}, {m_stockBar, StockSideBar}, {m_futuresBar, FuturesSideBar}};
    for (const auto& [child, id] : children) {
        // Returning -1 from WM_CREATE makes the creation of this window fail.
        if (!child.CreateEx(WS_EX_CONTROLPARENT, nullptr, "", WS_CHILD | WS_VISIBLE, {}, this, id))
            return -1;
    }
    // OnDestroy must undo both registrations.
    TradeHub()->AddNotifyWnd(m_hWnd);
    GetKeloQTHelper().AddQTSink(this);

    m_stockBar.LoadSymbolList();
    m_futuresBar.LoadSymbolList();
    const CString last = m_settings.lastProdId;
    // A contract that ended since the last use is replaced by the near month.
    const CString symbol = COrderUtil::HasEnded(last) ? COrderUtil::FindNearMonth(last) : last;
    // If no symbol can be restored, ChangeSymbol has not refreshed anything, so the holdings list
    // and the refresh are done here.
    if (symbol.empty() || !ChangeSymbol(symbol)) {
        m_stockBar.LoadHoldingList();
        RefreshAll();
    }
    m_bar.RestoreChoices();
    ApplySettings();
    return 0;
}

void CQuickTradeWnd4::OnDestroy()
{
    m_book.DestroyWindow();
    // Ends the subscription now, because this object lives on until the window is opened again.
    m_symbol.Setup(CString());
    GetKeloQTHelper().RemoveQTSink(this);
    TradeHub()->RemoveNotifyWnd(m_hWnd);
}

void CQuickTradeWnd4::OnQuoteEvent(int event, const NyDNotify* notice)
{
    // The symbol sees every notice first; MayBeginDay is asked only if the notice didn't concern
    // it.
    if (m_symbol.OnNyDSDataNotify(event, notice) || MayBeginDay(event))
        ShowQuote();
}

// Fills the side bar's list when the holdings arrive, some time after the login.
void CQuickTradeWnd4::OnLoginEvent(int kind)
{
    // A list that already has entries is left alone.
    if (kind == VelsNotify::Holdings && GetSideBar().IsEmpty())
        GetSideBar().LoadHoldingList();
}

void CQuickTradeWnd4::OnTradeFrame(int code)
{
    if (code != TradeFrame::ConnectionChanged)
        return;
    // The bar hears of the change first, because RefreshAll reads the account from it.
    m_bar.NotifyLogin();
    RefreshAll();
}

// True if the user saw this symbol's rows when he aimed the press or key being handled.
bool CQuickTradeWnd4::HasSeenSymbol()
{
    // If the symbol changed from A to B after the press was aimed, the grid still names A, and the
    // action is dropped.
    return m_ladder.GetGrid().GetAimedSymbol() == m_symbol.GetID();
}

COrderGate::Asks CQuickTradeWnd4::WhenToAsk() const
{
    // Even with confirmation switched off, the gate may still ask in doubtful cases.
    return m_settings.noConfirmation ? COrderGate::Asks::InDoubtOnLadder : COrderGate::Asks::Always;
}

// Makes an order from the bar's fields; nullopt if something is missing, which the user is told. If a code was still
// being typed, it is only entered: the user has not seen its prices or its usual quantity yet.
std::optional<COrder> CQuickTradeWnd4::MakeOrder(char side, int priceType, double price)
{
    // TakeCode must come first: it may change the symbol that the second test compares.
    if (TakeCode() || !HasSeenSymbol())
        return std::nullopt;
    COrder order{.bs = side, .priceType = priceType, .price = price, .prodId = m_symbol.GetID()};
    int dealType = 0;
    if (!m_bar.GetAccount()) {
        ShowMessageBox(this, m_bar.GetPage().GetAccountProblem());
        return std::nullopt;
    }
    // The code in the bar must be the symbol shown in the rows, or the order could go to a product
    // whose prices the user isn't looking at.
    if (!m_symbol.IsKnown() || m_bar.GetPage().GetSymbol(dealType) != order.prodId) {
        // Read before DropCode, since the message names it.
        const CString code = m_bar.GetPage().GetDlgItemText(Symbol);
        DropCode();  // drops the invalid code, because the rows still show the former symbol
        ShowMessageBox(this, COrderUtil::OrderCheckErrorString(ORDER_BAD_PRODUCT, code));
        return std::nullopt;
    }
    if (!m_bar.GetPage().FillOrder(&order)) {
        const CString unread = m_bar.GetPage().GetQuantityProblem();
        ShowMessageBox(this, unread.empty() ? COrderUtil::OrderCheckErrorString(ORDER_BAD_QUANTITY) : unread);
        return std::nullopt;
    }
    // A market order outside securities can't rest for the day here, so RestOfDay becomes
    // ImmediateOrCancel; limit orders keep their condition.
    if (order.dealType != NyT_DEAL::Securities && order.IsMarket() && order.cond == NyT_COND::RestOfDay)
        order.cond = NyT_COND::ImmediateOrCancel;
    return order;
}

CQTBarInterface4& CQuickTradeWnd4::GetSideBar()
{
    // Every kind but securities uses the futures bar. The cast gives both branches the common base
    // type.
    return m_dealType == NyT_DEAL::Securities ? static_cast<CQTBarInterface4&>(m_stockBar) : m_futuresBar;
}

void CQuickTradeWnd4::ShowQuote()
{
    m_ladder.RefreshLadder(m_symbol.GetQuote());
    GetSideBar().ShowPrice(CStockMgr2::GetPriceNow(m_symbol));
}

void CQuickTradeWnd4::ShowTradeData()
{
    const std::optional<AccInfo> account = m_bar.GetAccount();
    // Kept as a member because CancelMITTasks later picks from this same list.
    m_shownTouchOrders = m_touchOrders.GetWaitingOrders(account ? account->accountId : CString(), m_symbol.GetID());
    m_ladder.LoadWorkingOrders(m_book.GetOrders(), m_shownTouchOrders);
    GetSideBar().ShowTradeData(m_book.GetOrders(), m_book.GetPositions(), m_book.IsStale());
}

void CQuickTradeWnd4::Layout()
{
    CRect rest = GetClientRect();
    // In a window lower than the bar, the bar takes the full height and the ladder gets none: a
    // height of 100 gives a top of 100, not 123.
    rest.top = std::min(GetBarHeight(), rest.bottom);
    m_bar.MoveWindow({0, 0, rest.right, rest.top});
    // At a width of 1000 and 20 percent, the side bar gets 200 and the ladder the other 800; a
    // hidden side bar gets 0.
    const CRect side = TakeRight(rest, m_settings.sideBar ? rest.Width() * m_settings.GetSideBarPercent() / 100 : 0);
    m_ladder.MoveWindow(rest);
    // Both side bars get the same rectangle, and at most one of them is shown.
    for (CWnd* bar : std::initializer_list<CWnd*>{&m_stockBar, &m_futuresBar}) {
        bar->MoveWindow(side);
        bar->ShowWindow(m_settings.sideBar && bar == &GetSideBar() ? SW_SHOW : SW_HIDE);
    }
}
