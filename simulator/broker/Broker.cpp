/*
 * Runs the simulated broker: it admits requests by trade key, decides on them, and keeps accounts
 * and orders in a ledger that can be rebuilt from a journal. Each change is an event. Record
 * applies it to the ledger at once and queues it; Commit writes the queue to the journal and only
 * then tells the listeners. Client requests pass through Serve, which brings the calendar up to
 * date first, while OnTick and OnClock drive plans and matching from outside. The mutex is
 * recursive because public methods call one another while they hold it.
 */
#include "simulator/broker/Broker.h"

#include "simulator/broker/Acceptance.h"
#include "simulator/broker/Cashier.h"
#include "simulator/broker/Expiry.h"
#include "simulator/broker/Plans.h"
#include "simulator/login/Secrets.h"

#include <ranges>

namespace Broker {
namespace {

using Kind = Event::Kind;

// The answer that the order got when it was placed. It follows from the order's first step, so it never changes.
Answer FirstAnswerTo(const Order& order)
{
    // A refused order keeps its oid but has no order number; code 0 stands for acceptance.
    if (order.steps.front().action == Action::Refused)
        return {order.code, order.codeText, order.oid, {}};
    return {0, {}, order.oid, order.OrderNo()};
}

// True when `request` has the same terms as the request that placed the order. The order itself isn't compared, since
// its price and price type may have changed since.
bool AsksForTheSame(const OrderRequest& request, const Order& order)
{
    const auto termsOf = [](const OrderRequest& r) {
        return std::tie(r.tradeType, r.credit, r.product, r.product2, r.side, r.side2, r.quantity, r.condition,
                        r.offset);
    };
    if (termsOf(request) != termsOf(order.request))
        return false;
    // The first step still holds the price as placed, even if the order was repriced later. For
    // fixed-price trades the price is not compared.
    if (request.priceType == PriceType::Limit && request.tradeType != TradeType::FixedPrice)
        return request.price == order.steps.front().price;
    // Once a price change is among the steps, the order's price type no longer proves what was
    // first asked, so a different one is let pass.
    return request.priceType == order.request.priceType
           || std::ranges::count(order.steps, Action::Price, &OrderStep::action) > 0;
}

// Answers a request whose CID was used before. With other terms it is refused: it must neither pass for accepted nor
// become a second order.
Answer AnswerToCopy(const OrderRequest& copy, const Order& order)
{
    const Answer first = FirstAnswerTo(order);
    // A first refusal is repeated whatever the terms of the copy, since no accepted order exists
    // that it could be confused with.
    if (first.code != 0 || AsksForTheSame(copy, order))
        return first;
    Answer refusal = AnswerOf(Refusal::TakenWithOtherTerms);
    refusal.oid = order.oid;  // tells the client that its CID is used up
    return refusal;
}

}  // namespace

// The office reports its events through the callback to Record, so they take the same way into
// ledger and journal as those made here. Load runs last because it replays into the ledger and
// needs the other members.
CBroker::CBroker(const IExchange& exchange, const CHabits& habits, std::recursive_mutex& mutex, Path journalFile,
                 BrokerSettings settings)
    : m_exchange(exchange)
    , m_habits(habits)
    , m_journalFile(std::move(journalFile))
    , m_settings(std::move(settings))
    , m_mutex(mutex)
    , m_today(exchange.Now().date)
    , m_ledger(m_habits)
    , m_office{exchange, m_settings.tariff, m_ledger, [this](Event event) { Record(std::move(event)); }}
{
    Load();
}

Result<std::string, Refusal> CBroker::LogIn(const std::string& user)
{
    const std::scoped_lock lock(m_mutex);
    if (!m_journal)
        return Refusal::OutOfService;
    // Read before OpenPurses, which may put the first entries into the ledger. Start holdings are
    // brought in only for a ledger that was empty.
    const bool isNew = m_ledger.IsEmpty();
    for (const AccountTerms& terms : accountTerms)
        OpenPurses(m_office, terms);
    if (isNew)
        BringInShares();
    FollowCalendar();
    if (!Commit())
        return Refusal::OutOfService;

    // The key is handed out only after the commit has succeeded. A further login by the same user
    // adds another key, and the earlier ones stay valid until their own logout.
    const std::string tradeKey = RandomKey();
    m_usersByTradeKey[tradeKey] = user;
    return tradeKey;
}

void CBroker::LogOut(const std::string& tradeKey)
{
    const std::scoped_lock lock(m_mutex);
    m_usersByTradeKey.erase(tradeKey);
}

std::vector<std::string> CBroker::Users() const
{
    const std::scoped_lock lock(m_mutex);
    const auto users = m_usersByTradeKey | std::views::values;
    // There is one entry per trade key, so a user who has logged in twice appears twice.
    return {users.begin(), users.end()};
}

CBroker::Answers CBroker::Place(const std::string& tradeKey, std::span<const OrderRequest> requests)
{
    return Serve([&] {
        std::vector<Answer> answers;
        // Each event is applied as soon as it is recorded, so a later request in the list already
        // sees the money and contracts that earlier ones hold back.
        for (const OrderRequest& request : requests)
            answers.push_back(PlaceOne(tradeKey, request));
        return answers;
    });
}

CBroker::Answers CBroker::Change(const std::string& tradeKey, std::span<const ChangeRequest> requests)
{
    return Serve([&] {
        std::vector<Answer> answers;
        for (const ChangeRequest& request : requests)
            answers.push_back(ChangeOne(tradeKey, request));
        return answers;
    });
}

std::optional<Answer> CBroker::SetPlan(const std::string& tradeKey, const PlanRequest& request)
{
    return ServeOne(tradeKey, request.order.account, [&] {
        const Answer answer = Broker::SetPlan(m_office, request);
        // The condition of the new plan may be met already. Releasing before matching gives an
        // order that comes out of it the chance to fill within this request.
        ReleasePlans(m_office, request.order.product);
        m_matcher.Match(request.order.product);
        return answer;
    });
}

std::optional<Answer> CBroker::Subscribe(const std::string& tradeKey, const SubscriptionRequest& request)
{
    return ServeOne(tradeKey, request.account, [&] { return Broker::Subscribe(m_office, request); });
}

CBroker::Answers CBroker::Transact(const std::string& tradeKey, std::span<const Business> businesses)
{
    return Serve([&] {
        std::vector<Answer> answers;
        for (const auto& [account, decide] : businesses) {
            const Refusal refusal = Admit(tradeKey, account);
            answers.push_back(refusal == Refusal::None ? decide(m_office) : AnswerOf(refusal));
        }
        // Runs once after all businesses, for all products, because a business names only its
        // account and not what it affects. A refused business does not stop those after it.
        m_matcher.MatchAll();
        return answers;
    });
}

Refusal CBroker::Authorize(const std::string& tradeKey, const std::string& account) const
{
    const std::scoped_lock lock(m_mutex);
    return Admit(tradeKey, account);
}

std::optional<std::string> CBroker::UserOf(const std::string& tradeKey) const
{
    const std::scoped_lock lock(m_mutex);
    const auto found = m_usersByTradeKey.find(tradeKey);
    return found != m_usersByTradeKey.end() ? std::optional(found->second) : std::nullopt;
}

std::optional<std::string> CBroker::TradeKeyOf(const std::string& user) const
{
    const std::scoped_lock lock(m_mutex);
    const auto found = std::ranges::find_if(m_usersByTradeKey, [&](const auto& entry) { return entry.second == user; });
    return found != m_usersByTradeKey.end() ? std::optional(found->first) : std::nullopt;
}

std::optional<Product> CBroker::FindProduct(const std::string& code) const
{
    const std::scoped_lock lock(m_mutex);
    return m_exchange.FindProduct(code);
}

std::optional<Order> CBroker::FindOrder(int oid) const
{
    const std::scoped_lock lock(m_mutex);
    const Order* order = m_ledger.FindOrder(oid);
    // Returns a copy, because a pointer into the ledger could be used after the lock is gone, when
    // Load may have replaced the ledger.
    return order ? std::optional(*order) : std::nullopt;
}

std::vector<Order> CBroker::PastOrdersOf(const std::string& account) const
{
    const std::scoped_lock lock(m_mutex);
    std::vector<Order> orders;
    std::ranges::copy_if(m_ledger.PastOrders(), std::back_inserter(orders),
                         [&](const Order& order) { return order.request.account == account; });
    return orders;
}

std::vector<Order> CBroker::ListedOrdersOf(const std::string& account) const
{
    const std::scoped_lock lock(m_mutex);
    const Account* found = m_ledger.FindAccount(account);
    std::vector<Order> orders;
    // After the roll-over the account is already on its next trade date, but until that date
    // arrives the orders of the trade date just before it stay listed. With a trade date of
    // Monday, Friday's orders are listed through Sunday and dropped on Monday.
    if (found && m_exchange.Now().date < found->tradeDate) {
        orders = PastOrdersOf(account);
        std::erase_if(
            orders, [&](const Order& order) { return m_exchange.NextTradingDay(order.tradeDate) != found->tradeDate; });
    }
    std::ranges::move(OrdersOf(account), std::back_inserter(orders));
    return orders;
}

std::vector<Order> CBroker::OrdersOf(const std::string& account) const
{
    const std::scoped_lock lock(m_mutex);
    std::vector<Order> orders;
    for (const Order& order : m_ledger.Orders() | std::views::values) {
        if (order.request.account == account)
            orders.push_back(order);
    }
    return orders;
}

Statement CBroker::StatementOf(const std::string& account) const
{
    const std::scoped_lock lock(m_mutex);
    const Account* found = m_ledger.FindAccount(account);
    return found ? Broker::StatementOf(*found, m_ledger, m_exchange) : Statement();
}

AccountPast CBroker::PastOf(const std::string& account) const
{
    const std::scoped_lock lock(m_mutex);
    const Account* found = m_ledger.FindAccount(account);
    AccountPast past = found ? AccountPast{found->movements, found->dayEnds} : AccountPast();
    std::ranges::copy_if(m_ledger.PastPlans(), std::back_inserter(past.plans),
                         [&](const Plan& plan) { return plan.order.account == account; });
    return past;
}

std::optional<Offer> CBroker::OfferOn(int tradeDate) const
{
    const std::scoped_lock lock(m_mutex);
    return Broker::OfferOn(m_exchange, tradeDate);
}

void CBroker::OnTick(const std::string& code)
{
    const std::scoped_lock lock(m_mutex);
    // Plans come first, so that the orders they release can be matched on this same tick.
    ReleasePlans(m_office, code);
    m_matcher.Match(code);
    Commit();
}

void CBroker::OnClock()
{
    const std::scoped_lock lock(m_mutex);
    if (m_ledger.IsEmpty())
        return;
    ReleaseAndMatchAll();
    if (!Commit())
        return;

    // The fills are in the journal by now. FollowCalendar may begin a new day, whose reports would replace theirs.
    FollowCalendar();
    // The new day is committed on its own before matching. In one batch with it, the fills would
    // be reported only as part of the whole day and not as new steps.
    if (!m_uncommitted.empty() && Commit()) {
        ReleaseAndMatchAll();
        Commit();
    }
    // Stores the new date and compares the old one with it, so the announcement goes out once per
    // change of date.
    if (const int today = m_exchange.Now().date; std::exchange(m_today, today) != today)
        AnnounceWholeDay();  // the orders of the day before may no longer be listed
}

void CBroker::AddListener(IBrokerListener& listener)
{
    const std::scoped_lock lock(m_mutex);
    // A listener added twice is still called once. Only its address is kept, so it must live until
    // it is removed. It gets the whole day of each account at once and needs only the later news
    // from then on.
    RemoveListener(listener);
    m_listeners.push_back(&listener);
    for (const AccountTerms& terms : accountTerms)
        listener.OnAccountNews(WholeDayOf(terms));
}

void CBroker::RemoveListener(IBrokerListener& listener)
{
    const std::scoped_lock lock(m_mutex);
    std::erase(m_listeners, &listener);
}

Result<> CBroker::Reset()
{
    const std::scoped_lock lock(m_mutex);
    if (!m_usersByTradeKey.empty())
        return Error{0, "a user is logged in"};
    if (m_journal) {
        // The journal is closed before its file is removed, since some platforms refuse to delete
        // an open file. A failed removal may be ignored here: if old events survive, Load reads
        // them and the check after it reports the error.
        m_journal.reset();
        std::error_code ignored;
        std::filesystem::remove(m_journalFile, ignored);
    } else if (!CJournal::IsInUse(m_journalFile)) {
        (void)KeepDamagedFileAside(m_journalFile);
    }
    Load();
    if (!m_journal || !m_ledger.IsEmpty())
        return Error{0, "the journal cannot be emptied: " + m_failure};

    AnnounceWholeDay();
    return {};
}

bool CBroker::HasHistory() const
{
    const std::scoped_lock lock(m_mutex);
    return !m_ledger.IsEmpty();
}

std::string CBroker::Failure() const
{
    const std::scoped_lock lock(m_mutex);
    return m_failure;
}

void CBroker::Load()
try {
    m_ledger = CLedger(m_habits);
    m_failure.clear();
    m_journal.emplace(m_journalFile);
    // Applies the events directly and not through Record, which would stamp them with the current
    // time and queue them for the journal a second time.
    m_journal->Replay([&](const Event& event) { m_ledger.Apply(WithLastTradingDates(event, m_exchange)); });
} catch (const std::exception& error) {
    // Drops what was replayed before the error, so that no half-built accounts remain. Without a
    // journal, Admit answers every request with OutOfService.
    m_ledger = CLedger(m_habits);
    m_failure = error.what();
    m_journal.reset();
}

void CBroker::BringInShares()
{
    for (const auto& [code, quantity] : m_settings.startHoldings) {
        const auto product = m_exchange.FindProduct(code);
        const auto quote = m_exchange.QuoteOf(code);
        // A start holding is left out if the exchange lacks the product or a quote for it. The
        // others go to the first row of accountTerms, so the order of that table matters.
        if (!product || !quote)
            continue;
        Event transfer(Kind::Transferred, accountTerms[0].id);
        transfer.legs[0] = {*product, Side::Buy};
        transfer.quantity = quantity;
        transfer.price = quote->reference;
        Record(transfer);
    }
}

// Ends the trade date of each account once the clock has passed it. No event of the market is needed, so days that
// passed while the program was not running end, too.
void CBroker::FollowCalendar()
{
    for (const AccountTerms& terms : accountTerms) {
        const int tradeDate = TradeDateOf(terms);
        SettleExpired(m_office, terms.id, tradeDate);
        // Needs every account of the table to exist, which LogIn ensures by opening the purses
        // first; other callers skip an empty ledger. Days missed are not replayed one by one:
        // after a stop from Monday to Thursday, a single EndDay leads straight to Thursday.
        if (tradeDate > m_ledger.FindAccount(terms.id)->tradeDate)
            EndDay(terms, tradeDate);
    }
}

void CBroker::EndDay(const AccountTerms& terms, int newTradeDate)
{
    // Orders lapse first and the DayBegan event comes last, so that the equity it carries is taken
    // after lapsed orders, allotments and withdrawals have been dealt with. Orders already placed
    // for the new date stay open.
    for (const Order& order : m_ledger.Orders() | std::views::values) {
        if (order.request.account == terms.id && order.IsOpen() && order.tradeDate < newTradeDate)
            m_office.LetLapse(order, LapseText::DayOver);
    }
    ExpirePlans(m_office, terms.id, newTradeDate);
    AllotSubscriptions(m_office, terms.id, newTradeDate);
    PayWithdrawals(m_office, terms.id);

    Event newDay(Kind::DayBegan, terms.id);
    newDay.tradeDate = newTradeDate;
    newDay.amount = StatementOf(terms.id).equity;
    Record(newDay);
}

void CBroker::ReleaseAndMatchAll()
{
    ReleasePlans(m_office);
    m_matcher.MatchAll();
}

Refusal CBroker::Admit(const std::string& tradeKey, const std::string& account) const
{
    if (!m_journal)
        return Refusal::OutOfService;
    // Must precede the lookup in accountTerms below, whose result is used without a check. Each
    // account in the ledger therefore needs a row there, and a row must stay as long as a journal
    // names its account.
    if (!m_ledger.FindAccount(account))
        return Refusal::UnknownAccount;
    if (!m_usersByTradeKey.contains(tradeKey))
        return Refusal::NotLoggedIn;
    const AccountTerms& terms = *std::ranges::find(accountTerms, account, &AccountTerms::id);
    // An account of another user gets the same answer as one that does not exist.
    return terms.IsOf(m_usersByTradeKey.at(tradeKey)) ? Refusal::None : Refusal::UnknownAccount;
}

Answer CBroker::PlaceOne(const std::string& tradeKey, const OrderRequest& request)
{
    if (const Refusal refusal = Admit(tradeKey, request.account); refusal != Refusal::None)
        return AnswerOf(refusal);
    const Account& account = *m_ledger.FindAccount(request.account);
    const auto known = account.oidByCid.find(request.cid);
    // Without the habit, a repeated CID never reaches the ledger, so sending a request again after
    // a lost answer cannot place a second order.
    if (known != account.oidByCid.end() && !m_habits.Has(Habit::RepeatedCids))
        return AnswerToCopy(request, *m_ledger.FindOrder(known->second));

    Event event(Kind::Accepted, request.account, m_ledger.NextOid());
    event.request = request;
    const Refusal refusal = CAcceptance(m_exchange, m_settings.tariff, account).Accept(event);
    // A refusal set up in m_faults takes precedence over the real verdict. Refused requests are
    // recorded too, so they have an oid and a first step from which the answer is built.
    if (const Answer verdict = m_faults.TakeRefusal().value_or(AnswerOf(refusal)); verdict.code != 0) {
        event.kind = Kind::Refused;
        event.code = verdict.code;
        event.text = verdict.text;
    }
    Record(event);
    m_matcher.Match(request.product);
    // Built from the first step, so a fill by the Match just above does not alter the answer.
    return FirstAnswerTo(*m_ledger.FindOrder(event.oid));
}

Answer CBroker::ChangeOne(const std::string& tradeKey, const ChangeRequest& request)
{
    if (const Refusal refusal = Admit(tradeKey, request.account); refusal != Refusal::None)
        return AnswerOf(refusal);
    const Order* order = m_ledger.FindOrder(request.oid);
    if (!order || order->request.account != request.account)
        return AnswerOf(Refusal::UnknownOrder);

    Event event(Kind::Cancelled, request.account, request.oid);
    // The event starts as a cancellation, and DecideChange turns it into a new price or a
    // reduction where asked. A refused change is not recorded, but its answer still names the
    // order.
    const Refusal refusal = DecideChange(*order, request, event);
    Answer answer = m_faults.TakeRefusal().value_or(AnswerOf(refusal));
    answer.oid = order->oid;
    answer.orderNo = order->OrderNo();
    if (answer.code == 0) {
        Record(event);
        m_matcher.Match(order->request.product);
    }
    return answer;
}

Refusal CBroker::DecideChange(const Order& order, const ChangeRequest& request, Event& event) const
{
    if (!order.IsOpen())
        return Refusal::NothingLeft;
    if (request.action == Action::Price) {
        event.kind = Kind::Repriced;
        event.price = request.price;
        return CAcceptance(m_exchange, m_settings.tariff, *m_ledger.FindAccount(request.account)).Reprice(order, event);
    }
    if (request.action == Action::Quantity) {
        const Quantity current = order.filled + order.Rest();
        // `request.filled` is the fill the client knew of when it chose the quantity; fills since
        // then are added. For an order of 10 with 4 filled, a request for 7 made at 2 filled gives
        // 7 + 4 - 2 = 9, so the rest is the 5 the client wanted and the reduction is 1.
        const Quantity total = request.quantity + order.filled - request.filled.value_or(order.filled);
        // A total equal to the filled quantity is allowed and takes away the whole rest.
        if (total >= current || total < order.filled)
            return Refusal::QuantityMustFall;
        event.kind = Kind::Reduced;
        event.quantity = current - total;
        CAcceptance(m_exchange, m_settings.tariff, *m_ledger.FindAccount(request.account)).Reduce(order, event);
        return event.quantity % order.Unit() == 0 ? Refusal::None : Refusal::BadQuantity;
    }
    return request.action == Action::Cancel ? Refusal::None : Refusal::WrongTradeType;
}

CBroker::Answers CBroker::Serve(const std::function<std::vector<Answer>()>& decide)
{
    // A lost request leaves no trace: it returns before the ledger is touched.
    if (m_faults.TakeLoss())
        return std::nullopt;
    const std::scoped_lock lock(m_mutex);
    if (!m_ledger.IsEmpty())
        FollowCalendar();
    // Events of the calendar are committed apart from the request. If that fails, nothing is
    // decided, and a new day does not swallow the reports of the request's own steps.
    if (!Commit())
        return std::nullopt;
    std::vector<Answer> answers = decide();
    // With a drop the events are already in the journal and only the answer is withheld. The
    // caller gets nullopt as after a loss, so nullopt does not tell whether the request took
    // effect.
    if (!Commit() || m_faults.TakeDrop())
        return std::nullopt;
    return answers;
}

std::optional<Answer> CBroker::ServeOne(const std::string& tradeKey, const std::string& account,
                                        const std::function<Answer()>& decide)
{
    const Answers answers = Serve([&] {
        const Refusal refusal = Admit(tradeKey, account);
        // Yields exactly one answer even on refusal, which the call to front() below relies on.
        return std::vector{refusal == Refusal::None ? decide() : AnswerOf(refusal)};
    });
    return answers ? std::optional(answers->front()) : std::nullopt;
}

void CBroker::Record(Event event)
{
    event.when = m_exchange.Now();
    if (event.oid != 0) {
        const Order* order = m_ledger.FindOrder(event.oid);
        // Counts the steps before Apply adds to them, and try_emplace keeps the first count of the
        // batch. An order with 2 steps that gets 3 more events stays at 2, so its report marks the
        // steps from index 2 as new; a new order starts at 0.
        m_firstNewSteps.try_emplace(event.oid, order ? order->steps.size() : 0);
    }
    // From here until Commit the ledger is ahead of the journal, so whoever records must see to a
    // commit before giving an answer.
    m_ledger.Apply(event);
    m_uncommitted.push_back(std::move(event));
}

bool CBroker::Commit()
{
    if (m_uncommitted.empty())
        return true;
    // The queue is emptied before anything else happens, so a listener that calls back into the
    // broker during Announce cannot write the same events twice.
    const std::vector<Event> events = std::exchange(m_uncommitted, {});
    try {
        m_journal->Append(events);
    } catch (const JournalError&) {
        // Nobody knows whether the events have reached the disk. So Load reads all accounts and orders from the journal
        // again.
        m_firstNewSteps.clear();
        // Closes the file before Load opens it again. The result stays false even if the reload
        // succeeds, because the caller cannot know whether its events survived.
        m_journal.reset();
        Load();
        if (m_journal)
            AnnounceWholeDay();
        return false;
    }
    Announce(events);
    return true;
}

void CBroker::Announce(std::span<const Event> events)
{
    const auto firstNewSteps = std::exchange(m_firstNewSteps, {});
    for (const AccountTerms& terms : accountTerms) {
        // A new day or a settlement changes more than single steps can tell, so the account's full
        // list is sent instead.
        const auto changesAll = [&](const Event& event) {
            return (event.kind == Kind::DayBegan || event.kind == Kind::Settled) && event.request.account == terms.id;
        };
        const AccountNews news =
            std::ranges::any_of(events, changesAll) ? WholeDayOf(terms) : NewsOf(terms, firstNewSteps);
        if (news.reports.empty() && !news.isWholeDay)
            continue;
        // Listeners are called under the lock and while this list is being walked, so they must
        // not add or remove listeners from inside the call.
        for (IBrokerListener* listener : m_listeners)
            listener->OnAccountNews(news);
    }
}

void CBroker::AnnounceWholeDay()
{
    for (const AccountTerms& terms : accountTerms) {
        for (IBrokerListener* listener : m_listeners)
            listener->OnAccountNews(WholeDayOf(terms));
    }
}

AccountNews CBroker::NewsOf(const AccountTerms& terms, const FirstNewSteps& firstNewSteps) const
{
    AccountNews news{&terms};
    for (const auto& [oid, firstNewStep] : firstNewSteps) {
        const Order* order = m_ledger.FindOrder(oid);
        if (order && order->request.account == terms.id)
            news.reports.push_back({*order, firstNewStep});
    }
    if (terms.kind == AccountKind::Futures)
        news.openInterest = StatementOf(terms.id).listedInterest;
    return news;
}

AccountNews CBroker::WholeDayOf(const AccountTerms& terms) const
{
    // With no steps passed in, NewsOf supplies only the account and, for futures, the open
    // interest. The loop then adds all listed orders, which are copies and can be moved from.
    AccountNews news = NewsOf(terms, {});
    for (Order& order : ListedOrdersOf(terms.id))
        news.reports.push_back({std::move(order)});
    news.isWholeDay = true;
    return news;
}

}  // namespace Broker
