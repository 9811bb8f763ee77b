#pragma once

#include "ui/trade/OrderGate.h"

struct StrategyLeg {
    COrder order;
    CString strategyKey = {};  // legs with the same key are tracked together; empty: alone
};

// Sends the legs as one batch and answers their outcomes; empty: nothing was sent. Each leg has the key of its
// strategy. What the broker accepts is tracked and saved, also when that is learnt only after the window has gone. The
// legs must be those of GetLegStore(), which keeps them locked meanwhile, so that they can be looked up even after a
// crash; nothing is sent when the lock could not be written.
std::vector<COrder> SendStrategyLegs(COrderTicket ticket, const std::vector<CString>& strategyKeys);

// Looks up legs that an earlier run, or a session that has ended, has left without an answer.
void LookUpLockedLegs(cstr tsid);

// A line for each order: live, refused and why, or still in doubt.
CString DescribeOutcomes(const std::vector<COrder>& orders);
