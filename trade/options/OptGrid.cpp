/*
 * Adapts the general quote grid to columns known only by position. Cell contents, row keys,
 * in-the-money state and order clicks come from the IOptGridSource, while the grid adds the
 * highlighted heading, the money line and the column layout. Visible rows count from the top of
 * the window, and adding GetTopItem turns them into the items the source expects.
 */
#include "trade/options/OptGrid.h"

#include "app/OrderEntryInterface.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"
#include "ui/style/ColorSet.h"

#include <numeric>

namespace {

// Keys of this grid's columns begin here. The base class takes any lower key for the number of a quote field.
constexpr int FIRST_COLUMN_KEY = 10000;
// Percentage of the in-the-money colour in the background. With more of it, red text would be unreadable.
constexpr int IN_THE_MONEY_PERCENT = 45;

}  // namespace

void DrawMoneyLine(CDC& dc, const CRect& row, int below, const CColorSet& colors)
{
    if (below == 0 || below == 1)
        dc.FillSolidRect(row.left, below == 0 ? row.top : row.bottom - 1, row.Width(), 1,
                         colors.GetColor(Color::Cursor));
}

const MessageMap COptGrid::s_messages{&CQuoteDraw::s_messages,
                                      {
                                          {WM_MOUSEMOVE, &COptGrid::OnMouseMove},
                                          {WM_MOUSELEAVE, &COptGrid::OnMouseLeave},
                                          {WM_SETCURSOR, &COptGrid::OnSetCursor},
                                      }};

// Only a reference is kept, so the source must outlive the grid.
COptGrid::COptGrid(IOptGridSource& source)
    : m_source(source)
{
    SetFixedColumnCount(0);
}

void COptGrid::SetColumns(std::vector<Heading> headings)
{
    m_headings = std::move(headings);
    std::vector<int> keys(m_headings.size());
    // Three headings get the keys 10000, 10001 and 10002; MakeCell subtracts the first key to get
    // the position back.
    std::iota(keys.begin(), keys.end(), FIRST_COLUMN_KEY);
    SetFields(keys);
    for (int column = 0; column < GetColumnCount(); ++column)
        SetColumnTitle(column, m_headings[column].title);
}

std::vector<int> COptGrid::GetFitWidths() const
{
    std::vector<int> widths;
    for (int column = 0; column < GetColumnCount(); ++column)
        widths.push_back(std::max(m_headings[column].leastWidth, GetNeededWidth(column)));
    return widths;
}

void COptGrid::SetColumnWidths(const std::vector<int>& widths)
{
    // Comparing the widths before and after avoids a new layout when nothing has changed.
    const std::vector<int> before = GetColumnWidths();
    for (int column = 0; column < std::ssize(widths); ++column)
        SetColumnWidth(column, widths[column]);
    if (GetColumnWidths() != before)
        UpdateLayout();
}

void COptGrid::SetMoneyLine(int itemBelow)
{
    if (std::exchange(m_moneyLine, itemBelow) != itemBelow)
        Invalidate();
}

void COptGrid::RedrawAllRows()
{
    for (int row = 0, count = GetVisibleRowCount(); row < count; ++row)
        OnItemChanged(GetTopItem() + row);
}

QuoteCell COptGrid::MakeCell(int item, int field) const
{
    return m_source.MakeGridCell(*this, item, field - FIRST_COLUMN_KEY);
}

void COptGrid::CalcColumnRects()
{
    CQuoteDraw::CalcColumnRects();
    const auto last = std::ranges::find_if(m_columns | std::views::reverse, &Column::IsInView);
    if (last == m_columns.rend())
        return;
    // Example: a column 60 wide that needs 48 is hidden when only 40 pixels are visible, but stays
    // with 50, since its texts still fit. A column that starts at the left edge stays in either
    // case.
    const int needed = GetNeededWidth(static_cast<int>(&*last - m_columns.data()));
    if (last->rect.left > 0 && last->rect.Width() < std::min(last->width, needed))
        // Hides a last column that is too narrow: a number that is cut off would mislead.
        last->rect.right = last->rect.left;
    if (!m_alignsRight)
        return;
    // Measured after the hiding above, so the space of a hidden column counts as spare. With a
    // client width of 300 and a last right edge of 260, all columns move by 40.
    const int spare = GetClientRect().right - last->rect.right;
    for (Column& column : m_columns)
        column.rect.OffsetRect(spare, 0);
}

void COptGrid::DrawHeaderCell(int column, const CRect& cell, CDC* dc)
{
    // The highlight is filled first, so that the base class draws the heading over it.
    if (column == m_hotColumn)
        dc->FillSolidRect(cell, GetColorSet().GetColor(Color::HeadingHighLight));
    CQuoteDraw::DrawHeaderCell(column, cell, dc);
}

void COptGrid::DrawRow(int row, const CRect& rowRect, CDC* dc)
{
    CQuoteDraw::DrawRow(row, rowRect, dc);
    // Drawn last, or the row's cells would cover it. With the line above item 12 and item 10 on
    // top, row 2 gets 0 and draws at its top, row 1 gets 1 and draws at its bottom. Either row can
    // thus be repainted alone.
    DrawMoneyLine(*dc, rowRect, m_moneyLine - GetTopItem() - row, GetColorSet());
}

COLORREF COptGrid::GetRowGround(int row) const
{
    const COLORREF ground = CQuoteDraw::GetRowGround(row);
    return m_source.IsInTheMoney(*this, GetTopItem() + row)
               ? MixColors(ground, GetColorSet().GetColor(Color::NewsFocus), IN_THE_MONEY_PERCENT)
               : ground;
}

void COptGrid::OnMouseMove(UINT flags, CPoint point)
{
    // Windows ends the tracking once it has sent WM_MOUSELEAVE, so it is requested again at each
    // move; without that message the last heading would stay highlighted.
    TrackMouseEvent();
    SetHotColumn(!IsSizing() && GetHeaderRect().PtInRect(point) ? HitTestColumn(point) : -1);
    CQuoteDraw::OnMouseMove(flags, point);
}

BOOL COptGrid::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    // WM_SETCURSOR carries no position, so the cursor's is read here. The base class sets the
    // cursor only if the source declines the cell.
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    return m_source.PassCellToOrder(*this, HitTestItem(point), HitTestColumn(point), OrderClick::Hover)
           || CQuoteDraw::OnSetCursor(under, hitTest, message);
}

void COptGrid::SetHotColumn(int column)
{
    // Mouse moves are frequent, so the header is redrawn only when another column becomes hot.
    if (std::exchange(m_hotColumn, column) != column)
        InvalidateHeader();
}
