/*
 * Draws one tab's signals straight from the signal manager: cells, tips, printing and hit tests
 * look each signal up by its number, counted from the newest. SetTab lays out the columns for a
 * tab, and OnSignalsChanged must follow each change of the data. Scrolling by keys, wheel,
 * resizing or new data goes through ScrollTo, which limits the position, remembers the signal at
 * the top and notifies the owner. That remembered signal lets the view stay in place when newer
 * ones arrive above it.
 */
#include "panes/signals/SignalScrollGrid.h"

#include "panes/signals/SignalCells.h"
#include "panes/signals/SignalUIDataManager.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "ui/grid/QuotePrinting.h"
#include "ui/style/ColorSet.h"

namespace {

using Data = CSignalModeData;

// The titles are consecutive strings, so a column's number is added to this ID: column 3 has the
// title 42054.
constexpr UINT IDS_FIRST_TITLE = 42051;  // 時間, then the other columns
// the field number of the message column: signals don't use this field otherwise
constexpr int MESSAGE = Field::FullName;
// Indexed by the column numbers that m_columnOrder holds. The order must match those numbers and
// the title strings, or values would appear under the wrong titles.
constexpr int COLUMN_FIELDS[] = {Field::Time,          Field::Name,   Field::Last,        Field::Change,
                                 Field::ChangePercent, Field::Volume, Field::TotalVolume, MESSAGE};

// True if the table has a column for messages. In a single list all messages are the same.
bool TellsMessages(const Data& settings, int tab)
{
    // With a single chosen list, even the tab of all signals would repeat one message in each row,
    // so the column needs at least two lists.
    return tab == CSignalUIDataManager::ALL_TAB && settings.m_alertIDs.size() > 1;
}

}  // namespace

const MessageMap CSignalScrollGrid::s_messages{&CQuoteDraw::s_messages,
                                               {
                                                   {WM_SIZE, &CSignalScrollGrid::OnSize},
                                                   {WM_MOUSEMOVE, &CSignalScrollGrid::OnMouseMove},
                                                   {WM_MOUSELEAVE, &CSignalScrollGrid::OnMouseLeave},
                                                   {WM_MOUSEWHEEL, &CSignalScrollGrid::OnMouseWheel},
                                                   {WM_SETCURSOR, &CSignalScrollGrid::OnSetCursor},
                                               }};

CSignalScrollGrid::CSignalScrollGrid(const CSignalUIDataManager& signals)
    : m_signals(signals)
{
}

BOOL CSignalScrollGrid::Create(CWnd* parent, UINT id)
{
    // The grid's window has to exist before the tip control can be created as its child, so the
    // order of the two calls matters.
    if (!CGrid::Create(parent, {}, id) || !m_tips.Create(this))
        return FALSE;
    m_tips.AddHitTestTool(this);
    return TRUE;
}

void CSignalScrollGrid::SetTab(const CSignalModeData& settings, int tab)
{
    // The tab comes first because the item count and the cells, which later steps may ask for, are
    // looked up by m_tab.
    m_tab = tab;
    m_topSignal = nullptr;
    SetTopItem(0);
    std::vector<int> fields;
    for (const int column : settings.m_columnOrder)
        fields.push_back(COLUMN_FIELDS[column]);
    SetFields(fields);
    for (int position = 0; position < GetColumnCount(); ++position) {
        const int column = settings.m_columnOrder[position];
        SetColumnTitle(position, LoadString(IDS_FIRST_TITLE + column));
        // IsColumnShown takes the position in the table, while the title and the test for the
        // message column go by the column's number. The two differ as soon as the user reorders
        // columns.
        SetColumnShown(position,
                       settings.IsColumnShown(position) && (column != Data::Message || TellsMessages(settings, tab)));
    }
    // Widths are stored for each tab, and the stored vector may be shorter than the number of
    // tabs. A tab without an entry gets an empty vector, which FitColumns takes as automatic
    // widths. This must be set before FitColumns runs.
    m_ownWidths = tab < std::ssize(settings.m_columnWidths) ? settings.m_columnWidths[tab] : std::vector<int>();
    SetLook(settings.m_font, {});
    FitColumns();
    const bool hasStart = tab < std::ssize(settings.m_startColumns);
    SetFirstScrollColumn(hasStart ? settings.m_startColumns[tab] : settings.GetDefaultStartColumn());
}

