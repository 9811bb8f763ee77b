/*
 * Chooses the prices that the chart spans in a day. The mode and the type of symbol are first
 * resolved to a Fit, which decides whether the range is the daily limits, a band around the
 * reference or the day's own prices. The result is then widened, cut to the limits and rounded for
 * labels. These steps depend on their order, and the reference is included last because the cuts
 * before it could leave it out.
 */
#include "panes/tick/chart/PriceRange.h"

#include "protocol/feed/SymbolTypes.h"

namespace {

enum class Fit { Limits, FixedPercent, IndexSteps, Centered, Tight };

constexpr int FOREIGN_FUND_TYPE = 26;
constexpr double MARGIN = 0.005;
constexpr double INDEX_PERCENTS[] = {2, 5, 7, 10, 15, 25, 50, 100, 200, 300, 500};
constexpr double CENTERED_PERCENTS[] = {0.5, 2,   3,    4,    5,    7,    10,   15,   25,   50,   100,  200,
                                        300, 500, 1000, 1150, 1300, 1500, 1650, 1800, 2000, 2300, 2500, 3000};

Fit FitOfType(int symbolType, bool hasLimits)
{
    switch (symbolType) {
    case SymbolType::Stock: return hasLimits ? Fit::Limits : Fit::Tight;
    case SymbolType::MarketIndex:
    case SymbolType::Index:
    case SymbolType::OrderIndex: return Fit::IndexSteps;
    case SymbolType::EmergingStock:
    case SymbolType::ForeignIndex:
    case SymbolType::ForeignStock:
    case FOREIGN_FUND_TYPE:
    case SymbolType::BrokerQuoted: return Fit::Centered;
    default: return Fit::Tight;
    }
}

// Limits without known limits falls through to the default and becomes Centered, provided that the
// reference is above 0.
Fit ResolveCoordinateMode(const CStockAttr& symbol, const DayPrices& day, PriceRangeMode mode)
{
    if (mode == PriceRangeMode::Limits && day.limits)
        return Fit::Limits;
    // only a spread can have a reference price of 0 or less, and percentages of it mean nothing
    if (day.reference <= 0)
        return Fit::Tight;
    switch (mode) {
    case PriceRangeMode::BySymbol: return FitOfType(symbol.GetSymbolType(), day.limits.has_value());
    case PriceRangeMode::Automatic: return Fit::Tight;
    case PriceRangeMode::FixedPercent: return Fit::FixedPercent;
    default: return Fit::Centered;
    }
}

// Converting a double beyond the range of int is undefined, so the value is cut first. A reference
// of 100000000 plus 3000 percent would be 3.1e9, above the largest int of 2147483647, and becomes
// 2e9.
int ToPrice(double value)
{
    constexpr double LARGEST = 2e9;
    return static_cast<int>(std::clamp(value, -LARGEST, LARGEST));
}

// Returns the smallest range around the reference price that leaves a tick of space above and below the day's prices.
// `percents` are the ranges to try, from the smallest up.
PriceRange FirstBandHolding(const CStockAttr& symbol, const DayPrices& day, std::span<const double> percents)
{
    // Example with reference 1000, prices 990 to 1030 and a spread of 5: the deviation is 30, and
    // 35 must be below the reach. 2 percent reaches 20 and fails, 5 percent reaches 50 and gives
    // 950 to 1050, if the upper price needs no rounding.
    const int deviation = std::max(day.shown.high - day.reference, day.reference - day.shown.low);
    for (const double percent : percents) {
        const double reach = day.reference * percent / 100;
        if (deviation + symbol.FindSpread(day.reference) < reach) {
            const int high = symbol.CheckUpperPrice(ToPrice(day.reference + reach));
            // The low end mirrors the rounded high end, which keeps the reference in the middle.
            return {day.reference - (high - day.reference), high};
        }
    }
    // Even the largest percentage was too small, so the day's own range serves instead.
    return day.shown;
}

PriceRange ApplyFixedPercentRange(const CStockAttr& symbol, int reference, int percent)
{
    // Starting with 1.0 makes the product a double, which an int product could overflow.
    const double reach = 1.0 * reference * percent / 100;
    // However small the percentage, the range reaches at least to the neighbouring prices that
    // FindLowerPrice and FindUpperPrice return.
    return {std::min(symbol.CheckUpperPrice(ToPrice(std::ceil(reference - reach))), symbol.FindLowerPrice(reference)),
            std::max(symbol.CheckLowerPrice(ToPrice(reference + reach)), symbol.FindUpperPrice(reference))};
}

PriceRange WidenPriceRange(const CStockAttr& symbol, PriceRange range)
{
    // A day with a single price would have a range without height, so it is opened on both sides
    // first. The margin alone would not do this for a price of 0.
    if (range.low == range.high)
        range = {symbol.FindLowerPrice(range.low), symbol.FindUpperPrice(range.high)};
    // The absolute value makes a negative price move outwards too: a low of -200 goes to about
    // -201, not to -199.
    return {symbol.CheckLowerPrice(ToPrice(range.low - std::abs(range.low) * MARGIN)),
            symbol.CheckUpperPrice(ToPrice(range.high + std::abs(range.high) * MARGIN))};
}

// Rounds outwards for prices that are not negative: 21987 to 22315 with a unit of 10 becomes 21980
// to 22320.
PriceRange RoundRangeToUnit(PriceRange range, int unit)
{
    return {range.low / unit * unit, (range.high + unit - 1) / unit * unit};
}

// Widens the range to whole blocks of ten ticks, and a narrow one by five ticks more on either side.
PriceRange RoundRangeForType17(const CStockAttr& symbol, PriceRange range)
{
    const int block = 10 * symbol.FindSpread(range.high);
    // The -1 and +1 leave space even if a price lies on the border of a block. With a spread of 5
    // a block is 50: 1003 to 1012 becomes 1000 to 1050, which is narrower than two blocks and so
    // grows to 975 to 1075.
    range = {std::max(range.low - 1, 0) / block * block, (range.high / block + 1) * block};
    if (range.high - range.low < 2 * block)
        range = {std::max(range.low - block / 2, 0), range.high + block / 2};
    return range;
}

}  // namespace

