// Commands for the tabs of a pane. The frame may be gone after any dialog.
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/framework/PaneServices.h"
#include "panekit/framework/TabDialogs.h"
#include "platform/menus/Menu.h"
#include "ui/tabs/MultiDocTabCtrl.h"

namespace {

constexpr UINT IDS_CHANGE_SETTINGS = 43511;    // 是否要改變此頁面的設定?
constexpr UINT IDS_SYNC_ON_TITLE = 59000;      // 單一欄框內容同步設定
constexpr UINT IDS_SYNC_ON_QUESTION = 59001;   // 目前作用欄框內的所有內容將會全部設定成同步模式
constexpr UINT IDS_SYNC_OFF_TITLE = 59002;     // 取消 單一欄框內容同步設定
constexpr UINT IDS_SYNC_OFF_QUESTION = 59003;  // 取消目前作用欄框內容同步設定
constexpr UINT IDS_DELETE_TAB_TITLE = 59004;   // 刪除內容
constexpr UINT IDS_DELETE_TAB_QUESTION = 59005;  // 確定要刪除目前內容資訊?
constexpr UINT IDM_TAB_COMMANDS = 21600;

// Starts at 1, because TrackPopupMenu with TPM_RETURNCMD returns 0 if the user chooses nothing.
constexpr UINT ID_FIRST_TAB = 1;  // in the tab menu

}  // namespace

// Builds the menu from two ranges of IDs, first the tabs and then the commands of
// IDM_TAB_COMMANDS. A chosen tab is opened at once; a chosen command is posted and runs after this
// handler has returned.
LRESULT CPaneFrame::OnTabMenu(WPARAM screenPoint, LPARAM)
{
    CPoint clicked = *FromParam<const CPoint>(screenPoint);
    m_tabStrip->ScreenToClient(&clicked);
    if (const int index = m_tabStrip->HitTest(clicked); index >= 0 && !GetPageState().isRotating)
        OnTabChosen(index, 0);  // selects the clicked tab, because the menu's commands apply to the active one
    const PageState page = GetPageState();
    CMenu menu;
    for (int index = 0; cstr title : GetTabTitles()) {
        const UINT state = (index == GetActiveTabIndex() ? MF_CHECKED : 0) | (page.isRotating ? MF_GRAYED : 0);
        menu.AppendMenu(state, ID_FIRST_TAB + index++, EscapeMnemonics(title));
    }
    menu.AppendMenu(MF_SEPARATOR);
    CMenu commands = page.isSystem ? CMenu() : CMenu::LoadPopup(IDM_TAB_COMMANDS);
    // The items get their state from OnUpdateCommand, so this menu follows the rules of
    // IsCommandEnabled.
    for (MenuItem& item : commands.Items()) {
        CCmdUI state(item.id);
        OnUpdateCommand(&state);
        item.enabled = state.IsEnabled();
        item.checked = state.GetCheck();
    }
    menu.AppendItemsOf(commands);

    const CPoint point = *FromParam<const CPoint>(screenPoint);
    const UINT chosen = menu.TrackPopupMenu(TPM_RIGHTBUTTON | TPM_NONOTIFY | TPM_RETURNCMD, point.x, point.y, this);
    if (chosen == 0)
        return 0;
    // With three tabs the tab IDs are 1 to 3, and ID 3 opens index 2. The command IDs must lie
    // above MAX_TABS, or they would be taken for tabs.
    if (chosen < ID_FIRST_TAB + CMultiPaneDataSet::MAX_TABS)
        return OnTabChosen(chosen - ID_FIRST_TAB, 0);
    return PostMessage(WM_COMMAND, chosen);
}

