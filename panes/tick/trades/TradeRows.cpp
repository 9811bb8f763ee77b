/*
 * Turns the records of a tick series into rows. Update walks through the records that are new
 * since the last call and notes the index of each one that IsListed accepts; cells and searches
 * then go from row to record through these indices.
 */
#include "panes/tick/trades/TradeRows.h"

#include "app/symbols/QuoteValues.h"
#include "modules/records/StockKey.h"
#include "panes/tick/TickChildWnd.h"
#include "panes/tick/board/Board.h"
#include "platform/resources/Resources.h"
#include "ui/grid/FieldColors.h"
#include "ui/style/ColorSet.h"

CString CTradeRows::GetEmptyText() const
{
    return LoadString(IDS_NO_TRADES_YET);
}

CSeriesRows::CSeriesRows(CStockKey& symbol, int series, std::vector<TradeColumn> columns)
    : m_symbol(symbol)
    , m_series(series)
    , m_columns(std::move(columns))
{
    // Reads no records yet, because a derived class's IsListed can't be reached from this
    // constructor.
    symbol.UpdateTick(series);
}

void CSeriesRows::Update()
{
    const int count = m_symbol.GetTickCurrentIndex(m_series);
    // Fewer records than were read means a new series. One that is already as long as the old one
    // goes unnoticed here and needs a call of Reset.
    if (count < m_recordsRead)
        Reset();
    for (; m_recordsRead < count; ++m_recordsRead) {
        if (IsListed(m_recordsRead))
            m_records.push_back(m_recordsRead);
    }
}

void CSeriesRows::Reset()
{
    m_records.clear();
    m_recordsRead = 0;
}

QuoteCell CSeriesRows::MakeCell(int row, int field, const CColorSet& colors) const
{
    if (field == Field::Last || field == Field::Bid || field == Field::Ask)
        return MakePriceCell(m_symbol, GetValue(row, field), GetPriceBounds(m_symbol, GetLot()), colors);
    const double value = m_symbol.GetDoubleTickField(m_series, GetRecord(row), field);
    QuoteCell cell = MakeValueCell(m_symbol, field, value, colors);
    if (field == Field::Volume) {
        const int side = GetValue(row, Field::Side);
        cell.color = GetSignColor(colors, (side == TradeSide::AtAsk) - (side == TradeSide::AtBid));
    }
    return cell;
}

int CSeriesRows::FindRowOfTrade(int trade) const
{
    const int time = m_symbol.GetTickField(TickSeries::Trades, trade, Field::Time);
    const auto timeOf = [this](int record) { return m_symbol.GetTickField(m_series, record, Field::Time); };
    // The binary search needs the listed records in order of time. With rows at 100, 105 and 110,
    // a trade at 103 gives row 1, and one at 111 gives 3, the row count.
    return static_cast<int>(std::ranges::lower_bound(m_records, time, {}, timeOf) - m_records.begin());
}

bool CSeriesRows::IsListed(int record) const
{
    return IsValidSecondOfDay(m_symbol.GetTickField(m_series, record, Field::Time));
}

int CSeriesRows::GetValue(int row, int field) const
{
    return m_symbol.GetTickField(m_series, GetRecord(row), field);
}
