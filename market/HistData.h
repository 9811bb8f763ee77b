#pragma once

#include "modules/quotes/QuoteTypes.h"

#include <span>

class CStockKey;

// Two dates lie in the same day, week, month, quarter, half-year or year when PeriodOf gives the same number. It rises
// with the dates.
int PeriodOf(int date, int frequency);

// How a chart has laid its window over a history; all are numbers of records.
struct HistCounts {
    int total = 0;
    int lead = 0;      // records before the view
    int main = 0;      // records in the view
    int extended = 0;  // records after the view, with dates of the future where there are no bars yet
    int tail = 0;      // records after the view that are filled

    int Capacity() const { return lead + main + std::max(total - lead, tail); }
    int FilledCount() const { return lead + main + tail; }
    int ExtendedEnd() const { return lead + main + extended; }
    bool operator==(const HistCounts&) const = default;
};

// One series of a chart: its bars, or a data series with one record for each bar.
// Copies share the records. There are always Capacity() of them; those not given are zero.
class CHistData {
public:
    CHistData(const HistCounts& counts, std::span<const VELHistData> bars);
    CHistData(int dataType, cstr key, const HistCounts& counts, std::span<const TAData> records);

    cstr GetKey() const { return m_key; }

    // Bars or records: one of the two is empty.
    std::span<VELHistData> GetBars() const { return *m_bars; }
    std::span<TAData> GetRecords() const { return *m_records; }

    // Brings the newest record of a data series up to the live quote, for days and longer periods.
    // False without a quote.
    bool UpdateInstant(const CStockKey* symbol, int frequency);

private:
    void ExtendDates();

    int m_dataType = 0;
    CString m_key;
    HistCounts m_counts;
    std::shared_ptr<std::vector<VELHistData>> m_bars = std::make_shared<std::vector<VELHistData>>();
    std::shared_ptr<std::vector<TAData>> m_records = std::make_shared<std::vector<TAData>>();
};
