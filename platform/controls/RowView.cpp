/*
 * Shows rows of possibly different heights and scrolls them, vertically by whole rows and sideways
 * by pixels. Derived classes supply the number, height, key and drawing of the rows. Scrolling
 * ends in ScrollTo, which limits the position, updates the bars and calls OnScrolled; after a
 * change of the rows or their heights, RowsChanged must be called to do this again. Painting and
 * hit testing both add up the heights from m_top, so they agree on where a row lies.
 */
#include "platform/controls/RowView.h"

#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/ScrollBarTrack.h"

namespace {

constexpr int rowsPerNotch = 3;
constexpr int pixelsPerStep = 24;

}  // namespace

const MessageMap CRowView::s_messages{&CControl::s_messages,
                                      {
                                          {WM_GETDLGCODE, &CRowView::OnGetDlgCode},
                                          {WM_SIZE, &CRowView::OnSize},
                                          {WM_SETFONT, &CRowView::OnSetFont},
                                          {WM_VSCROLL, &CRowView::OnVScroll},
                                          {WM_HSCROLL, &CRowView::OnHScroll},
                                          {WM_MOUSEWHEEL, &CRowView::OnMouseWheel},
                                          {WM_MOUSEMOVE, &CRowView::OnMouseMove},
                                          {WM_MOUSELEAVE, &CRowView::OnMouseLeave},
                                      }};

void CRowView::SetTopIndex(int row)
{
    const int before = m_top;
    ScrollTo(row, m_scrollX);
    // A scroll set off by the user is announced to m_seen as expected, but only if the top row
    // really changed.
    if (m_top != before && s_isSetOffByUser)
        m_seen.Expect(ChangeBy::Hand);
}

// Counts the rows that fit completely from m_top on. With an area of 100 and rows of 30, the room
// goes 70, 40, 10, -20, which gives 3. A height of 0 counts as 1, so that the loop ends.
int CRowView::GetCountPerPage() const
{
    int count = 0;
    for (int room = GetRowsArea().Height(); (room -= std::max(MeasureRow(m_top + count), 1)) >= 0;)
        ++count;
    return std::max(count, 1);
}

void CRowView::ScrollIntoView(int row)
{
    // Scrolls no further than needed. With 10 equal rows per page, row 25 allows a top from 16 to
    // 25: top 5 becomes 16, top 30 becomes 25, and top 20 stays.
    if (row >= 0 && row < CountRows())
        SetTopIndex(std::clamp(m_top, FirstRowOfPageEndingAt(row), row));
}

void CRowView::SetScrollX(int pixels)
{
    const int before = m_scrollX;
    ScrollTo(m_top, pixels);
    if (m_scrollX != before && s_isSetOffByUser)
        m_seen.Expect(ChangeBy::Hand);
}

void CRowView::RowsChanged()
{
    if (s_isSetOffByUser)
        m_seen.Expect(GetUsersChange());
    // The last possible top may be smaller now, so the old position is limited again. ScrollTo
    // returns early if the position stays, which is why the bars and the repaint follow here in
    // any case.
    ScrollTo(m_top, m_scrollX);
    UpdateScrollBars();
    Invalidate();
}

int CRowView::RowFromPoint(CPoint point) const
{
    const CRect area = GetRowsArea();
    if (!area.PtInRect(point))
        return -1;
    for (int row = m_top, bottom = area.top; row < CountRows(); ++row) {
        bottom += MeasureRow(row);
        if (point.y < bottom)
            return row;
    }
    return -1;
}

// Empty for a row above the top, after the last, or starting below the area. A row that is cut off
// at the bottom still gets its full height.
CRect CRowView::GetRowRect(int row) const
{
    const CRect area = GetRowsArea();
    if (row < m_top || row >= CountRows())
        return {};
    int top = area.top;
    for (int above = m_top; above < row && top < area.bottom; ++above)
        top += MeasureRow(above);
    return top < area.bottom ? CRect(area.left, top, area.right, top + MeasureRow(row)) : CRect();
}

int CRowView::GetTextRowHeight() const
{
    return GetFont()->GetHeight() + Measure::cellPadding;
}

std::optional<int> CRowView::RowAfterKey(UINT key, int from) const
{
    const int last = CountRows() - 1;
    if (last < 0)
        return std::nullopt;
    // One row less than a page, so the row at the edge stays in sight after Page Up or Page Down.
    const int page = std::max(GetCountPerPage() - 1, 1);
    switch (key) {
    case VK_UP: return std::clamp(from - 1, 0, last);
    // `from` may be -1 when no row has the focus; Down then leads to row 0.
    case VK_DOWN: return std::clamp(from + 1, 0, last);
    case VK_PRIOR: return std::clamp(from - page, 0, last);
    case VK_NEXT: return std::clamp(from + page, 0, last);
    case VK_HOME: return 0;
    case VK_END: return last;
    default: return std::nullopt;
    }
}

