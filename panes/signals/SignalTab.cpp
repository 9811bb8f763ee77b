/*
 * Rebuilds the whole row of tabs and selects the tab of all signals again.
 */
#include "panes/signals/SignalTab.h"

void CSignalTab::BuildTabs(int count)
{
    RemoveAllTabs();
    for (int tab = 0; tab < count; ++tab)
        InsertTab(tab, tab == CSignalUIDataManager::ALL_TAB ? m_signals.GetTabText(tab) : fmt::format("  {}  ", tab));
    SetCurSel(CSignalUIDataManager::ALL_TAB);
}
