#pragma once

#include "modules/trade/logic/Order.h"
#include "platform/core/Files.h"

#include <chrono>
#include <functional>
#include <list>

// Remembers which orders, cancels and changes were sent lately, and their outcome, so that none is sent twice by
// mistake. For the main thread only.
class COrdersUnderWay {
public:
    using Time = std::chrono::steady_clock::time_point;

    // Same: which new orders Find takes for equal. Side: equal account, product and side; Price: equal price, too.
    enum class Same { Side, Price };
    // Asked: waiting for the user's confirmation. JustSent: sent by a click so shortly before the present one that both
    // may be one double click.
    enum class State { None, Unanswered, Asked, UnderWay, JustSent };

    // Press: a click of the user. `at`: when he clicked; `seen`: what was painted later than this he could not yet see;
    // `seriesBeganAt`: when he made the first click of a quick series.
    struct Press {
        Time at = Time::max();
        Time seen = Time::max();
        Time seriesBeganAt = at;
    };

    // Find returns the state of the remembered order that is equal to `order`, or State::None. If the user could not
    // yet see the broker's answer when he clicked, the state is still UnderWay.
    State Find(const COrder& order, OrderAction action, Same same, const Press& press, Time now) const;
    // All earlier sendings that have had no answer and may have taken effect or still do so. For a new order:
    // equal ones, and the one that this order was when it was last sent, before the user has changed it. For a change
    // or cancel: those of the same kind for this order. The user has not been asked about them yet.
    std::vector<const COrder*> FindUnanswered(const COrder& order, OrderAction action, Same same, Time now) const;
    bool IsStillUnanswered(const COrder& sent, OrderAction action, Time now);
    // The user wants to send again although `unanswered` may still take effect.
    void StopAskingAbout(const COrder& unanswered, OrderAction action);
    bool IsUnderWay(const COrder& sent) const;  // true while a new order with this CID has no outcome yet
    bool IsAnyUnderWay() const;
    // True when the order was cancelled, or a later change of its price accepted. That this one came to nothing must
    // not be told as a failure then.
    bool IsPriceReplaced(const COrder& change) const;

    // Remembers orders that are about to be sent. Call it as soon as the user clicks. Without `pressedAt`, Find ignores
    // these orders until they have had no answer in time. Each order gets a new sending number, and a new order also
    // gets a new CID.
    void Begin(std::vector<COrder>& orders, OrderAction action, std::optional<Time> pressedAt, Time now);
    void Leave(const OrderArray& orders, OrderAction action, Time now);
    void Settle(const COrder& outcome, OrderAction action, Time now);
    // End is called when the sending of `orders` is over. Orders without an outcome are remembered as not sent. New
    // orders that have an outcome are replaced in `orders` by the remembered order, which contains it.
    void End(std::vector<COrder>& orders, OrderAction action, Time now);
    void Clear()
    {
        m_entries.clear();
        m_file.clear();
    }

    // RememberIn: from now on, new orders without an answer are also stored in `file`, which belongs to the present
    // user. So they are remembered after a restart, and after another user's login. Returns the orders that the file
    // contains already, except those whose day is over. The orders of another user's file are forgotten here.
    std::vector<COrder> RememberIn(const Path& file, const std::function<bool(const COrder&)>& isDayOver, Time now);
    // Call Save after Settle, once for all orders of an answer. Leave does it by itself.
    void Save() const;

private:
    struct Entry {
        COrder order;  // the order with its latest outcome
        OrderAction action;
        std::optional<Time> pressedAt;
        Time begunAt;
        Time leftAt = Time::max();
        Time settledAt = Time::max();
        bool isAskedAbout = false;
    };

    static bool IsEqual(const Entry& entry, const COrder& order, OrderAction action, Same same);
    static bool IsUnanswered(const Entry& entry, Time now);
    static State StateOf(const Entry& entry, const Press& press, Time now);
    Entry* FindEntry(const COrder& order, OrderAction action);

    std::list<Entry> m_entries;  // the oldest first
    int m_lastSending = 0;
    Path m_file;  // empty: no user has logged in yet
};

COrdersUnderWay& OrdersUnderWay();
