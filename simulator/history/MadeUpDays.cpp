/*
 * Makes up price history in two stages: day bars first, then the trades inside a bar. Symbols with
 * prices of their own walk backwards from their first reference price, on the sum of a market, a
 * sector and an own walk; the others are priced from the bars of their underlying. Random streams
 * are seeded by keys such as the symbol's ID and the date, so asking again gives the same history.
 * Adding or reordering random draws therefore changes prices that were shown before.
 */
#include "simulator/history/MadeUpDays.h"

#include "simulator/clock/TradingDays.h"
#include "simulator/history/Dividends.h"
#include "simulator/market/PriceModel.h"
#include "simulator/market/TradingHours.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int CONTRACT_DAY_COUNT = 60;
constexpr int TRADE_INTERVAL_SECS = 15;

constexpr double MARKET_DAILY_MOVE = 0.009;
constexpr double MARKET_DAILY_GROWTH = 0.00028;
constexpr double PULL_TO_TREND = 0.003;  // daily pull back to the trend, which keeps prices plausible over twenty years

// A price level, as a logarithm, that wanders backwards in time. Calm and wild weeks take turns.
class CBackwardWalk {
public:
    CBackwardWalk(CRandom keys, double dailyMove, double dailyGrowth)
        : m_seed(keys.Next())
        , m_dailyMove(dailyMove)
        , m_dailyGrowth(dailyGrowth)
    {
    }

    // The change of the level on that day.
    double Step(int dayNumber)
    {
        // Two slow waves with seeds of their own: `temper` scales the day's move, and exp keeps it
        // above 0; `run` gives neighbouring days a common direction.
        const double temper = std::exp(0.35 * SmoothNoise(m_seed + 1, dayNumber / 45.0));
        const double run = 0.12 * SmoothNoise(m_seed + 2, dayNumber / 20.0);
        const double move =
            m_dailyMove * temper * (run + CRandom(m_seed, dayNumber).Normal()) + PULL_TO_TREND * m_offTrend;
        // Growth is left out here, so the pull is towards a trend that itself grows. At 0.5 above
        // it, the pull adds 0.003 * 0.5 = 0.0015 to the move, which makes the day before that much
        // lower.
        m_offTrend -= move;
        return move + m_dailyGrowth;
    }

private:
    std::uint64_t m_seed;
    double m_dailyMove;
    double m_dailyGrowth;
    double m_offTrend = 0;
};

VELHistData ShapeBar(const BaseAttr& attr, int date, int before, int close, double usualMove, CRandom& random)
{
    const double lowest = attr.spreadRule->RoundUp(static_cast<int>(std::ceil(before * (1 - PRICE_LIMIT))));
    // Rounding may push the upper limit below the lower one at very small prices, and std::clamp
    // needs them in order.
    const double highest =
        std::max<double>(lowest, attr.spreadRule->RoundDown(static_cast<int>(before * (1 + PRICE_LIMIT))));
    const auto price = [&](double wanted) { return NearestPrice(attr, std::clamp(wanted, lowest, highest)); };
    const int open = price(std::lerp(before, close, 0.35) * (1 + 0.35 * usualMove * random.Normal()));
    const auto wick = [&] { return usualMove * (0.08 + 0.36 * std::abs(random.Normal())); };
    const int top = std::max(open, close);
    const int bottom = std::min(open, close);
    // `close` comes in unclamped, so a clamped wick could end inside the body; max and min keep
    // the bar valid.
    const int high = std::max(top, price(top * (1 + wick())));
    const int low = std::min(bottom, price(bottom * (1 - wick())));
    return {date, date, 0, 0, open, high, low, close};
}

double UsualVolume(const BaseAttr& attr, int dayNumber, CRandom& random)
{
    // Keyed by the symbol alone, so its busy seasons don't depend on the simulator's seed.
    const double season = std::exp(0.25 * SmoothNoise(CRandom(0, attr.id).Next(), dayNumber / 25.0));
    return attr.averageVolume * season * random.Skewed(0.22);
}

// JoinToday sets the close of the last made-up day to `past.firstReference`, the reference price of the next day.
void JoinToday(VELHistData& bar, const BaseAttr& attr, const Past& past)
{
    bar.close = past.firstReference;
    bar.high = std::max(bar.high, bar.close);
    bar.low = std::min(bar.low, bar.close);
    bar.volume = attr.averageVolume;
}

// Options and warrants go through the option model, a spread is the gap between two carries, and
// futures are the underlying times the carry until expiry. What is left has the underlying's
// price.
double DerivedPrice(const BaseAttr& attr, const Profile& profile, double underlying, int date)
{
    if (attr.strike != 0) {
        const double units = profile.pricing == Pricing::Warrant ? profile.shares : 1;
        return ValueOption(TermsAt(attr, underlying, date, STOCKS_CLOSE)).price * units;
    }
    if (profile.pricing == Pricing::Spread)
        return underlying * (CarryUntil(profile.farExpiry, date) - CarryUntil(attr.lastTradingDate, date));
    if (attr.type != SymbolType::Futures || attr.lastTradingDate == 0)
        return underlying;
    const bool isContinuous = !attr.readId.empty();
    // A continuous contract follows the nearest expiry: from the day after this month's expiry,
    // the next month counts.
    const int month = ExpiryDate(YearOf(date), MonthOf(date)) < date ? AddMonths(date, 1) : date;
    return underlying
           * CarryUntil(isContinuous ? ExpiryDate(YearOf(month), MonthOf(month)) : attr.lastTradingDate, date);
}

