/*
 * Plays a trader who sends, changes and cancels random orders at a simulated broker while the line
 * and the answers are disturbed. Run alternates blocks of such deeds with Check, which first calms
 * the line and waits for open look-ups, then compares the broker's books with the diary, the order
 * list and the reports. The diary outlives a killed process, so the next one can check what the
 * last one left. Deeds nest: a call that waits for an answer handles messages, and these may start
 * further deeds or answer dialogs.
 */
#include "tests/storm/OrderStorm.h"

#include "app/commands/ManagerCommands.h"
#include "frame/manager/FrameMgr.h"
#include "modules/trade/Requests.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/core/ScopeExit.h"
#include "platform/dialogs/DialogIds.h"
#include "services/Session.h"
#include "simulator/host/BrokerHost.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/host/LoginHost.h"
#include "trade/bucket/BucketOrderMgr.h"
#include "trade/bucket/BucketSender.h"
#include "trade/bucket/StoredOrders.h"
#include "trade/frame/SendOrders.h"
#include "trade/mit/TaskMgr.h"

#include <iostream>

using namespace std::chrono_literals;

namespace {

// Runs parallel to accountKinds: the same index must give an account and its kind, as LiveOrders
// and CheckReports rely on it.
constexpr const char* accounts[] = {"SIM0-0000001", "SIM0-1000001", "SIM0-2000001"};
constexpr UINT answerTimer = 1;
constexpr int answerPauseMs = 20;
constexpr int accountKinds[] = {AccountKind::Securities, AccountKind::Futures, AccountKind::SubBrokerage};

bool IsLocked(const COrder& order)
{
    return order.sendState == SendState::Unknown;
}

// Orders that were filled or cancelled stand too, because the broker did take them.
bool Stands(const Broker::Order& order)
{
    return order.state != Broker::OrderState::Refused;
}

// Both overloads below end here, so a broker's order and a report's record can be compared as
// plain text.
CString TextOf(int state, int filled, int cancelled, double price)
{
    return fmt::format("state {}, {} filled, {} taken back, at {}", state, filled, cancelled, price);
}

CString TextOf(const Broker::Order& order)
{
    return TextOf(static_cast<int>(order.state), static_cast<int>(order.filled), static_cast<int>(order.cancelled),
                  Broker::FromPrice(order.request.price));
}

CString TextOf(const NyTP_QUERYORDER_RECORD& order)
{
    return TextOf(order.state, order.qtyMatched, order.qtyCancelled, order.price);
}

}  // namespace

struct COrderStorm::Prompts : IOrderPrompts {
    explicit Prompts(CDiary& diary)
        : diary(diary)
    {
    }

    void Confirm(const OrderArray& orders, OrderAction action, CWnd*, std::stop_token,
                 const std::function<void()>& send) override
    {
        // The CID goes into the diary before send(), so an order is known even if the process is
        // killed while sending it. Changes and cancellations concern orders that are noted
        // already.
        if (action == OrderAction::New) {
            for (const COrder* order : orders)
                diary.NoteOrder(order->cid);
        }
        send();
    }
    void ShowProblem(cstr, CWnd*) override {}

    CDiary& diary;
};

COrderStorm::COrderStorm(const Path& folder, unsigned seed)
    : m_diary(folder / "diary.txt")
    , m_random(seed)
    , m_prompts(std::make_shared<Prompts>(m_diary))
{
    // The window and its timer come before the client, so that a dialog that appears while the
    // client starts can be answered.
    CreateMessageWindow();
    SetTimer(answerTimer, answerPauseMs);
    m_client.emplace();
    // Moves the clock forward only; a clock that is already later stays as it is.
    if (CTime(20250303, 100000) > CEmbeddedServices::Shared()->Context().clock.Now())
        Do("time 20250303-100000");  // a time at which the market in Hong Kong is open
    DealMgr()->SetPrompts(m_prompts);
    DealMgr()->SetLookUpPauses({50ms, 200ms, 500ms});
    CEmbeddedServices::Shared()->Login().Line().SetTimeOut(300ms);
    // A tab that an earlier run has stored is used again, together with its rows, which
    // CheckBucket still expects to find.
    if (GetBucketOrderMgr()->GetTabs("X", BucketType::Securities).empty())
        GetBucketOrderMgr()->AddTab({}, "X", BucketType::Securities, 0, "storm");
    m_nextNumber =
        static_cast<int>(m_diary.GetRows().size() + m_diary.GetTouches().size()) + m_diary.GetCounts().size();
}

