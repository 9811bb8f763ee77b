/*
 * Turns order and trade figures into tables of labelled, coloured cells that a view can lay out.
 * Each public function reads the figures for its kind of symbol, puts a row of headings first and
 * lets AddFigures append the buying, selling, traded and gap rows. Some then change single rows by
 * their position, which makes the order of these rows part of the contract between the functions.
 * Nothing is kept between calls.
 */
#include "panes/tick/orders/StatisticsTables.h"

#include "modules/records/StockKey.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/Colors.h"

namespace {

// GetScopeNameId adds the scope's offset to this id, so the four names must stay consecutive and
// in the order of OrderScope.
constexpr UINT IDS_WHOLE_MARKET = 24600;       // 整體市場; the other scopes follow
constexpr UINT IDS_CALL_WARRANTS = 24604;      // 認購權證
constexpr UINT IDS_PUT_WARRANTS = 24605;       // 認售權證
constexpr UINT IDS_BUYING = 39011;             // 委買
constexpr UINT IDS_SELLING = 39012;            // 委賣
constexpr UINT IDS_TRADED = 39001;             // 成交
constexpr UINT IDS_OPENING_BUYING = 44145;     // 開盤委買
constexpr UINT IDS_OPENING_SELLING = 44146;    // 開盤委賣
constexpr UINT IDS_OPENING_TRADED = 24610;     // 開盤成交
constexpr UINT IDS_GAP = 40433;                // 買賣差
constexpr UINT IDS_UNITS = 40025;              // 張數
constexpr UINT IDS_CONTRACTS = 39014;          // 口數
constexpr UINT IDS_COUNT = 39009;              // 筆數
constexpr UINT IDS_AVERAGE_UNITS = 40026;      // 均張
constexpr UINT IDS_AVERAGE_CONTRACTS = 39015;  // 均口
constexpr UINT IDS_FILLED_ORDERS = 24611;      // 成筆
constexpr UINT IDS_TURNOVER = 24612;           // 成交總額(億)
constexpr UINT IDS_TRADED_UNITS = 24613;       // 成交張數(萬)
constexpr UINT IDS_TRADE_COUNT = 42110;        // 成交筆數

// MakeFigure compares each colour with this value, so no real colour may use it.
constexpr int BY_SIGN = -1;  // stands for a colour that depends on the figure's sign

// Keeps together what differs between call and put warrants, so that the market table and the
// match table can loop over the same groups.
struct WarrantGroup {
    UINT nameId;
    int color;
    int series;
    int turnoverField;
};

constexpr WarrantGroup WARRANT_GROUPS[] = {
    {IDS_CALL_WARRANTS, Color::BATLabel1, TickSeries::CallWarrantOrders, Field::CallWarrantTurnover},
    {IDS_PUT_WARRANTS, Color::BATLabel2, TickSeries::PutWarrantOrders, Field::PutWarrantTurnover},
};

FigureCell MakeWarrantLabel(const WarrantGroup& group, FigureCell::Kind kind)
{
    FigureCell label = MakeLabel(group.nameId, kind);
    label.color = group.color;
    return label;
}

// Takes a whole number that is scaled by the decimals: 1234 with 2 decimals becomes 12.34. A
// missing value has to be caught first, or it would be written as an ordinary number. Zero is
// written as a plain 0, whatever the decimals.
FigureCell MakeFigure(int value, int color, int decimals = 0)
{
    if (value == NO_VALUE)
        return {NO_VALUE_TEXT, Color::PriceNormal};
    const CString text = value == 0 ? CString("0") : FormatFixed(value / std::pow(10.0, decimals), decimals);
    if (color != BY_SIGN)
        return {text, color};
    // Only figures coloured by sign get a plus. Zero gets neither a sign nor the colour of a rise
    // or fall.
    return {value > 0 ? CString("+" + text) : text, value > 0   ? Color::PriceUp
                                                    : value < 0 ? Color::PriceDown
                                                                : Color::Text};
}

// The empty first cell stands above the labels, so that the headings line up with the figures.
FigureRow MakeUnitHeadings()
{
    return {{}, MakeHeading(IDS_UNITS), MakeHeading(IDS_COUNT), MakeHeading(IDS_AVERAGE_UNITS)};
}

FigureRow MakeContractHeadings()
{
    return {{}, MakeHeading(IDS_CONTRACTS), MakeHeading(IDS_COUNT), MakeHeading(IDS_AVERAGE_CONTRACTS)};
}

// Positions of the rows in a table with one row of headings followed by the rows of AddFigures.
// They hold only as long as AddFigures keeps its order, and not for a block further down in a
// longer table.
enum Row { Headings, Buying, Selling, Traded, Gap };

// Adds the rows below the headings.
void AddFigures(FigureTable& table, const OrderFigures& figures, DayMoment moment,
                FigureCell::Kind labels = FigureCell::Label)
{
    // The moment only selects the labels here. The caller must pass figures that were read for the
    // same moment.
    const bool isNow = moment == DayMoment::Now;
    const auto add = [&](UINT labelId, const OrderFigures::Line& line, int color) {
        // Averages come in hundredths, hence the 2 decimals: 250 is shown as 2.50.
        table.push_back({MakeLabel(labelId, labels), MakeFigure(line.volume, color), MakeFigure(line.count, color),
                         MakeFigure(line.average, color, 2)});
    };
    add(isNow ? IDS_BUYING : IDS_OPENING_BUYING, figures.buying, Color::PriceUp);
    add(isNow ? IDS_SELLING : IDS_OPENING_SELLING, figures.selling, Color::PriceDown);
    add(isNow ? IDS_TRADED : IDS_OPENING_TRADED, figures.traded, Color::PriceNormal);
    add(IDS_GAP, figures.Gap(), BY_SIGN);
}

// Adds the figures of a contract. Its trades have only a volume and, for today, the number of orders that were filled.
void AddContractFigures(FigureTable& table, const CStockKey& contract, DayMoment moment)
{
    OrderFigures figures = ReadOwnFigures(contract, moment);
    const SharedSeries<Trade>& trades = contract.GetTrades();
    // Replaces the traded volume that was read with the orders. Today's is the contract's total
    // volume, and the opening's is the volume of the first trade, or 0 while there are no trades.
    figures.traded.volume = moment == DayMoment::Now ? contract.GetField(Field::TotalVolume)
                            : trades.empty()         ? 0
                                                     : trades.front().volume;

    // Built apart from the table, which may already hold today's block when the opening is added.
    // That way the row positions count from these headings.
    FigureTable rows = {MakeContractHeadings()};
    AddFigures(rows, figures, moment);
    // Keeps the label and the volume and drops the count and average, which a contract's trades do
    // not have.
    rows[Traded].resize(2);
    if (moment == DayMoment::Now) {
        // The filled orders form a fifth column after label, volume, count and average. The traded
        // row ends after its volume and gets no such cell.
        rows[Headings].push_back(MakeHeading(IDS_FILLED_ORDERS));
        rows[Buying].push_back(MakeFigure(contract.GetField(Field::BuyMatchCount), Color::PriceUp));
        rows[Selling].push_back(MakeFigure(contract.GetField(Field::SellMatchCount), Color::PriceDown));
        rows[Gap].push_back(MakeFigure(contract.GetField(Field::MatchCountGap), BY_SIGN));
    }
    table.insert(table.end(), rows.begin(), rows.end());
}

}  // namespace

