// CKChartPaneWnd: what its commands do.
#include "panes/kline/KChartPaneWnd.h"

#include "modules/common/Messages.h"
#include "modules/spreadsheet/Spreadsheet.h"
#include "panekit/tools/ToolMgr.h"
#include "panes/kline/ChartAreas.h"
#include "panes/kline/KChartCommands.h"

namespace {

constexpr UINT IDS_EXPORTED_TO = 21303;    // 已匯出至 %s
constexpr UINT IDS_EXPORT_FAILED = 62961;  // 指標輸出至Excel失敗

// A command that flips one bool of the chart settings. isSaved tells whether the flip marks the
// page's settings as modified.
struct Switch {
    UINT command;
    bool CKChartModeData::*setting;
    bool isSaved;
};

constexpr Switch SWITCHES[] = {
    {KChartCommand::ShowTitle, &CKChartModeData::m_showTitle, true},
    {KChartCommand::ShowHighLowPrice, &CKChartModeData::m_showHighLowPrice, true},
    {KChartCommand::ShowGrid, &CKChartModeData::m_showGrid, true},
    {KChartCommand::ShowIndicatorTitles, &CKChartModeData::m_showAllTAIndexTitle, false},
    {KChartCommand::ShowAverageTitles, &CKChartModeData::m_showMATitle, false},
    {KChartCommand::ShowBackMarks, &CKChartModeData::m_showMABackMark, false},
    {KChartCommand::ShowValueAxis, &CKChartModeData::m_showYCoord, false},
};

const Switch& SwitchOf(UINT command)
{
    // The command must be in SWITCHES, because the result of the search is dereferenced without a
    // check.
    return *std::ranges::find(SWITCHES, command, &Switch::command);
}

int MainChartOf(UINT command)
{
    // Command 8605 gives CloseLine, 8606 Candles and 8611 None. at() throws for a command outside
    // the range.
    return OFFERED_MAIN_CHARTS.at(command - KChartCommand::FirstMainChart);
}

int OverlayOf(UINT command)
{
    // Command 8620 stands for FirstAverage and 8622 for the indicator ID two above it, so the
    // overlay IDs must follow one another without gaps.
    return IndicatorId::FirstAverage + static_cast<int>(command - KChartCommand::FirstOverlay);
}

// Returns null when the main chart has the focus. The pointer leads into the layout, whose entries
// InsertSubChart rearranges, so get it again after an insertion.
CKChartSubSetting* GetFocusedSubChart(CKChartModeData& settings)
{
    const int position = GetFocusedPosition(settings);
    return position == CKChartModeData::MAIN_CHART ? nullptr : &settings.GetSubSetting(settings.m_freq, position);
}

}  // namespace

void CKChartPaneWnd::OnFrequency(UINT command)
{
    const int frequency = CFrequencyUtility::SwitchFrequencyType(command);
    // Choosing the current frequency again does nothing, so the page is not marked as modified.
    if (std::exchange(GetKChartModeData().m_freq, frequency) == frequency)
        return;
    CreateChartWnd();
    m_chart->OnFrequencyChanged();
    RecalcLayout();
    SetPageModified(Modified::Settings);
}

void CKChartPaneWnd::OnUpdateFrequency(CCmdUI* item)
{
    item->SetRadio(CFrequencyUtility::SwitchFrequencyType(item->m_nID) == m_chart->GetChartFrequency());
}

void CKChartPaneWnd::OnAdjustedPrices()
{
    const int now = GetKChartModeData().m_freq;
    // The adjusted frequencies must follow in the same order as day, week and month, because one
    // distance serves them all. An adjusted frequency goes back through Unadjusted.
    const int other =
        CFrequencyUtility::IsDWM(now) ? now + FREQ_ADJUSTED_DAY - FREQ_DAY : CFrequencyUtility::Unadjusted(now);
    // OnFrequency expects a menu command, so the frequency is translated into one first.
    OnFrequency(CFrequencyUtility::SwitchKChartPopupID(other));
}

