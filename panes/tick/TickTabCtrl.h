#pragma once

#include "ui/tabs/DurezuTabCtrl.h"

// The strip of a tick pane: one tab for each kind of content that the pane offers.
class CTickTabCtrl : public CDurezuTabCtrl {
public:
    void RebuildTabs(const std::vector<int>& kinds);
    const std::vector<int>& GetKinds() const { return m_kinds; }
    bool IsNeeded() const { return m_kinds.size() > 1; }

    int KindToTab(int kind) const;  // the tab of `kind`; -1: it has none
    int TabToKind(int tab) const;   // the kind that `tab` stands for; 0: there is no such tab

    // Chooses the first tab when the kind has none.
    void SelectKind(int kind);
    int GetCurrentKind() const { return m_currentKind; }  // the kind whose tab is chosen; 0: there are no tabs
    // the kind that is `step` tabs further; after the last comes the first
    int GetNeighbourKind(int step) const;

private:
    std::vector<int> m_kinds;
    int m_currentKind = 0;
};
