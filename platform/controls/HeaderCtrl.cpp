/*
 * Draws the column titles and turns mouse actions into clicks, width changes and notices to the
 * owner. Columns store only widths; GetItemRect adds them up with the scroll offset, and painting,
 * hit tests and dragging all rely on it. A press records the divider and the title under the
 * mouse, moves pass through SizeDragged, which asks the owner first, and the release reports the
 * end of a drag or a click.
 */
#include "platform/controls/HeaderCtrl.h"

#include "platform/drawing/Theme.h"

namespace {

// Counts to both sides, so a divider at 100 is caught from 96 to 104.
constexpr int dividerReach = 4;
constexpr int narrowest = 12;

}  // namespace

const MessageMap CHeaderCtrl::s_messages{&CControl::s_messages,
                                         {
                                             {WM_SETCURSOR, &CHeaderCtrl::OnSetCursor},
                                             {WM_LBUTTONDOWN, &CHeaderCtrl::OnLButtonDown},
                                             {WM_LBUTTONDBLCLK, &CHeaderCtrl::OnLButtonDblClk},
                                             {WM_MOUSEMOVE, &CHeaderCtrl::OnMouseMove},
                                             {WM_LBUTTONUP, &CHeaderCtrl::OnLButtonUp},
                                         }};

int CHeaderCtrl::InsertItem(int index, Column column)
{
    // An index outside the columns appends, so callers need the returned one.
    index = IsColumn(index) ? index : GetItemCount();
    m_columns.insert(m_columns.begin() + index, std::move(column));
    Invalidate();
    return index;
}

BOOL CHeaderCtrl::DeleteItem(int index)
{
    if (!IsColumn(index))
        return FALSE;
    m_columns.erase(m_columns.begin() + index);
    Invalidate();
    return TRUE;
}

void CHeaderCtrl::SetItem(int index, Column column)
{
    if (!IsColumn(index))
        return;
    m_columns[index] = std::move(column);
    Invalidate();
    // Sent after the change, so that the notice carries the new width.
    NotifyOf(HDN_ITEMCHANGED, index);
}

void CHeaderCtrl::SetSortMark(int index, SortMark mark)
{
    m_sorted = index;
    m_sortMark = mark;
    Invalidate();
}

void CHeaderCtrl::SetScrollX(int pixels)
{
    if (std::exchange(m_scrollX, pixels) != pixels)
        Invalidate();
}

CRect CHeaderCtrl::GetItemRect(int index) const
{
    if (!IsColumn(index))
        return {};
    // Scrolled by 30, columns of 100 and 80 pixels lie at -30 to 70 and 70 to 150.
    int left = -m_scrollX;
    for (int before = 0; before < index; ++before)
        left += m_columns[before].width;
    return {left, 0, left + m_columns[index].width, GetClientRect().bottom};
}

int CHeaderCtrl::ColumnAt(int x) const
{
    for (int index = 0; index < GetItemCount(); ++index) {
        // Going from left to right, the first right edge beyond x decides, so left edges need no
        // test.
        if (x < GetItemRect(index).right)
            return index;
    }
    return -1;
}

void CHeaderCtrl::Paint(CDC& dc)
{
    const CRect client = GetClientRect();
    dc.FillSolidRect(client, GetTheme().panel);
    for (int index = 0; index < GetItemCount(); ++index) {
        const Column& column = m_columns[index];
        CRect cell = GetItemRect(index);
        const bool hot = IsHot() && index == m_hotColumn;
        dc.FillSolidRect(cell, hot ? GetTheme().raised : GetTheme().panel);
        DrawColumnHead(dc, cell.Deflated(Measure::cellPadding, 0), column.title, column.alignment,
                       index == m_sorted ? m_sortMark : SortMark::None, hot);
        // Drawn after the cell's background, which would cover it.
        dc.FillSolidRect(TakeRight(cell, 1).Deflated(0, 6), GetTheme().line);
    }
    dc.FillSolidRect(0, client.bottom - 1, client.right, 1, GetTheme().line);
}

BOOL CHeaderCtrl::OnSetCursor(CWnd*, UINT, UINT)
{
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    SetCursor(LoadCursor(DividerAt(point.x) >= 0 ? IDC_SIZEWE : IDC_ARROW));
    return TRUE;
}

void CHeaderCtrl::OnLButtonDown(UINT, CPoint point)
{
    m_dragged = DividerAt(point.x);
    m_pressed = ColumnAt(point.x);
    // The callback sets the width from the time of the press again. For a press on a title
    // m_dragged is -1, and SizeDragged returns at once.
    SetCapture([this, width = IsColumn(m_dragged) ? GetItem(m_dragged).width : 0] { SizeDragged(width); });
}

void CHeaderCtrl::OnLButtonDblClk(UINT flags, CPoint point)
{
    // Away from a divider the second press counts like a first one, so quick clicks on a title are
    // not lost.
    DividerAt(point.x) >= 0 ? NotifyOf(HDN_DIVIDERDBLCLICK, DividerAt(point.x)) : OnLButtonDown(flags, point);
}

void CHeaderCtrl::OnMouseMove(UINT, CPoint point)
{
    if (!HasCapture() || !IsColumn(m_dragged)) {
        // Repaints only when the mouse has come to another column.
        if (std::exchange(m_hotColumn, ColumnAt(point.x)) != ColumnAt(point.x))
            Invalidate();
        return;
    }
    // The width reaches from the column's left edge to the mouse: with the edge at 70, a mouse at
    // 75 would give 5 and is raised to 12.
    SizeDragged(std::max(point.x - GetItemRect(m_dragged).left, narrowest));
}

void CHeaderCtrl::SizeDragged(int width)
{
    NMHEADER request{.iItem = m_dragged, .cxy = width};
    if (!IsColumn(m_dragged) || IsRefused(HDN_ITEMCHANGING, &request.hdr))
        return;
    Column column = GetItem(m_dragged);
    // Taken from the request and not from `width`, so a value that the owner puts there applies.
    column.width = request.cxy;
    SetItem(m_dragged, column);
}

void CHeaderCtrl::OnLButtonUp(UINT, CPoint point)
{
    if (!HasCapture())
        return;
    ReleaseCapture();
    // A drag never counts as a click. A title counts only if the button is released over the one
    // that was pressed; without one the rectangle is empty and contains no point.
    if (m_dragged >= 0)
        NotifyOf(HDN_ENDTRACK, m_dragged);
    else if (GetItemRect(m_pressed).PtInRect(point))
        NotifyOf(HDN_ITEMCLICK, m_pressed);
}

int CHeaderCtrl::DividerAt(int x) const
{
    for (int index = 0; index < GetItemCount(); ++index) {
        // Where two dividers are within reach, the left one wins.
        if (std::abs(GetItemRect(index).right - x) <= dividerReach)
            return index;
    }
    return -1;
}

void CHeaderCtrl::NotifyOf(int code, int index)
{
    NMHEADER notice{.iItem = index, .cxy = GetItem(index).width};
    Notify(code, &notice.hdr);
}