COrderStorm::~COrderStorm()
{
    // Assigning an empty jthread joins the old one, which still calls Do through this object.
    m_cutter = {};
    DestroyWindow();
}

void COrderStorm::Run(int orders)
{
    using Deed = void (COrderStorm::*)();
    constexpr Deed deeds[] = {&COrderStorm::SendSome,   &COrderStorm::SendSome,   &COrderStorm::SendSome,
                              &COrderStorm::FillBucket, &COrderStorm::SendBucket, &COrderStorm::ChangeSome,
                              &COrderStorm::CancelSome, &COrderStorm::SendAgain,  &COrderStorm::TouchSome};
    constexpr int deedsBetweenChecks = 150;
    // Checks what the last process left behind before new deeds change it.
    Check();
    // The count is compared only between blocks of 150 deeds, so more than `orders` orders may be
    // sent. The first fault also ends the loop after its block.
    while (m_diary.GetOrderCount() < orders && !HasFaults()) {
        for (int count = 0; count < deedsBetweenChecks; ++count) {
            MakeTrouble();
            (this->*deeds[Pick(m_random, std::size(deeds))])();
            PumpMessages();
            if (Pick(m_random, 12) == 0)
                Do(fmt::format("step {}", 1 + Pick(m_random, 6)));
            if (Pick(m_random, 80) == 0)
                LogInAgain();
        }
        Check();
    }
}

LRESULT COrderStorm::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_TIMER && wParam == answerTimer)
        AnswerDialog();
    if (message == WM_ORDER_RESULTS) {  // outcomes of orders whose answer was lost, and that were looked up later
        for (const COrder* order : *reinterpret_cast<const OrderArray*>(lParam)) {
            // If the CID is not in m_unanswered, the call that sent the order has not returned
            // yet. Hand then finds it in m_settledEarly. An order that is still Unknown stays in
            // m_unanswered.
            if (order->sendState != SendState::Unknown && !m_unanswered.erase(order->cid))
                m_settledEarly.insert(order->cid);
            m_diary.NoteOutcome(order->cid, order->sendState);
            m_diary.NoteCount(order->sendState == SendState::Unknown ? "look-up-failed" : "looked-up");
            // SendAgain takes its orders from here.
            if (order->sendState == SendState::Missing)
                m_notFound.push_back(*order);
        }
    }
    return CWnd::WindowProc(message, wParam, lParam);
}

std::vector<Broker::Order> COrderStorm::Books() const
{
    std::vector<Broker::Order> all;
    for (const char* account : accounts)
        std::ranges::copy(CEmbeddedServices::Shared()->Trading().Core().OrdersOf(account), std::back_inserter(all));
    return all;
}

std::string COrderStorm::Do(cstr command) const
{
    return CEmbeddedServices::Shared()->Do(command);
}

// AnswerDialog sends IDOK to the topmost dialog. In a question about orders IDOK means No, and IDYES is sent if a
// second order is wanted. Pressing Enter would not do, because such a question takes only the keys of its answers.
void COrderStorm::AnswerDialog()
{
    constexpr int IDC_LOGIN_ID = 1124;
    CWnd* const dialog = GetInnermostModal();
    if (!dialog)
        return;
    // m_client answers the first login, and each login dialog takes only one answer
    const bool isLogin = dialog->GetDlgItem(IDC_LOGIN_ID);
    // The exchange stores this dialog's handle and returns the previous one, so the first tick
    // answers a new login dialog and later ticks leave it alone. While m_client is still being
    // constructed it counts as empty, and login dialogs are not touched.
    if (!isLogin || (m_client && std::exchange(m_answeredLogin, dialog->m_hWnd) != dialog->m_hWnd))
        dialog->PostMessage(WM_COMMAND, m_wantsSecond && dialog->GetDlgItem(IDYES) ? IDYES : IDOK);
}

