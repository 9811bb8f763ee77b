/*
 * Turns option records and computed figures into grid cells, titles and sample texts for column
 * widths. Plain quote fields go to the general quote cell code, while computed values are
 * formatted here by FormatPoints, which also supplies the text for a missing value. A spread row
 * combines two rows of the option table: its kind decides which one is bought, and its figures are
 * computed again for each cell that shows one.
 */
#include "trade/options/OptionCells.h"

#include "modules/lists/TitleMgr.h"
#include "modules/records/OptionValues.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_SYNTHETIC_LONG = 43451;  // 合成買進; the other arbitrage columns follow

// Indexed by SpreadColumn, so the order must match its values. An entry without a figure needs its
// own case in SpreadQuoteRow::MakeCell, because its null member pointer must not be followed.
constexpr struct {
    UINT titleId;
    int characters;
    Points SpreadFigures::*figure = nullptr;
} SPREAD_COLUMNS[SpreadColumn::Count] = {
    {43411, 6, &SpreadFigures::maximumLoss},    // 最大損失
    {43412, 6, &SpreadFigures::maximumProfit},  // 最大獲利
    {43413, 7, &SpreadFigures::rewardToRisk},   // 報酬/風險
    {43414, 7, &SpreadFigures::breakEven},      // 損益兩平點
    {43415, 5, &SpreadFigures::closingValue},   // 平倉價
    {43416, 5, &SpreadFigures::openingPrice},   // 價差
    {43418, 5},                                 // 賣出價
    {43419, 5},                                 // 報價量
    {43420, 5},                                 // 履約價
    {43420, 5},                                 // 履約價
    {43422, 5},                                 // 買進價
    {43419, 5},                                 // 報價量
};

// The value is scaled to the decimals shown, so that moves too small to be seen leave it
// unchanged: with one decimal, 12.51 and 12.54 both give 125.
QuoteCell FigureCell(Points value, int decimals, COLORREF color)
{
    return {.value = value ? ToFieldValue(std::round(*value * std::pow(10, decimals))) : NO_VALUE,
            .text = FormatPoints(value, decimals),
            .color = color};
}

}  // namespace

CString GetOptionFieldTitle(int field)
{
    // The title strings must have consecutive IDs in the order of the arbitrage fields: the second
    // field after SyntheticLong takes 43453.
    if (IsArbitrageField(field))
        return LoadString(IDS_SYNTHETIC_LONG + field - OptionField::SyntheticLong);
    return CVELTitleMgr::GetFieldName(field) + (field == Field::ChangePercent ? "%" : "");
}

// Returns a sample text whose width stands for typical values of the field. The switch comes
// first, so its entries win over the range test below, which relies on the numeric order of the
// fields.
const char* GetWidthSample(int field)
{
    switch (field) {
    case Field::OpenInterest:
    case Field::TotalVolume: return "999999";
    case Field::Volume: return "999";
    case Field::Change: return "999.999";
    case Field::ChangePercent: return "+99.99";
    case Field::IntrinsicValue: return "9999.99";
    case Field::Rho: return "9.9999";
    case Field::TimeValue: return "+9999.99";
    case Field::TheoreticalPrice: return "999.99";
    }
    if (field >= Field::Delta && field <= Field::ImpliedStrikeRatio)
        return "99.9999";
    return IsArbitrageField(field) ? "9999999" : "999.99";
}

QuoteCell MakeOptionCell(const COptionTable& table, int row, OptionSide side, int field, const CColorSet& colors)
{
    cstr symbol = table.GetRow(row).GetSymbol(side);
    // An arbitrage figure belongs to the strike as a whole, so only the put side shows it and the
    // call side stays empty.
    if (symbol.empty() || (IsArbitrageField(field) && side == OptionSide::Call))
        return {};
    if (!IsArbitrageField(field) && !IsOptionValue(field))
        return MakeQuoteCell(symbol, table.GetRecord(row, side), field, colors, {.showsSymbolCode = false});
    const Points value = table.GetComputedValue(row, side, field);
    if (IsArbitrageField(field))
        return FigureCell(value, 1, colors.GetColor(Color::Text));
    // `value` stays empty, so that the cell doesn't flash: at each move of the underlying all cells of the column
    // change.
    return {.text = FormatPoints(value, field == Field::Gamma ? 4 : 2), .color = colors.GetColor(Color::Text)};
}

CString FormatPoints(Points value, int decimals)
{
    if (!value)
        return NO_VALUE_TEXT;
    // Prevents a minus sign before a zero. With two decimals, -0.004 scales to 0.4 and gives
    // "0.00", while -0.006 scales to 0.6 and gives "-0.01".
    const bool showsAsZero = std::abs(*value) * std::pow(10, decimals) < 0.5;
    return fmt::format("{:.{}f}", showsAsZero ? 0.0 : *value, decimals);
}

CString GetSpreadColumnTitle(int column)
{
    // The column must lie between 0 and SpreadColumn::Count - 1, as it is used directly as an
    // index.
    return LoadString(SPREAD_COLUMNS[column].titleId);
}

int GetSpreadColumnCharacters(int column)
{
    return SPREAD_COLUMNS[column].characters;
}

SpreadFigures SpreadQuoteRow::GetFigures() const
{
    // The lower strike and its prices go first, whichever of the two options is bought; the kind
    // tells CalcSpread the direction.
    return CalcSpread(kind, table.GetRow(lowerRow).terms.GetStrike(), table.GetRow(upperRow).terms.GetStrike(),
                      GetBidAsk(GetLower()), GetBidAsk(GetUpper()));
}

QuoteCell SpreadQuoteRow::MakeCell(int column, const CColorSet& colors) const
{
    // A bull spread buys the lower strike and sells the higher one, with calls as well as puts; a
    // bear spread does the reverse. With strikes 17000 and 17100, a bull spread buys 17000.
    const int bought = IsBull(kind) ? lowerRow : upperRow;
    const int sold = IsBull(kind) ? upperRow : lowerRow;
    const auto quoteCell = [&](int row, int field) { return MakeOptionCell(table, row, SideOf(kind), field, colors); };
    const auto strikeCell = [&](int row) {
        return QuoteCell{.text = table.GetRow(row).label,
                         .color =
                             colors.GetColor(row == table.GetAtTheMoneyRow() ? Color::SpreadQuoteLabel : Color::Text)};
    };
    switch (column) {
    case SpreadColumn::BoughtAsk: return quoteCell(bought, Field::Ask);
    case SpreadColumn::BoughtAskVolume: return quoteCell(bought, Field::BestAskVolume);
    case SpreadColumn::BoughtStrike: return strikeCell(bought);
    case SpreadColumn::SoldStrike: return strikeCell(sold);
    case SpreadColumn::SoldBid: return quoteCell(sold, Field::Bid);
    case SpreadColumn::SoldBidVolume: return quoteCell(sold, Field::BestBidVolume);
    }
    // Checked before the array is read, so an unknown column gives an empty cell.
    if (column < 0 || column >= SpreadColumn::Count)
        return {};
    const Points figure = GetFigures().*SPREAD_COLUMNS[column].figure;
    // A missing figure counts as 0 here and keeps the normal text colour; only a figure below zero
    // gets the colour of falling prices.
    return FigureCell(figure, 2, colors.GetColor(figure.value_or(0) < 0 ? Color::PriceDown : Color::Text));
}
