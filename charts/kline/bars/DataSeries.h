#pragma once

#include "charts/indicators/Bars.h"
#include "charts/kline/bars/KBarSeries.h"
#include "charts/kline/bars/MinuteRecords.h"

// A data series that an indicator reads in place of prices, such as margin balances: one record for each day or longer
// period. Minute bars have records for today only, made from the ticks.
class CKDataSeries {
public:
    CKDataSeries(const CStockKey& symbol, int dataType, int frequency, cstr key);

    // Fills `records` from place `from` on: each place gets the record for the period of its bar, or no date when there
    // is none.
    void AlignTAData(const CStockKey& symbol, const TABars& bars, int from, TABars& records) const;
    // Updates the record of today's bar from the live quote.
    void UpdateSeriesLive(const CStockKey& symbol, KBar& record) const;

    bool IsWaiting() const { return m_isWaiting; }  // true: the records have been requested, but have not arrived yet
    // The TickSeries that today's minutes are made from; 0: none.
    int GetTickSeries() const { return m_minutes ? m_minutes->series : 0; }

private:
    int m_dataType;
    int m_frequency;
    CString m_key;
    std::vector<TAData> m_records;  // sorted by date
    std::optional<MinuteRecordSource> m_minutes;
    bool m_isWaiting;
};