void COrderStorm::Complain(cstr what)
{
    ++m_faults;
    std::cerr << "FAULT: " << what << std::endl;
}

void COrderStorm::MakeTrouble()
{
    constexpr const char* troubles[] = {"order drop",     "order drop 2",      "order lose",          "order lose 2",
                                        "delay order 40", "delay order 60000", "order refuse 1234 NO"};
    Do("delay order 0");
    // Of the 20 values, 0 to 6 send a command from the table, 17 waits for the cutter, 18 and 19
    // cut the line, and 7 to 16 do nothing more.
    const int chance = Pick(m_random, 20);
    if (chance < static_cast<int>(std::size(troubles))) {
        Do(troubles[chance]);
        m_diary.NoteCount(fmt::format("trouble-{}", chance));
    }
    // A jthread stays joinable after its function has ended, so there is no new cut until the old
    // thread was joined, here at 17 or in CalmLine.
    if (chance >= 18 && !m_cutter.joinable()) {
        m_diary.NoteCount("line-cut");
        const int before = Pick(m_random, 60), cut = 20 + Pick(m_random, 400);
        const char* how = chance == 18 ? "line off" : "line silent";
        // Runs beside the deeds, so the line can fail while an order is on its way: after 0 to 59
        // ms, for 20 to 419 ms. The random numbers are drawn beforehand, as m_random belongs to
        // the main thread.
        m_cutter = std::jthread([this, before, cut, how] {
            std::this_thread::sleep_for(before * 1ms);
            Do(how);
            std::this_thread::sleep_for(cut * 1ms);
            Do("line on");
        });
    } else if (chance == 17) {
        m_cutter = {};
    }
}

void COrderStorm::CalmLine()
{
    // The thread must be joined first. Otherwise its "line off" could come after the "line on"
    // below and leave the line dead during the checks.
    m_cutter = {};
    for (const char* end : {"line on", "delay order 0", "order drop 0", "order lose 0", "order refuse 1 - 0"})
        Do(end);
}

void COrderStorm::CalmDown()
{
    CalmLine();
    // The results of look-ups come as WM_ORDER_RESULTS, so messages must be handled here for
    // m_unanswered to become empty.
    if (!PumpUntil([&] { return m_unanswered.empty() && IsSessionLive(); }))
        Complain(fmt::format("{} orders were never looked up", m_unanswered.size()));
}

// Logs out and in again. A logout ends the look-ups of unanswered orders without a message. The reports show what
// became of these orders.
void COrderStorm::LogInAgain()
{
    CalmLine();
    Logout();
    // No message will remove these CIDs any more, and CalmDown would wait for them in vain.
    m_unanswered.clear();
    m_settledEarly.clear();
    // The login is posted and runs from the message loop. AnswerDialog confirms its dialog on a
    // later tick of the timer.
    CFrameMgr::Get()->PostMessage(WM_COMMAND, ManagerCommand::LogIn);
    PumpMessages();
    if (!PumpUntil([&] { return IsSessionLive() && DealMgr()->TradeConnState({}) == ConnState::In; }))
        Complain("the login does not come back");
    m_diary.NoteCount("login");
}

