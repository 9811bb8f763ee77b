/*
 * Holds the catalogue of real-time indicators: one table tells where each gets its figures and how
 * they are combined, another which indicators a symbol type is offered, in order. An indicator's
 * number links the two tables, the resource texts and the saved settings, so it has to stay the
 * same. A caller usually resolves a wanted number for a symbol first and then looks up its
 * definition. Definitions are returned as copies that may be adapted to the symbol, while names,
 * legends and number formats are worked out on request.
 */
#include "panes/tick/chart/IndicatorCatalog.h"

#include "modules/records/StockAttr.h"
#include "platform/resources/Resources.h"
#include "platform/settings/RegConfig.h"
#include "protocol/feed/SymbolTypes.h"

namespace {

// The indicator's number is added to a base: the name of indicator 5 is text 43305.
constexpr UINT IDS_NAME_BASE = 43300;
constexpr UINT IDS_LEGEND_BASE = 23100;
constexpr UINT IDS_CONTRACTS_LEGEND_BASE = 46310;
constexpr UINT IDS_HUNDRED_MILLION = 39174;      // 億
constexpr UINT IDS_TEN_THOUSAND = 39175;         // 萬
constexpr UINT IDS_SHEETS = 39176;               // 張
constexpr UINT IDS_CONTRACTS = 39177;            // 口
constexpr UINT IDS_COMPANIES = 39178;            // 家
constexpr UINT IDS_ORDERS = 39179;               // 筆
constexpr UINT IDS_TEN_THOUSAND_SHEETS = 39180;  // 萬張
constexpr UINT IDS_TEN_THOUSAND_ORDERS = 39181;  // 萬筆
constexpr UINT IDS_PERCENT = 39182;              // %

constexpr const char* SETTINGS_SECTION = "Ind";
// Indicators with higher numbers use their name as the legend, so text numbers above 23150 are not
// loaded as legends.
constexpr int LAST_LEGEND = 50;
// Only indicators 1 and 2 have a legend of their own for symbols that are counted in contracts.
constexpr int LAST_CONTRACTS_LEGEND = 2;

using namespace Field;
using enum IndicatorUnit;
using enum IndicatorDef::Form;
using enum IndicatorDef::Positive;
using enum IndicatorFigure::Rule;
using Unit = IndicatorUnit;
using Source = IndicatorSource;
using Figure = IndicatorFigure;

// The order of the figures matters: Ratio shows the share of the first in the sum of both, and
// Difference subtracts the second from the first.
constexpr Source SIDE_VOLUMES{TickSeries::MinuteStatistics, {OuterVolume, InnerVolume}, Unit::Volume};
// Each figure is a quotient, the volume per trade: 600 at the ask in 20 trades gives 30.
constexpr Source SIDE_AVERAGES{
    SIDE_VOLUMES.series, {Figure{OuterVolume, Per, TradesAtAsk}, {InnerVolume, Per, TradesAtBid}}, VolumeEach};
constexpr Source SIDE_COMPANIES{TickSeries::StocksAtBidAsk, {StocksAtAsk, StocksAtBid}, Companies};
constexpr Source SIDE_AMOUNTS{TickSeries::AmountsAtBidAsk, {OuterVolume, InnerVolume}, Amount};
constexpr Source MOVE_VOLUMES{TickSeries::MinuteStatistics, {AdvancingTurnover, DecliningTurnover}, Unit::Volume};
constexpr Source MOVE_COMPANIES{TickSeries::Breadth, {Advancing, Declining}, Companies};
constexpr Source MOVE_AMOUNTS{TickSeries::BreadthTurnover, {AdvancingTurnover, DecliningTurnover}, Amount};
constexpr Source LIMIT_COMPANIES{TickSeries::Breadth, {AtLimitUp, AtLimitDown}, Companies};
// The third figure is drawn by ThreeLines only. Ratio and Difference work with the first two, so
// the same source serves all these forms.
constexpr Source ORDER_VOLUMES{TickSeries::Orders, {BuyOrderVolume, SellOrderVolume, TradedVolume}, Unit::Volume};
constexpr Source ORDER_COUNTS{TickSeries::Orders, {BuyOrderCount, SellOrderCount, TradeCount}, Orders};
constexpr Source ORDER_AVERAGES{TickSeries::Orders,
                                {Figure{BuyOrderVolume, Per, BuyOrderCount},
                                 {SellOrderVolume, Per, SellOrderCount},
                                 {TradedVolume, Per, TradeCount}},
                                VolumeEach};
// Traded volume comes second here, so that Difference yields the buy orders minus what was traded:
// 500 and 300 give 200.
constexpr Source BUYING_AND_TRADED{TickSeries::Orders, {BuyOrderVolume, TradedVolume}, Unit::Volume};
constexpr Source SELLING_AND_TRADED{TickSeries::Orders, {SellOrderVolume, TradedVolume}, Unit::Volume};
constexpr Source BASIS{TickSeries::MinuteStatistics, {MinuteBasis}, Plain};
// The second figure is the whole that the first is a part of, worked out from the percentage: 50
// with a share of 20 gives 250. Share then divides the first by it, which leads back to 20
// percent.
constexpr Source FUND_FLOW{
    TickSeries::MinuteStatistics, {MinuteTotalVolume, {MinuteTotalVolume, WholeOfPercent, TurnoverShare}}, Amount};

// The book series passed in this way are read with the same two fields, so one function serves the
// total, effective and weighted books.
constexpr Source BookVolumes(int series)
{
    return {series, {BookBidVolume, BookAskVolume}, Unit::Volume};
}

constexpr Source BookAmounts(int series)
{
    return {series, {BookBidAmount, BookAskAmount}, Amount};
}

constexpr Source OptionValue(int field, Unit unit)
{
    return {TickSeries::OptionValues, {field}, unit};
}

// clang-format off
constexpr IndicatorDef INDICATORS[] = {
    {1, SIDE_VOLUMES, TwoLines},                                  {2, SIDE_VOLUMES, Ratio},
    {3, SIDE_AVERAGES, TwoLines},                                 {4, SIDE_AVERAGES, Ratio},
    {5, BookVolumes(TickSeries::BookTotals), TwoLines},           {6, BookVolumes(TickSeries::BookTotals), Ratio},
    {7, MOVE_VOLUMES, TwoLines},                                  {8, MOVE_VOLUMES, Ratio},
    {9, SIDE_COMPANIES, TwoLines},                                {10, SIDE_COMPANIES, Ratio},
    {11, SIDE_AMOUNTS, TwoLines},                                 {12, SIDE_AMOUNTS, Ratio},
    {13, ORDER_VOLUMES, ThreeLines},                              {14, ORDER_VOLUMES, Ratio},
    {15, ORDER_VOLUMES, Difference, Second},
    {17, ORDER_AVERAGES, ThreeLines},                             {18, ORDER_AVERAGES, Ratio},
    {19, BookAmounts(TickSeries::BookTotals), TwoLines},          {20, BookAmounts(TickSeries::BookTotals), Ratio},
    {23, BookVolumes(TickSeries::EffectiveBookTotals), TwoLines}, {24, BookVolumes(TickSeries::EffectiveBookTotals), Ratio},
    {25, BookAmounts(TickSeries::EffectiveBookTotals), TwoLines}, {26, BookAmounts(TickSeries::EffectiveBookTotals), Ratio},
    {27, BookVolumes(TickSeries::WeightedBookTotals), TwoLines},  {28, BookVolumes(TickSeries::WeightedBookTotals), Ratio},
    {29, BookAmounts(TickSeries::WeightedBookTotals), TwoLines},  {30, BookAmounts(TickSeries::WeightedBookTotals), Ratio},
    {31, MOVE_COMPANIES, TwoLines},                               {32, MOVE_COMPANIES, Ratio},
    {33, LIMIT_COMPANIES, TwoLines},
    {34, MOVE_AMOUNTS, TwoLines},                                 {35, MOVE_AMOUNTS, Ratio},
    {36, FUND_FLOW, Share},
    {37, BASIS, OneLine},                                         {63, BASIS, Negated},
    {38, ORDER_VOLUMES, TwoLines},                                {39, ORDER_VOLUMES, Ratio, Both},
    {40, ORDER_VOLUMES, Difference, First},
    {41, ORDER_COUNTS, TwoLines},       
    {45, ORDER_COUNTS, ThreeLines},
    {42, ORDER_AVERAGES, TwoLines},                               {43, ORDER_AVERAGES, Ratio, Both},
    {47, SIDE_AVERAGES, TwoLines},                                {48, SIDE_AVERAGES, Ratio},
    {49, BookVolumes(TickSeries::BookTotals), TwoLines},          {50, BookVolumes(TickSeries::BookTotals), Ratio},
    {44, OptionValue(Field::IntrinsicValue, Plain), OneLine},
    {51, OptionValue(Delta, Fine), OneLine},                      {52, OptionValue(Gamma, Fine), OneLine},
    {53, OptionValue(Theta, Fine), OneLine},                      {54, OptionValue(Vega, Fine), OneLine},
    {56, OptionValue(ImpliedVolatility, Percent), OneLine},       {57, OptionValue(TheoreticalPrice, Plain), OneLine},
    {58, OptionValue(Rho, Fine), OneLine},                        {60, OptionValue(StrikeRatio, Percent), OneLine},
    {61, OptionValue(ImpliedStrikeRatio, Percent), OneLine},      {62, OptionValue(TimeValue, Plain), OneLine},
    {55, {TickSeries::OptionStatistics, {Volatility}, Percent}, OneLine},
    {59, {TickSeries::OptionStatistics, {VolumePutCall}, Plain}, OneLine},
    {64, {TickSeries::VolatilityIndex, {VolatilityIndex}, Plain}, OneLine},
    {65, BUYING_AND_TRADED, Difference},                          {66, SELLING_AND_TRADED, Difference},
    {67, BUYING_AND_TRADED, Difference},                          {68, SELLING_AND_TRADED, Difference},
};

// The first number of a list is the default for its type, so reordering a list changes what users
// see who have chosen nothing. Each number must also be in INDICATORS, or it would count as valid
// while FindIndicator returns nothing. Some numbers, such as 3 and 47, share source and form but
// have separate names, so they can't replace each other here. A type that is missing here is
// offered no indicators.
const std::map<int, std::vector<int>> OFFERED_BY_TYPE{
    {SymbolType::Stock,         {1, 2, 3, 4, 5, 6, 7, 8}},
    {SymbolType::MarketIndex,   {9, 10, 11, 12, 13, 14, 15, 45, 17, 18, 5, 6, 19, 20, 23, 24, 25, 26, 27, 28, 29, 30, 31, 32,
                                 33, 34, 35, 7, 8, 65, 66}},
    {SymbolType::Index,         {9, 10, 11, 12, 5, 6, 19, 20, 23, 24, 25, 26, 27, 28, 29, 30, 31, 32, 33, 34, 35, 36, 7, 8}},
    {SymbolType::OrderIndex,    {9, 10, 11, 12, 31, 32, 33, 34, 35, 7, 8}},
    {SymbolType::Futures,       {1, 2, 47, 48, 49, 50, 7, 8, 37, 63, 38, 39, 40, 41, 42, 43, 64, 67, 68}},
    {SymbolType::Option,        {1, 2, 47, 48, 49, 50, 7, 8, 38, 39, 40, 41, 42, 43, 44, 62, 55, 60, 57, 51, 52, 53, 54, 58,
                                 56, 61, 59, 64, 67, 68}},
    {SymbolType::QuantityIndex, {13, 14, 15, 45, 17, 18, 31, 32, 34, 35, 7, 8}},
    {SymbolType::EmergingStock, {7, 8}},
    {SymbolType::DerivativesIndex, {1, 2, 3, 4, 5, 6, 7, 8, 37, 63, 38, 39, 40, 41, 42, 43}},
    {SymbolType::ForeignIndex,  {9, 10, 11, 12, 31, 32, 33, 34, 35, 7, 8}},
    {10,                        {64}},
    {13,                        {37, 63, 7, 8}},
};
// Replaces the list for futures; it lacks the indicators that read book and order series.
const std::vector<int> OFFERED_FOR_FOREIGN_FUTURES{1, 2, 47, 48, 7, 8, 37, 63};
// clang-format on

bool CountsContracts(const CStockAttr& symbol)
{
    // Decides on the word for the volume unit and on the legends of indicators 1 and 2.
    return symbol.GetSymbolType() == SymbolType::Futures || symbol.GetSymbolType() == SymbolType::Option;
}

bool IsForeignFutures(const CStockAttr& symbol)
{
    // Both ends belong to the range. The sub-type counts only together with the type Futures.
    constexpr int FIRST_SUB_TYPE = 301, LAST_SUB_TYPE = 304;
    return symbol.GetSymbolType() == SymbolType::Futures && symbol.GetSubType() >= FIRST_SUB_TYPE
           && symbol.GetSubType() <= LAST_SUB_TYPE;
}

}  // namespace

