/*
 * Builds the grid cell for one field of a trade: its text, colour and, for changes and volumes,
 * the number behind the text. MakeMatchCell leaves name fields to MakeQuoteCell; for others it
 * sets up a symbol key, works out the change from the trade's reference price, and lets a switch
 * choose the helper. Rates and indices differ from other symbols in which price counts and in how
 * the volume gets its colour.
 */
#include "panes/monitor/matches/MatchCell.h"

#include "modules/quotes/Directory.h"
#include "modules/records/StockKey.h"
#include "panes/monitor/MonitorFields.h"
#include "panes/tick/board/Board.h"
#include "protocol/feed/SymbolTypes.h"
#include "ui/grid/FieldColors.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/style/ColorSet.h"

namespace {

CString ExchangeName(int number)
{
    const std::vector<ExchangeInfo> exchanges = NyDGetExch();
    const auto found = std::ranges::find(exchanges, number, &ExchangeInfo::number);
    // An exchange number that is not in the list shows the text for a missing value.
    return found == exchanges.end() ? NO_VALUE_TEXT : found->name;
}

// Rates are not traded: their bid stands for the price.
int PriceOf(const MatchRecord& match)
{
    return match.attr->type == SymbolType::Rate ? match.trade.bid : match.trade.price;
}

// DirectionOf returns a number above 0 for a trade at the ask, and one below 0 for a trade at the bid. For an index it
// returns the change since the value before.
int DirectionOf(const MatchRecord& match)
{
    // Without an earlier value there is nothing to compare with, and 0 gives the neutral
    // direction.
    if (IsAnyIndexType(match.attr->type))
        return match.previousTrade == NO_VALUE ? 0 : match.trade.price - match.previousTrade;
    // The comparisons count as 1 or 0: at the ask 1 - 0 = 1, at the bid 0 - 1 = -1, and for
    // another side 0.
    return (match.trade.side == TradeSide::AtAsk) - (match.trade.side == TradeSide::AtBid);
}

// `change` decides colour and mark, while `value` is what the cell shows. They differ for the
// percent field, where `value` is the ratio.
QuoteCell MakeChangeCell(const CStockKey& symbol, int field, int change, int value, const CColorSet& colors,
                         bool hasTriangle)
{
    // NO_VALUE is itself a number, whose sign must not be taken for a rise or fall.
    const int sign = change == NO_VALUE ? 0 : change;
    QuoteCell cell = MakePlainCell(symbol.FormatField(field, value, hasTriangle ? TextOption::Bare : TextOption::Plain),
                                   GetSignColor(colors, sign));
    cell.value = value;
    // The place for the mark is reserved even when the price is unchanged and no mark is set.
    cell.hasMarkPlace = hasTriangle;
    if (hasTriangle && sign != 0)
        cell.mark = sign > 0 ? QuoteCell::Mark::Up : QuoteCell::Mark::Down;
    cell.markColor = cell.color;
    return cell;
}

QuoteCell MakeVolumeCell(const CStockKey& symbol, int field, int volume, COLORREF color)
{
    QuoteCell cell = MakePlainCell(FormatFieldValue(symbol, field, volume), color);
    cell.value = volume;
    return cell;
}

}  // namespace

QuoteCell MakeMatchCell(const MatchRecord& match, int field, const CColorSet& colors, const QuoteCellOptions& options)
{
    // Name fields need only the symbol's ID, so they return before the key is set up.
    if (IsNameField(field))
        return MakeQuoteCell(match.attr->id, nullptr, field, colors, options);

    CStockKey symbol;
    symbol.Setup(match.attr);
    const COLORREF normal = colors.GetColor(Color::PriceNormal);
    const int change = CStockAttr::CalcPriceDiff(PriceOf(match), match.reference);
    const auto priceCell = [&](int price) {
        return MakePriceCell(symbol, price, {match.reference, match.limitUp, match.limitDown}, colors);
    };
    // As a lambda, the switch can return from each case, and the field number is still set in one
    // place below.
    const auto makeCell = [&] {
        switch (field) {
        case Field::Time: return MakePlainCell(symbol.FormatField(field, match.trade.time), normal);
        case Field::Last:
        case MonitorField::Note: return priceCell(PriceOf(match));
        case Field::Bid: return priceCell(match.trade.bid);
        case Field::Ask: return priceCell(match.trade.ask);
        case Field::Change: return MakeChangeCell(symbol, field, change, change, colors, options.showsTriangles);
        // Colour follows the price change, and the percent cell gets no triangle whatever the
        // options say.
        case Field::ChangePercent:
            return MakeChangeCell(symbol, field, change, CStockAttr::CalcPriceRatio(change, match.reference), colors,
                                  false);
        case Field::Volume:
            return MakeVolumeCell(symbol, field, match.trade.volume, GetSignColor(colors, DirectionOf(match)));
        case Field::TotalVolume: return MakeVolumeCell(symbol, field, match.trade.totalVolume, normal);
        case MonitorField::Market:
            return MakePlainCell(ExchangeName(match.attr->exchange), colors.GetColor(Color::Text));
        default: return MakePlainCell(NO_VALUE_TEXT, colors.GetColor(Color::Text));
        }
    };
    QuoteCell cell = makeCell();
    cell.field = field;
    return cell;
}
