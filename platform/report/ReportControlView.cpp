// CXTPReportControl: places of rows and cells, and how they are painted.
#include "platform/controls/RowMark.h"
#include "platform/drawing/Scoped.h"
#include "platform/report/ReportControl.h"

namespace {

constexpr int leftMargin = Measure::cellPadding;  // space at the left edge, where a selected row has its mark
constexpr int treeIndent = 18;
constexpr int previewIndent = 24;
constexpr int mostPreviewLines = 3;
constexpr int sortMarkRoom = 16;
constexpr UINT previewFormat = DT_WORDBREAK | DT_NOPREFIX;

// ItemOrPlain returns `item` or, if the record has none for the column, an empty item.
CXTPReportRecordItem& ItemOrPlain(CXTPReportRecordItem* item)
{
    // One shared object stands in for every missing item, and it is handed out by a non-const
    // reference. A change made through it would show in all cells without an item.
    static CXTPReportRecordItem plain;
    return item ? *item : plain;
}

}  // namespace

// Takes the larger of the title, with room for the sort mark if it has one, and the widest cell.
// In virtual mode only the rows of the current page and one more are measured, so the result there
// depends on the scroll position.
int CXTPReportControl::CalcMaxItemWidth(CXTPReportColumn& column)
{
    int widest = m_paintManager->m_textFont.GetTextWidth(column.GetCaption()) + 2 * Measure::cellPadding;
    widest += &column == m_columns.GetSortColumn() ? sortMarkRoom : 0;
    const int first = IsVirtualMode() ? GetTopIndex() : 0;
    const int end = IsVirtualMode() ? std::min(first + GetCountPerPage() + 1, CountRows()) : CountRows();
    for (int index = first; index < end; ++index) {
        // The empty span and row rectangle leave only the tree indent in `rcItem.left`, which is
        // then added to the item's width: 36 for a row at depth 1 in the tree column.
        const XTP_REPORTRECORDITEM_ARGS cell = DescribeCell(*GetRow(index), {&column, 0, 0}, {});
        widest = std::max(widest, cell.rcItem.left + ItemOrPlain(cell.pItem).GetIdealWidth(GetCellMetrics(cell)));
    }
    return widest;
}

CRect CXTPReportControl::GetHeaderRect() const
{
    // Without a header the rectangle has no height, so no point lies in it and the rows begin at
    // the top edge.
    return {0, 0, GetClientRect().right, m_showsHeader ? m_header->GetHeight() : 0};
}

std::vector<ColumnSpan> CXTPReportControl::GetColumnSpans() const
{
    // Subtracting the scroll position puts the spans in client coordinates, so the left columns
    // have negative edges once the report is scrolled.
    return m_columns.LayOut(leftMargin - GetScrollX(), GetRowsArea().Width() - leftMargin);
}

CXTPReportColumn* CXTPReportControl::ColumnAt(int x) const
{
    // Compares right edges only, which needs the spans in order from left to right. A point in the
    // left margin therefore belongs to the first column, and one past the last column to none.
    for (const ColumnSpan& span : GetColumnSpans()) {
        if (x < span.right)
            return span.column;
    }
    return nullptr;
}

// The result may be partial: right of the last column it has a row but no column, and over the
// header or below the rows a column but no row. Only a full hit has the control, item and
// rectangle, so callers must test the pointers first.
XTP_REPORTRECORDITEM_CLICKARGS CXTPReportControl::CellAt(CPoint point) const
{
    CXTPReportRow* row = HitTest(point);
    for (const ColumnSpan& span : GetColumnSpans()) {
        if (row && point.x < span.right)
            return {DescribeCell(*row, span, row->GetRect()), point};
    }
    return {{.pRow = row, .pColumn = ColumnAt(point.x)}, point};
}

// The item, then its record, then the report may change the defaults, so the report has the last
// word. Row and column must not be null; `dc` may be, when a cell is only measured.
XTP_REPORTRECORDITEM_METRICS CXTPReportControl::GetCellMetrics(const XTP_REPORTRECORDITEM_ARGS& cell, CDC* dc)
{
    XTP_REPORTRECORDITEM_DRAWARGS args{cell, dc};
    XTP_REPORTRECORDITEM_METRICS metrics{.strText = ItemOrPlain(cell.pItem).GetCaption(cell.pColumn),
                                         .font = m_paintManager->m_textFont,
                                         .clrForeground = m_paintManager->GetTextColor(),
                                         .nColumnAlignment = cell.pColumn->GetAlignment()};
    ItemOrPlain(cell.pItem).GetItemMetrics(&args, &metrics);
    cell.pRow->GetRecord()->GetItemMetrics(&args, &metrics);
    GetItemMetrics(&args, &metrics);
    return metrics;
}

