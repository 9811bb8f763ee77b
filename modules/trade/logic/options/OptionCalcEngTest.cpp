/*
 * Checks the strategy analysis against amounts that can be worked out by hand or that come from
 * ValueOption. One helper builds a leg of a single option, the other analyses legs with the
 * underlying at 18000. Held for the default 30 days, such options expire and are worth their plain
 * pay-off; some tests hold for 0 days or add a leg that lives longer.
 */
#include "modules/trade/logic/options/OptionCalcEng.h"

#include "protocol/feed/OptionMath.h"
#include "tests/support/Testing.h"

using namespace OptionCalcEng;
using doctest::Approx;

namespace {

constexpr int days = 30;

Item Option(bool isBought, bool isCall, double strike, double price)
{
    return {true, isBought, price, 1, isCall, strike, days, 50};
}

Analysis Analyse(const std::vector<Item>& legs, int heldDays = days)
{
    // The implied volatility is 0, so the historical 0.2 counts. The curves reach 2 standard
    // deviations each way. value() throws if there is no result, which fails the test.
    return COptionCalcEng().CalcStrategyStat(legs, 18000, {0, 0.2}, 2, heldDays).value();
}

}  // namespace

TEST_CASE("strategies at expiry have the premium, gain, risk and break-evens of their pay-off")
{
    // In the bull call spread, 300 - 220 = 80 points are paid, at NT$50 each 4000. The strikes are
    // 200 apart, so at most 120 points or 6000 are gained, and the break-even lies at 18000 + 80.
    const struct {
        const char* what;
        std::vector<Item> legs;
        double premium, maxRisk, gain;  // expected amounts in NT$; a risk or gain of 0 is unlimited
        std::vector<double> breakEvens;
    } cases[] = {
        {"bull call spread",
         {Option(true, true, 18000, 300), Option(false, true, 18200, 220)},
         -4000,
         4000,
         6000,
         {18080}},
        {"straddle bought",
         {Option(true, true, 18000, 300), Option(true, false, 18000, 280)},
         -29000,
         29000,
         0,
         {17420, 18580}},
        {"put sold", {Option(false, false, 17500, 90)}, 4500, 0, 4500, {17410}},
        {"put spread far away",
         {Option(false, false, 15000, 3), Option(true, false, 14000, 1)},
         100,
         49900,
         100,
         {14998}},
        {"call spread beyond the range",
         {Option(true, true, 21000, 3), Option(false, true, 21200, 1)},
         -100,
         100,
         9900,
         {21002}},
        {"butterfly",
         {Option(false, true, 18000, 300), Option(true, true, 17900, 355), Option(false, false, 18000, 280),
          Option(true, false, 18100, 335)},
         -5500,
         500,
         4500,
         {17910, 18090}},
        {"future sold", {{false, false, 18050, 1, false, 0, days, 200}}, 0, 0, 0, {18050}},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.what));
        const StatData stat = Analyse(c.legs).stat;
        CHECK(stat.premium == Approx(c.premium));
        CHECK(stat.maxRisk == Approx(c.maxRisk));
        CHECK((c.gain == 0 || stat.profitTarget == Approx(c.gain)));
        // Break-evens come from a bisection that stops at 0.0001 points, so they are compared
        // approximately. A missing or additional one fails, too.
        CHECK(std::ranges::equal(stat.breakEvens, c.breakEvens, [](double a, double b) { return a == Approx(b); }));
    }
}

TEST_CASE("a straddle sold earns its whole premium at the strike, wherever the points fall, and risks all")
{
    // The curve's points lie 2 apart here, so one of these strikes falls between them. The exact
    // result is still found because each strike is itself a price that the search tries.
    for (const double strike : {18000, 18001}) {
        const StatData stat = Analyse({Option(false, true, strike, 300), Option(false, false, strike, 280)}).stat;
        CHECK(stat.profitTarget == 29000);
        CHECK(stat.profitTargetPrice == strike);
        CHECK(stat.isRiskUnlimited);
    }
}

TEST_CASE("the risk of a diagonal back-spread is the lowest point of its line, which lies on no strike")
{
    Item far = Option(true, true, 19000, 400);
    far.quantity = 2;
    // After 30 days this leg still has 90 days left, so its value is a smooth curve without a
    // corner at the strike.
    far.remainingDays = days + 90;
    const Analysis analysis = Analyse({far, Option(false, true, 17000, 1050)});
    const double lowest = std::ranges::min(analysis.lines.back(), {}, &Point::profit).profit;
    // The search steps by 0.4 % between prices, more coarsely than the curve's points, hence the
    // tolerance.
    CHECK(analysis.stat.maxRisk == Approx(-lowest).epsilon(0.001));
}

TEST_CASE("a spread that costs all it can return has no chance of a profit")
{
    // The spread costs 4100 - 4000 = 100 points, just the distance of its strikes, so its best
    // result is 0.
    const StatData stat = Analyse({Option(true, true, 14000, 4100), Option(false, true, 14100, 4000)}).stat;
    CHECK(stat.profitTarget == Approx(0));
    CHECK(stat.profitChance == 0);
}

TEST_CASE("on its last day a sold option is not certain to win")
{
    Item call = Option(false, true, 18050, 30);
    // Even with no day left, the price is spread over one day: 0.2 / sqrt(365) is about 1 % or 188
    // points. The break-even at 18080 is only 80 points away.
    call.remainingDays = 0;
    CHECK(Analyse({call}, 0).stat.profitChance < 0.9);
}

TEST_CASE("an option bought at its fair price is expected to earn nothing but interest")
{
    const OptionValues fair = ValueOption({true, 18000, 18000, days / 365.0, 0.2, 0.015});
    const Analysis analysis = Analyse({Option(true, true, 18000, fair.price)});
    // The expected pay-off is the fair price grown at the riskless rate, so the interest on the
    // premium remains.
    CHECK(analysis.stat.expectedReturn == Approx(fair.price * 50 * 0.015 * days / 365).epsilon(0.05));
    CHECK(analysis.stat.profitChance == Approx(0.34).epsilon(0.02));
    CHECK(analysis.lines.back().size() <= COptionCalcEng::mostPoints);

    const Analysis today = Analyse({Option(true, true, 18000, fair.price)}, 0);
    // With 0 days held the curve spans only about 750 points and its step is 1, so the price minus
    // `lowest` is the index.
    CHECK(today.lines.back().at(18000 - today.lowest).profit == Approx(0));
    CHECK(today.lines.back().at(18000 - today.lowest).delta == Approx(fair.delta));
}

TEST_CASE("the delta of a combination is that of its money")
{
    // Four small futures move 4 * 50 = 200 per point, as much as one large future, so the two
    // deltas cancel out.
    const Item small{.isOption = false, .price = 18000, .quantity = 4, .remainingDays = days, .moneyPerPoint = 50};
    const Item large{.isOption = false, .isBought = false, .price = 18000, .remainingDays = days, .moneyPerPoint = 200};
    const Analysis analysis = Analyse({small, large, Option(false, false, 17500, 90)});
    const int spot = (18000 - analysis.lowest) / analysis.step;
    CHECK(analysis.lines[0][spot].delta == Approx(4));
    CHECK(analysis.lines[1][spot].delta == Approx(-4));
    CHECK(analysis.lines.back()[spot].delta == Approx(analysis.lines[2][spot].delta));
}
