#pragma once

#include "modules/trade/logic/Order.h"

// The orders that one entry stands for: itself; or, where the user has too many odd shares split, as few as hold them.
std::vector<COrder> SplitOddShares(const COrder& entered);
