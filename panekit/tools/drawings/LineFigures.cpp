#include "modules/utility/Frequency.h"
#include "panekit/tools/ToolPaneBase.h"
#include "panekit/tools/drawings/FigureBuilders.h"
#include "panekit/tools/drawings/Statistics.h"
#include "ui/style/FontMgr.h"

namespace {

CString FormatShortTime(const ToolPoint& point, int period)
{
    const int year = point.Date / 10000, month = point.Date / 100 % 100, day = point.Date % 100;
    const int hour = point.Time / 10000, minute = point.Time / 100 % 100;
    if (CFrequencyUtility::IsMin(period))
        return fmt::format("{:02}:{:02}", hour, minute);
    if (CFrequencyUtility::IsYear(period))
        return std::to_string(year);
    if (CFrequencyUtility::IsQHY(period))
        return fmt::format("{}/{:02}", year, month);
    return fmt::format("{:02}/{:02}", month, day);
}

// FormatTradeTime returns the time of day of a bar in a tick chart. It takes the time from the text that FormatBarTime
// returns, because the bar's `time` is only a running number there.
CString FormatTradeTime(const Anchors& anchors)
{
    const CString text =
        anchors.chart.FormatBarTime({anchors.area, anchors.chart.GetBar(anchors.area, anchors.bars[0])});
    return text.Mid(text.ReverseFind(' ') + 1);
}

// In pixels: y = slope * x + offset
struct FittedLine {
    double slope = 0;
    double offset = 0;
};

// Fits the line by least squares; nullopt if all points have the same x.
std::optional<FittedLine> FitLine(std::span<const CPoint> points)
{
    std::vector<double> xs, ys;
    for (const CPoint point : points) {
        xs.push_back(point.x);
        ys.push_back(point.y);
    }
    const double variance = Covariance(xs, xs).value_or(0);
    if (variance == 0)
        return std::nullopt;
    const double slope = *Covariance(xs, ys) / variance;
    return FittedLine{slope, *Mean(ys) - slope * *Mean(xs)};
}

std::vector<CPoint> PricePoints(const Anchors& anchors, double CToolLogicPoint::*price)
{
    const auto& [chart, drawing, area, bars, ends] = anchors;
    std::vector<CPoint> points;
    for (int bar = std::min(bars[0], bars[1]); bar <= std::max(bars[0], bars[1]); ++bar)
        points.emplace_back(chart.BarToX(area, bar), chart.ValueToY(area, chart.GetBar(area, bar).*price));
    return points;
}

}  // namespace

void BuildTrendLine(Figure& figure, const Anchors& anchors)
{
    const CPoint from = anchors.points[0];
    const CSize way = anchors.points[1] - from;
    figure.AddEndlessLine({1.0 * from.x, 1.0 * from.y}, {1.0 * way.cx, 1.0 * way.cy});
}

void BuildSegment(Figure& figure, const Anchors& anchors)
{
    figure.AddSegment(anchors.points[0], anchors.points[1]);
}

void BuildVertical(Figure& figure, const Anchors& anchors)
{
    const int x = anchors.points[0].x;
    figure.AddUpright(x);

    const CRect axis = anchors.chart.GetTimeAxisRect();
    if (figure.IsEmpty() || axis.IsRectEmpty())
        return;
    const ToolData& drawing = anchors.drawing;
    const CString text = CFrequencyUtility::IsTick(drawing.Period) ? FormatTradeTime(anchors)
                                                                   : FormatShortTime(drawing.Points[0], drawing.Period);
    const int width = anchors.chart.GetToolFont().CalcTextSize(text).cx;
    figure.labels.push_back({{std::max(x - width / 2, axis.left), axis.top + 1}, text, true});
}

void BuildHorizontal(Figure& figure, const Anchors& anchors)
{
    const int y = anchors.points[0].y;
    figure.AddLevel(y);

    const CFontRef& font = anchors.chart.GetToolFont();
    const int halfText = font.GetHeight() / 2;
    if (y - halfText <= figure.bounds.top || y + halfText >= figure.bounds.bottom)
        return;
    const CString text = anchors.chart.FormatValue(anchors.area, anchors.drawing.Points[0].Value);
    const CPoint topLeft(figure.bounds.right + 1, y - halfText);
    figure.hidden = anchors.chart.FindValueLabelsUnder(anchors.area, {topLeft, font.CalcTextSize(text)});
    figure.labels.push_back({topLeft, text, true});
}

