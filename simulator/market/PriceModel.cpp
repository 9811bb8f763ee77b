/*
 * Derives the fair prices of all kinds of symbols from a few shared random factors: the market,
 * the sectors, momentum, basis noise and excitement. A day runs from StartDay through ApplyGap to
 * repeated AdvanceTo calls, which move the factors. Walk then brings a symbol's own part up to the
 * same second, and FairPrice only reads and combines the results. Contracts on the index see its
 * level through IndexLevel, which SetIndexLevel realigns.
 */
#include "simulator/market/PriceModel.h"

#include "simulator/catalog/Companies.h"
#include "simulator/market/TradingHours.h"

#include <algorithm>

namespace {

// How far the market and a sector usually move in a day (MOVE) and overnight (GAP), as fractions.
constexpr double MARKET_MOVE = 0.0055;
constexpr double SECTOR_MOVE = 0.005;
constexpr double MARKET_GAP = 0.004;
constexpr double SECTOR_GAP = 0.003;

constexpr double MOMENTUM_SECS = 240;
constexpr double MOMENTUM_PER_SEC = 1.2e-6;
constexpr double BASIS_SECS = 600;
constexpr double BASIS_POINTS = 9;
constexpr double EXCITEMENT = 0.3;
constexpr double EXCITEMENT_SECS = 100;
constexpr double FEAR_OF_FALLS = 5;  // percent more volatility for each percent that the market loses
constexpr double STORY_SECS = 3000;

// The standard deviation of a price's move between two times, as a fraction of that of a whole day.
double ShareOfDay(int from, int until)
{
    // Variance grows in proportion to time, so the deviation grows with its root: at a busyness of
    // 1, a quarter of the session gives 0.5 of a day's move. A time before `from` would make the
    // root NaN.
    return std::sqrt((until - from) * BusynessAt(until) / (STOCKS_CLOSE - STOCKS_OPEN));
}

// Returns the next value of a random walk that stays near 0, mostly within `deviation`. A larger `memorySecs` makes the
// walk slower.
double Stray(double value, double deviation, double memorySecs, int elapsedSecs, CRandom& random)
{
    const double kept = std::exp(-elapsedSecs / memorySecs);
    // The factor of the new noise makes up for what was forgotten, so the deviation does not
    // depend on the step length. With 240 seconds of memory and 240 elapsed, 0.37 of the value is
    // kept and the noise counts 0.93.
    return value * kept + deviation * std::sqrt(1 - kept * kept) * random.Normal();
}

double YearsUntil(int expiry, int date, int seconds)
{
    // A contract ends at the stock close of its expiry day. After that the difference is negative,
    // and the result is held at 0.
    const double days = DayNumberOf(expiry) - DayNumberOf(date) + double(STOCKS_CLOSE - seconds) / SECONDS_PER_DAY;
    return std::max(0.0, days / 365);
}

}  // namespace

OptionTerms TermsAt(const BaseAttr& attr, double underlying, int date, int seconds)
{
    // Options with low strikes get a higher volatility: protection against a fall costs more.
    const double moneyness = std::clamp(std::log(attr.strike / underlying), -0.2, 0.2);
    // The curve is lopsided: a moneyness of -0.2 adds 0.06 + 0.12 = 0.18, but 0.2 adds only -0.06
    // + 0.12 = 0.06. The clamp keeps far strikes from growing beyond that.
    const double smile = INDEX_VOLATILITY - 0.3 * moneyness + 3 * moneyness * moneyness;
    return {attr.isCall,
            underlying,
            static_cast<double>(attr.strike),
            YearsUntil(attr.lastTradingDate, date, seconds),
            attr.type == SymbolType::Option ? smile : WARRANT_VOLATILITY,
            INTEREST_RATE};
}

double CarryUntil(int expiry, int date)
{
    // Passing the close as the time leaves whole days only, so the factor stays constant during a
    // day and is 1 on the expiry day.
    return std::exp(INTEREST_RATE * YearsUntil(expiry, date, STOCKS_CLOSE));
}

int NearestPrice(const BaseAttr& attr, double price)
{
    // floor comes before the cast because a cast rounds toward zero, which would put a negative
    // spread price on the wrong side: -2.5 must become -3. When both steps are equally near, the
    // lower one wins.
    const int below = attr.spreadRule->RoundDown(static_cast<int>(std::floor(price)));
    const int above = attr.spreadRule->NextAbove(below);
    const int nearest = price - below <= above - price ? below : above;
    const bool isSpread = attr.type == SymbolType::Futures && attr.subType == SubType::Spread;
    // The price of a futures spread is a difference and may be 0 or negative. Other prices stay at
    // 1 or above.
    return isSpread ? nearest : std::max(nearest, 1);
}

void CPriceModel::StartDay(std::uint64_t seed, int date, double indexLevel)
{
    *this = {};
    // Seeding from the date gives the same factors when a day is simulated again, provided that
    // AdvanceTo is called with the same times, as each call draws numbers.
    m_random = CRandom(seed, date, "factors");
    m_date = date;
    m_seconds = DAY_START;
    m_sectors.resize(Sectors().size());
    m_indexReference = m_indexLevelWithoutMarket = indexLevel;
}

void CPriceModel::ApplyGap()
{
    // Assigns rather than adds, so it belongs before the first AdvanceTo; later it would wipe out
    // the day's moves.
    m_market = MARKET_GAP * m_random.Normal();
    for (double& sector : m_sectors)
        sector = SECTOR_GAP * m_random.Normal();
}

