/*
 * Calculates arbitrage values, spread results and days to expiry from quotes. GetBidAsk turns a
 * record's raw prices into optional points, and the calculations pass an empty price on through
 * Difference instead of treating it as zero. Spreads are reckoned at prices open to the user at
 * once: the ask of what is bought and the bid of what is sold. No state is kept between calls.
 */
#include "trade/options/OptionFigures.h"

#include "modules/log/Log.h"
#include "modules/records/OptionValues.h"
#include "platform/core/Calendar.h"

namespace {

constexpr int MOST_YEARS_TO_EXPIRY = 3;
constexpr double LEAST_SHOWN_LOSS = 0.005;

Points Difference(Points from, Points taken)
{
    return from && taken ? Points(*from - *taken) : std::nullopt;
}

// Equals strike + call - put, and is empty if either price is.
Points Synthetic(double strike, Points call, Points put)
{
    return Difference(call, Difference(put, strike));
}

}  // namespace

BidAsk GetBidAsk(const CStockKey* symbol)
{
    const auto priceOf = [symbol](int field) {
        const int price = symbol && symbol->IsQuoteValid() ? symbol->GetField(field) : NO_VALUE;
        return price > 0 && price != MARKET_PRICE ? Points(symbol->PriceToDouble(price)) : std::nullopt;
    };
    return {priceOf(Field::Bid), priceOf(Field::Ask)};
}

// The long side buys the call at its ask, sells the put at its bid and sells the futures at their
// bid; the short side reverses all three. A positive arbitrage is a gain before costs.
Points CalcArbitrageCell(int field, double strike, const BidAsk& call, const BidAsk& put, const BidAsk& futures)
{
    switch (field) {
    case OptionField::SyntheticLong: return Synthetic(strike, call.ask, put.bid);
    case OptionField::LongArbitrage: return Difference(futures.bid, Synthetic(strike, call.ask, put.bid));
    case OptionField::SyntheticShort: return Synthetic(strike, call.bid, put.ask);
    case OptionField::ShortArbitrage: return Difference(Synthetic(strike, call.bid, put.ask), futures.ask);
    default: return std::nullopt;
    }
}

Points GetOptionValue(const CStockKey* option, int field, const CStockKey* underlying)
{
    if (!option || !underlying)
        return std::nullopt;
    const double value = GetOptValue(*option, field, *underlying);
    return value == NO_DOUBLE ? std::nullopt : Points(value);
}

SpreadKind MakeSpreadKind(OptionSide side, bool isBull)
{
    using enum SpreadKind;
    return side == OptionSide::Call ? (isBull ? BullCall : BearCall) : (isBull ? BullPut : BearPut);
}

OptionSide SideOf(SpreadKind kind)
{
    return kind == SpreadKind::BullCall || kind == SpreadKind::BearCall ? OptionSide::Call : OptionSide::Put;
}

bool IsBull(SpreadKind kind)
{
    return kind == SpreadKind::BullCall || kind == SpreadKind::BullPut;
}

SpreadFigures CalcSpread(SpreadKind kind, double lowerStrike, double upperStrike, const BidAsk& lower,
                         const BidAsk& upper)
{
    const BidAsk& bought = IsBull(kind) ? lower : upper;
    const BidAsk& sold = IsBull(kind) ? upper : lower;
    SpreadFigures figures;
    figures.closingValue = Difference(bought.bid, sold.ask);
    figures.openingPrice = Difference(sold.bid, bought.ask);
    // The closing value needs the other two prices, so it can be present although the rest stays
    // empty.
    if (!figures.openingPrice)
        return figures;

    const double opening = *figures.openingPrice;
    const double width = upperStrike - lowerStrike;
    // Follows from the kind, not from the sign of the opening price, so odd quotes don't switch
    // the formulas.
    const bool isPaidFor = kind == SpreadKind::BullCall || kind == SpreadKind::BearPut;
    const double premium = isPaidFor ? -opening : opening;
    // For strikes 9000 and 9100, a bull call opened at -20 loses at most 20, gains at most 80 and
    // breaks even at 9020. A bear call opened at 15 risks 15 - 100 = -85.
    figures.maximumLoss = isPaidFor ? opening : opening - width;
    figures.maximumProfit = *figures.maximumLoss + width;
    figures.breakEven = SideOf(kind) == OptionSide::Call ? lowerStrike + premium : upperStrike - premium;
    // A loss near zero would make the ratio huge or divide by zero, so it stays empty.
    if (std::abs(*figures.maximumLoss) >= LEAST_SHOWN_LOSS)
        figures.rewardToRisk = *figures.maximumProfit / std::abs(*figures.maximumLoss);
    return figures;
}

int GetDaysToExpiry(int today, int lastTradingDate)
{
    if (!IsValidDate(today) || !IsValidDate(lastTradingDate))
        return 0;
    // Only the calendar years are compared: 20150101 to 20181231 still passes, while any day of
    // 2019 gives 0.
    if (YearOf(lastTradingDate) - YearOf(today) > MOST_YEARS_TO_EXPIRY) {
        MainLog().Error("Last date greater than trade date over 3 years!");
        return 0;
    }
    return std::max(DayNumberOf(lastTradingDate) - DayNumberOf(today) + 1, 0);
}
