/*
 * Reads an indicator's figures from a symbol's tick series and turns them into the values of its
 * lines. Update stores the figures of each record, and GetValue computes from the stored figures
 * without reading the symbol again. For a market index, series with warrants are replaced by
 * series without them. NO_DOUBLE passes through each step, so an unknown input never becomes a
 * number.
 */
#include "panes/tick/chart/IndValue.h"

#include "modules/records/StockKey.h"

namespace {

constexpr int WARRANT_ORDERS[] = {TickSeries::CallWarrantOrders, TickSeries::PutWarrantOrders};

// Each series of the whole market, and the series that has the same values without warrants.
const std::map<int, int> WITHOUT_WARRANTS{
    {TickSeries::AmountsAtBidAsk, TickSeries::AmountsAtBidAskWithoutWarrants},
    {TickSeries::Breadth, TickSeries::BreadthWithoutWarrants},
    {TickSeries::StocksAtBidAsk, TickSeries::StocksAtBidAskWithoutWarrants},
    {TickSeries::BreadthTurnover, TickSeries::BreadthTurnoverWithoutWarrants},
    {TickSeries::Orders, TickSeries::MarketOrders},  // MarketOrders minus WARRANT_ORDERS
};

}  // namespace

CIndValue::CIndValue(const IndicatorDef& indicator, CStockKey& symbol)
    : m_indicator(indicator)
    , m_leavesOutWarrants(symbol.GetSymbolType() == SymbolType::MarketIndex)
{
    const int series = GetSeriesToRead(indicator.source.series);
    symbol.UpdateTick(series);
    for (const int ofWarrants : WARRANT_ORDERS) {
        // ReadField subtracts both warrant series from MarketOrders, so they have to be subscribed
        // as well.
        if (series == TickSeries::MarketOrders)
            symbol.UpdateTick(ofWarrants);
    }
}

int CIndValue::GetSeriesToRead(int series) const
{
    return m_leavesOutWarrants && WITHOUT_WARRANTS.contains(series) ? WITHOUT_WARRANTS.at(series) : series;
}

double CIndValue::ReadField(const CStockKey& symbol, int series, int index, int field) const
{
    double value = symbol.GetDoubleTickField(series, index, field);
    if (series != TickSeries::MarketOrders)
        return value;
    for (const int ofWarrants : WARRANT_ORDERS) {
        const double part = symbol.GetDoubleTickField(ofWarrants, index, field);
        // With 1000 orders in the market, 200 for call and 100 for put warrants, 700 remain. One
        // unknown part makes the result unknown.
        value = value == NO_DOUBLE || part == NO_DOUBLE ? NO_DOUBLE : value - part;
    }
    return value;
}

double CIndValue::ReadFigure(const CStockKey& symbol, int index, const IndicatorFigure& figure) const
{
    if (figure.field == 0)
        return NO_DOUBLE;
    const int series = GetSeriesToRead(m_indicator.source.series);
    const double value = ReadField(symbol, series, index, figure.field);
    if (figure.rule == IndicatorFigure::Alone)
        return value;
    const double other = ReadField(symbol, series, index, figure.other);
    if (value == NO_DOUBLE || other == NO_DOUBLE)
        return NO_DOUBLE;
    // A volume of 600 in 20 trades gives 30 each. With WholeOfPercent, 50 that is 20 percent of a
    // whole gives the whole, 250.
    return other > 0 ? value / other * (figure.rule == IndicatorFigure::WholeOfPercent ? 100 : 1) : NO_DOUBLE;
}

void CIndValue::Update(const CStockKey& symbol)
{
    const int series = GetSeriesToRead(m_indicator.source.series);
    const int count = symbol.GetTickCurrentIndex(series);
    // Fewer records than items mean that the series began anew, so all are read. Otherwise 10
    // items and 12 records lead to reading indexes 9 to 11.
    const int first = count < std::ssize(m_items) ? 0 : std::max<int>(std::ssize(m_items) - 1, 0);
    m_items.resize(count);
    for (int index = first; index < count; ++index) {
        m_items[index].time = symbol.GetTickField(series, index, Field::Time);
        std::ranges::transform(m_indicator.source.figures, m_items[index].figures.begin(),
                               [&](const IndicatorFigure& figure) { return ReadFigure(symbol, index, figure); });
    }
}

double CIndValue::Combine(const IndValueItem& item) const
{
    const auto [first, second, third] = item.figures;
    const int positive = (first > 0 ? IndicatorDef::First : 0) | (second > 0 ? IndicatorDef::Second : 0);
    // `needs` is a set of bits: if it is Second, a second figure of 0 gives no value, even when
    // the first is known.
    if (first == NO_DOUBLE || second == NO_DOUBLE || (positive & m_indicator.needs) != m_indicator.needs)
        return NO_DOUBLE;
    if (!m_indicator.IsPercentScale())
        return first - second;
    // For Ratio, 300 and 100 give 75 percent. Another percent form takes the second figure as the
    // whole, so 30 and 200 give 15.
    const double whole = m_indicator.form == IndicatorDef::Ratio ? first + second : second;
    return whole > 0 ? 100 * first / whole : NO_DOUBLE;
}

double CIndValue::GetValue(int item, int line) const
{
    const double figure = m_items[item].figures[line];
    switch (m_indicator.form) {
    case IndicatorDef::OneLine:
    case IndicatorDef::TwoLines:
    case IndicatorDef::ThreeLines: return figure;
    // The marker must not be negated, or callers would take it for a value.
    case IndicatorDef::Negated: return figure != NO_DOUBLE ? -figure : NO_DOUBLE;
    default: return Combine(m_items[item]);
    }
}
