#include "frame/main/MenuBuilder.h"

#include "app/StockMgrUtil.h"
#include "app/UrlMacros.h"
#include "app/UserValues.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/quotes/News.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"
#include "pages/config/PageNoTable.h"
#include "platform/resources/Resources.h"
#include "services/Session.h"
#include "services/accounts/AccountMgr.h"

namespace {

constexpr UINT IDS_NEWS = 36012;               // 即時新聞
constexpr UINT IDS_ALL_NEWS = 43692;           // 全部新聞
constexpr UINT IDS_NEWS_PROMPT = 43693;        // 即時新聞 - %s
constexpr UINT IDS_ALL_PROVIDERS_KEY = 43696;  // ALL
constexpr UINT IDS_FINANCE_TODAY = 64970;      // 今日財經

// Removes a condition like "?EXCHAUTH:TW,TF" from the address. False when the user may see none of these exchanges.
bool TakeExchangeCondition(CString& url)
{
    if (!url.Contains("EXCHAUTH:"))
        return true;
    const CString exchanges = GetSubstringBefore(GetSubstringAfter(url, "EXCHAUTH:"), ";");
    url.Replace("?EXCHAUTH:" + exchanges, "");
    return GetStockMgr() && std::ranges::any_of(Split(exchanges, ','), [](cstr exchange) {
               return GetStockMgr()->GetSymbolTableMgr().IsAuthorizedExch(exchange);
           });
}

// Returns false for what needs an account with a certain right, if the user has none.
bool IsOfferedToAccounts(cstr url)
{
    using Flag = CAccountMgr::AccountFlag;
    const std::pair<const char*, Flag> conditions[] = {
        {"?ORVIXTRADE", Flag::MayOrder}, {"MAP_GroupTrade", Flag::MayOrder}, {"MAP_QueryQuota", Flag::ManagerValue}};
    return std::ranges::all_of(conditions, [&](const auto& condition) {
        return !url.Contains(condition.first) || GetAccountMgr().FindServiceAccount(condition.second) == 1;
    });
}

// True unless `text` is the entry for the broker's own news page, and the broker has no such page.
bool IsOfferedByBroker(cstr text)
{
    if (text != LoadString(IDS_FINANCE_TODAY))
        return true;
    CXmlDoc defaults;
    return defaults.LoadString(DealMgr()->GetConfigExtraXml({}, "TradeDefault")).has_value()
           && defaults.GetRoot().attribute("FinanceToday").as_int() == 1;
}

// Removes ";IE:7.0" from the address. Returns false for an address with ";IE:6.0": the configuration has some entries
// twice, and these are for old browsers.
bool TakeBrowserCondition(CString& url)
{
    url.Replace(";IE:7.0", "");
    return !url.Contains(";IE:6.0");
}

}  // namespace

void CMenuBuilder::AppendEntries(CMenu& menu, const std::vector<MenuEntry>& entries)
{
    for (const MenuEntry& entry : entries) {
        if (entry.text.empty())
            menu.AppendMenu(MF_SEPARATOR);
        else if (entry.url.empty())
            AppendSubMenu(menu, entry);
        else if (entry.expansion == MenuEntry::Expansion::SymbolGroups)
            AppendSymbolGroups(menu, entry);
        else if (entry.expansion == MenuEntry::Expansion::NewsProviders)
            AppendNewsProviders(menu, entry.url);
        else
            AppendItem(menu, entry);
    }
}

void CMenuBuilder::AppendConfiguredMap(CMenu& menu, int mapId)
{
    const auto linksIn = [](int id) { return GetMenuConfig().GetMap(id).value_or(CVELMap()).nodes; };
    for (const CNode& link : linksIn(mapId)) {
        if (!link.url.Contains("popup")) {
            AppendCommand(menu, link.url, link.name, link.description);
            continue;
        }
        CMenu& subMenu = menu.AppendPopup(EscapeMnemonics(link.name));
        for (const CNode& below : linksIn(ToInt(GetSubstringAfter(link.url, "?"))))
            AppendCommand(subMenu, below.url, below.name, below.description);
    }
}

