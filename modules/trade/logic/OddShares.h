#pragma once

#include "modules/trade/logic/Order.h"
#include "protocol/feed/Symbols.h"

bool TradesOddShares(const BaseAttr& symbol);

// The orders that one entry stands for: itself; or, where the user has too many odd shares split, as few as hold them.
std::vector<COrder> SplitOddShares(const COrder& entered);

// Whole lots left in custody today. Odd shares that were sold out of a lot have broken it up; others have grown into a
// lot.
int CountLotsInCustody(const COrder& holding);
