/*
 * Turns one signal and a field number into a QuoteCell holding a value, a text and colours.
 * MakeSignalCell builds a stock key from the signal's symbol, then fills a plain cell itself or
 * hands over to PriceCell or ChangeCell, whose cells may also need a background or a triangle.
 * Rises and falls are judged by the signal's own price and reference, not by the current quote.
 * GetTextWithMark and GetTrendColor stand apart from that path: one flattens a finished cell to
 * text, the other colours a whole alert list.
 */
#include "panes/signals/SignalCells.h"

#include "app/symbols/SymbolText.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "modules/records/StockKey.h"
#include "platform/core/Calendar.h"
#include "ui/grid/FieldColors.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/style/ColorSet.h"

namespace {

QuoteCell PriceCell(const CSignalItem& signal, const CStockKey& symbol, const CColorSet& colors)
{
    const int change = CStockAttr::CalcPriceDiff(signal.price, signal.reference);
    QuoteCell cell{.field = Field::Last,
                   .value = signal.price,
                   .text = symbol.GetPriceString(signal.price),
                   .color = GetSignColor(colors, change)};
    const Quote today = NyDGetQuote(symbol.GetBaseAttr().handle).quote;
    // The quote's limits belong to its own trading date, so a signal of another date keeps the
    // colour of its sign. Without the test for a positive price, a signal at 0 would match a limit
    // of 0.
    if (today.tradingDate == signal.tradingDate && signal.price > 0) {
        for (const auto& [limit, ground, text] : {std::tuple{today.limitUp, Color::PriceUpLimitBK, Color::UpLimitText},
                                                  {today.limitDown, Color::PriceDownLimitBK, Color::DownLimitText}}) {
            // With limits of 110 and 90, a signal at 110 gets the limit-up background and text,
            // while one at 109 stays as it was built above.
            if (signal.price == limit) {
                cell.ground = colors.GetColor(ground);
                cell.color = colors.GetColor(text);
            }
        }
    }
    return cell;
}

QuoteCell ChangeCell(const CSignalItem& signal, const CStockKey& symbol, const CColorSet& colors)
{
    const int change = CStockAttr::CalcPriceDiff(signal.price, signal.reference);
    const COLORREF color = GetSignColor(colors, change);
    return {.field = Field::Change,
            .value = change,
            .text = symbol.FormatField(Field::Change, change, TextOption::Bare),
            .color = color,
            .hasMarkPlace = true,
            .mark = change > 0   ? QuoteCell::Mark::Up
                    : change < 0 ? QuoteCell::Mark::Down
                                 : QuoteCell::Mark::None,
            .markColor = color};
}

}  // namespace

QuoteCell MakeSignalCell(const CSignalItem& signal, int field, const CColorSet& colors)
{
    CStockKey symbol;
    symbol.Setup(signal.symbol);
    const auto plain = [&](int value, cstr text, COLORREF color) {
        return QuoteCell{.field = field, .value = value, .text = text, .color = color};
    };
    const COLORREF neutral = colors.GetColor(Color::Text);
    switch (field) {
    case Field::Time:
        return plain(signal.time, CTime(signal.tradingDate, ToHhmmss(signal.time)).Format("%H:%M:%S"), neutral);
    case Field::Name:
        return plain(NO_VALUE, GetSymbolDisplayText(signal.symbol, ShownId::Yes),
                     GetSymbolNameColor(signal.symbol, &colors));
    case Field::Last: return PriceCell(signal, symbol, colors);
    case Field::Change: return ChangeCell(signal, symbol, colors);
    // The cell's value is the price difference and just its text is the ratio. Both have the same
    // sign.
    case Field::ChangePercent: {
        const int change = CStockAttr::CalcPriceDiff(signal.price, signal.reference);
        return plain(change, CStockAttr::GetPriceChangeRatioString(signal.price, signal.reference),
                     GetSignColor(colors, change));
    }
    case Field::Volume: {
        // Gives 1 - 0 = 1 for a trade at the ask, 0 - 1 = -1 at the bid and 0 otherwise, so a
        // volume is coloured like a price that rose, fell or stood still.
        const int side = (signal.side == TradeSide::AtAsk) - (signal.side == TradeSide::AtBid);
        return plain(signal.volume, FormatFieldValue(symbol, field, signal.volume), GetSignColor(colors, side));
    }
    // Any field without a case of its own ends up here and shows the total volume.
    default: return plain(signal.totalVolume, FormatFieldValue(symbol, field, signal.totalVolume), neutral);
    }
}

CString GetTextWithMark(const QuoteCell& cell)
{
    const char* mark = cell.mark == QuoteCell::Mark::Up ? "▲" : cell.mark == QuoteCell::Mark::Down ? "▼" : "";
    return mark + cell.text;
}

COLORREF GetTrendColor(cstr alertKey, const CColorSet& colors)
{
    const SharedAttr list = NyDGetBaseAttr(alertKey);
    // A list without a base record counts as reporting neither direction and gets
    // Color::PriceNormal.
    const int trend = list ? list->subType : SignalTrend::Neither;
    return colors.GetColor(trend == SignalTrend::Up     ? Color::PriceUp
                           : trend == SignalTrend::Down ? Color::PriceDown
                                                        : Color::PriceNormal);
}