void CKChartPaneWnd::OnMainChart(UINT command)
{
    RestoreAreas();
    GetKChartModeData().SetMainChartTypeAll(MainChartOf(command));
    CommitSettings();
}

void CKChartPaneWnd::OnUpdateMainChart(CCmdUI* item)
{
    const CKChartModeData& settings = GetKChartModeData();
    const int type = MainChartOf(item->m_nID);
    // Disabling None while no sub-chart is shown keeps the chart from losing its last area.
    item->Enable(settings.m_showPan[ChartPage::MainChart] && CanShowMainChart(settings, type));
    item->SetRadio(type == GetMainChartType());
}

void CKChartPaneWnd::OnOverlay(UINT command)
{
    CKChartMainSetting& main = GetKChartModeData().GetMainSetting(GetKChartModeData().m_freq);
    main.ShowOverlay(OverlayOf(command), !main.IsOverlayShown(OverlayOf(command)));
    CommitSettings();
}

void CKChartPaneWnd::OnUpdateOverlay(CCmdUI* item)
{
    const CKChartModeData& settings = GetKChartModeData();
    item->SetCheck(settings.GetMainSetting(settings.m_freq).IsOverlayShown(OverlayOf(item->m_nID)));
}

// Replaces the indicator of the focused sub-chart. If the main chart has the focus, a new
// sub-chart is inserted directly below it instead.
void CKChartPaneWnd::OnIndicator(UINT command)
{
    CKChartModeData& settings = GetKChartModeData();
    const int id = GetIndicatorOfCommand(command);
    // A command of the range that belongs to no known indicator is ignored.
    if (!FindTASpec(id))
        return;
    CKChartSubSetting* sub = GetFocusedSubChart(settings);
    if (!sub) {
        // InsertSubChart keeps only the sub-charts that are shown, so a maximized area must be
        // restored first or the hidden ones would be lost.
        RestoreAreas();
        const Result<int> position = InsertSubChart(settings);
        // With all positions taken, InsertSubChart fails before it changes the layout, so there is
        // nothing to undo.
        if (!position)
            return ShowError(this, position.error());
        sub = &settings.GetSubSetting(settings.m_freq, *position);
        settings.m_focusIndex = 0;  // focuses the main chart: else the next indicator would replace this one
    }
    sub->SetIndicatorID(id);
    // InsertSubChart has applied defaults too, but before the indicator was known, so they are
    // applied again for the new ID.
    settings.ApplyFreqDefaults(settings.m_freq, *sub);
    CommitSettings();
}

void CKChartPaneWnd::OnUpdateIndicator(CCmdUI* item)
{
    const CKChartSubSetting* sub = GetFocusedSubChart(GetKChartModeData());
    item->Enable(TakesIndicators(GetMainChartType()));
    item->SetRadio(sub && sub->GetIndicatorID() == GetIndicatorOfCommand(item->m_nID));
}

void CKChartPaneWnd::OnRemoveArea()
{
    // The areas hidden by maximizing must count again; otherwise the one visible area would be
    // taken for the last and could not be removed.
    RestoreAreas();
    if (const Result<> removed = RemoveFocusedArea(GetKChartModeData()))
        CommitSettings();
    else
        ShowError(this, removed.error());
}

void CKChartPaneWnd::OnUpdateAreas(CCmdUI* item)
{
    item->Enable(TakesIndicators(GetMainChartType()));
}

void CKChartPaneWnd::OnSlice(UINT command)
{
    RestoreAreas();
    // Command 9242 gives one area and 9245 four: candles and three sub-charts.
    SliceIntoAreas(GetKChartModeData(), static_cast<int>(command - KChartCommand::OneArea) + 1);
    CommitSettings();
}

void CKChartPaneWnd::OnLogScale()
{
    CKChartModeData& settings = GetKChartModeData();
    // Any scale other than the linear one returns to linear.
    settings.SetCoordAll(settings.GetCoord() == PriceScale::Linear ? PriceScale::Logarithmic : PriceScale::Linear);
    CommitSettings();
}