// Handlers such as OnAddTab ask this again before they act, because the state can have changed
// since the menu was drawn. Commands without a case of their own, such as MultiSync, need only
// canChange.
bool CPaneFrame::IsCommandEnabled(UINT command) const
{
    const PageState page = GetPageState();
    const bool canChange = !page.isSystem && !page.isLocked && !page.isRotating;
    // Rotation of this pane blocks changes to its tabs, but not SetRotation, with which the user
    // can stop it again.
    const bool canEditTabs = canChange && !IsRotating();
    switch (command) {
    case PaneCommand::Wizard: return canEditTabs && GetPaneServices().wizard;
    case PaneCommand::AddTab: return canEditTabs && GetTabCount() < CMultiPaneDataSet::MAX_TABS;
    case PaneCommand::DeleteTab:
    case PaneCommand::ReorderTabs: return canEditTabs && GetTabCount() > 1;
    case PaneCommand::RenameTab: return canEditTabs;
    case PaneCommand::ShowTabs: return canChange && GetTabCount() == 1;
    case PaneCommand::SetRotation: return canChange && GetTabCount() > 1;
    case PaneCommand::ShowModeToolBar: return GetActiveTabData()->GetMode() != PaneMode::Unassigned;
    case PaneCommand::RestoreSystemPageFromBar: return page.isSystem;
    default: return canChange;
    }
}

void CPaneFrame::OnUpdateCommand(CCmdUI* item)
{
    item->Enable(IsCommandEnabled(item->m_nID));
    if (item->m_nID == PaneCommand::MultiSync)
        item->SetCheck(IsMultiSync());
    else if (item->m_nID == PaneCommand::ShowTabs)
        item->SetCheck(ShowsTabs());
    else if (item->m_nID == PaneCommand::ShowModeToolBar)
        item->SetCheck(m_pane->ShowModeTB);
}

// The ID is a base plus the mode. WizardForModeBase must be the higher base, with no switch
// command above it, because this comparison alone tells the two ranges apart.
void CPaneFrame::OnUpdateMode(CCmdUI* item)
{
    const bool opensWizard = item->m_nID > PaneCommand::WizardForModeBase;
    const int mode = item->m_nID - (opensWizard ? PaneCommand::WizardForModeBase : PaneCommand::SwitchModeBase);
    item->Enable(IsModeBuilt(mode) && IsCommandEnabled(item->m_nID));
    item->SetCheck(mode == GetActiveTabData()->GetMode());
}

// Enables the command if the pane has a list and is not locked. The pane itself can then still disable it.
void CPaneFrame::OnUpdateListChoice(CCmdUI* item)
{
    const CModeData* settings = GetActiveTabData()->GetActiveModeData();
    const bool canChoose = settings && settings->HasListID() && !settings->IsSymbolLocked();
    item->Enable(canChoose);
    if (canChoose)
        GetActivePaneWnd()->OnCmdMsg(item->m_nID, CN_UPDATE_COMMAND_UI, item, nullptr);
}

void CPaneFrame::OnSwitchMode(UINT command)
{
    if (IsCommandEnabled(command))
        SwitchModeIfAllowed(command - PaneCommand::SwitchModeBase);
}

void CPaneFrame::OnWizard(UINT command)
{
    const bool isModeFixed = command != PaneCommand::Wizard;
    const int oldMode = GetActiveTabData()->GetMode();
    const int mode = isModeFixed ? static_cast<int>(command - PaneCommand::WizardForModeBase) : oldMode;
    const PaneWizard wizard = GetPaneServices().wizard;
    if (!IsCommandEnabled(command))
        return;
    // Only a command with a fixed mode gets this far without a wizard, because IsCommandEnabled
    // refuses plain Wizard then.
    if (!wizard)
        return SwitchModeIfAllowed(mode);

    std::unique_ptr<CModeData> settings =
        AskAlone(*this, [&] { return wizard(*GetActivePaneWnd(), mode, isModeFixed); });
    if (!settings)
        return;
    // A second question is needed only if the result would replace the settings of the type that
    // is shown now.
    const bool replacesShown = settings->GetMode() == oldMode;
    if (!replacesShown || AskAlone(*this, [&] { return AskUser(this, LoadString(IDS_CHANGE_SETTINGS)); }))
        ApplyWizardChoice(std::move(settings));
}

