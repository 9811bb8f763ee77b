/*
 * Creates the bars of a main frame, decides which of them are visible and handles the commands
 * that change this. Two things can put the user's own bars aside: a full-screen mode, or a
 * work-space with bars of its own. They exclude each other, since SetDisplayMode acts only while
 * the work-space shows the user's own bars and ShowBarsOf ends full screen before it switches.
 * Both keep the user's layout in m_normalBarState, from which it is restored, and which SaveState
 * writes while the bars are put aside. The symbol and list boxes exist once per tool bar, so
 * changes go to all the bars in a loop.
 */
#include "frame/main/FrameBars.h"

#include "app/StockMgrUtil.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/PaneCommands.h"
#include "app/settings/AppIni.h"
#include "frame/main/BookmarkBar.h"
#include "frame/main/CustomBars.h"
#include "frame/main/MainFrame.h"
#include "market/choosers/SymbolGroupSelector.h"
#include "market/symbolbox/SymbolEditComboBox.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/lists/ListID.h"
#include "panekit/framework/ModeData.h"
#include "platform/bars/CommandBars.h"
#include "platform/notices/PopupPlacement.h"
#include "platform/resources/Resources.h"
#include "services/Session.h"
#include "services/VelcMgr.h"

using namespace FrameCommand;

namespace {

constexpr UINT IDS_KEEP_ONE_BAR = 62962;  // 至少要開啟書籤列或功能列其中之一!!
constexpr UINT IDM_MAIN = 2, IDM_BARS = 10;
constexpr UINT IDBAR_STOCK_PAGES = 6992, IDBAR_GENERAL = 6993, IDBAR_TOOLS = 6994, IDBAR_EDIT = 6995;
constexpr UINT IDBAR_BOOKMARKS = CBookmarkBar::BAR_ID;
constexpr UINT IDBAR_FULL_SCREEN = 6999, IDBAR_COMMAND_WINDOW = 7000, IDBAR_REPORTS = 7001, IDBAR_SIMPLE_MENU = 7010,
               IDBAR_WEB_MENU = 7011;
constexpr DWORD menuLike = xtpFlagAlignTop | xtpFlagStretched;
constexpr int commandWindowMargin = 8;
constexpr UINT WARNING_LIGHT = 5067;

// One row of barKinds. The id is also the number of the bar's resource and title, and a toggle of
// 0 means that no command shows or hides the bar.
struct BarKind {
    UINT id;
    UINT toggle;
    DWORD docking;
};

// The bars from the top down.
constexpr BarKind barKinds[] = {
    {IDBAR_FULL_SCREEN, 0, menuLike},
    {IDBAR_REPORTS, 0, menuLike},
    {IDBAR_WEB_MENU, 0, menuLike},
    {IDBAR_SIMPLE_MENU, ToggleFunctionBar, menuLike},
    {IDBAR_GENERAL, ToggleGeneralBar, xtpFlagAlignAny},
    {IDBAR_TOOLS, ToggleToolsBar, xtpFlagAlignAny},
    {IDBAR_EDIT, ToggleEditBar, xtpFlagAlignAny},
    {IDBAR_STOCK_PAGES, ToggleStockPagesBar, xtpFlagAlignAny},
    {IDBAR_BOOKMARKS, ToggleBookmarkBar, xtpFlagAlignAny},
    {IDBAR_COMMAND_WINDOW, ToggleCommandWindow, xtpFlagFloating},
};

class CVELBarsMgr : public CXTPCommandBars {
    void ContextMenu(CXTPToolBar*, CPoint point) override
    {
        // The cast needs a CMainFrame as the site. While the bars are put aside there is no menu,
        // because a bar switched on then would be lost when m_normalBarState is loaded again.
        if (!static_cast<CMainFrame*>(GetSite())->GetBars().AreBarsPutAside())
            CMenu::LoadPopup(IDM_BARS).TrackPopupMenu(TPM_LEFTALIGN, point.x, point.y, GetSite());
    }
};

// Returns the lists that the user can choose from for a window type; nothing if that type shows no list.
std::optional<Rankings> GetOfferedLists(int windowType)
{
    constexpr int withRankings[] = {PaneMode::Tick, PaneMode::Quote, PaneMode::KChart};
    // The settings object of the window type is made only to learn whether that type has a list at
    // all; it is dropped at the end of the function.
    const std::unique_ptr<CModeData> settings = MakeModeData(windowType);
    if (!settings || !settings->GetListID())
        return std::nullopt;
    return std::ranges::count(withRankings, windowType) > 0 ? Rankings::Yes : Rankings::No;
}

}  // namespace

