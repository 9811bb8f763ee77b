#pragma once

#include "modules/trade/logic/Order.h"
#include "platform/windows/Handle.h"

#include <functional>
#include <span>

// Gives the orders of one form to the window that sends them, one at a time, and remembers those without an answer.
class CHandover {
public:
    // An order on the same side of the same product got no answer: it may be live.
    bool IsInDoubt(const COrder& order) const;
    void ForgetDoubts();  // the user has looked

    // Gives each order its outcome. Messages are served meanwhile, so whoever holds this object may go.
    void Send(std::vector<COrder>& orders, HWND receiver);
    void Send(std::span<COrder> orders, const std::function<void()>& send);  // which writes their outcomes
    bool IsUnderWay() const { return m_isUnderWay; }

    // Takes the end of a look-up; false when the order is none of ours, or Send is still to answer it.
    bool Settle(const COrder& lookedUp);

private:
    bool m_isUnderWay = false;
    std::vector<COrder> m_settledMeanwhile;
    std::vector<COrder> m_unanswered;  // also those that the broker had no trace of, for their CID
};
