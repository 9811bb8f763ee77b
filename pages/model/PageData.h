#pragma once

#include "pages/model/Layout.h"
#include "panekit/framework/PaneData.h"

#include <pugixml.hpp>

// ReadReport: what could not be read of a page set.
struct ReadReport {
    std::vector<CString> lost;     // names of pages and tabs that are damaged
    std::vector<CString> unknown;  // names of elements that this version cannot show, but keeps in the file
};

// One page: its panes, each with at least one tab, in a valid layout. Members carry the names they have in the file.
class CPageData {
public:
    explicit CPageData(const CLayout& layout = {});  // makes panes that have no window type yet
    std::shared_ptr<CPageData> Clone() const;        // copies the panes, too
    static std::shared_ptr<CMultiPaneDataSet> MakeEmptyPane();

    int GetPaneCount() const { return static_cast<int>(panes.size()); }
    CMultiPaneDataSet* GetPane(int index) const;  // returns a pane of the page; null when there is no such pane
    CPaneData* GetActivePaneData(int pane) const;
    std::vector<CPaneData*> GetTabs() const;  // all tabs in all panes
    int GetTabCount() const;
    bool IsEmpty() const;  // true for a single pane that shows nothing
    bool IsWarrantPage() const { return Content.Contains("Warrant"); }

    // Returns which tab is in front in the pane whose tab a page address can choose; 0 if there is no such pane.
    int GetAssignedTab() const;
    void SetAssignedTab(int tab);

    CLayout GetLayout() const;
    // Arranges the panes in the rectangles of `layout`, which must have one for each pane.
    void SetLayout(const CArea& layout);

    // GetFreeSyncID returns a sync ID that no pane has, or NO_SYNC. Panes whose shown tabs have the same sync ID form a
    // group, and follow each other's symbol.
    int GetFreeSyncID() const;
    void ClearLoneSyncIDs();

    // Reads a page from `element`, which is "Pages", or the root of a file in the oldest format. Returns null when it
    // holds no usable page.
    static std::shared_ptr<CPageData> Load(pugi::xml_node element, int version, ReadReport& report);
    BOOL Save(pugi::xml_node element) const;

    std::vector<std::shared_ptr<CMultiPaneDataSet>> panes;
    int partId = NewPartId();
    CSize Size;
    int Active = 0;
    bool Zoom = false;     // the active pane fills the page
    bool Inherit = false;  // the page opens with the symbol that the previous page has shown
    bool ShowCrossLine = true;
    CString Name;
    // Content: empty for an ordinary page. "SplitPage" and "Warrant:..." make it a special page, and "SyncType:..."
    // changes which symbols or lists its panes take over.
    CString Content;
    CString SplitData;
    // The shortcuts in the warrant searcher, each as "number_address".
    CString WLinkAddrs =
        "0_[PELM.HTMLSERVER]/pelmweb/velv1.aspx?A=R&C=10,1_[PELM.HTMLSERVER]/pelmweb/velv1.aspx?A=R&C=21,"
        "2_[PELM.HTMLSERVER]/pelmweb/velv1.aspx?A=R&C=20,3_MyWarrant";
    std::vector<CListID> carriedLists;  // the lists that came with the page file, with their names and symbols

private:
    bool LoadPanes(IAttrSet& page, int count, int version, ReadReport& report);
    int CountGroup(int syncId) const;

    CUnknownParts m_unknownOfPage, m_unknownOfParam, m_unknownOfRule;
};
