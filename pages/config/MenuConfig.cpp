#include "pages/config/MenuConfig.h"

#include "app/MainFrameInterface.h"
#include "app/commands/FrameCommands.h"
#include "app/settings/Config.h"
#include "modules/login/LoginInfo.h"
#include "modules/quotes/News.h"
#include "modules/quotes/QuoteTypes.h"
#include "modules/utility/TextUtil.h"
#include "pages/config/PageNoTable.h"
#include "platform/resources/Resources.h"
#include "protocol/feed/SymbolTypes.h"

namespace {

constexpr UINT IDS_FAVORITES = 43791;       // 我的最愛
constexpr UINT IDS_TREND_ITEM = 47096;      // 商品走勢
constexpr UINT IDS_TECHNICAL_ITEM = 47097;  // 技術分析
constexpr UINT IDS_CONSTITUENTS = 47098;    // 成份股
constexpr int mostOwnMenus = 9;

constexpr std::pair<std::string_view, UINT> commandsByMapName[] = {
    {"sz_MAP_Favorite_Main", FrameCommand::ShowFavorites},
    {"sz_Map_SymbolMgr", FrameCommand::EditSymbolLists},
    {"sz_Map_TitleMgr", FrameCommand::EditColumnSets},
    {"sz_Map_SymbolColor", FrameCommand::SymbolColors},
    {"sz_Map_FieldColor", FrameCommand::FieldColors},
    {"sz_Map_AlertSet", FrameCommand::AlertSettings},
    {"sz_Map_AlertHist", FrameCommand::AlertHistory},
    {"sz_Map_Notice", FrameCommand::SystemMessages},
    {"sz_Map_NetWork", FrameCommand::CommunicationStatus},
    {"sz_Map_SysUser", FrameCommand::UserDetails},
    {"sz_Map_SysColor1", FrameCommand::FirstColorStyle},
    {"sz_Map_SysColor2", FrameCommand::FirstColorStyle + 1},
    {"sz_Map_SysColor3", FrameCommand::FirstColorStyle + 2},
    {"sz_Map_SysColor4", FrameCommand::FirstColorStyle + 3},
    {"sz_Map_SysColor5", FrameCommand::FirstColorStyle + 4},
    {"sz_Map_SysColor6", FrameCommand::FirstColorStyle + 5},
    {"sz_MAP_Report_Main", 6470},
    {"sz_MAP_Plugin", 9472},
    {"sz_MAP_HVM_FUNDWEB", 9615},
    {"sz_Map_SelMaster", 6499},
    {"sz_MAP_CLOUDSYMBOLLISTSETTING", 26104},
    {"sz_MAP_GroupTrade", 11070},
    {"sz_MAP_QueryQuota", 11082},
    {"sz_Map_Verify", 20004},
    {"sz_Map_OFFICIALWEB", 26110},
    {"sz_Map_STOCKMESSAGE", 26111},
    {"sz_Map_TFXMESSAGE", 26112},
    {"sz_Map_CAHelper", 26113},
    {"sz_Map_NewsEmbed", FrameCommand::FinanceToday},
};

// Returns the element called `name`. XPath is not used: `name` can come from the login server, and could change the
// query.
pugi::xml_node FindElement(pugi::xml_node root, cstr name)
{
    return name.empty() ? pugi::xml_node() : root.find_node([&](pugi::xml_node node) { return name == node.name(); });
}

pugi::xml_node SectionOf(pugi::xml_node root, cstr name)
{
    const pugi::xml_node own = FindElement(root, VELSGetUserExtraValue("FullMenuKey")).child(name.c_str());
    return own ? own : root.child(name.c_str());
}

pugi::xml_node MenuNumbered(pugi::xml_node topMenu, int number)
{
    return topMenu.find_child_by_attribute("Menu", "ID", std::to_string(number).c_str());
}

// Finds the entry for a type and sub-type of symbols, else the first entry for the type.
pugi::xml_node FindBySymbolType(pugi::xml_node section, int type, int subType, int subTypeIfAbsent)
{
    pugi::xml_node first;
    for (const pugi::xml_node entry : section.children()) {
        if (entry.attribute("SymbolType").as_int(-1) != type)
            continue;
        if (entry.attribute("SubType").as_int(subTypeIfAbsent) == subType)
            return entry;
        first = first ? first : entry;
    }
    return first;
}

CString PathOfUrl(cstr url)
{
    return GetSubstringBefore(GetSubstringAfter(url, "://"), "?");
}

CString ComponentsOf(const BaseAttr& symbol)
{
    const bool isIndex = symbol.type == SymbolType::Index || symbol.type == SymbolType::OrderIndex
                         || symbol.type == SymbolType::ForeignIndex;
    const auto found = symbol.extended.find(ExtAttr::Components);
    return isIndex && found != symbol.extended.end() ? found->second : CString();
}

const MenuEntry* FindNewsEntry(const std::vector<MenuEntry>& entries)
{
    for (const MenuEntry& entry : entries) {
        if (const MenuEntry* found =
                entry.expansion == MenuEntry::Expansion::NewsProviders ? &entry : FindNewsEntry(entry.children))
            return found;
    }
    return nullptr;
}

std::optional<CVELMap> FindMap(const std::vector<CVELMap>& maps, int id)
{
    const auto found = std::ranges::find(maps, id, &CVELMap::id);
    return found == maps.end() ? std::nullopt : std::optional(*found);
}

}  // namespace

