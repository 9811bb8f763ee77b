/*
 * Draws a line of one pixel inside the top and bottom edges of a row, and for a chosen row also a
 * bar at its left.
 */
#include "platform/controls/RowMark.h"

#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"

void DrawRowMark(CDC& dc, const CRect& row, RowMark mark, COLORREF color)
{
    dc.FillSolidRect(row.left, row.top, row.Width(), 1, color);
    dc.FillSolidRect(row.left, row.bottom - 1, row.Width(), 1, color);
    if (mark == RowMark::Chosen)
        dc.FillSolidRect(row.left, row.top, Measure::chosenRowMark, row.Height(), color);
}
