/*
 * Runs the touch orders from acceptance to sending. New orders are checked and handed to
 * m_algorithm, whose worker thread matches them with trades; fired tasks come back as WM_TOUCHED,
 * so that checks, sending and notices happen on the window's thread. There the orders are checked
 * again, grouped by account and sent by posted calls. Meanwhile a small file keeps the number of
 * orders at stake: it goes away when none is left, so finding it at login means that the last run
 * ended with orders pending.
 */
#include "trade/mit/TaskMgr.h"

#include "app/settings/Config.h"
#include "modules/common/Messages.h"
#include "modules/quotes/Connection.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Monitors.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/core/Files.h"
#include "services/Session.h"
#include "services/SessionHost.h"
#include "services/VelcMgr.h"
#include "trade/frame/SendOrders.h"
#include "trade/helpers/KeloOrder.h"
#include "trade/helpers/KeloQTHelper.h"

#include <set>

namespace {

constexpr UINT IDS_TRADING_PAUSE = 37021;  // 暫停交易時間
constexpr UINT IDS_OUTSIDE_HOURS = 38894;  // 請於交易時段再執行MIT功能。
constexpr UINT IDS_NO_TOUCH_RIGHT = 38891;  // 此帳號尚未簽署智慧下單風險預告書，欲使用此功能請洽營業員。
constexpr UINT IDS_NO_LAST_PRICE = 38892;   // 目前此商品尚無成交價，請稍後再開始MIT委託
constexpr UINT IDS_NO_QUOTE_LINE = 22604;   // 行情連線中斷，無法開始MIT委託
constexpr UINT IDS_WOULD_BE_LOST = 22600;   // 尚有 %d 筆觸價條件單在洗價中，將全部失效。
constexpr UINT IDS_LOST_BY_LOGOUT = 22601;  // 已登出，%d 筆觸價條件單已失效。
constexpr UINT IDS_LINE_LOST = 22602;  // 行情連線中斷，%d 筆觸價條件單暫停洗價；中斷期間的成交不會觸發。
constexpr UINT IDS_FIRED_BUT_FAILED = 22603;  // 觸價條件單已觸發，但委託未成功：\n%s %s %s，觸價 %g\n%s
constexpr UINT IDS_FIRED_MEANWHILE = 22607;  // 詢問期間已有 %d 筆觸價條件單觸發並送出委託，請先確認委託狀態。
constexpr UINT IDS_TRADING_ENDED = 22608;  // 交易已結束，%d 筆觸價條件單已失效。
constexpr UINT IDS_LOST_BY_KILL = 22609;  // 程式上次未正常結束，當時的 %d 筆觸價條件單 ... 請查看委託回報。

// Set while a CTaskMgr exists; the free functions at the end reach it through this pointer and
// must expect null.
CTaskMgr* s_host = nullptr;

CTaskAlgm1::Filter IsFor(cstr accountId, cstr symbol)
{
    // The filter refers to both arguments without copying them, so it may be used only while they
    // live. The callers pass it straight to FindTasks.
    return [&accountId, &symbol](const CMITTask& task) {
        return task.GetOrder().accountId == accountId && task.GetOrder().prodId == symbol;
    };
}

std::vector<CTaskRecord> RecordsOf(const CTaskAlgm1::Tasks& tasks)
{
    std::vector<CTaskRecord> records;
    std::ranges::transform(tasks, std::back_inserter(records), &CMITTask::GetRecord);
    return records;
}

// True if the order has certainly failed. One without an answer may still come, although the broker does not list it.
bool HasFailed(const COrder& order)
{
    return order.sendState == SendState::NotSent || order.sendState == SendState::Refused;
}

}  // namespace

const MessageMap CTaskMgr::s_messages{&CWnd::s_messages,
                                      {
                                          {WM_TOUCHED, &CTaskMgr::OnTouched},
                                          {WM_ORDER_RESULTS, &CTaskMgr::OnLateResults},
                                          {WM_QUOTE_EVENT, &CTaskMgr::OnQuoteEvent},
                                          {WM_LOGIN_EVENT, &CTaskMgr::OnLoginEvent},
                                          {WM_OTHER_TRADE_USER, &CTaskMgr::OnUserLeft},
                                      }};

