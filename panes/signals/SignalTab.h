#pragma once

#include "panes/signals/SignalUIDataManager.h"
#include "ui/tabs/DurezuTabCtrl.h"

// The tabs of a screening pane: all signals, then a tab with a number for each alert list, whose name is in the tip
// and the menu.
class CSignalTab : public CDurezuTabCtrl {
public:
    explicit CSignalTab(const CSignalUIDataManager& signals)
        : m_signals(signals)
    {
    }

    void BuildTabs(int count);

protected:
    CString GetMenuText(int index) const override { return m_signals.GetTabText(index); }
    CString GetToolTipText(int index) const override { return m_signals.GetTabText(index); }

private:
    const CSignalUIDataManager& m_signals;
};
