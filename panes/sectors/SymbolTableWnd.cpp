/*
 * Shows a list of symbols as a sortable table with its own scroll bar, for one of the pane's
 * views. SetSymbols fills the pool and the list in its given order; SortRows derives the visible
 * rows from that list, and LayOut places the grid, scrolls and fits the columns. The grid stores
 * no quotes but asks for each cell by its row. The chosen symbol and the first row are kept in the
 * pane's settings under the view, so they outlast a reload.
 */
#include "panes/sectors/SymbolTableWnd.h"

#include "app/MainFrameInterface.h"
#include "app/OrderEntryInterface.h"
#include "panes/breadth/Plot.h"
#include "panes/sectors/SectorPaneWnd.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/SystemMetrics.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/grid/FieldColors.h"
#include "ui/grid/QuotePrinting.h"
#include "ui/grid/Scrolling.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"

#include <cmath>

namespace {

bool IsSignedPercent(int field)
{
    return field == SHARE_GAP_FIELD || (field >= WEEK_CHANGE_FIELD && field <= QUARTER_CHANGE_FIELD);
}

// Decides which fields take their figure from GetPercent; the others, Field::ChangePercent among
// them, go through the ordinary quote cell.
bool IsPercent(int field)
{
    return IsSignedPercent(field) || field == Field::TurnoverShare || field == Field::AverageTurnoverShare;
}

}  // namespace

// A new colour set runs LayOut as a new size does: it ends by invalidating the window, so the
// ground is repainted even if nothing has moved.
const MessageMap CSymbolTableWnd::s_messages{
    &CWnd::s_messages,
    {
        {WM_CREATE, &CSymbolTableWnd::OnCreate},
        {WM_PAINT, &CSymbolTableWnd::OnPaint},
        {WM_VSCROLL, &CSymbolTableWnd::OnVScroll},
        {WM_MOUSEWHEEL, &CSymbolTableWnd::OnMouseWheel},
        {WM_SETCURSOR, &CSymbolTableWnd::OnSetCursor},
        {Notification{CGrid::HEADER_CLICKED, ID_GRID}, &CSymbolTableWnd::OnHeaderClicked},
        {Notification{CGrid::ROW_CLICKED, ID_GRID}, &CSymbolTableWnd::OnRowClicked},
        {Notification{CGrid::ROW_DBLCLK, ID_GRID}, &CSymbolTableWnd::OnRowDoubleClicked},
        {WM_SIZE, &CSymbolTableWnd::LayOut},
        {WM_COLOR_SET_CHANGED, &CSymbolTableWnd::LayOut},
    }};

CSymbolTableWnd::CSymbolTableWnd(CSectorPaneWnd& pane, SectorView view)
    : m_pane(pane)
    , m_view(view)
{
}

void CSymbolTableWnd::SetSymbols(const std::vector<CString>& ids)
{
    m_pool.ClearPoolStockKey();
    m_symbols.clear();
    // Only symbols that the pool accepts enter the list. SortRows relies on this, since it looks
    // up each symbol's record without a test for null.
    std::ranges::copy_if(ids, std::back_inserter(m_symbols), [&](cstr id) { return m_pool.AddPoolStockKey(id); });
    SortRows();
    LayOut();
}

bool CSymbolTableWnd::UpdateRows(int event, const NyDNotify& notice)
{
    if (m_pool.DoNyDSDataNotify(event, &notice) == 0)
        return false;
    // Only the cell contents are refreshed. A sorted table keeps its order while quotes change,
    // until SortRows runs again.
    m_grid.OnItemChanged(FindRow(notice.symbol));
    return true;
}

CStockKey* CSymbolTableWnd::GetStockKeyAt(CPoint screenPoint) const
{
    const auto cell = HitTestCell(screenPoint);
    return cell && IsLink(cell->second) ? GetRowStockKey(cell->first) : nullptr;
}

CString CSymbolTableWnd::GetActiveSymbolID() const
{
    // If the stored symbol is not among the rows, the first row counts as chosen; the stored one
    // is not changed here.
    const int row = FindRow(CSectorModeData::Entry(Settings().m_activeSymbolIDs, m_view));
    return m_rows.empty() ? CString() : m_rows[std::max(row, 0)];
}

