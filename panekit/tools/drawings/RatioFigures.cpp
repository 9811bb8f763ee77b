/*
 * Places lines, rays and arcs at fixed ratios between two points, or at bar numbers that grow like
 * the Fibonacci series. The arcs, fan, speed lines and angles are computed from pixels, whereas
 * BuildRetracement computes values first and converts each to a y, so that its levels also suit an
 * axis that isn't linear. LeftAndRight makes the order in which two points were placed irrelevant
 * to the arcs, the fan and the speed lines.
 */
#include "panekit/tools/ToolPaneBase.h"
#include "panekit/tools/drawings/FigureBuilders.h"
#include "ui/style/FontMgr.h"

namespace {

using Stroke = Figure::Stroke;

constexpr double GOLDEN_RATIOS[] = {0.382, 0.5, 0.618};
constexpr double SPEED_RATIOS[] = {0, 0.333, 0.666};
// Whole thousandths can be compared exactly with HALF_WAY and formatted without rounding.
constexpr int RETRACEMENT_THOUSANDTHS[] = {0, 236, 382, 500, 618, 764, 1000, 1618, 2618, 4236};
constexpr int HALF_WAY = 500;
constexpr int GANN_DIVISORS[] = {8, 4, 3, 2};

// If both have the same x, the first point counts as the left one; the callers treat that case
// separately.
std::pair<CPoint, CPoint> LeftAndRight(const Anchors& anchors)
{
    const CPoint first = anchors.points[0], second = anchors.points[1];
    return first.x <= second.x ? std::pair(first, second) : std::pair(second, first);
}

// Adds a ray from `left` for each ratio. Ratio 0 leads through `right`, ratio 1 is horizontal.
void AddRays(Figure& figure, CPoint left, CPoint right, std::span<const double> ratios)
{
    const CSize way = right - left;
    // For way = (100, 50), ratio 0.382 gives the direction (100, 30.9).
    for (const double ratio : ratios)
        figure.AddRay(left, {1.0 * way.cx, way.cy * (1 - ratio)});
}

// The padding keeps zeros after the point: 1000 becomes "1.000", 236 becomes "0.236".
CString FormatRatio(int thousandths)
{
    return thousandths == 0 ? "0" : fmt::format("{}.{:03}", thousandths / 1000, thousandths % 1000);
}

}  // namespace

// Draws a horizontal line at each retracement level. Level 0 is at the later of the two points. A label is drawn above
// its line if there is room.
void BuildRetracement(Figure& figure, const Anchors& anchors)
{
    const auto& points = anchors.drawing.Points;
    const bool isSecondLater = points[0].Date < points[1].Date;
    // The flag serves as an index. A start of 20 and an other value of 10 give span = -10, so that
    // level 382 lies at 16.18.
    const double start = points[isSecondLater].Value, span = points[!isSecondLater].Value - start;
    if (span == 0)
        return;
    const auto valueOf = [&](int thousandths) { return start + thousandths * span / 1000; };

    // Sorted by y, because the loop below compares each line with the one above it. If two levels
    // fall on the same y, emplace keeps the first, which is the smaller ratio.
    std::map<int, int> levelsByY;
    for (const int thousandths : RETRACEMENT_THOUSANDTHS) {
        const int y = anchors.chart.ValueToY(anchors.area, valueOf(thousandths));
        if (y > figure.bounds.top + 1 && y < figure.bounds.bottom - 1)
            levelsByY.emplace(y, thousandths);
    }

    const int textHeight = anchors.chart.GetToolFont().GetHeight();
    int above = anchors.chart.GetTopBelowTitle(anchors.area);
    for (const auto& [y, thousandths] : levelsByY) {
        figure.AddLevel(y, thousandths == HALF_WAY ? Stroke::Guide : Stroke::Pen);
        // exchange returns the y of the previous line, or the bottom of the title for the first,
        // and moves on even if no label fits. With a text height of 12 and lines at 100 and 110,
        // the second label would start at 98, above the line at 100, and is left out.
        if (y - textHeight > std::exchange(above, y))
            figure.labels.push_back({{figure.bounds.left + 1, y - textHeight},
                                     anchors.chart.FormatValue(anchors.area, valueOf(thousandths)) + " ( "
                                         + FormatRatio(thousandths) + ")"});
    }
}

