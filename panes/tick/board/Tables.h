// Lines and small tables that several views show on their boards.
#pragma once

#include "panes/tick/board/Board.h"

// AddWords and AddStatusMark draw at the left end of `line`, and then move its left edge behind what they have drawn.
void AddWords(CBoard& board, CRect& line, cstr text, COLORREF color, const CFontRef& font);
void AddStatusMark(CBoard& board, CRect& line, const CStockKey& symbol, Lot lot, const QuoteCellStyle& style);

// How much was traded at the bid and how much at the ask, as figures and as a bar.
void AddInOutBar(CBoard& board, const CRect& row, std::optional<double> innerShare, const QuoteCellStyle& style);

struct HeadlineItem {
    QuoteCell cell;
    int rank = 0;  // in a short line the items with the highest ranks are left out
    CString unit{};
};

void AddHeadline(CBoard& board, CRect line, std::vector<HeadlineItem> items, const QuoteCellStyle& style);

struct LabelledCell {
    CString label;
    QuoteCell cell;
};

// Adds cells with their labels, one row after the other from `firstRow` down. Columns that don't fit are left out.
void AddFieldGrid(CBoard& board, const CRect& firstRow, std::span<const LabelledCell> fields, int columns,
                  const QuoteCellStyle& style);

struct HeadedTable {
    struct Row {
        CString label;
        std::vector<QuoteCell> cells;  // one cell for each column head
    };

    std::vector<CString> heads;
    std::vector<Row> rows;
};

// Adds a table with its column heads in `firstRow`. Columns that don't fit are left out.
void AddHeadedTable(CBoard& board, const CRect& firstRow, const HeadedTable& table, const QuoteCellStyle& style);
