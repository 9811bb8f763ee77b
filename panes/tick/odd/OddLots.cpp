/*
 * Helpers shared by the odd-lot views: which symbols qualify, how a quote cell is coloured, which
 * board-lot trade belongs to a time, and how shares are written.
 */
#include "panes/tick/odd/OddLots.h"

#include "modules/records/StockKey.h"
#include "panes/tick/board/Board.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"

bool IsCommonStock(const CStockAttr& symbol)
{
    constexpr int SUB_TYPES[] = {SubType::Common, SubType::Fund, 6, 7};
    return symbol.GetSymbolType() == SymbolType::Stock && std::ranges::count(SUB_TYPES, symbol.GetSubType()) > 0;
}

QuoteCell MakeOddQuoteCell(const CStockKey& symbol, int field, const CColorSet& colors)
{
    using namespace Field;
    constexpr int PRICES[] = {OddLast, OddTrialPrice, OddReference, OddHigh, OddLow};
    QuoteCell cell = MakeQuoteCell(symbol.GetID(), &symbol, field, colors);
    cell.hasMarkPlace = cell.mark != QuoteCell::Mark::None;
    if (std::ranges::count(PRICES, field) > 0) {
        // Only the colours are taken from this cell, as they depend on the bounds of odd lots.
        // Text and mark stay as MakeQuoteCell made them.
        const QuoteCell price = MakePriceCell(symbol, cell.value, GetPriceBounds(symbol, Lot::Odd), colors);
        cell.color = price.color;
        cell.ground = price.ground;
    } else if (field == OddVolume || field == OddTotalVolume || field == OddTrialVolume) {
        cell.text = FormatShares(symbol.GetDoubleField(field));
    }
    return cell;
}

int FindBoardLotIndex(const CStockKey& symbol, int time)
{
    const SharedSeries<Trade>& trades = symbol.GetTrades();
    // The trades must be in order of time. For times 10, 20, 20, 30 and `time` 20, the first later
    // trade is at 3, so the result is 2. For `time` 5 it is 0 - 1 = -1.
    return static_cast<int>(std::ranges::upper_bound(trades, time, {}, &Trade::time) - trades.begin()) - 1;
}

CString FormatShares(double shares)
{
    if (shares < 0)
        return NO_VALUE_TEXT;
    std::string text = FormatFixed(shares, 0);
    // Goes from right to left, so a comma does not shift the places still to come: 1234567 gets
    // one at 4, then at 1. Stopping at 0 keeps 123 from becoming ",123".
    for (auto place = std::ssize(text) - 3; place > 0; place -= 3)
        text.insert(text.begin() + place, ',');
    return text;
}
