/*
 * Lays out tables of labels and figures and adds them to a board. AddFigureTable measures the
 * cells, leaves out columns that don't fit, spreads the others over the width and adds the texts
 * row by row. The first column is taken to hold the labels and the second the first figures, so
 * these two are kept even if they have to be narrowed.
 */
#include "panes/tick/orders/FigureTable.h"

#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontMgr.h"

#include <numeric>

namespace {

const CFontRef& FontOf(const FigureCell& cell, const QuoteCellStyle& style)
{
    return cell.kind == FigureCell::Figure ? style.digitFont : style.textFont;
}

int IndentOf(const FigureCell& cell, const QuoteCellStyle& style)
{
    return cell.kind == FigureCell::IndentedLabel ? 2 * style.textFont.GetCjkWidth() : 0;
}

enum class Headings { Counted, Cut };

std::vector<int> MeasureColumns(const FigureTable& table, const QuoteCellStyle& style, Headings headings)
{
    std::vector<int> widths;
    for (const FigureRow& row : table) {
        // Rows may differ in length; a longer one adds columns that start at width 0.
        widths.resize(std::max(widths.size(), row.size()));
        for (std::size_t column = 0; column < row.size(); ++column) {
            const FigureCell& cell = row[column];
            if (cell.kind == FigureCell::Heading && headings == Headings::Cut)
                continue;
            widths[column] =
                std::max(widths[column], IndentOf(cell, style) + FontOf(cell, style).CalcTextSize(cell.text).cx);
        }
    }
    return widths;
}

// Leaves out columns from the last one on until the rest fits. If even the first column of figures does not fit beside
// the labels, cuts its heading and the labels.
std::vector<int> FitColumns(const FigureTable& table, const QuoteCellStyle& style, int room)
{
    std::vector<int> widths = MeasureColumns(table, style, Headings::Counted);
    const auto spare = [&] { return room - std::reduce(widths.begin(), widths.end()); };
    while (widths.size() > 2 && spare() < 0)
        widths.pop_back();
    if (widths.size() == 2 && spare() < 0) {
        widths[1] = MeasureColumns(table, style, Headings::Cut)[1];
        // Leaves one pixel for the gap: with room for 100 and figures 40 wide, the labels get at
        // most 59, and no more than they asked for.
        widths[0] = std::clamp(room - widths[1] - 1, 0, widths[0]);
    }
    return widths;
}

}  // namespace

FigureCell MakeHeading(UINT textId)
{
    return MakeLabel(textId, FigureCell::Heading);
}

FigureCell MakeLabel(UINT textId, FigureCell::Kind kind)
{
    return {LoadString(textId), Color::Text, kind};
}

std::vector<std::pair<int, int>> LayoutColumns(std::vector<int> widths, int left, int right)
{
    const int count = static_cast<int>(widths.size());
    // Widths of 30, 50 and 40 in 200 pixels all become 50, with gaps of 25. In 130 pixels they
    // stay as they are, with gaps of 5.
    if (count > 0 && count * std::ranges::max(widths) <= right - left)
        std::ranges::fill(widths, std::ranges::max(widths));
    const int spare = right - left - std::reduce(widths.begin(), widths.end());
    // Columns that are too wide keep a gap of 1 and run past the right edge, where the limits
    // below cut them. The maximum avoids a division by 0 for a single column.
    const int gap = spare < 0 ? 1 : spare / std::max(count - 1, 1);

    std::vector<std::pair<int, int>> columns;
    for (const int width : widths) {
        columns.emplace_back(std::min(left, right), std::min(left + width, right));
        left += width + gap;
    }
    return columns;
}

void AddFigureTable(CBoard& board, const FigureTable& table, const CRect& area, int rowHeight,
                    const QuoteCellStyle& style)
{
    const auto columns = LayoutColumns(FitColumns(table, style, area.Width()), area.left, area.right);
    for (int top = area.top; const FigureRow& row : table) {
        if (top + rowHeight > area.bottom)
            break;
        for (std::size_t column = 0; column < std::min(row.size(), columns.size()); ++column) {
            const FigureCell& cell = row[column];
            const CRect place(columns[column].first + IndentOf(cell, style), top, columns[column].second,
                              top + rowHeight);
            // Relies on the order of FigureCell::Kind, in which the two kinds of label come last.
            board.AddText(place, cell.text, style.colors.GetColor(cell.color), FontOf(cell, style),
                          cell.kind >= FigureCell::Label ? DT_LEFT : DT_RIGHT);
        }
        top += rowHeight;
    }
}
