// Tables of labels and figures whose columns share the width.
#pragma once

#include "panes/tick/board/Board.h"

struct FigureCell {
    enum Kind { Figure, Heading, Label, IndentedLabel };  // labels are aligned to the left

    CString text;
    int color = 0;  // the text's colour, a number of the Color enum
    Kind kind = Figure;
};

using FigureRow = std::vector<FigureCell>;
using FigureTable = std::vector<FigureRow>;

FigureCell MakeHeading(UINT textId);
FigureCell MakeLabel(UINT textId, FigureCell::Kind kind = FigureCell::Label);

// Left and right edge of each column. Columns are as wide as the widest one if that fits. Those beyond `right` are cut
// off.
std::vector<std::pair<int, int>> LayoutColumns(std::vector<int> widths, int left, int right);

// Adds the rows that fit completely into `area`.
void AddFigureTable(CBoard& board, const FigureTable& table, const CRect& area, int rowHeight,
                    const QuoteCellStyle& style);
