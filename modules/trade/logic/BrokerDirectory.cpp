/*
 * Answers questions about trade services from three sources: the live service object, the
 * configuration that this object carries, and the broker's XML file in the program's resources.
 * GetTSObject replaces an empty ID by the active one, and GetConfigObject and FileOf build on it,
 * so the queries treat IDs alike. FileOf reads a file at its first use and keeps it. A missing
 * service or entry ends in null, an empty result or a default, not in an error.
 */
#include "modules/trade/logic/BrokerDirectory.h"

#include "modules/log/Log.h"
#include "modules/quotes/Directory.h"
#include "modules/trade/logic/OrderUtil.h"
#include "platform/resources/Resources.h"

namespace {

// Returns a copy and never inserts the key. It uses the map's own order, so disposal notices are
// found whatever the case of the ID.
template <class Map>
std::optional<typename Map::mapped_type> ValueIn(const Map& map, const typename Map::key_type& key)
{
    const auto found = map.find(key);
    return found != map.end() ? std::optional(found->second) : std::nullopt;
}

int TradeTypeOfExchange(int exchange)
{
    switch (exchange) {
    case Exchange::Taiwan: return NyT_TT::WholeLots;
    case Exchange::Emerging: return NyT_TT::Emerging;
    case Exchange::TaiwanFutures: return NyT_TT::Futures;
    // Each exchange not named above counts as sub-brokerage, so a further domestic one needs its
    // own case.
    default: return NyT_TT::SubBrokerage;
    }
}

BrokerConfig LoadFileOf(cstr tsid)
{
    const Result<BrokerConfig> config = BrokerConfig::Parse(LoadRawResource(fmt::format("brokers/{}.xml", tsid)));
    if (config)
        return *config;
    // The caller keeps the empty configuration, so a bad file is logged once and not tried again.
    TradeLog().Error("No configuration for the trade service \"{}\": {}", tsid, config.error().detail);
    return {};
}

}  // namespace

// An index without a service returns FALSE and leaves the active service as it was.
BOOL CBrokerDirectory::SetActService(int index)
{
    const CString tsid = Index2TSID(index);
    if (!tsid.empty())
        m_activeTsid = tsid;
    return !tsid.empty();
}

CString CBrokerDirectory::Index2TSID(int index)
{
    NyTP_TSINFO info;
    NyTPGetTSInfo(index, info);
    return info.tsid;
}

ITSObject* CBrokerDirectory::GetTSObject(cstr tsid) const
{
    return NyTPGetTSObject(tsid.empty() ? m_activeTsid : tsid);
}

int CBrokerDirectory::TradeConnState(cstr tsid) const
{
    const ITSObject* service = GetTSObject(tsid);
    return service ? service->GetState() : ConnState::Out;
}

int CBrokerDirectory::TradeConnState(int index) const
{
    const CString tsid = Index2TSID(index);
    // The empty ID must be caught here: passed on, it would mean the active service and report
    // that one's state for an unknown index.
    return tsid.empty() ? ConnState::Out : TradeConnState(tsid);
}

std::vector<AccInfo> CBrokerDirectory::GetAccounts(cstr tsid) const
{
    const ITSObject* service = GetTSObject(tsid);
    return service ? service->GetAccounts() : std::vector<AccInfo>();
}

// Takes the first account that matches; the ID is compared without regard to case. If none
// matches, `account` stays untouched.
BOOL CBrokerDirectory::BuildRequestAccInfo(ITSObject* service, NyTP_ACCOUNT_INFO& account, cstr accountId, cstr source,
                                           int kind)
{
    if (!service)
        return FALSE;
    for (const AccInfo& known : service->GetAccounts()) {
        if (EqualsNoCase(known.accountId, accountId) && (kind == AccountKind::Any || kind == known.kind)) {
            account = known;
            // Set after the copy, which could otherwise overwrite it.
            account.source = source.empty() ? OrderSource::ByHand : source;
            return TRUE;
        }
    }
    return FALSE;
}

const ITSConfig& CBrokerDirectory::GetConfigObject(cstr tsid) const
{
    static const ITSConfig none;
    const ITSObject* service = GetTSObject(tsid);
    return service ? service->GetConfig() : none;
}

// Joins the bits of all accounts: one with 0x1 and one with 0x4 give 0x5. Without accounts the
// result is 0.
int CBrokerDirectory::GetAccountSupportTrade(cstr tsid) const
{
    int bits = 0;
    for (const AccInfo& account : GetAccounts(tsid))
        bits |= account.supportTrade;
    return bits;
}

