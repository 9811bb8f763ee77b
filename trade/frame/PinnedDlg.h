#pragma once

#include "ui/widgets/TopMostDlg.h"

// Moves a window off `place`, up or down, and shrinks it if necessary.
void MoveClearOf(CWnd& window, const CRect& place);

// A trade window of its own that a pin keeps above all others. Minimising hides it; Enter does nothing.
class CPinnedDlg : public CTopMostDlg {
public:
    // Moves a pinned window off `place`; does nothing if it isn't pinned.
    void KeepClearOf(const CRect& place, UINT afterMs);

protected:
    // Creates the window hidden, pinned, and nearly as wide as the screen of `frame`.
    bool CreateOver(CWnd& frame, UINT templateId);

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
