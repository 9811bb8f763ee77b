#pragma once

#include "modules/trade/logic/Order.h"
#include "protocol/feed/Symbols.h"

bool TradesOddShares(const BaseAttr& symbol);

// Splits an order for more odd shares than one order may have, if the user's settings allow it. Otherwise returns the
// order itself.
std::vector<COrder> SplitOddShares(const COrder& entered);

// Returns how many whole lots of a stock the customer holds, after today's trades. Selling odd shares can break up a
// lot; buying them can complete one.
int CountLotsInCustody(const COrder& holding);