// Sends further orders while others are still unanswered.
void COrderStorm::SendSomethingMeanwhile()
{
    using Deed = void (COrderStorm::*)();
    static constexpr Deed deeds[] = {&COrderStorm::SendSome, &COrderStorm::SendSome, &COrderStorm::SendBucket,
                                     &COrderStorm::ChangeSome, &COrderStorm::CancelSome};
    constexpr int mostUnderWay = 12;
    // Nothing happens at once: the call is posted and runs when messages are next handled, as a
    // rule while the caller waits for its own answer.
    PostCall(m_hWnd, [this] {
        // Does nothing if the caller's order is already through. The limit on depth and the chance
        // of one in four keep the nesting from going on for ever, since the deeds below post such
        // calls themselves.
        if (!OrdersUnderWay().IsAnyUnderWay() || m_underWay >= mostUnderWay || Pick(m_random, 4) == 0)
            return;
        const ScopedValue deeper(m_underWay, m_underWay + 1);
        // The outer deed counts as well: the first nested one sets m_underWay to 1 and is noted as
        // under-way-2.
        m_diary.NoteCount(fmt::format("under-way-{}", m_underWay + 1));
        (this->*deeds[Pick(m_random, std::size(deeds))])();
    });
}

void COrderStorm::SendSome()
{
    COrder first = AnyOrder(m_random);
    std::vector<COrder> orders{first};
    for (int more = Pick(m_random, 3); more > 0; --more) {
        // Orders for another account are dropped, so one to three orders go out together, all for
        // the same account.
        if (const COrder other = AnyOrder(m_random); other.accountId == first.accountId)
            orders.push_back(other);
    }
    Hand(std::move(orders));
}

// Admit asks COrderGate whether the orders may be sent. Same::Price: as in a list of orders, two orders at different
// prices do not count as the same order sent twice.
std::optional<COrderTicket> COrderStorm::Admit(std::vector<COrder>& orders, int auth)
{
    // Hand and Change read CID and send state back from their vectors after sending, so the
    // elements must stay where they are until then.
    auto ticket = COrderGate::Admit(m_client->Frame(), CTradeUtility::ArrayOf(orders), auth, {},
                                    COrderGate::Asks::Always, COrderGate::Same::Price);
    m_diary.NoteCount(ticket ? "admitted" : "held-back");
    return ticket;
}

void COrderStorm::Hand(std::vector<COrder> orders)
{
    // Must come before Admit and SendTradeOrders, because the posted deed is meant to run while
    // these wait.
    SendSomethingMeanwhile();
    std::optional<COrderTicket> ticket = Admit(orders);
    if (!ticket)
        return;
    SendTradeOrders(std::move(*ticket), this);
    for (const COrder& order : orders) {
        // The look-up has already noted the final outcome. Going on would overwrite it in the
        // diary with the older state of this copy, perhaps Unknown.
        if (m_settledEarly.erase(order.cid))
            continue;
        // Confirm notes each new order before it is sent, so a CID without an entry never got that
        // far.
        if (!m_diary.GetOutcomes().contains(order.cid)) {
            m_diary.NoteCount("not-valid");
            fmt::print("not valid: {} type {} at {}: {}\n", order.prodId, order.tradeType, order.price,
                       static_cast<int>(order.IsValid()));
            continue;
        }
        m_diary.NoteOutcome(order.cid, order.sendState);
        m_diary.NoteCount(fmt::format("type-{}-end-{}", order.tradeType, static_cast<int>(order.sendState)));
        // From here on WM_ORDER_RESULTS has to settle the order, and CalmDown waits for that.
        if (order.sendState == SendState::Unknown)
            m_unanswered.insert(order.cid);
    }
}

// Sends an order again that the broker does not list.
void COrderStorm::SendAgain()
{
    if (m_notFound.empty())
        return;
    COrder order = m_notFound.back();
    m_notFound.pop_back();
    // Makes AnswerDialog choose IDYES until this method returns, also for deeds that run nested
    // inside Hand.
    const ScopedValue wantsSecond(m_wantsSecond, true);
    m_diary.NoteCount("sent-again");
    Hand({order});
}

const CBucketTabItem& COrderStorm::Tab() const
{
    return *GetBucketOrderMgr()->GetTabs("X", BucketType::Securities).at(0);
}

