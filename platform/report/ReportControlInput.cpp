// CXTPReportControl: handlers of the mouse and the keyboard.
#include "platform/report/ReportControl.h"

#include "platform/windows/SeenPicture.h"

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
                                                   {WM_TIMER, &CXTPReportControl::OnTimer},
                                               }};

BOOL CXTPReportControl::PreTranslateMessage(MSG* message)
{
    const bool isTab = message->message == WM_KEYDOWN && message->wParam == VK_TAB;
    return (isTab && m_cellEdit.IsEditing() && EditBeside(IsKeyDown(VK_SHIFT))) || IsForMissedEntry(*message)
           || CRowView::PreTranslateMessage(message);
}

// IsForMissedEntry is true for a key that was typed for a cell which did not open, because the press on it was missed.
// The key must not go into another cell.
bool CXTPReportControl::IsForMissedEntry(const MSG& message) const
{
    const bool isTyping =
        message.hwnd == m_hWnd
        && (message.message == WM_CHAR || (message.message == WM_KEYDOWN && message.wParam == VK_DELETE));
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    const CXTPReportColumn* column = ColumnAt(point.x);
    return isTyping && column && column->IsEditable() && IsForMissedPress(*this);
}

// Moves from one cell to the next that can be edited, for Tab and Shift+Tab. From the last cell Tab leaves the list.
bool CXTPReportControl::EditBeside(bool isBackwards)
{
    CRect place = m_cellEdit.GetWindowRect();
    ScreenToClient(&place);
    const XTP_REPORTRECORDITEM_CLICKARGS edited = CellAt(place.CenterPoint());
    std::vector<ColumnSpan> columns = GetColumnSpans();
    std::erase_if(columns, [](const ColumnSpan& span) { return !span.column->IsEditable(); });
    if (isBackwards)
        std::ranges::reverse(columns);
    const auto here = std::ranges::find(columns, edited.pColumn, &ColumnSpan::column);
    if (!edited.pRow || here == columns.end() || here + 1 == columns.end())
        return false;
    const CXTPReportColumn* next = here[1].column;
    const auto kept = edited.pRow->shared_from_this();
    const HWND self = m_hWnd;
    EndEdit();  // stores the entry, after which rows and columns may stand elsewhere
    const CXTPReportRow* row = IsWindow(self) ? FindRow(kept->GetRecord()) : nullptr;
    if (!row)
        return true;
    columns = GetColumnSpans();
    const auto span = std::ranges::find(columns, next, &ColumnSpan::column);
    if (span == columns.end())
        return true;
    XTP_REPORTRECORDITEM_CLICKARGS cell = CellAt(span->CellIn(row->GetRect()).TopLeft() + CSize(1, 1));
    if (cell.pItem)
        cell.pItem->OnClick(&cell);
    return true;
}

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
    // Remembers the pressed record first: TakeFocus may end an entry, after which the rows are sorted anew.
    NotePress(CellAt(point));
    if (!TakeFocus())
        return;
    if (GetHeaderRect().PtInRect(point)) {
        m_seen.Expect(ChangeBy::Hand);
        return m_header->OnPress(point);
    }
    const XTP_REPORTRECORDITEM_CLICKARGS cell = CellAt(point);
    if (IsOnTreeButton(cell)) {
        m_press = {};
        m_seen.Expect(ChangeBy::Hand);
        return SetExpanded(*cell.pRow, !cell.pRow->IsExpanded());
    }
    // TakeFocus ends an entry, which may open a question or move the rows. If the button was released meanwhile, or the
    // pressed record has gone from here, the press does not count, and must not look as if it did.
    if (!IsKeyDown(VK_LBUTTON) || (cell.pRow && !IsPressed(cell)))
        OnPressMissed();
    else
        ChooseByUser(RowFromPoint(point), CRowSelection::WayOfHeldKeys(m_allowsMany));
}

// Clears the selection: a key that deletes or cancels would act on the row that was selected before the missed press.
void CXTPReportControl::OnPressMissed()
{
    m_press = {};
    SetFocusedRow(nullptr);
}

// A click counts only for the record where it began: a cell may be a button that sends an order.
void CXTPReportControl::OnLButtonUp(UINT, CPoint point)
{
    if (HasCapture()) {
        ReleaseCapture();
        return m_header->OnRelease(point);
    }
    XTP_REPORTRECORDITEM_CLICKARGS cell = CellAt(point);
    const HWND self = m_hWnd;
    const auto kept = cell.pRow ? cell.pRow->shared_from_this() : nullptr;
    if (std::exchange(m_press.isDown, false) && IsPressed(cell)) {
        if (cell.pItem)
            cell.pItem->OnClick(&cell);
        if (IsWindow(self))
            NotifyOfCell(NM_CLICK, cell);
    }
    if (IsWindow(self))
        ApplyChanges();
}

