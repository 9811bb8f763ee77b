#include "services/SystemData.h"

#include "modules/login/Login.h"
#include "modules/quotes/Directory.h"
#include "platform/resources/Resources.h"
#include "services/VelcMgr.h"

namespace {

constexpr UINT IDS_EXCHANGES = 37098;      // 交易所
constexpr UINT IDS_GROUPS = 37124;         // 商品分類
constexpr UINT IDS_NEWS_CLASSES = 37127;   // 新聞分類
constexpr UINT IDS_CONFIGURATION = 37128;  // 系統組態

void RefreshSymbols(int exchange)
{
    for (const int event : {NyDEvent::ExchChangeStart, NyDEvent::ExchChange, NyDEvent::ExchChangeEnd})
        GetMgrNyd().Announce({.event = event, .detail = ExchangeDetail{exchange}});
}

void RefreshGroups()
{
    using namespace GroupClass;
    for (const int groupClass : {Sectors, SpecialLists, Exchanges, AlertLists, Further101, Further105})
        GetMgrNyd().Announce({.event = NyDEvent::GroupTypeChange, .detail = GroupDetail{groupClass}});
}

}  // namespace

std::vector<SystemDataItem> GetSystemDataItems(SystemDataKind kind)
{
    if (kind == SystemDataKind::Groups)
        return {{LoadString(IDS_GROUPS), RefreshGroups}};
    if (kind == SystemDataKind::Settings) {
        return {
            {LoadString(IDS_NEWS_CLASSES), [] { GetMgrNyd().Announce({NyDEvent::NewsProviderChange}); }},
            {LoadString(IDS_EXCHANGES), [] { GetMgrNyd().Announce({NyDEvent::DirectoryChange}); }},
            {LoadString(IDS_CONFIGURATION), [] { VELSCall("", -1, VelsCall::ConfigurationFileChanged, ""); }},
        };
    }
    std::vector<SystemDataItem> items;
    for (const ExchangeInfo& exchange : NyDGetExch())
        items.push_back({exchange.name, std::bind_front(RefreshSymbols, exchange.number)});
    return items;
}
