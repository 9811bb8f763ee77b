#include "services/SystemData.h"

#include "modules/login/Login.h"
#include "modules/login/LoginInfo.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Refresh.h"
#include "platform/resources/Resources.h"
#include "services/VelcMgr.h"

namespace {

constexpr UINT IDS_EXCHANGES = 37098;      // 交易所
constexpr UINT IDS_SYMBOLS = 37123;        // 商品資料
constexpr UINT IDS_GROUPS = 37124;         // 商品分類
constexpr UINT IDS_NEWS_CLASSES = 37127;   // 新聞分類
constexpr UINT IDS_CONFIGURATION = 37128;  // 系統組態

// Fetches the items in one session of the quote module. `take` is called for each item, and returns whether it was
// fetched.
bool FetchInSession(const std::vector<SystemDataItem>& items, const std::stop_token& stop,
                    const std::function<bool(const SystemDataItem&)>& take)
{
    if (!NyDRefreshBegin(VELSGetNyDSInfo().database, VELSGetLoginInfo(LoginItem::DataKey)))
        return false;
    const auto failures =
        std::ranges::count_if(items, [&](const SystemDataItem& item) { return stop.stop_requested() || !take(item); });
    NyDRefreshEnd();
    return failures == 0;
}

std::function<bool()> FetchSetting(unsigned item)
{
    return [item] { return NyDRefreshSetting(item) == item; };
}

bool FetchSymbols(int exchange)
{
    return !NyDRefreshSymbol({exchange}).empty();
}

void AnnounceSymbols(int exchange)
{
    for (const int event : {NyDEvent::ExchChangeStart, NyDEvent::ExchChange, NyDEvent::ExchChangeEnd})
        GetMgrNyd().Announce({.event = event, .detail = ExchangeDetail{exchange}});
}

void AnnounceGroups()
{
    using namespace GroupClass;
    for (const int groupClass : {Sectors, SpecialLists, Exchanges, AlertLists, Further101, Further105})
        GetMgrNyd().Announce({.event = NyDEvent::GroupTypeChange, .detail = GroupDetail{groupClass}});
}

}  // namespace

bool FetchSystemData(const std::vector<SystemDataItem>& items, const std::stop_token& stop,
                     const std::function<void(std::size_t place)>& fetched)
{
    return FetchInSession(items, stop, [&](const SystemDataItem& item) {
        const bool hasCome = item.fetch();
        if (hasCome)
            fetched(&item - items.data());
        return hasCome;
    });
}

bool FetchSystemData(const std::stop_token& stop, const std::function<void(cstr name)>& begin)
{
    std::vector<SystemDataItem> items;
    for (const SystemDataKind kind : {SystemDataKind::Settings, SystemDataKind::Symbols, SystemDataKind::Groups}) {
        for (SystemDataItem& item : GetSystemDataItems(kind)) {
            if (kind == SystemDataKind::Symbols)
                item.name = LoadString(IDS_SYMBOLS) + " : " + item.name;
            items.push_back(std::move(item));
        }
    }
    return FetchInSession(items, stop, [&](const SystemDataItem& item) {
        if (begin)
            begin(item.name);
        return item.fetch();
    });
}

std::vector<SystemDataItem> GetSystemDataItems(SystemDataKind kind)
{
    if (kind == SystemDataKind::Groups)
        return {{LoadString(IDS_GROUPS), NyDRefreshGroup, AnnounceGroups}};
    if (kind == SystemDataKind::Settings) {
        return {
            {LoadString(IDS_NEWS_CLASSES), FetchSetting(RefreshItem::NewsCategories),
             [] { GetMgrNyd().Announce({NyDEvent::NewsProviderChange}); }},
            {LoadString(IDS_EXCHANGES), FetchSetting(RefreshItem::ExchangeCategories),
             [] { GetMgrNyd().Announce({NyDEvent::DirectoryChange}); }},
            {LoadString(IDS_CONFIGURATION), FetchSetting(RefreshItem::Configuration),
             [] { VELSCall("", -1, VelsCall::ConfigurationFileChanged, ""); }},
        };
    }
    std::vector<SystemDataItem> items;
    for (const ExchangeInfo& exchange : NyDGetExch())
        items.push_back({exchange.name, std::bind_front(FetchSymbols, exchange.number),
                         std::bind_front(AnnounceSymbols, exchange.number)});
    return items;
}