// Shows a cell's own tip or, when the cell is too narrow for its text, the whole text.
INT_PTR CXTPReportControl::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const XTP_REPORTRECORDITEM_CLICKARGS cell = CellAt(point);
    if (!cell.pRow || !cell.pColumn)
        return -1;
    const CXTPReportRecordItem& item = ItemOrPlain(cell.pItem);
    // Goes through the cell's control because this method is const and GetCellMetrics is not.
    const XTP_REPORTRECORDITEM_METRICS metrics = cell.pControl->GetCellMetrics(cell);
    info->rect = cell.rcItem;
    info->lpszText = item.GetTooltip().IsEmpty() && item.GetIdealWidth(metrics) > cell.rcItem.Width()
                         ? metrics.strText
                         : item.GetTooltip();
    // No text means no tip, which is the case for a cell without a tip of its own whose text fits.
    return info->lpszText.IsEmpty() ? -1 : cell.pRow->GetIndex();
}

// In virtual mode all rows get the standard height and no row is fetched for it, so previews add
// nothing there.
int CXTPReportControl::MeasureRow(int index) const
{
    const CXTPReportRow* row = IsVirtualMode() ? nullptr : GetRow(index);
    return row ? row->GetHeight() + MeasurePreview(*row->GetRecord()) : m_paintManager->GetRowHeight();
}

void CXTPReportControl::DrawRow(CDC& dc, int index, const CRect& rect)
{
    CXTPReportRow& row = *GetRow(index);
    if (index % 2 == 1)
        dc.FillSolidRect(rect, GetTheme().stripe);
    for (const ColumnSpan& span : GetColumnSpans()) {
        // Skips columns scrolled out of the rectangle at either side.
        if (span.right <= rect.left || span.left >= rect.right)
            continue;
        XTP_REPORTRECORDITEM_ARGS cell = DescribeCell(row, span, rect);
        DrawCell(dc, cell, index == GetHotRow() && !row.IsSelected());
        // DescribeCell has already moved the cell's left edge past the indent. Shifting back by
        // one indent puts the chevron just before the text, in the strip that IsOnTreeButton
        // tests.
        if (span.column->IsTreeColumn() && row.HasChildren())
            DrawChevron(dc, TakeLeft(cell.rcItem, treeIndent) - CSize(treeIndent, 0),
                        row.IsExpanded() ? Direction::Down : Direction::Right, GetTheme().label);
        // Uses the span and the whole row rectangle, not `rcItem`, so that the lines also enclose
        // the tree indent and the preview.
        if (m_paintManager->m_gridLines)
            dc.DrawEdge(span.CellIn(rect), EDGE_ETCHED, BF_RIGHT | BF_BOTTOM);
    }
    // Starts below the row's own height, in the space MeasureRow added. Lines beyond that space
    // are clipped by DrawText. The font is set again because DrawCell leaves the font of the last
    // cell in `dc`.
    if (cstr preview = row.GetRecord()->GetPreviewText(); !preview.IsEmpty()) {
        dc.SetFont(m_paintManager->m_textFont);
        dc.SetTextColor(GetTheme().label);
        dc.DrawText(preview,
                    CRect(previewIndent, rect.top + row.GetHeight(), rect.right, rect.bottom - Measure::cellPadding),
                    previewFormat);
    }
    // Drawn last, so that no cell background covers it. A row that is both selected and new shows
    // only the mark for selected.
    if (row.IsSelected() || row.GetRecord()->IsNew())
        DrawRowMark(dc, rect, row.IsSelected() ? RowMark::Chosen : RowMark::New, GetTheme().accent);
}

CRect CXTPReportControl::GetRowsArea() const
{
    CRect area = GetClientRect();
    area.top = GetHeaderRect().bottom;
    return area;
}

int CXTPReportControl::GetContentWidth() const
{
    return leftMargin + m_columns.GetTotalWidth();
}

