#pragma once

#include "modules/trade/logic/Order.h"

class CWnd;

struct StrategyLeg {
    COrder order;
    CString strategyKey = {};  // legs with the same one are tracked together; empty: alone
};

// Sends them as one batch and gives each its outcome; false: nothing left. What the broker accepts is tracked and
// saved, also when that is learnt only after the owner has gone. They are legs of GetLegStore(), which has them locked
// meanwhile, so that they can be looked up even after a crash; nothing leaves when that could not be written.
bool SendStrategyLegs(std::vector<StrategyLeg>& legs, CWnd& owner);

// The same for those that an earlier run, or a session that has ended, has left without an answer.
void LookUpLockedLegs(cstr tsid);

// A line for each: live, refused and why, or still in doubt.
CString DescribeOutcomes(const std::vector<StrategyLeg>& legs);
