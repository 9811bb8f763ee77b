// The settings sheet of the monitor pane.

#include "panekit/framework/sheet/SettingsPages.h"
#include "panes/monitor/DUZModeData.h"

namespace {

constexpr UINT IDS_PAGE_GENERAL = 21950;     // 一般
constexpr UINT IDS_PAGE_DISPLAY = 21951;     // 顯示
constexpr UINT IDS_LIST = 21952;             // 設定商品組合:
// The labels for 1 to 5 grids have consecutive numbers, 21957 to 21961.
constexpr UINT IDS_ONE_GRID = 21957;         // 1欄, and so on
constexpr UINT IDS_LOCK_LIST = 21964;        // 永遠使用這組商品
constexpr UINT IDS_SHOW_TRIANGLES = 21966;   // 漲跌欄位顯示漲跌符號
constexpr UINT IDS_SHOW_TITLE = 7502;        // 顯示欄框標題
constexpr UINT IDS_DISPLAY = 24711;          // 顯示方式:
constexpr UINT IDS_AS_TICKER = 24714;        // 跑馬燈顯示
constexpr UINT IDS_SPEED = 24715;            // 速度:
constexpr UINT IDS_FIRST_SPEED = 24716;      // 快, 中, 慢
constexpr UINT IDS_AS_TABLE = 24720;         // 表格顯示
// The title that MonitorColumn::GetTitleID gives for the name column with kind 0: 42002 + 1.
constexpr UINT IDS_USUAL_NAME = 42003;       // 商品
constexpr UINT IDS_MATCHES = 64100;          // 成交跑馬燈
constexpr UINT IDS_ALERTS = 64101;           // 警示記錄
constexpr UINT IDS_STRATEGY_CENTER = 64119;  // 遠帆訊號台
constexpr UINT IDS_GENERAL_ALERTS = 64126;   // 一般警示
constexpr UINT IDS_CONTENT = 64200;          // 監控內容:
constexpr UINT IDS_FILTER_LIST = 64201;      // 只顯示與此商品組合有關的訊號
constexpr UINT IDS_GRID_COUNT = 64202;       // 排列方式:
constexpr UINT IDS_ALERT_ROWS = 64203;       // 警示記錄:
constexpr UINT IDS_BY_TIME = 64204;          // 依時間以表格顯示
constexpr UINT IDS_BY_SYMBOL = 64205;        // 依商品以表格顯示
constexpr UINT IDS_NAME_KIND = 64206;        // 商品名稱:
constexpr UINT IDS_SHOW_HEADER = 28465;      // 顯示欄位標題
constexpr UINT IDS_SHOW_ID = 64208;          // 顯示代碼
constexpr UINT IDS_SHOW_NAME = 64209;        // 顯示名稱
constexpr UINT IDS_PAGE_COLUMNS = 22460;     // 欄位
constexpr UINT IDS_MATCH_COLUMNS = 64211;    // 成交跑馬燈欄位:
constexpr UINT IDS_ALERT_COLUMNS = 64212;    // 警示記錄欄位:

using Data = DUZModeData;

ChoiceItems ColumnItems(int first, int last)
{
    ChoiceItems items;
    // Runs from `first` up or down to `last`, which is left out. Time to Market + 1 gives 2 to 11,
    // and AlertName to DataTime - 1 gives -1 to -9.
    for (int column = first; column != last; column += first < last ? 1 : -1)
        items.emplace_back(column, MonitorColumn::GetTitleID(column, 0));
    return items;
}

ChoiceItems AlertColumnItems()
{
    // Code and name are missing on purpose: they have check boxes on the display page, and
    // Validate removes them from the column lists.
    ChoiceItems items = ColumnItems(MonitorColumn::Time, MonitorColumn::Market + 1);
    std::ranges::copy(ColumnItems(MonitorColumn::AlertName, MonitorColumn::DataTime - 1), std::back_inserter(items));
    return items;
}

ChoiceItems NameItems()
{
    ChoiceItems items{{0, IDS_USUAL_NAME}};
    // These kinds are the numbers stored in m_nameKind. Their titles are 42014 to 42017.
    for (int kind = 1; kind <= 4; ++kind)
        items.emplace_back(kind, MonitorColumn::GetTitleID(MonitorColumn::Name, kind));
    return items;
}

// A check box for one alert source. The last source that is on can't be switched off.
SettingField SourceField(AlertSource source, UINT label)
{
    // The functions below capture the number by value, because they are called after this one has
    // returned.
    const int number = static_cast<int>(source);
    SettingField field{.kind = SettingField::Kind::Check, .labelId = label};
    field.get = [number](const CModeData& data) -> SettingValue {
        // Gives 1 if the source is on and 0 if not. Setting it doesn't add a number twice, which
        // would make this 2.
        return static_cast<int>(std::ranges::count(static_cast<const Data&>(data).m_triggerSources, number));
    };
    field.set = [number](CModeData& data, const SettingValue& value) {
        std::vector<int>& sources = static_cast<Data&>(data).m_triggerSources;
        // With sources 0 and 1, switching off 1 leaves 0. Switching off 0 as well then changes
        // nothing, and `get` still returns 1 for it. A source switched on goes to the end, which
        // doesn't matter, as GetAvailableTriggerSources has an order of its own.
        if (std::get<int>(value) == 0 && sources.size() > 1)
            std::erase(sources, number);
        else if (std::get<int>(value) != 0 && std::ranges::count(sources, number) == 0)
            sources.push_back(number);
    };
    // Looks at the user's rights alone. A source that isn't allowed keeps its stored state.
    field.isEnabled = [source](const CModeData&) { return IsTriggerSourceAllowed(source); };
    return field;
}

// The same rule as in DUZPaneWnd::ShowsMatches, applied to the settings being edited. The two must
// agree, or the sheet would offer fields for a view that the pane doesn't show.
bool ShowsMatches(const Data& data)
{
    return data.m_uiType == Data::Matches && AreMatchesAllowed();
}

// Also true if trades are chosen but the account doesn't allow them, since the pane shows alerts
// then.
bool ShowsAlerts(const Data& data)
{
    return !ShowsMatches(data);
}

bool ShowsGrids(const Data& data)
{
    return ShowsMatches(data) && data.m_matchForm == Data::Grids;
}

// For any settings, exactly one of ShowsAlerts, ShowsGrids and ShowsTicker is true, so the fields
// for the three views exclude each other.
bool ShowsTicker(const Data& data)
{
    return ShowsMatches(data) && data.m_matchForm != Data::Grids;
}

std::vector<SettingsPage> MonitorPages()
{
    // The conditions are functions of the edited data, so one choice governs others: trades shown
    // as a ticker bring in the speed, trades in grids the number of grids. Fields without a
    // condition, such as the name kind and both column lists, apply whichever view is chosen. A
    // new setting also needs its entry in DUZModeData::s_settings to be stored.
    return {
        {IDS_PAGE_GENERAL,
         {
             ChoiceField(IDS_CONTENT, &Data::m_uiType, {{Data::Matches, IDS_MATCHES}, {Data::Alerts, IDS_ALERTS}})
                 .When<Data>([](const Data&) { return AreMatchesAllowed(); }),
             ListField(IDS_LIST, &Data::m_listID),
             CheckField(IDS_LOCK_LIST, &Data::m_lockSymbol),
             CheckField(IDS_FILTER_LIST, &Data::m_filterProd).When<Data>(ShowsAlerts),
             SourceField(AlertSource::StrategyCenter, IDS_STRATEGY_CENTER),
             SourceField(AlertSource::General, IDS_GENERAL_ALERTS),
             FontField(),
         }},
        {IDS_PAGE_DISPLAY,
         {
             ChoiceField(IDS_DISPLAY, &Data::m_matchForm, {{Data::Grids, IDS_AS_TABLE}, {Data::Ticker, IDS_AS_TICKER}})
                 .When<Data>(ShowsMatches),
             ChoiceField(IDS_SPEED, &Data::m_speed, NumberedItems(CMarquee::Fast, CMarquee::Slow, IDS_FIRST_SPEED))
                 .When<Data>(ShowsTicker),
             ChoiceField(IDS_GRID_COUNT, &Data::m_gridCount, NumberedItems(1, Data::MAX_GRIDS, IDS_ONE_GRID))
                 .When<Data>(ShowsGrids),
             ChoiceField(IDS_ALERT_ROWS, &Data::m_alertRows,
                         {{Data::ByTime, IDS_BY_TIME}, {Data::BySymbol, IDS_BY_SYMBOL}})
                 .When<Data>(ShowsAlerts),
             ChoiceField(IDS_NAME_KIND, &Data::m_nameKind, NameItems()),
             CheckField(IDS_SHOW_TITLE, &Data::m_showTitle),
             CheckField(IDS_SHOW_HEADER, &Data::m_showHeader),
             CheckField(IDS_SHOW_TRIANGLES, &Data::m_showUpDownSymbol),
             CheckField(IDS_SHOW_ID, &Data::m_showId),
             CheckField(IDS_SHOW_NAME, &Data::m_showName),
         }},
        {IDS_PAGE_COLUMNS,
         {
             OrderedField(IDS_MATCH_COLUMNS, &Data::m_matchOrder, &Data::m_matchColumns,
                          ColumnItems(MonitorColumn::Time, MonitorColumn::Market + 1)),
             OrderedField(IDS_ALERT_COLUMNS, &Data::m_alertOrder, &Data::m_alertColumns, AlertColumnItems()),
         }}};
}

// Ties the pages to PaneMode::Monitor, the mode that DUZModeData is declared with. The static_cast
// to Data in SourceField depends on this match.
const SettingsSheet sheet{PaneMode::Monitor, MonitorPages};

}  // namespace
