#pragma once

#include "pages/model/Layout.h"
#include "panekit/framework/PaneData.h"

#include <pugixml.hpp>

// ReadReport: what could not be read of a page set.
struct ReadReport {
    std::vector<CString> lost;     // pages and tabs that are damaged
    std::vector<CString> unknown;  // elements that are kept, but not shown
};

// One page: its panes, each with at least one tab, in a valid layout. Members carry the names they have in the file.
class CPageData {
public:
    explicit CPageData(const CLayout& layout = {});  // a page of unassigned panes
    std::shared_ptr<CPageData> Clone() const;        // with copies of all panes
    static std::shared_ptr<CMultiPaneDataSet> MakeEmptyPane();

    int GetPaneCount() const { return static_cast<int>(panes.size()); }
    CMultiPaneDataSet* GetPane(int index) const;  // null outside
    CPaneData* GetActivePaneData(int pane) const;
    std::vector<CPaneData*> GetTabs() const;  // the tabs of all panes
    int GetTabCount() const;
    bool IsEmpty() const;  // a single pane that shows nothing
    bool IsWarrantPage() const { return Content.Contains("Warrant"); }

    // The tab of the first pane that lets the page's address choose its tab
    int GetAssignedTab() const;
    void SetAssignedTab(int tab);

    CLayout GetLayout() const;
    void SetLayout(const CArea& layout);  // `layout` needs one rectangle for each pane

    // Groups, as the shown tabs form them
    int GetFreeSyncID() const;  // NO_SYNC when all are taken
    void ClearLoneSyncIDs();

    // `element` is "Pages", or the root of a file of the oldest form. Null when it holds no usable page.
    static std::shared_ptr<CPageData> Load(pugi::xml_node element, int version, ReadReport& report);
    BOOL Save(pugi::xml_node element) const;

    std::vector<std::shared_ptr<CMultiPaneDataSet>> panes;
    int partId = NewPartId();
    CSize Size;
    int Active = 0;
    bool Zoom = false;     // the active pane fills the page
    bool Inherit = false;  // the page opens with the symbol of the page before
    bool ShowCrossLine = true;
    CString Name;
    CString Content;  // how its panes follow each other, where that is not by groups
    CString SplitData;
    // The shortcuts of the warrant searcher
    CString WLinkAddrs =
        "0_[PELM.HTMLSERVER]/pelmweb/velv1.aspx?A=R&C=10,1_[PELM.HTMLSERVER]/pelmweb/velv1.aspx?A=R&C=21,"
        "2_[PELM.HTMLSERVER]/pelmweb/velv1.aspx?A=R&C=20,3_MyWarrant";
    std::vector<CListID> carriedLists;  // the lists with names and symbols, as the page's file had them

private:
    bool LoadPanes(IAttrSet& page, int count, int version, ReadReport& report);
    int CountGroup(int syncId) const;

    CUnknownParts m_unknownOfPage, m_unknownOfParam, m_unknownOfRule;
};
