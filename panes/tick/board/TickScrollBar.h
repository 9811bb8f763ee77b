#pragma once

#include "platform/controls/ScrollBar.h"

// A vertical scroll bar on the background of a view.
class CTickScrollBar : public CScrollBar {
public:
    static constexpr int WIDTH = 16;

    // Creates a hidden window.
    BOOL Create(CWnd* parent, UINT id) { return CScrollBar::Create(WS_CHILD | SBS_VERT, {}, parent, id); }
    void Show(bool isWanted);  // never shows it in the plain full screen

    // The position to which a WM_VSCROLL leads. It may lie outside the range.
    int GetTarget(UINT code, UINT thumb, int pageStep) const;

protected:
    COLORREF GetGroundColor(CDC& dc) override;
};
