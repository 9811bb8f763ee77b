#pragma once

#include "platform/controls/ToolTipCtrl.h"
#include "ui/widgets/OwnerDrawCaptionDlg.h"

// A trade window of its own that a pin keeps above all others. Minimising hides it; Enter does nothing.
class CPinnedDlg : public COwnerDrawCaptionDlg {
protected:
    bool CreateOver(CWnd& frame, UINT templateId);  // hidden and pinned, across the frame's screen

    void OnPinClicked() override { Pin(!IsPinned()); }
    void OnOK() override {}
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnSysCommand(UINT command, LPARAM value);

    void Pin(bool isOnTop);

    CToolTipCtrl m_tips;
};
