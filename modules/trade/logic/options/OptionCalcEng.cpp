#include "modules/trade/logic/options/OptionCalcEng.h"

#include "protocol/feed/OptionMath.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>
#include <tuple>
#include <unordered_map>

namespace OptionCalcEng {
namespace {

constexpr double daysPerYear = 365;
constexpr double leastHalfRange = 10;  // curves reach at least this many points above and below the underlying's price
constexpr double negligible = 0.01;    // smaller profits and losses count as 0 (NT$)
constexpr double optionMoneyPerPoint = 50;

double SizeOf(const Item& leg)
{
    return leg.isBought ? leg.quantity : -leg.quantity;
}

// Holding: all legs with the same contract, added up whatever their side and price.
struct Holding {
    Item contract;
    double moneyPerPoint = 0;  // negative when more were sold than bought
    double cost = 0;
};

std::vector<Holding> SumByContract(std::span<const Item> legs)
{
    const auto contractOf = [](const Item& leg) {
        return std::tuple(leg.isOption, leg.isCall, leg.strike, leg.remainingDays);
    };
    std::vector<Holding> holdings;
    for (const Item& leg : legs) {
        auto same =
            std::ranges::find(holdings, contractOf(leg), [&](const Holding& h) { return contractOf(h.contract); });
        if (same == holdings.end())
            same = holdings.insert(same, {leg});
        same->moneyPerPoint += SizeOf(leg) * leg.moneyPerPoint;
        same->cost += leg.price * SizeOf(leg) * leg.moneyPerPoint;
    }
    return holdings;
}

// Calculates the value of all legs after `days` holding days.
struct Model {
    OptionTerms TermsOf(const Item& leg, double price, double daysPassed) const
    {
        return {leg.isCall, price, leg.strike, std::max(leg.remainingDays - daysPassed, 0.0) / daysPerYear,
                volatility, rate};
    }

    double ValueOf(const Item& leg, double price) const
    {
        if (!leg.isOption)
            return price;
        const OptionTerms terms = TermsOf(leg, price, days);
        return terms.years > 0 && volatility > 0 ? ValueOption(terms).price : IntrinsicValue(terms);
    }

    double ProfitOf(const Item& leg, double price) const
    {
        return (ValueOf(leg, price) - leg.price) * SizeOf(leg) * leg.moneyPerPoint;
    }

    // Returns the profit or loss when the underlying has this price. Keeps each result, because most prices are asked
    // for several times.
    double ProfitAt(double price) const
    {
        const auto [found, isNew] = known.try_emplace(price, 0);
        for (std::size_t i = 0; isNew && i < holdings.size(); ++i)
            found->second += ValueOf(holdings[i].contract, price) * holdings[i].moneyPerPoint - holdings[i].cost;
        return found->second;
    }

    Point PointOf(const Item& leg, double price) const
    {
        const OptionValues one = leg.isOption ? ValueOption(TermsOf(leg, price, 0)) : OptionValues{.delta = 1};
        const double size = SizeOf(leg) * leg.moneyPerPoint / optionMoneyPerPoint;
        return {ProfitOf(leg, price), one.delta * size, one.gamma * size,
                one.theta * size,     one.vega * size,  one.rho * size};
    }

    // The standard deviation of the underlying's price over the holding period; at least one day, since today's result
    // is uncertain, too.
    double Deviation() const { return volatility * std::sqrt((days > 0 ? days : 1) / daysPerYear); }

    std::span<const Item> legs;
    double spot, volatility, rate;
    double days;
    std::vector<Holding> holdings = SumByContract(legs);
    mutable std::unordered_map<double, double> known;
};

void AddTo(Point& sum, const Point& point)
{
    for (const auto value : {&Point::profit, &Point::delta, &Point::gamma, &Point::theta, &Point::vega, &Point::rho})
        sum.*value += point.*value;
}

void FillLines(const Model& model, double ranges, Analysis& analysis)
{
    const double factor = std::exp(std::min(ranges * model.Deviation(), 3.0));
    const double low = std::max(std::min(model.spot / factor, model.spot - leastHalfRange), 1.0);
    const double high = std::max(model.spot * factor, model.spot + leastHalfRange);
    analysis.lowest = static_cast<int>(low);
    constexpr int fewestPoints = 200, mostPoints = COptionCalcEng::mostPoints;
    const int points =
        std::clamp(COptionCalcEng::mostPointsOfAll / static_cast<int>(model.legs.size()), fewestPoints, mostPoints);
    analysis.step = static_cast<int>(std::ceil((high - analysis.lowest) / (points - 1)));

    const auto count = static_cast<std::size_t>(std::ceil((high - analysis.lowest) / analysis.step)) + 1;
    analysis.lines.resize(model.legs.size() + 1);
    for (std::vector<Point>& line : analysis.lines)
        line.resize(count);
    for (std::size_t leg = 0; leg < model.legs.size(); ++leg) {
        for (std::size_t i = 0; i < count; ++i) {
            analysis.lines[leg][i] =
                model.PointOf(model.legs[leg], analysis.lowest + static_cast<double>(i) * analysis.step);
            AddTo(analysis.lines.back()[i], analysis.lines[leg][i]);
        }
    }
}

// Landmarks: the prices of the underlying at which the profit is calculated, to find the largest gain and the largest
// loss.
struct Landmarks {
    explicit Landmarks(const Model& model)
    {
        constexpr double farOut = 10, nearby = 2, step = 1.004;
        for (const Item& leg : model.legs) {
            if (leg.isOption)
                prices.push_back(leg.strike);
        }
        prices.push_back(model.spot);
        const auto [lowest, highest] = std::ranges::minmax(prices);
        farBelow = lowest / farOut;
        farAbove = highest * farOut;
        prices.insert(prices.end(), {farBelow, farAbove});

        // Adds prices between and beyond the strikes. Until an option expires, the profit curve bends there, too.
        for (double price = std::max(lowest / nearby, 1.0); price < highest * nearby; price *= step)
            prices.push_back(price);
    }