void COrderStorm::FillBucket()
{
    const CString tab = Tab().key;
    std::vector<CString> keys;
    // Adds four rows if there are fewer than 100, so the tab holds 103 at most after this.
    for (int count = Tab().GetOrders().size() < 100 ? 4 : 0; count > 0; --count) {
        const COrder order = NumberedOrder(++m_nextNumber);
        m_diary.NoteCount("numbered");
        GetBucketOrderMgr()->AddOrderCopy({}, tab, order);
        keys.push_back(KeyOf(order));
    }
    if (!GetBucketOrderMgr()->Save())
        return Complain("the bucket was not saved");
    // Rows are noted only once they are saved. The other way round, a kill in between would leave
    // a key in the diary that is in no place, and CheckBucket would call it lost.
    for (cstr key : keys)
        m_diary.NoteRow(key);
}

void COrderStorm::SendBucket()
{
    std::vector<COrder> orders;
    for (const COrder& order : Tab().GetOrders()) {
        // A locked row may already be at the broker, so sending it again could buy twice. The
        // codes are completed in the copy, not in the row of the tab.
        if (!IsLocked(order) && orders.size() < 6)
            CompleteFromCodes(orders.emplace_back(order));
    }
    if (orders.empty())
        return;
    SendSomethingMeanwhile();
    if (auto ticket = Admit(orders))
        CBucketSender::Get()->Send(Tab().key, std::move(*ticket));
}

std::vector<COrder> COrderStorm::LiveOrders(cstr accountId) const
{
    // The account's position in `accounts` selects its kind, so accountId must be one of the three
    // listed there.
    const auto kind = accountKinds[std::ranges::find(accounts, accountId) - accounts];
    std::vector<COrder> live;
    for (const auto& record : NyTPGet_QueryAll(DealMgr()->GetTSObject(), {.kind = kind, .accountId = accountId})) {
        COrder order;
        // An order is live if its action flags still allow it to be cancelled, at home or
        // overseas.
        if (order.ImportQueryResData(record) && (order.actionFlags & (ActionFlag::Cancel | ActionFlag::CancelOverseas)))
            live.push_back(order);
    }
    return live;
}

void COrderStorm::Change(COrder order, int auth)
{
    const int oid = ToInt(order.oid);
    const auto& broker = CEmbeddedServices::Shared()->Trading().Core();
    const CString before = TextOf(*broker.FindOrder(oid));
    // The reference stays valid while nested deeds add entries, because a std::map does not move
    // its elements.
    Changes& changes = m_changes[order.oid];
    // True if no other change of this order is under way. `turn` then shows later whether another
    // one began in the meantime.
    const bool isFirst = changes.begun == changes.ended;
    const int turn = ++changes.begun;
    SendSomethingMeanwhile();
    std::vector<COrder> one{order};
    std::optional<COrderTicket> ticket = Admit(one, auth);
    const bool isAdmitted = ticket.has_value();
    if (isAdmitted)
        SendTradeOrders(std::move(*ticket), this);
    // Must happen before the early return, or this order would look busy for ever and no later
    // change of it would be judged.
    ++changes.ended;
    if (!isAdmitted)
        return;
    order = one[0];
    const CString after = TextOf(*broker.FindOrder(oid));
    m_diary.NoteCount(fmt::format("change-{}-end-{}", auth, static_cast<int>(order.sendState)));
    // Before and after can be compared only if this change was alone. If B starts inside A, A sees
    // begun 2 > turn 1, and B saw begun 1 and ended 0, so neither is judged.
    if (!isFirst || changes.begun > turn)
        return m_diary.NoteCount("changes-together");
    const bool isChanged = before != after;
    // An order whose state is Unknown passes both tests, as either result is possible.
    if (order.sendState == SendState::Accepted && !isChanged)
        Complain("an accepted change of " + order.oid + " did not happen: " + after);
    if ((order.sendState == SendState::NotSent || order.sendState == SendState::Refused) && isChanged)
        Complain("a refused change of " + order.oid + " happened: " + before + " -> " + after);
}

