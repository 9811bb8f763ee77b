#pragma once

#include "charts/indicators/Bars.h"
#include "charts/kline/bars/KBarSeries.h"
#include "charts/kline/bars/MinuteRecords.h"

// The figures that an indicator reads in place of prices, such as margin balances: one record a period. Bars of less
// than a day have them for today only, from the ticks.
class CKDataSeries {
public:
    CKDataSeries(const CStockKey& symbol, int dataType, int frequency, cstr key);

    // Gives the places from `from` on the record of their bar's period; a place without one gets no date.
    void AlignTAData(const CStockKey& symbol, const TABars& bars, int from, TABars& records) const;
    // Puts what the live quote says into the record of today's bar.
    void UpdateSeriesLive(const CStockKey& symbol, KBar& record) const;

    bool IsWaiting() const { return m_isWaiting; }  // true: the records of the series are still on their way
    // The tick series that it reads; 0: none.
    int GetTickSeries() const { return m_minutes ? m_minutes->series : 0; }

private:
    int m_dataType;
    int m_frequency;
    CString m_key;
    std::vector<TAData> m_records;  // by date
    std::optional<MinuteRecordSource> m_minutes;
    bool m_isWaiting;
};