void BuildFibArcs(Figure& figure, const Anchors& anchors)
{
    const auto [left, center] = LeftAndRight(anchors);
    if (left.x == center.x)
        return;
    figure.AddSegment(left, center, Stroke::Guide);

    // The arcs open towards the left point. y grows downwards, so a smaller left.y means above; a
    // level line gets arcs on the left.
    const CSize side = left.y == center.y ? CSize(-1, 0) : CSize(0, left.y < center.y ? -1 : 1);
    const double distance = std::hypot(center.x - left.x, center.y - left.y);
    for (const double ratio : GOLDEN_RATIOS) {
        const int radius = static_cast<int>(ratio * distance);
        // The centre may lie outside the bounds by up to the radius, as the arc can still reach
        // into them.
        if (radius > 0 && figure.bounds.Inflated(radius, radius).PtInRect(center))
            figure.halfCircles.push_back({center, radius, side});
    }
}

void BuildFibFan(Figure& figure, const Anchors& anchors)
{
    const auto [left, right] = LeftAndRight(anchors);
    if (left.x == right.x)
        return;
    figure.AddSegment(left, right, Stroke::Guide);
    // On a level line all rays would coincide with the segment just added.
    if (left.y != right.y)
        AddRays(figure, left, right, GOLDEN_RATIOS);
}

// Draws lines on the 1st, 2nd, 3rd, 5th, 8th ... bar, counted from the bar where the user has placed the drawing. Even
// numbers get a label.
void BuildFibSections(Figure& figure, const Anchors& anchors)
{
    const CToolPaneBase& chart = anchors.chart;
    // Includes the starting bar: with 100 bars and a start at index 90, 10 are left, and the last
    // line is number 8 on index 97.
    const int barsLeft = chart.GetBarCount(anchors.area) - anchors.bars[0];
    // number + next is computed before number changes, which gives 1, 2, 3, 5, 8. Starting next at
    // 2 avoids a second line on bar 1.
    for (int number = 1, next = 2; number <= barsLeft; number = std::exchange(next, number + next)) {
        const int x = chart.BarToX(anchors.area, anchors.bars[0] + number - 1);
        // Goes on instead of stopping, because later bars may be in view although this one is
        // still left of it.
        if (x < figure.bounds.left || x >= figure.bounds.right)
            continue;
        figure.AddUpright(x, number == 1 ? Stroke::Guide : Stroke::Pen);
        if (const CString text = std::to_string(number); number % 2 == 0)
            figure.labels.push_back(
                {{x - chart.GetToolFont().CalcTextSize(text).cx / 2, chart.GetTopBelowTitle(anchors.area)},
                 text,
                 true});
    }
}

void BuildSpeedLines(Figure& figure, const Anchors& anchors)
{
    const auto [left, right] = LeftAndRight(anchors);
    // If both points have the same y, the three rays would be identical, so one is enough.
    if (left.x != right.x)
        AddRays(figure, left, right, std::span(SPEED_RATIOS).first(left.y == right.y ? 1 : std::size(SPEED_RATIOS)));
}

// The points keep their order here: the rays start at the first one and may lead to the left.
void BuildGannAngles(Figure& figure, const Anchors& anchors)
{
    const CPoint origin = anchors.points[0], corner = anchors.points[1];
    const CSize way = corner - origin;
    const auto addRay = [&](int right, int down) { figure.AddRay(origin, {1.0 * right, 1.0 * down}); };
    figure.AddFrame(origin, corner, Stroke::Guide);
    addRay(way.cx, way.cy);
    // For way = (80, 40), divisor 8 adds the directions (10, 40) and (80, 5). The division is in
    // whole pixels, so divisor 3 gives (26, 40) and (80, 13).
    for (const int divisor : GANN_DIVISORS) {
        addRay(way.cx / divisor, way.cy);
        addRay(way.cx, way.cy / divisor);
    }
}