void COrderStorm::ChangeSome()
{
    std::vector<COrder> live = LiveOrders(accounts[Pick(m_random, 2)]);
    if (live.empty())
        return;
    COrder order = live[Pick(m_random, static_cast<int>(live.size()))];
    // The quantity drops by one unit only if something is left. With a unit of 1000, an order for
    // 1000 gets a new price instead.
    if (order.vol > 1 && order.dealType == NyT_DEAL::Securities && Pick(m_random, 2)
        && order.vol > order.GetVolUnit()) {
        order.vol -= order.GetVolUnit();
        Change(order, AUTH_OPTION::ChangeQuantity);
    } else {
        const auto key = CStockMgr2::GetNewStockKey(order.prodId);
        order.price = key->PriceToDouble(key->FindUpperPrice(key->PriceFromDouble(order.price)));
        Change(order, AUTH_OPTION::ChangePrice);
    }
}

void COrderStorm::CancelSome()
{
    constexpr std::size_t mostLive = 40;
    for (const char* account : accounts) {
        std::vector<COrder> live = LiveOrders(account);
        std::ranges::shuffle(live, m_random);
        // Below 40 live orders one random order is cancelled. From 40 on, 20 go out in one ticket,
        // which keeps the books from growing too fast.
        if (!live.empty() && live.size() < mostLive) {
            Change(live[0], AUTH_OPTION::Cancel);
        } else if (live.size() >= mostLive) {
            live.resize(mostLive / 2);
            // Counts as a change of each order, so that a Change under way on one of them does not
            // judge a result that this cancellation caused.
            for (const COrder& order : live)
                ++m_changes[order.oid].begun;
            SendSomethingMeanwhile();
            if (auto ticket = Admit(live, AUTH_OPTION::Cancel))
                SendTradeOrders(std::move(*ticket), this);
            // Also runs when the orders were held back, so that begun and ended match again.
            for (const COrder& order : live)
                ++m_changes[order.oid].ended;
            m_diary.NoteCount("cancelled-together");
        }
    }
}

void COrderStorm::TouchSome()
{
    COrder order = NumberedOrder(++m_nextNumber);
    m_diary.NoteCount("numbered");
    const auto key = CStockMgr2::GetNewStockKey(order.prodId);
    const double last = CStockMgr2::GetPriceNow(*key);
    order.serviceId = DealMgr()->GetTSObject()->GetConfig().tsid;
    order.userPrice = key->PriceToDouble(key->FindLowerPrice(key->PriceFromDouble(last)));
    if (!CTaskMgr::FindProblem(order).empty())
        return m_diary.NoteCount("touch-not-valid");
    // The task sends this order later under a CID that is not noted here, so the diary keeps its
    // stock and quantity for CheckBooks. Noting comes first, as the order may go out as soon as
    // the task exists.
    m_diary.NoteTouch(KeyOf(order));
    GetMITHost()->AddTask(CMITTask(order, 0, last));
    // Moves the price to the one the task waits for, which lies below the last price.
    Do(fmt::format("price {} {}", order.prodId, order.userPrice));
}

void COrderStorm::Check()
{
    // Comes first, because the checks compare settled states and need a working line.
    CalmDown();
    CheckBucket();
    CheckBooks();
    CheckReports();
    CheckSecrets();
    m_diary.NoteCount("checks");
}

void COrderStorm::CheckBooks()
{
    std::map<CString, int> byCid;
    std::set<CString> touched;
    for (const Broker::Order& order : Books()) {
        const CString cid = order.request.cid,
                      key = KeyOf(order.request.product, static_cast<int>(order.request.quantity));
        if (++byCid[cid] > 1)
            Complain("twice at the broker: " + cid);
        if (m_diary.GetOutcomes().contains(cid))
            continue;
        // The insertion fails for a key that was seen before, so one touch accounts for one order
        // at the broker and no more.
        if (!m_diary.GetTouches().contains(key) || !touched.insert(key).second)
            Complain("nobody sent " + cid + " " + key);
    }
    for (const Broker::Order& order : Books()) {
        const auto outcome = m_diary.GetOutcomes().find(order.request.cid);
        // An order without an outcome was noted but not answered before the process ended. Whether
        // it stands at the broker proves nothing.
        if (outcome == m_diary.GetOutcomes().end() || !outcome->second)
            continue;
        if (Stands(order) && (*outcome->second == SendState::NotSent || *outcome->second == SendState::Refused))
            Complain("called failed, but stands at the broker: " + outcome->first);
    }
    // The opposite direction: what was accepted must be in the books, whatever has become of it
    // since. Unknown and Missing are not judged, since such an order may still arrive.
    for (const auto& [cid, outcome] : m_diary.GetOutcomes()) {
        if (outcome == SendState::Accepted && !byCid.contains(cid))
            Complain("accepted, but the broker does not have " + cid);
    }
}

