/*
 * Creates a push button that refuses the focus, and fills its area with the view's background
 * before the button is drawn.
 */
#include "panes/tick/board/TickButton.h"

#include "ui/style/ColorSet.h"

void CTickButton::Create(CWnd* parent, UINT id, UINT stripId, int pictureWidth)
{
    SetNoFocus();
    CButton::Create("", BS_PUSHBUTTON, {}, parent, id);
    InitBitmap(stripId, pictureWidth);
}

void CTickButton::Paint(CDC& dc)
{
    dc.FillSolidRect(GetClientRect(), GetFrameColorSet(this)->GetColor(Color::BG));
    DRAWITEMSTRUCT item = DescribeButton(dc);
    DrawItem(&item);
}
