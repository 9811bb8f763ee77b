#pragma once

#include "simulator/history/PastDays.h"

// The figures that charts draw beside the bars: one record for each bar. Any thread may ask.
class CDataSeries {
public:
    CDataSeries(const CInstrumentTable& table, const CPastDays& past, std::uint64_t seed);

    // The number of values in a record; 0: the symbol has no such series.
    int KindOf(const CInstrument& instrument, int dataType) const;

    std::vector<TAData> Records(const CInstrument& instrument, int dataType, BarLength length,
                                const CString& key) const;

private:
    std::vector<TAData> ComparedSymbol(BarLength length, const CString& key) const;
    std::vector<TAData> AgainstUnderlying(const CInstrument& instrument, int dataType, BarLength length) const;

    const CInstrumentTable& m_table;
    const CPastDays& m_past;
    const std::uint64_t m_seed;
};
