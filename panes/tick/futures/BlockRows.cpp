/*
 * Supplies the rows of four tables of block quotes, orders and trades, each described by a map
 * entry with its tick series and columns. Update reads the series through CSeriesRows and then
 * gives each new row a shade, which GetGroupShade hands out later, so Update has to run first. The
 * carrier symbol holds the records, but MakeCell looks up the contract named in each record for
 * its name and price format.
 */
#include "panes/tick/futures/BlockRows.h"

#include "modules/records/StockKey.h"
#include "panes/tick/board/Board.h"
#include "platform/resources/Resources.h"
#include "ui/grid/FieldColors.h"
#include "ui/numbers/NumberTexts.h"

namespace {

using namespace Field;

constexpr UINT IDS_NAME = 39016;           // 商品名稱
constexpr UINT IDS_TIME = 38994;           // 時間
constexpr UINT IDS_SIDE = 40125;           // 買/賣
constexpr UINT IDS_ORDER_PRICE = 40126;    // 委託價
constexpr UINT IDS_LOTS = 40127;           // 口數
constexpr UINT IDS_TRADE = 40128;          // 成交
constexpr UINT IDS_BID = 41106;            // 買進
constexpr UINT IDS_BID_LOTS = 41107;       // 委買
constexpr UINT IDS_ASK = 41108;            // 賣出
constexpr UINT IDS_ASK_LOTS = 41109;       // 委賣
constexpr UINT IDS_BUY = 40240;            // 買
constexpr UINT IDS_SELL = 40241;           // 賣
constexpr UINT IDS_NO_ORDERS_YET = 23277;  // 尚無委託資料

constexpr int MOST_DECIMALS = 4;
constexpr char MARK = 'M';

struct Table {
    int series;
    std::vector<std::pair<int, UINT>> columns;  // pairs of field and title
};

// clang-format off
const std::map<BlockTable, Table> tables{
    {BlockTable::Quotes,            {TickSeries::BlockQuotes,       {{ID, IDS_NAME}, {Bid, IDS_BID}, {BestBidVolume, IDS_BID_LOTS}, {Ask, IDS_ASK}, {BestAskVolume, IDS_ASK_LOTS}}}},
    {BlockTable::Trades,            {TickSeries::BlockTrades,       {{Time, IDS_TIME}, {ID, IDS_NAME}, {Bid, IDS_BID}, {Ask, IDS_ASK}, {Last, IDS_TRADE}, {Volume, IDS_LOTS}}}},
    {BlockTable::CombinationOrders, {TickSeries::CombinationOrders, {{ID, IDS_NAME}, {Field::BookSide, IDS_SIDE}, {Last, IDS_ORDER_PRICE}, {Volume, IDS_LOTS}}}},
    {BlockTable::CombinationTrades, {TickSeries::CombinationTrades, {{Time, IDS_TIME}, {ID, IDS_NAME}, {Last, IDS_TRADE}, {Volume, IDS_LOTS}}}},
};
// clang-format on

std::vector<TradeColumn> MakeBlockColumns(BlockTable table)
{
    std::vector<TradeColumn> columns;
    for (const auto& [field, title] : tables.at(table).columns) {
        TradeColumn& column = columns.emplace_back(field, LoadString(title));
        column.alignment = field == ID || field == Time ? DT_LEFT : field == Field::BookSide ? DT_CENTER : DT_RIGHT;
        if (field == ID || field == Field::BookSide)
            column.font = FontKind::Text;
    }
    return columns;
}

// Formats a price with as many decimals as the contract's price step has at that price.
CString FormatBlockPrice(const CStockAttr& contract, int price)
{
    if (price == NO_VALUE || price == 0)
        return NO_VALUE_TEXT;
    // The decimals come from the price step, not from the price, so prices with the same step line
    // up. MOST_DECIMALS limits them when the step is finer.
    const int decimals = CountDecimals(contract.PriceToDouble(contract.FindSpread(price)));
    return FormatFixed(contract.PriceToDouble(price), std::min(decimals, MOST_DECIMALS));
}

}  // namespace

// The map must have an entry for `table`: with BlockTable::None, tables.at throws
// std::out_of_range.
CBlockRows::CBlockRows(CStockKey& carrier, BlockTable table)
    : CSeriesRows(carrier, tables.at(table).series, MakeBlockColumns(table))
    , m_table(table)
{
}

void CBlockRows::Update()
{
    // Quotes and orders may have been replaced, so their rows and shades are built anew. Trades
    // are only added, so the rows already there keep their shades.
    if (!ListsTrades(m_table))
        Reset();
    CSeriesRows::Update();
    // m_shades has one entry for each row handled so far, so the loop starts at the first new row.
    for (int row = static_cast<int>(m_shades.size()); row < GetCount(); ++row) {
        const bool beginsGroup = row > 0 && GetValue(row, CombinationNumber) != GetValue(row - 1, CombinationNumber);
        // The shade flips where the combination number changes: the numbers 7, 7, 8, 8, 9 give
        // false, false, true, true, false.
        m_shades.push_back(row > 0 && m_shades.back() != beginsGroup);
        m_hasMarks |= m_table == BlockTable::CombinationTrades && GetValue(row, TradeCode) == MARK;
    }
}

void CBlockRows::Reset()
{
    CSeriesRows::Reset();
    m_shades.clear();
}

QuoteCell CBlockRows::MakeCell(int row, int field, const CColorSet& colors) const
{
    CString id;
    m_symbol.GetTickFieldString(m_series, GetRecord(row), ID, id);
    const CStaticKey contract(id);
    const int value = GetValue(row, field);

    // A row whose contract is unknown still shows its time and the raw id. Its other cells keep
    // the text for a missing value, since a price can't be formatted without the contract.
    QuoteCell cell = MakePlainCell(NO_VALUE_TEXT, GetSignColor(colors, 0));
    if (field == Time)
        cell.text = m_symbol.FormatField(Time, value);
    else if (field == ID)
        cell.text = contract.IsKnown() ? contract.GetName() : id;
    else if (!contract.IsKnown() || value == NO_VALUE)
        return cell;
    else if (field == Field::BookSide)
        cell = MakePlainCell(LoadString(value == OrderSide::Bid ? IDS_BUY : IDS_SELL),
                             GetSignColor(colors, value == OrderSide::Bid ? 1 : -1));
    else if (field == Last || field == Bid || field == Ask)
        cell.text = FormatBlockPrice(contract, value);
    else
        cell.text = std::to_string(value);

    // Once one trade has the mark, the prices of the others go through SetTradeMark too, with 0
    // for no mark.
    if (field == Last && m_hasMarks)
        SetTradeMark(cell, GetValue(row, TradeCode) == MARK ? MARK : 0, colors);
    return cell;
}

std::optional<bool> CBlockRows::GetGroupShade(int row) const
{
    const bool hasLegs = m_table == BlockTable::CombinationOrders || m_table == BlockTable::CombinationTrades;
    // `row` must be one that the last Update has seen, as m_shades has no entries beyond those.
    return hasLegs ? std::optional<bool>(m_shades[row]) : std::nullopt;
}

CString CBlockRows::GetEmptyText() const
{
    return ListsTrades(m_table) ? CSeriesRows::GetEmptyText() : LoadString(IDS_NO_ORDERS_YET);
}
