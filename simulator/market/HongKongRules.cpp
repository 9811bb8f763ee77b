// CStatistics: Hong Kong's closing auction and cooling-off period, and the shares of the market's turnover. The real
// auction comes after the end of the simulated day, so both are shown all day, as if they began now.

#include "simulator/market/Statistics.h"

namespace {

constexpr double AUCTION_RANGE = 0.05;
constexpr double COOLING_OFF_RANGE = 0.10;
constexpr int COOLING_OFF_SECS = 300;

FieldValues RuleFieldsOf(const CInstrument& stock)
{
    using namespace Field;
    const Quote& quote = stock.Current();
    const ::SpreadRule& grid = *stock.Attr().spreadRule;
    // Both limits are rounded inwards to the price grid. A price of 10000 with a range of 0.05
    // gives 9500 and 10500 before that rounding.
    const auto below = [&](int price, double range) { return grid.RoundUp(static_cast<int>(price * (1 - range))); };
    const auto above = [&](int price, double range) { return grid.RoundDown(static_cast<int>(price * (1 + range))); };
    // A negative volume counts as none. With 500 to buy and 300 to sell, the indicative volume is
    // 300 at the ask price, and the imbalance is 200 with direction 'B'. Equal volumes give the
    // bid price and 'N'.
    const int toBuy = std::max(quote.bids[0].volume, 0);
    const int toSell = std::max(quote.asks[0].volume, 0);
    // Periods begin at multiples of 300 seconds: at second 34000 the period runs from 33900 to
    // 34200.
    const int start = quote.time - quote.time % COOLING_OFF_SECS;
    return {
        {AuctionReference, quote.last},
        {AuctionLowerLimit, below(quote.last, AUCTION_RANGE)},
        {AuctionUpperLimit, above(quote.last, AUCTION_RANGE)},
        {IndicativePrice, (toBuy > toSell ? quote.asks : quote.bids)[0].price},
        {IndicativeVolume, std::min(toBuy, toSell)},
        {ImbalanceVolume, std::abs(toBuy - toSell)},
        {ImbalanceDirection, toBuy > toSell   ? 'B'
                             : toBuy < toSell ? 'S'
                                              : 'N'},
        {CoolingOffStart, start},
        {CoolingOffEnd, start + COOLING_OFF_SECS},
        {CoolingOffReference, quote.open},
        {CoolingOffLowerLimit, below(quote.open, COOLING_OFF_RANGE)},
        {CoolingOffUpperLimit, above(quote.open, COOLING_OFF_RANGE)},
    };
}

}  // namespace

void CStatistics::ShowHongKong()
{
    const auto market = std::ranges::find(m_hongKong, "HSI.HK", [](const CInstrument* one) { return one->Attr().id; });
    // If the index is missing or has no traded value yet, `whole` is 0 and no shares are
    // published, which also keeps the division below from dividing by zero.
    const double whole = market == m_hongKong.end() ? 0 : (*market)->Current().tradedValue;
    for (CInstrument* instrument : m_hongKong) {
        const Quote& quote = instrument->Current();
        if (instrument->Attr().type == SymbolType::TextPage) {
            m_outbox.AddAbout(*instrument, {NyDEvent::SymbolFixPageChange});
        } else if (quote.HasTraded()) {
            // Only Hong Kong stocks get the auction fields, as RuleFieldsOf needs a spread rule.
            FieldValues values = IsHongKongStock(instrument->Attr()) ? RuleFieldsOf(*instrument) : FieldValues();
            // A future must already be linked to its source. The basis is the source's level less
            // the future's: 20000 against 20050 gives -50.
            if (instrument->Attr().type == SymbolType::Futures)
                values[Field::Basis] = Level(*instrument->source) - Level(*instrument);
            else if (whole > 0)
                values[Field::TurnoverShare] = 100 * quote.tradedValue / whole;
            m_floor.PublishFurther(*instrument, std::move(values));
        }
    }
}
