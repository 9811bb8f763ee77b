#pragma once

#include "modules/trade/logic/Order.h"

#include <chrono>
#include <set>

// What was sent, changed or cancelled lately, and what became of it: one memory for the whole program, so that nothing
// goes twice. It also keeps the CID of an order that the broker has no trace of. Main thread only.
class COrdersUnderWay {
public:
    using Time = std::chrono::steady_clock::time_point;

    // The same order has the same account, product and side. Its price counts where the user has pressed it, in a list
    // or a ladder: one that a form suggests moves with the market.
    enum class Same { Side, Price };
    // Asked: the user has not confirmed it yet. JustSent: by a press of which this one may be the second half.
    enum class State { None, Unanswered, Asked, UnderWay, JustSent };

    // When it was made, and from when the picture is that its user had before him.
    struct Press {
        Time at = Time::max();
        Time seen = Time::max();
    };

    // What has become of the order, as far as the user knew when he pressed.
    State Find(const COrder& order, OrderAction action, Same same, const Press& press, Time now) const;
    // a new order on the same side, which may be live
    const COrder* FindUnanswered(const COrder& order, Time now) const;
    bool IsUnderWay(const COrder& sent) const;  // by its CID
    bool IsAnyUnderWay() const;

    // Remembers orders from the press on; without `pressedAt`, no later press is compared with them. Each new order
    // gets a CID of its own, unless a store or this memory has kept that of an earlier copy, which may still arrive:
    // the broker counts both as one.
    void Begin(std::vector<COrder>& orders, OrderAction action, std::optional<Time> pressedAt, Time now);
    void Leave(const OrderArray& orders, OrderAction action, Time now);
    void Settle(COrder& outcome, OrderAction action, Time now);  // tells the order whether its CID is kept
    // Orders that have not left by now never will. An order that was looked up meanwhile gets that outcome.
    void End(std::vector<COrder>& orders, OrderAction action, Time now);
    void Clear() { m_entries.clear(); }

private:
    struct Entry {
        COrder order;  // the order with its latest outcome
        OrderAction action;
        std::optional<Time> pressedAt;
        Time begunAt;
        Time leftAt = Time::max();
        Time settledAt = Time::max();
        bool isInDoubt = false;  // an earlier copy may still arrive
    };

    static bool IsUnanswered(const Entry& entry, Time now);
    static State StateOf(const Entry& entry, const Press& press, Time now);
    Entry* FindEntry(const COrder& order, OrderAction action);
    CString FindLostCid(const COrder& order, const std::set<CString>& taken) const;

    std::vector<Entry> m_entries;  // the oldest first
};

COrdersUnderWay& OrdersUnderWay();
