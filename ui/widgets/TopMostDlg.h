#pragma once

#include "platform/controls/ToolTipCtrl.h"
#include "ui/widgets/OwnerDrawCaptionDlg.h"

// A dialog whose pin keeps it above all other windows, and says so in a tip.
class CTopMostDlg : public COwnerDrawCaptionDlg {
public:
    // They stay when the main frames are hidden or minimised, so their titles tell, too, what stands still.
    static void ShowLostLines(bool areQuotesLost, bool areReportsLost);

    void ApplyTopMost(bool isOnTop);

    BOOL PreTranslateMessage(MSG* message) override;
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    void DrawTitleBarDetail(CDC& dc) override;
    void OnPinClicked() override { ApplyTopMost(!IsPinned()); }

    // Whether that message of a press on the control, at the pointer, may send or cancel an order.
    virtual bool MayOrder(const CWnd&, UINT) { return false; }

    // Whether the press that is being handled has brought it out from under another window, or goes on at the place of
    // one that it has come up after.
    bool IsRaisedByPress() const;

    // For OnToolHitTest; `button` is in window coordinates.
    bool IsOverCaptionButton(CRect button, UINT tipId, CPoint point, TOOLINFO* info) const;

private:
    CToolTipCtrl m_tips;
};
