#pragma once

#include "panes/quotes/QuoteGrid.h"

class CQuoteModeData;
struct PrintedTable;

// The grids of a quote table, side by side. All have the same columns; each continues the rows of the one before.
class CQuoteGrids {
public:
    CQuoteGrids(const CQuoteRows& rows, CQuoteColumns& columns);

    CQuoteGrid& At(int index) const { return *m_grids.at(index); }
    void Print(PrintedTable& table) const;

    void Show(const CQuoteModeData& settings, CWnd& parent, UINT firstId);
    void ShowSortMark(const CQuoteModeData& settings);

    int GetPageSize(int height) const;  // how many rows of the list all grids together can show in this height
    void Place(CRect room, bool areShown);
    void DrawGaps(CDC& dc) const;

    // Columns
    void FitColumns();
    void ShowNextLevel();
    void SetOwnWidth(int column, int width);

    // Rows
    void ShowPosition(int markedRow);  // scrolls all grids to the page, and marks the row
    void ReloadRows();                 // reads all rows again; needed when rows or their order have changed
    void RefreshPage();                // redraws all rows in view
    void OnRowChanged(int row);        // redraws the row
    int GetHotRow() const;             // the row under the mouse; CQuoteRows::NONE: none

private:
    const CQuoteRows& m_rows;
    CQuoteColumns& m_columns;
    std::vector<std::unique_ptr<CQuoteGrid>> m_grids;
};