void CMenuBuilder::AppendMap(CMenu& menu, const std::vector<CVELMap>& maps, int mapId)
{
    const auto map = std::ranges::find(maps, mapId, &CVELMap::id);
    if (map == maps.end())
        return;
    for (const CNode& node : map->nodes) {
        const std::optional<int> linked = node.url.starts_with("module://") ? ParseMapUrl(node.url) : std::nullopt;
        CMenu subMenu;
        if (linked)
            AppendMap(subMenu, maps, *linked);
        else
            AppendCommand(menu, node.url, node.name, "");
        if (subMenu.GetMenuItemCount() > 0)
            menu.AppendPopup(EscapeMnemonics(node.name), std::move(subMenu));
    }
}

void CMenuBuilder::AppendSubMenu(CMenu& menu, const MenuEntry& entry)
{
    CString text = entry.text;
    if (text.Contains(";FUNC:") && !IsFuncAllowed(text))
        return;
    CMenu subMenu;
    AppendEntries(subMenu, entry.children);
    if (!std::ranges::all_of(subMenu.Items(), &MenuItem::separator))
        menu.AppendPopup(EscapeMnemonics(GetSubstringBefore(text, ";EXCHAUTH:")), std::move(subMenu));
}

void CMenuBuilder::AppendItem(CMenu& menu, const MenuEntry& entry)
{
    CString url = entry.url, text = entry.text;
    if (!TakeBrowserCondition(url) || (entry.isForCustomers && !IsTradeLoginEdition()))
        return;
    const bool isForUser = TakeExchangeCondition(url);
    if (!entry.companionPage.empty() && url != entry.url)
        GetPageNoTable().SetCompanionPage(ExpandUrlMacros(url), entry.companionPage);
    if (!isForUser || !IsOfferedToAccounts(url) || !IsOfferedByBroker(text))
        return;
    if (CPageNoTable::IsMenuNumber(entry.code)) {
        GetPageNoTable().SetMenuEntry(entry.code, {url, entry.description.empty() ? text : entry.description});
        text += fmt::format(" [{:02}]", entry.code);
    }
    AppendCommand(menu, url, text, entry.description);
}

void CMenuBuilder::AppendSymbolGroups(CMenu& menu, const MenuEntry& entry)
{
    const SymbolGroup* category =
        GetStockMgr() ? GetStockMgr()->GetSymbolListMgr().FindGroup(GroupClass::Sectors, entry.expansionParameter)
                      : nullptr;
    if (!category)
        return;
    for (const SymbolGroup& group : category->groups) {
        const CListID list(ListType::Group, entry.expansionParameter + "," + group.id);
        AppendCommand(menu, Format(entry.url, list.ToString()), group.name,
                      category->name.empty() ? group.name : CString(category->name + " - " + group.name));
    }
}

void CMenuBuilder::AppendNewsProviders(CMenu& menu, cstr urlFormat)
{
    const auto append = [&](CMenu& target, cstr key, cstr name) {
        AppendCommand(target, Format(urlFormat, key), name, Format(LoadString(IDS_NEWS_PROMPT), name));
    };
    const std::vector<NewsProviderInfo> providers = NyDGetNewsProviderInfos();
    CMenu& target = providers.size() == 1 ? menu : menu.AppendPopup(LoadString(IDS_NEWS));
    append(target, LoadString(IDS_ALL_PROVIDERS_KEY), LoadString(IDS_ALL_NEWS));
    if (providers.size() > 1) {
        for (const NewsProviderInfo& provider : providers)
            append(target, provider.id, provider.name);
    }
    menu.AppendMenu(MF_SEPARATOR);
}

void CMenuBuilder::AppendCommand(CMenu& menu, cstr url, cstr text, cstr prompt)
{
    if (const UINT id = m_table.Add({url, prompt})) {
        menu.AppendMenu(MF_STRING, id, EscapeMnemonics(text));
        GetMenuConfig().AddUrlTitle(url, prompt);
    }
}