std::vector<int> TradeTimes(const BaseAttr& attr)
{
    std::vector<int> times;
    for (const int session : attr.sessions) {
        for (int time = SessionStart(session); session > 0 && time < SessionEnd(session); time += TRADE_INTERVAL_SECS)
            times.push_back(std::max(time, 1));  // 0, midnight, is no valid time of a trade
    }
    // The closing trade. A day of one session from 9:00 to 13:30 has 16200 / 15 = 1080 times and
    // this one.
    times.push_back(SessionEnd(std::ranges::max(DaySessions(attr))));
    return times;
}

// Fills `stretch` with a random walk from `from` to `to`.
void Bridge(std::span<double> stretch, double from, double to, double step, CRandom& random)
{
    double walked = 0;
    for (double& price : stretch)
        price = std::exchange(walked, walked + step * random.Normal());
    // Tilts the walk so that it ends at `to`: a walk of 0, 2, 3 from 100 to 105 gets a slope of 1
    // and becomes 100, 103, 105. It needs at least two points, as the divisor is the size less
    // one.
    const double slope = (to - from - stretch.back()) / static_cast<double>(stretch.size() - 1);
    for (std::size_t i = 0; i < stretch.size(); ++i)
        stretch[i] += from + slope * static_cast<double>(i);
}

// Makes up the prices of a day, from the open by way of both extremes to the close. `timing` draws the times of the
// extremes.
std::vector<double> PathThrough(const VELHistData& bar, int count, CRandom timing, CRandom& random)
{
    // The product of both draws lies between 0.01 and 0.4225, so the first turn comes before the
    // second, which starts at 0.55. Of 1081 times, they fall on 11 to 457 and 594 to 1048.
    const int firstTurn = 1 + static_cast<int>(count * timing.Between(0.1, 0.65) * timing.Between(0.1, 0.65));
    const int secondTurn = static_cast<int>(count * timing.Between(0.55, 0.97));
    const auto [first, second] = bar.close > bar.open ? std::pair(bar.low, bar.high) : std::pair(bar.high, bar.low);
    // A random walk spreads with the root of its steps, so this keeps its width in proportion to
    // the bar's range for any count.
    const double step = 0.6 * (bar.high - bar.low) / std::sqrt(count);

    std::vector<double> path(count);
    // Neighbouring stretches share their turning point, so the path touches both extremes exactly.
    Bridge(std::span(path).first(firstTurn + 1), bar.open, first, step, random);
    Bridge(std::span(path).subspan(firstTurn, secondTurn - firstTurn + 1), first, second, step, random);
    Bridge(std::span(path).subspan(secondTurn), second, bar.close, step, random);
    for (double& price : path) {
        // Reflects what leaves the bar: with a bar from 100 to 110, 113 becomes 107. The second
        // clamp catches overshoots wider than the bar, such as 125, which is reflected to 95 and
        // ends at 100.
        const double inside = std::clamp<double>(price, bar.low, bar.high);
        price = std::clamp<double>(2 * inside - price, bar.low, bar.high);
    }
    return path;
}

// Shares out `total` as whole volumes, larger near the open and the close.
std::vector<int> ShareOut(double total, const std::vector<int>& times, CRandom& random)
{
    std::vector<double> sums;
    double sum = 0;
    for (const int time : times)
        sums.push_back(sum += BusynessAt(time) * random.Skewed(0.8));
    std::vector<int> volumes;
    int given = 0;
    for (const double part : sums) {
        // Rounds running totals, not parts, so that the sum is exact: 10 in three equal parts
        // gives 3, 7, 10 and thus 3, 4, 3.
        volumes.push_back(static_cast<int>(std::lround(total * part / sum)) - given);
        given += volumes.back();
    }
    return volumes;
}

}  // namespace

