#pragma once

#include "ui/widgets/TopMostDlg.h"

// A trade window of its own that a pin keeps above all others. Minimising hides it; Enter does nothing.
class CPinnedDlg : public CTopMostDlg {
public:
    // Moves up or down, and shrinks if it must, so that a part of the screen stays in sight.
    void KeepClearOf(const CRect& place, UINT afterMs);

protected:
    bool CreateOver(CWnd& frame, UINT templateId);  // hidden and pinned, across the frame's screen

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
