/*
 * Builds and searches the column of prices behind a ladder. Follow chooses the range of prices
 * from the quote, has Assign rebuild the rows if that range differs from the present one, and then
 * finds the centre row. Prices fall as row numbers rise, an order on which the binary search in
 * FindRow depends.
 */
#include "trade/quickorder/ladder/LadderPrices.h"

#include "protocol/broker/TradeCodes.h"

namespace {

// number of rows above and below the last price, for a symbol without price limits
constexpr int ticksWithoutLimits = 49;
constexpr int mostRows = 100'000;

std::pair<int, int> RangeAround(const CStockAttr& symbol, int price)
{
    // Both ends start from one price and go 49 steps each way, which makes 99 prices.
    int highest = symbol.CheckLowerPrice(price), lowest = highest;
    for (int tick = 0; tick < ticksWithoutLimits; ++tick) {
        highest = symbol.FindUpperPrice(highest);
        lowest = symbol.FindLowerPrice(lowest);
    }
    return {highest, lowest};
}

}  // namespace

bool CLadderPrices::Follow(const CStockAttr& symbol, const Quote& quote, bool hasMarketRows, bool recentres)
{
    const int last = quote.last > 0 ? quote.last : quote.reference;
    // Without a last or reference price the rows are emptied. That is a change only if there were
    // prices before.
    if (last <= 0)
        return std::exchange(*this, {}).HasPrices();

    // {0, 0} for an empty ladder, since operator[] returns 0 outside the rows.
    const std::pair shown{(*this)[m_topRow], (*this)[m_bottomRow]};
    const bool hasLimits = quote.limitDown > 0 && quote.limitDown < quote.limitUp;
    const std::pair range =
        hasLimits ? std::pair(symbol.CheckLowerPrice(quote.limitUp), symbol.CheckUpperPrice(quote.limitDown))
        : recentres || !HasPrices() ? RangeAround(symbol, last)
                                    : shown;
    if (range != shown)
        Assign(symbol, range.first, range.second, hasMarketRows);
    // Also needed when the rows stay, because the last price moves among them.
    m_centreRow = FindRow(last);
    return range != shown;
}

int CLadderPrices::FindRow(int price) const
{
    if (!HasPrices())
        return 0;
    const auto first = m_rows.begin();
    // The bottom row is left out of the search, so it is the answer for prices below the range
    // too. A price above the range gives the top row.
    return static_cast<int>(std::lower_bound(first + m_topRow, first + m_bottomRow, price, std::greater()) - first);
}

std::vector<int> CLadderPrices::GetSpread(int price, char side, int count, int step) const
{
    std::vector<int> prices;
    int row = FindRow(price);
    // A price that isn't in the ladder gives no spread at all instead of one from a neighbouring
    // row.
    if ((*this)[row] != price)
        return prices;
    for (; std::ssize(prices) < count && IsPrice((*this)[row]); row += side == NyT_BS::Buy ? step : -step)
        prices.push_back(m_rows[row]);
    return prices;
}

void CLadderPrices::Assign(const CStockAttr& symbol, int highest, int lowest, bool hasMarketRows)
{
    // The bool serves as a count: one market row or none.
    m_rows.assign(hasMarketRows, MARKET_PRICE);
    m_topRow = GetCount();
    m_rows.push_back(highest);
    // Also stops where the symbol knows no lower price, which would otherwise repeat one price up
    // to mostRows.
    while (m_rows.back() > lowest && GetCount() < mostRows && symbol.FindLowerPrice(m_rows.back()) < m_rows.back())
        m_rows.push_back(symbol.FindLowerPrice(m_rows.back()));
    m_bottomRow = GetCount() - 1;
    m_rows.insert(m_rows.end(), hasMarketRows, MARKET_PRICE);
    m_rows.push_back(0);
}
