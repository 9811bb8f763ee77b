// CKChartPaneWnd: how it is created and destroyed, its symbol and list, and the events of the market.
#include "panes/kline/KChartPaneWnd.h"

#include "app/commands/PageCommands.h"
#include "charts/kline/kinds/ChartKinds.h"
#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "panes/kline/KChartCommands.h"

namespace {

constexpr UINT IDS_WINDOW_TYPE = 36011;  // 技術分析
const WindowType<CKChartModeData, CKChartPaneWnd> windowType(IDS_WINDOW_TYPE, {.isChartOfSymbol = true});

constexpr UINT ID_CHART = 101;
constexpr UINT ID_BOTTOM_BAR = 8551;
constexpr UINT ID_SIDE_BAR = 8550;
constexpr UINT ID_INSPECTOR = 9096;

constexpr UINT FirstFrequency = CFrequencyUtility::ID_FIRST_FREQUENCY;
constexpr UINT LastFrequency = CFrequencyUtility::ID_LAST_FREQUENCY;

}  // namespace

using namespace KChartCommand;

const MessageMap CKChartPaneWnd::s_messages{
    &CSymbolPaneWnd::s_messages,
    {
        {WM_CREATE, &CKChartPaneWnd::OnCreate},
        {WM_QUOTE_EVENT, &CKChartPaneWnd::OnQuoteEvent},
        {WM_LOGIN_EVENT, &CKChartPaneWnd::OnLoginEvent},
        {WM_REFRESH_PANE, &CKChartPaneWnd::OnRefresh},

        {WM_SIZE, &CKChartPaneWnd::RecalcLayout},
        {WM_LAY_OUT_PANE, &CKChartPaneWnd::RecalcLayout},
        {WM_HSCROLL, &CKChartPaneWnd::OnHScroll},
        {WM_VSCROLL, &CKChartPaneWnd::OnVScroll},
        {WM_LBUTTONDOWN, &CKChartPaneWnd::OnLButtonDown},
        {WM_MOUSEMOVE, &CKChartPaneWnd::OnMouseMove},
        {WM_LBUTTONUP, &CKChartPaneWnd::OnLButtonUp},
        {WM_SETCURSOR, &CKChartPaneWnd::OnSetCursor},

        {WM_KEYDOWN, &CKChartPaneWnd::OnKeyDown},
        {WM_SYSKEYDOWN, &CKChartPaneWnd::OnSysKeyDown},
        {WM_CHAR, &CKChartPaneWnd::OnChar},
        {WM_CONTEXTMENU, &CKChartPaneWnd::OnContextMenu},
        {UpdateCommand{PageCommand::Home}, &CKChartPaneWnd::OnUpdateFrameKey},
        {UpdateCommand{PageCommand::Back, PageCommand::Forward}, &CKChartPaneWnd::OnUpdateFrameKey},
        {UpdateCommand{PaneCommand::PreviousSymbol, PaneCommand::NextSymbol}, &CKChartPaneWnd::OnUpdateStep},
        {Command{FrequencyMenu}, &CKChartPaneWnd::OnButtonMenu},
        {Command{ToolMenu}, &CKChartPaneWnd::OnButtonMenu},

        {Command{FirstFrequency, LastFrequency}, &CKChartPaneWnd::OnFrequency},
        {UpdateCommand{FirstFrequency, LastFrequency}, &CKChartPaneWnd::OnUpdateFrequency},
        {Command{AdjustedPrices}, &CKChartPaneWnd::OnAdjustedPrices},
        {Command{FirstMainChart, LastMainChart}, &CKChartPaneWnd::OnMainChart},
        {UpdateCommand{FirstMainChart, LastMainChart}, &CKChartPaneWnd::OnUpdateMainChart},
        {Command{FirstOverlay, LastOverlay}, &CKChartPaneWnd::OnOverlay},
        {UpdateCommand{FirstOverlay, LastOverlay}, &CKChartPaneWnd::OnUpdateOverlay},
        {Command{FirstIndicator, LastIndicator}, &CKChartPaneWnd::OnIndicator},
        {UpdateCommand{FirstIndicator, LastIndicator}, &CKChartPaneWnd::OnUpdateIndicator},
        {Command{RemoveArea}, &CKChartPaneWnd::OnRemoveArea},
        {UpdateCommand{AddSubChart, RemoveArea}, &CKChartPaneWnd::OnUpdateAreas},
        {Command{OneArea, NineAreas}, &CKChartPaneWnd::OnSlice},
        {Command{MagnifyArea}, &CKChartPaneWnd::OnMagnifyArea},
        {Command{LogScale}, &CKChartPaneWnd::OnLogScale},
        {Command{ShowGrid, ShowValueAxis}, &CKChartPaneWnd::OnSwitch},
        {Command{ShowTitle}, &CKChartPaneWnd::OnSwitch},
        {UpdateCommand{ShowTitle}, &CKChartPaneWnd::OnUpdateSwitch},
        {Command{ShowHighLowPrice}, &CKChartPaneWnd::OnSwitch},
        {UpdateCommand{ShowHighLowPrice}, &CKChartPaneWnd::OnUpdateSwitch},
        {Command{ChartCommand::MoreBars, ChartCommand::DefaultBarWidth}, &CKChartPaneWnd::OnBarWidth},
        {Command{Export}, &CKChartPaneWnd::OnExport},
        {UpdateCommand{Export}, &CKChartPaneWnd::OnUpdateExport},
        {Command{Inspector}, &CKChartPaneWnd::OnInspector},
        {UpdateCommand{Inspector}, &CKChartPaneWnd::OnUpdateInspector},

        {Command{ChooseFrequency}, &CKChartPaneWnd::OnChooseFrequency},
        {Command{ChooseMainChart}, &CKChartPaneWnd::OnChooseMainChart},
        {Command{ChooseIndicator, EditParameters}, &CKChartPaneWnd::OnEditIndicator},
        {UpdateCommand{ChooseIndicator, EditParameters}, &CKChartPaneWnd::OnUpdateEditIndicator},
        {Command{AddSubChart}, &CKChartPaneWnd::OnAddSubChart},
        {Command{PaneCommand::Settings}, &CKChartPaneWnd::OnSheet},
        {Command{IndicatorSheet}, &CKChartPaneWnd::OnSheet},
        {Command{MainChartSettings, IndicatorSettings}, &CKChartPaneWnd::OnSheet},
        {UpdateCommand{MainChartSettings, IndicatorSettings}, &CKChartPaneWnd::OnUpdatePartOfSheet},
        {Command{FirstListedSet, LastListedSet}, &CKChartPaneWnd::OnListedSet},
        {UpdateCommand{FirstListedSet, LastListedSet}, &CKChartPaneWnd::OnUpdateListedSet},
        {Command{ChooseSet}, &CKChartPaneWnd::OnChooseSet},
        {Command{SaveSet}, &CKChartPaneWnd::OnSaveSet},
        {Command{ManageSets}, &CKChartPaneWnd::OnManageSets},
        {UpdateCommand{ChooseSet, ManageSets}, &CKChartPaneWnd::OnUpdateUnlessLocked},
        {Command{ChartCommand::ChooseComparedSymbol}, &CKChartPaneWnd::OnChooseComparedSymbol},
        {Command{SearchSymbol}, &CKChartPaneWnd::OnSearchSymbol},
        {UpdateCommand{SearchSymbol}, &CKChartPaneWnd::OnUpdateSearchSymbol},
    }};