bool CMenuConfig::Load()
{
    CXmlDoc document;
    if (!GetConfig().LoadMenuConfig(document))
        return false;
    Load(std::move(document));
    return true;
}

void CMenuConfig::Load(CXmlDoc document)
{
    m_document = std::move(document);
    m_titles.clear();
    m_replacements.clear();
    ReadTopMenus();
    ReadUsersOwnMenus();
    ReadUrlTitles();
    ReadMapSections();
}

pugi::xml_node CMenuConfig::GetSection(cstr name) const
{
    return SectionOf(GetRoot(), name);
}

std::vector<WebWorkspace> CMenuConfig::GetWebWorkspaces() const
{
    std::vector<WebWorkspace> workspaces;
    for (const pugi::xml_node node : GetSection("WebWorkspaces").children("Workspace"))
        workspaces.push_back({node.attribute("Text").value(), node.attribute("Url").value(),
                              node.attribute("ForCustomers").as_bool(),
                              ParseItems(node, VELSGetUserExtraValue("HtmlKey"))});
    return workspaces;
}

std::vector<MenuEntry> CMenuConfig::GetSymbolMenu(const BaseAttr& symbol) const
{
    const int subType = EqualsNoCase(symbol.id, "TPFI.TW") ? 0 : symbol.subType;
    const pugi::xml_node menu = FindBySymbolType(GetSection("SymbolMenu"), symbol.type, subType, -1);
    if (!menu)
        return {};

    std::vector<MenuEntry> entries;
    const auto add = [&](UINT textId, cstr url) {
        if (!url.empty())
            entries.push_back({LoadString(textId), url, LoadString(textId)});
    };
    add(IDS_TREND_ITEM, GetSymbolPageUrl(&symbol, SymbolPage::Trend));
    add(IDS_TECHNICAL_ITEM, GetSymbolPageUrl(&symbol, SymbolPage::Technical));
    if (const CString components = ComponentsOf(symbol); !components.empty())
        add(IDS_CONSTITUENTS, Format(GetUrlByType(UrlType::Constituents), components));
    std::ranges::move(ParseItems(menu, VELSGetUserExtraValue("HtmlKey")), std::back_inserter(entries));
    return entries;
}

CString CMenuConfig::GetUrlByType(int type) const
{
    return GetSection("Urls")
        .find_child_by_attribute("Item", "Type", std::to_string(type).c_str())
        .attribute("Url")
        .value();
}

int CMenuConfig::GetSymbolUrlType(const BaseAttr* symbol, SymbolPage page)
{
    const auto either = [&](int trend, int technical) { return page == SymbolPage::Trend ? trend : technical; };
    const int type = symbol ? symbol->type : 0;
    switch (symbol ? symbol->exchange : 0) {
    case Exchange::Taiwan:
        if (type == SymbolType::Index && symbol->subType == 0)
            return either(UrlType::IndexTrend, 82);
        return IsStockIndexType(type) ? either(77, 86) : either(76, 82);
    case Exchange::Emerging:
        return type == SymbolType::EmergingStock ? either(68, 69) : either(UrlType::Trend, UrlType::Technical);
    case Exchange::TaiwanFutures:
    case Exchange::Singapore: return either(92, 93);
    case Exchange::HongKong: return type == SymbolType::ForeignStock ? either(63, 83) : either(UrlType::Trend, 89);
    default: return either(UrlType::Trend, UrlType::Technical);
    }
}

