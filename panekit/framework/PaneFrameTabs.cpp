// CPaneFrame: creates, switches and removes tabs and their windows.
#include "panekit/framework/PaneFrame.h"
#include "panekit/framework/PaneServices.h"
#include "platform/windows/UserElsewhere.h"

// With `force`, a tab is shown again even if its index is already active. InsertTabsAfter needs
// this: a tab inserted at index 0 is a new one although Active may be 0 already.
void CPaneFrame::SelectTab(int index, BOOL force)
{
    if (!GetPaneWnd(index) || (index == GetActiveTabIndex() && !force))
        return;
    m_pane->Active = index;
    ShowActiveTab();
}

// Gives the tab a new window for `mode`, or returns TRUE at once if it already has that mode. If
// no window can be made, the tab keeps its old mode and window.
BOOL CPaneFrame::SwitchMode(int mode, Carry carry)
{
    if (!GetActivePaneWnd() || mode < 0 || mode >= PaneMode::Count)
        return FALSE;
    const std::shared_ptr<CPaneData> tab = m_pane->tabs[GetActiveTabIndex()];
    const int oldMode = tab->GetMode();
    if (mode == oldMode)
        return TRUE;
    // Must come before SetMode, because GetActiveModeData has to return the settings of the old
    // type here.
    if (CModeData* settings = tab->EnsureModeData(mode))
        CarryOver(tab->GetActiveModeData(), *settings, carry);

    tab->SetMode(mode);
    if (!ReplaceTab(GetActiveTabIndex(), tab)) {
        tab->SetMode(oldMode);
        return FALSE;
    }
    return TRUE;
}

void CPaneFrame::SwitchModeIfAllowed(int mode, Carry carry)
{
    if (IsModeBuilt(mode) && !GetPageState().isLocked && SwitchMode(mode, carry))
        SetModified();
}

// Makes the new window first, so a failure leaves the old one in place. The new window is in
// m_windows before the old one is destroyed, so this index has a window throughout.
BOOL CPaneFrame::ReplaceTab(int index, std::shared_ptr<CPaneData> tab)
{
    std::unique_ptr<CPaneWnd> window = GetPaneWnd(index) ? CreatePaneWnd(tab) : nullptr;
    if (!window)
        return FALSE;
    m_pane->tabs[index] = tab;
    tab->SetPaneName(MakeUniquePaneName(*tab));
    DestroyPaneWnd(std::exchange(m_windows[index], std::move(window)));
    if (index != GetActiveTabIndex()) {
        UpdateCaption();
        return TRUE;
    }
    ShowActiveTab();
    if (IPaneTools* tools = GetPaneServices().tools)
        tools->OnPaneReplaced(*m_windows[index]);
    return TRUE;
}

// Inserts as many tabs as it can. If it returns FALSE, those inserted before the failure stay. An
// index of -1 inserts at the front.
BOOL CPaneFrame::InsertTabsAfter(int index, std::vector<std::shared_ptr<CPaneData>> tabs)
{
    const int first = std::clamp(index + 1, 0, GetTabCount());
    int place = first;
    for (const auto& tab : tabs) {
        std::unique_ptr<CPaneWnd> window = GetTabCount() < CMultiPaneDataSet::MAX_TABS ? CreatePaneWnd(tab) : nullptr;
        if (!window)
            break;
        tab->SetPaneName(MakeUniquePaneName(*tab));
        m_pane->tabs.insert(m_pane->tabs.begin() + place, tab);
        m_windows.insert(m_windows.begin() + place++, std::move(window));
    }
    if (place > first)
        SelectTab(first, TRUE);
    return place - first == std::ssize(tabs);
}

// Replaces all tabs or none. An empty list counts as a failure, so the clamp below has at least
// one tab to work with.
BOOL CPaneFrame::RebuildTabs(int activeIndex, std::vector<std::shared_ptr<CPaneData>> tabs)
{
    std::vector<std::unique_ptr<CPaneWnd>> windows;
    for (const auto& tab : tabs)
        windows.push_back(CreatePaneWnd(tab));
    const bool isComplete = !windows.empty() && std::ranges::count(windows, std::unique_ptr<CPaneWnd>()) == 0;
    if (isComplete) {
        m_windows.swap(windows);
        m_pane->tabs = std::move(tabs);
        m_pane->Active = std::clamp(activeIndex, 0, GetTabCount() - 1);
    }
    // After the swap these are the old windows; after a failure they are the new ones, among them
    // nulls, which DestroyPaneWnd skips.
    for (auto& unused : windows)
        DestroyPaneWnd(std::move(unused));
    if (isComplete)
        ShowActiveTab();
    return isComplete;
}

