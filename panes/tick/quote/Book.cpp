/*
 * Reads the best bids and asks of a symbol into a Book. The overload with a lot chooses the record
 * fields and passes them to the overload with BookSideFields, which reads both sides; it then adds
 * what depends on the lot or the symbol type.
 */
#include "panes/tick/quote/Book.h"

#include "modules/records/StockKey.h"
#include "panes/tick/TickKinds.h"

namespace {

Book::Levels ReadLevels(const CStockKey& symbol, BookSideFields fields, int count)
{
    Book::Levels side{.levels = {}, .total = 0, .fields = fields};
    for (int level = 0; level < count; ++level) {
        side.levels[level] = {symbol.GetField(fields.price + level), symbol.GetField(fields.volume + level)};
        // A negative volume adds nothing: 5, -1 and 3 make 8.
        side.total += std::max(side.levels[level].volume, 0);
    }
    // A total field takes precedence over the sum. Without one, a sum of 0 becomes NO_DOUBLE, so
    // that it counts as no value.
    if (fields.total)
        side.total = std::max(symbol.GetDoubleField(fields.total), 0.0);
    else if (side.total == 0)
        side.total = NO_DOUBLE;
    return side;
}

// Replaces the levels and adds the odd parts, but leaves the total and the fields of the side as
// they were read before.
void ReadEmergingLevels(const CStockKey& symbol, Book::Levels& side, BookSideFields fields, int oddShares)
{
    // At least 1, to avoid a division by zero, and a double, to keep fractions: 250 shares of 1000
    // give 0.25.
    const double sharesPerUnit = std::max(symbol.GetField(Field::SharesPerUnit), 1);
    for (int level = 0; level < BOOK_LEVELS; ++level) {
        side.levels[level] = {symbol.GetField(fields.price + level), symbol.GetField(fields.volume + level)};
        side.oddParts[level] = std::max(symbol.GetField(oddShares + level), 0) / sharesPerUnit;
    }
}

}  // namespace

Book ReadBook(const CStockKey& symbol, Lot lot)
{
    using namespace Field;
    if (lot == Lot::Odd) {
        Book book = ReadBook(symbol, {OddBidPrice1, OddBidVolume1, OddBidVolumeSum},
                             {OddAskPrice1, OddAskVolume1, OddAskVolumeSum});
        // Replaces the bounds that the other overload has filled in without regard to the lot.
        book.bounds = GetPriceBounds(symbol, Lot::Odd);
        book.deferredMatch = symbol.GetField(OddDeferredMatch);
        return book;
    }
    Book book = ReadBook(symbol, {BidPrice1, BidVolume1, BidVolumeSum}, {AskPrice1, AskVolume1, AskVolumeSum});
    if (symbol.GetSymbolType() == SymbolType::EmergingStock) {
        ReadEmergingLevels(symbol, book.sides[Book::Bids], {EmergingBidPrice1, EmergingBidVolume1}, EmergingBidShares1);
        ReadEmergingLevels(symbol, book.sides[Book::Asks], {EmergingAskPrice1, EmergingAskVolume1}, EmergingAskShares1);
    } else {
        book.deferredMatch = symbol.GetField(DeferredMatch);
    }
    book.withholdsDepth = AreDetailsWithheld(symbol);
    return book;
}

Book ReadBook(const CStockKey& symbol, BookSideFields bids, BookSideFields asks, int levels)
{
    return {{ReadLevels(symbol, bids, levels), ReadLevels(symbol, asks, levels)}, GetPriceBounds(symbol)};
}
