#include "panes/tick/quote/Book.h"

#include "modules/records/StockKey.h"
#include "panes/tick/TickKinds.h"

namespace {

Book::Levels ReadLevels(const CStockKey& symbol, BookSideFields fields, int count)
{
    Book::Levels side{.levels = {}, .total = 0, .fields = fields};
    for (int level = 0; level < count; ++level) {
        side.levels[level] = {symbol.GetField(fields.price + level), symbol.GetField(fields.volume + level)};
        side.total += std::max(side.levels[level].volume, 0);
    }
    if (fields.total)
        side.total = std::max(symbol.GetDoubleField(fields.total), 0.0);
    else if (side.total == 0)
        side.total = NO_DOUBLE;
    return side;
}

}  // namespace

Book ReadBook(const CStockKey& symbol, Lot lot)
{
    using namespace Field;
    if (lot == Lot::Odd) {
        Book book = ReadBook(symbol, {OddBidPrice1, OddBidVolume1, OddBidVolumeSum},
                             {OddAskPrice1, OddAskVolume1, OddAskVolumeSum});
        book.bounds = GetPriceBounds(symbol, Lot::Odd);
        book.deferredMatch = symbol.GetField(OddDeferredMatch);
        return book;
    }
    Book book = ReadBook(symbol, {BidPrice1, BidVolume1, BidVolumeSum}, {AskPrice1, AskVolume1, AskVolumeSum});
    book.deferredMatch = symbol.GetSymbolType() == SymbolType::EmergingStock ? 0 : symbol.GetField(DeferredMatch);
    book.withholdsDepth = AreDetailsWithheld(symbol);
    return book;
}

Book ReadBook(const CStockKey& symbol, BookSideFields bids, BookSideFields asks, int levels)
{
    return {{ReadLevels(symbol, bids, levels), ReadLevels(symbol, asks, levels)}, GetPriceBounds(symbol)};
}