void CXTPReportControl::OnLButtonDblClk(UINT flags, CPoint point)
{
    const XTP_REPORTRECORDITEM_CLICKARGS cell = CellAt(point);
    if (CXTPReportColumn* column = m_header->DividerAt(point)) {
        column->ChooseWidth(0);
        column->SetWidth(CalcMaxItemWidth(*column));
        column->SetAutoSize(false);
        RedrawControl();
        OnColumnsArranged();
    } else if (GetHeaderRect().PtInRect(point) || IsOnTreeButton(cell)) {
        OnLButtonDown(flags, point);
    } else if (IsPressed(cell)) {
        NotifyOfCell(NM_DBLCLK, cell);
    }
}

void CXTPReportControl::OnRButtonDown(UINT, CPoint point)
{
    NotePress(CellAt(point));
    if (TakeFocus() && m_press.counts && !m_selection.Contains(RowFromPoint(point)))
        ChooseByUser(RowFromPoint(point), Way::Only);
}

void CXTPReportControl::OnRButtonUp(UINT, CPoint point)
{
    const XTP_REPORTRECORDITEM_CLICKARGS cell = CellAt(point);
    m_press.isDown = false;
    if (GetHeaderRect().PtInRect(point))
        NotifyOfCell(XTP_NM_REPORT_HEADER_RCLICK, cell);
    else if (!cell.pRow || IsPressed(cell))
        NotifyOfCell(NM_RCLICK, cell);
}

void CXTPReportControl::OnRButtonDblClk(UINT, CPoint point)
{
    if (const XTP_REPORTRECORDITEM_CLICKARGS cell = CellAt(point); IsPressed(cell))
        NotifyOfCell(NM_RDBLCLK, cell);
}

void CXTPReportControl::OnMouseMove(UINT flags, CPoint point)
{
    m_header->OnMove(point);
    CRowView::OnMouseMove(flags, point);
    if (m_isSortingOld && GetHotRow() < 0)
        Populate();
}

void CXTPReportControl::OnMouseLeave()
{
    if (!HasCapture())
        m_header->OnMove({-1, -1});
    CRowView::OnMouseLeave();
    if (m_isSortingOld)
        Populate();
}

void CXTPReportControl::OnKeyDown(UINT key, UINT repeat, UINT flags)
{
    const auto kept = GetFocusedRow() ? GetFocusedRow()->shared_from_this() : nullptr;
    if (XTP_NM_REPORTRECORDITEM notice{.pRow = kept.get(), .nVKey = key}; IsRefused(NM_KEYDOWN, &notice.hdr))
        return;
    const CXTPReportRow* focused = GetFocusedRow();
    const bool goesDown = key == VK_DOWN || key == VK_NEXT;
    if (goesDown && m_gap >= 0 && m_gap == CountRows() && !focused)
        return;  // the focused row was the last one and has been removed, so there is no row further down
    if (const auto index = RowAfterKey(key, focused || m_gap < 0 ? m_selection.GetFocus() : m_gap - goesDown))
        ChooseByUser(*index, m_allowsMany && IsKeyDown(VK_SHIFT) ? Way::Extend : Way::Only);
    else if ((key == VK_LEFT || key == VK_RIGHT) && focused && focused->HasChildren())
        SetExpanded(*focused, key == VK_RIGHT);
    else if (key == VK_LEFT || key == VK_RIGHT)
        OnHScroll(key == VK_LEFT ? SB_LINELEFT : SB_LINERIGHT, 0, nullptr);
    else
        CRowView::OnKeyDown(key, repeat, flags);
}

void CXTPReportControl::OnTimer(UINT_PTR id)
{
    if (id != letGoTimer)
        return CRowView::OnTimer(id);
    KillTimer(letGoTimer);
    ApplyChanges();
}

void CXTPReportControl::NotePress(const XTP_REPORTRECORDITEM_CLICKARGS& cell)
{
    m_press = {};
    if (!cell.pRow)
        return;
    const CString key = GetRecordKey(*cell.pRow);
    m_press = {key, IsMeantFor(cell.ptClient, key), true};
}

// True when the pressed record is still there, at the same place.
bool CXTPReportControl::IsPressed(const XTP_REPORTRECORDITEM_CLICKARGS& cell) const
{
    return cell.pRow && m_press.counts && GetRecordKey(*cell.pRow) == m_press.rowKey && IsThere(*cell.pRow);
}

bool CXTPReportControl::ChooseByUser(int index, Way way)
{
    if (index < 0)
        return true;
    const CRowSelection before = m_selection;
    m_selection.Choose(index, way);
    if (!IsHeld())
        ScrollIntoView(index);
    Invalidate();
    return m_selection == before || NotifyOfCell(XTP_NM_REPORT_SELCHANGED, {{.pRow = GetRow(index)}});
}
