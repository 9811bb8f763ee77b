#pragma once

#include "platform/core/Guarded.h"
#include "simulator/market/InstrumentTable.h"

// The finished days of all symbols. Days before the market first ran are made up when first read. Any thread may ask.
class CPastDays {
public:
    CPastDays(const CInstrumentTable& table, std::uint64_t seed);

    SharedSeries<VELHistData> Bars(const CInstrument& instrument, BarLength length) const;
    // At least the newest `count` days. Cheaper than reading the whole history.
    std::vector<VELHistData> NewestDays(const CInstrument& instrument, int count) const;
    SharedSeries<VELHistData> IndexDays() const;  // days of the market index

    // The quotes and trades of one day; without `attr` when there is no such day.
    QuoteSnapshot Day(const CInstrument& instrument, int date) const;

    // The instrument whose ID UnderlyingIdOf gives.
    const CInstrument& UnderlyingOf(const CInstrument& instrument) const;

private:
    using BarList = std::vector<VELHistData>;

    struct CacheKey {
        SymbolHandle symbol;
        BarLength length;
        int firstDate;
        std::size_t finishedDays;
        auto operator<=>(const CacheKey&) const = default;
    };

    struct Cache {
        std::map<CacheKey, SharedSeries<VELHistData>> bars;
        int lastDay = 0;
    };

    BarList MakeBars(const CInstrument& instrument, BarLength length, const Past& past) const;
    BarList DayBars(const CInstrument& instrument, const Past& past, int madeUpCount) const;
    BarList AdjustedDayBars(const CInstrument& instrument, const Past& past) const;
    BarList IntradayBars(const CInstrument& instrument, BarLength length, const Past& past) const;
    QuoteSnapshot DayOf(const CInstrument& instrument, const Past& past, const SharedSeries<VELHistData>& days,
                        int index) const;

    const CInstrumentTable& m_table;
    const std::uint64_t m_seed;
    mutable Guarded<Cache> m_cache;
};
