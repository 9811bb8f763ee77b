#pragma once

#include "platform/controls/ScrollBar.h"

// An upright scroll bar on the ground of a view.
class CTickScrollBar : public CScrollBar {
public:
    static constexpr int WIDTH = 16;

    BOOL Create(CWnd* parent, UINT id) { return CScrollBar::Create(WS_CHILD | SBS_VERT, {}, parent, id); }  // hidden
    void Show(bool isWanted);  // never in the plain full screen

    // Where a WM_VSCROLL leads; the caller keeps it within the range.
    int GetTarget(UINT code, UINT thumb, int pageStep) const;

protected:
    COLORREF GetGroundColor(CDC& dc) override;
};