CTaskMgr::CTaskMgr()
    : m_algorithm([this](CTaskAlgm1::Tasks touched) { PostOwned(m_hWnd, WM_TOUCHED, std::move(touched)); })
{
    s_host = this;
    // The window has to exist before anything is registered, since notifications and fired tasks
    // are addressed to m_hWnd.
    CreateMessageWindow();
    TradeHub()->AddNotifyWnd(m_hWnd);
    if (GetFrameMgr())
        GetFrameMgr()->AddServerTimeNotify(this);
    NyDAddAlertEvent([this](const MatchRecord& tick) { m_algorithm.PushTick(tick); });
}

CTaskMgr::~CTaskMgr()
{
    // Trades are cut off first, so that none is pushed while the tasks are cleared. RemoveAllTasks
    // then also updates the note, which disappears if no order is still under way; otherwise the
    // next login would report lost orders.
    NyDRemoveAlertEvent();
    RemoveAllTasks();
    TradeHub()->RemoveNotifyWnd(m_hWnd);
    s_host = nullptr;
}

// Returns an empty text if the order may be sent. It runs when a task is added and again when it
// fires, since connection, trading day and limits can change in between. The order is taken by
// value because GetOrderTDate writes into it.
CString CTaskMgr::FindProblem(COrder order)
{
    if (DealMgr()->TradeConnState(order.serviceId) != ConnState::In)
        return COrderUtil::OrderCheckErrorString(ORDER_NO_ACCOUNT);
    if (!DealMgr()->GetOrderTDate(&order))
        return LoadString(IDS_TRADING_PAUSE);
    if (order.isPreOrder && !order.HasEnded())
        return LoadString(IDS_OUTSIDE_HOURS);
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    // Without trade settings there are no safety limits to break, and the check is passed over.
    if (const CString breach = settings ? settings->safety.FindBreach(order) : CString(); !breach.empty())
        return COrderUtil::OrderCheckErrorString(ORDER_UNSAFE, order.FormatSymbolString()) + "\n" + breach;
    const int error = order.IsValid();
    return error == ORDER_VALID ? CString() : COrderUtil::OrderCheckErrorString(error, order.FormatSymbolString());
}

CString CTaskMgr::FindProblemOfNew(const COrder& order, double lastPrice)
{
    AccInfo account;
    CDealMgr::BuildRequestAccInfo(DealMgr()->GetTSObject(order.serviceId), account, order.accountId, {},
                                  COrderUtil::AccountKindOf(order.dealType));
    if (order.dealType != NyT_DEAL::Securities && order.dealType != NyT_DEAL::Futures
        && order.dealType != NyT_DEAL::Options)
        return COrderUtil::OrderCheckErrorString(ORDER_BAD_TRADE_TYPE);
    // Without a last price the direction is unknown: compared with 0, each positive touch price
    // would count as AtOrAbove. AddTasks also passes 0 for an unknown symbol, which ends here.
    if (lastPrice <= 0)
        return LoadString(IDS_NO_LAST_PRICE);
    if (!account.mayUseTouchOrders)
        return LoadString(IDS_NO_TOUCH_RIGHT);
    if (!IsQuoteDataFlowing())
        return LoadString(IDS_NO_QUOTE_LINE);
    // An order at the market has no price, so its touch price would go unchecked: no trade might ever reach it.
    COrder atTouch = order;
    atTouch.price = order.userPrice;
    atTouch.priceType = NyT_PT::Limit;
    const CString problem = FindProblem(order);
    const int error = atTouch.IsValid();
    // A problem of the order itself is reported before one of its touch price.
    return !problem.empty() || error == ORDER_VALID
               ? problem
               : COrderUtil::OrderCheckErrorString(error, order.FormatSymbolString());
}

void CTaskMgr::AddTask(CMITTask task)
{
    // Taken before the task is moved away, because the lines below still need its data.
    std::vector added = {task.GetRecord()};
    m_algorithm.AddTask(std::move(task));
    NoteWaiting();
    // One call for each task, even for the same symbol; OnTasksGone makes the matching call when
    // the task leaves.
    NyDSymbolAddTick(NyDGetSymbol(added[0].order.product));
    GetKeloQTHelper().FireQTEvent(IKeloQTEvent::Added, added);
}

