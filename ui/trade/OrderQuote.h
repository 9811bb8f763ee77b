// The quotes for an order: for odd lots those of the odd-lot market, for two legs the sum or the difference of both.
#pragma once

#include "modules/trade/logic/Order.h"

#include <optional>

struct OrderQuoteCell {
    CString title, text;
    int change = 0;               // price change; only its sign is used, for the colour
    std::optional<double> price;  // the price that a click puts into the order; may be MARKET_PRICE
    char side = NyT_BS::None;     // Buy for a bid, Sell for an ask

    bool operator==(const OrderQuoteCell&) const = default;
};

// The id of a futures spread that the exchange lists as a product with its own quotes; empty: not listed.
CString FindListedSpread(const COrder& order);

// True if the order has quotes of its own. False for two legs that are traded separately: their last prices may be
// hours apart, so a difference would mean nothing.
bool HasMarketOfItsOwn(const COrder& order);

// The best ask for a purchase, the best bid for a sale, the last price without a side. If there is none, the next best.
std::optional<double> FindMarketPrice(const COrder& order, char side);

// For one product: last price, change, bid, ask and the day's limits. For two legs: bid, ask and last price.
std::vector<OrderQuoteCell> SummaryCellsOf(const COrder& order);

// For one product: five bids and five asks, the best ones in the middle. For two legs: the best bid and ask of each.
std::vector<OrderQuoteCell> DepthCellsOf(const COrder& order);