UINT GetScopeNameId(OrderScope scope)
{
    // Takes the offset from the first scope, so it does not matter at which number OrderScope
    // starts. The third scope, for example, gives 24600 + 2 = 24602.
    return IDS_WHOLE_MARKET + static_cast<int>(scope) - static_cast<int>(OrderScope::WholeMarket);
}

FigureTable MakeMarketTable(const CStockKey& index, OrderScope scope, AtLimits atLimits)
{
    FigureTable table = {MakeUnitHeadings()};
    AddFigures(table, ReadMarketFigures(index, scope, DayMoment::Now, atLimits), DayMoment::Now);
    // Warrants are followed by one block for each group, funds by nothing, and the other scopes by
    // the figures of the opening.
    if (scope == OrderScope::Warrants) {
        for (const WarrantGroup& group : WARRANT_GROUPS) {
            // A row with just the group's name stands in for headings, and the labels below it are
            // indented to show that they belong to it.
            table.push_back({MakeWarrantLabel(group, FigureCell::Label)});
            AddFigures(table, ReadOrderFigures(index, group.series, DayMoment::Now, atLimits), DayMoment::Now,
                       FigureCell::IndentedLabel);
        }
    } else if (scope != OrderScope::Funds) {
        table.push_back(MakeUnitHeadings());
        AddFigures(table, ReadMarketFigures(index, scope, DayMoment::Opening, atLimits), DayMoment::Opening);
    }
    return table;
}

