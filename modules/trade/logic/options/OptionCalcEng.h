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
    double remainingDays = 0;  // to the hour: less than 1 on the last day
    double moneyPerPoint = 1;
};

// Fractions a year. The implied one counts when there is one.
struct Volatility {
    double implied = 0, historical = 0;
};

// Money in NT$.
struct StatData {
    double premium = 0;  // received; below 0: paid
    double expectedReturn = 0;
    double profitChance = 0;                         // 0 to 1
    double profitTarget = 0, profitTargetPrice = 0;  // the largest gain; without a limit, the best inside the range
    double maxRisk = 0, maxRiskPrice = 0;            // the largest loss, above 0; 0: unlimited, or there is none
    bool isRiskUnlimited = false;
    std::vector<double> breakEvens;
};

// Point: values of a position at one price of the underlying. The sensitivities are today's, in points and in contracts
// of an option's size: a large future counts as four.
struct Point {
    double profit = 0, delta = 0, gamma = 0, theta = 0, vega = 0, rho = 0;
};

struct Analysis {
    StatData stat;
    int lowest = 0, step = 1;               // point i lies at lowest + i * step
    std::vector<std::vector<Point>> lines;  // a line for each leg, then that of the combination
};

class COptionCalcEng {
public:
    static constexpr int mostPoints = 4000, mostPointsOfAll = 200'000;  // a line; all lines, unless there are very many
    static constexpr double usualRate = 0.015;

    void Set_RisklessR(double rate) { m_rate = rate; }

    // Analyses the position over `ranges` standard deviations to either side, after it has been held for `days`.
    // Nothing without legs or without a price of the underlying.
    std::optional<Analysis> CalcStrategyStat(std::span<const Item> legs, double spot, Volatility volatility,
                                             double ranges, double days) const;

private:
    double m_rate = usualRate;
};

}  // namespace OptionCalcEng
