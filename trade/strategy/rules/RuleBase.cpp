#include "trade/strategy/rules/RuleBase.h"

#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"

namespace {

// if the near month expires in fewer days than this, the program picks contracts of the next month
constexpr int rollDays = 7;

const CStrikeMonth* FindShortDatedSeries(const CStrikeMonth& monthly)
{
    const CStrikeMonth* last = nullptr;
    for (const CStrikeMonth& series : TradeHub()->arrOption()) {
        if (series.underlyingCode == monthly.underlyingCode && series.code != monthly.code && series.code != "TXON")
            last = &series;
    }
    return last;
}

// Counts only months that still trade: the ended one stays listed until the next trading day.
const COptSymbolList* MonthAt(const CStrikeMonth* series, int index)
{
    if (!series)
        return nullptr;
    const auto month = std::ranges::find_if(series->months, [&](const COptSymbolList& contracts) {
        return !COrderUtil::HasEnded(contracts.front().id) && index-- == 0;
    });
    return month != series->months.end() ? &*month : nullptr;
}

// Returns the first month that ends on this day or later.
const COptSymbolList* FindMonth(const CStrikeMonth& series, int earliestExpiry)
{
    const auto found = std::ranges::find_if(
        series.months, [&](const COptSymbolList& month) { return month.front().lastTradingDate >= earliestExpiry; });
    return found != series.months.end() ? &*found : nullptr;
}

// Returns the product's future for the first or second month. For short-dated options that is a weekly one, if it
// exists.
const CSymbolInfoFutOpt* FindFutures(cstr product, OptionMonth wanted)
{
    const CStrikeMonth* series = TradeHub()->arrFutures().LookupFromTargetID(product);
    int toSkip = wanted == OptionMonth::Next ? 1 : 0;
    for (int index = 0; const COptSymbolList* month = MonthAt(series, index); ++index) {
        if (month->front().subSeries.empty() != (wanted == OptionMonth::ShortDated) && toSkip-- == 0)
            return &month->front();
    }
    const COptSymbolList* nearest = MonthAt(series, 0);
    return nearest ? &nearest->front() : nullptr;
}

CHeldQuote HoldIndexFutures(OptionMonth month)
{
    const CSymbolInfoFutOpt* futures = FindFutures("FITXN*1.TF", month);
    return CHeldQuote(futures ? futures->id : CString());
}

// Returns the middle between bid and ask. At a daily limit only one of them exists, and that is returned.
std::optional<double> GetMiddlePrice(const CStockKey& futures)
{
    const Quote& quote = futures.GetQuote();
    const int bid = FindBestPrice(quote.bids), ask = FindBestPrice(quote.asks);
    if (bid != NO_VALUE && ask != NO_VALUE)
        return (futures.PriceToDouble(bid) + futures.PriceToDouble(ask)) / 2;
    if ((bid != NO_VALUE && bid == quote.limitUp) || (ask != NO_VALUE && ask == quote.limitDown))
        return futures.PriceToDouble(std::max(bid, ask));
    return std::nullopt;
}

}  // namespace

CRuleBase::CRuleBase()
    : m_series(INDEX_OPTIONS_ID)
    , m_nearFutures(HoldIndexFutures(OptionMonth::Near))
    , m_nextFutures(HoldIndexFutures(OptionMonth::Next))
{
}

StrategyChain CRuleBase::GetChain(OptionMonth month) const
{
    const CStrikeMonth* monthly = TradeHub()->arrOption().LookupFromTargetID(INDEX_OPTIONS_ID);
    if (!monthly)
        return {};
    const CStockKey* futures = GetFuturesKey(month);
    const COptSymbolList* first = month == OptionMonth::ShortDated ? MonthAt(FindShortDatedSeries(*monthly), 0)
                                  : futures ? FindMonth(*monthly, futures->GetBaseAttr().lastTradingDate)
                                            : nullptr;
    return {first, first ? FindMonth(*monthly, first->front().lastTradingDate + 1) : nullptr,
            FindFutures("FIMTX00.TF", month)};
}

std::optional<double> CRuleBase::GetSeriesLastPrice() const
{
    const CStockKey* symbol = m_series.GetKey();
    return symbol && symbol->GetQuote().last != NO_VALUE ? std::optional(m_series.GetPrice()) : std::nullopt;
}

std::optional<int> CRuleBase::GetAtTheMoneyStrike(OptionMonth month) const
{
    const auto price = GetFuturesKey(month) ? GetMiddlePrice(*GetFuturesKey(month)) : std::nullopt;
    const COptSymbolList* contracts = GetChain(month).nearMonth;
    if (!price || !contracts)
        return std::nullopt;
    return std::ranges::min_element(*contracts, {},
                                    [&](const CSymbolInfoFutOpt& c) { return std::abs(c.strike - *price); })
        ->strike;
}

// Returns the days until the options expire. Weekly options expire before the future used for their price, so their own
// date counts.
std::optional<int> CRuleBase::GetDaysToExpiry(OptionMonth month) const
{
    const COptSymbolList* weekly = month == OptionMonth::ShortDated ? GetChain(month).nearMonth : nullptr;
    if (weekly)
        return GetRemainingDays({.prodId = weekly->front().id});
    const int days = GetFuturesKey(month) ? GetFuturesKey(month)->GetField(Field::DaysToExpiry) : NO_VALUE;
    return days >= 0 ? std::optional(days) : std::nullopt;
}

std::optional<VolatilityView> CRuleBase::GetSuggestedVolatility()
{
    constexpr std::size_t viewColumn = 2, leastColumns = 4;
    const TextTable& table = CStockKey::GetInfoArray(InfoTable::StrategyMonths);
    if (table.empty() || table[0].size() < leastColumns)
        return std::nullopt;
    return ToInt(table[0][viewColumn]) != 0 ? VolatilityView::Falling : VolatilityView::Rising;
}

OptionMonth CRuleBase::ChooseQuickPickMonth() const
{
    return GetDaysToExpiry(OptionMonth::Near).value_or(rollDays) < rollDays ? OptionMonth::Next : OptionMonth::Near;
}

StrategySuggestion CRuleBase::Suggest(OptionMonth month, std::optional<MarketCategory> category,
                                      std::optional<VolatilityView> volatility) const
{
    const auto strike = GetAtTheMoneyStrike(month), days = GetDaysToExpiry(month);
    if (!category || !volatility || !strike || !days)
        return {};
    return SuggestStrategy(*GetChain(month).nearMonth, *strike, *category, *volatility, *days);
}

const CStockKey* CRuleBase::GetFuturesKey(OptionMonth month) const
{
    return (month == OptionMonth::Next ? m_nextFutures : m_nearFutures).GetKey();
}
