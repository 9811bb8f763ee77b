// The quotes for an order: for odd lots those of the odd-lot market, for two legs the sum or the difference of both.
#pragma once

#include "modules/trade/logic/Order.h"

#include <optional>

struct OrderQuoteCell {
    CString title, text;
    int change = 0;               // above 0: the price has risen; below 0: fallen. Decides the colour.
    std::optional<double> price;  // the price that a click puts into the order; may be MARKET_PRICE
    char side = NyT_BS::None;     // Buy for a bid, Sell for an ask

    bool operator==(const OrderQuoteCell&) const = default;
};

// The id of a futures spread that the exchange lists as a product with its own quotes; empty: not listed.
CString FindListedSpread(const COrder& order);

// True if the order has quotes of its own. False for two legs that are traded separately: their last prices may be
// hours apart, so a difference would mean nothing.
bool HasMarketOfItsOwn(const COrder& order);

// FindMarketPrice returns the best ask for a purchase, the best bid for a sale, and the last price if `side` is
// NyT_BS::None. If the ask or bid is missing, it also returns the last price, except for two legs that are traded
// separately. Before the first trade, the reference price takes the place of the last price.
std::optional<double> FindMarketPrice(const COrder& order, char side);

// FindLastPrice returns the price that SummaryCellsOf shows as the last one; nothing before the day's first trade.
std::optional<double> FindLastPrice(const COrder& order);

// SummaryCellsOf returns the main prices for an order. For one product: last price, change, bid, ask and the day's
// limits. For two legs: bid, ask and last price of both together.
std::vector<OrderQuoteCell> SummaryCellsOf(const COrder& order);

// DepthCellsOf returns the best prices in the order book. For one product: five bids and five asks, the best ones in
// the middle. For two legs: last price, best bid and best ask of each leg.
std::vector<OrderQuoteCell> DepthCellsOf(const COrder& order);
