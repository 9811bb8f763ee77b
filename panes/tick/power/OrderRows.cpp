#include "panes/tick/power/OrderRows.h"

#include "app/symbols/QuoteValues.h"
#include "modules/records/InstantData.h"
#include "modules/utility/Frequency.h"
#include "protocol/feed/SymbolTypes.h"

#include <cmath>

namespace {

constexpr int MINUTE = 60;
constexpr int DAYS = 100;
constexpr int WARRANT_SERIES[] = {TickSeries::CallWarrantOrders, TickSeries::PutWarrantOrders};

OrderRow MakeDay(const TAData& day)
{
    return {day.date, day.values[0], day.values[1]};
}

}  // namespace

bool HasMarketParts(const CStockAttr& symbol)
{
    const int type = symbol.GetSymbolType();
    return IsStockIndexType(type) || type == SymbolType::QuantityIndex;
}

bool CPowerRows::IsSupported(const CStockAttr& symbol)
{
    using namespace SymbolType;
    constexpr int TYPES[] = {Stock, MarketIndex, OrderIndex, Futures, Option};
    return std::ranges::count(TYPES, symbol.GetSymbolType()) > 0;
}

void CPowerRows::Restart(CStockKey& symbol, MarketPart part)
{
    const bool leavesWarrantsOut = HasMarketParts(symbol) && part == MarketPart::WithoutWarrants;
    m_series = symbol.GetSymbolType() == SymbolType::Stock ? TickSeries::Minutes
               : leavesWarrantsOut                         ? TickSeries::MarketOrders
                                                           : TickSeries::Orders;
    m_rows.clear();
    m_recordsRead = 0;
    symbol.UpdateTick(m_series);
    if (leavesWarrantsOut) {
        for (const int series : WARRANT_SERIES)
            symbol.UpdateTick(series);
    }
    Update(symbol);
}

void CPowerRows::Update(const CStockKey& symbol)
{
    if (m_series == TickSeries::Minutes)
        return AddMinutes(symbol);
    for (; m_recordsRead < symbol.GetTickCurrentIndex(m_series); ++m_recordsRead)
        AddOrders(symbol, m_recordsRead);
}

// Adds the new minutes, and the last one again, because it may have changed since.
void CPowerRows::AddMinutes(const CStockKey& symbol)
{
    const MinuteSeries& minutes = symbol.GetMinutes();
    if (!m_rows.empty())
        m_rows.pop_back();
    for (int index = static_cast<int>(m_rows.size()); index < minutes.size(); ++index) {
        const Minute& minute = minutes[index];
        m_rows.push_back({minute.time, 1.0 * minute.outerVolume, 1.0 * minute.innerVolume});
    }
}

// Adds a record of orders. Records have totals since the open, so only the last one of each minute is kept.
void CPowerRows::AddOrders(const CStockKey& symbol, int record)
{
    const int time = symbol.GetTickField(m_series, record, Field::Time);
    if (!IsValidSecondOfDay(time))
        return;
    const auto value = [&](int field) {
        double sum = symbol.GetDoubleTickField(m_series, record, field);
        if (m_series == TickSeries::MarketOrders) {
            for (const int warrants : WARRANT_SERIES)
                sum -= std::max(symbol.GetDoubleTickField(warrants, record, field), 0.0);
        }
        return std::max(sum, 0.0);
    };
    const int minute = time - time % MINUTE;
    if (m_rows.empty() || m_rows.back().key != minute)
        m_rows.emplace_back();
    m_rows.back() = {minute, value(Field::BuyOrderVolume), value(Field::SellOrderVolume), value(Field::TradedVolume)};
}

const char* GetOpeningOrdersKey(const CStockAttr& symbol, MarketPart part)
{
    return HasMarketParts(symbol) && part == MarketPart::WithoutWarrants ? "1" : "0";
}

OrderRows ReadOpeningOrders(const CStockKey& symbol, MarketPart part)
{
    const char* key = GetOpeningOrdersKey(symbol, part);
    OrderRows days;
    for (const TAData& day : symbol.GetNewTAData(DataType::OpeningOrders, FREQ_DAY, key, BarKey::NEWEST, DAYS))
        days.push_back(MakeDay(day));
    if (const std::optional<TAData> today = GetInstantData(symbol, DataType::OpeningOrders, key)) {
        if (days.empty() || days.back().key != today->date)
            days.emplace_back();
        days.back() = MakeDay(*today);
    }
    return days;
}

double GetMinuteAxisEnd(double highest)
{
    constexpr double HEADROOM = 1.07, STEPS = 5;
    double end = highest * HEADROOM;
    const double step = 5 * (end >= 100000 ? 1000 : end >= 1000 ? 100 : end > 100 ? 10 : 1);
    if (std::fmod(std::floor(end), step) != 0)
        end += step;
    return std::ceil(std::floor(end / STEPS) / step) * step * STEPS;
}

double GetDayAxisEnd(double highest)
{
    const double unit = highest > 1 ? std::pow(10, std::floor(std::log10(highest))) : 1;
    double end = (std::floor(highest / unit) + 1) * unit;
    while (end < 10)
        end *= 2;
    return end;
}
