/*
 * Draws a stretch of the table's rows and reacts to the mouse over them. An item is a row number
 * in the whole table, while a row counts from the top of this grid; GetTopItem converts between
 * them. The base class asks for keys and cells through the overrides, and MakeCell adds group
 * names, highlighted trades and the mouse colour to what MakeQuoteCell returns. Clicks are offered
 * to the alert marks before the base class gets them.
 */
#include "panes/quotes/QuoteGrid.h"

#include "modules/records/StockKey.h"
#include "panes/quotes/QuoteColumns.h"
#include "panes/quotes/QuoteRows.h"
#include "platform/drawing/DC.h"
#include "protocol/feed/SymbolTypes.h"
#include "ui/alerts/AlertMarks.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr const char* MORE_LEVELS_MARK = ">>";

bool IsAboveLimit(const AlertConditions& limits, const CStockKey& symbol, int volume)
{
    if (volume == NO_VALUE || IsAnyIndexType(symbol.GetSymbolType()))
        return false;
    const int exchange = symbol.GetExchID(), volumeBefore = symbol.GetField(Field::PreviousVolume);
    return std::ranges::any_of(limits, [&](const AlertCondition& limit) {
        // Shenzhen symbols are measured by the limits for Shanghai, so a limit stored for Shenzhen
        // itself matches nothing.
        return limit.isEnabled && limit.market == (exchange == Exchange::Shenzhen ? int{Exchange::Shanghai} : exchange)
               && limit.IsExceededBy(volume, volumeBefore, symbol.GetBaseAttr().tradingUnit);
    });
}

}  // namespace

const MessageMap CQuoteGrid::s_messages{&CQuoteDraw::s_messages,
                                        {
                                            {WM_MOUSEMOVE, &CQuoteGrid::OnMouseMove},
                                            {WM_MOUSELEAVE, &CQuoteGrid::OnMouseLeave},
                                            {WM_LBUTTONDOWN, &CQuoteGrid::OnLButtonDown},
                                            {WM_LBUTTONDBLCLK, &CQuoteGrid::OnLButtonDblClk},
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
        // Extends the title that belongs to the new field, so it has to follow SetFields.
        if (columns.HasLevels(column))
            SetColumnTitle(column, GetColumn(column).title + MORE_LEVELS_MARK);
    }
}

void CQuoteGrid::PlaceColumns(const std::vector<int>& widths, int firstScrolled)
{
    const std::vector<int> before = GetColumnWidths();
    for (int column = 0; column < std::ssize(widths); ++column)
        SetColumnWidth(column, widths[column]);
    // A changed width is reason enough to set the scroll column again, even if its number is the
    // same; if nothing has changed, the grid is left alone.
    if (GetColumnWidths() != before || GetFirstScrollColumn() != firstScrolled)
        SetFirstScrollColumn(firstScrolled);
}

void CQuoteGrid::UpdateHotItem()
{
    const int item = m_mouse ? HitTestItem(*m_mouse) : -1;
    if (item == m_hotItem)
        return;
    // MakeCell compares with m_hotItem, so the new value is stored before either item is
    // refreshed. If the mouse goes from item 4 to 7, 4 loses the colour and 7 gets it.
    OnItemChanged(std::exchange(m_hotItem, item));
    OnItemChanged(item);
}

CString CQuoteGrid::GetRowKey(int row) const
{
    const int item = GetTopItem() + row;
    // Rows below the last item have an empty key: with 43 items and item 40 on top, row 3 is the
    // first of these.
    return item < GetItemCount() ? m_table.GetSymbolID(item) : CString();
}

int CQuoteGrid::GetItemCount() const
{
    return m_table.GetCount();
}

QuoteCell CQuoteGrid::MakeCell(int item, int field) const
{
    QuoteCell cell =
        MakeQuoteCell(m_table.GetSymbolID(item), m_table.GetStockKey(item), field, GetColorSet(), GetCellOptions());
    // The first symbol below a separator shows the separator's text behind its name.
    if (const CString* group = m_table.GetSeparatorAbove(item); group && !group->empty() && field == Field::Name)
        cell.text += " [" + *group + "]";
    if (const CStockKey* symbol = m_table.GetStockKey(item);
        field == Field::Volume && symbol && IsAboveLimit(m_tradeLimits, *symbol, cell.value)) {
        cell.ground = cell.color;  // the colour tells whether the volume was bought or sold
        // Has to come after the ground has taken over the old text colour.
        cell.color = GetColorSet().GetColor(Color::BG);
    }
    // Only code and name change colour under the mouse: the colours of figures have a meaning.
    if (item == m_hotItem && (field == Field::ID || field == Field::Name) && !cell.ground)
        cell.color = GetColorSet().GetColor(Color::NewsMouseOver);
    return cell;
}

void CQuoteGrid::OnNeededWidthGrown()
{
    SendNotification(NEEDS_WIDTH);
}

// Reserves room behind a symbol's name for the mark which tells that the symbol has alerts.
int CQuoteGrid::GetReservedWidth(int column) const
{
    // The mark is square, so the text height serves as its width. DrawCell takes 0 as a sign to
    // draw none.
    return GetField(column) == Field::Name && GetIKeloSymbolAlertMgr() ? GetTextHeight() : 0;
}

void CQuoteGrid::DrawRow(int row, const CRect& rowRect, CDC* dc)
{
    CQuoteDraw::DrawRow(row, rowRect, dc);
    // Drawn after the row, or the row would cover the line. A separator without text gets its
    // line, too, though MakeCell shows no name for it; the table's first row never has one.
    if (const int item = GetTopItem() + row; item > 0 && m_table.GetSeparatorAbove(item))
        dc->FillSolidRect(rowRect.left, rowRect.top, rowRect.Width(), 1, GetColorSet().GetColor(Color::HeadingText));
}

void CQuoteGrid::DrawCell(int row, int column, const CRect& cell, CDC* dc)
{
    CQuoteDraw::DrawCell(row, column, cell, dc);
    // In a column no wider than the mark, the text keeps the whole cell.
    if (const int size = GetReservedWidth(column); size > 0 && size < cell.Width()) {
        const CRect place(cell.right - size, cell.top, cell.right, cell.bottom);
        DrawAlertMark(*this, *dc,
                      {m_table.GetSymbolID(GetTopItem() + row), place.Centered(CSize(size, size)).Deflated(2, 2)});
    }
}

void CQuoteGrid::OnMouseMove(UINT flags, CPoint point)
{
    // Windows sends WM_MOUSELEAVE only once for each request, so every move asks again.
    TrackMouseEvent();
    m_mouse = point;
    UpdateHotItem();
    CQuoteDraw::OnMouseMove(flags, point);
    PassMouseToAlertMarks(MarkMouse::Move, *this, point);
}

void CQuoteGrid::OnLButtonDown(UINT flags, CPoint point)
{
    if (!PassMouseToAlertMarks(MarkMouse::Click, *this, point))
        CQuoteDraw::OnLButtonDown(flags, point);
}

void CQuoteGrid::OnLButtonDblClk(UINT flags, CPoint point)
{
    // The first click of the pair has already reached the mark through OnLButtonDown; the second
    // must not act on the row beneath.
    if (!IsOverAlertMark(*this, point))
        CQuoteDraw::OnLButtonDblClk(flags, point);
}

void CQuoteGrid::OnMouseLeave()
{
    // Forgetting the position matters beyond this call: UpdateHotItem also runs when rows move,
    // and would light up a row under a mouse that has gone.
    m_mouse.reset();
    UpdateHotItem();
}
