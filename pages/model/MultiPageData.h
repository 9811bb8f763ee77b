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
    CPageData* GetPage(int index) const;  // null outside
    CPageData* GetActivePage() const { return GetPage(Active); }
    std::vector<CString> GetPageNames() const;
    bool HasPageName(cstr name) const;
    CString MakeUniquePageName(cstr name) const;  // "name(1)" ...
    int GetTabCount() const;
    bool IsEmpty() const;
    void BecomeOwn();  // makes the set the user's own, who may change all of it

    // The query of its address: "symbol|list;PageTab,n;PaneTab,n;PG,symbol|list of the page that was left"
    void ApplyUrlParam(CString query);
    // The end of an address with which the set opens as it is now: ";Tabs,page.tab~type.type~symbol|list~symbol|list",
    // one for each tab.
    CString GetShownTabs() const;

    // `root` is the element "Page", whose version and checksum are the caller's to check. Damaged pages are left out.
    static Result<std::shared_ptr<CMultiPageData>> Load(pugi::xml_node root, int version, ReadReport& report);
    BOOL Save(pugi::xml_node root) const;

    std::vector<std::shared_ptr<CPageData>> pages;
    int Active = 0;
    bool ShowTab = false;
    bool Lock = false;
    bool System = false;      // built in, or saved as such: its panes and pages are fixed
    bool SyncSymbol = false;  // all pages follow one symbol
    bool Rotate = false;
    int RotateTimer = 3;  // seconds

    CString syncedSymbol;  // the last symbol that all pages followed

private:
    CUnknownParts m_unknown;
};

// The list that a page of constituents shows for a symbol; nothing for other pages and symbols.
std::optional<CListID> GetConstituentsFor(const CPageData& page, cstr symbol);