FigureTable MakeDerivativeTable(const CStockKey& symbol)
{
    const int type = symbol.GetSymbolType();
    FigureTable table;
    for (const DayMoment moment : {DayMoment::Now, DayMoment::Opening}) {
        // Symbols that count units have complete figures, so their rows can be used as they are.
        // For all others the trades need the treatment in AddContractFigures.
        if (type == SymbolType::QuantityIndex || type == SymbolType::QuantityQuote) {
            table.push_back(MakeUnitHeadings());
            AddFigures(table, ReadOwnFigures(symbol, moment), moment);
        } else {
            AddContractFigures(table, symbol, moment);
        }
    }
    return table;
}

// The figures are passed by value because the averages are changed here, which must not reach the
// caller's copy.
FigureTable MakeBlockTable(OrderFigures figures)
{
    for (OrderFigures::Line* side : {&figures.buying, &figures.selling}) {
        // Without orders there is nothing to average, so the cell shows the text for a missing
        // value and not a 0. This has to happen before AddFigures writes the cells.
        if (side->count == 0)
            side->average = NO_VALUE;
    }
    FigureTable table = {MakeContractHeadings()};
    AddFigures(table, figures, DayMoment::Now);
    // Removes the traded row, which the block table does not show. From here on the gap stands at
    // the position of Traded, so the names in Row no longer fit below the selling row.
    table.erase(table.begin() + Traded);
    return table;
}

FigureTable MakeMatchTable(const CStockKey& index)
{
    FigureTable table = {{{}, MakeHeading(IDS_TURNOVER), MakeHeading(IDS_TRADED_UNITS), MakeHeading(IDS_TRADE_COUNT)}};
    // All turnovers are formatted as if they were the index's total volume, so that every row of
    // the column uses the same unit and decimals.
    const auto add = [&](FigureCell label, int turnover, const OrderFigures& figures) {
        table.push_back({label,
                         {FormatFieldValueFine(index, Field::TotalVolume, turnover), Color::PriceNormal},
                         {FormatAmount(figures.traded.volume), Color::PriceNormal},
                         MakeFigure(figures.traded.count, Color::PriceNormal)});
    };
    const auto addScope = [&](OrderScope scope, int turnover) {
        add(MakeLabel(GetScopeNameId(scope)), turnover,
            ReadMarketFigures(index, scope, DayMoment::Now, AtLimits::Included));
    };
    // For an index the field of the total volume serves as the turnover of the whole market.
    addScope(OrderScope::WholeMarket, index.GetField(Field::TotalVolume));
    addScope(OrderScope::Stocks, index.GetField(Field::StockTurnover));
    addScope(OrderScope::Funds, index.GetField(Field::FundTurnover));
    // The turnover of all warrants is the sum of the two groups, which follow below as indented
    // rows.
    addScope(OrderScope::Warrants,
             SumOf(index.GetField(Field::CallWarrantTurnover), index.GetField(Field::PutWarrantTurnover)));
    for (const WarrantGroup& group : WARRANT_GROUPS)
        add(MakeWarrantLabel(group, FigureCell::IndentedLabel), index.GetField(group.turnoverField),
            ReadOrderFigures(index, group.series, DayMoment::Now, AtLimits::Included));
    return table;
}

CString FormatAmount(int units)
{
    if (units == NO_VALUE)
        return NO_VALUE_TEXT;
    // Smaller amounts get more decimals to stay readable: 123456 units give 12, 5000 give 0.50 and
    // 999 give 0.0999. The limits apply to the units before rounding, so 99999 still has two
    // decimals and becomes 10.00.
    return FormatFixed(units / 10000.0, units >= 100000 ? 0 : units >= 1000 ? 2 : 4);
}
