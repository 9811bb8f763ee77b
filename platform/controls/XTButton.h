#pragma once

#include "platform/controls/Button.h"

// Styles of CXTButton. With BS_XT_PUSH a button always has a background, with the others only while the mouse is over
// it.
constexpr DWORD BS_XT_FLAT = 0x1, BS_XT_SEMIFLAT = 0x2, BS_XT_TWOSTATE = 0x36, BS_XT_PUSH = 0x1000,
                BS_XT_THEMED = 0x1010;

// A button that is drawn through DrawItem, so that derived classes can add to its look.
class CXTButton : public CButton {
public:
    DWORD SetXButtonStyle(DWORD style, BOOL redraw = TRUE);  // returns the old style
    void SetChecked(BOOL checked) { SetCheck(checked ? BST_CHECKED : BST_UNCHECKED); }
    BOOL GetChecked() const { return GetCheck() != BST_UNCHECKED; }

    void DrawItem(DRAWITEMSTRUCT* item) override { DrawButton(*item->pDC, item->rcItem); }

protected:
    bool IsFlat() const override { return (m_xStyle & BS_XT_PUSH) == 0; }
    void Paint(CDC& dc) override;

private:
    DWORD m_xStyle = BS_XT_THEMED;
};
