#pragma once

#include <optional>
#include <span>
#include <vector>

// Profit, risk and sensitivities of a combination of futures and options on one underlying, in the lognormal model.
namespace OptionCalcEng {

struct Item {
    bool isOption = true;
    bool isBought = true;
    double price = 0;
    int quantity = 1;
    bool isCall = true;
    double strike = 0;
    double remainingDays = 0;  // days until the contract expires; on its last day a part of a day
    double moneyPerPoint = 1;
};

// Yearly volatilities as fractions. `implied` is used if it is above 0, else `historical`.
struct Volatility {
    double implied = 0, historical = 0;
};

// The key figures of a position. Amounts are in NT$.
struct StatData {
    double premium = 0;  // premiums of all options together; positive: the user receives money, negative: he pays
    double expectedReturn = 0;
    double profitChance = 0;  // 0 to 1
    // The largest gain, and its price; if the gain is unlimited, the largest inside the price range
    double profitTarget = 0, profitTargetPrice = 0;
    // The largest loss as a positive number, and its price; 0 if it is unlimited or there is none
    double maxRisk = 0, maxRiskPrice = 0;
    bool isRiskUnlimited = false;
    std::vector<double> breakEvens;
};

// Point: the values of a position if the underlying has a certain price. The sensitivities, from `delta` on, are those
// of today. They are counted in contracts of an option's size, so a large future counts as four.
struct Point {
    double profit = 0, delta = 0, gamma = 0, theta = 0, vega = 0, rho = 0;
};

struct Analysis {
    StatData stat;
    int lowest = 0, step = 1;               // the underlying's prices on the curves: point i lies at lowest + i * step
    std::vector<std::vector<Point>> lines;  // a curve for each leg, then one for the whole combination
};

class COptionCalcEng {
public:
    // Most points in one curve, and in all curves together; very many curves can exceed the second limit
    static constexpr int mostPoints = 4000, mostPointsOfAll = 200'000;
    static constexpr double usualRate = 0.015;

    void Set_RisklessR(double rate) { m_rate = rate; }

    // Analyses the position after `days` holding days, for prices up to `ranges` standard deviations above and below
    // `spot`. nullopt without legs or when `spot` is 0.
    std::optional<Analysis> CalcStrategyStat(std::span<const Item> legs, double spot, Volatility volatility,
                                             double ranges, double days) const;

private:
    double m_rate = usualRate;
};

}  // namespace OptionCalcEng
