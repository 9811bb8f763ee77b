/*
 * Defines the columns of each report and their order, and relates account kinds to markets. Each
 * column array pairs fields with the resource numbers of their captions, and `definitions` ties
 * every array to one market and side, from where GetReportDefinition hands it out by reference.
 * IsAccountOf decides whether an account belongs to a market, with the code from GetMarketCode,
 * and MarketOfAccount asks it for one market after another. All the data is constant, so the
 * functions can be called in any order.
 */
#include "trade/reports/ReportColumns.h"

#include "protocol/broker/TradeCodes.h"

namespace {

// Numbers of the captions. Two fields can share one, as Price and FillPrice share IDS_PRICE, and a
// field can have different captions in different reports.
constexpr UINT IDS_ORDER_NO = 51001;      // 委託書號
constexpr UINT IDS_TIME = 51003;          // 時間
constexpr UINT IDS_CHANGE_TIME = 51004;   // 異動時間
constexpr UINT IDS_PRODUCT = 51005;       // 商品
constexpr UINT IDS_KIND = 51006;          // 類別
constexpr UINT IDS_PRICE = 51007;         // 價格
constexpr UINT IDS_AVERAGE = 51008;       // 均價
constexpr UINT IDS_ORDERED = 51011;       // 原委託
constexpr UINT IDS_FILLED = 51012;        // 成交
constexpr UINT IDS_QUANTITY = 51013;      // 數量
constexpr UINT IDS_CONTRACTS = 51014;     // 口數
constexpr UINT IDS_CANCELLED = 51016;     // 取消
constexpr UINT IDS_STATUS = 51017;        // 狀態
constexpr UINT IDS_AMOUNT = 51018;        // 價金
constexpr UINT IDS_FEE = 51019;           // 手續費
constexpr UINT IDS_TAX = 51020;           // 交易稅
constexpr UINT IDS_EXCHANGE = 51021;      // 市場
constexpr UINT IDS_CURRENCY = 51022;      // 幣別
constexpr UINT IDS_LONG_LIVED = 51023;    // 長效單
constexpr UINT IDS_SOURCE = 51024;        // 來源
constexpr UINT IDS_SESSION = 51025;       // 盤別
constexpr UINT IDS_DETAIL = 51027;        // 詳細
constexpr UINT IDS_OFFSET = 51028;        // 倉別
constexpr UINT IDS_TRADE_DATE = 51029;    // 交易日期
constexpr UINT IDS_MARKET_MAKER = 51030;  // 推薦券商
constexpr UINT IDS_OPEN = 51031;          // 有效數量
constexpr UINT IDS_CONDITION = 51032;     // 委託條件
constexpr UINT IDS_SHARES = 51036;        // 股數
constexpr UINT IDS_ORDER_TIME = 51103;    // 委託時間
constexpr UINT IDS_TRADE_KIND = 51165;    // 交易類別
constexpr UINT IDS_STOCK_NAME = 51166;    // 股票名稱
constexpr UINT IDS_SETTLEMENT = 37521;    // 交割幣別

using enum ReportField;

// Tick and Buttons give no number, so their captionId stays 0. A line inserted here shifts the
// item numbers of all columns after it.
constexpr ReportColumn AuthStockReportFields[] = {
    {OrderNo, IDS_ORDER_NO},
    {Session, IDS_SESSION},
    {Tick},
    {Buttons},
    {Product, IDS_PRODUCT},
    {Kind, IDS_KIND},
    {Condition, IDS_CONDITION},
    {Price, IDS_PRICE},
    {Ordered, IDS_ORDERED},
    {Open, IDS_OPEN},
    {Filled, IDS_FILLED},
    {Average, IDS_AVERAGE},
    {Status, IDS_STATUS},
    {Time, IDS_TIME},
    {Cancelled, IDS_CANCELLED},
    {ChangeTime, IDS_CHANGE_TIME},
    {TradeDate, IDS_TRADE_DATE},
    {Source, IDS_SOURCE},
    {MarketMaker, IDS_MARKET_MAKER},
    {Detail, IDS_DETAIL},
};

// The same sequence as for stocks, but without Session, Condition and MarketMaker. Item numbers
// therefore differ between the reports: Price is 7 there and 5 here.
constexpr ReportColumn AuthFutOptReportFields[] = {
    {OrderNo, IDS_ORDER_NO},
    {Tick},
    {Buttons},
    {Product, IDS_PRODUCT},
    {Kind, IDS_KIND},
    {Price, IDS_PRICE},
    {Ordered, IDS_ORDERED},
    {Open, IDS_OPEN},
    {Filled, IDS_FILLED},
    {Average, IDS_AVERAGE},
    {Status, IDS_STATUS},
    {Time, IDS_TIME},
    {Cancelled, IDS_CANCELLED},
    {ChangeTime, IDS_CHANGE_TIME},
    {TradeDate, IDS_TRADE_DATE},
    {Source, IDS_SOURCE},
    {Detail, IDS_DETAIL},
};

// Time, Kind and Product have other captions here than in the two order reports above, though the
// fields are the same.
constexpr ReportColumn AuthOverseasReportFields[] = {
    {Tick},
    {Buttons},
    {Time, IDS_ORDER_TIME},
    {OrderNo, IDS_ORDER_NO},
    {Kind, IDS_TRADE_KIND},
    {ExchangeName, IDS_EXCHANGE},
    {Product, IDS_STOCK_NAME},
    {Ordered, IDS_ORDERED},
    {Price, IDS_PRICE},
    {Currency, IDS_CURRENCY},
    {Settlement, IDS_SETTLEMENT},
    {Filled, IDS_FILLED},
    {Cancelled, IDS_CANCELLED},
    {Average, IDS_AVERAGE},
    {Source, IDS_SOURCE},
    {Status, IDS_STATUS},
    {LongLived, IDS_LONG_LIVED},
};

constexpr ReportColumn MatchStockReportFields[] = {
    {OrderNo, IDS_ORDER_NO}, {Session, IDS_SESSION},       {Product, IDS_PRODUCT}, {Kind, IDS_KIND},
    {FillPrice, IDS_PRICE},  {FillQuantity, IDS_QUANTITY}, {Time, IDS_TIME},       {Amount, IDS_AMOUNT},
};

// FillQuantity is captioned as contracts here, as a plain quantity for stocks and as shares for
// overseas fills.
constexpr ReportColumn MatchFutOptReportFields[] = {
    {OrderNo, IDS_ORDER_NO}, {Product, IDS_PRODUCT},        {Offset, IDS_OFFSET}, {Kind, IDS_KIND},
    {FillPrice, IDS_PRICE},  {FillQuantity, IDS_CONTRACTS}, {Time, IDS_TIME},     {Currency, IDS_CURRENCY},
};

constexpr ReportColumn MatchOverseasReportFields[] = {
    {OrderNo, IDS_ORDER_NO}, {Amount, IDS_AMOUNT},         {Product, IDS_STOCK_NAME}, {Kind, IDS_TRADE_KIND},
    {FillPrice, IDS_PRICE},  {FillQuantity, IDS_SHARES},   {Time, IDS_TIME},          {Fee, IDS_FEE},
    {Tax, IDS_TAX},          {ExchangeName, IDS_EXCHANGE}, {Currency, IDS_CURRENCY},  {Settlement, IDS_SETTLEMENT},
    {Source, IDS_SOURCE},
};

// Must have an entry for each pair of market and side, as GetReportDefinition counts on finding
// one. The spans refer to the arrays above, which exist as long as the program runs.
constexpr ReportDefinition definitions[] = {
    {ReportMarket::Stock, ReportSide::Orders, AuthStockReportFields},
    {ReportMarket::Stock, ReportSide::Fills, MatchStockReportFields},
    {ReportMarket::FutOpt, ReportSide::Orders, AuthFutOptReportFields},
    {ReportMarket::FutOpt, ReportSide::Fills, MatchFutOptReportFields},
    {ReportMarket::Overseas, ReportSide::Orders, AuthOverseasReportFields},
    {ReportMarket::Overseas, ReportSide::Fills, MatchOverseasReportFields},
};

}  // namespace

