#pragma once

#include "pages/model/PageData.h"

// A page set: what one page file holds and one work-space shows. It has at least one page.
// Members carry the names they have in the file.
class CMultiPageData {
public:
    static constexpr int MAX_PAGES = 16;
    static constexpr int MAX_TABS = 64;  // the most tabs in all panes together
    static constexpr int OLDEST_VERSION = 100;
    static constexpr Range ROTATE_SECS{3, 180};

    explicit CMultiPageData(const CLayout& layout = {});
    std::shared_ptr<CMultiPageData> Clone() const;

    int GetPageCount() const { return static_cast<int>(pages.size()); }
    CPageData* GetPage(int index) const;  // returns a page of the set; null when there is no such page
    CPageData* GetActivePage() const { return GetPage(Active); }
    std::vector<CString> GetPageNames() const;
    bool HasPageName(cstr name) const;
    CString MakeUniquePageName(cstr name) const;  // appends "(1)", "(2)" ... to a name that is taken
    int GetTabCount() const;
    bool IsEmpty() const;
    void BecomeOwn();  // turns a copy of a built-in page into a page of the user's own, which he may change

    // Shows what the query of the page's address asks for: symbol and list, and which tabs are in front. The query is
    // "symbol|list;PageTab,n;PaneTab,n;PG,symbol|list of the previous page".
    void ApplyUrlParam(CString query);
    // Returns a text that, at the end of the page's address, opens the page as it is now:
    // ";Tabs,page.tab~type.type~symbol|list~symbol|list", with one "symbol|list" for each tab.
    CString GetShownTabs() const;

    // Reads a page set from `root`, the element "Page", whose version and checksum the caller has checked. Damaged
    // pages are left out.
    static Result<std::shared_ptr<CMultiPageData>> Load(pugi::xml_node root, int version, ReadReport& report);
    BOOL Save(pugi::xml_node root) const;

    std::vector<std::shared_ptr<CPageData>> pages;
    int Active = 0;
    bool ShowTab = false;
    bool Lock = false;
    bool System = false;      // true for a built-in page, whose panes and pages cannot be changed
    bool SyncSymbol = false;  // all pages follow one symbol
    bool Rotate = false;
    int RotateTimer = 3;  // seconds for which each page is shown when the pages turn by themselves

    CString syncedSymbol;  // the symbol that was last sent to all pages of the set

private:
    CUnknownParts m_unknown;
};

// If the page is made to show the members of an index, returns the members of `symbol`.
std::optional<CListID> GetConstituentsFor(const CPageData& page, cstr symbol);