// A pair of commands is a range of numbers, so renumbering them changes what a handler receives.
// CategoryBox to ShowList, for example, is 5003 to 5005 and takes in ListBox. BarOfToggle returns
// null for a number in a range that belongs to no bar.
const MessageMap CFrameBars::s_messages{
    &CCmdTarget::s_messages,
    {
        {Command{ToggleGeneralBar, ToggleBookmarkBar}, &CFrameBars::OnToggleBar},
        {UpdateCommand{ToggleGeneralBar, ToggleBookmarkBar}, &CFrameBars::OnUpdateToggleBar},
        {Command{ToggleStockPagesBar, ToggleCommandWindow}, &CFrameBars::OnToggleBar},
        {UpdateCommand{ToggleStockPagesBar, ToggleCommandWindow}, &CFrameBars::OnUpdateToggleBar},
        {Command{ToggleFunctionBar}, &CFrameBars::OnToggleBar},
        {UpdateCommand{ToggleFunctionBar}, &CFrameBars::OnUpdateToggleBar},
        {Command{StandardMenu, SimpleMenu}, &CFrameBars::OnMenuKind},
        {UpdateCommand{StandardMenu, SimpleMenu}, &CFrameBars::OnUpdateMenuKind},
        {Command{CustomizeBars}, &CFrameBars::OnCustomize},
        {Command{UpdateHongKong}, &CFrameBars::OnHongKong},
        {Command{ToggleStatusBar}, &CFrameBars::OnToggleStatusBar},
        {UpdateCommand{ToggleStatusBar}, &CFrameBars::OnUpdateToggleStatusBar},
        {Command{FullScreen}, &CFrameBars::OnFullScreen},
        {UpdateCommand{FullScreen}, &CFrameBars::OnUpdateFullScreen},
        {Command{PlainFullScreen}, &CFrameBars::OnFullScreen},
        {Command{MinimizeFullScreen, CloseFullScreen}, &CFrameBars::OnFullScreenButton},
        {Notification{CBN_XTP_EXECUTE, CategoryBox, ShowList}, &CFrameBars::OnListChosen},
        {UpdateCommand{CategoryBox, ShowList}, &CFrameBars::OnUpdateListGroup},
        {Notification{CBN_XTP_EXECUTE, ContentBox}, &CFrameBars::OnContentChosen},
        {UpdateCommand{ContentBox}, &CFrameBars::OnUpdateContentBox},
    }};

