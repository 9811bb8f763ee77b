#include "market/HistData.h"

#include "modules/records/InstantData.h"
#include "modules/utility/Frequency.h"
#include "platform/core/Calendar.h"

namespace {

template <class Record>
void Fill(std::vector<Record>& records, std::span<const Record> source, const HistCounts& counts)
{
    records.assign(source.begin(), source.end());
    records.resize(std::max(counts.Capacity(), 0));
}

bool AddsUp(int dataType)
{
    constexpr int types[] = {DataType::InnerOuterVolume, DataType::OpeningOrders, DataType::Orders,
                             DataType::TradedValue};
    return std::ranges::count(types, dataType) > 0;
}

// Extends today's values to the whole running week, month or longer period, by including its earlier days.
void AddEarlierDays(TAData& today, const CStockKey& symbol, int dataType, int frequency, cstr key)
{
    if (!AddsUp(dataType) && dataType != DataType::ComparedSymbol)
        return;
    const std::vector<TAData> last = symbol.GetNewTAData(dataType, frequency, key, BarKey::NEWEST, 1);
    if (last.empty() || last[0].values[0] == NO_DOUBLE
        || PeriodOf(last[0].date, frequency) != PeriodOf(today.date, frequency))
        return;
    const auto& [first, open, high, low] = last[0].values;
    if (dataType == DataType::ComparedSymbol)
        today.values = {today.values[0], open, std::max(high, today.values[2]), std::min(low, today.values[3])};
    else if (symbol.GetHistAckDate() == today.date)
        today.values = last[0].values;
    else
        std::ranges::transform(today.values, last[0].values, today.values.begin(), std::plus());
}

// IsVolatility is true for a volatility series. While the quote has no value for it, such a series keeps its last
// record; in other series that record becomes empty.
bool IsVolatility(int dataType)
{
    return dataType == DataType::Volatility || dataType == DataType::ImpliedVolatility;
}

}  // namespace

int PeriodOf(int date, int frequency)
{
    if (!CFrequencyUtility::IsDayOrLonger(frequency) || CFrequencyUtility::IsDAdjustD(frequency))
        return date;
    if (CFrequencyUtility::IsWAdjustW(frequency))
        return DayNumberOf(date) - WeekdayOf(date);
    const int months = frequency == FREQ_YEAR        ? 12
                       : frequency == FREQ_HALF_YEAR ? 6
                       : frequency == FREQ_QUARTER   ? 3
                                                     : 1;
    return (YearOf(date) * 12 + MonthOf(date) - 1) / months;
}

CHistData::CHistData(const HistCounts& counts, std::span<const VELHistData> bars)
    : m_counts(counts)
{
    Fill(*m_bars, bars, counts);
    ExtendDates();
}

CHistData::CHistData(int dataType, cstr key, const HistCounts& counts, std::span<const TAData> records)
    : m_dataType(dataType)
    , m_key(key)
    , m_counts(counts)
{
    Fill(*m_records, records, counts);
}

// Gives the empty bars after the newest one future dates: one for each calendar day, weekends included.
void CHistData::ExtendDates()
{
    std::vector<VELHistData>& bars = *m_bars;
    const int filled = m_counts.FilledCount();
    if (filled <= 0 || filled > std::ssize(bars) || !IsValidDate(bars[filled - 1].date))
        return;
    for (int index = filled; index < m_counts.ExtendedEnd() && index < std::ssize(bars); ++index)
        bars[index].date = bars[index].displayDate = AddDays(bars[index - 1].date, 1);
}

bool CHistData::UpdateInstant(const CStockKey* symbol, int frequency)
{
    const int newest = m_counts.FilledCount() - 1;
    if (newest < 0 || newest >= std::ssize(*m_records))
        return true;
    if (!symbol || !symbol->IsQuoteValid())
        return false;
    if (symbol->GetTrades().empty() || !HasInstantData(m_dataType))
        return true;

    std::optional<TAData> today = GetInstantData(*symbol, m_dataType, m_key);
    if (today && !CFrequencyUtility::IsDAdjustD(frequency))
        AddEarlierDays(*today, *symbol, m_dataType, frequency, m_key);
    if (today || !IsVolatility(m_dataType))
        (*m_records)[newest] = today.value_or(TAData());
    return true;
}
