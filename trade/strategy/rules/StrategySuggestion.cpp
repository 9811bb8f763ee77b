/*
 * Turns a user's view of the market into a category, and the category into the legs of a strategy.
 * ClassifyMarketView picks a row of trendViews and calls its function, which gives nullopt if a
 * fact it needs is missing. SuggestStrategy then takes category, volatility and days left as
 * indices into `decisions`, which names a shape and where its first leg starts. Bind looks up the
 * contracts, and if one isn't listed the whole shape moves along the strikes until it fits or
 * reaches its limit. StepStrike serves both halves, so limits and legs are measured in the same
 * strike steps.
 */
#include "trade/strategy/rules/StrategySuggestion.h"

#include "protocol/broker/TradeCodes.h"

#include <climits>

namespace {

using enum MarketCategory;
using State = StrategyWizardState;
using Verdict = std::optional<MarketCategory>;

// Functions that judge the market from the user's answers

template <MarketCategory category>
Verdict Always(const State&, const MarketFacts&)
{
    // Takes the same parameters as the other judges only to fit the function pointer in
    // TrendSubClass.
    return category;
}

// The test and both outcomes are template arguments, so each combination is a plain function whose
// address can stand in trendViews. Without an index the test isn't called.
template <MarketCategory ifTrue, MarketCategory otherwise, bool (*test)(const State&, double index)>
Verdict ByIndex(const State& state, const MarketFacts& facts)
{
    return facts.index ? Verdict(test(state, *facts.index) ? ifTrue : otherwise) : std::nullopt;
}

// Judges a market that first moves sideways for some days. If the options expire before that ends, the market counts as
// range-bound; otherwise `afterwards` decides.
template <Verdict (*afterwards)(const State&, const MarketFacts&)>
Verdict AfterRest(const State& state, const MarketFacts& facts)
{
    // Checked before anything else, so a missing expiry gives nullopt even if `afterwards` needs
    // no facts.
    if (!facts.daysLeft)
        return std::nullopt;
    // Equal counts as expired: a rest of 10 days with 10 left is range-bound, and only a rest of 9
    // lets `afterwards` decide.
    return state.days >= *facts.daysLeft ? RangeBound : afterwards(state, facts);
}

// clang-format off
bool IsFarAbove(const State& s, double index)       { return s.price > StepStrike(index, 4); }
// Strict, like the tests beside it: with the index at 9000 the limit is 8600, so a target of 8600
// gives Fall and 8599 gives Plunge.
bool IsFarBelow(const State& s, double index)       { return s.price < StepStrike(index, -4); }
bool IsWellAbove(const State& s, double index)      { return s.price > StepStrike(index, 2); }
// For an index of 9000 the limit is 8800, so an entered price of 8799 passes and 8800 doesn't.
bool IsWellBelow(const State& s, double index)      { return s.price < StepStrike(index, -2); }
// Dividing by 2.0 keeps the half point of an odd sum. An index exactly in the middle is neither
// low nor high, so both tests lead to RangeBound.
bool IsLowInRange(const State& s, double index)     { return index < (s.rangeLow + s.rangeHigh) / 2.0; }
bool IsHighInRange(const State& s, double index)    { return index > (s.rangeLow + s.rangeHigh) / 2.0; }
// Here the steps start from the entered price and not from the index. Support at 8900 reaches up
// to 9100, so an index of 9000 counts as near.
bool IsNearSupport(const State& s, double index)    { return index < StepStrike(s.price, 2); }
// Resistance at 9300 gives a limit of 9100, and an index of 9000 is below it. With resistance at
// 9200 the limit is 9000, and the same index no longer passes.
bool IsUnderResistance(const State& s, double index) { return index < StepStrike(s.price, -2); }

constexpr UINT IDB_TRENDS = 26020;
using enum ParamKind;

// StrategyWizardState stores positions in this table, so moving a row changes what a stored view
// or subClass means. The function in a row must read only answers that its ParamKind stands for:
// `price` for Target, Support and Resistance, days and range for DaysAndRange, nothing for None.
// The picture indices don't follow the order of the rows.
const TrendView trendViews[] = {
    {63585, {IDB_TRENDS, 0}, 26021, {                                                  // 多
        {63591, Target,       ByIndex<Surge, Rise, IsFarAbove>},                       // 短線向上噴出
        {63592, DaysAndRange, AfterRest<ByIndex<Rise, RangeBound, IsLowInRange>>},     // 盤整待噴出
        {63593, None,         Always<Rise>},                                           // 盤堅上攻
        {63594, None,         Always<Rise>},                                           // 偏多，短線可能拉回
        {63595, Support,      ByIndex<Rise, RangeBound, IsNearSupport>},               // 長多，短線拉回
        {63596, DaysAndRange, AfterRest<ByIndex<Rise, RangeBound, IsLowInRange>>}}},   // 長多，短線盤整
    {63586, {IDB_TRENDS, 1}, 26022, {                                                  // 空
        {63601, Target,       ByIndex<Plunge, Fall, IsFarBelow>},                      // 短線向下崩跌
        {63602, DaysAndRange, AfterRest<ByIndex<Fall, RangeBound, IsHighInRange>>},    // 盤整待崩跌
        {63603, None,         Always<Fall>},                                           // 盤跌向下
        {63604, None,         Always<Fall>},                                           // 偏空，短線可能反彈
        {63605, Resistance,   ByIndex<Fall, RangeBound, IsUnderResistance>},           // 長空，短線反彈
        {63606, DaysAndRange, AfterRest<ByIndex<Fall, RangeBound, IsHighInRange>>}}},  // 長空，短線盤整
    {63587, {IDB_TRENDS, 3}, 26023, {                                                  // 盤整
        {63611, None,         Always<RangeBound>}}},
    {63588, {IDB_TRENDS, 4}, 26024, {                                                  // 突破盤整
        {63621, DaysAndRange, AfterRest<Always<Rise>>},                                // 向上突破
        {63622, DaysAndRange, AfterRest<Always<Fall>>},                                // 向下突破
        {63623, None,         Always<RangeBound>}}},                                   // 向上或向下突破
    {63589, {IDB_TRENDS, 2}, 26025, {                                                  // 不明
        {63631, Support,      ByIndex<Rise, RangeBound, IsWellBelow>},                 // 跌不下去
        {63632, Resistance,   ByIndex<Fall, RangeBound, IsWellAbove>},                 // 漲不上去
        {63633, None,         Always<RangeBound>},                                     // 可能大漲也可能大跌
        {63634, None,         Always<Rise>},                                           // 可能大漲也可能進入整理
        {63635, None,         Always<Fall>}}},                                         // 可能大跌也可能以盤代跌
};

// Choosing a strategy

struct LegTemplate {
    char side;
    bool isCall;
    // Counted in strikes, not points, since the distance between strikes depends on their height.
    int offset;  // how many strikes the leg is above the first leg; negative: below
};

// Shape: the legs of a strategy. If one of the strikes isn't listed, all legs move by `shift` strikes and are tried
// again, until the first leg is beyond `last`.
struct Shape {
    UINT nameId;
    StrategyPicture picture;
    std::vector<LegTemplate> legs;
    // A shift of 0 means a single try: the shape fits where it starts or not at all.
    int shift = 0, last = 0;
};

constexpr char buy = NyT_BS::Buy, sell = NyT_BS::Sell;
constexpr bool call = true, put = false;

// INT_MIN is no limit, so the call moves down until a listed one is found or the tries run out.
const Shape longCall       {63572, {64, 0}, {{buy, call, 0}}, -1, INT_MIN};
const Shape longPut        {63573, {65, 0}, {{buy, put, 0}}, +1, INT_MAX};
// May move down until the bought call is three strikes below the money: from 9000 that is 8700,
// with 8800 sold.
const Shape bullCallSpread {63580, {64, 2}, {{buy, call, 0}, {sell, call, +1}}, -1, -3};
// `last` is compared only after a move, so a start at -2 is still tried once, although it is
// already beyond -1.
const Shape bullPutSpread  {63581, {64, 3}, {{sell, put, 0}, {buy, put, -1}}, -1, -1};
const Shape bearPutSpread  {63583, {65, 2}, {{buy, put, 0}, {sell, put, -1}}, +1, +2};
const Shape bearCallSpread {63582, {65, 3}, {{sell, call, 0}, {buy, call, +1}}, +1, +2};
// Starts at +3, so the put at -6 from there lies as far below the money as the call lies above it.
const Shape wideStrangle   {63576, {67, 1}, {{buy, call, 0}, {buy, put, -6}}};
const Shape strangle       {63576, {67, 1}, {{buy, call, 0}, {buy, put, -4}}};
const Shape straddle       {63577, {67, 0}, {{buy, call, 0}, {buy, put, 0}}};
// Starts at -1: around 9000 it sells the put at 8900 and the call at 9100, and buys 8800 and 9200.
const Shape condor         {63578, {66, 5}, {{sell, put, 0}, {buy, put, -1}, {sell, call, +2}, {buy, call, +3}}};
const Shape butterfly      {63579, {66, 4}, {{sell, put, 0}, {buy, put, -1}, {sell, call, 0}, {buy, call, +1}}};

struct Decision {
    const Shape& shape;
    int offset;  // how many strikes the first leg is above the strike at the money; negative: below
};

// First index: the market category. Second: volatility rising or falling. Third: more than 12 days left, 8 to 12,
// fewer.
const Decision decisions[5][2][3] = {
    {{{longCall, +4},       {longCall, +2},       {longCall, 0}},
     {{longCall, +2},       {bullCallSpread, +2}, {longCall, -2}}},
    {{{bullCallSpread, +2}, {bullCallSpread, +1}, {bullCallSpread, 0}},
     {{bullPutSpread, -2},  {bullPutSpread, -1},  {bullPutSpread, 0}}},
    {{{wideStrangle, +3},   {strangle, +2},       {straddle, 0}},
     {{condor, -1},         {condor, -1},         {butterfly, 0}}},
    {{{bearPutSpread, -2},  {bearPutSpread, -1},  {bearPutSpread, 0}},
     {{bearCallSpread, +2}, {bearCallSpread, +1}, {bearCallSpread, 0}}},
    {{{longPut, -4},        {longPut, -2},        {longPut, 0}},
     {{longPut, -2},        {bearPutSpread, -2},  {longPut, +1}}},
};
// clang-format on

int TimeBucketOf(int daysLeft)
{
    // 13 days give 0, 12 and 8 give 1, and 7 or fewer give 2.
    return daysLeft > 12 ? 0 : daysLeft >= 8 ? 1 : 2;
}

// Finds a contract for each leg, all or nothing: one missing contract drops the whole pack, so no
// strategy is suggested with a leg left out.
std::optional<CStrategyPack> Bind(const Shape& shape, int offset, const COptSymbolList& month, int atTheMoney)
{
    CStrategyPack pack{.isRecommended = true};
    for (const LegTemplate& leg : shape.legs) {
        // Both offsets are added before stepping, so each leg is counted from the strike at the
        // money. Where the width changes this matters: with 9900 at the money and a first leg at
        // +1, or 10000, a leg one lower is 9900 again, while a step down from 10000 would give
        // 9800.
        const int strike = static_cast<int>(StepStrike(atTheMoney, offset + leg.offset));
        const CSymbolInfoFutOpt* contract = month.GetOptSymbolInfo(strike, leg.isCall);
        if (!contract)
            return std::nullopt;
        pack.legs.push_back({*contract, leg.side});
    }
    return pack;
}

}  // namespace