PriceRange ComputePriceRange(const CStockAttr& symbol, const DayPrices& day, PriceRangeMode mode, int percent)
{
    PriceRange range = day.shown;
    const Fit fit = ResolveCoordinateMode(symbol, day, mode);
    if (fit == Fit::Limits)
        return *day.limits;
    if (fit == Fit::IndexSteps || fit == Fit::Centered)
        range = FirstBandHolding(symbol, day,
                                 fit == Fit::Centered ? std::span<const double>(CENTERED_PERCENTS) : INDEX_PERCENTS);
    if (fit == Fit::FixedPercent)
        range = ApplyFixedPercentRange(symbol, day.reference, percent);
    if (symbol.GetSymbolType() == SymbolType::Rate && fit != Fit::Centered)
        range = RoundRangeForType17(symbol, range);
    if (fit != Fit::FixedPercent)
        range = WidenPriceRange(symbol, range);

    // The margin may have passed the limits, where no trade can take place, so it is cut back. A
    // fixed percentage is kept as the user asked for it.
    if (day.limits && fit != Fit::FixedPercent)
        range = {std::max(range.low, day.limits->low), std::min(range.high, day.limits->high)};
    if (!symbol.IsSpread())
        range.low = std::max(range.low, symbol.FindSpread(0));
    // The unit is taken from the low end after all cuts, so that both ends fall on a label step.
    if (HasIndexLabels(symbol) && fit != Fit::FixedPercent)
        range = RoundRangeToUnit(range, GetLabelUnit(range.low));
    range.Include(day.reference);
    return range;
}

bool HasIndexLabels(const CStockAttr& symbol)
{
    return IsAnyIndexType(symbol.GetSymbolType());
}

int GetLabelUnit(int level)
{
    // A level of 2198765 gives 1000, as 2198 is the first quotient below 10000. Levels below 10000
    // give 1.
    int unit = 1;
    while (level / unit >= 10000)
        unit *= 10;
    return unit;
}
