/*
 * Keeps the tabs in step with a list of kinds, so that a tab's index is also its kind's index in
 * the list. RebuildTabs leaves the current kind as it was, so SelectKind has to follow it.
 */
#include "panes/tick/TickTabCtrl.h"

#include "panes/tick/TickKinds.h"

void CTickTabCtrl::RebuildTabs(const std::vector<int>& kinds)
{
    if (std::exchange(m_kinds, kinds) == kinds)
        return;
    RemoveAllTabs();
    for (const int kind : m_kinds)
        InsertTab(GetTabCount(), GetTickKindCaption(kind));
}

int CTickTabCtrl::KindToTab(int kind) const
{
    const auto found = std::ranges::find(m_kinds, kind);
    return found == m_kinds.end() ? -1 : static_cast<int>(found - m_kinds.begin());
}

int CTickTabCtrl::TabToKind(int tab) const
{
    return tab >= 0 && tab < std::ssize(m_kinds) ? m_kinds[tab] : 0;
}

void CTickTabCtrl::SelectKind(int kind)
{
    const int tab = std::max(KindToTab(kind), 0);
    m_currentKind = TabToKind(tab);
    SetCurSel(tab);
}

// Adding the count keeps a step back from the first tab in range: with three tabs, (0 - 1 + 3) % 3
// = 2.
int CTickTabCtrl::GetNeighbourKind(int step) const
{
    const int count = static_cast<int>(m_kinds.size());
    return count > 0 ? TabToKind((KindToTab(m_currentKind) + step + count) % count) : 0;
}
