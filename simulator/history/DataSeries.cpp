#include "simulator/history/DataSeries.h"

#include "simulator/market/PriceModel.h"
#include "simulator/market/TradingHours.h"

#include <algorithm>

namespace {

// What a made-up value is a multiple of. Counts are rounded.
enum Base { Plain, Count, Volume, UsualVolume, Close, Dollars, Members };

// base * (level + swing * wave). Flows change daily, lean on the day's move and share one wave
// within a record, so that opposite swings keep their sum. Stocks drift over weeks, each by itself.
struct Value {
    Base base;
    double level;
    double swing;
    bool isFlow;
};

constexpr Value Flow(Base base, double level, double swing)
{
    return {base, level, swing, true};
}

constexpr Value Stock(Base base, double level, double swing)
{
    return {base, level, swing, false};
}

struct Recipe {
    int type;
    std::vector<Value> values;
};

const std::vector<Recipe>& Recipes()
{
    using namespace DataType;
    const std::vector<Value> traded = {Flow(Volume, 0.3, 0.03), Flow(Volume, 0.3, -0.03)};
    const std::vector<Value> held = {Stock(UsualVolume, 0.3, 0.05), Stock(UsualVolume, 0.3, 0.05)};
    const std::vector<Value> largest = {Stock(UsualVolume, 0.6, 0.04), Stock(UsualVolume, 0.6, 0.04),
                                        Stock(UsualVolume, 0.35, 0.03), Stock(UsualVolume, 0.35, 0.03)};
    const std::vector<Value> net = {Flow(Volume, 0, 0.05), Stock(UsualVolume, 0, 0.8)};
    const std::vector<Value> parties = {Flow(Volume, 0.4, 0.04), Flow(Volume, 0.35, -0.02), Flow(Volume, 0.25, -0.02)};
    // clang-format off
    static const std::vector<Recipe> recipes = {
        {Margin, {Stock(UsualVolume, 1.6, 0.25), Stock(UsualVolume, 0.08, 0.018), Stock(Plain, 5, 1.1), Flow(Volume, 0.006, 0.0015)}},
        {ForeignInvestors, {Flow(Volume, 0, 0.12), Stock(UsualVolume, 160, 3), Stock(Plain, 38, 0.8)}},
        {InvestmentTrusts, {Flow(Volume, 0, 0.03), Stock(UsualVolume, 12, 1), Stock(Plain, 2.8, 0.25)}},
        {Dealers, {Flow(Volume, 0, 0.015), Stock(UsualVolume, 3, 0.3), Stock(Plain, 0.7, 0.08)}},
        {Institutions, {Flow(Volume, 0, 0.14), Stock(UsualVolume, 175, 3.5), Stock(Plain, 41.5, 0.9)}},
        {InstitutionShare, {Flow(Plain, 0.38, 0.05), Flow(Plain, 0.38, -0.05), Flow(Plain, 0, 0)}},
        {DeclaredTransfers, {Flow(Count, 9, 2), Flow(Count, 16, 3), Flow(Count, 60000, 14000)}},
        {MarketValueAndProduct, {Stock(Close, 32, 0), Stock(Count, 235000, 1500)}},
        {MajorPlayers, {Flow(Volume, 0, 0.1)}},
        {Revenue, {Stock(UsualVolume, 600, 70)}},
        {InnerOuterVolume, {Flow(Volume, 0.5, -0.06), Flow(Volume, 0.5, 0.06)}},
        {InnerOuterAverage, {Flow(Plain, 4, 0.6), Flow(Plain, 4, 0.6)}},
        {OpeningOrders, {Flow(Volume, 0.5, 0.07), Flow(Volume, 0.5, -0.07)}},
        {Orders, {Flow(Volume, 2.1, 0.12), Flow(Volume, 2.1, -0.12), Flow(Volume, 1, 0)}},
        {AverageOrders, {Flow(Plain, 5, 0.5), Flow(Plain, 5, -0.5)}},
        {AverageTrade, {Flow(Plain, 4, 0.5)}},
        {Breadth, {Flow(Members, 0.45, 0.12), Flow(Members, 0.45, -0.12)}},
        {LimitBreadth, {Flow(Members, 0.04, 0.011), Flow(Members, 0.035, -0.01)}},
        {UpDownVolume, {Flow(Volume, 0.47, 0.13), Flow(Volume, 0.47, -0.13)}},
        {MoneyFlow, {Stock(Plain, 0.08, 0.015)}},
        {RealOrderRatio, {Flow(Plain, 48, 4), Flow(Plain, 48, -4)}},
        {OpenInterest, {Stock(UsualVolume, 0.95, 0.06)}},
        {RetailIndicator, {Stock(Plain, 24, 3), Stock(Plain, 24, 3)}},
        {Strength, {Stock(Plain, 0, 6), Stock(Plain, 0, 6)}},
        {Volatility, {Stock(Plain, 0.18, 0.025)}},
        {VolumePutCall, {Flow(Plain, 100, 9)}},
        {OpenInterestPutCall, {Stock(Plain, 110, 14)}},
        {EconomicFigure, {Stock(Plain, 102, 2)}},
        {Commodity, {Stock(Plain, 78, 6)}},
        {ForeignFutures, {Stock(Plain, 5400, 160)}},
        {TradedValue, {Flow(Dollars, 1, 0)}},
        {BreadthAndVolume, {Flow(Members, 0.45, 0.12), Flow(Members, 0.45, -0.12), Flow(Volume, 0.47, 0.13), Flow(Volume, 0.47, -0.13)}},
        {MarginUse, {Stock(Plain, 14, 2.5)}},
        {BuyersAndSellers, {Flow(Count, 480, -70), Flow(Count, 480, 70)}},
        {RawMaterial, {Stock(Plain, 9200, 450)}},
        {LargeTraders, largest},
        {SpecificTraders, largest},
        {InstitutionContracts, traded},
        {ForeignContracts, traded},
        {TrustContracts, traded},
        {DealerContracts, traded},
        {InstitutionOpenInterest, held},
        {ForeignOpenInterest, held},
        {TrustOpenInterest, held},
        {DealerOpenInterest, held},
        {ControllerPower, {Flow(Plain, 50, 8), Flow(Plain, 50, -8), Flow(Plain, 35, 5)}},
        {Distribution, {Flow(Volume, 0.5, -0.07), Flow(Volume, 0.5, 0.07)}},
        {RetailNet, net},
        {RealTraderNet, net},
        {ControllerNet, net},
        {BuyingByParty, parties},
        {SellingByParty, parties},
        {ControllerCost, {Stock(Close, 0.001, 0.00002)}},  // the chart multiplies by the lot
        {VolatilityIndex, {Stock(Plain, 19, 2.8)}},
        {Lending, {Stock(UsualVolume, 4, 0.5), Flow(Volume, 0.04, 0.01), Flow(Volume, 0.04, 0.01)}},
        {LendingSales, {Stock(UsualVolume, 1.2, 0.2), Flow(Volume, 0.02, 0.005), Flow(Volume, 0, 0.012)}},
        {WarrantsInCirculation, {Stock(Count, 2400, 500)}},
        {WarrantCirculationRatio, {Stock(Plain, 24, 5)}},
        {VolumePerTrade, {Flow(Volume, 1, 0), Flow(Volume, 0.25, 0.02), Flow(Plain, 4, -0.32)}},
        {DayTrades, {Flow(Volume, 0.32, 0.05), Flow(Plain, 32, 5)}},
        {DayTradeAmounts, {Flow(Dollars, 32e-5, 2e-6), Flow(Dollars, 32e-5, -2e-6), Flow(Dollars, 0, 4e-6)}},  // thousands
        {HoldersBySize, {Stock(Count, 1500, 40), Stock(UsualVolume, 220, 4), Stock(Plain, 52, 1)}},
    };
    // clang-format on
    return recipes;
}

const Recipe* FindRecipe(int dataType)
{
    const auto found = std::ranges::find(Recipes(), dataType, &Recipe::type);
    return found == Recipes().end() ? nullptr : &*found;
}

// The value of a series that compares a contract with its underlying; nothing for any other series.
std::optional<double> Compare(int dataType, const BaseAttr& attr, double units, double price, double underlying,
                              int date)
{
    if (dataType == DataType::Basis)
        return attr.type == SymbolType::Futures ? std::optional(underlying - price) : std::nullopt;
    if (attr.strike == 0)
        return std::nullopt;

    const OptionTerms terms = TermsAt(attr, underlying, date, STOCKS_CLOSE);
    const OptionValues values = ValueOption(terms);
    switch (dataType) {
    case DataType::IntrinsicValue: return IntrinsicValue(terms) * units;
    case DataType::TimeValue: return price - IntrinsicValue(terms) * units;
    case DataType::Delta: return values.delta * units;
    case DataType::Gamma: return values.gamma * units;
    case DataType::Theta: return values.theta * units;
    case DataType::Vega: return values.vega * units;
    case DataType::Rho: return values.rho * units;
    case DataType::TheoreticalPrice: return values.price * units;
    case DataType::StrikeRatio:
    case DataType::ImpliedStrikeRatio: return values.exerciseChance;
    case DataType::ImpliedVolatility: return terms.volatility;
    case DataType::BidImpliedVolatility: return terms.volatility * 0.99;
    case DataType::AskImpliedVolatility: return terms.volatility * 1.01;
    default: return std::nullopt;
    }
}

double BaseOf(Base base, const BaseAttr& attr, const Profile& profile, const VELHistData& bar)
{
    switch (base) {
    case Volume: return bar.volume;
    case UsualVolume: return attr.averageVolume;
    case Close: return bar.close / PriceScale(attr);
    case Dollars: return DollarsOf(attr, Lot::Board, (bar.high + bar.low) / 2, 1) * bar.volume;
    case Members: return std::max<double>(10, static_cast<double>(profile.memberIds.size()));
    default: return 1;
    }
}

TAData Cook(const Recipe& recipe, std::uint64_t seed, const BaseAttr& attr, const Profile& profile,
            const VELHistData& bar)
{
    const int day = DayNumberOf(bar.date);
    const double mood = 1.6 * (bar.close - bar.open) / std::max(1, bar.high - bar.low);
    TAData record{bar.date};
    for (std::size_t i = 0; i < recipe.values.size(); ++i) {
        const Value& value = recipe.values[i];
        const double wave = value.isFlow
                                ? 0.6 * mood + 0.7 * SmoothNoise(seed, day / 2.0)
                                : 0.9 * SmoothNoise(seed + i, day / 70.0) + 0.25 * SmoothNoise(~seed + i, day / 6.0);
        const double amount = BaseOf(value.base, attr, profile, bar) * (value.level + value.swing * wave);
        record.values[i] = value.base == Plain || value.base == Close ? amount : std::round(amount);
    }
    return record;
}

}  // namespace

