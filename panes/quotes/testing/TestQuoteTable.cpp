/*
 * Puts a real quote table into a host window and reads back what it paints, so that tests can
 * check the visible texts. Everything refers to the first grid, and texts are assigned to cells by
 * the grid's own hit testing.
 */
#include "panes/quotes/testing/TestQuoteTable.h"

#include "platform/testing/WindowTesting.h"

CTestQuoteTable::CTestQuoteTable(CWnd& host, const CQuoteModeData& settings, std::optional<CRect> place)
{
    // The pane gets a clone, so the caller's settings are not shared with it.
    auto tab = std::make_shared<CPaneData>();
    tab->SetMode(PaneMode::Quote);
    tab->AddModeData(settings.Clone());
    Create(&host, place.value_or(host.GetClientRect()), tab);
    ShowWindow(SW_SHOW);
    InitialUpdate();
    SetFocus();
    PumpMessages();
}

CQuoteModeData CTestQuoteTable::Showing(ListType type, cstr listId, cstr titleId)
{
    CQuoteModeData settings;
    settings.m_listID = {type, listId};
    settings.m_titleListID = titleId;
    return settings;
}

// Returns -1 if the field has no column; ReadColumn then throws at the first row, through at().
int CTestQuoteTable::ColumnOf(int field) const
{
    for (int column = 0; column < GetGrid(0).GetColumnCount(); ++column) {
        if (GetGrid(0).GetField(column) == field)
            return column;
    }
    return -1;
}

std::vector<std::vector<CString>> CTestQuoteTable::ReadCells()
{
    // Handles waiting messages first, so that the cells show the latest state.
    PumpMessages();
    CQuoteGrid& grid = GetGrid(0);
    std::vector<std::vector<CString>> cells;
    for (const PaintedText& painted : GetPaintedTexts(grid)) {
        const int row = grid.HitTestRow(painted.rect.CenterPoint());
        // Rows are added as texts turn up; a row skipped on the way has empty cells, and rows
        // below the last text are missing.
        if (row >= std::ssize(cells))
            cells.resize(row + 1, std::vector<CString>(grid.GetColumnCount()));
        // Texts painted separately in one cell are joined in the order of painting. Those outside
        // the rows are left out.
        if (row >= 0)
            cells[row].at(grid.HitTestColumn(painted.rect.CenterPoint())) += painted.text;
    }
    return cells;
}

std::vector<CString> CTestQuoteTable::ReadColumn(int field)
{
    std::vector<CString> texts;
    for (const std::vector<CString>& row : ReadCells())
        texts.push_back(row.at(ColumnOf(field)));
    return texts;
}

CPoint CTestQuoteTable::HeadPoint(int field) const
{
    return GetGrid(0).GetColumn(ColumnOf(field)).rect.CenterPoint();
}

CPoint CTestQuoteTable::RowPoint(int row) const
{
    return GetGrid(0).GetCellRect(row, 0).CenterPoint();
}
