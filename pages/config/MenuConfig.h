#pragma once

#include "modules/xml/XmlDoc.h"
#include "pages/config/Maps.h"
#include "platform/core/Types.h"

#include <map>

struct BaseAttr;
enum class SymbolPage;

// An item of a configured menu, a separator (no text), or a menu (with children).
struct MenuEntry {
    // Expansion: whether the menu shows an item for each symbol group or news provider in place of this entry. Their
    // addresses are made from `url`.
    enum class Expansion { None, SymbolGroups, NewsProviders };

    CString text;
    CString url{};
    CString description{};
    int code = -1;  // number by which the user can open the page; -1: none
    Expansion expansion = Expansion::None;
    CString expansionParameter{};
    // The companion program's page that replaces this one for users who may see the symbol's exchange only there.
    CString companionPage{};
    bool isForCustomers = false;  // true for a page of the broker, which the quote edition leaves out
    std::vector<MenuEntry> children{};
};

// A web page with a work-space of its own.
struct WebWorkspace {
    CString name;
    CString url;
    bool isForCustomers;  // true for pages of the broker; in the quote edition this work-space stays empty
    std::vector<MenuEntry> menus;
};

// The numbers under which the menu configuration lists page addresses.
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

// The configuration of menus and page addresses. If the login brings a menu key, the element with that name has
// sections that replace the common ones.
class CMenuConfig {
public:
    // Reads the configuration. False when that fails; the old one then stays in use.
    bool Load();
    void Load(CXmlDoc document);
    pugi::xml_node GetRoot() const { return m_document.GetRoot(); }
    pugi::xml_node GetSection(cstr name) const;  // returns the part called `name` for this user, or else the common one

    const std::vector<MenuEntry>& GetTopMenus() const { return m_topMenus; }
    std::vector<WebWorkspace> GetWebWorkspaces() const;
    // Returns the menu that a right click on the symbol opens; empty when it has none.
    std::vector<MenuEntry> GetSymbolMenu(const BaseAttr& symbol) const;

    // Returns an address whose macros are not expanded. Empty when the configuration has no address of this type.
    CString GetUrlByType(int type) const;
    static int GetSymbolUrlType(const BaseAttr* symbol, SymbolPage page);
    // Returns the page to open when the current page cannot show the symbol. Empty when none is configured.
    CString GetDefaultPage(const BaseAttr& symbol) const;
    // Returns an address whose macros are not expanded.
    CString GetSymbolPageUrl(const BaseAttr* symbol, SymbolPage page) const;
    CString GetHomeUrl() const;
    // True for a built-in page that is made for one kind of symbol. If the user chooses a symbol of another kind,
    // another page opens.
    bool IsSpecialPage(cstr path) const;

    // Returns the title of the page that an address opens; empty when nothing names it.
    CString GetUrlTitle(cstr url) const;
    void AddUrlTitle(cstr url, cstr title);

    // Returns the numbers of the views that a tick pane offers for this type of symbol, in their order. 1, 2 and 3
    // always come first.
    std::vector<int> GetTickModeList(int symbolType, int subType) const;

    // Returns the map with this number. Those of favourites and news are made anew at each call, from the present
    // folders and providers.
    std::optional<CVELMap> GetMap(int id) const;
    // Returns the module numbers of the reports to which the map links.
    std::vector<int> CollectReportIds(int mapId) const;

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
