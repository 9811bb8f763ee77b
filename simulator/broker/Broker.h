#pragma once

#include "platform/core/Files.h"
#include "simulator/broker/Journal.h"
#include "simulator/broker/Matcher.h"
#include "simulator/broker/OrderFaults.h"
#include "simulator/broker/Refusal.h"
#include "simulator/broker/Statement.h"
#include "simulator/broker/Underwriting.h"
#include "simulator/settings/Habits.h"

#include <mutex>

namespace Broker {

struct OrderReport {
    Order order;
    std::size_t firstNewStep = 0;
};

// AccountNews: what one request or tick has changed in an account. The journal holds it already.
struct AccountNews {
    const AccountTerms* account = nullptr;
    bool isWholeDay = false;  // true: the reports of the whole day, which replace all that the client knows
    std::vector<OrderReport> reports;
    std::vector<ListedInterest> openInterest;
};

class IBrokerListener {
public:
    // Tells what has changed in an account. The calls come in the order of the journal, with the broker locked: copy
    // what you need, and do not call the broker.
    virtual void OnAccountNews(const AccountNews& news) = 0;

protected:
    ~IBrokerListener() = default;
};

struct Business {
    std::string account;
    std::function<Answer(const Office&)> decide;
};

struct BrokerSettings {
    Tariff tariff;
    std::map<std::string, Quantity> startHoldings = {{"2330", 5'000}, {"2317", 10'000}, {"2412", 3'250}};
};

// Checks, reserves, fills and cancels orders. Nothing is answered or reported before it is in the journal.
// Any thread may call it.
class CBroker {
public:
    // An answer for each request, in their order. nullopt when the connection broke: it is then unknown whether the
    // orders exist.
    using Answers = std::optional<std::vector<Answer>>;

    // `mutex` also locks the market: no price changes while it is held.
    CBroker(const IExchange& exchange, const CHabits& habits, std::recursive_mutex& mutex, Path journalFile,
            BrokerSettings settings);

    // Logs in a user whom the login service has checked. Returns the trade key that each further request carries.
    Result<std::string, Refusal> LogIn(const std::string& user);
    void LogOut(const std::string& tradeKey);
    std::vector<std::string> Users() const;

    // Places orders. A request whose CID the account has already used on this day places nothing, and gets its first
    // answer again.
    Answers Place(const std::string& tradeKey, std::span<const OrderRequest> requests);
    Answers Change(const std::string& tradeKey, std::span<const ChangeRequest> requests);

    // SetPlan and Subscribe return an answer with the id of the plan or subscription in place of an OID; nullopt when
    // the connection broke.
    std::optional<Answer> SetPlan(const std::string& tradeKey, const PlanRequest& request);
    std::optional<Answer> Subscribe(const std::string& tradeKey, const SubscriptionRequest& request);

    // Carries out requests that are no orders, such as withdrawals. They are stored together, and answered like orders.
    Answers Transact(const std::string& tradeKey, std::span<const Business> businesses);

    int TradeDateOf(const AccountTerms& account) const { return Broker::TradeDateOf(account, m_exchange); }
    int PayDateOf(int tradeDate) const { return Broker::PayDateOf(tradeDate, m_exchange); }
    Refusal Authorize(const std::string& tradeKey, const std::string& account) const;
    std::optional<std::string> UserOf(const std::string& tradeKey) const;
    std::optional<std::string> TradeKeyOf(const std::string& user) const;
    std::optional<Product> FindProduct(const std::string& code) const;
    std::optional<Order> FindOrder(int oid) const;
    std::vector<Order> OrdersOf(const std::string& account) const;
    std::vector<Order> PastOrdersOf(const std::string& account) const;  // orders of the days that have ended
    // Orders of the present trade date, which changes in the afternoon. Until it begins, also those of the day before:
    // in the evening the customer wants to see what he has traded.
    std::vector<Order> ListedOrdersOf(const std::string& account) const;
    Statement StatementOf(const std::string& account) const;
    AccountPast PastOf(const std::string& account) const;
    std::optional<Offer> OfferOn(int tradeDate) const;

    // The market that the broker trades on; call this only while a lock from Freeze is held.
    const IExchange& Exchange() const { return m_exchange; }

    // Freeze locks the market and the broker. As long as the caller keeps the lock, no price or account changes, so
    // that he can read several values of the same moment.
    [[nodiscard]] std::unique_lock<std::recursive_mutex> Freeze() const { return std::unique_lock(m_mutex); }

    // For the market only: it calls OnTick after a product's order book has changed, and OnClock each second and at the
    // close.
    void OnTick(const std::string& code);
    void OnClock();

    // AddListener sends the listener the reports of the whole day at once, and every change from then on. A listener
    // that is added again gets the whole day again, and must forget the earlier reports.
    void AddListener(IBrokerListener& listener);
    void RemoveListener(IBrokerListener& listener);

    // Reset deletes all accounts and orders, and creates new accounts. A damaged journal is renamed, not deleted. Call
    // this only while nobody is logged in.
    Result<> Reset();

    bool HasHistory() const;  // true once the journal has an event; the first login writes one

    // Why the journal cannot be used; empty when it can. Until a reset the broker then serves nobody.
    std::string Failure() const;

    COrderFaults& Faults() { return m_faults; }
    const Tariff& GetTariff() const { return m_settings.tariff; }

private:
    using FirstNewSteps = std::map<int, std::size_t>;  // for each OID: index of the first step not reported yet

    void Load();
    void BringInShares();
    void FollowCalendar();
    void EndDay(const AccountTerms& terms, int newTradeDate);
    void ReleaseAndMatchAll();
    Refusal Admit(const std::string& tradeKey, const std::string& account) const;
    Answer PlaceOne(const std::string& tradeKey, const OrderRequest& request);
    Answer ChangeOne(const std::string& tradeKey, const ChangeRequest& request);
    Refusal DecideChange(const Order& order, const ChangeRequest& request, Event& event) const;
    Answers Serve(const std::function<std::vector<Answer>()>& decide);
    std::optional<Answer> ServeOne(const std::string& tradeKey, const std::string& account,
                                   const std::function<Answer()>& decide);

    // Record applies an event to the accounts and orders at once. Commit writes all new events to the journal.
    void Record(Event event);
    bool Commit();
    void Announce(std::span<const Event> events);
    void AnnounceWholeDay();
    AccountNews NewsOf(const AccountTerms& terms, const FirstNewSteps& firstNewSteps) const;
    AccountNews WholeDayOf(const AccountTerms& terms) const;

    const IExchange& m_exchange;
    const CHabits& m_habits;
    const Path m_journalFile;
    const BrokerSettings m_settings;
    COrderFaults m_faults;

    std::recursive_mutex& m_mutex;  // guards all members below
    int m_today;                    // date for which the listeners know the orders, yyyymmdd
    std::optional<CJournal> m_journal;
    std::string m_failure;
    CLedger m_ledger;
    const Office m_office;
    CMatcher m_matcher{m_office};
    std::vector<Event> m_uncommitted;
    // The orders that have changed since the last Commit, each with its first step that Announce has to report.
    FirstNewSteps m_firstNewSteps;
    std::map<std::string, std::string> m_usersByTradeKey;
    std::vector<IBrokerListener*> m_listeners;
};

}  // namespace Broker
