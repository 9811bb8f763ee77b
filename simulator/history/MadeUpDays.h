#pragma once

#include "simulator/market/Instrument.h"

// Day bars that end on the eve of the symbol's first day, at its first reference price.
// All symbols share the market's ups and downs.
std::vector<VELHistData> MakeUpDays(std::uint64_t seed, const BaseAttr& attr, const Profile& profile, const Past& past,
                                    int count);

// Made-up days of a symbol whose price follows from its underlying's.
std::vector<VELHistData> DeriveDays(std::uint64_t seed, const BaseAttr& attr, const Profile& profile, const Past& past,
                                    const SharedSeries<VELHistData>& underlying, double underlyingScale);

// A day of trades that gives exactly this bar.
QuoteSnapshot MakeUpTrades(std::uint64_t seed, const SharedAttr& attr, const VELHistData& bar,
                           const VELHistData& dayBefore);
