#include "platform/bars/ControlComboBoxList.h"

#include "platform/bars/ControlComboBox.h"
#include "platform/bars/PaintManager.h"
#include "platform/bars/ToolBar.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/SystemMetrics.h"
#include "platform/menus/MenuTracker.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/WindowDC.h"

namespace {

constexpr int rowPadding = 6, textMargin = 8, borders = 2;
constexpr int gripHeight = 8;
constexpr CSize gripMark{32, 2};
constexpr int leastResizedRows = 5, rowsPerNotch = 3;

}  // namespace

const MessageMap CXTPControlComboBoxList::s_messages{&CWnd::s_messages,
                                                     {
                                                         {WM_PAINT, &CXTPControlComboBoxList::OnPaint},
                                                         {WM_MOUSEMOVE, &CXTPControlComboBoxList::OnMouseMove},
                                                         {WM_LBUTTONDOWN, &CXTPControlComboBoxList::OnLButtonDown},
                                                         {WM_LBUTTONUP, &CXTPControlComboBoxList::OnLButtonUp},
                                                         {WM_MOUSEWHEEL, &CXTPControlComboBoxList::OnMouseWheel},
                                                         {WM_SETCURSOR, &CXTPControlComboBoxList::OnSetCursor},
                                                         {WM_VSCROLL, &CXTPControlComboBoxList::OnVScroll},
                                                     }};

void CXTPControlComboBoxList::Open()
{
    if (!GetSafeHwnd())
        CreateEx(WS_EX_NOACTIVATE | WS_EX_TOOLWINDOW, "ComboList", "", WS_POPUP | WS_BORDER | WS_VSCROLL, {},
                 m_combo.GetParent());
    SetFont(&m_combo.GetPaintManager().GetRegularFont());
    m_firstRow = 0;
    FitToRows();
    Mark(m_combo.GetCurSel());
}

void CXTPControlComboBoxList::FitToRows()
{
    const int count = m_combo.GetCount();
    CRect field = m_combo.GetFieldRect();
    m_combo.GetParent()->ClientToScreen(&field);

    CSize size(std::max(field.Width(), m_combo.m_listWidth),
               std::min(count, m_combo.m_mostRows) * GetRowHeight() + GetGripHeight() + borders);
    if (m_combo.m_listHeight > 0)
        size.cy = std::max(m_combo.m_listHeight, leastResizedRows * GetRowHeight() + GetGripHeight() + borders);
    for (const auto& item : m_combo.m_items)
        size.cx = std::max(size.cx, GetFont()->GetTextWidth(item.text) + 2 * textMargin + borders
                                        + GetSystemMetrics(SM_CXVSCROLL));

    MoveWindow(CMenuTracker::PlaceMenu(size, field, 0, MonitorFromRect(field).workArea));
    ShowWindow(count > 0 ? SW_SHOWNA : SW_HIDE);
    if (m_marked >= count)
        m_marked = -1;
    ScrollTo(m_firstRow);
}

void CXTPControlComboBoxList::Mark(int index)
{
    m_marked = index;
    ScrollTo(index < 0 ? m_firstRow : std::min(std::max(m_firstRow, index + 1 - GetPageRows()), index));
}

void CXTPControlComboBoxList::MoveMark(int rows)
{
    const int count = m_combo.GetCount();
    for (int index = std::max(std::min(m_marked + rows, count - 1), 0); index >= 0 && index < count;
         index += rows < 0 ? -1 : 1) {
        if (m_combo.IsRowSelectable(index))
            return Mark(index);
    }
}

int CXTPControlComboBoxList::GetPageRows() const
{
    return std::max(GetRowsArea().Height() / GetRowHeight(), 1);
}