void CSymbolTableWnd::SelectSymbol(cstr id)
{
    const int row = FindRow(id);
    if (row < 0)
        return;
    // Must be found out before the next line, which overwrites the entry that GetActiveSymbolID
    // reads.
    const bool isOther = m_rows[row] != GetActiveSymbolID();
    CSectorModeData::Entry(Settings().m_activeSymbolIDs, m_view) = m_rows[row];
    m_grid.SetCursorItem(row);
    // Scrolls no further than needed. With a page of 5 and row 10 on top, choosing row 17 puts row
    // 13 on top, choosing row 8 puts row 8 there, and choosing row 12 moves nothing.
    ScrollTo(std::clamp(GetTopRow(), row - GetPageSize() + 1, row));
    if (isOther)
        m_pane.OnActiveSymbolChanged(m_view);
}

void CSymbolTableWnd::ShowSettings()
{
    // The columns come first: the titles are set by column number, and SortRows looks for the
    // sorted field among them.
    m_columns = GetColumns();
    std::vector<int> fields;
    std::ranges::transform(m_columns, std::back_inserter(fields), &Column::field);
    m_grid.ShowHeader(Settings().m_showHeader);
    m_grid.SetFields(fields);
    for (int column = 0; column < std::ssize(m_columns); ++column)
        m_grid.SetColumnTitle(column, LoadString(m_columns[column].titleId));
    m_grid.SetLook(Settings().m_font, {.showsTriangles = Settings().m_showUpDownSymbol,
                                       .showsStateMarks = m_view != SectorView::Sectors,
                                       .showsSymbolCode = m_view != SectorView::Sectors});
    SortRows();
    LayOut();
}

void CSymbolTableWnd::OnKey(UINT key)
{
    // The steps may lead beyond either end, as from row 3 a page of 10 up gives -7; ChooseRow
    // brings them back to the first or last row.
    const int row = m_grid.GetCursorItem();
    switch (key) {
    case VK_UP: return ChooseRow(row - 1, FALSE);
    case VK_DOWN: return ChooseRow(row + 1, FALSE);
    case VK_PRIOR: return ChooseRow(row - GetPageSize(), FALSE);
    case VK_NEXT: return ChooseRow(row + GetPageSize(), FALSE);
    case VK_RETURN: return ChooseRow(row, TRUE);
    }
}

void CSymbolTableWnd::Print(PrintedTable& table) const
{
    table.rows.resize(m_rows.size());
    for (const Column& column : m_columns) {
        // Tests what the user wants, not what is visible, so columns that FitColumns hid for lack
        // of room are still printed.
        if (!column.isWanted || IsScaledBarField(column.field))
            continue;
        table.columns.push_back(PrintedColumnOf(column.field, LoadString(column.titleId)));
        for (int row = 0; row < GetRowCount(); ++row)
            table.rows[row].push_back(PrintedCellOf(MakeCell(*GetRowStockKey(row), column.field)));
    }
}

QuoteCell CSymbolTableWnd::MakeCell(const CStockKey& symbol, int field) const
{
    const CColorSet& colors = m_pane.GetColorSet();
    if (!IsPercent(field))
        return MakeQuoteCell(symbol.GetID(), &symbol, field, colors, m_grid.GetCellOptions());
    QuoteCell cell{.field = field, .text = NO_VALUE_TEXT, .color = colors.GetColor(Color::Text)};
    if (const std::optional<double> percent = GetPercent(&symbol, field)) {
        // Rounds to hundredths before the sign is judged: 1.234 becomes 123 and shows as 1.23,
        // while 0.004 becomes 0 and gets neither a plus nor a colour.
        cell.value = ToFieldValue(std::round(*percent * 100));
        cell.text = (IsSignedPercent(field) && cell.value > 0 ? "+" : "") + FormatFixed(cell.value / 100.0, 2);
        if (IsSignedPercent(field) && cell.value != 0)
            cell.color = GetSignColor(colors, cell.value);
    }
    return cell;
}