void CSignalScrollGrid::OnSignalsChanged()
{
    const SignalItems& items = m_signals.GetItems(m_tab);
    const auto found = std::ranges::find(items, m_topSignal);
    // The items are stored oldest first but numbered from the newest. If the top signal is at
    // index 6 of 10, its number is 10 - 6 - 1 = 3; after two arrivals it is 12 - 6 - 1 = 5, and
    // the view stays on it. A table at the top stays at the newest, and so does one whose top
    // signal has been dropped.
    const int top = GetTopItem() > 0 && found != items.end() ? static_cast<int>(items.end() - found) - 1 : 0;
    SetTopItem(0);
    ReloadItems();
    FitColumns();
    ScrollTo(top);
}

void CSignalScrollGrid::ScrollTo(int item)
{
    // The last page stays full: with 30 items and 12 rows the top item is at most 18. If the items
    // fit on one page, or there are none, it is 0.
    SetTopItem(std::clamp(item, 0, std::max(GetItemCount() - GetPageRows(), 0)));
    // The signal itself is kept, as its number changes with each arrival. In an empty table this
    // becomes null.
    m_topSignal = m_signals.GetItem(m_tab, GetTopItem());
    // Sent even if the position is the same, so the owner also hears of a changed item count or
    // page size.
    SendNotification(SCROLLED);
}

bool CSignalScrollGrid::OnKey(UINT key)
{
    switch (key) {
    case VK_UP: ScrollTo(GetTopItem() - 1); break;
    case VK_DOWN: ScrollTo(GetTopItem() + 1); break;
    case VK_PRIOR: ScrollTo(GetTopItem() - GetPageRows()); break;
    case VK_NEXT: ScrollTo(GetTopItem() + GetPageRows()); break;
    case VK_HOME: ScrollTo(0); break;
    // The count is one past the last item; ScrollTo cuts it down to the start of the last page.
    case VK_END: ScrollTo(GetItemCount()); break;
    default: return false;
    }
    return true;
}

int CSignalScrollGrid::GetColumnsWidth() const
{
    int width = 0;
    for (int column = 0; column < GetColumnCount(); ++column)
        width += GetColumn(column).shown ? GetColumn(column).width : 0;
    return width;
}

CString CSignalScrollGrid::GetSymbolAt(CPoint screenPoint) const
{
    ScreenToClient(&screenPoint);
    const int row = FindSymbolRow(screenPoint);
    // FindSymbolRow has checked that the row holds a signal, so GetItem does not return null here.
    return row < 0 ? CString() : m_signals.GetItem(m_tab, GetTopItem() + row)->symbol;
}

void CSignalScrollGrid::Print(PrintedTable& table) const
{
    // The columns are gathered once, so that the cells of each row come in the same order as the
    // printed titles.
    std::vector<int> shown;
    for (int column = 0; column < GetColumnCount(); ++column) {
        if (!GetColumn(column).shown)
            continue;
        shown.push_back(column);
        table.columns.push_back(PrintedColumnOf(GetField(column), GetColumn(column).title));
    }
    for (int item = GetTopItem(); item < std::min(GetTopItem() + GetPageRows(), GetItemCount()); ++item) {
        for (table.rows.emplace_back(); const int column : shown)
            table.rows.back().push_back(PrintedCellOf(MakeCell(item, GetField(column))));
    }
}

int CSignalScrollGrid::GetItemCount() const
{
    return m_signals.GetCount(m_tab);
}

// The tip shows the whole row, because narrow columns cut their texts off.
INT_PTR CSignalScrollGrid::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const int item = HitTestItem(point);
    if (item < 0 || item >= GetItemCount())
        return -1;
    std::vector<CString> lines;
    for (int column = 0; column < GetColumnCount(); ++column) {
        if (GetColumn(column).shown)
            lines.push_back(GetColumn(column).title + " : " + GetTextWithMark(MakeCell(item, GetField(column))));
    }
    *info = {m_hWnd, static_cast<UINT_PTR>(item), GetRowRect(item - GetTopItem()), Join(lines, "\n")};
    return item;
}

