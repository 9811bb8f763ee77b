/*
 * Chooses the columns of a trade list for a symbol type, fills their cells and places them across
 * the list. MakeTradeColumns takes the first column set that names the type and gives each field
 * its title. MakeTradeCell then reads one field of one entry, where a negative entry stands for a
 * special trade. PlaceTradeColumns runs after the widths are known, since it decides from them
 * which columns stay and where each one ends.
 */
#include "panes/tick/trades/TradeColumns.h"

#include "modules/records/StockKey.h"
#include "panes/tick/board/Board.h"
#include "platform/resources/Resources.h"
#include "ui/grid/FieldColors.h"
#include "ui/style/ColorSet.h"

namespace {

using namespace Field;

constexpr UINT IDS_TRADE = 39001;         // 成交
constexpr UINT IDS_TIME = 39003;          // 時間
constexpr UINT IDS_INDEX = 39004;         // 指數
constexpr UINT IDS_VOLUME = 39005;        // 單量
constexpr UINT IDS_TOTAL_VOLUME = 39006;  // 總量
constexpr UINT IDS_BID = 39007;           // 買進
constexpr UINT IDS_ASK = 39008;           // 賣出
constexpr UINT IDS_BANK = 39017;          // 銀行

constexpr int LARGEST_GAP = 70;

struct ColumnSet {
    std::vector<int> symbolTypes;
    std::vector<int> fields;
};

// Must stay above columnSets, which copies it: objects in one source file are initialized in the
// order of their definitions, so below it the copy would be taken too early.
const std::vector<int> indexTypes{SymbolType::MarketIndex, SymbolType::Index, SymbolType::OrderIndex,
                                  SymbolType::QuantityIndex, SymbolType::ForeignIndex};

// Types that have only a number here are traded only on foreign markets.
// clang-format off
const ColumnSet columnSets[] = {
    {{SymbolType::Stock, SymbolType::Futures, SymbolType::Option, SymbolType::EmergingStock, SymbolType::ForeignStock,
      SymbolType::BrokerQuoted, 13, 18}, {Time, Bid, Ask, Last, Volume, TotalVolume}},
    {indexTypes,                         {Time, Last, Volume, TotalVolume}},
    {{SymbolType::BillRate, SymbolType::BillTrades, 26}, {Time, Last, Volume, TotalVolume}},
    {{7, 10, 14, 19},                    {Time, Last}},
    {{SymbolType::Rate},                 {Time, Bid, Ask, Bank}},
};
const std::vector<int> otherFields{Time, Bid, Ask, Volume, TotalVolume};
// clang-format on

bool Holds(const std::vector<int>& numbers, int number)
{
    return std::ranges::count(numbers, number) > 0;
}

UINT TitleOf(int field, int symbolType)
{
    switch (field) {
    case Time: return IDS_TIME;
    case Bid: return IDS_BID;
    case Ask: return IDS_ASK;
    case Volume: return IDS_VOLUME;
    case TotalVolume: return IDS_TOTAL_VOLUME;
    case Bank: return IDS_BANK;
    // Fields without a case of their own, Last among them, get the title for a trade, or for an
    // index if the symbol type is in indexTypes. A field that needs another title needs a case
    // above.
    default: return Holds(indexTypes, symbolType) ? IDS_INDEX : IDS_TRADE;
    }
}

// DirectionOf returns a number above 0 for a trade at the ask, and one below 0 for a trade at the bid. For an index it
// returns the change since the value before.
int DirectionOf(const CStockKey& symbol, int index)
{
    const SharedSeries<Trade>& trades = symbol.GetTrades();
    const Trade& trade = trades[index];
    if (Holds(indexTypes, symbol.GetSymbolType()))
        return trade.price - trades[std::max(index - 1, 0)].price;
    // Each comparison counts as 1 or 0, so the result is 1, -1, or 0 for a trade on neither side.
    return (trade.side == TradeSide::AtAsk) - (trade.side == TradeSide::AtBid);
}

// Returns a field of a special trade. Some kinds count shares: their volume is converted to lots.
double GetSpecialTradeValue(const CStockKey& symbol, int index, int field)
{
    const double value = symbol.GetDoubleTickField(TickSeries::SpecialTrades, index, field);
    const int code = symbol.GetTickField(TickSeries::SpecialTrades, index, TradeCode);
    const bool countsShares =
        field == Volume && symbol.GetSubType() == 2 && (code == 'D' || code == 'M' || code == 'P');
    // A missing value passes through undivided, so that it is still recognized as missing. The
    // divisor is at least 1, because the trading unit may be 0. With a unit of 500, 1000 shares
    // become 2 lots.
    return countsShares && value != NO_DOUBLE ? value / std::max(symbol.GetField(TradingUnit), 1) : value;
}

}  // namespace