// Returns the page that the configuration has for the symbol's type, else the common page.
CString CMenuConfig::GetSymbolPageUrl(const BaseAttr* symbol, SymbolPage page) const
{
    const int type = GetSymbolUrlType(symbol, page);
    const CString url = GetUrlByType(type);
    if (url.empty())
        return GetUrlByType(GetSymbolUrlType(nullptr, page));
    return type == UrlType::IndexTrend ? Format(url, ComponentsOf(*symbol)) : url;
}

CString CMenuConfig::GetHomeUrl() const
{
    return GetSection("HomeDoc").attribute("HomeDocModule").value();
}

CString CMenuConfig::GetDefaultPage(const BaseAttr& symbol) const
{
    const pugi::xml_node exchange =
        GetRoot()
            .child("DefaultPageMap")
            .find_child_by_attribute("ExchID", "ID", std::to_string(symbol.exchange).c_str());
    for (const pugi::xml_node entry : exchange.children("Symbol")) {
        if (entry.attribute("ST").as_int(-1) == symbol.type && entry.attribute("SST").as_int(-1) == symbol.subType)
            return entry.attribute("MapPage").value();
    }
    return {};
}

bool CMenuConfig::IsSpecialPage(cstr path) const
{
    const CString name = GetSubstringAfter(Trimmed(path), "[PELM.RCFILE]\\").TrimRight("\\");
    return !name.empty() && GetRoot().child("SpPage").find_child_by_attribute("Page", "Name", name.c_str());
}

CString CMenuConfig::GetUrlTitle(cstr url) const
{
    const CString key = GetSubstringBefore(GetSubstringBefore(url, "?;PG,"), ";PG,");
    for (cstr candidate : {key, GetSubstringBefore(key, ";"), GetSubstringBefore(key, "?")}) {
        if (const auto found = m_titles.find(candidate); found != m_titles.end())
            return found->second;
    }
    return {};
}

void CMenuConfig::AddUrlTitle(cstr url, cstr title)
{
    if (!url.empty() && !title.empty())
        m_titles[url] = title;
}

std::vector<int> CMenuConfig::GetTickModeList(int symbolType, int subType) const
{
    std::vector<int> kinds{1, 2, 3};
    const pugi::xml_node entry = FindBySymbolType(GetSection("SymbolTickMode"), symbolType, subType, 0);
    for (cstr kind : Split(entry.first_child().child_value(), ',', EmptyParts::Skip))
        kinds.push_back(ToInt(kind));
    return kinds;
}

std::optional<CVELMap> CMenuConfig::GetMap(int id) const
{
    if (id >= MapId::Favorites && id <= MapId::LastFavorites)
        return FindMap(BuildFolderMaps(GetConfig().GetFavoriteFolder(), LoadString(IDS_FAVORITES)), id);
    if (id == MapId::News) {
        const MenuEntry* entry = FindNewsEntry(m_topMenus);
        return BuildNewsMap(entry ? entry->url : CString(), NyDGetNewsProviderInfos());
    }
    if (id != MapId::NewsAndInformation)
        return FindMap(m_maps, id);

    CVELMap both = GetMap(MapId::Information).value_or(CVELMap{});
    const std::vector<CNode> news = GetMap(MapId::News)->nodes;
    both.id = id;
    both.nodes.insert(both.nodes.begin(), news.begin(), news.end());
    return both;
}

std::vector<int> CMenuConfig::CollectReportIds(int mapId) const
{
    const auto nodesOf = [this](int id) { return FindMap(m_maps, id).value_or(CVELMap{}).nodes; };
    std::vector<int> modules;
    for (const CNode& group : nodesOf(mapId)) {
        for (const CNode& report : nodesOf(ParseMapUrl(group.url).value_or(-1)))
            modules.push_back(ToInt(PathOfUrl(report.url)));
    }
    return modules;
}

UINT CMenuConfig::GetCommandIdByMapName(cstr name)
{
    const auto found =
        std::ranges::find(commandsByMapName, std::string_view(name), &std::pair<std::string_view, UINT>::first);
    return found == std::end(commandsByMapName) ? 0 : found->second;
}

