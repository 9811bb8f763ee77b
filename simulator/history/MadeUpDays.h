#pragma once

#include "simulator/market/Instrument.h"

// Makes up day bars. They end on the day before the symbol first traded here, at its first reference price. All symbols
// share the market's ups and downs.
std::vector<VELHistData> MakeUpDays(std::uint64_t seed, const BaseAttr& attr, const Profile& profile, const Past& past,
                                    int count);

// Makes up the days of a symbol whose price follows from that of its underlying.
std::vector<VELHistData> DeriveDays(std::uint64_t seed, const BaseAttr& attr, const Profile& profile, const Past& past,
                                    const SharedSeries<VELHistData>& underlying, double underlyingScale);

// Makes up a day of trades that gives exactly this bar.
QuoteSnapshot MakeUpTrades(std::uint64_t seed, const SharedAttr& attr, const VELHistData& bar,
                           const VELHistData& dayBefore);
