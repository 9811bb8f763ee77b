#pragma once

#include "modules/xml/XmlDoc.h"
#include "pages/config/Maps.h"
#include "platform/core/Types.h"

#include <map>

struct BaseAttr;
enum class SymbolPage;

// An item of a configured menu, a separator (no text), or a menu (with children).
struct MenuEntry {
    // an item for each group or provider, with `url` as the format
    enum class Expansion { None, SymbolGroups, NewsProviders };

    CString text;
    CString url{};
    CString description{};
    int code = -1;  // page number
    Expansion expansion = Expansion::None;
    CString expansionParameter{};
    // a page of the companion program, for users whose right to the exchange is for that program
    CString companionPage{};
    bool isForCustomers = false;  // a page of the broker: not there without a trade login
    std::vector<MenuEntry> children{};
};

// A web page with a work-space of its own.
struct WebWorkspace {
    CString name;
    CString url;
    bool isForCustomers;  // a work-space of the broker: empty without a trade login
    std::vector<MenuEntry> menus;
};

// Numbers of the configuration's addresses.
namespace UrlType {
enum : int {
    Trend = 0,
    Technical = 1,
    SymbolNews = 2,
    ListQuotes = 3,
    BaseInfo = 4,
    Warrants = 5,
    Industry = 10,
    IndexTrend = 80,
    Constituents = 81,
    RelatedFutures = 108,
};
}

// The menu and address configuration. A user with a menu key gets the sections below the element of that name.
class CMenuConfig {
public:
    // False, and nothing changed, when it cannot be read.
    bool Load();
    void Load(CXmlDoc document);
    pugi::xml_node GetRoot() const { return m_document.GetRoot(); }
    pugi::xml_node GetSection(cstr name) const;  // the user's own section, else the common one

    const std::vector<MenuEntry>& GetTopMenus() const { return m_topMenus; }
    std::vector<WebWorkspace> GetWebWorkspaces() const;
    std::vector<MenuEntry> GetSymbolMenu(const BaseAttr& symbol) const;  // empty: the symbol has none

    // The address with macros and placeholders as written; empty when there is none.
    CString GetUrlByType(int type) const;
    static int GetSymbolUrlType(const BaseAttr* symbol, SymbolPage page);
    // the page for a symbol that no special page can show; may be empty
    CString GetDefaultPage(const BaseAttr& symbol) const;
    CString GetSymbolPageUrl(const BaseAttr* symbol, SymbolPage page) const;  // macros in it stay as they are
    CString GetHomeUrl() const;
    bool IsSpecialPage(cstr path) const;  // a built-in page that hands every new symbol on to that symbol's own page

    // The title of the page that an address opens; empty when nothing names it.
    CString GetUrlTitle(cstr url) const;
    void AddUrlTitle(cstr url, cstr title);

    // The content kinds that a tick pane offers, in their order; always 1, 2 and 3 first.
    std::vector<int> GetTickModeList(int symbolType, int subType) const;

    // Favourites and news are as they are now.
    std::optional<CVELMap> GetMap(int id) const;
    std::vector<int> CollectReportIds(int mapId) const;  // the module numbers in the maps that this one links to

    // The command behind "command://NAME"; 0: none.
    static UINT GetCommandIdByMapName(cstr name);

private:
    std::vector<MenuEntry> ParseItems(pugi::xml_node menu, cstr htmlKeys) const;
    std::optional<MenuEntry> ParseItem(pugi::xml_node item, cstr htmlKeys) const;
    void ReadTopMenus();
    void ReadUsersOwnMenus();
    void ReadMapSections();
    void ReadUrlTitles();

    CXmlDoc m_document;
    std::vector<MenuEntry> m_topMenus;
    std::vector<CVELMap> m_maps;
    std::map<CString, CString> m_titles;  // titles by address, or by the path in an address
    std::vector<std::pair<CString, CString>> m_replacements;
};

CMenuConfig& GetMenuConfig();