double CSymbolTableWnd::GetSortValue(const CStockKey& symbol, int field) const
{
    if (field == Field::TradedValue)
        return symbol.GetStockValue().value_or(NO_DOUBLE);
    // Symbols without a value all get NO_DOUBLE and so stay together when sorted. Prices scaled by
    // decimals are converted, since the raw numbers of symbols with different decimals cannot be
    // compared.
    const double value =
        IsPercent(field) ? GetPercent(&symbol, field).value_or(NO_DOUBLE) : symbol.GetDoubleField(field);
    return value != NO_DOUBLE && CStockAttr::IsScaledByDecimals(field) ? symbol.PriceToDouble(ToFieldValue(value))
                                                                       : value;
}

CSectorModeData& CSymbolTableWnd::Settings() const
{
    return m_pane.Settings();
}

// Stores the first row in the settings, but only once there are rows: else a stored one would be lost.
void CSymbolTableWnd::ScrollTo(int row)
{
    // With 12 rows and a page of 5 the last possible top row is 7, so the page stays full. If all
    // rows fit, it is 0.
    m_grid.SetTopItem(std::clamp(row, 0, std::max(GetRowCount() - GetPageSize(), 0)));
    if (!m_rows.empty())
        CSectorModeData::Entry(Settings().m_screenStarts, m_view) = GetTopRow();
    const SCROLLINFO info{.nMax = GetRowCount() - 1, .nPage = GetPageSize(), .nPos = GetTopRow()};
    m_scrollBar.SetScrollInfo(&info);
    FitColumns();
}

void CSymbolTableWnd::RefreshAllRows()
{
    for (int row = 0; row < GetRowCount(); ++row)
        m_grid.OnItemChanged(row);
}

int CSymbolTableWnd::OnCreate(CREATESTRUCT* cs)
{
    // The chain stops at the first failure, and -1 makes Windows abandon the new window. The
    // scroll bar is created hidden; LayOut decides whether it is shown.
    const bool isMade = CWnd::OnCreate(cs) != -1 && m_grid.Create(this, {}, ID_GRID)
                        && m_scrollBar.Create(SBS_VERT | WS_CHILD, {}, this, ID_SCROLL_BAR);
    return isMade ? 0 : -1;
}

CSymbolTableWnd::CRowGrid::CRowGrid(CSymbolTableWnd& table)
    : m_table(table)
{
    // FitColumns sets the widths at every scroll and layout, so a width dragged by the user would
    // not last.
    EnableColumnSizing(FALSE);
}

CString CSymbolTableWnd::CRowGrid::GetRowKey(int row) const
{
    // `row` counts from the top of the visible part. With item 10 on top, row 5 is item 15; beyond
    // the last item the key is empty.
    const int item = GetTopItem() + row;
    return item < GetItemCount() ? m_table.m_rows[item] : CString();
}

QuoteCell CSymbolTableWnd::CRowGrid::MakeCell(int item, int field) const
{
    return m_table.MakeCell(*m_table.GetRowStockKey(item), field);
}

void CSymbolTableWnd::CRowGrid::DrawCell(int row, int column, const CRect& cell, CDC* dc)
{
    // A table may paint a cell itself; the usual drawing is only for cells it declines. Unlike
    // MakeCell, which gets an item, this gets a visible row, hence the sum.
    if (!m_table.DrawOwnCell(*dc, cell, *m_table.GetRowStockKey(GetTopItem() + row), GetField(column)))
        CQuoteDraw::DrawCell(row, column, cell, dc);
}

COLORREF CSymbolTableWnd::CRowScrollBar::GetGroundColor(CDC&)
{
    return GetFrameColorSet(this)->GetColor(Color::BG);
}

void CSymbolTableWnd::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), m_pane.GetColorSet().GetColor(Color::BG));
    // LayOut hides the grid when there are no rows, so this text is not covered. IsWaiting tells
    // data on its way from data that does not exist.
    if (m_rows.empty())
        CPlotPainter(dc, m_pane.GetColorSet(), Settings().GetFont(FontKind::Text))
            .DrawNoData(GetClientRect(), IsWaiting());
}

void CSymbolTableWnd::OnVScroll(UINT code, UINT position, CScrollBar* /*bar*/)
{
    ScrollTo(GetScrolledRow(code, static_cast<int>(position), GetTopRow(), GetPageSize()));
}

