/*
 * Paints the cells of a price ladder on top of what the report's own item class paints. A text
 * cell changes its background in GetItemMetrics and adds frame and arrow in Draw, each after the
 * base class has run. Its press and pointer states show only if its Look has a pressedGround.
 */
#include "ui/report/LadderCells.h"

#include "platform/drawing/Theme.h"

namespace {

constexpr int arrowWidth = 12;
constexpr int crossSize = 8;

}  // namespace

CQTReportItemText::CQTReportItemText(Look look, cstr text)
    : m_look(look)
{
    SetBackgroundColor(look.ground);
    SetCaption(text);
}

void CQTReportItemText::GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics)
{
    CXTPReportRecordItem::GetItemMetrics(args, metrics);
    if (m_isPressed && TakesOrders())
        metrics->clrBackground = m_look.pressedGround;
}

void CQTReportItemText::Draw(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics)
{
    CXTPReportRecordItem::Draw(args, metrics);
    CDC& dc = *args->pDC;
    CRect cell = args->rcItem;
    // The frame of the current price takes precedence over that of the pointer, so a cell never
    // gets both.
    if (m_isCurrentPrice)
        dc.FrameSolidRect(cell, metrics->clrForeground, Measure::focusLine);
    else if (m_isHot && TakesOrders() && m_look.hotFrame != CLR_NONE)
        dc.FrameSolidRect(cell, m_look.hotFrame, Measure::focusLine);
    if (m_change != 0)
        DrawChevron(dc, TakeRight(cell, arrowWidth) - CSize(Measure::cellPadding, 0),
                    m_change > 0 ? Direction::Up : Direction::Down, metrics->clrForeground);
}

void CQTReportItemButton::DrawButton(CDC& dc, const CRect& face, const CArgs& action) const
{
    if (!IsEnabled() || !action.enabled)
        return;
    const COLORREF ink = DrawButtonFace(dc, face, {});
    // The cross is one pixel wider than high because each step paints two pixels side by side. In
    // the first line they start at offsets 0 and 7 and so end at offset 8, the ninth column.
    const CRect cross = face.Centered({crossSize + 1, crossSize});
    for (int step = 0; step < crossSize; ++step) {
        for (const int x : {cross.left + step, cross.left + crossSize - 1 - step})
            dc.FillSolidRect({CPoint(x, cross.top + step), CSize(2, 1)}, ink);
    }
}
