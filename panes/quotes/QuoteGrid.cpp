#include "panes/quotes/QuoteGrid.h"

#include "panes/quotes/QuoteColumns.h"
#include "panes/quotes/QuoteRows.h"
#include "platform/drawing/DC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr const char* MORE_LEVELS_MARK = ">>";

}  // namespace

const MessageMap CQuoteGrid::s_messages{&CQuoteDraw::s_messages,
                                        {
                                            {WM_MOUSEMOVE, &CQuoteGrid::OnMouseMove},
                                            {WM_MOUSELEAVE, &CQuoteGrid::OnMouseLeave},
                                        }};

CQuoteGrid::CQuoteGrid(const CQuoteRows& rows)
    : m_table(rows)
{
    EnableColumnMoving(TRUE);
}

void CQuoteGrid::ShowColumns(const CQuoteColumns& columns)
{
    SetFixedColumnCount(columns.GetFixedCount());
    SetFields(columns.GetFields());
    for (int column = 0; column < GetColumnCount(); ++column) {
        if (columns.HasLevels(column))
            SetColumnTitle(column, GetColumn(column).title + MORE_LEVELS_MARK);
    }
}

void CQuoteGrid::PlaceColumns(const std::vector<int>& widths, int firstScrolled)
{
    const std::vector<int> before = GetColumnWidths();
    for (int column = 0; column < std::ssize(widths); ++column)
        SetColumnWidth(column, widths[column]);
    if (GetColumnWidths() != before || GetFirstScrollColumn() != firstScrolled)
        SetFirstScrollColumn(firstScrolled);
}

void CQuoteGrid::UpdateHotItem()
{
    const int item = m_mouse ? HitTestItem(*m_mouse) : -1;
    if (item == m_hotItem)
        return;
    OnItemChanged(std::exchange(m_hotItem, item));
    OnItemChanged(item);
}

int CQuoteGrid::GetItemCount() const
{
    return m_table.GetCount();
}

QuoteCell CQuoteGrid::MakeCell(int item, int field) const
{
    QuoteCell cell =
        MakeQuoteCell(m_table.GetSymbolID(item), m_table.GetStockKey(item), field, GetColorSet(), GetCellOptions());
    // The symbols below a separator are a group of that name.
    if (const CString* group = m_table.GetSeparatorAbove(item); group && !group->empty() && field == Field::Name)
        cell.text += " [" + *group + "]";
    // The colours of figures say something, so only the name answers the mouse.
    if (item == m_hotItem && (field == Field::ID || field == Field::Name) && !cell.ground)
        cell.color = GetColorSet().GetColor(Color::NewsMouseOver);
    return cell;
}

void CQuoteGrid::OnNeededWidthGrown()
{
    SendNotification(NEEDS_WIDTH);
}

void CQuoteGrid::DrawRow(int row, const CRect& rowRect, CDC* dc)
{
    CQuoteDraw::DrawRow(row, rowRect, dc);
    if (const int item = GetTopItem() + row; item > 0 && m_table.GetSeparatorAbove(item))
        dc->FillSolidRect(rowRect.left, rowRect.top, rowRect.Width(), 1, GetColorSet().GetColor(Color::HeadingText));
}

void CQuoteGrid::OnMouseMove(UINT flags, CPoint point)
{
    TrackMouseEvent();
    m_mouse = point;
    UpdateHotItem();
    CQuoteDraw::OnMouseMove(flags, point);
}

void CQuoteGrid::OnMouseLeave()
{
    m_mouse.reset();
    UpdateHotItem();
}