BOOL CSymbolTableWnd::OnMouseWheel(UINT /*flags*/, short delta, CPoint /*screenPoint*/)
{
    // Each wheel message moves a whole page, whatever the size of `delta`. ScrollTo keeps the
    // result within range.
    OnVScroll(delta > 0 ? SB_PAGEUP : SB_PAGEDOWN, 0, nullptr);
    return TRUE;
}

BOOL CSymbolTableWnd::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    const auto cell = HitTestCell(GetCursorPos());
    if (CWnd::OnSetCursor(under, hitTest, message) || !cell)
        return FALSE;
    if (!IsLink(cell->second))
        return PassToOrder(cell->first, cell->second, OrderClick::Hover);
    SetCursor(LoadCursor(IDC_HAND));
    return TRUE;
}

// The first click sorts the largest values first, the second the smallest, the third restores the order of the list.
void CSymbolTableWnd::OnHeaderClicked(GridNotify* notice)
{
    const int field = m_grid.GetField(notice->column);
    const Sort before = LoadSort();
    // Relies on the order of SortState: adding 1 must lead from Descending to Ascending, and from
    // there, modulo 3, to None. Another column starts again with Descending.
    SaveSort({field, before.field == field ? (before.state + 1) % 3 : SortState::Descending});
    SortRows();
    // SortRows has moved only the cursor; this scrolls to the chosen row in its new place. The
    // symbol is the same, so OnActiveSymbolChanged is not called, and the pane learns of the new
    // order from the next line.
    SelectSymbol(GetActiveSymbolID());
    m_pane.OnRowsReordered();
}

void CSymbolTableWnd::OnRowClicked(GridNotify* notice)
{
    const int row = GetTopRow() + notice->row;
    if (notice->row < 0 || row >= GetRowCount())
        return;
    // Choosing a row can change the page and destroy this window. The handle is therefore copied
    // to a local variable and tested before any member is used again.
    const HWND self = m_hWnd;
    ChooseRow(row, FALSE);
    if (IsWindow(self) && notice->column >= 0 && !IsLink(m_grid.GetField(notice->column)))
        PassToOrder(row, m_grid.GetField(notice->column), OrderClick::Single);
}

void CSymbolTableWnd::OnRowDoubleClicked(GridNotify* notice)
{
    const int row = GetTopRow() + notice->row;
    if (notice->row < 0 || notice->column < 0 || row >= GetRowCount())
        return;
    if (IsLink(m_grid.GetField(notice->column)))
        ChooseRow(row, TRUE);
    else
        PassToOrder(row, m_grid.GetField(notice->column), OrderClick::Double);
}

void CSymbolTableWnd::LayOut()
{
    CRect room = GetClientRect();
    if (room.IsRectEmpty())
        return;
    CRect bar(room.right - GetSystemMetrics(SM_CXVSCROLL), 0, room.right, room.bottom);
    PlaceExtras(room, bar);
    // The bar takes its width from the grid only when there are more rows than fit, and never in a
    // bare full screen.
    const bool scrolls = GetRowCount() > m_grid.GetVisibleRowCount(room.Height()) && !m_pane.IsBareFullScreen();
    if (scrolls)
        room.right = bar.left;
    m_scrollBar.MoveWindow(bar);
    m_scrollBar.ShowWindow(scrolls ? SW_SHOWNA : SW_HIDE);
    m_grid.MoveWindow(room);
    m_grid.ShowWindow(m_rows.empty() ? SW_HIDE : SW_SHOWNA);
    // Comes after the grid has its new size, on which the page size and the column widths depend.
    // If the stored row is now too far down, ScrollTo replaces it with the last one that fills the
    // page.
    ScrollTo(CSectorModeData::Entry(Settings().m_screenStarts, m_view));
    Invalidate();
}

int CSymbolTableWnd::FindRow(cstr id) const
{
    const auto found = std::ranges::find_if(m_rows, [&](cstr row) { return EqualsNoCase(row, id); });
    return found == m_rows.end() ? -1 : static_cast<int>(found - m_rows.begin());
}

