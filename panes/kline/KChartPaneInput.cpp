// CKChartPaneWnd: keys, typed codes and menus.
#include "panes/kline/KChartPaneWnd.h"

#include "app/MainFrameInterface.h"
#include "app/commands/PageCommands.h"
#include "app/settings/SysParam.h"
#include "charts/indicators/Catalog.h"
#include "panekit/tools/drawings/DrawingList.h"
#include "panes/kline/ChartAreas.h"
#include "panes/kline/KChartCommands.h"
#include "panes/kline/KeyBoardMap.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDM_CHART_PANE = 8580;
constexpr UINT IDM_PANE_WITHOUT_CHART = 8540;
constexpr UINT IDM_DRAWING_TOOLS = 25286;
constexpr UINT IDS_SWITCH_SYMBOL = 43681;  // 切換商品...

// Positions of the submenus in IDM_CHART_PANE
enum MenuPosition { Frequencies, MainCharts, Overlays, Indicators };

// Alt wins when Control is held as well. Shift is not looked at, so a key with Shift counts as
// plain.
ChartKey::Modifier GetHeldModifier()
{
    return IsKeyDown(VK_MENU) ? ChartKey::Alt : IsKeyDown(VK_CONTROL) ? ChartKey::Control : ChartKey::Plain;
}

// Builds one popup per category, in the order of IN_ORDER. The commands come from the catalog, so
// a new catalog entry appears here without a change to a menu resource.
CMenu MakeIndicatorMenu()
{
    CMenu menu;
    for (const int category : IndicatorCategory::IN_ORDER) {
        const TAIndexCategoryInfo info = GetIndicatorCategoryInfo(category);
        CMenu& indicators = menu.AppendPopup(info.title);
        for (int position = 0; position < info.count; ++position) {
            const TAIndexCatalogEntry entry = GetIndicatorCatalogEntry(category, position);
            indicators.AppendMenu(MF_STRING, entry.command, EscapeMnemonics(entry.title));
        }
    }
    return menu;
}

// Renames a menu item whose usual key runs another command in this pane, so that the menu does not name that key.
void NameFrameKey(CCmdUI* item)
{
    constexpr struct {
        UINT command, key, text;
    } rows[] = {
        {PageCommand::Home, VK_F12, 21991},       {PageCommand::Back, VK_F2, 21992},
        {PageCommand::Forward, VK_F3, 21993},     {PaneCommand::PreviousSymbol, VK_SUBTRACT, 21994},
        {PaneCommand::NextSymbol, VK_ADD, 21995},
    };
    // The key is looked up as if no drawing tool were current, so the text does not change with
    // the tool.
    for (const auto& [command, key, text] : rows)
        if (command == item->m_nID && !item->m_pOther && GetCommandOfKey(GetSysParam().KeyBoardType, {key}, false) != 0)
            item->SetText(LoadString(text));
}

}  // namespace

BOOL CKChartPaneWnd::PreTranslateMessage(MSG* message)
{
    const CWnd* target = FromHandle(message->hwnd);
    const bool isClick = message->message == WM_LBUTTONDOWN || message->message == WM_RBUTTONDOWN;
    // A click on a child of the chart leaves the focus alone; elsewhere the pane takes it. The
    // message still goes to the base class, so the click also does its usual work.
    if (isClick && !m_chart->IsChild(target))
        SetFocus();
    if (isClick || message->message == WM_KEYDOWN)
        RestartRotation();
    return CSymbolPaneWnd::PreTranslateMessage(message);
}

// Escape first deselects a drawing; only the next one leaves the page.
int CKChartPaneWnd::OnSyncCommand(int key)
{
    if (key != VK_ESCAPE || !m_chart->GetDrawings().GetSelection())
        return FALSE;
    m_chart->ReleaseTool();
    return TRUE;
}

// The result tells whether the code is known, not whether its command ran: RunCommand drops a
// disabled command, and the code still counts as used.
BOOL CKChartPaneWnd::RunKeyText(CString& code)
{
    const UINT command = GetCommandOfCode(GetSysParam().KeyBoardType, code);
    if (command != 0)
        RunCommand(command);
    return command != 0;
}

BOOL CKChartPaneWnd::RunKeyCode(UINT key, BOOL& passOn)
{
    passOn = TRUE;
    return RunKey(key);
}

void CKChartPaneWnd::OnKeyDown(UINT key)
{
    // The pane's own keys come first, then the chart window, which answers nonzero for a key it
    // has used. What is left goes to OnChartKey, but only with the pointer, so that it does not
    // disturb a drawing tool.
    if (RunKey(key) || m_chart->SendMessage(WM_KEYDOWN, key))
        return;
    if (m_chart->GetCurrentToolID() == Tool::Pointer)
        m_chart->OnChartKey(key);
}

LRESULT CKChartPaneWnd::OnSysKeyDown(WPARAM key, LPARAM)
{
    // Keys without a command must reach Default, or Windows would no longer handle its own Alt
    // combinations, such as Alt+F4.
    return RunKey(static_cast<UINT>(key)) ? 0 : Default();
}

LRESULT CKChartPaneWnd::OnChar(WPARAM character, LPARAM flags)
{
    return m_chart->SendMessage(WM_CHAR, character, flags);
}

bool CKChartPaneWnd::RunKey(UINT key)
{
    const bool isToolCurrent = m_chart->GetCurrentToolID() != Tool::Pointer;
    // A current drawing tool keeps most keys from being commands. With SlashCodes, Ctrl+F3 shows
    // the grid under the pointer but gives 0 under a tool, while Page Down steps to the next
    // symbol in both cases.
    const UINT command = GetCommandOfKey(GetSysParam().KeyBoardType, {key, GetHeldModifier()}, isToolCurrent);
    if (command != 0)
        RunCommand(command);
    return command != 0;
}