CDataSeries::CDataSeries(const CInstrumentTable& table, const CPastDays& past, std::uint64_t seed)
    : m_table(table)
    , m_past(past)
    , m_seed(seed)
{
}

int CDataSeries::KindOf(const CInstrument& instrument, int dataType) const
{
    if (const Recipe* recipe = FindRecipe(dataType))
        return static_cast<int>(recipe->values.size());
    if (dataType == DataType::ComparedSymbol)
        return 4;
    const SharedAttr attr = instrument.ShareAttr();
    return attr->lastTradingDate != 0 && Compare(dataType, *attr, 1, 1, 1, attr->lastTradingDate) ? 1 : 0;
}

std::vector<TAData> CDataSeries::Records(const CInstrument& instrument, int dataType, BarLength length,
                                         const CString& key) const
{
    if (dataType == DataType::ComparedSymbol)
        return ComparedSymbol(length, key);
    const Recipe* recipe = FindRecipe(dataType);
    if (!recipe)
        return AgainstUnderlying(instrument, dataType, length);

    const SharedAttr attr = instrument.ShareAttr();
    const auto profile = instrument.ShareProfile();
    const bool isOfTheWorld = dataType == DataType::EconomicFigure || dataType == DataType::Commodity
                              || dataType == DataType::ForeignFutures || dataType == DataType::RawMaterial;
    const std::uint64_t seed = CRandom(m_seed, dataType, key, isOfTheWorld ? CString() : attr->id).Next();
    std::vector<TAData> records;
    for (const VELHistData& bar : m_past.Bars(instrument, length))
        records.push_back(Cook(*recipe, seed, *attr, *profile, bar));
    return records;
}

