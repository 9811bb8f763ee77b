/*
 * Checks the strategy rules and the suggestions on made-up option chains, without quotes or
 * windows. Contracts get short names such as "C9000", so a whole strategy can be compared as one
 * line of text like "-C9100 +C9000". The rule tests share a fixture with a near month, a far month
 * and a future; they build the default pack, then price it and compare the risk figures with the
 * profit line. The tests of suggestions and market views run on tables or single calls whose
 * numbers lie on both sides of a limit.
 */
#include "trade/strategy/rules/StrategyRules.h"

#include "protocol/feed/Kinds.h"
#include "protocol/feed/OptionMath.h"
#include "tests/support/Testing.h"
#include "trade/strategy/StrategyLegs.h"
#include "trade/strategy/rules/StrategySuggestion.h"

namespace {

// Makes contracts with names like "C9900", a call at 9900. `prefix` is "f" for the far month.
COptSymbolList Month(int lowest, int highest, cstr prefix = {})
{
    // Both ends are included, and each strike gives a call and then a put: Month(8500, 9500) has
    // 11 strikes and 22 contracts.
    COptSymbolList month;
    for (int strike = lowest; strike <= highest; strike += 100) {
        for (const bool isCall : {true, false})
            month.push_back({.id = fmt::format("{}{}{}", prefix, isCall ? 'C' : 'P', strike),
                             .kind = SymbolType::Option,
                             .isCall = isCall,
                             .strike = strike});
    }
    return month;
}

// Writes the legs in the order of the pack, "+" for bought and "-" for sold. A missing pack gives
// the same empty text as a pack without legs, so an empty result can't tell the two apart.
CString Describe(const std::optional<CStrategyPack>& pack)
{
    std::vector<CString> legs;
    for (const auto& [contract, side] : pack.value_or(CStrategyPack()).legs)
        legs.push_back((side == 'B' ? "+" : "-") + contract.id);
    return Join(legs, " ");
}

// `chain` holds the addresses of the members before it, so a test that changes nearMonth changes
// what the rules see. Each test case gets its own Chain, and such a change doesn't reach the next
// one.
struct Chain {
    COptSymbolList nearMonth = Month(8500, 9500), farMonth = Month(8500, 9500, "f");
    CSymbolInfoFutOpt futures{.id = "F"};
    StrategyChain chain{&nearMonth, &farMonth, &futures};
};

// Prices every option with the same model and inputs, so that the figures depend on the legs
// alone. A future counts at the spot price. value() throws if no statistics come back, which fails
// the test.
OptionCalcEng::Analysis Analyse(const CStrategyPack& pack, double spot)
{
    std::vector<OptionCalcEng::Item> items;
    for (const auto& [contract, side] : pack.legs) {
        const bool isOption = contract.kind == SymbolType::Option;
        // The lower-case "f" that Month puts before far contracts decides the 60 days. The future
        // is named "F" and doesn't match.
        const double days = contract.id[0] == 'f' ? 60 : 30;
        const double strike = contract.strike;
        const double price =
            isOption ? ValueOption({contract.isCall, spot, strike, days / 365, 0.2, 0.015}).price : spot;
        items.push_back({isOption, side == 'B', price, 1, contract.isCall, strike, days, 50});
    }
    return OptionCalcEng::COptionCalcEng().CalcStrategyStat(items, spot, {0, 0.2}, 3, 30).value();
}

// Checks that the figures fit the drawn line: its highest profit and loss are covered, and there is a break-even
// wherever it crosses zero.
void CheckFiguresAgainstLine(const OptionCalcEng::Analysis& analysis)
{
    const OptionCalcEng::StatData& stat = analysis.stat;
    const std::vector<OptionCalcEng::Point>& line = analysis.lines.back();
    // Compares points by their profit alone and gives the lowest and the highest one of the last
    // line.
    const auto [worst, best] = std::ranges::minmax(line, {}, &OptionCalcEng::Point::profit);
    constexpr double slack = 10;  // how far a figure may be off the drawn line, in NT$
    CHECK(stat.profitTarget >= best.profit - slack);
    CHECK((stat.isRiskUnlimited || stat.maxRisk >= -worst.profit - slack));
    // Starts at 1 because each point is compared with the one before it.
    for (int i = 1; i < std::ssize(line); ++i) {
        const auto isHere = [&](double price) {
            // Point i lies at lowest + i * step. A crossing between points i - 1 and i is
            // therefore at most one step away from it.
            return std::abs(price - analysis.lowest - i * analysis.step) <= analysis.step;
        };
        // The product is negative only if the two profits have opposite signs. A line that merely
        // touches zero asks for no break-even here.
        if (line[i - 1].profit * line[i].profit < 0)
            CHECK(std::ranges::any_of(stat.breakEvens, isHere));
    }
}

}  // namespace