// Takes a point on the screen and returns the item and its field, not the column number. A hidden
// grid gives nothing.
std::optional<std::pair<int, int>> CSymbolTableWnd::HitTestCell(CPoint point) const
{
    m_grid.ScreenToClient(&point);
    const int row = m_grid.HitTestItem(point), column = m_grid.HitTestColumn(point);
    const bool isHit = m_grid.IsWindowVisible() && m_grid.GetClientRect().PtInRect(point) && row >= 0 && column >= 0;
    return isHit ? std::optional(std::pair(row, m_grid.GetField(column))) : std::nullopt;
}

void CSymbolTableWnd::SortRows()
{
    const Sort sort = LoadSort();
    const auto column = std::ranges::find(m_columns, sort.field, &Column::field);
    // If the sorted field has no column at present, the rows keep the order of the list, and the
    // stored sort stays as it is.
    const bool isSorted = sort.state != SortState::None && column != m_columns.end();
    const bool isAscending = sort.state == SortState::Ascending;
    const auto keyOf = [&](cstr id) {
        const CStockKey& symbol = *m_pool.GetPoolStockKey(id);
        // Names and numbers share one key type, so one comparison serves both: a name has the same
        // number in every row, and a number has the same empty text.
        return sort.field == Field::Name ? std::pair(0.0, symbol.GetName())
                                         : std::pair(GetSortValue(symbol, sort.field), CString());
    };
    m_rows = m_symbols;
    if (isSorted)
        std::ranges::stable_sort(
            m_rows, [&](cstr a, cstr b) { return isAscending ? keyOf(a) < keyOf(b) : keyOf(b) < keyOf(a); });
    m_grid.ReloadItems();
    m_grid.SetCursorItem(FindRow(GetActiveSymbolID()));
    m_grid.SetSortMark(isSorted ? static_cast<int>(column - m_columns.begin()) : -1,
                       isAscending ? CQuoteDraw::SortOrder::Ascending : CQuoteDraw::SortOrder::Descending);
    // Stores the chosen symbol, so that later sorts do not change it.
    if (!m_rows.empty())
        CSectorModeData::Entry(Settings().m_activeSymbolIDs, m_view) = GetActiveSymbolID();
}

void CSymbolTableWnd::ChooseRow(int row, BOOL opensPage)
{
    if (m_rows.empty())
        return;
    // Copies the ID, because SelectSymbol notifies the pane and the ID is needed afterwards.
    const CString id = m_rows[std::clamp(row, 0, GetRowCount() - 1)];
    SelectSymbol(id);
    m_pane.SetPageSymbol(id, opensPage, TRUE);
}

bool CSymbolTableWnd::PassToOrder(int row, int field, OrderClick click)
{
    IOrderEntry* orders = GetOrderEntry(this);
    // The table of sectors passes nothing on, and without an order entry the click counts as not
    // handled.
    return m_view != SectorView::Sectors && orders && orders->PassQuoteToOrder(GetRowStockKey(row), field, click);
}

void CSymbolTableWnd::FitColumns()
{
    std::vector<int> widths;
    int spare = m_grid.GetClientRect().Width();
    for (int column = 0; column < std::ssize(m_columns); ++column) {
        widths.push_back(m_columns[column].isWanted ? m_grid.GetNeededWidth(column) : 0);
        spare -= widths.back();
    }
    // Hides columns in the given order until the others fit. With 300 of room and columns of 120,
    // 100, 90 and 80, 90 are lacking; giving up the third column is enough.
    for (const int column : GetOrderOfGivingWay()) {
        if (spare < 0 && column < std::ssize(widths))
            spare += std::exchange(widths[column], 0);
    }
    int sharers = static_cast<int>(std::ranges::count_if(widths, [](int width) { return width > 0; }));
    for (int column = 0; column < std::ssize(widths); ++column) {
        // Dividing by the columns still to come leaves no remainder: 10 spare pixels among three
        // become 3, 3 and 4. If room is still lacking, `spare` is negative and the columns shrink
        // in the same way.
        const int extra = widths[column] > 0 ? spare / sharers-- : 0;
        spare -= extra;
        m_grid.SetColumnShown(column, widths[column] > 0);
        m_grid.SetColumnWidth(column, widths[column] + extra);
    }
    m_grid.UpdateLayout();
}
