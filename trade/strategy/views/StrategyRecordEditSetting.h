#pragma once

#include "trade/strategy/StrategyMgr.h"

class CWnd;

// Lets the user change each leg's cost and quantity, and the levels of profit and loss. nullopt when he gives up.
std::optional<CStrategyHistoryRec> EditStrategyRecord(CStrategyHistoryRec record, CWnd& owner);
