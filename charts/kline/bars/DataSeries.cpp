/*
 * Loads the records of one data series on construction and matches them to bars by period.
 * AlignTAData looks up stored records, or computes them from ticks when a minute source was found.
 * UpdateSeriesLive overwrites one record with live values.
 */
#include "charts/kline/bars/DataSeries.h"

#include "market/HistData.h"
#include "modules/quotes/History.h"
#include "modules/utility/Frequency.h"

CKDataSeries::CKDataSeries(const CStockKey& symbol, int dataType, int frequency, cstr key)
    : m_dataType(dataType)
    , m_frequency(CFrequencyUtility::Unadjusted(frequency))
    , m_key(key)
    , m_records(symbol.GetNewTAData(dataType, m_frequency, key, BarKey::NEWEST, std::numeric_limits<int>::max()))
{
    if (!CFrequencyUtility::IsDayOrLonger(frequency))
        m_minutes = FindMinuteSource(dataType, symbol.GetSymbolType());
    // Records and flag are set only here: a series that waits must be constructed again to get its
    // records.
    m_isWaiting =
        !m_minutes && m_records.empty() && NyDLacksHistory(symbol.GetBaseAttr().handle, m_frequency, dataType, m_key);
}

void CKDataSeries::AlignTAData(const CStockKey& symbol, const TABars& bars, int from, TABars& records) const
{
    if (m_minutes)
        return GetNewTAMinTickData(symbol, *m_minutes, bars, from, records);
    records.resize(bars.size());
    const auto periodOf = [this](const TAData& record) { return PeriodOf(record.date, m_frequency); };
    for (int place = from; place < std::ssize(bars); ++place) {
        records[place] = {};
        if (bars[place].Date == 0)
            continue;
        const int period = PeriodOf(bars[place].Date, m_frequency);
        // Comparing periods lets a week's bar dated Friday find a record dated Wednesday. The
        // search relies on m_records being sorted by date.
        const auto found = std::ranges::lower_bound(m_records, period, {}, periodOf);
        if (found != m_records.end() && periodOf(*found) == period)
            records[place] = {.Date = bars[place].Date, .Extra = found->values};
    }
}

void CKDataSeries::UpdateSeriesLive(const CStockKey& symbol, KBar& record) const
{
    if (m_records.empty())
        return;
    CHistData today(m_dataType, m_key, {.main = 1}, {});
    today.UpdateInstant(&symbol, m_frequency);
    // Without a live date the record keeps its old values.
    if (const TAData& live = today.GetRecords().front(); live.date > 0)
        record = {.Date = live.date, .Extra = live.values};
}
