// Prepares the orders that belong to a cell of the option table. The order form adds the account.
#pragma once

#include "modules/trade/logic/Order.h"
#include "trade/options/OptionFigures.h"

// BuildArbitrageOrders returns the orders for the column LongArbitrage or ShortArbitrage: a call, a put and one futures
// contract, with enough options to balance it. All are immediate market orders. Empty if one of the contracts is
// missing or has no price.
std::vector<COrder> BuildArbitrageOrders(int field, const CStockKey& call, const CStockKey& put,
                                         const CStockKey& futures);

// Makes an order with two legs. `openingPrice` is that of SpreadFigures.
COrder BuildSpreadOrder(SpreadKind kind, const CStockKey& lower, const CStockKey& upper, double openingPrice);