// The chart object exists from the start, so m_chart can be used before its window does; OnCreate
// makes the window later. Its type must agree with the initial m_chartType in the header, also
// Candles, because CreateChartWnd compares the wanted type with that member and not with the
// object itself.
CKChartPaneWnd::CKChartPaneWnd()
    : m_chart(MakeChartWnd(MainChart::Candles, *this))
{
}

CKChartPaneWnd::~CKChartPaneWnd()
{
    DestroyWindow();  // destroys the window first, because the chart still asks for the symbol and the settings
}

int CKChartPaneWnd::OnCreate(CREATESTRUCT* cs)
{
    // The four children are created before the base class handles the message, so whatever it runs
    // can already reach them. The first failure stops the chain, and -1 makes Windows give up
    // creating the pane.
    if (!m_inspector.Create(this, ID_INSPECTOR) || !m_bottomBar.Create(this, ID_BOTTOM_BAR)
        || !m_sideBar.Create(WS_CHILD | SBS_VERT, {}, this, ID_SIDE_BAR) || !m_chart->Create(this, ID_CHART))
        return -1;
    return CSymbolPaneWnd::OnCreate(cs);
}

// The chart is told of a symbol change when the tab goes to the back. The base call comes first,
// so that GetStockKey() already answers with the record, or null, that the base class left in
// m_symbol.
void CKChartPaneWnd::SetTabActive(BOOL active)
{
    CSymbolPaneWnd::SetTabActive(active);
    if (!active)
        m_chart->OnSymbolChanged();
}