std::vector<CMarketInfo> CBrokerDirectory::GetSupportMarket(cstr tsid) const
{
    std::vector<CMarketInfo> markets;
    // The result follows the order of the exchange list, not that of the service's markets. A
    // market whose suffix is not in that list is left out.
    for (const ExchangeInfo& exchange : NyDGetExch()) {
        if (std::ranges::count(GetConfigObject(tsid).markets, exchange.suffix) > 0)
            markets.push_back({exchange.suffix, exchange.name, exchange.number, TradeTypeOfExchange(exchange.number)});
    }
    return markets;
}

std::pair<int, int> CBrokerDirectory::GetPwdSetting(cstr tsid) const
{
    return {GetConfigObject(tsid).shortestPassword, GetConfigObject(tsid).longestPassword};
}

BOOL CBrokerDirectory::IsTradeSimType(SimQuestion question) const
{
    return question == SimQuestion::StockPricesCanChange ? FileOf({}).changesStockPrices : FileOf({}).isSimulation;
}

BOOL CBrokerDirectory::IsSupportedTradeSymbolType(cstr tsid, int symbolType) const
{
    return std::ranges::count(FileOf(tsid).symbolTypes, symbolType) > 0;
}

TradeBarSetting CBrokerDirectory::GetTradeBarSetting(cstr tsid, int dealType) const
{
    return ValueIn(FileOf(tsid).tradeBars, dealType).value_or(TradeBarSetting());
}

std::vector<int> CBrokerDirectory::GetTradeBarSeq(cstr tsid) const
{
    const std::vector<int>& order = FileOf(tsid).tradeBarOrder;
    // The fallback for a broker whose file gives no TradeBarSeq.
    return order.empty() ? std::vector<int>{TRADE_TYPE::Securities, TRADE_TYPE::Emerging, TRADE_TYPE::OddShares}
                         : order;
}

std::optional<CTradeUnitConverter> CBrokerDirectory::GetTradeUnitConverter(cstr product) const
{
    return ValueIn(FileOf({}).unitConverters, COrderUtil::MarketCodeOf(product));
}

std::optional<CString> CBrokerDirectory::CheckDisposalStock2(cstr product) const
{
    return ValueIn(FileOf({}).disposalNotices, product);
}

std::vector<CString> CBrokerDirectory::GetMarketMakersOf(cstr product) const
{
    // The lists of products hold trade codes, so the product's ID is converted before comparing.
    const CString tradeCode = NyDGetTradeID(product);
    std::vector<CString> codes;
    for (const auto& [code, name] : FileOf({}).marketMakers) {
        const auto products = ValueIn(FileOf({}).madeProducts, code);
        // A maker without a list trades everything. For a stock that is on no list, the result is
        // therefore just the makers without one.
        if (!products || std::ranges::count(*products, tradeCode) > 0)
            codes.push_back(code);
    }
    return codes;
}

CString CBrokerDirectory::GetBrokerName(cstr code) const
{
    return ValueIn(FileOf({}).marketMakers, code).value_or(CString());
}

// A text in the service's own configuration comes before the file, even if it is empty. It has no
// address or size, so those fields keep their defaults.
std::optional<BrokerMessage> CBrokerDirectory::GetHtmlTextMessage(cstr tsid, int number) const
{
    if (const std::optional<CString> html = ValueIn(GetConfigObject(tsid).messages, number))
        return BrokerMessage{.html = *html};
    return ValueIn(FileOf(tsid).messages, number);
}

std::optional<BrokerMessage> CBrokerDirectory::GetFooter(cstr tsid, int number) const
{
    return ValueIn(FileOf(tsid).footers, number);
}

CString CBrokerDirectory::GetFooterInfo(cstr tsid, int number) const
{
    // A footer that has just an address gives an empty text here.
    return GetFooter(tsid, number).value_or(BrokerMessage()).html;
}

CString CBrokerDirectory::GetConfigExtraXml(cstr tsid, cstr key) const
{
    return ValueIn(FileOf(tsid).extraXml, key).value_or(CString());
}

int CBrokerDirectory::GetVersion(int addIn) const
{
    return ValueIn(FileOf({}).addIns, addIn).value_or(AddInSetting()).version;
}

BOOL CBrokerDirectory::GetForceUpdate(int addIn) const
{
    return ValueIn(FileOf({}).addIns, addIn).value_or(AddInSetting()).isForced;
}

const BrokerConfig& CBrokerDirectory::FileOf(cstr tsid) const
{
    static const BrokerConfig none;
    // Uses the ID from the service's configuration as the key, not the argument. So an empty
    // `tsid` and the active service's ID share one entry, and an unknown service ends below
    // without a search for a file.
    cstr known = GetConfigObject(tsid).tsid;
    if (known.empty())
        return none;
    if (!m_files.contains(known))
        m_files[known] = LoadFileOf(known);
    // The reference stays valid when other services are added, because std::map does not move its
    // entries. The getters that return references rely on this, so entries must not be erased
    // while such a reference is in use.
    return m_files[known];
}
