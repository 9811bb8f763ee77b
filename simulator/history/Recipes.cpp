/*
 * Makes up the figures drawn beside the bars from a table of recipes. A recipe describes the
 * values of a record as a base figure times a level with a swing; CookDay works these out for one
 * day, and an optional finishing function derives values from the others and from the day before.
 * Cook runs through the days in order, since a finished record feeds the next, and adds up the
 * parts of sums. JoinPeriod folds days into longer periods by the same table. RecipeKind tells
 * whether a symbol has a series; Cook expects a type that has a recipe.
 */
#include "simulator/history/Recipes.h"

#include "platform/core/Calendar.h"
#include "simulator/catalog/Directory.h"

#include <algorithm>

namespace {

using Values = decltype(TAData::values);

// Base: the figure to which a made-up value is proportional, such as the close. With Count and those after it, the
// value is a whole number.
enum Base {
    Plain,
    OfKey,
    Close,
    TradeSize,
    Volatile,
    Share,
    Count,
    Volume,
    Lots,
    Trades,
    UsualVolume,
    IssuedLots,
    Dollars,
    Members
};

// Value: how a figure is made up, as base * (level + swing * wave). The wave rises and falls around 0 with time.
struct Value {
    // The order matters: CookDay lets kinds up to Flowing follow the price, and those after it
    // drift.
    enum Kind {
        // follows the day's price; values with opposite swings have the same sum every day
        Daily,
        Flowing,   // an amount of one day, which follows the price; a week or month has the sum of its days
        Drifting,  // rises and falls over weeks, whatever the other values do
        Arriving,  // wanders over weeks, and ends at the level from which the live figure starts
    };
    Kind kind;
    Base base = Plain;
    double level = 0;
    double swing = 0;
};

constexpr Value Daily(Base base, double level, double swing)
{
    return {Value::Daily, base, level, swing};
}

constexpr Value Flow(Base base, double level, double swing)
{
    return {Value::Flowing, base, level, swing};
}

constexpr Value Drift(Base base, double level, double swing)
{
    return {Value::Drifting, base, level, swing};
}

constexpr Value Arrive(Base base, double level, double swing)
{
    return {Value::Arriving, base, level, swing};
}

// Stand for values that are not made up, but calculated from the others by a Finish function.
constexpr Value FLOW_THAT_FOLLOWS{Value::Flowing};
// Both work out as 0 until then. The kind still counts, because JoinPeriod sums flows and takes
// levels from the last day.
constexpr Value LEVEL_THAT_FOLLOWS{Value::Daily};

// Finish: works out the values of a day that follow from its other values and from the day before.
using Finish = void (*)(Values& day, const Values& before);

void ShortRatio(Values& day, const Values&)
{
    day[2] = 100 * day[1] / std::max(1.0, day[0]);
}

void NetFromHoldings(Values& day, const Values& before)
{
    // The holding is made up and the net follows from it, so that the two agree: from 5000 to 5200
    // means 200. On the first day `before` equals `day`, which gives 0.
    day[0] = day[1] - before[1];
}

void LentAndReturned(Values& day, const Values& before)
{
    const double change = day[0] - before[0];
    // The made-up turnover counts on both sides and the change on one, so that lent less returned
    // is the change: with a turnover of 100 and a change of -30, 100 are lent and 130 returned.
    // day[2] must be set before day[1] grows.
    day[2] = day[1] + std::max(0.0, -change);
    day[1] += std::max(0.0, change);
}

void SoldAndChange(Values& day, const Values& before)
{
    day[2] = day[0] - before[0];
    // A rise needs at least as many sales: a rise of 50 on top of 10 made-up sales gives 60.
    day[1] += std::max(0.0, day[2]);
}

void VolumeOfOneTrade(Values& day, const Values&)
{
    day[2] = day[0] / std::max(1.0, day[1]);
}

void Difference(Values& day, const Values&)
{
    day[2] = day[0] - day[1];
}

struct Recipe {
    int type;
    unsigned audience;
    std::vector<Value> values;
    Finish finish = nullptr;
};

// clang-format off
std::vector<Recipe> MakeRecipes()
{
    using namespace Audience;
    using namespace DataType;
    const auto holder = [](double percent, double swing) -> std::vector<Value> {
        // Lots and percentage are the same share in two units, such as 0.38 of the issued lots and
        // 38 percent, and the net comes from the lots.
        return {FLOW_THAT_FOLLOWS, Drift(IssuedLots, percent / 100, swing / 100), Drift(Plain, percent, swing)};
    };
    const auto traded = [](double share) -> std::vector<Value> { return {Flow(Volume, share, share / 10), Flow(Volume, share, -share / 10)}; };
    const auto held = [](double share) -> std::vector<Value> { return {Drift(UsualVolume, share, share / 6), Drift(UsualVolume, share, share / 6)}; };
    const auto largest = [](double share) -> std::vector<Value> {
        return {Drift(UsualVolume, share, 0.03), Drift(UsualVolume, share, 0.03), Drift(UsualVolume, 0.6 * share, 0.02), Drift(UsualVolume, 0.6 * share, 0.02)};
    };
    // Levels add up to 1 and swings to 0, so the three parties together make the day's volume,
    // apart from rounding.
    const auto parties = [](double swing) -> std::vector<Value> { return {Flow(Volume, 0.4, -2 * swing), Flow(Volume, 0.35, swing), Flow(Volume, 0.25, swing)}; };
    const std::vector<Value> net = {FLOW_THAT_FOLLOWS, Drift(UsualVolume, 0, 0.8)};
    constexpr double ORDER_SIZE = ORDERED_PER_TRADED / ORDERS_PER_TRADE;

    // Rows for sums are made of zeros, to which Cook adds the parts, so they need the same values
    // in the same order as their parts.
    return {
        {Margin, Domestic, {Drift(UsualVolume, 1.6, 0.25), Drift(UsualVolume, 0.08, 0.018), LEVEL_THAT_FOLLOWS, Flow(Volume, 0.006, 0.0015)}, ShortRatio},
        {ForeignInvestors, Domestic, holder(38, 0.07), NetFromHoldings},
        {InvestmentTrusts, Domestic, holder(2.9, 0.02), NetFromHoldings},
        {Dealers, Domestic, holder(0.7, 0.007), NetFromHoldings},
        {Institutions, Domestic, holder(0, 0)},  // the sum of ForeignInvestors, InvestmentTrusts and Dealers
        {InstitutionShare, Domestic, {Daily(Plain, 0.38, 0.07), Daily(Plain, 0.38, -0.02), Daily(Plain, 0, 0)}},
        {DeclaredTransfers, Domestic, {Flow(Count, 9, 2), Flow(Count, 16, 3), Flow(Count, 60000, 14000)}},
        {MarketValueAndProduct, Markets, {Daily(Close, 32, 0), Drift(Count, 235000, 1500)}},
        {MajorPlayers, Domestic, {Flow(Volume, 0, 0.1)}},
        {Revenue, Domestic, {Drift(UsualVolume, 600, 70)}},
        {InnerOuterVolume, Traded | Indices, {Flow(Volume, 0.46, -0.06), Flow(Volume, 0.46, 0.06)}},
        {InnerOuterAverage, Traded, {Daily(TradeSize, 1, -0.08), Daily(TradeSize, 1, 0.08)}},
        {OpeningOrders, Markets, {Flow(Lots, 0.11, 0.012), Flow(Lots, 0.11, -0.012)}},
        {Orders, Markets | Contracts, {Flow(Lots, ORDERED_PER_TRADED, 0.06), Flow(Lots, ORDERED_PER_TRADED, -0.06), Flow(Lots, 1, 0)}},
        {AverageOrders, Markets | Contracts, {Daily(TradeSize, ORDER_SIZE, 0.08), Daily(TradeSize, ORDER_SIZE, -0.08)}},
        {AverageTrade, Traded | Markets, {Daily(TradeSize, 1, 0.1)}},
        {Breadth, Indices, {Flow(Members, 0.45, 0.16), Flow(Members, 0.45, -0.16)}},
        {LimitBreadth, Indices, {Flow(Members, 0.025, 0.009), Flow(Members, 0.02, -0.007)}},
        {UpDownVolume, Traded | Indices, {Flow(Volume, 0.47, 0.16), Flow(Volume, 0.47, -0.16)}},
        {MoneyFlow, Companies | OtherIndices, {Daily(Share, 1, 0.1)}},
        {RealOrderRatio, Domestic, {Daily(Plain, 48, 4), Daily(Plain, 48, -4)}},
        {OpenInterest, Contracts, {Arrive(UsualVolume, 0.95, 0.06)}},
        {RetailIndicator, Domestic, {Drift(Plain, 24, 3), Drift(Plain, 24, 3)}},
        {Strength, Domestic, {Drift(Plain, 0, 6), Drift(Plain, 0, 6)}},
        {Volatility, Contracts | Warrants, {Arrive(Volatile, 1, 0.14)}},
        {VolumePutCall, Contracts, {Daily(Plain, 100, -9)}},
        {OpenInterestPutCall, Contracts, {Arrive(Plain, 100, 12)}},
        {EconomicFigure, All, {Drift(OfKey, 1, 0.02)}},
        {Commodity, All, {Drift(OfKey, 1, 0.08)}},
        {ForeignFutures, All, {Drift(OfKey, 1, 0.03)}},
        {RawMaterial, All, {Drift(OfKey, 1, 0.05)}},
        {TradedValue, Traded | Indices, {Flow(Dollars, 1, 0)}},
        {BreadthAndVolume, Indices, {Flow(Members, 0.45, 0.16), Flow(Members, 0.45, -0.16), Flow(Volume, 0.47, 0.16), Flow(Volume, 0.47, -0.16)}},
        {MarginUse, Domestic, {Drift(Plain, 14, 2.2)}},
        {BuyersAndSellers, Shares, {Flow(Count, 480, -70), Flow(Count, 480, 70)}},
        {LargeTraders, Contracts, largest(0.6)},
        {SpecificTraders, Contracts, largest(0.45)},
        // the sum of ForeignContracts, TrustContracts and DealerContracts
        {InstitutionContracts, Contracts, traded(0)},
        {ForeignContracts, Contracts, traded(0.4)},
        {TrustContracts, Contracts, traded(0.02)},
        {DealerContracts, Contracts, traded(0.1)},
        // the sum of ForeignOpenInterest, TrustOpenInterest and DealerOpenInterest
        {InstitutionOpenInterest, Contracts, held(0)},
        {ForeignOpenInterest, Contracts, held(0.35)},
        {TrustOpenInterest, Contracts, held(0.15)},
        {DealerOpenInterest, Contracts, held(0.08)},
        {ControllerPower, Domestic, {Daily(Plain, 50, 8), Daily(Plain, 50, -8), Daily(Plain, 35, 5)}},
        {Distribution, Domestic, {Flow(Volume, 0.5, -0.07), Flow(Volume, 0.5, 0.07)}},
        {RetailNet, Domestic, net, NetFromHoldings},
        {RealTraderNet, Domestic, net, NetFromHoldings},
        {ControllerNet, Domestic, net, NetFromHoldings},
        {BuyingByParty, Domestic, parties(0.02)},
        {SellingByParty, Domestic, parties(-0.02)},
        // the cost of one share; the chart shows that of a lot
        {ControllerCost, Shares, {Drift(Close, 0.001, 0.00002)}},
        {VolatilityIndex, Contracts | Markets, {Arrive(Volatile, 100, 14)}},
        {Lending, Domestic, {Drift(UsualVolume, 4, 0.5), Flow(Volume, 0.02, 0.005), FLOW_THAT_FOLLOWS}, LentAndReturned},
        {LendingSales, Domestic, {Drift(UsualVolume, 1.2, 0.2), Flow(Volume, 0.01, 0.003), FLOW_THAT_FOLLOWS}, SoldAndChange},
        {WarrantsInCirculation, Warrants, {Drift(Count, 2400, 500)}},
        {WarrantCirculationRatio, Warrants, {Drift(Plain, 24, 5)}},
        {VolumePerTrade, Traded | Markets, {Flow(Lots, 1, 0), Flow(Trades, 1, -0.08), LEVEL_THAT_FOLLOWS}, VolumeOfOneTrade},
        {DayTrades, Domestic, {Flow(Volume, 0.32, 0.05), Daily(Plain, 32, 5)}},
        // amounts of money in thousands of dollars
        {DayTradeAmounts, Domestic, {Flow(Dollars, 32e-5, -2e-6), Flow(Dollars, 32e-5, 2e-6), FLOW_THAT_FOLLOWS}, Difference},
        {HoldersBySize, Shares, {LEVEL_THAT_FOLLOWS, LEVEL_THAT_FOLLOWS, Drift(Plain, 1, 0.04)}},
    };
}
// clang-format on

const Recipe* FindRecipe(int dataType)
{
    // Built on first use, once even with several threads, and not changed afterwards, so pointers
    // into it stay valid.
    static const std::vector<Recipe> recipes = MakeRecipes();
    const auto found = std::ranges::find(recipes, dataType, &Recipe::type);
    return found == recipes.end() ? nullptr : &*found;
}

std::vector<int> PartsOf(int dataType)
{
    using namespace DataType;
    switch (dataType) {
    case Institutions: return {ForeignInvestors, InvestmentTrusts, Dealers};
    case InstitutionContracts: return {ForeignContracts, TrustContracts, DealerContracts};
    case InstitutionOpenInterest: return {ForeignOpenInterest, TrustOpenInterest, DealerOpenInterest};
    default: return {};
    }
}

// The seed of a series' waves. Series about the same thing share a seed, so that they rise and fall together.
std::uint64_t WaveSeed(int dataType, const Subject& subject)
{
    using namespace DataType;
    switch (dataType) {
    // BreadthAndVolume repeats the recipes of Breadth and UpDownVolume, so with one seed its
    // values equal theirs.
    case BreadthAndVolume:
    case UpDownVolume: return WaveSeed(DataType::Breadth, subject);
    case MarginUse: return WaveSeed(Margin, subject);
    case VolumePerTrade: return WaveSeed(AverageTrade, subject);
    case WarrantCirculationRatio: return WaveSeed(WarrantsInCirculation, subject);
    case Volatility:
    case VolatilityIndex:
    case VolumePutCall:
    // The ID is left out, so all symbols share the wave of a type.
    case OpenInterestPutCall: return CRandom(subject.seed, dataType).Next();
    // Leaves out the key, which holds the range of lots: all ranges need the same wave to add up
    // to the whole.
    case HoldersBySize: return CRandom(subject.seed, dataType, subject.attr.id).Next();
    case EconomicFigure:
    case Commodity:
    case ForeignFutures:
    // These belong to the key, not to the symbol beside which they are drawn.
    case RawMaterial: return CRandom(subject.seed, dataType, subject.key).Next();
    default: return CRandom(subject.seed, dataType, subject.key, subject.attr.id).Next();
    }
}

double IssuedLotsOf(const Subject& subject)
{
    // A lot is 1000 shares. The lower bound keeps holdings plausible beside the volume: with
    // 5,000,000 shares and an average volume of 200, 50 * 200 = 10000 replaces 5000.
    return std::max(subject.profile.shares / 1000, 50.0 * subject.attr.averageVolume);
}

double BaseOf(Base base, const Subject& subject, const VELHistData& bar)
{
    const BaseAttr& attr = subject.attr;
    const double busyness = bar.volume / std::max(1, attr.averageVolume);
    const auto usualShare = attr.numbers.find(Field::AverageTurnoverShare);
    switch (base) {
    case OfKey: return UsualFigure(subject.key);
    case Close: return bar.close / PriceScale(attr);
    case TradeSize: return subject.past.usualLots / std::max(1.0, subject.past.usualTrades);
    case Volatile: return attr.type == SymbolType::Stock ? WARRANT_VOLATILITY : INDEX_VOLATILITY;
    // The share grows with the root of the volume: four times the usual volume doubles it. If the
    // attributes have no usual share, 0.02 is taken.
    case Share: return std::sqrt(busyness) * (usualShare == attr.numbers.end() ? 0.02 : usualShare->second);
    case Volume: return bar.volume;
    case Lots: return busyness * subject.past.usualLots;
    case Trades: return busyness * subject.past.usualTrades;
    case UsualVolume: return attr.averageVolume;
    case IssuedLots: return IssuedLotsOf(subject);
    case Dollars: return DollarsOf(attr, Lot::Board, (bar.high + bar.low) / 2, 1) * bar.volume;
    case Members: return MemberCountOf(subject.profile);
    default: return 1;
    }
}

Values CookDay(const Recipe& recipe, std::uint64_t seed, const Subject& subject, const VELHistData& bar,
               int closeBefore)
{
    constexpr double ARRIVAL_DAYS = 40;
    constexpr double HIGHEST_WAVE = 2.5;
    const int day = DayNumberOf(bar.date);
    // The day's change relative to its range, from -1.6 to 1.6: up 5 in a range of 10 gives 0.8.
    // The change itself is in the divisor for days that open with a gap, and the 1 for days
    // without any movement.
    const double mood =
        1.6 * (bar.close - closeBefore) / std::max({1, bar.high - bar.low, std::abs(bar.close - closeBefore)});
    // 0 on the first traded day and 1 from 40 days away, so an Arriving value closes in on its
    // level: 20 days away, half its wave is left.
    const double nearness = std::min(1.0, std::abs(day - DayNumberOf(subject.past.firstDate)) / ARRIVAL_DAYS);

    Values values{};
    for (std::size_t i = 0; i < recipe.values.size(); ++i) {
        const Value& value = recipe.values[i];
        const std::size_t own = recipe.finish == NetFromHoldings ? 0 : i;  // a holding and its percentage move together
        // Values that follow the price share one wave, or opposite swings would not cancel. The
        // others take a wave by their index: a slow one, with a faster ripple from the inverted
        // seed.
        double wave = value.kind <= Value::Flowing
                          ? 0.8 * mood + 0.5 * SmoothNoise(seed, day / 2.0)
                          : 0.9 * SmoothNoise(seed + own, day / 70.0) + 0.25 * SmoothNoise(~seed + own, day / 4.0);
        wave = std::clamp(wave, -HIGHEST_WAVE, HIGHEST_WAVE) * (value.kind == Value::Arriving ? nearness : 1);
        const double amount = BaseOf(value.base, subject, bar) * (value.level + value.swing * wave);
        values[i] = value.base >= Count ? std::round(amount) : amount;
    }
    return values;
}

// The holders who own as many lots as the range in `subject.key` says: their number, their lots, and their percentage
// of all lots. `smallness`: what small holders own, as a multiple of the usual.
Values HoldersBetween(const Subject& subject, double smallness)
{
    constexpr int OPEN_END = 9999;
    const int from = std::max(0, ToInt(subject.key));
    const int to = std::max(from, ToInt(subject.key.substr(subject.key.find(',') + 1)));
    // The part of all lots in holdings below `lots`: with a smallness of 1, it is 0 at 0, about
    // 0.276 at 1000, and 1 from 9999. Because shares are differences on this one curve,
    // neighbouring ranges add up to the whole.
    const auto ownedBelow = [&](int lots) { return lots >= OPEN_END ? 1 : 0.04 * std::log1p(lots) * smallness; };
    const double share = ownedBelow(to) - ownedBelow(from);
    const double lots = std::round(share * IssuedLotsOf(subject));
    // Divides by a typical holding, the geometric mean of the bounds: for 100 to 200 it is about
    // 141.8, so 1418 lots have 10 holders. The added 0.1 avoids a division by 0 for ranges from 0.
    return {std::ceil(lots / std::sqrt((from + 0.1) * (to + 1.0))), lots, 100 * share};
}

}  // namespace

