#pragma once

#include "modules/trade/logic/Order.h"

class CWnd;

struct StrategyLeg {
    COrder order;
    CString strategyKey = {};  // legs with the same one are tracked together; empty: alone
};

// Sends them as one batch and gives each its outcome; false: nothing left. What the broker accepts is tracked and
// saved, also when that is learnt only after the owner has gone. Before they leave `lock` gets them as they must be
// stored, so that they can be looked up even after a crash; nothing leaves when it answers false.
bool SendStrategyLegs(std::vector<StrategyLeg>& legs, CWnd& owner,
                      const std::function<bool(const std::vector<COrder>&)>& lock);

// The same for locked legs that an earlier run, or a session that has ended, has left without an answer.
void LookUpStrategyLegs(const std::vector<StrategyLeg>& legs);

// A line for each: live, refused and why, or still in doubt.
CString DescribeOutcomes(const std::vector<StrategyLeg>& legs);