QuoteCell CSignalScrollGrid::MakeCell(int item, int field) const
{
    // An item number outside the list yields an empty cell that has just its field number.
    const SignalItemPtr signal = m_signals.GetItem(m_tab, item);
    if (!signal)
        return {.field = field};
    if (field != MESSAGE)
        return MakeSignalCell(*signal, field, GetColorSet());
    // The message is the text of the alert list that the signal came from, not a value of the
    // signal, so the manager has to supply it.
    return {.field = field,
            .text = m_signals.GetAlertText(signal->alertKey),
            .color = GetTrendColor(signal->alertKey, GetColorSet())};
}

void CSignalScrollGrid::DrawCell(int row, int column, const CRect& cell, CDC* dc)
{
    // The base class draws first; otherwise its drawing of the cell could cover the underline.
    CQuoteDraw::DrawCell(row, column, cell, dc);
    if (row != m_hoverRow || GetField(column) != Field::Name)
        return;
    const CRect text = cell.Deflated(Measure::cellPadding, 0);
    // The underline is as wide as the symbol's name, but ends at the cell's padding if the name is
    // cut off.
    const int width = dc->GetTextExtent(MakeCell(GetTopItem() + row, Field::Name).text).cx;
    dc->FillSolidRect(text.left, text.bottom - 2, std::min(width, text.Width()), 1, dc->GetTextColor());
}

void CSignalScrollGrid::OnSize(UINT type, int cx, int cy)
{
    CQuoteDraw::OnSize(type, cx, cy);
    FitColumns();  // the widths depend on the rows in view, which have changed
    // A taller window can leave the top item too low: with 30 items, top item 18 and 12 rows
    // growing to 15, ScrollTo moves the top to 15.
    ScrollTo(GetTopItem());
}

void CSignalScrollGrid::OnMouseMove(UINT flags, CPoint point)
{
    // Windows sends WM_MOUSELEAVE just once for each request, so it is asked for again at each
    // move. Without it the underline would stay after the mouse has left.
    TrackMouseEvent();
    SetHoverRow(FindSymbolRow(point));
    CQuoteDraw::OnMouseMove(flags, point);
}

BOOL CSignalScrollGrid::OnMouseWheel(UINT, short delta)
{
    constexpr int ROWS_A_NOTCH = 3;
    // A positive delta means that the wheel was turned away from the user, towards newer signals:
    // 120 moves the table up by 3 rows, and -240 down by 6.
    ScrollTo(GetTopItem() - delta / WHEEL_DELTA * ROWS_A_NOTCH);
    return TRUE;
}

BOOL CSignalScrollGrid::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    if (m_hoverRow < 0)
        return CQuoteDraw::OnSetCursor(under, hitTest, message);
    SetCursor(LoadCursor(IDC_HAND));
    return TRUE;
}

void CSignalScrollGrid::FitColumns()
{
    // The user's widths count only if there is one for each column. A width of 0 among them leaves
    // that column as wide as its content needs.
    const bool areOwn = std::ssize(m_ownWidths) == GetColumnCount();
    for (int column = 0; column < GetColumnCount(); ++column)
        SetColumnWidth(column, areOwn && m_ownWidths[column] > 0 ? m_ownWidths[column] : GetNeededWidth(column));
    UpdateLayout();
}

int CSignalScrollGrid::FindSymbolRow(CPoint point) const
{
    const int column = HitTestColumn(point);
    const int row = column >= 0 && GetField(column) == Field::Name ? HitTestRow(point) : -1;
    // The space below the last signal also has rows; they are refused here, so callers may look up
    // the signal of the returned row.
    return row >= 0 && GetTopItem() + row < GetItemCount() ? row : -1;
}

void CSignalScrollGrid::SetHoverRow(int row)
{
    if (row == m_hoverRow)
        return;
    // The new row is stored before the old one is invalidated, so that the repaint of the old row
    // no longer draws the underline.
    InvalidateRow(std::exchange(m_hoverRow, row));
    InvalidateRow(row);
}
