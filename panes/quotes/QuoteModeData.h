#pragma once

#include "panes/signals/AlertCondition.h"

// The settings of a quote table. Its symbol is the one last chosen; LockSymbol locks its list.
class CQuoteModeData : public CModeDataOf<CQuoteModeData, PaneMode::Quote, CSymbolModeData> {
public:
    static constexpr int MAX_GRIDS = 5;
    static constexpr int NO_SORT = -1;
    static constexpr Range CYCLE_SECS{3, 180};

    void SetDefault() override;
    // Takes "sort:symbol,first row,sort column,ascending;Idxs:7,2,9", with which a page hands on a table's view, and
    // "SortColumn:3-IDs:2330.TW,2317.TW" of an address.
    void SetInitModeParam(cstr tail) override;
    BOOL AcceptsListType(ListType) const override { return TRUE; }
    BOOL GetTitleID(CString& id) const override;

    CString m_titleListID;  // the column set; empty: the default one
    int m_gridCount = 1;    // side by side
    int m_screenStart = 0;  // the first row in view
    int m_sortColumn = NO_SORT;
    int m_sortField = 0;  // the field of m_sortColumn, as the column sets may be changed elsewhere; 0: not known
    bool m_ascending = true;
    std::vector<int> m_sortIdx;       // list positions in an order that was handed on; dropped once it is shown
    std::vector<int> m_columnWidths;  // set by hand: field, pixels, field, pixels ...
    bool m_showTitle = true;
    bool m_showUpDownSymbol = true;
    bool m_showSuttle = true;  // state marks behind the last price
    bool m_lockGroup = false;  // the list stays in its category
    bool m_cycleMode = false;  // turns its pages by itself
    int m_cycleSecs = 10;
    AlertConditions m_conditions;  // trades above these limits stand out

    static const SettingsTable<CQuoteModeData> s_settings;
};