// Stops with false at the first bar that fails. The order matters: the command bars must be there
// before a bar is added, and the lights, the full-screen buttons and the custom bars need the
// finished tool bars.
bool CFrameBars::Create()
{
    if (!m_frame.InitCommandBars(std::make_unique<CVELBarsMgr>()) || !m_statusBar.Create(m_frame))
        return false;
    CXTPCommandBars& bars = *m_frame.GetCommandBars();
    if (!bars.SetMenu("PELM Menu", IDM_MAIN))
        return false;
    SpareFromPopups(*bars.GetMenuBar());
    for (const BarKind& kind : barKinds) {
        auto* bar = bars.Add<CVELToolBar>(kind.id, LoadString(kind.id));
        if (!bar || !bar->LoadToolBar(kind.id))
            return false;
        SpareFromPopups(*bar);  // the user may be typing a code there
        bar->EnableDocking(kind.docking);
        if (kind.docking == xtpFlagFloating)
            bars.FloatToolBar(bar, m_frame.GetWindowRect().TopLeft());
        // Beside the menu bar, a new user starts with the general bar only; LoadState later
        // applies the saved layout.
        bar->SetVisible(kind.id == IDBAR_GENERAL);
    }
    if (!GetAppIni().holdsBackHongKong) {  // then prices from Hong Kong come by themselves
        CXTPControls& functions = *GetBar(IDBAR_SIMPLE_MENU)->GetControls();
        functions.Remove(functions.FindControl(UpdateHongKong));
    }
    bars.DockRightOf(GetBar(IDBAR_EDIT), GetBar(IDBAR_TOOLS));
    PlaceWarningLights();
    AddFullScreenButtons();
    ApplyCustomBars();
    return true;
}

void CFrameBars::SetWarning(int kind, bool on)
{
    // Each light gets the same calls, so the result of the last one holds for all three.
    for (CWarningMsgStatic& light : m_warningLights)
        m_isWarning = light.SetWarning(kind, on);
    PlaceWarningLights();
}

// May be called repeatedly. A light's window is made once, but its control is added again whenever
// the bar has lost it, as the menu bar does when it gets a new menu.
void CFrameBars::PlaceWarningLights()
{
    // The order pairs each bar with the light of the same index, so this list needs as many bars
    // as m_warningLights has lights. The three take turns as the topmost bar.
    CXTPToolBar* const topBars[] = {m_frame.GetCommandBars()->GetMenuBar(), GetBar(IDBAR_SIMPLE_MENU),
                                    GetBar(IDBAR_FULL_SCREEN)};
    for (size_t index = 0; index < m_warningLights.size(); ++index) {
        CXTPControls& controls = *topBars[index]->GetControls();
        CWarningMsgStatic& light = m_warningLights[index];
        if (!light.GetSafeHwnd())
            light.Create(*topBars[index], WARNING_LIGHT);
        CXTPControl* place = controls.FindControl(WARNING_LIGHT);
        if (!place) {
            constexpr CSize size(CWarningMsgStatic::WIDTH, CWarningMsgStatic::HEIGHT);
            place = controls.Add(std::make_unique<CXTPControlCustom>(light, size), WARNING_LIGHT);
            place->SetFlags(xtpFlagRightAlign | xtpFlagManualUpdate);
        }
        place->SetVisible(m_isWarning);
    }
}

void CFrameBars::LoadState()
{
    // ShowBarsOf does not do this here if the work-space already shows the user's own bars,
    // because it then returns at once.
    SetDisplayMode(DisplayMode::Normal);  // ends full screen, which may still keep the bars of the previous user
    // The layout can be loaded only into the user's own bars. So a work-space with other bars is
    // left for the moment and entered again at the end, which also puts the new layout into
    // m_normalBarState.
    const WorkspaceBars shown = m_workspaceBars;
    ShowBarsOf(WorkspaceBars::Own);
    // Comes before LoadBarState, so that the layout meets the custom bars of this user and not
    // those of the one before.
    ApplyCustomBars();
    m_frame.GetCommandBars()->LoadBarState(m_frame.GetReg().Load(m_frame.GetSettingsSection(), "BarState", ""));
    // The command window is a passing helper and stays closed, whatever the saved layout says.
    GetBar(IDBAR_COMMAND_WINDOW)->SetVisible(FALSE);
    ShowBarsOf(shown);
}

void CFrameBars::SaveState() const
{
    // While other bars are shown, the current state is not the user's layout, and saving it would
    // lose his bars at the next start.
    m_frame.GetReg().Save(m_frame.GetSettingsSection(), "BarState",
                          AreBarsPutAside() ? m_normalBarState : m_frame.GetCommandBars()->SaveBarState());
}

