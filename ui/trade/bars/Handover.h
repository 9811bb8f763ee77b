#pragma once

#include "modules/trade/logic/Order.h"

#include <functional>
#include <span>

// Gives the orders of one form to the window that sends them, each once, and remembers those without an answer.
class CHandover {
public:
    // Which order is taken for a second try of one that is under way. Prices that a form suggests move with the market;
    // in a ladder each click means its own.
    enum class SecondTry { SameSide, SamePrice };

    explicit CHandover(SecondTry secondTry)
        : m_secondTry(secondTry)
    {
    }

    bool IsUnderWay(const COrder& order) const;
    bool IsAnyUnderWay() const { return !m_underWay.empty(); }

    // An order on the same side of the same product got no answer: it may be live.
    bool IsInDoubt(const COrder& order) const;
    void ForgetDoubts();  // the user has looked

    // Does nothing while one of them is under way or in doubt; others may be sent meanwhile. `send` writes the
    // outcomes; the answer is those that Settle was not told of. Whoever holds this object may go before it returns.
    std::vector<COrder> Send(std::span<COrder> orders, const std::function<void()>& send);

    // Takes an outcome that comes before Send returns, or later from a look-up. False when the order is none of ours.
    bool Settle(const COrder& outcome);

private:
    const SecondTry m_secondTry;
    std::vector<COrder> m_underWay;
    std::vector<COrder> m_unanswered;  // also those that the broker had no trace of, for their CID
};