std::vector<VELHistData> MakeUpDays(std::uint64_t seed, const BaseAttr& attr, const Profile& profile, const Past& past,
                                    int count)
{
    const bool hasSector = profile.sector != Profile::NO_SECTOR;
    CBackwardWalk market(CRandom(seed, "market"), MARKET_DAILY_MOVE, MARKET_DAILY_GROWTH);
    CBackwardWalk sector(CRandom(seed, "sector", profile.sector), hasSector ? 0.005 : 0, 0);
    // Growth by the average dividend makes up for the drops on ex-dividend days.
    CBackwardWalk own(CRandom(seed, attr.id), profile.dailyMove, attr.hasAdjustedBars ? DAILY_YIELD : 0);
    // Independent moves add up as squares: 0.009 from the market and 0.012 of its own give 0.015.
    const double usualMove = std::hypot(profile.beta * MARKET_DAILY_MOVE, profile.dailyMove);

    std::vector<VELHistData> bars(count);
    // `level` stays unrounded, so that rounding errors don't pile up over thousands of days.
    double level = past.firstReference;
    int close = past.firstReference;
    int date = past.firstDate;
    for (auto bar = bars.rbegin(); bar != bars.rend(); ++bar) {
        date = PreviousTradingDay(date);
        const int day = DayNumberOf(date);
        // The walks must step once for each day, newest first, because each remembers how far it
        // has strayed. Starting from the newest day also means that a smaller `count` gives the
        // same newest bars.
        const double move =
            std::clamp(profile.beta * market.Step(day) + sector.Step(day) + own.Step(day), -0.09, 0.085);
        const int before = NearestPrice(attr, level /= std::exp(move));
        CRandom random(seed, attr.handle, day);
        *bar = ShapeBar(attr, date, before, close, usualMove, random);
        bar->volume = std::ceil(UsualVolume(attr, day, random) * (0.7 + 0.3 * std::abs(move) / usualMove));
        // Going back over an ex-dividend day raises the price: a reference of 97 after a cash
        // dividend means a close of 100 the day before.
        close = NearestPrice(attr, level /= PriceFactorOf(DividendOn(attr, date)));
    }
    JoinToday(bars.back(), attr, past);
    return bars;
}

std::vector<VELHistData> DeriveDays(std::uint64_t seed, const BaseAttr& attr, const Profile& profile, const Past& past,
                                    const SharedSeries<VELHistData>& underlying, double underlyingScale)
{
    const bool expires = attr.lastTradingDate != 0 && attr.readId.empty();
    const auto end = std::ranges::lower_bound(underlying, past.firstDate, {}, &VELHistData::date);
    // Contracts that expire get at most the 60 days before `past.firstDate`, continuous ones as
    // many as the underlying has.
    const auto first =
        expires && end - underlying.begin() > CONTRACT_DAY_COUNT ? end - CONTRACT_DAY_COUNT : underlying.begin();

    std::vector<VELHistData> bars;
    for (const VELHistData& day : std::span(first, end)) {
        const auto price = [&](int level) {
            return NearestPrice(attr,
                                DerivedPrice(attr, profile, level / underlyingScale, day.date) * PriceScale(attr));
        };
        const int open = price(day.open);
        const int close = price(day.close);
        // A put falls when its underlying rises, so the underlying's high may give the low here.
        const auto [low, high] = std::minmax({open, close, price(day.low), price(day.high)});
        CRandom random(seed, attr.id, day.date);
        bars.push_back({day.date, day.date, 0, 0, open, high, low, close,
                        std::ceil(UsualVolume(attr, DayNumberOf(day.date), random))});
    }
    if (!bars.empty())
        JoinToday(bars.back(), attr, past);
    return bars;
}

QuoteSnapshot MakeUpTrades(std::uint64_t seed, const SharedAttr& attr, const VELHistData& bar,
                           const VELHistData& dayBefore)
{
    CRandom random(seed, attr->id, bar.date, "trades");
    const std::vector<int> times = TradeTimes(*attr);
    // Uses the same random times for all indices and futures, so that they reach their highs and lows together.
    const CRandom timing(seed, bar.date, attr->type == SymbolType::Stock ? attr->handle : 0);
    const std::vector<double> path = PathThrough(bar, static_cast<int>(times.size()), timing, random);
    const std::vector<int> volumes = ShareOut(bar.volume, times, random);
    const bool hasBook = HasBook(*attr) && attr->type != SymbolType::Rate;

    Quote quote;
    quote.tradingDate = bar.date;
    quote.state = TradingState::Closed;
    quote.reference = dayBefore.close;
    quote.previousVolume = static_cast<int>(dayBefore.volume);
    if (HasPriceLimits(*attr) && attr->strike == 0 && attr->subType == SubType::Common)
        SetLimits(quote, PRICE_LIMIT * quote.reference, *attr->spreadRule);

    std::vector<Trade> trades;
    for (std::size_t i = 0; i < times.size(); ++i) {
        const int price = NearestPrice(*attr, path[i]);
        // These trades set the open, close, high or low, and must stay even with a volume of 0, or
        // the day would not give its bar.
        const bool shapesBar = i == 0 || i + 1 == times.size() || price > quote.high || price < quote.low;
        if (volumes[i] == 0 && bar.volume > 0 && !shapesBar)
            continue;
        Trade trade{times[i], price,    volumes[i],        quote.totalVolume + volumes[i],
                    NO_VALUE, NO_VALUE, TradeSide::Neither};
        if (hasBook) {
            const bool isPurchase = price == quote.last ? random.Chance(0.5) : price > quote.last;
            trade.side = isPurchase ? TradeSide::AtAsk : TradeSide::AtBid;
            trade.bid = isPurchase ? attr->spreadRule->NextBelow(price) : price;
            trade.ask = isPurchase ? price : attr->spreadRule->NextAbove(price);
        }
        ApplyTrade(quote, trade, DollarsOf(*attr, Lot::Board, price, trade.volume));
        trades.push_back(trade);
    }
    return {attr, quote, SharedSeries(std::move(trades))};
}
