/*
 * Makes several grids act as one table: they share the rows and the columns, and each goes on
 * where the one to its left ends. Show has to run first and with at least one grid, because other
 * methods take titles, colours and sizes from the first and divide by their number. Widths flow
 * both ways: FitColumns collects what every grid needs, lets the columns divide the width of one
 * grid, and gives all grids the same result.
 */
#include "panes/quotes/QuoteGrids.h"

#include "modules/records/StockKey.h"
#include "panes/quotes/QuoteColumns.h"
#include "panes/quotes/QuoteModeData.h"
#include "panes/quotes/QuoteRows.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"
#include "platform/notices/PopupPlacement.h"
#include "ui/grid/QuotePrinting.h"
#include "ui/style/ColorSet.h"

CQuoteGrids::CQuoteGrids(const CQuoteRows& rows, CQuoteColumns& columns)
    : m_rows(rows)
    , m_columns(columns)
{
}

void CQuoteGrids::Print(PrintedTable& table) const
{
    const std::vector<int> fields = m_columns.GetFields();
    for (int column = 0; column < std::ssize(fields); ++column)
        table.columns.push_back(PrintedColumnOf(fields[column], At(0).GetColumn(column).title));
    for (int row = 0; row < m_rows.GetCount(); ++row) {
        // Reads each quote anew: the table's own records are current only near the page in view.
        CStockKey symbol;
        cstr id = m_rows.GetSymbolID(row);
        // A symbol that cannot be set up still gets its row, so the printed rows match those of
        // the table.
        if (symbol.Setup(id))
            symbol.UpdateQuote();
        PrintedTable::Row& cells = table.rows.emplace_back();
        for (const int field : fields)
            cells.push_back(
                PrintedCellOf(MakeQuoteCell(id, &symbol, field, At(0).GetColorSet(), {.showsSymbolCode = false})));
    }
}

void CQuoteGrids::Show(const CQuoteModeData& settings, CWnd& parent, UINT firstId)
{
    const QuoteCellOptions options{.showsTriangles = settings.m_showUpDownSymbol,
                                   .showsStateMarks = settings.m_showSuttle,
                                   .showsSymbolCode = !m_columns.GetColumnSet().HasField(Field::ID)};
    // Grids that remain are kept with their windows, surplus ones are destroyed, and new places
    // are empty until the loop fills them. The ID counts on for existing grids, too, so each place
    // keeps its ID.
    m_grids.resize(settings.m_gridCount);
    for (UINT id = firstId; auto& grid : m_grids) {
        if (!grid) {
            grid = std::make_unique<CQuoteGrid>(m_rows);
            grid->Create(&parent, {}, id);
            SpareFromPopups(*grid);
        }
        ++id;
    }
    // Goes over the old grids as well, since the settings or columns may have changed for them.
    for (const auto& grid : m_grids) {
        grid->SetLook(settings.m_font, options);
        grid->ShowColumns(m_columns);
        grid->SetTradeLimits(settings.m_conditions);
    }
    ShowSortMark(settings);
}

void CQuoteGrids::ShowSortMark(const CQuoteModeData& settings)
{
    using Order = CQuoteDraw::SortOrder;
    for (const auto& grid : m_grids)
        grid->SetSortMark(settings.m_sortColumn, settings.m_ascending ? Order::Ascending : Order::Descending);
}

int CQuoteGrids::GetPageSize(int height) const
{
    // A page covers all grids: three grids with 20 visible rows make 60.
    return At(0).GetVisibleRowCount(height) * static_cast<int>(m_grids.size());
}

// Places the grids side by side. All get the same width, because they have the same columns.
void CQuoteGrids::Place(CRect room, bool areShown)
{
    const int count = static_cast<int>(m_grids.size());
    // There is one gap fewer than there are grids: 1000 pixels, three grids and gaps of 5 would
    // give (1000 - 10) / 3 = 330. The limit of 0 is for rooms narrower than the gaps.
    const int width = std::max((room.Width() - (count - 1) * Measure::paneGap) / count, 0);
    for (const auto& grid : m_grids) {
        grid->MoveWindow(TakeLeft(room, width));
        grid->ShowWindow(areShown ? SW_SHOWNA : SW_HIDE);
        TakeLeft(room, Measure::paneGap);
    }
}

