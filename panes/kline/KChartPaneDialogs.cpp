// CKChartPaneWnd: the commands that open a dialog, and the indicator sets.
#include "panes/kline/KChartPaneWnd.h"

#include "market/choosers/SearchSymbol.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "panes/kline/ChartAreas.h"
#include "panes/kline/KChartCommands.h"
#include "panes/kline/KChartParamDlg.h"
#include "panes/kline/dialogs/KChartDialogs.h"
#include "platform/menus/Menu.h"

using namespace KChartCommand;

namespace {

KChartPages GetPagesOf(UINT command)
{
    switch (command) {
    case IndicatorSheet: return KChartPages::AllFromAverages;
    case MainChartSettings: return KChartPages::MainChart;
    case IndicatorSettings: return KChartPages::Indicators;
    default: return KChartPages::All;
    }
}

}  // namespace

// The edit function gets a copy of the settings; what AskFrequency returns decides whether
// EditCopy applies that copy or drops it.
void CKChartPaneWnd::OnChooseFrequency()
{
    EditCopy([this](CKChartModeData& copy) { return AskFrequency(this, copy); });
}

void CKChartPaneWnd::OnChooseMainChart()
{
    // Comes before EditCopy, which copies the live settings at once. Anything changed in them
    // later would be overwritten when the copy is applied.
    RestoreAreas();
    EditCopy([this](CKChartModeData& copy) { return AskMainChart(this, copy); });
}

void CKChartPaneWnd::EditFocusedIndicators()
{
    RunCommand(ChooseIndicator);
}

void CKChartPaneWnd::OnEditIndicator(UINT command)
{
    // Read before the dialog opens, so the answer goes to the area that had the focus when the
    // command came.
    const int position = GetFocusedPosition(GetKChartModeData());
    EditCopy([&](CKChartModeData& copy) {
        if (position == CKChartModeData::MAIN_CHART)
            return AskKChartSettings(this, copy, KChartPages::Overlays);
        return command == ChooseIndicator ? AskSubChartIndicator(this, copy, position)
                                          : AskSubChartParams(this, copy, position);
    });
}

void CKChartPaneWnd::OnUpdateEditIndicator(CCmdUI* item)
{
    const CKChartModeData& settings = GetKChartModeData();
    const bool isMain = GetFocusedPosition(settings) == CKChartModeData::MAIN_CHART;
    // The page that must be shown depends on the focus: Overlays for the main chart, SubCharts for
    // the rest. EditParameters does without that page, but not without a main chart that takes
    // indicators.
    const bool isAllowed = settings.m_showPan[isMain ? ChartPage::Overlays : ChartPage::SubCharts];
    item->Enable(TakesIndicators(GetMainChartType()) && (isAllowed || item->m_nID == EditParameters));
}

void CKChartPaneWnd::OnAddSubChart()
{
    RestoreAreas();
    EditCopy([this](CKChartModeData& copy) {
        // The sub-chart is inserted into the copy, so an error or a cancelled dialog drops it
        // along with the copy.
        const Result<int> position = InsertSubChart(copy);
        if (!position)
            ShowError(this, position.error());
        else
            // While the new sub-chart is hidden, the dialog's title says that it is added, not changed. OK shows it.
            copy.GetSubSetting(copy.m_freq, *position).SubChart = false;
        return position && AskSubChartIndicator(this, copy, *position);
    });
}

void CKChartPaneWnd::OnSheet(UINT command)
{
    if (IsPageLocked())
        return;
    RestoreAreas();
    EditCopy([&](CKChartModeData& copy) { return AskKChartSettings(this, copy, GetPagesOf(command)); });
}

void CKChartPaneWnd::OnUpdatePartOfSheet(CCmdUI* item)
{
    const std::vector<int>& shown = GetKChartModeData().m_showPan;
    item->Enable(item->m_nID == MainChartSettings ? shown[ChartPage::MainChart]
                                                  : shown[ChartPage::Overlays] || shown[ChartPage::SubCharts]);
}