// Puts the settings into the tab before it switches to their mode, so that the new window finds
// them there.
void CPaneFrame::ApplyWizardChoice(std::unique_ptr<CModeData> settings)
{
    const int mode = settings->GetMode();
    // SwitchMode does nothing if the mode stays the same, so the tab has to leave this mode first
    // to get a new window. If that fails, the new settings are dropped.
    if (mode == GetActiveTabData()->GetMode() && !ResetToUnassigned())
        return;
    settings->Validate();
    settings->SetInit(1);
    GetActiveTabData()->AddModeData(std::move(settings));
    // With Carry::No, the symbol and list chosen in the wizard are not overwritten by those of the
    // old type.
    SwitchModeIfAllowed(mode, Carry::No);
    if (GetPageState().syncsSymbol || IsMultiSync())
        SendSettingsToPage();
}

void CPaneFrame::OnAddTab()
{
    auto tab = std::make_shared<CPaneData>();
    tab->SetRect(GetActiveTabData()->GetRect());
    tab->SetSyncID(GetActiveTabData()->GetSyncID());
    // The order matters: nothing is inserted if the command is disabled or the page has no room.
    if (!IsCommandEnabled(PaneCommand::AddTab) || !GetPageViewWnd()->CheckRoomForTabs(1)
        || !InsertTabsAfter(GetActiveTabIndex(), {tab}))
        return;
    SetModified();
    // Posted, so the wizard opens after this handler has returned. InsertTabsAfter has selected
    // the new tab, so the wizard works on that one.
    PostMessage(WM_COMMAND, PaneCommand::Wizard);
}

void CPaneFrame::OnDeleteTab()
{
    if (!IsCommandEnabled(PaneCommand::DeleteTab) || !Confirm(*this, IDS_DELETE_TAB_QUESTION, IDS_DELETE_TAB_TITLE))
        return;
    const int index = GetActiveTabIndex();
    // Window and data leave their lists at the same index, because m_windows and the tabs of
    // m_pane must stay parallel.
    std::unique_ptr<CPaneWnd> window = std::move(m_windows[index]);
    m_windows.erase(m_windows.begin() + index);
    m_pane->tabs.erase(m_pane->tabs.begin() + index);
    // The tab to the left becomes active: after index 2 is deleted, it is 1. After index 0 it
    // stays 0, now the former second tab, which exists because DeleteTab needs more than one.
    m_pane->Active = std::max(index - 1, 0);
    m_pane->Rotate = IsRotating();
    // Comes after the lists and Active fit together again, because the drawing tools are called on
    // the way.
    DestroyPaneWnd(std::move(window));
    ShowActiveTab();
    SetModified();
}

void CPaneFrame::OnRenameTab()
{
    if (!IsCommandEnabled(PaneCommand::RenameTab))
        return;
    const CString title = GetActivePaneWnd()->GetTabTitle(TRUE);
    const auto name = AskAlone(*this, [&] { return AskTabName(this, title, GetTabTitles()); });
    if (!name)
        return;
    GetActiveTabData()->SetPaneName(*name);
    UpdateCaption();
    SetModified();
}

// Takes windows and tabs out of their lists and puts them back in the chosen order. The same
// window stays active and only its index can change, so ShowActiveTab is not needed.
void CPaneFrame::OnReorderTabs()
{
    if (!IsCommandEnabled(PaneCommand::ReorderTabs))
        return;
    const std::vector<CString> titles = GetTabTitles();
    const auto order = AskAlone(*this, [&] { return AskTabOrder(this, titles); });
    if (!order || std::ssize(*order) != GetTabCount())
        return;
    const int oldActive = GetActiveTabIndex();
    auto oldWindows = std::exchange(m_windows, {});
    auto oldTabs = std::exchange(m_pane->tabs, {});
    // Each old index must occur once, because its window and tab are moved out.
    for (const auto& [oldIndex, title] : *order) {
        // The lists are refilled from empty, so the count so far is the new index. For the order
        // 2, 0, 1 and the old active tab 0, one tab is in place by then and Active becomes 1.
        if (oldIndex == oldActive)
            m_pane->Active = GetTabCount();
        // An unchanged title is not stored, or a default title would become a fixed name.
        if (title != titles[oldIndex])
            oldTabs[oldIndex]->SetPaneName(title);
        m_windows.push_back(std::move(oldWindows[oldIndex]));
        m_pane->tabs.push_back(std::move(oldTabs[oldIndex]));
    }
    UpdateCaption();
    SetModified();
}

