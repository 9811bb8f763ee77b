/*
 * Looks up one broker's texts, codes and settings in the trade manager's tables, using m_tsid as
 * the key for each request. Most answers come from two small helpers, Find for maps and FindByCode
 * for lists. A missing entry is no error: depending on the method, the caller gets an empty
 * optional, a neutral number or the code itself as text. The Resolve methods and ApplyReportInfo
 * write the answers into the order that they are given.
 */
#include "trade/frame/ActReportConfig.h"

#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"

namespace {

// The result points into `map`, so pass a table that outlives its use and never a temporary one.
// Null if the key is missing.
template <class Map, class Key>
const typename Map::mapped_type* Find(const Map& map, const Key& key)
{
    const auto found = map.find(key);
    return found != map.end() ? &found->second : nullptr;
}

// Returns a copy of the first record with this code, so the caller doesn't depend on the list.
template <class Record>
std::optional<Record> FindByCode(const std::vector<Record>& records, cstr code)
{
    const auto found = std::ranges::find(records, code, &Record::code);
    return found != records.end() ? std::optional(*found) : std::nullopt;
}

// Only product ids with a dot have an exchange here. The order's own exchange code comes first;
// the id is used only if that is empty.
std::optional<CString> ExchangeCodeOf(const COrder& order)
{
    if (!order.prodId.Contains("."))
        return std::nullopt;
    return order.exchangeCode.empty() ? COrderUtil::MarketCodeOf(order.prodId) : order.exchangeCode;
}

}  // namespace

const CActReportConfig* GetActReportConfig(cstr tsid)
{
    // A std::map doesn't move its entries, so pointers handed out stay valid when other services
    // are added. try_emplace makes an object only at the first request.
    static std::map<CString, CActReportConfig> configurations;
    return tsid.empty() ? nullptr : &configurations.try_emplace(tsid, tsid).first->second;
}

bool CActReportConfig::ApplyReportInfo(int reportKind, COrder& order) const
{
    OrderReportData& report = order.report;
    // All three fields are set even if the code is unknown, so nothing of a former report remains.
    // The text is then the number with at least two digits: 7 gives "07", 123 stays "123".
    const CActReportInfo* info = FindReportInfo(reportKind, report.code);
    report.flags = info ? info->flags : 0;
    report.codeText = info ? info->text : CString(fmt::format("{:02}", report.code));
    report.link = info ? info->link : CString();
    return info != nullptr;
}

// Codes that the broker doesn't list count as visible.
int CActReportConfig::GetReportCodeShow(int reportKind, int code) const
{
    const CActReportInfo* info = FindReportInfo(reportKind, code);
    return info ? info->show : 1;
}

std::optional<CString> CActReportConfig::GetExtraConfig(Extra kind) const
{
    // The order must be that of Extra, whose value is the index: WebLogin is 7 and gives
    // "WebLoginPath". The key's text may differ from the enumerator's name.
    constexpr const char* keys[] = {"LoginDB",    "LoginConfirm", "TradeBar",       "QueryOrder",
                                    "MatchOrder", "Logout",       "KeloUSDownload", "WebLoginPath"};
    const CString* value = Find(DealMgr()->GetExtraConfig(m_tsid), keys[static_cast<int>(kind)]);
    return value ? std::optional(*value) : std::nullopt;
}

const std::map<CString, CString>& CActReportConfig::GetBrokerInfo() const
{
    return DealMgr()->GetBrokerInfo(m_tsid);
}

CString CActReportConfig::FormatDecimal(double value, int decimals)
{
    // The inner braces take the number of decimals: 3.14159 with 2 gives "3.14", with -1
    // "3.141590".
    return fmt::format("{:.{}f}", value, decimals < 0 ? 6 : decimals);
}

int CActReportConfig::GetTradeDefaultValue() const
{
    return DealMgr()->GetTradeDefaultSetting(m_tsid).value;
}