void CQuoteGrids::DrawGaps(CDC& dc) const
{
    // The line lies just left of a grid, so the first one needs none.
    for (const auto& grid : m_grids | std::views::drop(1)) {
        const CRect rect = grid->GetRectInParent();
        dc.FillSolidRect(rect.left - 1, rect.top, 1, rect.Height(),
                         grid->GetColorSet().GetColor(Color::InactiveBorder));
    }
}

void CQuoteGrids::FitColumns()
{
    for (const auto& grid : m_grids) {
        // NoteNeededWidth keeps the largest value, so the widest text in any grid decides for all.
        for (int column = 0; column < grid->GetColumnCount(); ++column)
            m_columns.NoteNeededWidth(column, grid->GetNeededWidth(column));
    }
    // The first grid can stand for all because Place makes them equally wide.
    const std::vector<int> widths = m_columns.FitWidths(At(0).GetClientRect().Width());
    // GetFirstScrolled is read after FitWidths, which may have brought columns back into view.
    for (const auto& grid : m_grids)
        grid->PlaceColumns(widths, m_columns.GetFirstScrolled());
}

void CQuoteGrids::ShowNextLevel()
{
    // Called once for all grids, as each call moves the shared columns on by a level.
    m_columns.ShowNextLevel();
    for (const auto& grid : m_grids)
        grid->ShowColumns(m_columns);
}

// Sets the width of a column, and holds the widths of the columns before it: its border would otherwise not stay where
// the user dropped it.
void CQuoteGrids::SetOwnWidth(int column, int width)
{
    for (int before = 0; before < column; ++before) {
        // Only columns that were stretched need holding. Take four columns that need 50 each and
        // share 242 pixels: the first is 61 wide. If the second is set to 30, the first would grow
        // to 71 and push the border 10 pixels to the right; held, it stays at 61.
        if (const int shown = At(0).GetColumn(before).width; shown > At(0).GetNeededWidth(before))
            m_columns.HoldWidth(before, shown);
    }
    m_columns.SetOwnWidth(column, width);
}

void CQuoteGrids::ShowPosition(int markedRow)
{
    const int rowsPerGrid = std::max(m_rows.GetPageSize() / static_cast<int>(m_grids.size()), 1);
    for (int top = m_rows.GetTopRow(); const auto& grid : m_grids) {
        // With 60 rows to a page, three grids and row 100 on top, the grids start at 100, 120 and
        // 140. The minimum of 1 above keeps their starts apart even when the page is smaller than
        // the number of grids.
        grid->SetTopItem(std::exchange(top, top + rowsPerGrid));
        grid->SetCursorItem(markedRow);
        // The rows may have moved under a mouse that stands still, in which case no mouse message
        // comes.
        grid->UpdateHotItem();
    }
}

void CQuoteGrids::ReloadRows()
{
    for (const auto& grid : m_grids)
        grid->ReloadItems();
}

void CQuoteGrids::RefreshPage()
{
    for (const auto& grid : m_grids) {
        for (int row = 0; row < grid->GetVisibleRowCount(); ++row)
            grid->OnItemChanged(grid->GetTopItem() + row);
    }
}

void CQuoteGrids::OnRowChanged(int row)
{
    for (const auto& grid : m_grids)
        grid->OnItemChanged(row);
}

int CQuoteGrids::GetHotRow() const
{
    const auto hot = std::ranges::find_if(m_grids, [](const auto& grid) { return grid->GetHotItem() >= 0; });
    // Items already count through the whole table, so the number needs no offset for the grid it
    // comes from.
    return hot == m_grids.end() ? CQuoteRows::NONE : (*hot)->GetHotItem();
}