// Runs the command later, because many open a dialog, and only if its menu item is enabled.
void CKChartPaneWnd::RunCommand(UINT command)
{
    // Drawing tools go another way: the chart says whether the tool is allowed, and the command is
    // handled at once instead of being posted.
    if (command >= ID_TOOL_FIRST && command <= ID_TOOL_LAST) {
        if (m_chart->IsToolAllowed(static_cast<int>(command - ID_TOOL_FIRST)))
            HandleMenuCommand(command, nullptr);
        return;
    }
    CCmdUI state(command);
    state.DoUpdate(this, FALSE);
    if (state.IsEnabled())
        PostMessage(WM_COMMAND, command);
}

void CKChartPaneWnd::OnContextMenu(CWnd* /*clicked*/, CPoint screenPoint)
{
    CRect name = m_chart->GetTitleHotRect();
    // The title rectangles are in the chart's client coordinates, but the clicked point is in
    // screen coordinates. The converted rectangle also gives the place of the menu, just below the
    // title.
    m_chart->ClientToScreen(&name);
    if (name.PtInRect(screenPoint))
        return ShowSymbolMenu({name.left, name.bottom});
    name = m_chart->GetSecondTitleRect();
    m_chart->ClientToScreen(&name);
    if (name.PtInRect(screenPoint))
        return ShowComparedSymbolMenu({name.left, name.bottom});
    CMenu menu = MakePaneMenu();
    // The listed sets go to the top of whichever submenu holds ChooseSet, so moving that command
    // in the resource takes the list along.
    if (CMenu* sets = menu.FindMenuHolding(KChartCommand::ChooseSet))
        InsertListedSets(*sets);
    ShowContextMenu(menu, screenPoint);
}

void CKChartPaneWnd::OnUpdateFrameKey(CCmdUI* item)
{
    NameFrameKey(item);
    // Only the text is set here. Routing goes on so that a later handler can decide whether the
    // item is enabled.
    item->ContinueRouting();
}

void CKChartPaneWnd::OnUpdateStep(CCmdUI* item)
{
    NameFrameKey(item);
    // Unlike OnUpdateFrameKey, this does not route on, because the pane itself decides whether
    // stepping is possible.
    OnUpdateStepSymbol(item);
}

void CKChartPaneWnd::ShowComparedSymbolMenu(CPoint screenPoint)
{
    CMenu menu;
    if (IMainFrame* mainFrame = GetMainFrame(this))
        mainFrame->AppendSymbolMenu(menu, m_chart->GetSecondStockKey());
    menu.AppendMenu(MF_STRING, ChartCommand::ChooseComparedSymbol, LoadString(IDS_SWITCH_SYMBOL));
    ShowContextMenu(menu, screenPoint);
}

void CKChartPaneWnd::OnButtonMenu(UINT command)
{
    // The pane menu is a temporary that ends with this statement, so its submenu is copied into a
    // menu of its own.
    const CMenu menu = command == KChartCommand::ToolMenu ? CMenu::LoadPopup(IDM_DRAWING_TOOLS)
                                                          : *MakePaneMenu().GetSubMenu(Frequencies);
    CRect button = m_bottomBar.GetButtonRect(command);
    m_bottomBar.ClientToScreen(&button);
    IMainFrame* mainFrame = GetMainFrame(this);
    // With TPM_BOTTOMALIGN the menu's lower edge lies on the button's top, so it opens upwards.
    // Its commands go to the frame window, or to the pane if there is no frame.
    menu.TrackPopupMenu(TPM_BOTTOMALIGN, button.left, button.top, mainFrame ? &mainFrame->GetFrameWindow() : this);
}

CMenu CKChartPaneWnd::MakePaneMenu() const
{
    CMenu menu = CMenu::LoadPopup(m_chart->IsDataAvailable() ? IDM_CHART_PANE : IDM_PANE_WITHOUT_CHART);
    // False without a symbol too, which then removes the adjusted frequencies from the menu. Tick
    // frequencies are removed in either case.
    const bool hasAdjustedPrices = m_symbol && m_symbol->IsAdjustDataAvailable();
    for (const auto& row : CFrequencyUtility::ALL)
        if (CFrequencyUtility::IsTick(row.code) || (CFrequencyUtility::IsAdjustDWM(row.code) && !hasAdjustedPrices))
            menu.DeleteMenu(CFrequencyUtility::SwitchKChartPopupID(row.code));
    // The submenu positions used below are those of IDM_CHART_PANE, so the other menu must leave
    // here.
    if (!m_chart->IsDataAvailable())
        return menu;

    // The second symbol is chosen with a button in its title. As long as there is no second symbol, there is no such
    // title, so the menu has the command.
    if (GetMainChartType() == MainChart::DualAxis && !m_chart->GetSecondStockKey())
        menu.AppendMenu(MF_STRING, ChartCommand::ChooseComparedSymbol, LoadString(IDS_SWITCH_SYMBOL));

    const bool takesIndicators = TakesIndicators(GetMainChartType());
    menu.Items()[Overlays].enabled = takesIndicators;
    *menu.GetSubMenu(Indicators) = MakeIndicatorMenu();
    // With the main chart focused, only this submenu is disabled; Overlays depends on the chart
    // type alone.
    menu.Items()[Indicators].enabled =
        takesIndicators && GetFocusedPosition(GetKChartModeData()) != CKChartModeData::MAIN_CHART;
    return menu;
}