// Tells the outcome in the records themselves: an accepted one gets its key, a refused one its
// problem. A refusal doesn't stop the rest, so the result may be smaller than the number of
// records.
int CTaskMgr::AddTasks(std::vector<CTaskRecord>& tasks)
{
    int count = 0;
    for (CTaskRecord& record : tasks) {
        COrder order = OrderOf(record.order);
        order.userPrice = record.touchPrice;
        const auto symbol = CStockMgr2::GetNewStockKey(order.prodId);
        const double lastPrice = symbol ? symbol->PriceToDouble(symbol->GetQuote().last) : 0;
        // The task is built before the check, because its constructor completes the order with
        // price type, price and trading day. If the check fails, it is simply dropped.
        CMITTask task(order, record.priceCode, lastPrice);
        record.problem = FindProblemOfNew(task.GetOrder(), lastPrice);
        if (!record.problem.empty())
            continue;
        record.key = task.GetTaskID();
        AddTask(std::move(task));
        ++count;
    }
    return count;
}

// Unknown or repeated keys do no harm. The result counts the tasks really removed, so one that
// fired in the meantime is not included.
int CTaskMgr::RemoveTasks(const std::vector<CString>& keys)
{
    const std::set<CString> meant(keys.begin(), keys.end());
    return Remove([&](const CMITTask& task) { return meant.contains(task.GetTaskID()); });
}

int CTaskMgr::RemoveAllTasks()
{
    return Remove([](const CMITTask&) { return true; }, IKeloQTEvent::AllRemoved);
}

std::vector<COrder> CTaskMgr::GetWaitingOrders(cstr accountId, cstr symbol) const
{
    std::vector<COrder> waiting;
    // The task's id takes the place of an order number, so that the caller can pass it back to
    // RemoveTasks.
    for (const CMITTask& task : m_algorithm.FindTasks(IsFor(accountId, symbol)))
        waiting.emplace_back(task.GetOrder()).oid = task.GetTaskID();
    return waiting;
}

std::vector<CTaskRecord> CTaskMgr::QueryTasks(cstr accountId, cstr symbol) const
{
    // One empty argument is enough to ask for the tasks of all accounts and symbols.
    const bool isForAll = accountId.empty() || symbol.empty();
    return RecordsOf(m_algorithm.FindTasks(isForAll ? [](const CMITTask&) { return true; } : IsFor(accountId, symbol)));
}

void CTaskMgr::OnLoginEvent(int kind, const VELS_NOTIFY* notice)
{
    if (kind != VelsNotify::TradeStatus)
        return;
    if (notice->isLoggedIn)
        OnLoggedIn();
    PostCall(m_hWnd, [this] { ShowPause(); });
}

void CTaskMgr::OnLoggedIn()
{
    // If tasks are waiting, the note belongs to this run and isn't a leftover.
    if (GetTaskCount() > 0)
        return;
    m_note = GetConfig().GetPersonFolder(TradeHub()->GetTradeUser()) / "TouchOrders.txt";
    if (const auto lost = ReadFile(m_note)) {
        TellUser(Format(LoadString(IDS_LOST_BY_KILL), ToInt(*lost)));
        // With nothing waiting or under way this deletes the note, so the user hears of the loss
        // once.
        NoteWaiting();
    }
}

void CTaskMgr::OnUserLeft()
{
    if (const int lost = RemoveAllTasks())
        TellUser(Format(LoadString(IDS_LOST_BY_LOGOUT), lost));
}

