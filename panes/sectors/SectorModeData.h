#pragma once

#include "panes/breadth/MarketModeData.h"

// The three tables of the pane.
enum class SectorView { Sectors, Members, Peers };

namespace SortState {
enum : int { None, Descending, Ascending };
}

class CSectorModeData : public CModeDataOf<CSectorModeData, PaneMode::Sector, CMarketModeData> {
public:
    static constexpr int CHART_AS_COLUMN = 1, CHART_BELOW = 2;
    static constexpr int BY_CHANGE = 1, BY_SHARE = 2, BY_SHARE_GAP = 3;
    static constexpr int OPTIONAL_COLUMNS = 8;

    void Validate() override;
    BOOL LoadAttr(IAttrSet* set, int version) override;

    int GetChartField() const;  // the field whose percentage the chart shows
    UINT GetChartNameID() const;
    UINT GetNameTitleID() const;  // the title of the column with the sectors' names
    bool HasBarColumn() const { return m_showChart && m_layout == CHART_AS_COLUMN; }

    CString m_groupID;  // the group of sectors, as older files name it
    CString m_groupIdx;
    CString m_groupSubIdx;         // a SectorGroup's key
    bool m_nationalIndex = false;  // the sectors are indices, and have no shares to chart

    bool m_showTable = true;
    bool m_showChart = true;
    bool m_showTab = true;
    bool m_showIdxInfo = false;
    bool m_showScatter = false;
    int m_layout = CHART_BELOW;
    // Two fractions: the left part's share of the width, and the members' share of the height that members and peers
    // have together.
    std::vector<int> m_separateRate;

    // Charts
    int m_type = BY_CHANGE;
    bool m_chartRotate = false;
    int m_chartCycleSecs = 5;
    int m_dynamic = 0;  // the current tab of the bubble chart

    // Tables
    std::vector<int> m_showField = std::vector(OPTIONAL_COLUMNS, 1);
    bool m_showHeader = true;
    bool m_showUpDownSymbol = true;
    bool m_showSuttle = true;
    bool m_showScrollbar = true;
    bool m_cycleMode = false;  // the table of sectors shows its next page at intervals
    int m_cycleSecs = 5;
    int m_sortType = SortState::None;  // the sort of the sectors' table
    int m_sortColumn = -1;
    int m_fiTabType = 0;  // the current tab of the members' table; m_csTabType: of the peers' table
    int m_csTabType = 1;

    // m_activeSymbolIDs to m_screenStarts have an entry for each SectorView. The sorts are only for members and peers.
    std::vector<CString> m_activeSymbolIDs;
    std::vector<int> m_sortFields;
    std::vector<int> m_sortStates;
    std::vector<int> m_screenStarts;

    template <class T>
    static T& Entry(std::vector<T>& values, SectorView view)
    {
        values.resize(3);
        return values[static_cast<int>(view)];
    }

    static const SettingsTable<CSectorModeData> s_settings;
};

UINT GetSectorColumnTitleID(int column);  // the title of an optional column; `column`: 1 to OPTIONAL_COLUMNS