std::span<const TrendView> GetTrendViews()
{
    return trendViews;
}

std::optional<MarketCategory> ClassifyMarketView(const StrategyWizardState& state, const MarketFacts& facts)
{
    // `view` is used as an index as it is and must be a position in trendViews. A subClass beyond
    // the row's list makes at() throw.
    return trendViews[state.view].subClasses.at(state.subClass).classify(state, facts);
}

// Moves along the grid of strikes: 50 points apart below 3000, 100 below 10000 and 200 from there
// on. The width comes from the strike before each step, so up and down aren't mirror images: 9900
// goes up to 10000, but 10000 goes down to 9800. Zero steps return the value unchanged, and
// fractions of an index are kept.
double StepStrike(double strike, int steps)
{
    for (int step = 0; step < std::abs(steps); ++step)
        strike += (strike < 3000 ? 50 : strike < 10000 ? 100 : 200) * (steps > 0 ? 1 : -1);
    return strike;
}

// `atTheMoney` must itself be a strike of the grid. From 9050 the steps would give 9150 and 9250,
// which a month with strikes at full hundreds doesn't list.
StrategySuggestion SuggestStrategy(const COptSymbolList& month, int atTheMoney, MarketCategory category,
                                   VolatilityView volatility, int daysLeft)
{
    // The enum values are the indices, so the order of MarketCategory and VolatilityView must
    // match that of the table.
    const Decision& decision =
        decisions[static_cast<int>(category)][static_cast<int>(volatility)][TimeBucketOf(daysLeft)];
    const Shape& shape = decision.shape;
    int offset = decision.offset;
    // The size of the month bounds the tries, which ends the search for shapes without a limit of
    // their own. An empty month gets no try at all.
    for (std::size_t tries = 0; tries < month.size(); ++tries) {
        if (auto pack = Bind(shape, offset, month, atTheMoney))
            return {shape.nameId, shape.picture, std::move(*pack)};
        offset += shape.shift;
        // The sign of the shift tells which side of `last` is too far. A bull call spread that
        // starts at +2 is tried down to -3, six times in all.
        if (shape.shift == 0 || (shape.shift < 0 ? offset < shape.last : offset > shape.last))
            break;
    }
    // The default values stand for no strategy: its text id, no picture and no legs.
    return {};
}