std::unique_ptr<CPaneWnd> CPaneFrame::CreatePaneWnd(const std::shared_ptr<CPaneData>& tab)
{
    std::unique_ptr<CPaneWnd> window = MakePaneWnd(tab->GetMode());
    return window->Create(this, {}, tab) ? std::move(window) : nullptr;
}

// The tools are told first, while the window still exists. PrepareClose marks it as closing, which
// EditSettings checks after its dialog.
void CPaneFrame::DestroyPaneWnd(std::unique_ptr<CPaneWnd> window)
{
    if (!window)
        return;
    if (IPaneTools* tools = GetPaneServices().tools)
        tools->OnPaneDestroying(*window);
    window->PrepareClose();
    window->DestroyWindow();
}

void CPaneFrame::ShowActiveTab()
{
    CPaneWnd* active = GetActivePaneWnd();
    if (!active)
        return;
    for (const auto& window : m_windows) {
        // ShowWindow returns whether the window was visible, so a tab that was already hidden is
        // not deactivated again.
        if (window.get() == active || !window->ShowWindow(SW_HIDE) || !window->IsReady())
            continue;
        window->ActivateDrawTools(FALSE);
        window->SetTabActive(FALSE);
    }

    // The layout comes before ShowWindow, so that the tab does not appear with an old size.
    UpdateLayout();
    const bool wasShown = active->ShowWindow(SW_SHOWNA);
    // InitialUpdate runs when a tab is first shown, not when it is created. Later the tab is only
    // made active again.
    if (!active->IsReady())
        active->InitialUpdate();
    else if (!wasShown)
        active->SetTabActive(TRUE);
    UpdateCaption();

    if (!IsActiveFrame())
        return;
    // Rotation, or a page of another main window, must not take the keyboard from where the user is typing.
    const bool isInFront = GetActiveWindow() && GetActiveWindow()->GetTopLevelParent() == GetTopLevelParent();
    const IPageView* page = GetPageViewWnd();
    const PageState state = page ? page->GetPageState() : PageState();
    const bool comesByItself = IsRotating() || state.isRotating || state.openedBy != SymbolChange::By::User;
    if (isInFront && (!comesByItself || !IsUserElsewhere(*this)))
        active->SetFocus();
    active->ActivateDrawTools(TRUE);
    NotifyActiveList();
}

// Copies symbol and list from `from`, the settings of a tab's old window type, to `to`. If there was no old type, `to`
// gets the symbol that all pages or all tabs follow.
void CPaneFrame::CarryOver(CModeData* from, CModeData& to, Carry carry) const
{
    if (carry == Carry::No)
        return;
    CString symbol;
    if (from)
        from->GetSyncSymbol(symbol);
    else if (GetPageState().syncsSymbol)
        symbol = GetPageViewWnd()->GetSyncedSymbol();
    // Also reached if the old type has settings but no symbol.
    if (symbol.empty() && IsMultiSync())
        symbol = m_pane->syncSymbol;
    if (!symbol.empty())
        to.SetSymbol(symbol);

    const CListID* list = from ? from->GetListID() : nullptr;
    if (list && to.AcceptsListType(list->GetType()))
        to.SetListID(*list);
}

// The number is added to the original name: if A and A(1) are taken, the result is A(2). The tab
// itself is not compared. An empty name stays empty, so several tabs can go without one.
CString CPaneFrame::MakeUniquePaneName(const CPaneData& tab) const
{
    const auto isTaken = [&](cstr name) {
        return std::ranges::any_of(
            m_pane->tabs, [&](const auto& other) { return other.get() != &tab && other->GetPaneName() == name; });
    };
    CString name = tab.GetPaneName();
    for (int suffix = 1; !name.empty() && isTaken(name); ++suffix)
        name = fmt::format("{}({})", tab.GetPaneName(), suffix);
    return name;
}