std::optional<IndicatorDef> FindIndicator(int id, const CStockAttr& symbol)
{
    // Searches from the start because the table is not sorted by number: 63 stands next to 37, and
    // 45 comes before 42.
    const auto found = std::ranges::find(INDICATORS, id, &IndicatorDef::id);
    if (found == std::end(INDICATORS))
        return std::nullopt;
    // The change of unit below must affect only this copy. Indicator 7 thus has the unit Amount
    // for an index and keeps Volume for a stock.
    IndicatorDef indicator = *found;
    // An index has no volume of its own: the series has its members' turnover, which is money.
    if (symbol.IsIndex() && indicator.source.figures[0].field == AdvancingTurnover)
        indicator.source.unit = Amount;
    return indicator;
}

std::vector<int> GetOfferedIndicators(const CStockAttr& symbol)
{
    // Must come before the search by type, which would find the longer list for all futures.
    if (IsForeignFutures(symbol))
        return OFFERED_FOR_FOREIGN_FUTURES;
    const auto found = OFFERED_BY_TYPE.find(symbol.GetSymbolType());
    return found == OFFERED_BY_TYPE.end() ? std::vector<int>() : found->second;
}

bool IsIndicatorValid(int id, const CStockAttr& symbol)
{
    // The answer depends on the symbol: 44 is valid for an option but not for a stock.
    return std::ranges::count(GetOfferedIndicators(symbol), id) > 0;
}