TEST_CASE_FIXTURE(Chain, "every rule gives the textbook's legs, and its kind of risk")
{
    constexpr bool limited = false, unlimited = true;
    const struct {
        const char *rule, *legs;
        bool isRiskUnlimited;
    } cases[] = {
        {"CRule00", "+C9000", limited},
        {"CRule01", "-P9000", unlimited},
        {"CRule02", "-C9100 +C9000", limited},
        {"CRule03", "+P9000 -P9100", limited},
        {"CRule04", "+C9000 -P9000", unlimited},
        {"CRule05", "+C9100 +C9100 -C9000", limited},
        {"CRule06", "+fC9000 -C9100", limited},
        {"CRule07", "+fC9100 -C9000", limited},
        {"CRule08", "+fC9100 +fC9100 -C9000", limited},
        {"CRule09", "+fC9100 -C9100", limited},
        {"CRule010", "+F -C9100", unlimited},
        {"CRule10", "+P9100", limited},
        {"CRule11", "-C9100", unlimited},
        {"CRule12", "+P9100 -P9000", limited},
        {"CRule13", "+C9100 -C9000", limited},
        {"CRule14", "-C9100 +P9100", unlimited},
        {"CRule15", "+P9000 +P9000 -P9100", limited},
        {"CRule16", "+fP9100 -P9000", limited},
        {"CRule17", "+fP9000 -P9100", limited},
        {"CRule18", "+fP9000 +fP9000 -P9100", limited},
        {"CRule19", "+fP9000 -P9000", limited},
        {"CRule110", "-F -P9000", unlimited},
        {"CRule20", "-C9000 -P9000", unlimited},
        {"CRule21", "-C9100 -P9000", unlimited},
        {"CRule22", "-C9000 +fC9000", limited},
        {"CRule23", "-P9100 +fP9100", limited},
        {"CRule24", "-C9000 +C8900 -P9000 +P9100", limited},
        {"CRule25", "-C9000 +C8900 -P9100 +P9200", limited},
        {"CRule26", "+C9000 -C9100 -C9100", unlimited},
        {"CRule27", "+P9100 -P9000 -P9000", unlimited},
        {"CRule30", "+C9000 +P9000", limited},
        {"CRule31", "+C9100 +P9000", limited},
        {"CRule32", "+fC9100 -C9100 +fP9000 -P9000", limited},
    };
    // The index stands at 9050, between two strikes, so 9000 is the one below and 9100 the one
    // above. This tells legs that look up from legs that look down.
    for (const auto& c : cases) {
        INFO(std::string(c.rule));
        const StrategyRule& rule = *FindStrategyRule(c.rule);
        const auto pack = rule.BuildDefault(chain, 9050);
        // REQUIRE ends the test on a mismatch, because the pack is dereferenced right after it.
        REQUIRE(Describe(pack) == c.legs);
        const OptionCalcEng::Analysis analysis = Analyse(*pack, 9050);
        const OptionCalcEng::StatData& stat = analysis.stat;
        CheckFiguresAgainstLine(analysis);
        CHECK(stat.isRiskUnlimited == c.isRiskUnlimited);
        // The text of a limited risk must read as a positive number, and that of an unlimited one
        // must not.
        CHECK((ToDouble(FormatRisk(stat, 0)) > 0) != c.isRiskUnlimited);
        CHECK(FormatRisk(stat, 0) != "0");
        CHECK(std::ranges::count(rule.BuildCandidates(chain, 9050, 100).value(), true, &CStrategyPack::isRecommended)
              == 1);
    }
}

