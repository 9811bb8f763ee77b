#pragma once

#include "ui/widgets/TopMostDlg.h"

// Moves a window up or down, and shrinks it if it must be, so that a part of the screen stays in sight.
void MoveClearOf(CWnd& window, const CRect& place);

// A trade window of its own that a pin keeps above all others. Minimising hides it; Enter does nothing.
class CPinnedDlg : public CTopMostDlg {
public:
    void KeepClearOf(const CRect& place, UINT afterMs);  // does nothing unless the window is pinned

protected:
    bool CreateOver(CWnd& frame, UINT templateId);  // hidden and pinned, as wide as the frame's screen

    void OnOK() override {}
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSysCommand(UINT command, LPARAM value);
    void OnTimer(UINT_PTR id);

    void StepAside();

    CRect m_keptClear;
};