void CRowView::DrawRows(CDC& dc)
{
    const CRect area = GetRowsArea();
    const ScopedClip clip(dc, area);
    CRect rect(area.left, area.top, area.right, area.top);
    for (int row = m_top; row < CountRows() && rect.bottom < area.bottom; ++row) {
        rect.top = rect.bottom;
        rect.bottom += MeasureRow(row);
        // Scoped to one row, so that a colour set while drawing it does not carry over to the
        // next.
        const CColorText color(dc, dc.GetTextColor());
        if (dc.RectVisible(rect))
            DrawRow(dc, row, rect);
    }
    if (CountRows() == 0) {
        dc.SetTextColor(GetTheme().label);
        dc.DrawText(GetEmptyText(), area, DT_CELL | DT_CENTER);
    }
}

void CRowView::NotePicture()
{
    PaintedCells painted;
    // GetRowRect is empty for the first row out of sight, which ends the loop.
    for (int row = m_top; !GetRowRect(row).IsRectEmpty(); ++row)
        painted.rows.push_back({GetRowRect(row).top, GetRowRect(row).bottom, GetRowKey(row)});
    m_seen.Show(std::move(painted));
}

// Moving the focus runs handlers that may destroy this window. The handle is copied first because
// the object may be gone afterwards; on false the caller must return without touching it.
bool CRowView::TakeFocus()
{
    const HWND self = m_hWnd;
    SetFocus();
    return IsWindow(self);
}

void CRowView::Paint(CDC& dc)
{
    FillGround(dc, CTLCOLOR_LISTBOX);
    DrawRows(dc);
    if (HasFocus())
        DrawFocusFrame(dc, GetRowsArea());
}

LRESULT CRowView::OnSetFont(WPARAM, LPARAM)
{
    // The font must be in place before RowsChanged, which measures the rows with it.
    Default();
    RowsChanged();
    return 0;
}

void CRowView::OnVScroll(UINT code, UINT position, CScrollBar*)
{
    SetTopIndex(ScrollPositionAfter(code, m_top, static_cast<int>(position), 1, GetCountPerPage(), CountRows()));
}

void CRowView::OnHScroll(UINT code, UINT position, CScrollBar*)
{
    SetScrollX(ScrollPositionAfter(code, m_scrollX, static_cast<int>(position), pixelsPerStep, GetRowsArea().Width(),
                                   GetLastScrollX()));
}

BOOL CRowView::OnMouseWheel(UINT flags, short delta, CPoint screen)
{
    const bool sideways = flags & MK_SHIFT;
    // With nothing to scroll in that direction, the base class gets the message.
    if (sideways ? GetLastScrollX() == 0 : GetLastTop() == 0)
        return CControl::OnMouseWheel(flags, delta, screen);
    // One notch is 3 rows, or with Shift 3 * 24 = 72 pixels. Turning the wheel forward gives a
    // positive delta and goes up or left.
    const int steps = delta / WHEEL_DELTA * rowsPerNotch;
    sideways ? SetScrollX(m_scrollX - steps * pixelsPerStep) : SetTopIndex(m_top - steps);
    return TRUE;
}

// Goes back from `row` as long as the row before it still fits completely. A row taller than the
// area is returned itself.
int CRowView::FirstRowOfPageEndingAt(int row) const
{
    if (row <= 0)
        return 0;
    int room = GetRowsArea().Height() - MeasureRow(row);
    while (row > 0 && (room -= MeasureRow(row - 1)) >= 0)
        --row;
    return row;
}

void CRowView::ScrollTo(int top, int x)
{
    top = std::clamp(top, 0, GetLastTop());
    x = std::clamp(x, 0, GetLastScrollX());
    if (top == m_top && x == m_scrollX)
        return;
    m_top = top;
    m_scrollX = x;
    // Another row lies under the mouse now; the next mouse movement has to find it again.
    m_hotRow = -1;
    UpdateScrollBars();
    Invalidate();
    // Comes last, so that OnScrolled sees the new position.
    OnScrolled();
}

void CRowView::UpdateScrollBars()
{
    if (HasScrollBar(SB_VERT)) {
        // A scroll bar reaches nMax - nPage + 1 at most. With 100 rows and a last top of 90 this
        // is 99 - 10 + 1 = 90, so the thumb ends exactly at the last top.
        const SCROLLINFO rows{.nMax = CountRows() - 1, .nPage = CountRows() - GetLastTop(), .nPos = m_top};
        SetScrollInfo(SB_VERT, &rows);
    }
    if (HasScrollBar(SB_HORZ)) {
        const int page = std::max(GetRowsArea().Width(), 1);
        const SCROLLINFO pixels{.nMax = GetLastScrollX() + page - 1, .nPage = page, .nPos = m_scrollX};
        SetScrollInfo(SB_HORZ, &pixels);
    }
}

void CRowView::SetHotRow(int row)
{
    if (row == m_hotRow)
        return;
    // Repaints the old and the new row only. For -1 the rectangle is empty.
    InvalidateRect(GetRowRect(std::exchange(m_hotRow, row)));
    InvalidateRect(GetRowRect(row));
}
