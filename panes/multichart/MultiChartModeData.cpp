/*
 * Describes the settings of a multi-chart pane twice: as a page of input fields for the user and
 * as a table of named values for storage. Both refer to the same members and share the same
 * ranges, so a range changed here applies to both. The start of the screen and the symbol are
 * stored without having a field on the page. The methods at the end adjust values that come from a
 * saved page or from start parameters.
 */
#include "panes/multichart/MultiChartModeData.h"

#include "app/StockMgrUtil.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/utility/TextUtil.h"
#include "panekit/framework/sheet/SettingsPages.h"

namespace {

using Data = CMultiChartModeData;

// Limits columns and rows alike, so a screen has at most 25 charts. The minimum must stay above 0,
// because CMultiChartBase divides by both.
constexpr Range CELLS{1, 5};
constexpr Range CYCLE_SECS{3, 180};
constexpr Range LINE_WIDTHS{1, 5};
// Replaces a number of cells in a start parameter that is out of range or not a number.
constexpr int DEFAULT_CELLS = 3;

constexpr UINT IDS_PAGE_GENERAL = 60190;  // 一般
constexpr UINT IDS_LIST = 21952;          // 設定商品組合:
constexpr UINT IDS_LOCK = 21964;          // 永遠使用這組商品
constexpr UINT IDS_COLUMNS = 23426;       // 欄
constexpr UINT IDS_ROWS = 23427;          // 列
constexpr UINT IDS_VOLUME = 23478;        // 成交量
constexpr UINT IDS_SHOW_CODE = 23206;     // 顯示商品代碼
constexpr UINT IDS_MARK = 23428;          // 標示參考商品
constexpr UINT IDS_BENCHMARK = 39069;     // 參考商品
constexpr UINT IDS_CYCLE = 21962;         // 自動換頁
constexpr UINT IDS_SECONDS = 23204;       // 間隔秒數
constexpr UINT IDS_LINE_WIDTH = 23243;    // 線寬

std::vector<SettingsPage> DescribePages()
{
    return {{IDS_PAGE_GENERAL,
             {
                 ListField(IDS_LIST, &Data::m_listID),
                 CheckField(IDS_LOCK, &Data::m_lockSymbol),
                 NumberField(IDS_COLUMNS, &Data::m_col, CELLS),
                 NumberField(IDS_ROWS, &Data::m_row, CELLS),
                 CheckField(IDS_VOLUME, &Data::m_volChart),
                 CheckField(IDS_SHOW_CODE, &Data::m_showSymbolID),
                 CheckField(IDS_MARK, &Data::m_mark),
                 SymbolField(IDS_BENCHMARK, &Data::m_markID).When(&Data::m_mark),
                 CheckField(IDS_CYCLE, &Data::m_cycleMode),
                 NumberField(IDS_SECONDS, &Data::m_cycleTime, CYCLE_SECS).When(&Data::m_cycleMode),
                 NumberField(IDS_LINE_WIDTH, &Data::m_lineWidth, LINE_WIDTHS),
                 FontField(),
             }}};
}

// Ties the pane's mode to its pages; DescribePages is passed as a function and not called here.
const SettingsSheet sheet{PaneMode::MultiChart, DescribePages};

}  // namespace

// The strings are the names under which values are stored: a renamed one no longer finds values
// stored before.
const SettingsTable<CMultiChartModeData> CMultiChartModeData::s_settings{
    {"ListID", &Data::m_listID},
    {"MarkID", &Data::m_markID},
    {"SymbolID", &Data::m_symbolID},
    {"LockSymbol", &Data::m_lockSymbol},
    {"Col", &Data::m_col, Optional, CELLS},
    {"Row", &Data::m_row, Optional, CELLS},
    {"Mark", &Data::m_mark},
    {"VolChart", &Data::m_volChart},
    {"CycleMode", &Data::m_cycleMode},
    {"CycleTime", &Data::m_cycleTime, Optional, CYCLE_SECS},
    {"ScreenStart", &Data::m_screenStart},
    {"LineWidth", &Data::m_lineWidth, Optional, LINE_WIDTHS},
    {"ShowSymbolID", &Data::m_showSymbolID},
};

// Without a stock manager the ID stays as it is.
void CMultiChartModeData::Validate()
{
    CSymbolModeData::Validate();
    // Replaces the ID of an emerging stock, such as "2330.TE", by "2330.TW" if the stock has been listed since the page
    // was saved.
    if (GetStockMgr())
        m_symbolID = GetStockMgr()->GetSymbolListMgr().ReplaceSymbolListExchID(m_symbolID, "TE", "TW");
}

// Drops the symbol before the "|" and passes on only the rest: "2330.TW|5" becomes "|5".
void CMultiChartModeData::SetInitSymbolParam(cstr head)
{
    CSymbolModeData::SetInitSymbolParam("|" + GetSubstringAfter(head, "|"));
}

void CMultiChartModeData::SetInitModeParam(cstr tail)
{
    const std::vector<CString> words = Split(tail, ',');
    const auto read = [&](size_t index, int& cells) {
        // A missing or empty word leaves the present value alone, whereas an unusable one sets the
        // default. "MC,4,2" gives 4 columns and 2 rows; "MC,9" gives 3 columns and keeps the rows.
        if (index >= words.size() || words[index].empty())
            return;
        const int wanted = ParseNumber<int>(words[index]).value_or(0);
        cells = wanted >= CELLS.min && wanted <= CELLS.max ? wanted : DEFAULT_CELLS;
    };
    if (tail.starts_with("MC")) {
        read(1, m_col);
        read(2, m_row);
    }
}
