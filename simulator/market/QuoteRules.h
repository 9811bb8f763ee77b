#pragma once

#include "protocol/feed/Quote.h"

// How a quote is worked out, for today as for days that are made up.

constexpr double PRICE_LIMIT = 0.10;
// the unit in which the volume of an index is counted, in place of lots
constexpr double DOLLARS_PER_INDEX_UNIT = 10000;

// On each side: how much volume is ordered for each unit that is traded, and how many orders for each trade.
constexpr double ORDERED_PER_TRADED = 2.1;
constexpr double ORDERS_PER_TRADE = 1.7;

bool HasBook(const BaseAttr& attr);
bool HasPriceLimits(const BaseAttr& attr);
double DollarsOf(const BaseAttr& attr, Lot lot, int price, int volume);

// Sets the price limits at that distance from the reference price, rounded inward to a price step. 0: no limits.
void SetLimits(Quote& quote, double distance, const SpreadRule& rule);

// Adds a trade to the day's figures.
void ApplyTrade(Quote& quote, const Trade& trade, double dollars);
void ApplyTrade(Quote& quote, const Trade& trade, const BaseAttr& attr, Lot lot);