int GetDefaultIndicator(const CStockAttr& symbol)
{
    const std::vector<int> offered = GetOfferedIndicators(symbol);
    // 0 is not the number of an indicator and means that nothing is offered. A stock gets 1, a
    // market index 9.
    return offered.empty() ? 0 : offered.front();
}

bool HasIndicatorData(const CStockAttr& symbol)
{
    // The list for this type is never empty, so it can't tell whether there is data; the sub-type
    // decides.
    if (symbol.GetSymbolType() == SymbolType::ForeignIndex)
        return IsIndexWithBreadth(symbol.GetSymbolType(), symbol.GetSubType());
    // A derivatives index has a list too, and still the answer is no. The result can therefore be
    // false although GetDefaultIndicator returns a number.
    return symbol.GetSymbolType() != SymbolType::DerivativesIndex && GetDefaultIndicator(symbol) != 0;
}

int ResolveIndicator(int wanted, const CStockAttr& symbol)
{
    // The wanted indicator comes first, then the one remembered for the symbol's type, then the
    // default. If 44 is wanted for a stock and nothing is remembered, the result is 1. It is 0 for
    // a type without a list.
    if (IsIndicatorValid(wanted, symbol))
        return wanted;
    const int remembered = CRegConfig().Load(SETTINGS_SECTION, std::to_string(symbol.GetSymbolType()), 0);
    // The remembered number is checked again because it is saved by type alone: 64, chosen for one
    // futures symbol, is not offered for foreign futures. The 0 for a missing setting is on no
    // list and so leads to the default.
    return IsIndicatorValid(remembered, symbol) ? remembered : GetDefaultIndicator(symbol);
}

