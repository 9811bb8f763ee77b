// Lines and small tables that several views put on their boards.
#pragma once

#include "panes/tick/board/Board.h"

// AddWords and AddStatusMark take their room from the left of `line`.
void AddWords(CBoard& board, CRect& line, cstr text, COLORREF color, const CFontRef& font);
void AddStatusMark(CBoard& board, CRect& line, const CStockKey& symbol, Lot lot, const QuoteCellStyle& style);

// How much was traded at the bid and how much at the ask, in figures and as a bar.
void AddInOutBar(CBoard& board, const CRect& row, std::optional<double> innerShare, const QuoteCellStyle& style);

struct HeadlineItem {
    QuoteCell cell;
    int rank = 0;  // where room is short, items of the lowest ranks stay
    CString unit{};
};

void AddHeadline(CBoard& board, CRect line, std::vector<HeadlineItem> items, const QuoteCellStyle& style);

struct LabelledCell {
    CString label;
    QuoteCell cell;
};

// Row after row from `firstRow` down. Columns without room are left out.
void AddFieldGrid(CBoard& board, const CRect& firstRow, std::span<const LabelledCell> fields, int columns,
                  const QuoteCellStyle& style);

struct HeadedTable {
    struct Row {
        CString label;
        std::vector<QuoteCell> cells;  // one for each head
    };

    std::vector<CString> heads;
    std::vector<Row> rows;
};

// The heads stand in `firstRow`. Columns without room are left out.
void AddHeadedTable(CBoard& board, const CRect& firstRow, const HeadedTable& table, const QuoteCellStyle& style);