void CPriceModel::AdvanceTo(int seconds)
{
    const int elapsed = seconds - m_seconds;
    const double share = ShareOfDay(m_seconds, seconds);
    m_seconds = seconds;
    // Momentum is a speed, in logarithm per second. A steady 1.2e-6 over 240 seconds moves the
    // market by about 0.03 percent.
    m_momentum = Stray(m_momentum, MOMENTUM_PER_SEC, MOMENTUM_SECS, elapsed, m_random);
    m_basisNoise = Stray(m_basisNoise, BASIS_POINTS, BASIS_SECS, elapsed, m_random);
    m_excitement = Stray(m_excitement, EXCITEMENT, EXCITEMENT_SECS, elapsed, m_random);
    m_market += m_momentum * elapsed + MARKET_MOVE * Excitement() * share * m_random.Normal();
    for (double& sector : m_sectors)
        sector += SECTOR_MOVE * share * m_random.Normal();
}

void CPriceModel::SetIndexLevel(double level)
{
    // Takes the market's move out, so that IndexLevel returns `level` at once and follows m_market
    // afterwards. With a move of 0.01, 20000 is stored as about 19801; when the move reaches 0.02,
    // the index stands near 20201.
    m_indexLevelWithoutMarket = level / std::exp(m_market);
}

double CPriceModel::IndexLevel() const
{
    return m_indexLevelWithoutMarket * std::exp(m_market);
}

void CPriceModel::Walk(CInstrument& instrument) const
{
    Motion& motion = instrument.motion;
    // A second call within the same second changes nothing. The numbers come from the instrument's
    // own motion.trades, so walking one symbol does not disturb the shared factors.
    if (instrument.GetProfile().pricing != Pricing::Wander || motion.walkedUntil >= m_seconds)
        return;
    motion.walk +=
        instrument.GetProfile().dailyMove * ShareOfDay(motion.walkedUntil, m_seconds) * motion.trades.Normal();
    motion.walkedUntil = m_seconds;
}

double CPriceModel::FairPrice(const CInstrument& instrument) const
{
    const BaseAttr& attr = instrument.Attr();
    const Profile& profile = instrument.GetProfile();
    const double offset = instrument.motion.offset;
    switch (profile.pricing) {
    case Pricing::Wander: return offset + WanderingPrice(instrument);
    case Pricing::Tracker:
        // Beta is an exponent: if the index is up 1 percent, a beta of 2 gives 1.01 squared, or
        // 2.01 percent, and a negative beta moves the other way.
        return offset + instrument.Current().reference * std::pow(IndexLevel() / m_indexReference, profile.beta);
    case Pricing::Follower: {
        const Quote& source = instrument.source->Current();
        // The leading 1.0 makes the whole calculation floating-point, so the product of two prices
        // cannot overflow an integer.
        return offset + 1.0 * instrument.Current().reference * source.LastOrReference() / source.reference;
    }
    case Pricing::Futures:
        if (instrument.source)
            return offset + instrument.source->Current().LastOrReference() * CarryUntil(attr.lastTradingDate, m_date);
        return offset + FuturesLevel(attr.lastTradingDate);
    // The far expiry minus the near one. Both levels contain the same basis noise, so it nearly
    // cancels out.
    case Pricing::Spread: return offset + FuturesLevel(profile.farExpiry) - FuturesLevel(attr.lastTradingDate);
    case Pricing::Option: return offset + ValueOption(TermsOf(instrument)).price * PriceScale(attr);
    case Pricing::Warrant: return offset + ValueOption(TermsOf(instrument)).price * profile.shares * PriceScale(attr);
    default: return instrument.Current().LastOrReference();
    }
}

OptionTerms CPriceModel::TermsOf(const CInstrument& optionOrWarrant) const
{
    const CInstrument* stock = optionOrWarrant.source;
    // A stock's price is turned into dollars. Index contracts use the index with the basis noise,
    // as futures do, so options and futures agree; only their volatility is scaled by Fear.
    const double underlying =
        stock ? stock->Current().LastOrReference() / PriceScale(stock->Attr()) : IndexLevel() + m_basisNoise;
    OptionTerms terms = TermsAt(optionOrWarrant.Attr(), underlying, m_date, m_seconds);
    terms.volatility *= stock ? 1 : Fear();
    return terms;
}

double CPriceModel::Fear() const
{
    // A market move of -0.02 gives exp(0.1), about 1.105 times the usual volatility.
    return std::exp(-FEAR_OF_FALLS * m_market);
}

double CPriceModel::WanderingPrice(const CInstrument& instrument) const
{
    const Profile& profile = instrument.GetProfile();
    const double sector = profile.sector == Profile::NO_SECTOR ? 0 : m_sectors[profile.sector];
    // Only 0.3 of the story counts up to the open. The rest comes in evenly and is complete after
    // 0.7 * 3000 = 2100 seconds.
    const double storyTold = std::clamp(0.3 + (m_seconds - STOCKS_OPEN) / STORY_SECS, 0.3, 1.0);
    return instrument.Current().reference
           * std::exp(profile.beta * m_market + sector + instrument.motion.walk + instrument.motion.story * storyTold);
}

double CPriceModel::FuturesLevel(int expiry) const
{
    return (IndexLevel() + m_basisNoise) * CarryUntil(expiry, m_date);
}
