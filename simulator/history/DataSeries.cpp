#include "simulator/history/DataSeries.h"

#include "simulator/history/Recipes.h"
#include "simulator/market/PriceModel.h"
#include "simulator/market/TradingHours.h"

#include <algorithm>

namespace {

// Returns a value that compares a contract with its underlying, such as the basis. Nothing for all other data types.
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

// Joins the records of days into one for each longer bar. It bears the date of the bar's last day.
std::vector<TAData> ByPeriod(int dataType, const std::vector<TAData>& days, const SharedSeries<VELHistData>& bars)
{
    std::vector<TAData> periods(bars.size());
    auto day = days.begin();
    for (int i = 0; i < bars.size(); ++i) {
        for (; day != days.end() && day->date <= bars[i].date; ++day)
            JoinPeriod(dataType, periods[i], *day);
    }
    return periods;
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
    const SharedAttr attr = instrument.ShareAttr();
    if (const int kind = RecipeKind(dataType, *attr))
        return kind;
    if (dataType == DataType::ComparedSymbol)
        return 4;
    return attr->lastTradingDate != 0 && Compare(dataType, *attr, 1, 1, 1, attr->lastTradingDate) ? 1 : 0;
}

std::vector<TAData> CDataSeries::Records(const CInstrument& instrument, int dataType, BarLength length,
                                         const CString& key) const
{
    if (dataType == DataType::ComparedSymbol)
        return ComparedSymbol(length, key);
    const SharedAttr attr = instrument.ShareAttr();
    if (RecipeKind(dataType, *attr) == 0)
        return KindOf(instrument, dataType) > 0 ? AgainstUnderlying(instrument, dataType, length)
                                                : std::vector<TAData>();

    const std::vector<TAData> days =
        Cook(dataType, {*attr, *instrument.ShareProfile(), instrument.GetPast(), m_seed, key},
             m_past.Bars(instrument, {BarLength::Day}));
    return length.unit == BarLength::Day ? days : ByPeriod(dataType, days, m_past.Bars(instrument, length));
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