std::vector<TradeColumn> MakeTradeColumns(int symbolType)
{
    // The sets are searched in order, so a type listed twice would get the first one. A type in no
    // set gets otherFields, which has no Last column.
    const auto set =
        std::ranges::find_if(columnSets, [&](const ColumnSet& each) { return Holds(each.symbolTypes, symbolType); });
    return MakeTradeColumns(set == std::end(columnSets) ? otherFields : set->fields, symbolType);
}

std::vector<TradeColumn> MakeTradeColumns(const std::vector<int>& fields, int symbolType)
{
    std::vector<TradeColumn> columns;
    for (const int field : fields)
        columns.push_back({field, LoadString(TitleOf(field, symbolType))});
    return columns;
}

QuoteCell MakeTradeCell(const CStockKey& symbol, int entry, int field, const CColorSet& colors)
{
    if (field == Bank) {
        QuoteCell name = MakePlainCell({}, colors.GetColor(Color::PriceNormal));
        symbol.GetTickFieldString(TickSeries::Trades, entry, field, name.text);
        return name;
    }
    // The complement turns -1 into special trade 0 and -2 into special trade 1. A plain minus sign
    // could not tell special trade 0 from trade 0.
    const double value = entry < 0 ? GetSpecialTradeValue(symbol, ~entry, field)
                                   : symbol.GetDoubleTickField(TickSeries::Trades, entry, field);
    QuoteCell cell = MakeValueCell(symbol, field, value, colors);
    if (field == Volume)
        cell.color = GetSignColor(colors, entry < 0 ? 0 : DirectionOf(symbol, entry));
    return cell;
}

void SetTradeMark(QuoteCell& price, char letter, const CColorSet& colors)
{
    price.hasMarkPlace = true;
    price.mark = letter ? QuoteCell::Mark::Letter : QuoteCell::Mark::None;
    price.markLetter = letter;
    price.markColor = colors.GetColor(Color::Text);
}

int MeasureTradeMark(const QuoteCellStyle& style)
{
    // Whatever both cells have in common cancels out, which leaves the extra width of the mark's
    // place.
    return MeasureQuoteCell({.hasMarkPlace = true}, style) - MeasureQuoteCell({}, style);
}

void PlaceTradeColumns(std::vector<TradeColumn>& columns, const CRect& area, int smallestGap)
{
    std::vector<TradeColumn*> shown;
    for (TradeColumn& column : columns) {
        // Clears the place from an earlier call, so a column that is left out below keeps 0.
        column.right = 0;
        shown.push_back(&column);
    }
    // At least 1, because the gap is found by dividing by it. The cast comes before the
    // subtraction, since an unsigned size of 0 would wrap around.
    const auto gapCount = [&] { return std::max(static_cast<int>(shown.size()) - 1, 1); };
    const auto spare = [&] {
        int rest = area.Width();
        for (const TradeColumn* column : shown)
            rest -= column->width;
        return rest;
    };
    const auto isTight = [&] { return spare() < gapCount() * smallestGap; };
    // Each call measures again what is still shown, so a group goes only if leaving out the groups
    // before it was not enough. The fields of one group go together.
    const auto leaveOutIfTight = [&](const std::vector<int>& fields) {
        if (isTight())
            std::erase_if(shown, [&](const TradeColumn* column) { return Holds(fields, column->field); });
    };
    leaveOutIfTight({TotalVolume, Bank});
    leaveOutIfTight({DerivedBidVolume, DerivedAskVolume});
    leaveOutIfTight({Basis});
    if (std::ranges::count(columns, Last, &TradeColumn::field) > 0)
        leaveOutIfTight({Bid, Ask});
    // Kept for a second try: of Time, Last and Volume, the list first tries Time with Last, then
    // Last with Volume, then Last alone.
    const std::vector<TradeColumn*> withVolume = shown;
    leaveOutIfTight({Volume});
    if (isTight()) {  // still too wide: leaves out the time first, and the volume only if needed
        shown = withVolume;
        leaveOutIfTight({Time});
        leaveOutIfTight({Volume});
    }
    while (isTight() && shown.size() > 1)
        shown.pop_back();

    // With an area 400 wide, three columns of 60 and a smallest gap below 70, 220 pixels are
    // spare. Two gaps of 110 are cut to 70, and half of the remaining 80 goes to the left, so the
    // columns end at 100, 230 and 360.
    const int gap = std::clamp(spare() / gapCount(), smallestGap, std::max(LARGEST_GAP, smallestGap));
    int left = area.left + std::max(spare() - gap * gapCount(), 0) / 2;
    for (TradeColumn* column : shown) {
        column->right = left + column->width;
        left = column->right + gap;
    }
}
