#include "panes/tick/chart/IndValue.h"

#include "modules/records/StockKey.h"

namespace {

constexpr int WARRANT_SERIES[] = {TickSeries::CallWarrantOrders, TickSeries::PutWarrantOrders};

}  // namespace

CIndValue::CIndValue(const IndicatorDef& indicator, CStockKey& symbol)
    : m_indicator(indicator)
    , m_leavesOutWarrants(symbol.GetSymbolType() == SymbolType::MarketIndex
                          && indicator.source.series == TickSeries::Orders)
{
    if (m_leavesOutWarrants) {
        m_indicator.source.series = TickSeries::MarketOrders;
        for (const int series : WARRANT_SERIES)
            symbol.UpdateTick(series);
    }
    symbol.UpdateTick(m_indicator.source.series);
}

double CIndValue::Read(const CStockKey& symbol, int index, int field) const
{
    double value = symbol.GetDoubleTickField(m_indicator.source.series, index, field);
    for (const int series : WARRANT_SERIES) {
        if (m_leavesOutWarrants && value != NO_DOUBLE) {
            const double ofWarrants = symbol.GetDoubleTickField(series, index, field);
            value = ofWarrants == NO_DOUBLE ? NO_DOUBLE : value - ofWarrants;
        }
    }
    return value;
}

void CIndValue::Update(const CStockKey& symbol)
{
    const IndicatorSource& source = m_indicator.source;
    const int count = symbol.GetTickCurrentIndex(source.series);
    const int first = count < std::ssize(m_items) ? 0 : std::max<int>(std::ssize(m_items) - 1, 0);
    m_items.resize(count);
    for (int index = first; index < count; ++index) {
        IndValueItem& item = m_items[index];
        item.time = symbol.GetTickField(source.series, index, Field::Time);
        for (std::size_t n = 0; n < item.figures.size(); ++n) {
            const double figure = source.fields[n] ? Read(symbol, index, source.fields[n]) : NO_DOUBLE;
            const double divisor = source.divisors[n] ? Read(symbol, index, source.divisors[n]) : 1;
            item.figures[n] = figure != NO_DOUBLE && divisor > 0 ? figure / divisor : NO_DOUBLE;
        }
    }
}

double CIndValue::GetValue(const IndValueItem& item, int line) const
{
    const double first = item.figures[0];
    const double second = item.figures[1];
    const bool hasBoth = first != NO_DOUBLE && second != NO_DOUBLE;
    switch (m_indicator.form) {
    case IndicatorDef::Ratio: return hasBoth && first + second > 0 ? 100 * first / (first + second) : NO_DOUBLE;
    case IndicatorDef::Difference: return hasBoth ? first - second : NO_DOUBLE;
    case IndicatorDef::Negated: return first != NO_DOUBLE ? -first : NO_DOUBLE;
    default: return item.figures[line];
    }
}
