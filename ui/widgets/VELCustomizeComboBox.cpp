#include "ui/widgets/VELCustomizeComboBox.h"

#include "platform/drawing/Theme.h"

void CVELCustomizeComboBox::SetComboColors(Colors colors)
{
    m_colors = colors;
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_FRAME);
}

void CVELCustomizeComboBox::DrawChoice(CDC& dc, int index, const CRect& rect, UINT state)
{
    if ((state & ODS_COMBOBOXEDIT) && m_colors && IsWindowEnabled()) {
        CRect box = GetClientRect();
        dc.FillSolidRect(box, m_colors->back);
        DrawChevron(dc, TakeRight(box, box.right - rect.right), Direction::Down, m_colors->fore);
        dc.SetTextColor(m_colors->fore);
    }
    dc.DrawText(index < 0 ? CString() : GetLBText(index), rect.Deflated(Measure::cellPadding, 0), DT_CELL);
}

COLORREF CVELCustomizeComboBox::GetBorderColor() const
{
    return m_colors && !IsHot() ? m_colors->border : CComboBox::GetBorderColor();
}
