// Rows of texts on as many sheets as they need, as text and under their column heads.
#pragma once

#include "platform/core/Types.h"
#include "platform/drawing/Font.h"

class CDC;

struct PrintedTable {
    enum class Align { Left, Center, Right };

    struct Column {
        CString head;  // without any heads there is no row of heads
        Align align = Align::Right;
    };
    struct Cell {
        CString text;  // may hold several lines
        COLORREF color = 0;
    };
    using Row = std::vector<Cell>;

    CString title;
    std::vector<Column> columns;
    std::vector<Row> rows;
};

// The type shrinks until the columns fit; when that is not enough, the widest column breaks its lines.
class CTableSheets {
public:
    CTableSheets(PrintedTable table, const CRect& room, int dotsPerInch);

    int GetSheetCount() const { return static_cast<int>(m_firstLines.size()); }
    void Print(CDC& dc, int sheet) const;  // from 0

private:
    // A row takes one or more lines.
    struct Line {
        PrintedTable::Row cells;
        bool endsRow = true;
    };

    void FitColumns(int dotsPerInch);
    void MeasureColumns();
    void AddLinesOf(const PrintedTable::Row& row);
    void PrintLine(CDC& dc, const PrintedTable::Row& cells, int top) const;
    int GetGap() const { return m_font.GetHeight() / 2; }
    int GetLineHeight() const { return m_font.GetHeight() * 5 / 4; }
    int GetHeadHeight() const;

    PrintedTable m_table;
    PrintedTable::Row m_heads;  // empty: none
    CRect m_room;
    CFont m_font;
    std::vector<int> m_widths;  // without the gaps
    std::vector<Line> m_lines;
    std::vector<size_t> m_firstLines;  // of each sheet; never empty
};