// Sends the touched orders together, one batch for each account. An order that fails its checks doesn't hold up the
// others.
void CTaskMgr::OnTouched(std::unique_ptr<CTaskAlgm1::Tasks> tasks)
{
    std::map<CString, std::vector<COrder>> byAccount;
    int ended = 0;
    for (const CMITTask& task : *tasks) {
        const COrder& order = task.GetOrder();
        MITLog().Info("{} CMITTask::CheckTask - TickUpdate SendOrder {} Price:{:f} Touch Price:{:f}", task.GetTaskID(),
                      task.Describe(), order.userPrice, order.realPrice);
        // The trading day may have ended between the trade and this message, so the task is tested
        // again before its order is sent.
        if (task.HasEnded())
            ++ended;
        else if (const CString problem = FindProblem(order); !problem.empty())
            ReportFailure(order, problem);
        else
            byAccount[order.accountId].push_back(order);
    }
    if (ended > 0)
        TellUser(Format(LoadString(IDS_TRADING_ENDED), ended));
    // Each batch is a posted call of its own with a copy of its orders, so sending one account's
    // orders doesn't hold up this handler.
    for (const auto& [account, orders] : byAccount)
        PostCall(m_hWnd, std::bind_front(&CTaskMgr::Ready2SendOrder, this, orders));
    // Posted behind the batches. The tasks have already left the list, so NoteWaiting could delete
    // the note too early if it ran before Ready2SendOrder has counted their orders in
    // m_ordersUnderWay.
    PostCall(m_hWnd, std::bind_front(&CTaskMgr::OnTasksGone, this, std::move(*tasks), IKeloQTEvent::Touched));
}

void CTaskMgr::OnLateResults(WPARAM, const OrderArray* orders)
{
    for (const COrder* order : *orders) {
        // Orders that were accepted or still have no answer are passed over.
        if (HasFailed(*order))
            ReportFailure(*order, order->resultText);
    }
}

// Checks the connection by a posted call, so that the quote connection's manager handles the event first.
void CTaskMgr::OnQuoteEvent(int event)
{
    if (event == NyDEvent::SystemStatus)
        PostCall(m_hWnd, [this] { ShowPause(); });
}

void CTaskMgr::OnServerTimeTick()
{
    // Clears out tasks that no trade has reached by the end of their day or contract; OnTouched
    // catches those that fire too late.
    if (const int ended = Remove(&CMITTask::HasEnded))
        TellUser(Format(LoadString(IDS_TRADING_ENDED), ended));
}

// The common way out for tasks that did not fire. The event goes out only if something was
// removed, so a time tick without expired tasks causes no work.
int CTaskMgr::Remove(const CTaskAlgm1::Filter& isMeant, IKeloQTEvent::Event event)
{
    const CTaskAlgm1::Tasks removed = m_algorithm.RemoveTasks(isMeant);
    for (const CMITTask& task : removed)
        MITLog().Info("{} CTaskMgr::RemoveTasks {}", task.GetTaskID(), task.Describe());
    if (!removed.empty())
        OnTasksGone(removed, event);
    return static_cast<int>(removed.size());
}

void CTaskMgr::OnTasksGone(const CTaskAlgm1::Tasks& tasks, IKeloQTEvent::Event event)
{
    // Balances the calls in AddTask one by one. Skipping a task here would leave its symbol
    // subscribed.
    for (const CMITTask& task : tasks)
        NyDSymbolRemoveTick(NyDGetSymbol(task.GetOrder().prodId));
    NoteWaiting();
    PostCall(m_hWnd, [this] { ShowPause(); });
    std::vector<CTaskRecord> records = RecordsOf(tasks);
    GetKeloQTHelper().FireQTEvent(event, records);
}

// Saves the number of orders that wait or have no answer yet, so that the next start can tell the user if the program
// was killed.
void CTaskMgr::NoteWaiting() const
{
    std::error_code ignored;
    // Three waiting tasks and two orders being sent give 5. At 0 the file goes away; an error is
    // ignored then, as there may be no file.
    const int count = GetTaskCount() + m_ordersUnderWay;
    if (count == 0)
        std::filesystem::remove(m_note, ignored);
    else if (!m_note.empty() && !WriteFileAtomically(m_note, fmt::to_string(count)))
        MITLog().Error("{} can't be written", m_note.string());
}

