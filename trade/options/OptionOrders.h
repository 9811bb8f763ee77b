// The orders that a figure of the option table stands for. They are only prepared: the order entry adds the account.
#pragma once

#include "modules/trade/logic/Order.h"
#include "trade/options/OptionFigures.h"

// For LongArbitrage or ShortArbitrage: call, put and one futures contract, with as many options as outweigh it, all at
// the market and immediate. None when a leg cannot be had.
std::vector<COrder> BuildArbitrageOrders(int field, const CStockKey& call, const CStockKey& put,
                                         const CStockKey& futures);

// Makes an order of two legs, at the price of SpreadFigures::openingPrice.
COrder BuildSpreadOrder(SpreadKind kind, const CStockKey& lower, const CStockKey& upper, double openingPrice);
