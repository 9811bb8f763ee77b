/*
 * Computes how the inspector's rows are divided into columns and where its window goes, from plain
 * numbers and rectangles without touching a window. The builder tries ever more columns and uses
 * GetSize to drop what does not fit. PlaceInspector then tries places in order of preference and
 * takes the first that passes.
 */
#include "panekit/tools/inspector/InspectorLayout.h"

#include <numeric>

namespace {

// Must not be less than the clearance in Inspector.cpp, or ShowValues would find a window placed
// here too close and place it again on each call.
constexpr int CLEARANCE = 8;

std::array<CPoint, 4> CornersIn(const CRect& rect, CSize size)
{
    const int right = rect.right - size.cx, bottom = rect.bottom - size.cy;
    return {{{rect.left, rect.top}, {rect.left, bottom}, {right, rect.top}, {right, bottom}}};
}

}  // namespace

CRect InspectorLayout::GetRowRect(int row) const
{
    // With 3 rows per column, widths 80 and 100 and row height 18, row 4 is in column 1 at x = 4 +
    // 12 + 80 = 96 and y = 4 + 18 = 22.
    const int column = row / rowsPerColumn;
    const int left = std::accumulate(columnWidths.begin(), columnWidths.begin() + column, MARGIN + column * COLUMN_GAP);
    return {CPoint(left, MARGIN + row % rowsPerColumn * rowHeight), CSize(columnWidths[column], rowHeight)};
}

CSize InspectorLayout::GetSize() const
{
    const int firstOfLastColumn = (static_cast<int>(columnWidths.size()) - 1) * rowsPerColumn;
    return {GetRowRect(firstOfLastColumn).right + MARGIN, rowsPerColumn * rowHeight + 2 * MARGIN};
}

std::vector<InspectorLayout> BuildInspectorLayouts(std::span<const int> rowWidths, int rowHeight, CSize room)
{
    const int count = static_cast<int>(rowWidths.size());
    std::vector<InspectorLayout> layouts;
    for (int columns = 1; columns <= count; ++columns) {
        // Rounds up: 5 rows give 5, 3, 2, 2 and 1 rows per column. The second 2 is skipped below,
        // as it would repeat a layout.
        InspectorLayout layout{rowHeight, (count + columns - 1) / columns, {}};
        if (!layouts.empty() && layouts.back().rowsPerColumn == layout.rowsPerColumn)
            continue;
        for (int first = 0; first < count; first += layout.rowsPerColumn)
            layout.columnWidths.push_back(
                std::ranges::max(rowWidths.subspan(first, std::min(layout.rowsPerColumn, count - first))));
        // The first layout is kept even if it is too wide, so the result is empty only if there
        // are no rows.
        if (!layouts.empty() && layout.GetSize().cx > room.cx)
            break;
        // A layout that is too high gives way to the next one, which is lower.
        if (!layouts.empty() && layouts.back().GetSize().cy > room.cy)
            layouts.pop_back();
        layouts.push_back(std::move(layout));
    }
    return layouts;
}

CPoint PlaceInspector(CSize size, const InspectorSurroundings& around)
{
    const CRect& chart = around.chart;
    const CRect& pane = around.pane;
    const int before = pane.left - size.cx, above = pane.top - size.cy;
    const int flushRight = pane.right - size.cx, flushBottom = pane.bottom - size.cy;
    std::array<CPoint, 8> outside{{
        {before, pane.top},
        {before, flushBottom},
        {pane.right, pane.top},
        {pane.right, flushBottom},
        {pane.left, above},
        {flushRight, above},
        {pane.left, pane.bottom},
        {flushRight, pane.bottom},
    }};
    // A window at least as wide as high tries the places above and below the pane first, a higher
    // one those beside it.
    if (size.cx >= size.cy)
        std::ranges::rotate(outside, outside.begin() + outside.size() / 2);

    const auto liesIn = [&](CPoint corner, const CRect& room) { return (CRect(corner, size) & room).Size() == size; };
    for (const CPoint corner : outside)
        if (liesIn(corner, around.workArea)
            && (liesIn(corner, around.page) || !CRect(corner, size).Intersects(around.window)))
            return corner;

    // Prefers the corner that is farther from the cross-hair.
    const auto distance = [&](CPoint corner) {
        // The gap between window and cross-hair, negative if the window covers it. With x = 500
        // and width 200, a corner at 100 gives 200 and one at 400 gives -100.
        return std::max(corner.x - around.x, around.x - corner.x - static_cast<int>(size.cx));
    };
    for (const CRect& room : {chart, around.page}) {
        auto corners = CornersIn(room, size);
        std::ranges::stable_sort(corners, std::greater(), distance);
        for (const CPoint corner : corners)
            if (liesIn(corner, around.workArea & around.page) && distance(corner) > CLEARANCE)
                return corner;
    }
    return around.page.TopLeft();
}