std::vector<CVELToolBar*> CFrameBars::GetToolBars() const
{
    std::vector<CVELToolBar*> toolBars;
    for (CXTPToolBar* bar : m_frame.GetCommandBars()->GetBars()) {
        // Leaves out the menu bar and any other bar that is not a CVELToolBar.
        if (auto* toolBar = dynamic_cast<CVELToolBar*>(bar))
            toolBars.push_back(toolBar);
    }
    return toolBars;
}

CVELSymbolEditComboBox* CFrameBars::GetSymbolBox(bool summon)
{
    CVELSymbolEditComboBox* shown = nullptr;
    for (const CVELToolBar* bar : GetToolBars()) {
        CVELSymbolEditComboBox* box = bar->IsVisible() ? bar->GetSymbolBox() : nullptr;
        // The first visible box is taken, but one with the focus replaces it, so that the user
        // goes on in the box where he is typing.
        if (box && box->IsVisible() && (!shown || box->HasFocus()))
            shown = box;
    }
    if (shown || !summon)
        return shown;

    CVELToolBar* commandWindow = GetBar(IDBAR_COMMAND_WINDOW);
    const CRect pages = m_frame.GetMDIClient()->GetWindowRect();
    // Places the window at the top right of the page area, inside the margin. With a right edge at
    // 1200 and a bar 300 wide, its left edge is at 1200 - 300 - 8 = 892.
    m_frame.GetCommandBars()->FloatToolBar(
        commandWindow,
        {pages.right - commandWindow->CalcBarSize().cx - commandWindowMargin, pages.top + commandWindowMargin});
    commandWindow->SetVisible(TRUE);
    commandWindow->RecalcBarLayout();
    return commandWindow->GetSymbolBox();
}

void CFrameBars::ShowSymbol(cstr text)
{
    CAlertInspector& alerts = m_frame.GetAlertInspector();
    // The alerts' symbol gets its default exchange handled first, so that it can be compared with
    // the symbol shown on the page.
    const CString inspected = GetStockMgr()->HandleDefaultExchangeSymbol(alerts.GetSymbol());
    // Alerts that the user has opened for some other symbol than the page's stay open.
    if (inspected == m_shownSymbol && inspected != text)
        alerts.Show(false);  // else the alerts of the symbol before would stay over the chart of the new one
    m_shownSymbol = text;
    for (const CVELToolBar* bar : GetToolBars()) {
        if (CVELSymbolEditComboBox* box = bar->GetSymbolBox(); box && !box->HasFocus())
            box->SetEditText(text);
    }
}

void CFrameBars::ShowPaneList(int windowType, const CListID* list)
{
    // Kept for OnCustomize and OnListChosen, which call this method again for the same pane.
    m_paneType = windowType;
    const std::optional<Rankings> offered = GetOfferedLists(windowType);
    for (CVELToolBar* bar : GetToolBars()) {
        bar->ShowPaneContent(windowType);
        if (CVELSymbolEditComboBox* box = bar->GetSymbolBox())
            box->SetHandsOnDelete(windowType == PaneMode::Effect);
        if (CSymbolGroupSelector* selector = bar->GetGroupSelector())
            selector->ShowList(offered, list);
    }
}

void CFrameBars::ReloadLists()
{
    for (const CVELToolBar* bar : GetToolBars()) {
        if (CSymbolGroupSelector* selector = bar->GetGroupSelector())
            selector->Reload();
    }
}

