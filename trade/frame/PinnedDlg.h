#pragma once

#include "ui/widgets/TopMostDlg.h"

// A trade window of its own that a pin keeps above all others. Minimising hides it; Enter does nothing.
class CPinnedDlg : public CTopMostDlg {
protected:
    bool CreateOver(CWnd& frame, UINT templateId);  // hidden and pinned, across the frame's screen

    void OnOK() override {}
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnSysCommand(UINT command, LPARAM value);
};
