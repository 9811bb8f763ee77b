/*
 * Keeps the extra style bits and paints the background before DrawItem draws the button over it.
 */
#include "platform/controls/XTButton.h"

DWORD CXTButton::SetXButtonStyle(DWORD style, BOOL redraw)
{
    if (redraw)
        Invalidate();
    return std::exchange(m_xStyle, style);
}

void CXTButton::Paint(CDC& dc)
{
    FillGround(dc, CTLCOLOR_BTN);
    DRAWITEMSTRUCT item = DescribeButton(dc);
    DrawItem(&item);
}