void CXTPControlComboBoxList::OnPaint()
{
    CPaintDC dc(this);
    const Theme& theme = GetTheme();
    const CRect client = GetClientRect(), rows = GetRowsArea();
    dc.FillSolidRect(client, theme.field);
    if (GetGripHeight() > 0)
        dc.FillSolidRect(CRect(client.left, rows.bottom, client.right, client.bottom).Centered(gripMark), theme.line);

    dc.IntersectClipRect(rows);
    dc.SetBkMode(TRANSPARENT);
    CRect row(rows.TopLeft(), CSize(rows.Width(), GetRowHeight()));
    for (int index = m_firstRow; index < m_combo.GetCount() && row.top < rows.bottom;
         ++index, row.OffsetRect(0, row.Height())) {
        if (index == m_marked)
            dc.FillSolidRect(row, theme.select);
        const ScopedState state(dc);
        dc.SetTextColor(theme.ink);
        m_combo.DrawRow(dc, index, row.Deflated(textMargin, 0));
    }
}

void CXTPControlComboBoxList::OnMouseMove(UINT, CPoint point)
{
    if (HasCapture()) {
        m_combo.m_listHeight = std::max(point.y + gripHeight / 2 + borders, 1);
        FitToRows();
    }
}

void CXTPControlComboBoxList::OnLButtonDown(UINT, CPoint point)
{
    if (IsOnGrip(point))
        SetCapture([this, before = m_combo.m_listHeight] {
            m_combo.m_listHeight = before;
            FitToRows();
        });
}

void CXTPControlComboBoxList::OnLButtonUp(UINT, CPoint point)
{
    if (HasCapture()) {
        ReleaseCapture();
        m_combo.m_listHeight = GetWindowRect().Height();
        m_combo.OnListResized();
    } else if (const int index = RowAt(point); index >= 0) {
        m_combo.Choose(index);
    }
}

BOOL CXTPControlComboBoxList::OnMouseWheel(UINT, short delta)
{
    ScrollTo(m_firstRow - delta * rowsPerNotch / WHEEL_DELTA);
    return TRUE;
}

BOOL CXTPControlComboBoxList::OnSetCursor()
{
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    SetCursor(LoadCursor(IsOnGrip(point) ? IDC_SIZENS : IDC_ARROW));
    return TRUE;
}

void CXTPControlComboBoxList::OnVScroll(UINT code, UINT position)
{
    if (code == SB_THUMBTRACK || code == SB_THUMBPOSITION)
        ScrollTo(static_cast<int>(position));
    else if (code == SB_PAGEUP || code == SB_PAGEDOWN)
        ScrollTo(m_firstRow + (code == SB_PAGEUP ? -GetPageRows() : GetPageRows()));
}

int CXTPControlComboBoxList::GetRowHeight() const
{
    return GetFont()->GetHeight() + rowPadding;
}

int CXTPControlComboBoxList::GetGripHeight() const
{
    return m_combo.m_resizable ? gripHeight : 0;
}

CRect CXTPControlComboBoxList::GetRowsArea() const
{
    CRect area = GetClientRect();
    area.bottom -= GetGripHeight();
    return area;
}

int CXTPControlComboBoxList::RowAt(CPoint point) const
{
    const int index = m_firstRow + point.y / GetRowHeight();
    return GetRowsArea().PtInRect(point) && index < m_combo.GetCount() && m_combo.IsRowSelectable(index) ? index : -1;
}

bool CXTPControlComboBoxList::IsOnGrip(CPoint point) const
{
    return GetClientRect().PtInRect(point) && !GetRowsArea().PtInRect(point);
}

void CXTPControlComboBoxList::ScrollTo(int firstRow)
{
    m_firstRow = std::max(std::min(firstRow, m_combo.GetCount() - GetPageRows()), 0);
    const SCROLLINFO range{SIF_RANGE | SIF_PAGE | SIF_POS, 0, m_combo.GetCount() - 1, GetPageRows(), m_firstRow, 0};
    SetScrollInfo(SB_VERT, &range);
    Invalidate(FALSE);
}
