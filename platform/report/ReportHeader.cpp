/*
 * Draws the column titles and turns mouse events on them into sorting, sizing or moving columns.
 * OnPress notes the edge and title that were hit, as column indexes, and captures the mouse. While
 * the capture lasts, OnMove sizes the column if an edge was hit; otherwise it only tracks the
 * title under the pointer. OnRelease then completes the sizing, sorts if the title is the same as
 * at the press, or moves the column to the place of another title.
 */
#include "platform/report/ReportHeader.h"

#include "platform/report/ReportControl.h"

namespace {

constexpr int dividerReach = 3;
constexpr int narrowest = 16;

}  // namespace

int CXTPReportHeader::GetHeight() const
{
    return m_control.GetPaintManager()->GetHeaderHeight();
}

void CXTPReportHeader::Draw(CDC& dc, const CRect& rect)
{
    dc.FillSolidRect(rect, GetTheme().panel);
    for (const ColumnSpan& span : m_control.GetColumnSpans())
        span.column->DrawHead(dc, span.CellIn(rect), m_control.GetColumns()->GetSortMark(span.column),
                              IsHot(span.column));
}

void CXTPReportHeader::OnColumnClick(CXTPReportColumn& column)
{
    if (!column.IsSortable())
        return;
    CXTPReportColumns& columns = *m_control.GetColumns();
    // Sorts ascending unless the column already is, so a first click gives ascending order and a
    // second one descending.
    columns.SetSortColumn(&column, columns.GetSortMark(&column) != SortMark::Ascending);
    m_control.Populate();
    m_control.NotifyOfCell(XTP_NM_REPORT_SORTORDERCHANGED, {{.pColumn = &column}});
}

// An edge at 100 is hit from 97 to 103. Where two edges are that close, the left one wins.
CXTPReportColumn* CXTPReportHeader::DividerAt(CPoint point) const
{
    for (const ColumnSpan& span : m_control.GetColumnSpans()) {
        if (m_control.GetHeaderRect().PtInRect(point) && std::abs(span.right - point.x) <= dividerReach)
            return span.column;
    }
    return nullptr;
}

// Near an edge both indexes can be set, since the point also lies on a title; OnRelease checks
// `m_sized` first.
void CXTPReportHeader::OnPress(CPoint point)
{
    m_sized = m_control.GetColumns()->IndexOf(DividerAt(point));
    m_pressed = m_control.GetColumns()->IndexOf(TitleAt(point));
    std::vector<CXTPReportColumn::Sizing> before;
    for (int index = 0; index < m_control.GetColumns()->GetCount(); ++index)
        before.push_back(m_control.GetColumns()->GetAt(index)->GetSizing());
    // The function keeps its own copy of the sizings, because it outlives this call, and puts them
    // back when it runs. GetAt is tested for null in case there are fewer columns by then.
    m_control.SetCapture([this, before] {
        for (int index = 0; const CXTPReportColumn::Sizing& sizing : before)
            if (CXTPReportColumn* column = m_control.GetColumns()->GetAt(index++))
                column->SetSizing(sizing);
        m_control.RedrawControl();
    });
}

void CXTPReportHeader::OnMove(CPoint point)
{
    const CXTPReportColumn* sized = m_control.HasCapture() ? m_control.GetColumns()->GetAt(m_sized) : nullptr;
    if (!sized) {
        if (std::exchange(m_hot, TitleAt(point)) != TitleAt(point))
            m_control.InvalidateRect(m_control.GetHeaderRect());
        return;
    }
    // Fixes the widths of this column and of all before it as they are shown. Otherwise the edge would not follow the
    // pointer.
    for (const ColumnSpan& span : m_control.GetColumnSpans()) {
        if (span.column == sized) {
            // With the left edge at 100 and the pointer at 108, the width is 16 and not 8.
            span.column->ChooseWidth(std::max(point.x - span.left, narrowest));
            break;
        }
        span.column->SetAutoSize(false);
        span.column->SetWidth(span.right - span.left);
    }
    m_control.RedrawControl();
}

void CXTPReportHeader::OnRelease(CPoint point)
{
    CXTPReportColumns& columns = *m_control.GetColumns();
    CXTPReportColumn* target = TitleAt(point);
    // Both indexes are cleared before any further return, so no later release can act on an old
    // press.
    const int pressed = std::exchange(m_pressed, -1);
    if (std::exchange(m_sized, -1) >= 0)
        return m_control.OnColumnsArranged();
    if (pressed < 0 || !target)
        return;
    if (columns.IndexOf(target) == pressed) {
        OnColumnClick(*target);
        return m_control.OnColumnsArranged();
    }
    if (!m_allowsReorder)
        return;
    // Fetched before the order changes, after which the index may stand for another column.
    CXTPReportColumn* moved = columns.GetAt(pressed);
    columns.ChangeColumnOrder(pressed, columns.IndexOf(target));
    m_control.RedrawControl();
    m_control.OnColumnsArranged();
    m_control.NotifyOfCell(XTP_NM_REPORT_COLUMNORDERCHANGED, {{.pColumn = moved}});
}

CXTPReportColumn* CXTPReportHeader::TitleAt(CPoint point) const
{
    return m_control.GetHeaderRect().PtInRect(point) ? m_control.ColumnAt(point.x) : nullptr;
}
