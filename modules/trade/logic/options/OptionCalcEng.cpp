#include "modules/trade/logic/options/OptionCalcEng.h"

#include "protocol/feed/OptionMath.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace OptionCalcEng {
namespace {

constexpr double daysPerYear = 365;
constexpr double leastHalfRange = 10;  // points

double SizeOf(const Item& leg)
{
    return leg.isBought ? leg.quantity : -leg.quantity;
}

// The legs in one market, after the holding days.
struct Model {
    OptionTerms TermsOf(const Item& leg, double price, int daysPassed) const
    {
        return {leg.isCall, price, leg.strike, std::max(leg.remainingDays - daysPassed, 0) / daysPerYear,
                volatility, rate};
    }

    double ProfitOf(const Item& leg, double price) const
    {
        const OptionTerms terms = TermsOf(leg, price, days);
        double value = price;
        if (leg.isOption)
            value = terms.years > 0 && volatility > 0 ? ValueOption(terms).price : IntrinsicValue(terms);
        return (value - leg.price) * SizeOf(leg) * leg.moneyPerPoint;
    }

    double ProfitAt(double price) const
    {
        double sum = 0;
        for (const Item& leg : legs)
            sum += ProfitOf(leg, price);
        return sum;
    }

    Point PointOf(const Item& leg, double price) const
    {
        const OptionValues one = leg.isOption ? ValueOption(TermsOf(leg, price, 0)) : OptionValues{.delta = 1};
        const double size = SizeOf(leg);
        return {ProfitOf(leg, price), one.delta * size, one.gamma * size,
                one.theta * size,     one.vega * size,  one.rho * size};
    }

    double Deviation() const { return volatility * std::sqrt(days / daysPerYear); }

    std::span<const Item> legs;
    double spot, volatility, rate;
    int days;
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
    analysis.step = static_cast<int>(std::ceil((high - analysis.lowest) / (COptionCalcEng::mostPoints - 1)));

    const auto count = static_cast<std::size_t>(std::ceil((high - analysis.lowest) / analysis.step)) + 1;
    analysis.lines.assign(model.legs.size() + 1, std::vector<Point>(count));
    for (std::size_t leg = 0; leg < model.legs.size(); ++leg) {
        for (std::size_t i = 0; i < count; ++i) {
            analysis.lines[leg][i] =
                model.PointOf(model.legs[leg], analysis.lowest + static_cast<double>(i) * analysis.step);
            AddTo(analysis.lines.back()[i], analysis.lines[leg][i]);
        }
    }
}

void FindTargetAndBreakEvens(const Model& model, Analysis& analysis)
{
    const std::vector<Point>& line = analysis.lines.back();
    const auto priceAt = [&](double index) { return analysis.lowest + index * analysis.step; };
    const auto best = std::ranges::max_element(line, {}, &Point::profit);
    analysis.stat.profitTarget = best->profit;
    analysis.stat.profitTargetPrice = priceAt(static_cast<double>(best - line.begin()));

    // A peak lies on a strike, which may fall between two points.
    for (const Item& leg : model.legs) {
        const bool isInRange = leg.strike >= priceAt(0) && leg.strike <= priceAt(static_cast<double>(line.size() - 1));
        if (leg.isOption && isInRange && model.ProfitAt(leg.strike) >= analysis.stat.profitTarget) {
            analysis.stat.profitTarget = model.ProfitAt(leg.strike);
            analysis.stat.profitTargetPrice = leg.strike;
        }
    }

    for (std::size_t i = 1; i < line.size(); ++i) {
        const double before = line[i - 1].profit, after = line[i].profit;
        if ((before < 0) != (after < 0))
            analysis.stat.breakEvens.push_back(priceAt(static_cast<double>(i - 1) + before / (before - after)));
    }
}

// Looks beyond the price range too: a loss that is still growing far outside it has no limit.
void FindRisk(const Model& model, StatData& stat)
{
    constexpr double farOut = 10, negligible = 0.01;
    std::vector<double> prices = {model.spot};
    for (const Item& leg : model.legs) {
        if (leg.isOption)
            prices.push_back(leg.strike);
    }
    const double farAbove = std::ranges::max(prices) * farOut, farBelow = std::ranges::min(prices) / farOut;
    stat.isRiskUnlimited = model.ProfitAt(farAbove * 2) < model.ProfitAt(farAbove) - negligible
                           || model.ProfitAt(farBelow / 2) < model.ProfitAt(farBelow) - negligible;
    if (stat.isRiskUnlimited)
        return;

    prices.insert(prices.end(), {farBelow, farAbove});
    stat.maxRiskPrice =
        std::ranges::min(prices, {}, [&](double price) { return std::round(model.ProfitAt(price) / negligible); });
    stat.maxRisk = std::max(-model.ProfitAt(stat.maxRiskPrice), 0.0);
}

// Sums over slices of the normal distribution of the price's logarithm.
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
        stat.profitChance += profit > 0 ? weight : 0;
    }
}

}  // namespace

std::optional<Analysis> COptionCalcEng::CalcStrategyStat(std::span<const Item> legs, double spot, Volatility volatility,
                                                         double ranges, int days) const
{
    if (legs.empty() || !(spot > 0))
        return std::nullopt;
    const Model model{legs, spot, volatility.implied > 0 ? volatility.implied : std::max(volatility.historical, 0.0),
                      m_rate, std::max(days, 0)};

    Analysis analysis;
    for (const Item& leg : legs)
        analysis.stat.premium -= leg.isOption ? leg.price * SizeOf(leg) * leg.moneyPerPoint : 0;
    FillLines(model, ranges, analysis);
    FindTargetAndBreakEvens(model, analysis);
    FindRisk(model, analysis.stat);
    FindChances(model, analysis.stat);
    return analysis;
}

}  // namespace OptionCalcEng
