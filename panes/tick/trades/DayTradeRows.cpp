/*
 * Lists a symbol's trades by keeping an index of entries and making cells from it on demand.
 * Update reads only records that are new since the last call, and it has to run before rows are
 * counted or drawn. Trades are read before special trades, because a special trade is placed by
 * the number of the trade that follows it.
 */
#include "panes/tick/trades/DayTradeRows.h"

#include "modules/records/StockKey.h"
#include "ui/style/ColorSet.h"

namespace {

bool HasExPriceTicks(const CStockAttr& symbol)
{
    const int subType = symbol.GetSubType();
    return symbol.GetSymbolType() == SymbolType::ForeignStock
           && (subType == 2 || (subType >= 201 && subType <= 205) || (subType >= 301 && subType <= 304));
}

}  // namespace

CDayTradeRows::CDayTradeRows(CStockKey& symbol)
    : m_symbol(symbol)
{
    // Done here because m_symbol is const and cannot request the series later.
    if (HasExPriceTicks(symbol))
        symbol.UpdateTick(TickSeries::SpecialTrades);
}

std::vector<TradeColumn> CDayTradeRows::MakeColumns() const
{
    return MakeTradeColumns(m_symbol.GetSymbolType());
}

void CDayTradeRows::Update()
{
    // If there are fewer trades than before, a new day has begun, but its event has not arrived yet.
    if (m_symbol.GetTrades().size() < m_entries.CountTradesRead())
        Reset();
    m_entries.TakeTrades(m_symbol.GetTrades());

    constexpr int series = TickSeries::SpecialTrades;
    const int count = HasExPriceTicks(m_symbol) ? m_symbol.GetTickCurrentIndex(series) : 0;
    // TakeSpecialTrade raises the count by one per record, even for one it leaves out, so no
    // record is read twice. After Reset the count is 0 and the loop starts over.
    for (int index = m_entries.CountSpecialTradesRead(); index < count; ++index) {
        const auto value = [&](int field) { return m_symbol.GetTickField(series, index, field); };
        m_entries.TakeSpecialTrade(
            {static_cast<char>(value(Field::TradeCode)), value(Field::TradeIndex), value(Field::Time)});
    }
}

QuoteCell CDayTradeRows::MakeCell(int row, int field, const CColorSet& colors) const
{
    QuoteCell cell = MakeTradeCell(m_symbol, m_entries[row], field, colors);
    if (field == Field::Last && HasExPriceTicks(m_symbol))
        SetTradeMark(cell, m_entries.GetMark(m_entries[row]), colors);
    return cell;
}
