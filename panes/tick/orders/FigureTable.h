// Rows of labels and figures in columns that share out the width.
#pragma once

#include "panes/tick/board/Board.h"

struct FigureCell {
    enum Kind { Figure, Heading, Label, IndentedLabel };  // labels stand left

    CString text;
    int color = 0;  // a number of Color
    Kind kind = Figure;
};

using FigureRow = std::vector<FigureCell>;
using FigureTable = std::vector<FigureRow>;

FigureCell MakeHeading(UINT textId);
FigureCell MakeLabel(UINT textId, FigureCell::Kind kind = FigureCell::Label);

// Left and right edges. All columns are as wide as the widest where that fits; those beyond the area are cut off.
std::vector<std::pair<int, int>> LayoutColumns(std::vector<int> widths, int left, int right);

// The rows that end above the area's bottom.
void AddFigureTable(CBoard& board, const FigureTable& table, const CRect& area, int rowHeight,
                    const QuoteCellStyle& style);
