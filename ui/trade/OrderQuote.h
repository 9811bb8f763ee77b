// The market that an order meets: that of odd lots for them, and for two legs what their quotes add up to.
#pragma once

#include "modules/trade/logic/Order.h"

#include <optional>

struct OrderQuoteCell {
    CString title, text;
    int change = 0;               // the sign gives the colour
    std::optional<double> price;  // a price that the order can take; it may be MARKET_PRICE
    char side = NyT_BS::None;     // the side that the price belongs to

    bool operator==(const OrderQuoteCell&) const = default;
};

// A spread of futures may be listed with a market of its own, which is then the order's. Empty: it is not listed.
CString FindListedSpread(const COrder& order);

// False for two legs that are traded each for itself. Their last trades may be hours apart.
bool HasMarketOfItsOwn(const COrder& order);

// For a purchase the best ask, for a sale the best bid, without a side the last price; else what comes nearest.
std::optional<double> FindMarketPrice(const COrder& order, char side);

// Last price, change, bid, ask and the day's limits. Of two legs: bid, ask and last price.
std::vector<OrderQuoteCell> SummaryCellsOf(const COrder& order);

// The best five bids and asks, the best in the middle. Of two legs: each one's best bid and ask.
std::vector<OrderQuoteCell> DepthCellsOf(const COrder& order);
