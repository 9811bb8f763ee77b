/*
 * Defines what the sector pane remembers and how the user edits it. s_settings ties names in a
 * page file to members, some with a range, and MakePages builds the settings sheet over many of
 * the same members. Validate brings the values into agreement with one another: it turns older
 * group names into keys, derives the market from the key and rules out combinations that cannot be
 * shown. The functions at the end get text IDs by adding a column or chart number to a first ID,
 * so the numbers and the string resources must keep the same order.
 */
#include "panes/sectors/SectorModeData.h"

#include "modules/utility/TextUtil.h"
#include "panes/sectors/SectorTable.h"

namespace {

using Data = CSectorModeData;

constexpr UINT IDS_SHOW_TRIANGLES = 21966;  // 漲跌欄位顯示漲跌符號
constexpr UINT IDS_GROUP = 28458;           // 分類
constexpr UINT IDS_INDICES = 28459;         // 指數組合
constexpr UINT IDS_LAYOUT = 28460;          // 版面
constexpr UINT IDS_FIRST_LAYOUT = 28461;    // 圖形在最後一欄
constexpr UINT IDS_MEMBERS = 28463;         // 成分股資訊
constexpr UINT IDS_BUBBLES = 28464;         // 動態圖
constexpr UINT IDS_SHOW_HEADER = 28465;     // 顯示欄位標題
constexpr UINT IDS_TURN_PAGES = 28466;      // 自動換頁
// Start of a run of IDs: column 5 has the title 40302 + 5 = 40307. The last of the 8 optional
// columns gets 40310, just before the names of the charts.
constexpr UINT IDS_SECTOR_NAME = 40302;     // 類股名稱, then the other columns
constexpr UINT IDS_FIRST_CHART = 40311;     // 漲跌幅圖
constexpr UINT IDS_INDEX_NAME = 62697;      // 指數名稱

// The part of a key before the comma is the market, which Validate stores in m_groupIdx.
constexpr std::pair<const char*, const char*> KEYS_OF_OLD_GROUPS[] = {
    {"G10010020", "1,1"}, {"G10010025", "1,2"}, {"G10010030", "1,3"}, {"G10010040", "1,4"}};

// GroupField returns the field of the settings sheet for the group of sectors. In a new pane, where no group is chosen
// yet, the field shows the first one.
SettingField GroupField()
{
    const std::vector<SectorGroup> groups = ReadSectorGroups();
    ChoiceItems items;
    for (const SectorGroup& group : groups)
        items.emplace_back(group.key, group.partName.empty() ? group.marketName
                                                             : CString(group.marketName + " / " + group.partName));
    SettingField field = ChoiceField(IDS_GROUP, &Data::m_groupSubIdx, items);
    // The list is captured by value, because the function is called after GroupField has returned.
    // If no group is found, the stored key is shown as it is.
    field.get = [groups](const CModeData& settings) {
        const Data& data = static_cast<const Data&>(settings);
        const SectorGroup* shown = FindSectorGroup(groups, data.m_groupIdx, data.m_groupSubIdx);
        return shown ? shown->key : data.m_groupSubIdx;
    };
    return field;
}

std::vector<SettingsPage> MakePages()
{
    // Indices have no shares, so the choice of chart and its rotation are tied to this test.
    const auto hasShares = [](const Data& data) { return !data.m_nationalIndex; };

    std::vector<SettingField> table;
    for (int field = 0; field < Data::OPTIONAL_COLUMNS; ++field) {
        // Entry 0 of m_showField belongs to column 1, because the name column has no switch. Odd
        // entries go beside the one before, which puts the boxes in pairs.
        table.push_back(FlagField(GetSectorColumnTitleID(field + 1), &Data::m_showField, field));
        table.back().isBeside = field % 2 != 0;
    }
    table.insert(table.end(),
                 {CheckField(IDS_SHOW_HEADER, &Data::m_showHeader),
                  CheckField(IDS_SHOW_TRIANGLES, &Data::m_showUpDownSymbol).Beside(),
                  CheckField(IDS_TURN_PAGES, &Data::m_cycleMode),
                  NumberField(IDS_CYCLE_SECONDS, &Data::m_cycleSecs, CYCLE_SECONDS).When(&Data::m_cycleMode).Beside()});
    return {
        {IDS_GENERAL_PAGE,
         {GroupField(), CheckField(IDS_INDICES, &Data::m_nationalIndex),
          ChoiceField(IDS_LAYOUT, &Data::m_layout,
                      NumberedItems(Data::CHART_AS_COLUMN, Data::CHART_BELOW, IDS_FIRST_LAYOUT)),
          ChoiceField(IDS_CHART_TYPE, &Data::m_type,
                      NumberedItems(Data::BY_CHANGE, Data::BY_SHARE_GAP, IDS_FIRST_CHART))
              .When<Data>(hasShares),
          CheckField(IDS_ROTATE, &Data::m_chartRotate).When<Data>(hasShares),
          NumberField(IDS_CYCLE_SECONDS, &Data::m_chartCycleSecs, CYCLE_SECONDS).When(&Data::m_chartRotate).Beside(),
          CheckField(IDS_SHOW_PANE_TITLE, &Data::m_showTitle), CheckField(IDS_SHOW_TABLE, &Data::m_showTable).Beside(),
          CheckField(IDS_SHOW_CHART, &Data::m_showChart), CheckField(IDS_SHOW_TABS, &Data::m_showTab).Beside(),
          CheckField(IDS_MEMBERS, &Data::m_showIdxInfo), CheckField(IDS_BUBBLES, &Data::m_showScatter).Beside(),
          FontField()}},
        {IDS_TABLE_PAGE, table}};
}

const SettingsSheet sheet{PaneMode::Sector, MakePages};

}  // namespace