void CFrameBars::SetDisplayMode(DisplayMode mode)
{
    // Other work-spaces have no full screen. This also keeps m_normalBarState from being
    // overwritten with their bars.
    if (mode == m_displayMode || m_workspaceBars != WorkspaceBars::Own)
        return;
    const DisplayMode before = std::exchange(m_displayMode, mode);
    CXTPCommandBars& bars = *m_frame.GetCommandBars();
    // Must come before SaveBarState, or leaving full screen would bring the command window back.
    GetBar(IDBAR_COMMAND_WINDOW)->SetVisible(FALSE);
    // Only the step out of Normal saves. From FullScreen straight to PlainFullScreen the visible
    // bars are no longer the user's, and the layout saved earlier has to stay.
    if (before == DisplayMode::Normal)
        m_normalBarState = bars.SaveBarState();

    if (mode == DisplayMode::Normal) {
        bars.LoadBarState(m_normalBarState);
    } else {
        // FullScreen leaves one bar with its buttons; PlainFullScreen hides that one, too.
        for (CXTPToolBar* bar : bars.GetBars())
            bar->SetVisible(mode == DisplayMode::FullScreen && bar->GetBarID() == IDBAR_FULL_SCREEN);
    }
    // Comes after m_displayMode has changed, because the rule for the status bar depends on it.
    PlaceStatusBar();
    m_frame.SetFullScreen(mode != DisplayMode::Normal);
    m_frame.SetFocus();
}

// Shows or hides the status bar. In full screen it appears only when prices or reports have stopped, as nothing else
// would show that.
void CFrameBars::PlaceStatusBar()
{
    // The user's choice in m_showsStatusBar is left untouched in full screen and counts again
    // afterwards.
    const bool isShown =
        m_displayMode == DisplayMode::Normal ? m_showsStatusBar : !IsQuoteDataFlowing() || GetMgrMsg().HasLostChannel();
    m_frame.ShowControlBar(&m_statusBar, isShown);
}

void CFrameBars::ShowBarsOf(WorkspaceBars kind)
{
    if (kind == m_workspaceBars)
        return;
    // Has to run while m_workspaceBars still holds the old kind, since SetDisplayMode does nothing
    // in a work-space with other bars. It also brings the user's bars back, so that the state
    // saved below is theirs.
    SetDisplayMode(DisplayMode::Normal);
    CXTPCommandBars& bars = *m_frame.GetCommandBars();
    GetBar(IDBAR_COMMAND_WINDOW)->SetVisible(FALSE);
    // Saves only when the user's own bars are left. From Reports to Web nothing is saved, as the
    // bar then visible is that of the reports.
    if (std::exchange(m_workspaceBars, kind) == WorkspaceBars::Own)
        m_normalBarState = bars.SaveBarState();
    if (kind == WorkspaceBars::Own)
        return void(bars.LoadBarState(m_normalBarState));
    const CXTPToolBar* shown = bars.GetMenuBar();
    if (kind != WorkspaceBars::Menus)
        shown = kind == WorkspaceBars::Reports ? &GetReportBar() : &GetWebBar();
    for (CXTPToolBar* bar : bars.GetBars())
        bar->SetVisible(bar == shown);
}

CVELToolBar& CFrameBars::GetReportBar() const
{
    return *GetBar(IDBAR_REPORTS);
}

CVELToolBar& CFrameBars::GetWebBar() const
{
    return *GetBar(IDBAR_WEB_MENU);
}

void CFrameBars::OnToggleBar(UINT command)
{
    CVELToolBar* bar = BarOfToggle(command);
    if (!bar)
        return;
    // Only a visible bar can be the last one, so this never stops the user from showing a bar.
    if (IsLastWithFunctions(*bar))
        return void(ShowMessageBoxById(&m_frame, IDS_KEEP_ONE_BAR));
    bar->SetVisible(!bar->IsVisible());
    // gives the command window the focus, because it closes when its box loses the focus
    if (bar->IsVisible() && command == ToggleCommandWindow)
        bar->GetSymbolBox()->FocusAndSelectAll();
}