bool IsAccountOf(ReportMarket market, int accountKind)
{
    constexpr int ofAllMarkets = 0;
    // Stock is the only market with two account kinds of its own: Securities, which is its code,
    // and Emerging.
    return accountKind == ofAllMarkets || accountKind == GetMarketCode(market)
           || (accountKind == AccountKind::Emerging && market == ReportMarket::Stock);
}

std::optional<ReportMarket> MarketOfAccount(int accountKind)
{
    // The order of reportMarkets decides when several markets match: kind 0 belongs to all three,
    // so the result is Stock.
    for (const ReportMarket market : reportMarkets) {
        if (IsAccountOf(market, accountKind))
            return market;
    }
    // No market knows this kind, so callers must be ready for an empty result.
    return std::nullopt;
}

int GetMarketCode(ReportMarket market)
{
    if (market == ReportMarket::Stock)
        return AccountKind::Securities;
    // Any market other than Stock and FutOpt ends up as SubBrokerage, so a new market needs its
    // own case here.
    return market == ReportMarket::FutOpt ? AccountKind::Futures : AccountKind::SubBrokerage;
}

const ReportDefinition& GetReportDefinition(ReportMarket market, ReportSide side)
{
    // The result of the search is dereferenced without a comparison with the end, which requires
    // that `definitions` covers every pair. The reference stays valid for good.
    return *std::ranges::find_if(definitions,
                                 [&](const auto& report) { return report.market == market && report.side == side; });
}