void CKChartPaneWnd::InsertListedSets(CMenu& menu)
{
    // Kept until the next menu is built, because OnListedSet finds a name by its offset from
    // FirstListedSet. Three sets get FirstListedSet to FirstListedSet + 2, and the separator goes
    // to position 3.
    m_listedSets = GetListedIndicatorSets();
    UINT position = 0;
    for (; position < m_listedSets.size(); ++position)
        menu.InsertMenu(position, MF_BYPOSITION, FirstListedSet + position, EscapeMnemonics(m_listedSets[position]));
    menu.InsertMenu(position, MF_BYPOSITION | MF_SEPARATOR);
}

void CKChartPaneWnd::OnListedSet(UINT command)
{
    // The subtraction is unsigned, so a command below FirstListedSet wraps to a huge number and is
    // turned away too.
    if (command - FirstListedSet >= m_listedSets.size())
        return;
    const CString name = m_listedSets[command - FirstListedSet];
    // True also means that the window still exists, so the member may be written.
    if (EditCopy([&](CKChartModeData& copy) { return LoadIndicatorSet(name, copy); }))
        m_currentSet = name;
}

void CKChartPaneWnd::OnUpdateListedSet(CCmdUI* item)
{
    const UINT index = item->m_nID - FirstListedSet;
    item->SetRadio(index < m_listedSets.size() && EqualsNoCase(m_listedSets[index], m_currentSet));
}

void CKChartPaneWnd::OnChooseSet()
{
    std::optional<CString> name;
    if (EditCopy([&](CKChartModeData& copy) {
            // The name is declared outside the edit function because it is needed after the copy
            // is applied. EditCopy succeeds only if the edit did, and then the name has a value.
            name = AskForIndicatorSet(this);
            return name && LoadIndicatorSet(*name, copy);
        }))
        m_currentSet = *name;
}

void CKChartPaneWnd::OnSaveSet()
{
    if (const auto name =
            AskAlone(*this, [this] { return AskToSaveIndicatorSet(this, CKChartModeData(GetKChartModeData())); }))
        m_currentSet = *name;
}

void CKChartPaneWnd::OnManageSets()
{
    // Declared in the condition, the guard lives until the end of the if statement and so spans
    // the whole dialog.
    if (CSingleDBChecker guard; guard.Check(this))
        ManageIndicatorSets(this);
}

void CKChartPaneWnd::OnChooseComparedSymbol()
{
    EditCopy([this](CKChartModeData& copy) {
        const std::optional<CString> id = AskForSymbol(this, {});
        if (id)
            copy.SetCompareSymbol(*id);
        return id.has_value();
    });
}

void CKChartPaneWnd::OnSearchSymbol()
{
    const std::optional<CString> id = AskAlone(*this, [this] { return AskForSymbol(this, {}); });
    // Other panes hear of the symbol only after this one has accepted it.
    if (id && OnSymbolSync(*id))
        BroadcastSymbol();
}

void CKChartPaneWnd::OnUpdateSearchSymbol(CCmdUI* item)
{
    item->Enable(!GetKChartModeData().m_lockSymbol);
}

// Runs an edit on a copy of the settings and applies the copy if the edit returns true. The result
// is true only if the copy was applied and the window outlived that, so callers must not touch
// members after false.
bool CKChartPaneWnd::EditCopy(const Edit& edit)
{
    CKChartModeData copy = GetKChartModeData();
    // IsReady is asked after the dialog, since the pane's state can change while the dialog is
    // open.
    if (!AskAlone(*this, [&] { return edit(copy); }) || !IsReady())
        return false;
    // Applying the settings may destroy this window, and the object with it. The handle is
    // therefore kept in a local variable, and no member is read afterwards.
    const HWND self = m_hWnd;
    ApplyModeData(&copy);
    return IsWindow(self);
}
