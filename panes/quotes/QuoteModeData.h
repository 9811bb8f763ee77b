#pragma once

#include "panes/signals/AlertCondition.h"

// The settings of a quote table. m_symbolID is the symbol that was chosen last. m_lockSymbol locks the list, not the
// symbol.
class CQuoteModeData : public CModeDataOf<CQuoteModeData, PaneMode::Quote, CSymbolModeData> {
public:
    static constexpr int MAX_GRIDS = 5;
    static constexpr int NO_SORT = -1;
    static constexpr Range CYCLE_SECS{3, 180};

    void SetDefault() override;
    // `tail` is a part of an address, such as "SortColumn:3-IDs:2330.TW,2317.TW". A table on another page passes on its
    // view as "sort:symbol,first row,sort column,ascending;Idxs:7,2,9".
    void SetInitModeParam(cstr tail) override;
    BOOL AcceptsListType(ListType) const override { return TRUE; }
    BOOL GetTitleID(CString& id) const override;

    CString m_titleListID;  // id of the column set; empty: the default set
    int m_gridCount = 1;    // the number of grids side by side
    int m_screenStart = 0;  // the first row in view
    int m_sortColumn = NO_SORT;
    // The field by which the rows are sorted; 0: unknown. It leads to the right column after the column set was edited.
    int m_sortField = 0;
    bool m_ascending = true;
    // The order of the rows in another page's table, as list positions. Cleared when this table has taken it over.
    std::vector<int> m_sortIdx;
    std::vector<int> m_columnWidths;  // widths that the user has set: field, pixels, field, pixels ...
    bool m_showTitle = true;
    bool m_showUpDownSymbol = true;
    bool m_showSuttle = true;  // shows marks of the trading state behind the last price
    bool m_lockGroup = false;  // true: the user can only change to another list of the present category
    bool m_cycleMode = false;  // the table shows its next page at intervals
    int m_cycleSecs = 10;
    AlertConditions m_conditions;  // trades above these limits are highlighted

    static const SettingsTable<CQuoteModeData> s_settings;
};
