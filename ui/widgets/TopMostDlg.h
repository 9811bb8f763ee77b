#pragma once

#include "platform/controls/ToolTipCtrl.h"
#include "ui/widgets/OwnerDrawCaptionDlg.h"

// A dialog whose pin keeps it above all other windows, and says so in a tip.
class CTopMostDlg : public COwnerDrawCaptionDlg {
public:
    // Windows on top stay when the main frames are hidden or minimised, so their titles must tell, too, which line is
    // lost.
    static void ShowLostLines(bool areQuotesLost, bool areReportsLost);

    void ApplyTopMost(bool isOnTop);

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    void DrawTitleBarDetail(CDC& dc) override;
    void OnPinClicked() override { ApplyTopMost(!IsPinned()); }

    // For OnToolHitTest; `button` is in window coordinates.
    bool IsOverCaptionButton(CRect button, UINT tipId, CPoint point, TOOLINFO* info) const;

private:
    CToolTipCtrl m_tips;
};
