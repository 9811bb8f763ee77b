#pragma once

#include "ui/trade/OrderGate.h"

struct StrategyLeg {
    COrder order;
    CString strategyKey = {};  // legs with the same key are tracked as one strategy; empty: a strategy of its own
};

// Sends the legs together, each with the key of its strategy, and returns their outcomes; empty if nothing was sent.
// Accepted legs are tracked, even if that becomes known only after the window is closed. The legs must come from
// GetLegStore(), which saves them as locked first, so that they can be looked up even after a crash. If saving fails,
// nothing is sent.
std::vector<COrder> SendStrategyLegs(COrderTicket ticket, const std::vector<CString>& strategyKeys);

// Asks the broker about legs whose answer is missing since an earlier session.
void LookUpLockedLegs(cstr tsid);

// Returns a line for each order: live, refused with the reason, or without an answer.
CString DescribeOutcomes(const std::vector<COrder>& orders);
