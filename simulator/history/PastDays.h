#pragma once

#include "platform/core/Guarded.h"
#include "simulator/market/InstrumentTable.h"

// The days before today: those that were traded here, and before them days that are made up when
// first read, backwards from the first reference price. Any thread may ask.
class CPastDays {
public:
    CPastDays(const CInstrumentTable& table, std::uint64_t seed);

    SharedSeries<VELHistData> Bars(const CInstrument& instrument, BarLength length) const;
    // The newest days, at least `count` of them, without the cost of the whole history.
    std::vector<VELHistData> NewestDays(const CInstrument& instrument, int count) const;
    SharedSeries<VELHistData> IndexDays() const;  // days of the market index

    // The day's snapshot; without attributes when there is no such day.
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
