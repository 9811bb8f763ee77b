#pragma once

#include "protocol/feed/Quote.h"

// The arithmetic of a quote, the same for today and for days that are made up.

constexpr double PRICE_LIMIT = 0.10;
constexpr double DOLLARS_PER_INDEX_UNIT = 10000;  // indices count turnover where others count lots

// Orders on each side, in proportion to trades.
constexpr double ORDERED_PER_TRADED = 2.1;
constexpr double ORDERS_PER_TRADE = 1.7;

bool HasBook(const BaseAttr& attr);
bool HasPriceLimits(const BaseAttr& attr);
double DollarsOf(const BaseAttr& attr, Lot lot, int price, int volume);

// Sets the limits at that distance from the reference, moved inward to the grid; none for a distance of 0.
void SetLimits(Quote& quote, double distance, const SpreadRule& rule);

// Adds a trade to the day's figures.
void ApplyTrade(Quote& quote, const Trade& trade, double dollars);
void ApplyTrade(Quote& quote, const Trade& trade, const BaseAttr& attr, Lot lot);
