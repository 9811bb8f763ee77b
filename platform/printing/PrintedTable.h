// Prints a table on as many sheets as its rows need, with the column heads on each.
#pragma once

#include "platform/core/Types.h"
#include "platform/drawing/Font.h"

class CDC;

struct PrintedTable {
    enum class Align { Left, Center, Right };

    struct Column {
        CString head;  // title of the column; a table without titles has no title row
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
    bool isWhole = true;  // false: only the rows in view, as of a list without end
};

// Divides a table into sheets. The type shrinks until the columns fit; when that is not enough, the widest column
// breaks its lines.
class CTableSheets {
public:
    CTableSheets(PrintedTable table, const CRect& room, int dotsPerInch);

    int GetSheetCount() const { return static_cast<int>(m_firstLines.size()); }
    void Print(CDC& dc, int sheet) const;  // `sheet` counts from 0

private:
    // Line: a printed line. A row of the table takes one or more.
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
    PrintedTable::Row m_heads;  // empty: no heads are printed
    CRect m_room;
    CFont m_font;
    std::vector<int> m_widths;  // widths of the columns, without the gaps between them
    std::vector<Line> m_lines;
    std::vector<size_t> m_firstLines;  // index of each sheet's first line; never empty
};

// The sheets of several tables, one table after the other.
int CountSheets(const std::vector<CTableSheets>& tables);
void PrintSheet(CDC& dc, const std::vector<CTableSheets>& tables, int sheet);
