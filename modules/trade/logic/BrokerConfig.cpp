// What CDealMgr tells about a broker.
#include "modules/quotes/Directory.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_TRADE_FAILED = 21120;       // 交易服務發生錯誤
constexpr UINT IDS_TRADE_BAD_REQUEST = 21121;  // 交易要求的內容不正確
constexpr UINT IDS_TRADE_NOT_OFFERED = 21122;  // 券商未提供此項服務
constexpr UINT IDS_TRADE_NO_LINE = 21123;      // 無法連線至券商主機
constexpr UINT IDS_REPORT_ACCEPTED = 21150;    // 委託成功
constexpr UINT IDS_REPORT_REFUSED = 21151;     // 委託失敗
constexpr UINT IDS_REPORT_CHANGED = 21152;     // 改單成功
constexpr UINT IDS_REPORT_CANCELLED = 21153;   // 刪單成功
constexpr UINT IDS_REPORT_FILLED = 21154;      // 成交
constexpr UINT IDS_SOURCE_TOUCH = 21155;       // 觸價單
constexpr UINT IDS_TAIWAN_DOLLAR = 21156;      // 新台幣

int TradeTypeOfExchange(int exchange)
{
    switch (exchange) {
    case Exchange::Taiwan: return NyT_TT::WholeLots;
    case Exchange::Emerging: return NyT_TT::Emerging;
    case Exchange::TaiwanFutures: return NyT_TT::Futures;
    default: return NyT_TT::SubBrokerage;
    }
}

}  // namespace

BOOL CDealMgr::XferErrorCode(int code, CString& text)
{
    switch (code) {
    case TradeError::Failed: text = LoadString(IDS_TRADE_FAILED); return TRUE;
    case TradeError::BadRequest: text = LoadString(IDS_TRADE_BAD_REQUEST); return TRUE;
    case TradeError::NotOffered: text = LoadString(IDS_TRADE_NOT_OFFERED); return TRUE;
    case TradeError::NoConnection: text = LoadString(IDS_TRADE_NO_LINE); return TRUE;
    default: return FALSE;
    }
}

const ITSConfig& CDealMgr::GetConfigObject(cstr tsid) const
{
    static const ITSConfig none;
    const ITSObject* service = GetTSObject(tsid);
    return service ? service->GetConfig() : none;
}

int CDealMgr::GetAccountSupportTrade(cstr tsid) const
{
    int bits = 0;
    for (const AccInfo& account : GetAccounts(tsid))
        bits |= account.supportTrade;
    return bits;
}

std::vector<CMarketInfo> CDealMgr::GetSupportMarket(cstr tsid) const
{
    std::vector<CMarketInfo> markets;
    for (const ExchangeInfo& exchange : NyDGetExch()) {
        if (std::ranges::count(GetConfigObject(tsid).markets, exchange.suffix) > 0)
            markets.push_back({exchange.suffix, exchange.name, exchange.number, TradeTypeOfExchange(exchange.number)});
    }
    return markets;
}

BOOL CDealMgr::IsSupportedTradeSymbolType(int symbolType)
{
    return symbolType == SymbolType::Stock || symbolType == SymbolType::Futures || symbolType == SymbolType::Option;
}

std::map<int, std::vector<CActReportInfo>> CDealMgr::GetActReportInfoList()
{
    using namespace ReportFlag;
    const std::vector<CActReportInfo> codes = {
        {ReportCode::Accepted, Order, LoadString(IDS_REPORT_ACCEPTED)},
        {ReportCode::RefusedLater, Order | Failed, LoadString(IDS_REPORT_REFUSED)},
        {ReportCode::Changed, Order | QuantityChange, LoadString(IDS_REPORT_CHANGED)},
        {ReportCode::Cancelled, Order | Cancel, LoadString(IDS_REPORT_CANCELLED)},
        {ReportCode::Filled, Fill, LoadString(IDS_REPORT_FILLED)},
    };
    return {{ReportKind::Securities, codes}, {ReportKind::Derivatives, codes}, {ReportKind::Emerging, codes}};
}

std::vector<CCurrencyInfo> CDealMgr::GetSupportCurrency()
{
    return {{"TWD", LoadString(IDS_TAIWAN_DOLLAR)}};
}

std::map<CString, CString> CDealMgr::GetSourceList()
{
    return {{"K", LoadString(IDS_SOURCE_TOUCH)}};
}
