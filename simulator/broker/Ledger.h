#pragma once

#include "simulator/broker/Account.h"
#include "simulator/broker/Event.h"

#include <set>

class CHabits;

namespace Broker {

// The broker's accounts, orders and plans. They change by events only, so a running broker and one that replays its
// journal agree.
class CLedger {
public:
    // OIDs of the waiting orders, by the product code of each leg
    using WaitingOrders = std::map<std::string, std::set<int>>;

    explicit CLedger(const CHabits& habits);

    // Carries out an event. Throws std::out_of_range if it doesn't fit the accounts and orders.
    void Apply(const Event& event);

    const Account* FindAccount(const std::string& id) const;
    const Order* FindOrder(int oid) const;
    const std::map<int, Order>& Orders() const { return m_orders; }  // orders of the current trade date and later ones
    const std::vector<Order>& PastOrders() const { return m_pastOrders; }
    const WaitingOrders& Waiting() const { return m_waiting; }
    const std::map<int, Plan>& Plans() const { return m_plans; }  // open plans, and those that ended on this trade date
    const std::vector<Plan>& PastPlans() const { return m_pastPlans; }
    int NextSubject() const { return m_lastSubject + 1; }
    int NextOid() const { return m_lastOid + 1; }
    bool IsEmpty() const { return m_eventCount == 0; }

private:
    void Carry(Account& account, const Event& event);
    void Transfer(Account& account, const Event& event);
    void BeginDay(Account& account, const Event& event);
    void Enter(Account& account, const Event& event);
    int NumberOf(const Order& order) const;
    void Update(Account& account, Order& order, const Event& event);
    void Fill(Account& account, Order& order, const Event& event);
    void Release(Order& order, const Event& event);
    void Reprice(Order& order, const Event& event);
    void Requeue(Account& account, Order& order);
    void EnterPlan(const Event& event);
    void NoteRelease(const Event& event);
    void EndPlan(const Event& event, PlanState state);
    void Subscribe(Account& account, const Event& event);
    void Allot(Account& account, const Event& event);
    void AskWithdrawal(Account& account, const Event& event);
    void Settle(Account& account, const Event& event);

    const CHabits* m_habits;
    std::map<std::string, Account> m_accounts;
    std::map<int, Order> m_orders;
    std::vector<Order> m_pastOrders;
    WaitingOrders m_waiting;
    std::map<int, Plan> m_plans;
    std::vector<Plan> m_pastPlans;
    int m_lastOid = 0, m_lastSubject = 0;
    std::int64_t m_eventCount = 0;
};

}  // namespace Broker