// Checks that each row of the order list is either at the broker or still in the list, never both.
void COrderStorm::CheckBucket()
{
    // Rows may be locked since an earlier process was killed, so their look-up is started here and
    // not just awaited.
    CBucketSender::Get()->LookUpUnanswered(Tab().key);
    if (!PumpUntil([&] { return std::ranges::none_of(Tab().GetOrders(), IsLocked); }))
        Complain("a row of the bucket stays locked");
    std::map<CString, int> places;
    for (const COrder& order : Tab().GetOrders())
        ++places[KeyOf(order)];
    for (const Broker::Order& order : Books()) {
        if (Stands(order))
            ++places[KeyOf(order.request.product, static_cast<int>(order.request.quantity))];
    }
    for (cstr key : m_diary.GetRows()) {
        // 0 means that the row is lost; 2 that it was sent but kept, or sent twice. A refused
        // order does not count as a place, so its row must still be in the list.
        if (places[key] != 1)
            Complain(fmt::format("a row of the bucket is in {} places: {}", places[key], key));
    }
}

// Checks that a query and the pushed reports both agree with the broker's books.
void COrderStorm::CheckReports()
{
    ITSObject* service = DealMgr()->GetTSObject();
    for (std::size_t i = 0; i < std::size(accounts); ++i) {
        std::map<CString, CString> expected;
        for (const Broker::Order& order : CEmbeddedServices::Shared()->Trading().Core().OrdersOf(accounts[i]))
            expected[order.request.cid] = TextOf(order);

        // Keyed by CID, so the order in which the records arrive does not matter.
        const auto facts = [](const auto& records) {
            std::map<CString, CString> shown;
            for (const NyTP_QUERYORDER_RECORD& record : records)
                shown[record.cid] = TextOf(record);
            return shown;
        };
        NyTP_ACCOUNT_INFO account;
        CDealMgr::BuildRequestAccInfo(service, account, accounts[i], {}, accountKinds[i]);
        const auto pushed = [&] { return facts(NyTPGet_QueryAll(service, account)); };
        // Pushed reports arrive with the messages and may lag behind the books, so they get time
        // to catch up. The query below is compared at once.
        if (!PumpUntil([&] { return pushed() == expected; }))
            Complain(fmt::format("{}: the pushed orders ({}) are not those of the broker ({})", accounts[i],
                                 pushed().size(), expected.size()));
        const TSRequestPtr request =
            accountKinds[i] == AccountKind::Futures ? NyTPRequest_TFXQueryAll(service) : NyTPRequest_QueryAll(service);
        request->SetAccountInfo(account);
        const TSResultPtr result = DealMgr()->HandleRequest(request);
        const auto listed = result ? NyTPResult_QueryAll(*result) : std::nullopt;
        if (!listed || facts(*listed) != expected)
            Complain(fmt::format("{}: the order report ({}) is not that of the broker ({})", accounts[i],
                                 listed ? listed->GetCount() : -1, expected.size()));
    }
}

// Checks that no file holds the password, or the key that each order carries.
void COrderStorm::CheckSecrets()
{
    const std::string secrets[] = {"demo1234", *CEmbeddedServices::Shared()->Trading().Core().TradeKeyOf("demo")};
    // The diary lies beside the data folder and is not searched.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(DataFolder())) {
        const auto bytes = ReadFile(entry.path());
        for (const std::string& secret : secrets) {
            if (bytes && bytes->find(secret) != bytes->npos)
                Complain("a secret lies in " + entry.path().string());
        }
    }
}