// True for the function bar or the bookmark bar if nothing else is left by which the user can open pages: the other one
// is hidden, and the menu bar, too.
bool CFrameBars::IsLastWithFunctions(const CVELToolBar& bar) const
{
    const CXTPToolBar* const bars[] = {m_frame.GetCommandBars()->GetMenuBar(), GetBar(IDBAR_SIMPLE_MENU),
                                       GetBar(IDBAR_BOOKMARKS)};
    // Since `bar` itself is visible, a count of 1 means that it is the only one of the three. The
    // menu bar is in the list just for the count: it is no CVELToolBar and has no toggle.
    return std::ranges::count(bars, &bar) > 0 && bar.IsVisible()
           && std::ranges::count_if(bars, &CXTPToolBar::IsVisible) == 1;
}

void CFrameBars::OnUpdateToggleBar(CCmdUI* item)
{
    const CVELToolBar* bar = BarOfToggle(item->m_nID);
    item->Enable(bar && !AreBarsPutAside());
    item->SetCheck(bar && bar->IsVisible());
}

void CFrameBars::OnMenuKind(UINT command)
{
    // Exactly one of the menu bar and the function bar is visible afterwards, so the user keeps a
    // way to open pages.
    m_frame.GetCommandBars()->GetMenuBar()->SetVisible(command == StandardMenu);
    GetBar(IDBAR_SIMPLE_MENU)->SetVisible(command == SimpleMenu);
}

void CFrameBars::OnUpdateMenuKind(CCmdUI* item)
{
    item->Enable(!AreBarsPutAside());
    // With the menu bar visible the comparison marks StandardMenu, and with it hidden SimpleMenu,
    // so one of the two items is marked in either case.
    item->SetRadio(m_frame.GetCommandBars()->GetMenuBar()->IsVisible() == (item->m_nID == StandardMenu));
}

void CFrameBars::OnHongKong()
{
    GetMgrNyd().UpdateHongKong();
}

void CFrameBars::OnCustomize()
{
    CSingleDBChecker guard;
    if (!guard.Check(&m_frame))
        return;
    cstr section = m_frame.GetSettingsSection();
    if (const auto edited = EditCustomBars(&m_frame, LoadCustomBars(m_frame.GetReg(), section))) {
        SaveCustomBars(m_frame.GetReg(), section, *edited);
        ApplyCustomBars();
        // The general bar is not customizable, so its selector still knows the list. A list of
        // type Default stands for no choice and is passed on as null.
        const CListID shown = GetBar(IDBAR_GENERAL)->GetGroupSelector()->GetSelectedListId();
        // fills the list boxes of the tool bars, which were made anew and are empty
        ShowPaneList(m_paneType, shown.GetType() == ListType::Default ? nullptr : &shown);
        m_frame.ShowPageSymbol();
    }
}

void CFrameBars::OnToggleStatusBar()
{
    m_showsStatusBar = !m_showsStatusBar;
    PlaceStatusBar();
}

void CFrameBars::OnUpdateToggleStatusBar(CCmdUI* item)
{
    item->SetCheck(m_showsStatusBar);
}

void CFrameBars::OnFullScreen(UINT command)
{
    const DisplayMode asked = command == FullScreen ? DisplayMode::FullScreen : DisplayMode::PlainFullScreen;
    // The same command again leaves the mode, while the other one switches directly between the
    // two full-screen modes.
    SetDisplayMode(m_displayMode == asked ? DisplayMode::Normal : asked);
    // Tests the command and not the new mode, so the alerts are hidden on leaving the plain mode,
    // too.
    if (asked == DisplayMode::PlainFullScreen)
        m_frame.GetAlertInspector().Show(false);
}

void CFrameBars::OnUpdateFullScreen(CCmdUI* item)
{
    item->SetCheck(m_displayMode == DisplayMode::FullScreen);
}

void CFrameBars::OnFullScreenButton(UINT command)
{
    if (command == MinimizeFullScreen)
        m_frame.ShowWindow(SW_MINIMIZE);
    else if (command == LeaveFullScreen)
        SetDisplayMode(DisplayMode::Normal);
    else
        m_frame.PostMessage(WM_CLOSE);
}

