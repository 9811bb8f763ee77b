/*
 * Collects the price levels of a symbol, either the few best ones from its quote or the full
 * detail from its series of book entries, and gives the volumes that describe them. Both sources
 * end in the same structure, with bids as side 0 and asks as side 1.
 */
#include "panes/tick/orders/TickData.h"

#include "modules/records/StockKey.h"

int OrderLevels::LargestVolume() const
{
    // Starting at 0 keeps the result from being negative. It is also 0 when there are no levels,
    // so it must not be used as a divisor untested.
    int largest = 0;
    for (const CTickDataArray& side : sides) {
        for (const CTickData& level : side)
            largest = std::max(largest, level.volume);
    }
    return largest;
}

double OrderLevels::Total(int side) const
{
    double total = 0;
    // Negative volumes count as 0. Summing in a double avoids the overflow that an int could
    // reach.
    for (const CTickData& level : sides[side])
        total += std::max(level.volume, 0);
    return total;
}

OrderLevels ReadBestLevels(const CStockKey& symbol)
{
    constexpr int MOST = std::tuple_size_v<BookSide>;
    // Without the attribute the depth is a full side. The clamp keeps the iterators below inside
    // the quote's arrays.
    const int depth = std::clamp(symbol.GetExtAttrIntField(ExtAttr::BookDepth).value_or(MOST), 0, MOST);
    const Quote& quote = symbol.GetQuote();
    return {{CTickDataArray(quote.bids.begin(), quote.bids.begin() + depth),
             CTickDataArray(quote.asks.begin(), quote.asks.begin() + depth)}};
}

OrderLevels BuildOrderDetail(const CStockKey& symbol)
{
    OrderLevels detail;
    auto& [bids, asks] = detail.sides;
    // Reads what the series holds now, so the caller must have it updated first.
    for (int index = 0; index < symbol.GetTickCurrentIndex(TickSeries::BookEntries); ++index) {
        const auto read = [&](int field) { return symbol.GetTickField(TickSeries::BookEntries, index, field); };
        const CTickData level{read(Field::Last), read(Field::Volume)};
        const int side = read(Field::BookSide);
        // Entries without a price or volume, or with an unknown side, are left out.
        if (level.price != NO_VALUE && level.volume != NO_VALUE && (side == OrderSide::Bid || side == OrderSide::Ask))
            (side == OrderSide::Bid ? bids : asks).push_back(level);
    }
    // Puts the best price first on both sides, as in the quote. Entries at the same price are not
    // merged and keep their order from the series: bids of 499, 500 and 499 become 500 and then
    // the two 499 as they came.
    std::ranges::stable_sort(bids, std::greater(), &CTickData::price);
    std::ranges::stable_sort(asks, {}, &CTickData::price);
    return detail;
}