std::vector<TAData> CDataSeries::ComparedSymbol(BarLength length, const CString& key) const
{
    const CInstrument* other = m_table.Find(key.substr(0, key.find(',')));
    if (!other)
        return {};
    const double scale = PriceScale(*other->ShareAttr());
    std::vector<TAData> records;
    for (const VELHistData& bar : m_past.Bars(*other, length))
        records.push_back({bar.date, {bar.close / scale, bar.open / scale, bar.high / scale, bar.low / scale}});
    return records;
}

std::vector<TAData> CDataSeries::AgainstUnderlying(const CInstrument& instrument, int dataType, BarLength length) const
{
    const SharedAttr attr = instrument.ShareAttr();
    const auto profile = instrument.ShareProfile();
    const CInstrument& underlying = m_past.UnderlyingOf(instrument);
    const SharedSeries<VELHistData> days = m_past.Bars(underlying, {BarLength::Day});
    const double underlyingScale = PriceScale(*underlying.ShareAttr());
    const double units = profile->pricing == Pricing::Warrant ? profile->shares : 1;

    std::vector<TAData> records;
    for (const VELHistData& bar : m_past.Bars(instrument, length)) {
        const auto day = std::ranges::lower_bound(days, bar.date, {}, &VELHistData::date);
        if (day == days.end())
            break;
        if (const auto value =
                Compare(dataType, *attr, units, bar.close / PriceScale(*attr), day->close / underlyingScale, bar.date))
            records.push_back({bar.date, {*value}});
    }
    return records;
}