void CXTPReportControl::Paint(CDC& dc)
{
    m_virtualRows.clear();
    dc.FillSolidRect(GetClientRect(), m_paintManager->GetBackColor());
    dc.SetFont(m_paintManager->m_textFont);
    if (dc.RectVisible(GetHeaderRect()))
        m_header->Draw(dc, GetHeaderRect());
    DrawRows(dc);
    // A report without a border fills a pane, whose own frame shows the focus.
    if (HasFocus() && HasStyle(WS_BORDER))
        DrawFocusFrame(dc, GetClientRect());
    // Must follow the drawing, so that the places noted are those now on the screen.
    NotePicture();
}

// Records which record and column stand where, using keys instead of pointers. With the area's top
// at 24 and heights of 20 and 35, the rows are noted as 24 to 44 and 44 to 79. A row cut off at
// the bottom is included.
void CXTPReportControl::NotePicture()
{
    PaintedCells painted;
    const CRect area = GetRowsArea();
    for (int index = GetTopIndex(), top = area.top; index < CountRows() && top < area.bottom; ++index) {
        const int bottom = top + MeasureRow(index);
        painted.rows.push_back({std::exchange(top, bottom), bottom, GetRecordKey(*GetRow(index))});
    }
    for (const ColumnSpan& span : GetColumnSpans())
        painted.columns.push_back({span.left, span.right, fmt::to_string(span.column->GetItemIndex())});
    m_seen.Show(std::move(painted));
}

// The rectangle leaves out the preview below and, in the tree column, the indent: a row at depth 2
// starts 3 * 18 = 54 further right. The item may be null, which is why users go through
// ItemOrPlain.
XTP_REPORTRECORDITEM_ARGS CXTPReportControl::DescribeCell(CXTPReportRow& row, const ColumnSpan& span,
                                                          const CRect& rowRect) const
{
    CRect rect = span.CellIn(rowRect);
    rect.bottom -= MeasurePreview(*row.GetRecord());
    rect.left += span.column->IsTreeColumn() ? (row.GetTreeDepth() + 1) * treeIndent : 0;
    return {row.GetControl(), &row, span.column, row.GetRecord()->GetItem(span.column->GetItemIndex()), rect};
}

int CXTPReportControl::MeasurePreview(const CXTPReportRecord& record) const
{
    if (record.GetPreviewText().IsEmpty())
        return 0;
    CDC measuring;
    measuring.SetFont(m_paintManager->m_textFont);
    // Wraps at the same left edge as DrawRow and at the client width, so row heights can change
    // when the window is resized.
    CRect needed(previewIndent, 0, GetClientRect().right, 0);
    const int height = measuring.DrawText(record.GetPreviewText(), &needed, previewFormat | DT_CALCRECT);
    // Caps the height at three lines: with a font height of 15, five lines need 75 but get 45,
    // plus the padding that DrawRow leaves free at the bottom.
    return std::min(height, mostPreviewLines * m_paintManager->m_textFont.GetHeight()) + Measure::cellPadding;
}

void CXTPReportControl::DrawCell(CDC& dc, const XTP_REPORTRECORDITEM_ARGS& cell, bool hot)
{
    XTP_REPORTRECORDITEM_METRICS metrics = GetCellMetrics(cell, &dc);
    if (metrics.clrBackground != CLR_NONE)
        dc.FillSolidRect(cell.rcItem, metrics.clrBackground);
    else if (hot && metrics.clrForeground == m_paintManager->GetTextColor())
        // Only texts in the usual colour change under the mouse: any other colour has a meaning.
        metrics.clrForeground = GetTheme().accent;
    dc.SetFont(metrics.font);
    // A disabled report overrides every text colour, including those set by items.
    dc.SetTextColor(IsWindowEnabled() ? metrics.clrForeground : GetTheme().faint);
    XTP_REPORTRECORDITEM_DRAWARGS args{cell, &dc};
    ItemOrPlain(cell.pItem).Draw(&args, &metrics);
}

bool CXTPReportControl::IsOnTreeButton(const XTP_REPORTRECORDITEM_CLICKARGS& cell) const
{
    // Distance from the pointer to the indented text. With the cell's left edge at 40, x = 30
    // gives 10 and hits, while 40 gives 0 and 21 gives 19, which both miss. CellAt still reports
    // the cell for such points, since it goes by the span.
    const int before = cell.rcItem.left - cell.ptClient.x;
    return cell.pRow && cell.pColumn && cell.pColumn->IsTreeColumn() && cell.pRow->HasChildren() && before > 0
           && before <= treeIndent;
}