// Sends the orders and reports failures. Orders without an answer are reported by SendTradeOrders, and the result of
// their look-up comes to OnLateResults.
void CTaskMgr::Ready2SendOrder(std::vector<COrder> orders)
{
    for (const COrder& order : orders)
        MITLog().Write(LogLevel::Timing,
                       fmt::format("CTaskMgr::Ready2SendOrder SymbolID:{} , MITPrice:{:f}, TradePrcie:{:f}",
                                   order.prodId, order.userPrice, order.price));
    // Kept in a local variable, because this object may be gone when SendTradeOrders returns. In
    // that case no member may be touched, not even m_hWnd.
    const HWND self = m_hWnd;
    const int count = static_cast<int>(orders.size());
    // Raised before sending and lowered afterwards, so that the note covers these orders although
    // they are no longer in the task list.
    m_ordersUnderWay += count;
    SendTradeOrders(COrderTicket::WithoutPress(CTradeUtility::ArrayOf(orders)), this);
    if (!IsWindow(self))
        return;
    m_ordersUnderWay -= count;
    NoteWaiting();
    // Reads the outcome from the same `orders` that were handed over for sending.
    for (const COrder& order : orders) {
        if (HasFailed(order))
            ReportFailure(order, order.resultText);
    }
}

void CTaskMgr::ReportFailure(const COrder& order, cstr reason)
{
    TellUser(Format(LoadString(IDS_FIRED_BUT_FAILED), CTradeFormatUtil::GetSideString(order.bs),
                    order.FormatSymbolString(), CTradeFormatUtil::FormatQuantity(order, order.vol), order.userPrice,
                    reason));
}

void CTaskMgr::ShowPause()
{
    // The number of paused tasks, which is 0 as long as quotes flow.
    const int count = IsQuoteDataFlowing() ? 0 : GetTaskCount();
    // Acts only on a change. If the line drops with 3 tasks, the notice shows 3; after one is
    // removed it shows 2; when quotes return, the count is 0 and an empty text replaces the
    // notice.
    if (std::exchange(m_pausedTasks, count) == count)
        return;
    const CString text = count > 0 ? Format(LoadString(IDS_LINE_LOST), count) : CString();
    MITLog().Info("{} touch orders are paused", count);
    GetVelcMgr().GetHost().ShowPause(text);
}

// Shows the text by a posted call, so that orders which fail together share one notice.
void CTaskMgr::TellUser(cstr text)
{
    MITLog().Error("{}", text);
    m_untoldTexts.push_back(text);
    PostCall(m_hWnd, [this] { ShowUntoldTexts(); });
}

void CTaskMgr::ShowUntoldTexts()
{
    std::vector<CString> texts;
    // The first posted call takes all the texts, so calls queued behind it find nothing to show.
    // The texts A, B, A become "A (×2)" and "B", in the order of their first appearance.
    while (!m_untoldTexts.empty()) {
        // A copy, because erase removes the very element that front() refers to.
        const CString text = m_untoldTexts.front();
        const auto count = std::erase(m_untoldTexts, text);
        texts.push_back(count > 1 ? CString(fmt::format("{} (×{})", text, count)) : text);
    }
    if (!texts.empty())
        GetVelcMgr().GetHost().ShowWarning(Join(texts, "\n\n"));
}

CTaskMgr* GetMITHost()
{
    return s_host;
}

bool AreTouchOrdersWaiting()
{
    return s_host && s_host->GetTaskCount() > 0;
}

// Returns true if the caller may go on. Without waiting tasks it asks just the plain question;
// otherwise it puts the number of orders that would be lost in front.
bool AskToDropTouchOrders(CWnd* owner, cstr question)
{
    if (!AreTouchOrdersWaiting())
        return AskUser(owner, question);
    // Trades go on arriving while the question is open, so tasks can fire before the user answers.
    // Counting before and after reveals it: 4 before and 6 after means 2 orders fired.
    const int firedBefore = s_host->GetFiredCount();
    if (!AskUser(owner, Format(LoadString(IDS_WOULD_BE_LOST), s_host->GetTaskCount()) + "\n" + question))
        return false;
    // The manager may have been destroyed while the question was open, so the pointer is tested
    // again.
    const int fired = s_host ? s_host->GetFiredCount() - firedBefore : 0;
    if (fired > 0)
        ShowMessageBox(owner, Format(LoadString(IDS_FIRED_MEANWHILE), fired));
    // Even after a yes the answer is no if orders fired meanwhile, because the user agreed without
    // knowing of them and should look at them first.
    return fired <= 0;
}