TEST_CASE_FIXTURE(Chain, "a rule gives nothing beyond the chain, and passes strikes without a partner")
{
    // The strikes end at 9500, so at 9600 there is none above for the sold call.
    CHECK(!FindStrategyRule("CRule02")->BuildDefault(chain, 9600));
    // The middle strike would be 8500, the lowest one, which leaves no room for the lower wing.
    CHECK(!FindStrategyRule("CRule24")->BuildDefault(chain, 8500));
    CHECK(!FindStrategyRule("CRule11")->BuildDefault(chain, 0));
    // This chain has only a near month, but the rule also needs a far one.
    CHECK(!FindStrategyRule("CRule09")->BuildCandidates({&nearMonth}, 9050, 0));

    // No strikes are 250 points apart, and the wings land 300 away. The middle can then lie from
    // 8800 to 9200 within the chain of 8500 to 9500, which makes five butterflies.
    const auto butterflies = FindStrategyRule("CRule24")->BuildCandidates(chain, 9050, 250).value();
    CHECK(butterflies.size() == 5);
    CHECK(Describe(butterflies[0]) == "-C8800 +C8500 -P8800 +P9100");
    // No two strikes are 50 points apart. The result is an empty list and not nullopt, since no
    // month is missing.
    CHECK(FindStrategyRule("CRule02")->BuildCandidates(chain, 9050, 50)->empty());

    // Only the near call is taken away, while the far month still has 9100. Both legs have to
    // share a strike, so the rule goes on to 9200.
    std::erase_if(nearMonth, [](const CSymbolInfoFutOpt& c) { return c.id == "C9100"; });
    CHECK(Describe(FindStrategyRule("CRule09")->BuildDefault(chain, 9050)) == "+fC9200 -C9200");
}

TEST_CASE("a suggestion follows view, volatility and time, and moves in where the chain ends")
{
    using enum MarketCategory;
    using enum VolatilityView;
    const struct {
        MarketCategory category;
        VolatilityView volatility;
        int days, lowest, highest;
        const char* legs;
    } cases[] = {
        {Surge, Rising, 13, 8000, 9900, "+C9400"},
        {Surge, Rising, 12, 8000, 9900, "+C9200"},
        {Surge, Rising, 7, 8000, 9900, "+C9000"},
        {Surge, Rising, 13, 8000, 9100, "+C9100"},
        {Rise, Falling, 8, 8000, 9900, "-P8900 +P8800"},
        {Rise, Rising, 13, 8000, 8800, "+C8700 -C8800"},
        {Rise, Rising, 13, 8000, 8700, ""},
        {RangeBound, Rising, 13, 8000, 9900, "+C9300 +P8700"},
        {RangeBound, Falling, 13, 8000, 9900, "-P8900 +P8800 -C9100 +C9200"},
        {RangeBound, Falling, 13, 8000, 9100, ""},
        {Fall, Rising, 13, 9100, 9900, "+P9200 -P9100"},
        {Fall, Rising, 13, 9200, 9900, ""},
        {Plunge, Falling, 3, 8000, 9900, "+P9100"},
    };
    // With strikes at 9000 and 100 points apart, 13, 12 and 7 days fall into three different time
    // buckets. In the rows with a short chain the first choice isn't listed: the call at 9400
    // moves down to 9100, and the spread at 9200 and 9300 down to 8700 and 8800. With 8700 as the
    // highest strike the spread would have to move beyond its limit, so the text is empty.
    for (const auto& c : cases) {
        INFO(std::string(c.legs), " ", c.highest);
        CHECK(Describe(SuggestStrategy(Month(c.lowest, c.highest), 9000, c.category, c.volatility, c.days).pack)
              == c.legs);
    }
    // The width is chosen anew at each step: 2950 + 50 = 3000, then 3000 + 100 = 3100.
    CHECK(StepStrike(2950, 2) == 3100);
    CHECK(StepStrike(10000, -1) == 9800);
}

TEST_CASE("a view of the market is judged against the index and the days that are left")
{
    using enum MarketCategory;
    const MarketFacts facts{9000, 10};
    // Four steps above 9000 are 9400, and the target must be higher than that to count as a surge.
    CHECK(ClassifyMarketView({.view = 0, .subClass = 0, .price = 9401}, facts) == Surge);
    CHECK(ClassifyMarketView({.view = 0, .subClass = 0, .price = 9400}, facts) == Rise);
    // The rest of 9 days ends before the 10 that are left, so the range decides: 9000 is above its
    // middle of 8900. With 10 days the options expire first.
    CHECK(ClassifyMarketView({1, 1, 0, 9, 8700, 9100}, facts) == Fall);
    CHECK(ClassifyMarketView({1, 1, 0, 10, 8700, 9100}, facts) == RangeBound);
    CHECK(ClassifyMarketView({.view = 4, .subClass = 0, .price = 8799}, facts) == Rise);
    // Without an index this view can't be judged, whereas the last one needs no facts at all.
    CHECK(!ClassifyMarketView({.view = 0, .subClass = 0, .price = 9401}, {}));
    CHECK(ClassifyMarketView({.view = 1, .subClass = 2}, {}) == Fall);
}
