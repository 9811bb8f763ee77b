/*
 * Turns contracts on the index into orders, and works out the price, margin, profit and risk of
 * such orders. FindStrategyContract decides which ids count: the remaining days and AnalyseLegs
 * both go through it. AnalyseLegs combines the legs with the quote of the index and passes them to
 * the option engine, whose figures the Format functions turn into text. The free functions keep no
 * state of their own; they ask for quotes and contracts at each call. CHeldQuote ties a quote
 * subscription to the lifetime of an object.
 */
#include "trade/strategy/StrategyLegs.h"

#include "modules/quotes/Connection.h"
#include "modules/quotes/Directory.h"
#include "modules/records/OptionValues.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/resources/Resources.h"

#include <cmath>
#include <map>

namespace {

constexpr UINT IDS_UNLIMITED = 37351;  // 無限

constexpr const char* noValue = "--";
constexpr std::string_view indexOptionsCode = "TX", indexFuturesCodes[] = {"TX", "MX"};

}  // namespace

// The id is kept only if the hub accepts it. A non-empty m_id therefore means that there is a
// subscription to give back.
CHeldQuote::CHeldQuote(cstr id)
    : m_id(TradeHub()->AddPoolStockKey(id) ? id : CString())
{
}

// Empties `other`, so that the subscription is given back once and not by both objects.
CHeldQuote::CHeldQuote(CHeldQuote&& other) noexcept
    : m_id(std::exchange(other.m_id, {}))
{
}

CHeldQuote& CHeldQuote::operator=(CHeldQuote&& other) noexcept
{
    // `other` now holds the former subscription of this object, and gives it back when it is
    // destroyed.
    std::swap(m_id, other.m_id);
    return *this;
}

CHeldQuote::~CHeldQuote()
{
    if (!m_id.empty())
        TradeHub()->DelPoolStockKey(m_id);
}

const CStockKey* CHeldQuote::GetKey() const
{
    return TradeHub()->GetPoolStockKey(m_id);
}

double CHeldQuote::GetPrice(CString* text) const
{
    // Without a pooled key, the price is looked up by the id alone.
    const CStockKey* symbol = GetKey();
    return symbol ? CStockMgr2::GetPriceNow(*symbol, text) : CStockMgr2::GetPriceNow(m_id, text);
}

CString GetQuotedSymbol(WPARAM event, LPARAM notice)
{
    // The notice may be read as an NyDNotify only for this range of events, so the range is tested
    // before the cast.
    const bool isPrice = event >= NyDEvent::Sunrise && event <= NyDEvent::SymbolTickListChange;
    return isPrice && notice ? FromParam<const NyDNotify>(notice)->symbol : CString();
}

const CSymbolInfoFutOpt* FindStrategyContract(cstr id)
{
    const CFutOptSymbolArray &options = TradeHub()->arrOption(), &futures = TradeHub()->arrFutures();
    const CSymbolInfoFutOpt* contract = nullptr;
    // The series is looked up first, because its underlying code tells index contracts from
    // others. Options and futures have separate tables, and the futures table is searched only if
    // the id is no index option.
    if (const CStrikeMonth* series = options.GetStrikeMonth(id); series && series->underlyingCode == indexOptionsCode)
        contract = options.GetFutOptSymbolInfo(id);
    else if (series = futures.GetStrikeMonth(id);
             series && std::ranges::count(indexFuturesCodes, std::string_view(series->underlyingCode)))
        contract = futures.GetFutOptSymbolInfo(id);
    // A contract still counts on its last trading day, and is refused from the next day on.
    return contract && contract->lastTradingDate >= NyDGetServerDate() ? contract : nullptr;
}

COrder MakeLegOrder(const CSymbolInfoFutOpt& contract, char side, int volume)
{
    COrder order;
    order.dealType = contract.kind == SymbolType::Option ? NyT_DEAL::Options : NyT_DEAL::Futures;
    order.tradeType = COrderUtil::TradeTypeOf(order.dealType);
    order.prodId = contract.id;
    order.prodName = contract.name;
    order.bs = side;
    order.vol = volume;
    order.price = order.realPrice = CStockMgr2::GetPriceNow(contract.id);
    // Only futures take the default offset from the user's settings. Without settings or a
    // default, the order keeps the offset it was made with.
    if (const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
        settings && order.dealType == NyT_DEAL::Futures)
        order.offset = settings->safety.GetDefaultOffset().value_or(order.offset);
    return order;
}

int GetSignedVolume(const COrder& leg)
{
    return leg.bs == NyT_BS::Sell ? -leg.vol : leg.vol;
}

double GetLegPrice(const COrder& leg)
{
    return leg.priceType == NyT_PT::Limit ? leg.price : leg.realPrice;
}

bool HasPrice(const COrder& leg)
{
    const double price = GetLegPrice(leg);
    // A limit of 0 counts only while realPrice is above 0. For other price types both values are
    // realPrice, so 0 never counts there.
    return price > 0 || (price == 0 && leg.realPrice > 0);
}