void CPaneFrame::OnMultiSync()
{
    const auto [question, title] = IsMultiSync() ? std::pair(IDS_SYNC_OFF_QUESTION, IDS_SYNC_OFF_TITLE)
                                                 : std::pair(IDS_SYNC_ON_QUESTION, IDS_SYNC_ON_TITLE);
    if (!IsCommandEnabled(PaneCommand::MultiSync) || !Confirm(*this, question, title))
        return;
    m_pane->MultiSync = !IsMultiSync();
    // CarryOver gives this symbol to new window types while the tabs are synchronized, so an old
    // one must not stay.
    m_pane->syncSymbol.clear();
    if (IsMultiSync()) {
        SyncTabLists();
        SyncTabs();
    }
    UpdateCaption();
    SetModified();
}

void CPaneFrame::OnShowTabs()
{
    if (!IsCommandEnabled(PaneCommand::ShowTabs))
        return;
    m_pane->ShowTab = !m_pane->ShowTab;
    UpdateLayout();
    SetModified();
}

void CPaneFrame::OnShowModeToolBar()
{
    if (!IsCommandEnabled(PaneCommand::ShowModeToolBar))
        return;
    m_pane->ShowModeTB = !m_pane->ShowModeTB;
    UpdateLayout();
    SetModified();
}

void CPaneFrame::OnSetRotation()
{
    if (!IsCommandEnabled(PaneCommand::SetRotation))
        return;
    const auto rotation = AskAlone(*this, [&] { return AskTabRotation(this, {m_pane->Rotate, m_pane->RotateTime}); });
    if (!rotation)
        return;
    m_pane->Rotate = rotation->isOn;
    m_pane->RotateTime = rotation->secs;
    StartRotation(TRUE);
    SetModified();
}

void CPaneFrame::OnRestoreSystemPage()
{
    if (IPageView* page = GetPageViewWnd())
        page->GetViewWindow().PostMessage(WM_COMMAND, PaneCommand::RestoreSystemPage);
}

void CPaneFrame::OnRotateNext()
{
    RotateNext();
    if (IPageView* page = GetPageViewWnd())
        page->TakeChoice();
}

// A hidden pane, or one with fewer than two tabs, does not move on. The last tab leads to the
// first: with three tabs, index 2 gives (2 + 1) % 3 = 0.
void CPaneFrame::RotateNext()
{
    if (!IsWindowVisible() || GetTabCount() < 2)
        return;
    SelectTab((GetActiveTabIndex() + 1) % GetTabCount());
    if (IPageView* page = GetPageViewWnd())
        page->TellBarsSoon();
}

void CPaneFrame::SendSettingsToPage()
{
    IPageView* page = GetPageViewWnd();
    CModeData* settings = GetActiveTabData()->GetActiveModeData();
    if (!page || !settings)
        return;
    // Remembers the symbol before the list is sent, because a pane that gets a list switches to its first symbol.
    CString symbol;
    settings->GetSyncSymbol(symbol);
    if (const CListID* list = settings->GetListID(TRUE))
        SendList(page->GetViewWindow(), *list);
    // Sent after the list, so that this symbol replaces the one the list has brought.
    if (!symbol.empty())
        SendSymbol(page->GetViewWindow(), symbol);
}