// BuildParallels fills the chart area with parallel lines at equal distances. The first two points define one of the
// lines, and the third point the distance.
void BuildParallels(Figure& figure, const Anchors& anchors)
{
    constexpr double leastSpacing = 3;
    const auto& [first, second, third] = anchors.points;
    const FinePoint way{1.0 * second.x - first.x, 1.0 * second.y - first.y};
    if (first == second)
        return;

    // The distance between the lines is measured vertically if they are rather flat, and horizontally if they are
    // steep.
    const bool isFlat = std::abs(way.y) < std::abs(way.x);
    const auto distanceOf = [&](CPoint point) {
        const CSize offset = point - first;
        return isFlat ? offset.cy - offset.cx * way.y / way.x : offset.cx - offset.cy * way.x / way.y;
    };
    const double spacing = std::round(std::abs(distanceOf(third)));
    if (spacing < leastSpacing)
        return;

    const auto [left, top, right, bottom] = figure.bounds;
    const auto [lowest, highest] = std::minmax(
        {distanceOf({left, top}), distanceOf({right, top}), distanceOf({left, bottom}), distanceOf({right, bottom})});
    for (double shift = std::ceil(lowest / spacing) * spacing; shift <= highest; shift += spacing)
        figure.AddEndlessLine({first.x + (isFlat ? 0 : shift), first.y + (isFlat ? shift : 0)}, way);
}

// Draws a regression line through the closing prices, and two parallels. All are fitted in pixels, not in values, so
// that they are straight on a logarithmic axis, too.
void BuildRegression(Figure& figure, const Anchors& anchors)
{
    const CRect range = BoxBetween(anchors.points[0], anchors.points[1]);
    if (range.left < figure.bounds.left || range.right > figure.bounds.right)
        return;
    const std::vector<CPoint> closes = PricePoints(anchors, &CToolLogicPoint::close);
    const auto middle = FitLine(closes);
    if (!middle)
        return;

    const bool closesOnly = anchors.chart.ShowsClosesOnly();
    const std::vector<CPoint> highs = closesOnly ? closes : PricePoints(anchors, &CToolLogicPoint::high);
    const std::vector<CPoint> lows = closesOnly ? closes : PricePoints(anchors, &CToolLogicPoint::low);
    const auto offsetOf = [&](CPoint point) { return point.y - middle->slope * point.x; };
    const auto [highTop, highBottom] = std::ranges::minmax(highs | std::views::transform(offsetOf));
    const auto [lowTop, lowBottom] = std::ranges::minmax(lows | std::views::transform(offsetOf));

    // Draws the regression line, and a parallel on each side that encloses all bars. On an inverted axis the lows are
    // above the highs.
    for (const double offset : {middle->offset, std::min(highTop, lowTop), std::max(highBottom, lowBottom)})
        figure.AddEndlessLine({0, offset}, {1, middle->slope});
    figure.AddUpright(range.left, Figure::Stroke::Guide);
    figure.AddUpright(range.right, Figure::Stroke::Guide);
}

void BuildArrow(Figure& figure, const Anchors& anchors)
{
    constexpr int leastSize = 2;
    const int size = std::max(anchors.chart.GetBarPixelWidth(), leastSize), half = size / 2;
    const int ahead = anchors.drawing.ToolID == Tool::ArrowUp ? -size : size;
    const CSize corners[] = {{0, 2 * ahead}, {-size, ahead}, {-half, ahead}, {-half, -ahead},
                             {half, -ahead}, {half, ahead},  {size, ahead}};
    for (const CSize corner : corners)
        figure.polygon.push_back(anchors.points[0] + corner);
}

void BuildSpan(Figure& figure, const Anchors& anchors)
{
    figure.box = BoxBetween({anchors.points[0].x, figure.bounds.top}, {anchors.points[1].x, figure.bounds.bottom});
    figure.body = figure.box.IsRectEmpty() ? Figure::Body::None : Figure::Body::Band;
}