void CKChartPaneWnd::ApplyModeData(CModeData* edited)
{
    // A reference, read again after the settings are replaced: the code relies on the object
    // staying in place while its contents change. The old ids are therefore copied by value;
    // references to them would show the new values, and neither comparison below would find a
    // difference.
    CKChartModeData& settings = GetKChartModeData();
    const CString oldSymbol = settings.m_symbolID;
    const CListID oldList = settings.m_listID;
    // Names CPaneWnd and not the direct base CSymbolPaneWnd, so an override there is passed over.
    // The steps for a changed list or symbol follow here.
    CPaneWnd::ApplyModeData(edited);

    // The list comes before the symbol, so the new list is loaded when the symbol is set up and
    // announced. If just the list differs, the chart keeps its symbol and the second block is
    // skipped.
    if (settings.m_listID != oldList) {
        LoadSymbolList();
        RefreshActiveFrame();
        BroadcastSymbolList();
    }
    if (settings.m_symbolID != oldSymbol) {
        SetupSymbol();
        RefreshFrameTabs();
        BroadcastSymbol();
    }
    // Runs even if list and symbol are the same, since the edit may have changed the rotation
    // switch or its cycle time, which GetRotationSeconds reads from the settings.
    RestartRotation();
    CommitSettings();
}

void CKChartPaneWnd::SetupSymbol()
{
    GetKChartModeData().InitCompareSymbol();
    // The local is not read, but it lives until the function returns. What it holds is thus not
    // released before the chart has moved to the new symbol.
    const auto oldSymbol = OpenSymbol();
    // A newly made chart has been through Initialize with the new symbol already in place. A chart
    // that was kept must be told of the change instead.
    if (!CreateChartWnd())
        m_chart->OnSymbolChanged();
    RecalcLayout();
}

// Replaces the chart object if the chosen main chart needs a different one. True means that a new
// chart was made, initialized and laid out; on false the caller must still pass its change on to
// the old chart.
bool CKChartPaneWnd::CreateChartWnd()
{
    const int type = GetMainChartType();
    // The exchange hands over the former type and stores the new one in the same step, so
    // m_chartType is up to date on both paths, even when the two types share a chart.
    if (ShareChartWnd(type, std::exchange(m_chartType, type)))
        return false;
    // Must be asked before the exchange, while m_chart is still the old chart.
    const bool wasInspecting = m_chart->GetInspectedPlace().has_value();
    m_chart->ReleaseTool();
    m_chart->DestroyWindow();
    // The new chart is made first, then the old one moves to m_lastChart. That assignment deletes
    // the chart replaced the time before, so at most one destroyed chart is kept, and it is freed
    // at the next replacement or with the pane.
    m_lastChart = std::exchange(m_chart, MakeChartWnd(type, *this));
    m_chart->Create(this, ID_CHART);
    m_chart->Initialize();
    RecalcLayout();
    // The inspected place itself is not carried over: inspection starts again at the last bar,
    // after the new chart has been initialized and given its size.
    if (wasInspecting)
        m_chart->InspectLastBar();
    return true;
}

// Gives 0 while rotation is switched off, whatever cycle time is still stored in the settings.
int CKChartPaneWnd::GetRotationSeconds() const
{
    const CKChartModeData& settings = GetKChartModeData();
    return settings.m_symbolRotate ? settings.m_symbolCycleTime : 0;
}

void CKChartPaneWnd::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (!IsLive() || !notice)
        return;
    // Lists are brought up to date before the chart hears of the event. The same event then still
    // goes on to the code below.
    if (event == NyDEvent::GroupChange || event == NyDEvent::GroupTypeChange)
        OnListsChanged();

    // The symbol's record handles the event first, as its result is an argument of the chart's
    // call, so the chart sees a record that is already updated. Without a record, a change of
    // exchanges or their symbols is the occasion to try again to open the symbol; other events
    // have nothing to act on.
    if (m_symbol)
        m_chart->OnDataNotify(event, notice, m_symbol->OnNyDSDataNotify(event, notice));
    else if (event == NyDEvent::ExchChange || event == NyDEvent::ExchSymbolChange)
        SetupSymbol();
}

// Reloads the chart after a login, and lays out the pane again: the user's lists or the system parameters may have
// changed.
void CKChartPaneWnd::OnLoginEvent(int kind, const VELS_NOTIFY* notice)
{
    // A missing notice becomes -1, and the event still reaches the list and layout steps at the
    // end. A code is compared together with its kind, because the number alone does not tell which
    // set of codes it belongs to.
    const int code = notice ? notice->code : -1;
    const bool bringsOtherRights = kind == VelsNotify::Connection && code == VelsResult::Accepted;
    if (bringsOtherRights || (kind == VelsNotify::Call && code == VelsCall::IndexKDataChanged))
        m_chart->RefreshData();
    OnListsChanged();
    RecalcLayout();
}

// The base class refreshes in either case; the chart reloads its symbol only while the pane is
// live, the same condition under which OnQuoteEvent accepts events.
void CKChartPaneWnd::OnRefresh()
{
    CSymbolPaneWnd::OnRefresh();
    if (IsLive())
        m_chart->ReloadSymbol();
}