// OnListChosen shows the list that the user has chosen in a tool bar: on the page, and in the list boxes of all tool
// bars. The button beside the boxes shows the same list again.
void CFrameBars::OnListChosen(UINT id, NMXTPCONTROL* notice, LRESULT* result)
{
    *result = TRUE;
    // The notice comes from a control in one of several bars, and only the selector of that bar
    // holds the new choice.
    CSymbolGroupSelector* chooser = static_cast<CVELToolBar*>(notice->pControl->GetParent())->GetGroupSelector();
    // Must run before the list is read, because the selected list depends on the category.
    if (id == CategoryBox)
        chooser->OnCategoryChanged();
    const CListID list = chooser->GetSelectedListId();
    ShowPaneList(m_paneType, &list);
    m_frame.ShowListInActiveView(list);
}

void CFrameBars::OnUpdateListGroup(CCmdUI* item)
{
    // The general bar is asked on behalf of all bars, since ShowPaneList gives their selectors the
    // same lists.
    const auto* categories = GetBar(IDBAR_GENERAL)->GetControls()->Find<CXTPControlComboBox>(CategoryBox);
    item->Enable(categories->GetCount() > 0);
}

void CFrameBars::OnContentChosen(NMXTPCONTROL* notice, LRESULT* result)
{
    *result = TRUE;
    const auto* box = static_cast<CXTPControlComboBox*>(notice->pControl);
    // The data of an item is its window type, which becomes a command when added to
    // SwitchModeBase. It is posted, so that the box finishes its notification first.
    m_frame.PostMessage(WM_COMMAND, PaneCommand::SwitchModeBase + box->GetItemData(box->GetCurSel()));
}

void CFrameBars::OnUpdateContentBox(CCmdUI* item)
{
    // The command for window type 1 stands for all the others: if it is enabled, the whole box is.
    item->Enable(m_frame.IsCommandEnabled(PaneCommand::SwitchModeBase + 1));
}

CVELToolBar* CFrameBars::GetBar(UINT barId) const
{
    // The cast is unchecked, so this must not be asked for the menu bar. The result is null if
    // there is no such bar, for instance a custom bar without commands.
    return static_cast<CVELToolBar*>(m_frame.GetCommandBars()->GetToolBar(barId));
}

CVELToolBar* CFrameBars::BarOfToggle(UINT command) const
{
    // Custom bars are not in barKinds, as they come and go with the settings.
    // ToggleSecondCustomBar gives FIRST_ID + 6216 - 6215, the second id.
    if (command == ToggleFirstCustomBar || command == ToggleSecondCustomBar)
        return GetBar(CustomBar::FIRST_ID + command - ToggleFirstCustomBar);
    const auto kind = std::ranges::find(barKinds, command, &BarKind::toggle);
    return kind == std::end(barKinds) ? nullptr : GetBar(kind->id);
}

// Brings the custom bars in line with the settings of the current user: a bar without commands is
// removed, one that exists is refilled, and a missing one is added.
void CFrameBars::ApplyCustomBars()
{
    CXTPCommandBars& bars = *m_frame.GetCommandBars();
    for (UINT barId = CustomBar::FIRST_ID;
         const CustomBar& custom : LoadCustomBars(m_frame.GetReg(), m_frame.GetSettingsSection())) {
        if (custom.commands.empty())
            bars.Remove(GetBar(barId));
        else if (CVELToolBar* bar = GetBar(barId) ? GetBar(barId) : bars.Add<CVELToolBar>(barId, LoadString(barId)))
            bar->SetCommands(custom.commands, custom.text);
        // Counts for an empty bar, too, so that the second bar keeps its id, and with it its
        // toggle and place, when the first is empty.
        ++barId;
    }
}

void CFrameBars::AddFullScreenButtons()
{
    for (const UINT id : {MinimizeFullScreen, LeaveFullScreen, CloseFullScreen})
        GetBar(IDBAR_FULL_SCREEN)->GetControls()->AddButton(id)->SetFlags(xtpFlagRightAlign);
}
