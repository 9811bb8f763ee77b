#pragma once

#include "modules/trade/logic/Order.h"
#include "platform/windows/SeenPicture.h"

#include <chrono>
#include <functional>
#include <span>

class CWnd;

// Gives the orders of one form to the window that sends them, each once, and remembers those without an answer.
class CHandover {
public:
    // Which order is taken for a second try of one that is under way. Prices that a form suggests or a key takes move
    // with the market; a click on a row of a ladder means its own.
    enum class SecondTry { SameSide, SamePrice };

    // Handed over a moment ago: the next press may still be meant for it.
    static constexpr std::chrono::seconds timeToAnswer{5};
    bool IsUnderWay(const COrder& order, SecondTry secondTry = SecondTry::SameSide) const;
    bool IsAnyUnderWay() const { return !m_underWay.empty(); }
    // The same as far as the user knows whose press is being handled: the answer has come too late for him.
    bool SeemsUnderWay(const COrder& order, SecondTry secondTry) const;

    // An order on the same side of the same product got no answer: it may be live.
    bool IsInDoubt(const COrder& order) const;

    // Where an earlier order may be live, the user decides whether these are to be others. None goes out just after
    // a press that was not taken: he believes that it has filled in another. Whoever holds this object may go before it
    // returns.
    bool MayFollow(std::span<const COrder> orders, CWnd& owner, SecondTry secondTry = SecondTry::SameSide);

    // Does nothing while one of them is under way at its price, or in doubt; others may be sent meanwhile. `send`
    // writes the outcomes; the answer is those that Settle was not told of. Whoever holds this object may go before it
    // returns.
    std::vector<COrder> Send(std::span<COrder> orders, const std::function<void()>& send);

    // Takes an outcome that comes before Send returns, or later from a look-up. False when the order is none of ours.
    bool Settle(const COrder& outcome);

private:
    struct UnderWay : COrder {
        std::chrono::steady_clock::time_point since = std::chrono::steady_clock::now();
        std::chrono::steady_clock::time_point pressedAt = std::min(CSeenPicture::GetPressTime(), since);
    };

    struct Accepted : COrder {
        std::chrono::steady_clock::time_point since;
        std::chrono::milliseconds timeToNotice;
    };

    std::vector<UnderWay> m_underWay;
    std::vector<Accepted> m_accepted;  // lately
    std::vector<COrder> m_unanswered;  // also those that the broker had no trace of, for their CID
};