void RememberIndicator(int id, const CStockAttr& symbol)
{
    // The number is saved unchecked, and one entry serves all symbols of the type.
    // ResolveIndicator does the check after loading.
    CRegConfig().Save(SETTINGS_SECTION, std::to_string(symbol.GetSymbolType()), id);
}

CString GetIndicatorName(int id)
{
    return LoadString(IDS_NAME_BASE + id);
}

std::vector<CString> GetLegendNames(const IndicatorDef& indicator, const CStockAttr& symbol)
{
    const int id = indicator.id;
    // Indicator 1 has legend text 46311 for futures and 23101 for a stock.
    const UINT base =
        id <= LAST_CONTRACTS_LEGEND && CountsContracts(symbol) ? IDS_CONTRACTS_LEGEND_BASE : IDS_LEGEND_BASE;
    const CString names = id <= LAST_LEGEND ? LoadString(base + id) : CString();
    // A text holds the names of several lines, separated by '|'. The indicator's name stands in
    // both for a number above LAST_LEGEND and for an empty legend text.
    return Split(names.empty() ? GetIndicatorName(id) : names, '|');
}

IndicatorFormat GetIndicatorFormat(IndicatorUnit unit, const CStockAttr& symbol)
{
    // For units made here, the last member is always one more than the decimals; the formats
    // written out in braces below leave it at its default.
    const auto format = [](double size, int decimals, UINT word) {
        return IndicatorFormat{size, decimals, LoadString(word), decimals + 1};
    };
    const UINT lots = CountsContracts(symbol) ? IDS_CONTRACTS : IDS_SHEETS;
    // Figures of most indices are shown in units of 10,000 with two decimals, so 25,000 orders
    // read 2.50. A quantity index is left out and gets whole numbers like a single symbol.
    const bool isLarge = symbol.IsIndex() && symbol.GetSymbolType() != SymbolType::QuantityIndex;
    switch (unit) {
    case Unit::Volume: return isLarge ? format(1e4, 2, IDS_TEN_THOUSAND_SHEETS) : format(1, 0, lots);
    case Orders: return isLarge ? format(1e4, 2, IDS_TEN_THOUSAND_ORDERS) : format(1, 0, IDS_ORDERS);
    case Companies: return format(1, 0, IDS_COMPANIES);
    case Amount:
        // Amounts arrive in units of 10,000. A quantity index shows them as they are; elsewhere
        // 10,000 of them make one hundred million, so 25,000 becomes 2.50.
        return symbol.GetSymbolType() == SymbolType::QuantityIndex ? format(1, 0, IDS_TEN_THOUSAND)
                                                                   : format(1e4, 2, IDS_HUNDRED_MILLION);
    // Averages keep two decimals even though volumes of a single symbol have none, because a
    // quotient such as 7 / 2 is seldom whole.
    case VolumeEach: return format(1, 2, lots);
    case Percent: return {1, 2, LoadString(IDS_PERCENT)};
    case FinePercent: return {1, 4, LoadString(IDS_PERCENT)};
    // Fine values get four decimals, so that 0.0123 does not shrink to 0.01. Like the plain values
    // of the default case, they have no unit word.
    case Fine: return {1, 4};
    default: return {1, 2};
    }
}
