#pragma once

#include "modules/trade/logic/Order.h"

// The orders that one entry stands for: itself; or, where the user has too many odd shares split, as few as hold them.
std::vector<COrder> SplitOddShares(const COrder& entered);

// What the entry is told of its sent pieces. One without an answer stands for all, so that the entry stays locked;
// else it is accepted with as many shares as were.
COrder MergeOutcomes(const std::vector<COrder>& pieces);