std::vector<COrder> MergeLegs(const std::vector<COrder>& legs)
{
    std::vector<COrder> merged;
    // Maps contract and side to the index in `merged`. The keys only view the ids in `legs`, which
    // outlive the map. Indexes are used because push_back can move the elements.
    std::map<std::pair<std::string_view, char>, std::size_t> places;
    for (const COrder& leg : legs) {
        // Legs without a price are not merged: nobody would notice the missing price in an average.
        const auto [place, isNew] =
            HasPrice(leg) ? places.try_emplace({leg.prodId, leg.bs}, merged.size()) : std::pair(places.end(), true);
        if (isNew) {
            merged.push_back(leg);
            continue;
        }
        COrder& same = merged[place->second];
        // The average is weighted by volume, and needs the old volume, so the price comes before
        // the sum. For example, 1 at 100 and 3 at 200 give (100 + 600) / 4 = 175.
        same.price = (same.price * same.vol + leg.price * leg.vol) / (same.vol + leg.vol);
        same.vol += leg.vol;
    }
    return merged;
}

int GetRemainingDays(const COrder& leg)
{
    const CSymbolInfoFutOpt* contract = FindStrategyContract(leg.prodId);
    // 0 stands for the last trading day, and also for a contract that is expired or unknown.
    return contract ? DayNumberOf(contract->lastTradingDate) - DayNumberOf(NyDGetServerDate()) : 0;
}

double GetUnrealizedProfit(const COrder& leg)
{
    const SharedAttr contract = NyDGetBaseAttr(leg.prodId);
    // The negative volume of a sold leg turns the sign around: 2 sold at 100 and now at 80, with a
    // multiplier of 50, give (80 - 100) * -2 * 50 = 2000.
    return (leg.realPrice - leg.price) * GetSignedVolume(leg) * (contract ? contract->multiplier : 1);
}

int GetSmallestRemainingDays(std::span<const COrder> legs)
{
    // std::ranges::min must not be called on an empty range, hence the test.
    return legs.empty() ? 0 : GetRemainingDays(std::ranges::min(legs, {}, GetRemainingDays));
}

double EstimateMargin(std::span<const COrder> legs)
{
    double margin = 0;
    for (const COrder& leg : legs) {
        // Futures need a margin on both sides, options only when sold. A bought option adds
        // nothing.
        if (leg.dealType == NyT_DEAL::Futures)
            margin += DealMgr()->CalcGuaranteeMoneyFutures(leg.prodId, leg.vol);
        else if (leg.bs == NyT_BS::Sell)
            margin += DealMgr()->CalcGuaranteeMoneyOption(leg.prodId, leg.bs, GetLegPrice(leg), leg.vol);
    }
    return margin;
}

std::optional<OptionCalcEng::Analysis> AnalyseLegs(std::span<const COrder> legs, double ranges, int days)
{
    const auto index = CStockMgr2::GetNewStockKey(INDEX_OPTIONS_ID);
    if (!index)
        return std::nullopt;
    const double restOfToday = GetDaysToClose(*index);
    std::vector<OptionCalcEng::Item> items;
    for (const COrder& leg : legs) {
        const CSymbolInfoFutOpt* contract = FindStrategyContract(leg.prodId);
        // One leg that can't be calculated ends the whole analysis, since figures for the other
        // legs alone would misstate the strategy.
        if (!contract || !HasPrice(leg))
            return std::nullopt;
        items.push_back({leg.dealType == NyT_DEAL::Options, leg.bs != NyT_BS::Sell, GetLegPrice(leg), leg.vol,
                         contract->isCall, static_cast<double>(contract->strike), GetRemainingDays(leg) + restOfToday,
                         static_cast<double>(contract->moneyPerPoint)});
    }
    OptionCalcEng::COptionCalcEng engine;
    engine.Set_RisklessR(CStockMgr2::GetRisklessRData(*index));
    const double volatility = CStockMgr2::StkFieldDouble(*index, Field::VolatilityParameter) / 100;
    // `held`: for how many days the legs are held. If that is until they expire, the rest of today is included.
    const double held = days < GetSmallestRemainingDays(legs) ? days : days + restOfToday;
    // If the first leg expires in 5 days, `days` = 3 gives `held` = 3, while `days` = 5 gives 5
    // plus the rest of today.
    return engine.CalcStrategyStat(items, CStockMgr2::GetPriceNow(*index), {.historical = volatility}, ranges, held);
}

CString FormatRisk(const OptionCalcEng::StatData& stat, int decimals)
{
    return stat.isRiskUnlimited ? LoadString(IDS_UNLIMITED) : FormatFigure(stat.maxRisk, decimals);
}

CString FormatRewardToRisk(const OptionCalcEng::StatData& stat, int decimals)
{
    if (stat.isRiskUnlimited)
        return noValue;
    // Without any possible loss the ratio has no bound, and the test also avoids a division by 0.
    // A target of 300 at a risk of 100 gives 3.
    return stat.maxRisk > 0 ? FormatFigure(stat.profitTarget / stat.maxRisk, decimals) : LoadString(IDS_UNLIMITED);
}

CString FormatBreakEvens(std::span<const double> prices)
{
    std::vector<CString> texts;
    for (const double price : prices)
        texts.push_back(FormatFigure(price, 2));
    return texts.empty() ? noValue : Join(texts, ",");
}

CString FormatFigure(double value, int decimals)
{
    // Values that would round to 0 are replaced by 0, which drops their minus sign: -0.004 with 2
    // decimals gives 0.4 <= 0.5, so the text is "0.00".
    return fmt::format("{:.{}f}", std::abs(value) * std::pow(10, decimals) <= 0.5 ? 0 : value, decimals);
}