void CKChartPaneWnd::OnSwitch(UINT command)
{
    // For a bool, ^= true flips the value. Switches that are not saved take effect in the chart
    // without marking the settings as modified.
    GetKChartModeData().*SwitchOf(command).setting ^= true;
    if (SwitchOf(command).isSaved)
        CommitSettings();
    else
        ShowSettings();
    // Switching the value axis also returns the bars to their default width. OnBarWidth then marks
    // the view as modified, though not the settings.
    if (command == KChartCommand::ShowValueAxis)
        OnBarWidth(ChartCommand::DefaultBarWidth);
}

void CKChartPaneWnd::OnUpdateSwitch(CCmdUI* item)
{
    item->SetCheck(GetKChartModeData().*SwitchOf(item->m_nID).setting);
}

void CKChartPaneWnd::OnBarWidth(UINT command)
{
    m_chart->OnPaneCommand(command);
    SetPageModified(Modified::View);
}

void CKChartPaneWnd::OnExport()
{
    TextTable table = m_chart->ExportData();
    // This test must come before the title row is inserted, since the table is never empty
    // afterwards.
    if (table.empty()) {
        ShowMessageBoxById(this, IDS_EXPORT_FAILED);
        return;
    }
    const CString title = m_symbol->GetID() + " " + m_symbol->GetName() + " "
                          + CFrequencyUtility::GetKChartString(m_chart->GetChartFrequency());
    table.insert(table.begin(), TextRow{title});
    // A title with characters that a file name cannot have is replaced by the stock's ID. The
    // title row keeps the full text.
    const Result<Path> file = DDETA(IsPlainFileName(title) ? title : m_symbol->GetID(), table);
    if (!file)
        return ShowError(this, file.error());
    // Without a tool manager the export still succeeds, just without a status text. The text names
    // only the last folder and the file, such as b\c for a\b\c.
    if (const CToolMgr* tools = GetToolMgr())
        tools->ShowStatus(
            Format(LoadString(IDS_EXPORTED_TO), CString((file->parent_path().filename() / file->filename()).string())));
}

void CKChartPaneWnd::OnUpdateExport(CCmdUI* item)
{
    // Builds the whole export table just to learn whether it has rows, so each update costs as
    // much as preparing an export.
    item->Enable(TakesIndicators(GetMainChartType()) && !m_chart->ExportData().empty());
}

void CKChartPaneWnd::OnInspector()
{
    // Keys can run the command without its menu item, so the condition of OnUpdateInspector is
    // tested here as well.
    if (m_chart->IsToolAllowed(Tool::Inspector))
        GetToolMgr()->ChooseTool(Tool::Inspector, *m_chart);
}

void CKChartPaneWnd::OnUpdateInspector(CCmdUI* item)
{
    item->Enable(m_chart->IsToolAllowed(Tool::Inspector));
    item->SetCheck(m_chart->GetCurrentToolID() == Tool::Inspector);
}

int CKChartPaneWnd::GetMainChartType() const
{
    return GetKChartModeData().GetMainChartType(GetKChartModeData().m_freq);
}

// Ends the maximizing of an area. Without this call the hidden areas would be missing when areas are counted.
void CKChartPaneWnd::RestoreAreas()
{
    if (GetKChartModeData().HasMaximizedArea(GetKChartModeData().m_freq))
        m_chart->OnSubChartsChanged();
}

void CKChartPaneWnd::ShowSettings()
{
    // Before the pane is ready the change just stays in the settings, and m_chart is not touched.
    if (!IsReady())
        return;
    // CreateChartWnd tells whether it made a new chart. An existing one has to be told about the
    // change, and the layout is then computed for either.
    if (!CreateChartWnd())
        m_chart->OnSettingsChanged();
    RecalcLayout();
}

// The usual end of a command that changes settings. The page is marked as modified even if the
// pane is not ready to show the change.
void CKChartPaneWnd::CommitSettings()
{
    ShowSettings();
    SetPageModified(Modified::Settings);
}