// The names are those used in page files: renaming one would lose the value stored under it. The
// ranges of CSTabType and FITabType follow the number of column sets in the tables of peers and
// members.
const SettingsTable<Data> Data::s_settings{
    {"ShowTitle", &Data::m_showTitle, Optional, WriteIfChanged},
    {"GroupID", &Data::m_groupID, Required},
    {"GroupIdx", &Data::m_groupIdx},
    {"GroupSubIdx", &Data::m_groupSubIdx},
    {"ShowTable", &Data::m_showTable, Optional, WriteIfChanged},
    {"ShowChart", &Data::m_showChart, Optional, WriteIfChanged},
    {"ShowTab", &Data::m_showTab, Optional, WriteIfChanged},
    {"Layout", &Data::m_layout, Optional, Range{CHART_AS_COLUMN, CHART_BELOW}, WriteIfChanged},
    {"Type", &Data::m_type, Optional, Range{BY_CHANGE, BY_SHARE_GAP}, WriteIfChanged},
    {"Dynamic", &Data::m_dynamic, Optional, Range{0, 3}, WriteIfChanged},
    {"CSTabType", &Data::m_csTabType, Optional, Range{1, 3}, WriteIfChanged},
    {"FITabType", &Data::m_fiTabType, Optional, Range{0, 1}, WriteIfChanged},
    {"SortType", &Data::m_sortType, Optional, Range{SortState::None, SortState::Ascending}, WriteIfChanged},
    {"SortColumn", &Data::m_sortColumn, Optional, WriteIfChanged},
    {"CycleMode", &Data::m_cycleMode},
    {"CycleSec", &Data::m_cycleSecs, Optional, STORED_CYCLE_SECONDS},
    {"ShowField", &Data::m_showField},
    {"ShowHeader", &Data::m_showHeader, Optional, WriteIfChanged},
    {"ShowUpDownSymbol", &Data::m_showUpDownSymbol, Optional, WriteIfChanged},
    {"ShowIdxInfo", &Data::m_showIdxInfo, Optional, WriteIfChanged},
    {"ShowScatter", &Data::m_showScatter, Optional, WriteIfChanged},
    {"ShowSuttle", &Data::m_showSuttle, Optional, WriteIfChanged},
    {"ShowScrollbar", &Data::m_showScrollbar, Optional, WriteIfChanged},
    {"ChartRotate", &Data::m_chartRotate, Optional, WriteIfChanged},
    {"NationalIndex", &Data::m_nationalIndex, Optional, WriteIfChanged},
    {"ChartCycleTime", &Data::m_chartCycleSecs, Optional, STORED_CYCLE_SECONDS, WriteIfChanged},
    {"ActiveSymbolID", &Data::m_activeSymbolIDs},
    {"SortFieldId", &Data::m_sortFields},
    {"ScreenStart", &Data::m_screenStarts},
    {"SortState", &Data::m_sortStates},
    {"SeparateRate", &Data::m_separateRate},
};

void CSectorModeData::Validate()
{
    CModeData::Validate();
    for (const auto& [oldID, key] : KEYS_OF_OLD_GROUPS) {
        if (EqualsNoCase(m_groupID, oldID))
            m_groupSubIdx = key;
    }
    // Cleared once translated; otherwise the old name would override a group chosen later, at the
    // next call.
    m_groupID.clear();
    // A key of 1,3 gives the market 1. Without a key, m_groupIdx stays as it was.
    if (!m_groupSubIdx.empty())
        m_groupIdx = GetSubstringBefore(m_groupSubIdx, ",");
    // A shorter list from a file is filled up with 1, so the missing columns are shown; surplus
    // entries are dropped.
    m_showField.resize(OPTIONAL_COLUMNS, 1);
    // Switches the table on when the chart is off, so that not both are hidden.
    m_showTable |= !m_showChart;
    if (m_nationalIndex)
        m_type = BY_CHANGE;
}

// Loads the settings. Older page files lack m_cycleMode, because the panes of that time always showed their pages in
// turn: it is switched on then.
BOOL CSectorModeData::LoadAttr(IAttrSet* set, int version)
{
    const BOOL isComplete = CModeData::LoadAttr(set, version);
    m_cycleMode |= !set->GetText("CycleMode");
    return isComplete;
}

int CSectorModeData::GetChartField() const
{
    return m_type == BY_CHANGE ? Field::ChangePercent : m_type == BY_SHARE ? Field::TurnoverShare : SHARE_GAP_FIELD;
}

UINT CSectorModeData::GetChartNameID() const
{
    // Type 3 gives 40311 + 3 - 1 = 40313. A new object has BY_CHANGE and so gives the first name,
    // on which the pane's ShowChartType relies.
    return IDS_FIRST_CHART + m_type - BY_CHANGE;
}

UINT CSectorModeData::GetNameTitleID() const
{
    return m_nationalIndex ? IDS_INDEX_NAME : IDS_SECTOR_NAME;
}

UINT GetSectorColumnTitleID(int column)
{
    return IDS_SECTOR_NAME + column;
}
