#pragma once

#include "modules/quotes/QuoteTypes.h"

#include <span>

class CStockKey;

// Returns a number for the day, week, month, quarter, half-year or year that `date` lies in. All dates in it give the
// same number, and later periods give higher ones.
int PeriodOf(int date, int frequency);

// The parts of a chart's history, each counted in records.
struct HistCounts {
    int total = 0;
    int lead = 0;      // records before the visible part
    int main = 0;      // records in the visible part
    int extended = 0;  // records after the visible part; those after the newest bar have future dates
    int tail = 0;      // of the records after the visible part, the number that have data

    int Capacity() const { return lead + main + std::max(total - lead, tail); }
    int FilledCount() const { return lead + main + tail; }
    int ExtendedEnd() const { return lead + main + extended; }
    bool operator==(const HistCounts&) const = default;
};

// One series of a chart: price bars, or a data series with one record for each bar. Copies share their contents.
// Records for which no data were given are zero.
class CHistData {
public:
    CHistData(const HistCounts& counts, std::span<const VELHistData> bars);
    CHistData(int dataType, cstr key, const HistCounts& counts, std::span<const TAData> records);

    cstr GetKey() const { return m_key; }

    // The price bars. Empty for a data series, whose records GetRecords returns.
    std::span<VELHistData> GetBars() const { return *m_bars; }
    std::span<TAData> GetRecords() const { return *m_records; }

    // UpdateInstant calculates the newest record of a data series again, from the live quote of `symbol`; `frequency`
    // must be days or longer. Returns false if there is no valid quote.
    bool UpdateInstant(const CStockKey* symbol, int frequency);

private:
    void ExtendDates();

    int m_dataType = 0;
    CString m_key;
    HistCounts m_counts;
    std::shared_ptr<std::vector<VELHistData>> m_bars = std::make_shared<std::vector<VELHistData>>();
    std::shared_ptr<std::vector<TAData>> m_records = std::make_shared<std::vector<TAData>>();
};