// Returns -1 for an unknown view and also for the fields that are texts.
int CActReportConfig::GetViewSettingValue(int key, ViewField field) const
{
    const ViewSetting* view = FindViewSetting(key);
    if (!view)
        return -1;
    switch (field) {
    case ViewField::Kind: return view->kind;
    case ViewField::Option: return view->option;
    case ViewField::Width: return view->width;
    case ViewField::Height: return view->height;
    default: return -1;
    }
}

CString CActReportConfig::GetViewSettingText(int key, ViewField field) const
{
    const ViewSetting* view = FindViewSetting(key);
    if (!view)
        return {};
    switch (field) {
    case ViewField::Address: return view->address;
    case ViewField::Parameter: return view->parameter;
    // The other fields are numbers and are converted: a width of 640 gives "640".
    default: return std::to_string(GetViewSettingValue(key, field));
    }
}

int CActReportConfig::GetReportCodeFlags(int reportKind, int code) const
{
    const CActReportInfo* info = FindReportInfo(reportKind, code);
    // 0 for an unknown code, the same as in ApplyReportInfo.
    return info ? info->flags : 0;
}

std::optional<CMarketInfo> CActReportConfig::GetMarketInfo(cstr code) const
{
    return FindByCode(DealMgr()->GetSupportMarket(m_tsid), code);
}

// Falls back to the code, so there is something to show for a currency that the broker doesn't
// list.
CString CActReportConfig::GetCurrencyName(cstr code) const
{
    const auto currency = FindByCode(DealMgr()->GetSupportCurrency(m_tsid), code);
    return currency ? currency->name : code;
}

std::optional<CString> CActReportConfig::GetSourceText(int kind, cstr code) const
{
    // Searches in two steps, first the table of this kind, then the code in it. Either may be
    // missing.
    const auto* sources = Find(DealMgr()->GetSourceList(m_tsid), kind);
    const CSourceInfo* source = sources ? Find(*sources, code) : nullptr;
    return source ? std::optional(source->text) : std::nullopt;
}

std::optional<CExchangeInfo> CActReportConfig::GetExchangeCodeName(cstr code) const
{
    return FindByCode(DealMgr()->GetSupportExchange(m_tsid), code);
}

// Fills the order's market fields from the broker's list of markets. The caller decides whether
// the trade type is replaced, too.
bool CActReportConfig::ResolveExchange(COrder& order, bool setsTradeType) const
{
    const std::optional<CString> code = ExchangeCodeOf(order);
    const std::optional<CMarketInfo> market = code ? GetMarketInfo(*code) : std::nullopt;
    // If the market is unknown, its code serves as the name; without a code the old name stays.
    // The number -1 marks the order as having no known market.
    if (!market) {
        order.exchangeName = code.value_or(order.exchangeName);
        order.marketNumber = -1;
        return false;
    }
    order.exchangeName = market->name;
    order.marketNumber = market->marketNumber;
    order.marketSubNumber = market->marketSubNumber;
    order.marketClass = market->marketClass;
    if (setsTradeType)
        order.tradeType = market->tradeType;
    return true;
}

// Sets only the name, and takes it from the list of exchanges instead of markets. An order without
// an exchange code stays unchanged. An unknown code becomes the name, but the result is false.
bool CActReportConfig::ResolveExchangeName(COrder& order) const
{
    const std::optional<CString> code = ExchangeCodeOf(order);
    if (!code)
        return false;
    const std::optional<CExchangeInfo> exchange = GetExchangeCodeName(*code);
    order.exchangeName = exchange ? exchange->name : *code;
    return exchange.has_value();
}

void CActReportConfig::ResolveCurrencyName(COrder& order) const
{
    order.currencyName = GetCurrencyName(order.currencyCode);
}

// The result points into the trade manager's table: use it at once and don't store it.
const CActReportInfo* CActReportConfig::FindReportInfo(int reportKind, int code) const
{
    const auto* infos = Find(DealMgr()->GetActReportInfoList(m_tsid), reportKind);
    if (!infos)
        return nullptr;
    const auto found = std::ranges::find(*infos, code, &CActReportInfo::code);
    return found != infos->end() ? &*found : nullptr;
}

const ViewSetting* CActReportConfig::FindViewSetting(int key) const
{
    return Find(DealMgr()->GetViewSetting(m_tsid), key);
}
