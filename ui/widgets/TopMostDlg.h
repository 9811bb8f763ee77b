#pragma once

#include "platform/controls/ToolTipCtrl.h"
#include "ui/widgets/OwnerDrawCaptionDlg.h"

// A dialog with a pin that keeps it above all other windows. The pin has a tip.
class CTopMostDlg : public COwnerDrawCaptionDlg {
public:
    // Shows lost connections in the titles of these dialogs, because they stay visible when the main frame is
    // minimised.
    static void ShowLostLines(bool areQuotesLost, bool areReportsLost);

    void ApplyTopMost(bool isOnTop);

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    void DrawTitleBarDetail(CDC& dc) override;
    void OnPinClicked() override { ApplyTopMost(!IsPinned()); }

    // True if `point` is over a button in the title bar; `info` then gets its tip. For overrides of OnToolHitTest.
    // `button` is in window coordinates.
    bool IsOverCaptionButton(CRect button, UINT tipId, CPoint point, TOOLINFO* info) const;

private:
    CToolTipCtrl m_tips;
};