unsigned AudienceOf(const BaseAttr& attr)
{
    switch (attr.type) {
    case SymbolType::Stock:
        return attr.subType == SubType::Common ? Audience::Companies
               : attr.subType == SubType::Fund ? Audience::Funds
                                               : Audience::Warrants;
    case SymbolType::MarketIndex: return Audience::Markets;
    case SymbolType::Index:
    case SymbolType::QuantityIndex:
    case SymbolType::ForeignIndex: return Audience::OtherIndices;
    case SymbolType::Futures: return Audience::Futures;
    case SymbolType::Option: return Audience::Options;
    case SymbolType::EmergingStock:
    case SymbolType::ForeignStock: return Audience::Foreign;
    case SymbolType::Rate: return Audience::Rates;
    default: return 0;
    }
}

int RecipeKind(int dataType, const BaseAttr& attr)
{
    const Recipe* recipe = FindRecipe(dataType);
    // 0 for an unknown type as well as for a symbol outside the audience.
    return recipe && (recipe->audience & AudienceOf(attr)) ? static_cast<int>(recipe->values.size()) : 0;
}

std::vector<TAData> Cook(int dataType, const Subject& subject, const SharedSeries<VELHistData>& days)
{
    const Recipe& recipe = *FindRecipe(dataType);
    const std::uint64_t seed = WaveSeed(dataType, subject);
    std::vector<TAData> records;
    records.reserve(days.size());
    for (int i = 0; i < days.size(); ++i) {
        Values values = CookDay(recipe, seed, subject, days[i], i > 0 ? days[i - 1].close : days[i].open);
        // Until here values[2] is a wave around 1, which HoldersBetween takes as its smallness;
        // the real values replace it.
        if (dataType == DataType::HoldersBySize)
            values = HoldersBetween(subject, values[2]);
        // On the first day a copy of the day stands for the day before, so changes come out as 0;
        // it must be a copy because `finish` writes to `values` while reading it. From the day
        // before, finishing functions read just values that they leave as made up, so a finished
        // record will do.
        if (recipe.finish)
            recipe.finish(values, i > 0 ? records.back().values : Values(values));
        records.push_back({days[i].date, values});
    }

    for (const int part : PartsOf(dataType)) {
        // A part gives one finished record for each day in the same order, so records match by
        // position. The percentages of Institutions thus lie around 38 + 2.9 + 0.7 = 41.6.
        for (auto sum = records.begin(); const TAData& record : Cook(part, subject, days)) {
            std::ranges::transform(sum->values, record.values, sum->values.begin(), std::plus());
            ++sum;
        }
    }
    return records;
}

void JoinPeriod(int dataType, TAData& period, const TAData& day)
{
    const Recipe* recipe = FindRecipe(dataType);
    period.date = day.date;
    for (std::size_t i = 0; i < day.values.size(); ++i) {
        // Flows of 5 and 7 become 12, levels of 38 and 38.1 become 38.1. Without a recipe, and for
        // values beyond it, the last day counts. Days must come in order of date, since the newest
        // one sets the date and the levels.
        const bool flows = recipe && i < recipe->values.size() && recipe->values[i].kind == Value::Flowing;
        period.values[i] = day.values[i] + (flows ? period.values[i] : 0);
    }
}
