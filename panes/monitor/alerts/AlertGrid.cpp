/*
 * Shows the alerts that SetRows hands over, making their cells on demand in MakeCell. On top of
 * what CMonitorGrid does, it gives tips for the column heads and draws alert marks at the right
 * end of name cells. The mouse handlers pass moves and clicks on to those marks.
 */
#include "panes/monitor/alerts/AlertGrid.h"

#include "panes/monitor/alerts/AlertCell.h"
#include "platform/resources/Resources.h"

namespace {
constexpr UINT IDS_ASCENDING = 40037;   // 遞增排序
constexpr UINT IDS_DESCENDING = 40038;  // 遞減排序
}  // namespace

const MessageMap CAlertGrid::s_messages{&CMonitorGrid::s_messages,
                                        {
                                            {WM_CREATE, &CAlertGrid::OnCreate},
                                            {WM_MOUSEMOVE, &CAlertGrid::OnMouseMove},
                                            {WM_LBUTTONDOWN, &CAlertGrid::OnLButtonDown},
                                        }};

void CAlertGrid::SetRows(std::vector<SharedAlert> rows, AlertDirection tab)
{
    m_rows = std::move(rows);
    m_tab = tab;
    // The marks belong to the old rows, so they go before the table is filled again.
    RemoveAlertMarks(*this);
    ReloadItems();
}

SharedAlert CAlertGrid::GetAlert(int row) const
{
    // Rows count from the top of the window: with item 10 at the top, row 3 is item 13. A negative
    // row is refused, as it could otherwise reach an item above the view.
    const int item = GetTopItem() + row;
    return row >= 0 && item < GetItemCount() ? m_rows[item] : nullptr;
}

QuoteCell CAlertGrid::MakeCell(int item, int field) const
{
    return MakeAlertCell(*m_rows[item], field, m_tab, GetColorSet(), GetCellOptions());
}

// The tip of a column: its whole title, and whether it is sorted up or down.
INT_PTR CAlertGrid::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const int column = GetHeaderRect().PtInRect(point) ? HitTestColumn(point) : -1;
    if (column < 0)
        return CMonitorGrid::OnToolHitTest(point, info);
    CString tip = GetColumn(column).title;
    if (column == GetSortColumn())
        tip += " " + LoadString(GetSortOrder() == SortOrder::Ascending ? IDS_ASCENDING : IDS_DESCENDING);
    // Counting from 1 gives each column a tool number of its own, none of which is 0.
    const int tool = column + 1;
    *info = {m_hWnd, static_cast<UINT_PTR>(tool), GetColumn(column).rect, tip};
    return tool;
}

int CAlertGrid::GetReservedWidth(int column) const
{
    const int field = GetField(column);
    // The place is a square as high as a row. DrawCell asks for the same width, so both agree.
    return m_showsMarks && IsNameField(field) && field != Field::ID ? GetRowHeight() : 0;
}

void CAlertGrid::DrawCell(int row, int column, const CRect& cell, CDC* dc)
{
    CMonitorGrid::DrawCell(row, column, cell, dc);
    const int width = GetReservedWidth(column);
    if (const SharedAlert alert = GetAlert(row); alert && width > 0) {
        // Of a place 20 wide the mark gets 16, with 2 left free on each side.
        const CRect place(cell.right - width, cell.top, cell.right, cell.bottom);
        DrawAlertMark(*this, *dc, {alert->symbol, place.Deflated(2, 2), m_tab});
    }
}

int CAlertGrid::OnCreate(CREATESTRUCT* cs)
{
    if (CMonitorGrid::OnCreate(cs) == -1 || !m_tips.Create(this))
        return -1;
    m_tips.AddHitTestTool(this);
    return 0;
}

void CAlertGrid::OnMouseMove(UINT flags, CPoint point)
{
    CMonitorGrid::OnMouseMove(flags, point);
    PassMouseToAlertMarks(MarkMouse::Move, *this, point);
}

void CAlertGrid::OnLButtonDown(UINT flags, CPoint point)
{
    // A click that a mark has used must not reach the table as well.
    if (!PassMouseToAlertMarks(MarkMouse::Click, *this, point))
        CMonitorGrid::OnLButtonDown(flags, point);
}
