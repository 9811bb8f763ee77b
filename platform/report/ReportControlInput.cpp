// What mouse and keys do to a report.
#include "platform/report/ReportControl.h"

using Way = CRowSelection::Way;

const MessageMap CXTPReportControl::s_messages{&CRowView::s_messages,
                                               {
                                                   {WM_SETCURSOR, &CXTPReportControl::OnSetCursor},
                                                   {WM_LBUTTONDOWN, &CXTPReportControl::OnLButtonDown},
                                                   {WM_LBUTTONUP, &CXTPReportControl::OnLButtonUp},
                                                   {WM_LBUTTONDBLCLK, &CXTPReportControl::OnLButtonDblClk},
                                                   {WM_RBUTTONDOWN, &CXTPReportControl::OnRButtonDown},
                                                   {WM_RBUTTONUP, &CXTPReportControl::OnRButtonUp},
                                                   {WM_RBUTTONDBLCLK, &CXTPReportControl::OnRButtonDblClk},
                                                   {WM_MOUSEMOVE, &CXTPReportControl::OnMouseMove},
                                                   {WM_MOUSELEAVE, &CXTPReportControl::OnMouseLeave},
                                                   {WM_KEYDOWN, &CXTPReportControl::OnKeyDown},
                                               }};

BOOL CXTPReportControl::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    const XTP_REPORTRECORDITEM_CLICKARGS cell = CellAt(point);
    if (m_header->DividerAt(point))
        SetCursor(LoadCursor(IDC_SIZEWE));
    else if (cell.pItem && cell.pItem->HitTestHyperlink(cell.rcItem, GetCellMetrics(cell), point) >= 0)
        SetCursor(LoadCursor(IDC_HAND));
    else
        return CRowView::OnSetCursor(under, hitTest, message);
    return TRUE;
}

void CXTPReportControl::OnLButtonDown(UINT, CPoint point)
{
    m_pressedRow = -1;
    if (!TakeFocus())
        return;
    if (GetHeaderRect().PtInRect(point))
        return m_header->OnPress(point);
    if (const XTP_REPORTRECORDITEM_CLICKARGS cell = CellAt(point); IsOnTreeButton(cell))
        return SetExpanded(*cell.pRow, !cell.pRow->IsExpanded());
    m_pressedRow = RowFromPoint(point);
    ChooseByUser(m_pressedRow, CRowSelection::WayOfHeldKeys(m_allowsMany));
}

// A click counts only on the row where it began: a cell may be a button that sends an order.
void CXTPReportControl::OnLButtonUp(UINT, CPoint point)
{
    if (HasCapture()) {
        ReleaseCapture();
        return m_header->OnRelease(point);
    }
    XTP_REPORTRECORDITEM_CLICKARGS cell = CellAt(point);
    if (const int pressed = std::exchange(m_pressedRow, -1); !cell.pRow || cell.pRow->GetIndex() != pressed)
        return;
    const HWND self = m_hWnd;
    const auto kept = cell.pRow->shared_from_this();
    if (cell.pItem)
        cell.pItem->OnClick(&cell);
    if (IsWindow(self))
        NotifyOfCell(NM_CLICK, cell);
}

void CXTPReportControl::OnLButtonDblClk(UINT flags, CPoint point)
{
    const XTP_REPORTRECORDITEM_CLICKARGS cell = CellAt(point);
    if (CXTPReportColumn* column = m_header->DividerAt(point)) {
        column->SetWidth(CalcMaxItemWidth(*column));
        column->SetAutoSize(false);
        RedrawControl();
    } else if (GetHeaderRect().PtInRect(point) || IsOnTreeButton(cell)) {
        OnLButtonDown(flags, point);
    } else if (cell.pRow) {
        NotifyOfCell(NM_DBLCLK, cell);
    }
}

void CXTPReportControl::OnRButtonDown(UINT, CPoint point)
{
    if (TakeFocus() && !m_selection.Contains(RowFromPoint(point)))
        ChooseByUser(RowFromPoint(point), Way::Only);
}

void CXTPReportControl::OnRButtonUp(UINT, CPoint point)
{
    NotifyOfCell(GetHeaderRect().PtInRect(point) ? XTP_NM_REPORT_HEADER_RCLICK : NM_RCLICK, CellAt(point));
}

void CXTPReportControl::OnRButtonDblClk(UINT, CPoint point)
{
    if (HitTest(point))
        NotifyOfCell(NM_RDBLCLK, CellAt(point));
}

void CXTPReportControl::OnMouseMove(UINT flags, CPoint point)
{
    m_header->OnMove(point);
    CRowView::OnMouseMove(flags, point);
}

void CXTPReportControl::OnMouseLeave()
{
    if (!HasCapture())
        m_header->OnMove({-1, -1});
    CRowView::OnMouseLeave();
}

void CXTPReportControl::OnKeyDown(UINT key, UINT repeat, UINT flags)
{
    const auto kept = GetFocusedRow() ? GetFocusedRow()->shared_from_this() : nullptr;
    if (XTP_NM_REPORTRECORDITEM notice{.pRow = kept.get(), .nVKey = key}; IsRefused(NM_KEYDOWN, &notice.hdr))
        return;
    const CXTPReportRow* focused = GetFocusedRow();
    if (const auto index = RowAfterKey(key, m_selection.GetFocus()))
        ChooseByUser(*index, m_allowsMany && IsKeyDown(VK_SHIFT) ? Way::Extend : Way::Only);
    else if ((key == VK_LEFT || key == VK_RIGHT) && focused && focused->HasChildren())
        SetExpanded(*focused, key == VK_RIGHT);
    else if (key == VK_LEFT || key == VK_RIGHT)
        OnHScroll(key == VK_LEFT ? SB_LINELEFT : SB_LINERIGHT, 0, nullptr);
    else
        CRowView::OnKeyDown(key, repeat, flags);
}

bool CXTPReportControl::ChooseByUser(int index, Way way)
{
    if (index < 0)
        return true;
    const CRowSelection before = m_selection;
    m_selection.Choose(index, way);
    ScrollIntoView(index);
    Invalidate();
    return m_selection == before || NotifyOfCell(XTP_NM_REPORT_SELCHANGED, {{.pRow = GetRow(index)}});
}