    std::vector<double> prices;
    double farBelow = 0, farAbove = 0;
};

enum Direction { Loss = -1, Gain = 1 };

// True when the profit or loss still grows far away from all strikes.
bool IsUnlimited(const Model& model, const Landmarks& marks, Direction direction)
{
    const auto grows = [&](double from, double to) {
        return (model.ProfitAt(to) - model.ProfitAt(from)) * static_cast<int>(direction) > negligible;
    };
    return grows(marks.farAbove, marks.farAbove * 2) || grows(marks.farBelow, marks.farBelow / 2);
}

double FindExtremePrice(const Model& model, std::span<const double> prices, Direction direction)
{
    const auto amountAt = [&](double price) {
        return std::round(model.ProfitAt(price) * static_cast<int>(direction) / negligible);
    };
    return std::ranges::max(prices, {}, amountAt);
}

// Finds the largest gain. If it is unlimited, the largest inside the price range.
void FindTarget(const Model& model, const Landmarks& marks, Analysis& analysis)
{
    const double low = analysis.lowest;
    const double high = low + static_cast<double>(analysis.lines.back().size() - 1) * analysis.step;
    std::vector<double> prices = marks.prices;
    if (IsUnlimited(model, marks, Gain)) {
        std::erase_if(prices, [&](double price) { return price < low || price > high; });
        prices.insert(prices.end(), {low, high});
    }
    analysis.stat.profitTargetPrice = FindExtremePrice(model, prices, Gain);
    analysis.stat.profitTarget = model.ProfitAt(analysis.stat.profitTargetPrice);
}

void FindRisk(const Model& model, const Landmarks& marks, StatData& stat)
{
    stat.isRiskUnlimited = IsUnlimited(model, marks, Loss);
    if (stat.isRiskUnlimited)
        return;
    stat.maxRiskPrice = FindExtremePrice(model, marks.prices, Loss);
    stat.maxRisk = std::max(-model.ProfitAt(stat.maxRiskPrice), 0.0);
}

std::vector<double> FindBreakEvens(const Model& model, std::vector<double> prices)
{
    constexpr double precision = 1e-4;  // how exactly a break-even price is found, in points
    const auto losesAt = [&](double price) { return model.ProfitAt(price) < -negligible; };
    std::ranges::sort(prices);
    std::vector<double> breakEvens;
    bool loses = losesAt(prices[0]);
    for (std::size_t i = 1; i < prices.size(); ++i) {
        if (losesAt(prices[i]) == loses)
            continue;
        double below = prices[i - 1], above = prices[i];
        while (above - below > precision)
            (losesAt(std::midpoint(below, above)) == loses ? below : above) = std::midpoint(below, above);
        breakEvens.push_back(above);
        loses = !loses;
    }
    return breakEvens;
}

// Sums up the profit over many possible prices, weighted by their probability. The logarithm of the price has a normal
// distribution.
void FindChances(const Model& model, StatData& stat)
{
    constexpr int slices = 2400;
    constexpr double reach = 6, width = 2 * reach / slices;
    const double deviation = model.Deviation();
    const double drift = model.rate * model.days / daysPerYear - deviation * deviation / 2;
    for (int i = 0; i < slices; ++i) {
        const double z = -reach + (i + 0.5) * width;
        const double weight = width * std::exp(-z * z / 2) * std::numbers::inv_sqrtpi / std::numbers::sqrt2;
        const double profit = model.ProfitAt(model.spot * std::exp(drift + deviation * z));
        stat.expectedReturn += weight * profit;
        stat.profitChance += profit > negligible ? weight : 0;
    }
}

}  // namespace

std::optional<Analysis> COptionCalcEng::CalcStrategyStat(std::span<const Item> legs, double spot, Volatility volatility,
                                                         double ranges, double days) const
{
    if (legs.empty() || !(spot > 0))
        return std::nullopt;
    const Model model{legs, spot, volatility.implied > 0 ? volatility.implied : std::max(volatility.historical, 0.0),
                      m_rate, std::max(days, 0.0)};

    Analysis analysis;
    for (const Item& leg : legs)
        analysis.stat.premium -= leg.isOption ? leg.price * SizeOf(leg) * leg.moneyPerPoint : 0;
    FillLines(model, ranges, analysis);
    const Landmarks marks(model);
    FindTarget(model, marks, analysis);
    FindRisk(model, marks, analysis.stat);
    analysis.stat.breakEvens = FindBreakEvens(model, marks.prices);
    FindChances(model, analysis.stat);
    return analysis;
}

}  // namespace OptionCalcEng
