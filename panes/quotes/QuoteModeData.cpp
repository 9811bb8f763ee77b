/*
 * Ties the settings of a quote table to the names under which they are stored, and reads a view
 * from the tail of an address. The tail has two forms, tried in turn: symbols with a sort column,
 * and the view that another table passes on. A row or column number that cannot be read leaves the
 * setting as it was, and one that is too low is raised to the lowest allowed.
 */
#include "panes/quotes/QuoteModeData.h"

#include "modules/utility/TextUtil.h"

const SettingsTable<CQuoteModeData> CQuoteModeData::s_settings{
    {"ListID", &CQuoteModeData::m_listID},
    {"TitleListID", &CQuoteModeData::m_titleListID},
    {"Column", &CQuoteModeData::m_gridCount, Optional, Range{1, MAX_GRIDS}},
    {"ScreenStart", &CQuoteModeData::m_screenStart, Optional, Range{0}},
    {"SortColumn", &CQuoteModeData::m_sortColumn, Optional, Range{NO_SORT}},
    {"SortField", &CQuoteModeData::m_sortField, Optional, WriteIfChanged},
    {"Ascending", &CQuoteModeData::m_ascending},
    {"SortIdx", &CQuoteModeData::m_sortIdx, Optional, WriteIfChanged},
    {"ActiveSymbolID", &CQuoteModeData::m_symbolID, Optional, WriteIfChanged},
    {"ColumnWidth", &CQuoteModeData::m_columnWidths, Optional, WriteIfChanged},
    {"ShowTitle", &CQuoteModeData::m_showTitle},
    {"ShowUpDownSymbol", &CQuoteModeData::m_showUpDownSymbol},
    {"ShowSuttle", &CQuoteModeData::m_showSuttle},
    {"LockGroup", &CQuoteModeData::m_lockGroup},
    {"LockSymbol", &CQuoteModeData::m_lockSymbol},
    {"CycleMode", &CQuoteModeData::m_cycleMode},
    {"CycleTime", &CQuoteModeData::m_cycleSecs, Optional, CYCLE_SECS},
    {"Condition", &CQuoteModeData::m_conditions, Optional, WriteIfChanged},
};

void CQuoteModeData::SetDefault()
{
    CSymbolModeData::SetDefault();
    m_screenStart = 0;
    ClearSymbol();
}

void CQuoteModeData::SetInitModeParam(cstr tail)
{
    if (tail.Contains("SortColumn") && tail.Contains("IDs:")) {
        SetListID({ListType::Symbols, GetSubstringAfter(tail, "IDs:")});
        CString column = GetSubstringBefore(tail, "IDs:");
        column.Replace("SortColumn", "");
        // From "SortColumn:3-IDs:2330.TW", `column` is first "SortColumn:3-", then ":3-", and
        // after Trim "3".
        m_sortColumn = std::max(NO_SORT, ParseNumber<int>(column.Trim(":-")).value_or(m_sortColumn));
        // A field kept from before would lead back to the old column.
        m_sortField = 0;
        return;
    }
    // Cutting at the semicolon keeps the commas of "Idxs:" out of the count:
    // "sort:2317.TW,99,2,0;Idxs:3,1" gives exactly four parts.
    const std::vector<CString> view = Split(GetSubstringBefore(GetSubstringAfter(tail, "sort:"), ";"), ',');
    if (!tail.Contains("sort:") || view.size() != 4)
        return;
    SetSymbol(view[0]);
    m_screenStart = std::max(0, ParseNumber<int>(view[1]).value_or(m_screenStart));
    m_sortColumn = std::max(NO_SORT, ParseNumber<int>(view[2]).value_or(m_sortColumn));
    m_sortField = 0;
    m_ascending = ParseNumber<int>(view[3]).value_or(m_ascending) != 0;
    m_sortIdx = AttrText<std::vector<int>>::Read(GetSubstringAfter(tail, "Idxs:")).value_or(std::vector<int>());
}

BOOL CQuoteModeData::GetTitleID(CString& id) const
{
    id = m_titleListID;
    return !id.empty();
}