std::vector<MenuEntry> CMenuConfig::ParseItems(pugi::xml_node menu, cstr htmlKeys) const
{
    std::vector<MenuEntry> entries;
    for (const pugi::xml_node child : menu.children()) {
        const std::string_view kind = child.attribute("Text") ? child.name() : "";
        if (kind == "PopupMenu")
            entries.push_back({.text = child.attribute("Text").value(), .children = ParseItems(child, htmlKeys)});
        else if (auto item = kind == "MenuItem" ? ParseItem(child, htmlKeys) : std::nullopt)
            entries.push_back(std::move(*item));
    }
    return entries;
}

std::optional<MenuEntry> CMenuConfig::ParseItem(pugi::xml_node item, cstr htmlKeys) const
{
    MenuEntry entry{item.attribute("Text").value()};
    if (entry.text.empty())
        return entry;

    const std::string_view written = item.attribute("Url").value();
    entry.url = GetSubstringBefore(written, ";HtmlKey=");
    for (const auto& [from, to] : m_replacements)
        entry.url.Replace(from, to);
    if (!htmlKeys.Contains(GetSubstringAfter(written, ";HtmlKey=")) || entry.url.Find("://") <= 0)
        return std::nullopt;

    entry.description = item.attribute("Desc").value();
    entry.code = ParseNumber<int>(item.attribute("Code").value()).value_or(-1);
    if (const int expansion = item.attribute("ExtType").as_int(); expansion == 1 || expansion == 2)
        entry.expansion = static_cast<MenuEntry::Expansion>(expansion);
    entry.expansionParameter = item.attribute("ExtParam").value();
    entry.companionPage = item.attribute("KeloUSTag").value();
    entry.isForCustomers = item.attribute("ForCustomers").as_bool();
    return entry;
}

// Reads the menus numbered 0, 1, 2 ... up to the first number that is missing.
void CMenuConfig::ReadTopMenus()
{
    m_topMenus.clear();
    const pugi::xml_node section = GetSection("TopMenu");
    while (const pugi::xml_node menu = MenuNumbered(section, static_cast<int>(m_topMenus.size())))
        m_topMenus.push_back({.text = menu.attribute("name").value(), .children = ParseItems(menu, "")});
}

// Adds the menus that come with the login, for this user alone. Then "ReplaceMenu" in the configuration says which
// texts in page addresses are replaced.
void CMenuConfig::ReadUsersOwnMenus()
{
    CXmlDoc own;
    if (!own.LoadString(VELSGetUserInfo(LoginItem::OwnMenus)))
        return;
    for (const pugi::xml_node rule : FindElement(GetRoot(), "ReplaceMenu").children()) {
        if (*rule.attribute("Text").value() && rule.attribute("Url"))
            m_replacements.emplace_back(rule.attribute("Text").value(), rule.attribute("Url").value());
    }
    for (int number = 0; number < mostOwnMenus; ++number) {
        if (const pugi::xml_node menu = MenuNumbered(SectionOf(own.GetRoot(), "TopMenu"), number))
            m_topMenus.push_back({.text = menu.attribute("name").value(), .children = ParseItems(menu, "")});
    }
}

void CMenuConfig::ReadMapSections()
{
    const pugi::xml_node sales = GetRoot().child("SalesMenu");
    const pugi::xml_node usersSales = FindElement(sales, VELSGetUserExtraValue("SalesMenu"));
    m_maps = ReadMaps(usersSales ? usersSales : sales.child("DefaultVersion"));
    std::ranges::move(ReadMaps(GetSection("Module")), std::back_inserter(m_maps));

    GetPageNoTable().ClearFallbackEntries();
    const pugi::xml_node home = GetSection("HomeDoc");
    GetPageNoTable().SetFallbackEntry(home.attribute("Code").as_int(-1),
                                      {GetHomeUrl(), home.attribute("Desc").value()});
    for (const CVELMap& map : m_maps) {
        AddUrlTitle(map.name, map.description);
        for (const CNode& node : map.nodes) {
            AddUrlTitle(node.url, node.description);
            GetPageNoTable().SetFallbackEntry(node.code, {node.url, node.description});
        }
    }
}

void CMenuConfig::ReadUrlTitles()
{
    for (const pugi::xml_node item : GetSection("Urls").children("Item"))
        AddUrlTitle(PathOfUrl(item.attribute("Url").value()), item.attribute("Desc").value());
    AddUrlTitle(GetHomeUrl(), GetSection("HomeDoc").attribute("Desc").value());
}

CMenuConfig& GetMenuConfig()
{
    static CMenuConfig config;
    return config;
}
