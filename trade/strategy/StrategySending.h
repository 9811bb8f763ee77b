#pragma once

#include "modules/trade/logic/Order.h"

class CWnd;

struct StrategyLeg {
    COrder order;
    CString strategyKey = {};  // legs with the same one are tracked together; empty: alone
};

// Sends them as one batch and gives each its outcome; false: nothing left. What the broker accepts is tracked and
// saved, also when that is learnt only after the owner has gone. The orders need distinct bucket keys.
bool SendStrategyLegs(std::vector<StrategyLeg>& legs, CWnd& owner);

// A line for each: live, refused and why, or still in doubt.
CString DescribeOutcomes(const std::vector<StrategyLeg>& legs);
