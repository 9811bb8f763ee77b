/*
 * Paints a finished ChartPicture, finds out whether a position is on one of its curves, and works
 * out which rectangles differ between two pictures. CPainter draws in layers from back to front
 * and skips what lies outside the clip box. FindStops decides which values a line passes through,
 * and both painting and HasLineAt rely on it, so a hit matches the visible line. SetCurves must
 * fill a picture before FindChangedRects gets it as the older one, because the comparison reads
 * the curve ends saved there.
 */
#include "panes/tick/chart/ChartPicture.h"

#include "platform/drawing/Scoped.h"
#include "ui/marks/DrawFunc.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr BYTE REFERENCE_DASHES = 0b11001100;
constexpr int TICK_LENGTH = 5;
constexpr int TAIL = 3;     // pixels by which a line goes on after its last close
constexpr int REACH = 10;   // how far, in pixels, a curve's line or bar may extend to the left and right of its point
constexpr int SHADE = 150;  // opacity, up to 255, of a mark's background: the price line can still be seen through it

bool IsBars(const Curve& curve)
{
    return curve.shape == Curve::Bars || curve.shape == Curve::SignBars;
}

// Finds the values that a curve's line passes through at one point, in the order in which they are drawn.
void FindStops(std::vector<double>& stops, const Curve& curve, std::size_t index)
{
    const CurvePoint& point = curve.points[index];
    // The first and last point are drawn in full. So when a point is added, the one that was last
    // before it changes its look too, and ChangedStrip has to allow for that.
    const bool isEnd = index == 0 || index + 1 == curve.points.size();
    // A point is reduced to the value that stands out from the point before it. After a high of
    // 104 and a low of 99, a point from 101 to 106 becomes 106, and one from 100 to 103 becomes
    // its close.
    const bool reachesUp = index > 0 && point.high > curve.points[index - 1].high;
    const bool reachesDown = index > 0 && point.low < curve.points[index - 1].low;
    if (curve.shape == Curve::Closes)
        stops = {point.close};
    else if (curve.shape == Curve::Columns || isEnd || (reachesUp && reachesDown))
        stops = {point.open, point.high, point.low, point.close};
    else
        stops = {reachesUp ? point.high : reachesDown ? point.low : point.close};
}

// Finds the points of a curve that lie between `left` and `right`, and one more on either side.
std::pair<std::size_t, std::size_t> FindPoints(const Curve& curve, const ChartPlan& plan, int left, int right)
{
    const auto indexAt = [&](int x) -> std::size_t {
        const auto xOf = [&](const CurvePoint& point) { return plan.places.ToX(point.place); };
        return std::ranges::lower_bound(curve.points, x, {}, xOf) - curve.points.begin();
    };
    // The result is a half-open range of indexes. Raising the first index to at least 1 before
    // subtracting keeps the unsigned number from wrapping around, and an empty curve gives 0 and
    // 0.
    return {std::max<std::size_t>(indexAt(left), 1) - 1, std::min(indexAt(right) + 1, curve.points.size())};
}

// Made for one drawing: it keeps references to the picture, settings and colors, and reads the
// clip box once at the start.
class CPainter {
public:
    CPainter(CDC& dc, const ChartPicture& picture, const CTickModeData& settings, const CColorSet& colors)
        : m_dc(dc)
        , m_picture(picture)
        , m_plan(picture.plan)
        , m_settings(settings)
        , m_font(GetLabelFont(settings))
        , m_colors(colors)
    {
        dc.GetClipBox(&m_clip);
    }

    void Draw()
    {
        // The order of the calls is the order of the layers, and this opaque fill has to be the
        // first.
        m_dc.FillSolidRect(m_plan.frame, ColorOf(Color::ChartBG));
        DrawMarks({ChartMark::Watermark});
        DrawTimeAxis();
        for (const AreaPlan& area : m_plan.areas)
            DrawValueAxis(area);
        DrawAreaBorders();
        DrawMarks({ChartMark::Line, ChartMark::Star});
        // Has to come after the grid and the price lines, which it removes behind the texts, and
        // before the curves, which it would erase.
        ClearBehindTexts();
        for (const Curve& curve : m_picture.curves)
            DrawCurve(curve);
        DrawMarks({ChartMark::Title, ChartMark::Tag, ChartMark::Figure, ChartMark::ArrowUp, ChartMark::ArrowDown});
    }

private:
    COLORREF ColorOf(int number) const { return m_colors.GetColor(number); }
    bool IsOverlaid(const AreaPlan& area) const
    {
        // Compares addresses, so the argument must be the element of the plan itself and not a
        // copy.
        return m_plan.isVolumeOverlaid && &area == &m_plan.areas[ChartArea::Volume];
    }

    void DrawDotted(CPoint from, CPoint to, BYTE pattern, int color);
    void DrawLabel(CPoint topLeft, const AxisLabel& label);
    void DrawTimeAxis();
    void DrawValueAxis(const AreaPlan& area);
    void DrawAreaBorders();
    void DrawMarks(std::initializer_list<ChartMark::Kind> kinds);
    void DrawMark(const ChartMark& mark);
    void ClearBehindTexts();
    void DrawCurve(const Curve& curve);
    void DrawBars(const Curve& curve, std::size_t first, std::size_t end);
    void DrawLine(const Curve& curve, std::size_t first, std::size_t end);
    int SegmentColor(const Curve& curve, std::size_t index) const;

    CDC& m_dc;
    const ChartPicture& m_picture;
    const ChartPlan& m_plan;
    const CTickModeData& m_settings;
    const CFontRef& m_font;
    const CColorSet& m_colors;
    CRect m_clip;
};

void CPainter::DrawDotted(CPoint from, CPoint to, BYTE pattern, int color)
{
    // The rectangle is one pixel larger than the line, since a horizontal or vertical line would
    // otherwise give an empty one, which is never visible.
    if (m_dc.RectVisible({from.x, from.y, to.x + 1, to.y + 1}))
        CDrawFunc::DrawArtLine(m_dc, from, to, pattern, ColorOf(color), ColorOf(Color::ChartBG));
}

void CPainter::DrawLabel(CPoint topLeft, const AxisLabel& label)
{
    CRect box(topLeft, m_font.CalcTextSize(label.text));
    // One more pixel on the left and right, so that the background of a label does not end right
    // at its text.
    box.InflateRect(1, 0);
    if (!m_dc.RectVisible(box))
        return;
    if (label.ground)
        m_dc.FillSolidRect(box, ColorOf(*label.ground));
    m_dc.SetFont(m_font.GetFont());
    m_dc.SetTextColor(ColorOf(label.color));
    m_dc.TextOut(topLeft.x, topLeft.y, label.text);
}

void CPainter::DrawTimeAxis()
{
    const CRect& frame = m_plan.frame;
    for (const AxisLabel& label : m_plan.timeLabels) {
        // Ends one pixel inside the frame, to leave its border intact.
        DrawDotted({label.at, frame.top + 1}, {label.at, frame.bottom - 1}, CDrawFunc::DOTTED, Color::ChartGrid);
        m_dc.FillSolidRect(label.at, frame.bottom, 1, TICK_LENGTH, ColorOf(Color::ChartTimeLabel));
        DrawLabel({label.textLeft, frame.bottom + TICK_LENGTH}, label);
    }
}

// Draws the grid lines and labels of an area. If volumes are drawn over the prices, their labels are inside the chart,
// at the right.
void CPainter::DrawValueAxis(const AreaPlan& area)
{
    const int right = IsOverlaid(area) ? area.rect.right - TAIL : m_plan.GetLabelRight();
    for (const AxisLabel& label : area.labels) {
        if (label.hasGridLine)
            DrawDotted({area.rect.left + 1, label.at}, {area.rect.right - 1, label.at}, CDrawFunc::DOTTED,
                       Color::ChartGrid);
        // Labels outside the chart end at `right`. If the clip box starts beyond that, their texts
        // need not even be measured.
        if (IsOverlaid(area) || m_clip.left <= right)
            DrawLabel({right - m_font.CalcTextSize(label.text).cx, label.at - m_font.GetHeight() / 2}, label);
    }
}

void CPainter::DrawAreaBorders()
{
    if (const std::optional<int> y = m_plan.referenceY)
        DrawDotted({m_plan.frame.left + 1, *y}, {m_plan.frame.right - 1, *y}, REFERENCE_DASHES, Color::PreCloseLine);
    for (const int index : {ChartArea::Price, ChartArea::Volume, ChartArea::Indicator}) {
        // Volumes drawn over the prices have no frame of their own.
        if (const AreaPlan& area = m_plan.areas[index]; area.IsShown() && !IsOverlaid(area))
            m_dc.FrameSolidRect(area.rect, ColorOf(Color::ChartBorder));
    }
}

void CPainter::DrawMarks(std::initializer_list<ChartMark::Kind> kinds)
{
    // Marks are drawn in the order of the picture's list; the order of `kinds` has no effect.
    for (const ChartMark& mark : m_picture.marks) {
        if (std::ranges::count(kinds, mark.kind) > 0 && m_dc.RectVisible(mark.rect))
            DrawMark(mark);
    }
}

void CPainter::DrawMark(const ChartMark& mark)
{
    const COLORREF color = ColorOf(mark.color);
    switch (mark.kind) {
    case ChartMark::Line: return m_dc.FillSolidRect(mark.rect, color);
    case ChartMark::ArrowUp: return CDrawFunc::DrawArrow(m_dc, ArrowDirection::Up, color, mark.rect);
    case ChartMark::ArrowDown: return CDrawFunc::DrawArrow(m_dc, ArrowDirection::Down, color, mark.rect);
    // These two kinds get a translucent background and then go on to the text below, while lines
    // and arrows have returned by now.
    case ChartMark::Title:
    case ChartMark::Tag: m_dc.FillAlphaRect(mark.rect, ColorOf(Color::ChartBG), SHADE); break;
    default: break;
    }
    m_dc.SetFont(GetMarkFont(m_settings, mark.kind).GetFont());
    m_dc.SetTextColor(color);
    // DT_NOPREFIX keeps an & in a name as it is; DrawText would otherwise take it for the mark of
    // an underlined letter.
    m_dc.DrawText(mark.text, mark.rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX);
}

// Clears the background of texts, so that no grid line runs through them. Curves are drawn afterwards.
void CPainter::ClearBehindTexts()
{
    for (const ChartMark& mark : m_picture.marks) {
        if (mark.kind == ChartMark::Figure || mark.kind == ChartMark::Title || mark.kind == ChartMark::Tag)
            m_dc.FillSolidRect(mark.rect, ColorOf(Color::ChartBG));
    }
}

// Draws the part of a curve that lies in the clip box, and one more point on either side: the edges of a repainted
// strip would otherwise look different.
void CPainter::DrawCurve(const Curve& curve)
{
    const AreaPlan& area = m_plan.areas[curve.area];
    CRect bounds = area.rect;
    // Makes room above and below for the width of the line, so that it is not cut where it runs
    // along the edge of its area.
    bounds.InflateRect(0, curve.width);
    if (!area.IsShown() || !m_dc.RectVisible(bounds) || (curve.area == ChartArea::Price && !m_plan.referenceY))
        return;
    // The clip box is widened because the line or bar of a point just outside it may reach in.
    const auto [first, end] = FindPoints(curve, m_plan, m_clip.left - REACH, m_clip.right + REACH);

    const ScopedClip clip(m_dc, bounds);
    // Bars cope with an empty range, but DrawLine reads its first point at once and needs at least
    // one.
    if (IsBars(curve))
        DrawBars(curve, first, end);
    else if (first < end)
        DrawLine(curve, first, end);
}

void CPainter::DrawBars(const Curve& curve, std::size_t first, std::size_t end)
{
    const AreaPlan& area = m_plan.areas[curve.area];
    const int zero = area.ClampedY(0);
    for (std::size_t index = first; index < end; ++index) {
        const CurvePoint& bar = curve.points[index];
        // Has to be skipped, since the code below gives a bar at least one pixel.
        if (bar.close == 0)
            continue;
        const int left = m_plan.places.ToX(bar.place) - m_plan.barWidth / 2;
        const int y = area.ClampedY(bar.close);
        const int color = curve.shape == Curve::Bars ? curve.color
                          : bar.close > 0            ? Color::ChartPriceUp
                                                     : Color::ChartPriceDown;
        // Bars start beside the zero line and are at least one pixel high. With zero at y = 100, a
        // tiny positive value fills the row 99 and a tiny negative one the row 101; a negative bar
        // down to 110 fills 101 to 110.
        const auto [top, bottom] =
            bar.close > 0 ? std::pair(std::min(y, zero - 1), zero) : std::pair(zero + 1, std::max(y, zero + 1) + 1);
        m_dc.FillSolidRect({left, top, left + m_plan.barWidth, bottom}, ColorOf(color));
    }
}

int CPainter::SegmentColor(const Curve& curve, std::size_t index) const
{
    // The first point has nothing to be compared with and gets the curve's own color, as does a
    // point whose close equals the one before.
    const double move =
        curve.isColoredByMove && index > 0 ? curve.points[index].close - curve.points[index - 1].close : 0;
    return move > 0 ? Color::ChartPriceUp : move < 0 ? Color::ChartPriceDown : curve.color;
}

void CPainter::DrawLine(const Curve& curve, std::size_t first, std::size_t end)
{
    const AreaPlan& area = m_plan.areas[curve.area];
    // Columns are drawn without smoothing.
    const ScopedSmoothing smoothing(m_dc, curve.shape != Curve::Columns);
    std::vector<CPoint> run;
    int color = SegmentColor(curve, first);
    // Leaves out a point that falls on the same pixel as the last one, which is common when many
    // trades share a place.
    const auto lineTo = [&](CPoint point) {
        if (run.empty() || run.back() != point)
            run.push_back(point);
    };
    // Draws what has been collected and starts the next run at its last point, so that lines of
    // different colors join without a gap. The run must not be empty here.
    const auto finishRun = [&] {
        m_dc.SetPen({PS_SOLID, curve.width, ColorOf(color)});
        m_dc.Polyline(run);
        run = {run.back()};
    };

    // Adds a level line from the left edge to the first point at the height of the reference. It
    // needs referenceY, and is left out if drawing starts further on in the curve.
    if (first == 0 && curve.startsAtReference) {
        lineTo({area.rect.left, *m_plan.referenceY});
        lineTo({m_plan.places.ToX(curve.points.front().place), *m_plan.referenceY});
    }
    std::vector<double> stops;
    for (std::size_t index = first; index < end; ++index) {
        // The color changes before the new point is added, so the piece that leads to a point has
        // that point's color. At the first index both colors are equal, so no empty run is drawn.
        if (const int next = SegmentColor(curve, index); next != color) {
            finishRun();
            color = next;
        }
        FindStops(stops, curve, index);
        for (const double value : stops)
            lineTo({m_plan.places.ToX(curve.points[index].place), area.ClampedY(value)});
    }
    // The short tail belongs to the end of the curve, not to the end of a repainted strip.
    if (end == curve.points.size())
        lineTo(run.back() + CSize(TAIL, 0));
    finishRun();
}

// What to repaint of a curve. A new point also changes the line to the point before it.
CRect ChangedStrip(const ChartPicture::CurveEnd& before, const Curve& after, const ChartPlan& plan)
{
    CRect strip = plan.areas[after.area].rect;
    // Within one edition, the points before `before.first` are taken as unchanged, and the rest is
    // compared one by one. Another edition repaints the whole width of the area.
    if (before.edition == after.edition) {
        const std::span<const CurvePoint> end = std::span(after.points).subspan(before.first);
        const auto [oldPoint, newPoint] = std::ranges::mismatch(before.points, end);
        if (oldPoint == before.points.end() && newPoint == end.end())
            return {};
        const bool hasNewLast = oldPoint == before.points.end() || newPoint == end.end();
        // Index of the last point that still looks the same. If points up to 12 were known and 13
        // is new, this is 13 - 2 = 11, because 12 is no longer the end. If 12 itself changed, it
        // is 12 - 1 = 11.
        const auto untouched = static_cast<int>(before.first + (newPoint - end.begin())) - (hasNewLast ? 2 : 1);
        if (untouched >= 0)
            strip.left = plan.places.ToX(after.points[untouched].place);
        // If points were taken away, the old line reached further than the new one, so the strip
        // then keeps the right edge of the area.
        if (end.size() >= before.points.size())
            strip.right = plan.places.ToX(end.back().place) + TAIL;
    }
    // Bars and thick lines reach beyond their points, hence the margin on all sides.
    strip.InflateRect(after.width + plan.barWidth, after.width);
    return strip;
}

}  // namespace

void ChartPicture::SetCurves(std::span<const Curve> ofDay)
{
    curves = ofDay;
    // Copies the points that may still change, from `finalPoints` on. ChangedStrip compares these
    // copies with the curve of the next picture.
    curveEnds.clear();
    for (const Curve& curve : curves)
        curveEnds.push_back(
            {curve.edition, curve.finalPoints, {curve.points.begin() + curve.finalPoints, curve.points.end()}});
}

bool ChartPicture::HasLineAt(const Curve& curve, CPoint point) const
{
    constexpr int NEAR = 2;

    const auto [first, end] = FindPoints(curve, plan, point.x - NEAR, point.x + NEAR);
    std::vector<double> stops;
    std::vector<CPoint> line;
    for (std::size_t index = first; index < end; ++index) {
        FindStops(stops, curve, index);
        for (const double value : stops)
            line.emplace_back(plan.places.ToX(curve.points[index].place), plan.areas[curve.area].ClampedY(value));
    }
    // Measures the distance to the piece between two stops, so a position in the middle of a long
    // line counts as well.
    const auto isNear = [&](CPoint from, CPoint to) { return CDrawFunc::GetDistance(point, from, to) <= NEAR; };
    // Tests the pairs of neighbouring stops; with fewer than two stops the answer is false.
    return std::ranges::adjacent_find(line, isNear) != line.end();
}

void DrawChartPicture(CDC& dc, const ChartPicture& picture, const CTickModeData& settings, const CColorSet& colors)
{
    // Gives the device context back with its former state, whatever fonts, pens and colors were
    // set in between.
    const ScopedState state(dc);
    if (!picture.plan.frame.IsRectEmpty())
        CPainter(dc, picture, settings, colors).Draw();
}

std::vector<CRect> FindChangedRects(const ChartPicture& before, const ChartPicture& after, const CRect& client)
{
    const ChartPlan& plan = after.plan;
    const bool keepsPlaces = plan.frame == before.plan.frame && plan.places == before.plan.places
                             && plan.timeLabels == before.plan.timeLabels;
    // If times or prices have moved, all that was drawn may be elsewhere. Equal numbers of curves
    // are also needed to compare them pair by pair further down.
    if (!keepsPlaces || plan.areas[ChartArea::Price] != before.plan.areas[ChartArea::Price]
        || before.curves.size() != after.curves.size())
        return {client};

    std::vector<CRect> rects;
    for (int index = 0; index < ChartArea::Count; ++index) {
        if (plan.areas[index] == before.plan.areas[index])
            continue;
        // The rectangle is higher than the area, because the area's lowest label reaches below it.
        const CRect area = plan.areas[index].rect | before.plan.areas[index].rect;
        // Spans the full width of the client area, since labels also stand outside the frame.
        rects.emplace_back(client.left, area.top, client.right, area.bottom + plan.timeRow.Height());
    }
    for (std::size_t index = 0; index < after.curves.size(); ++index)
        rects.push_back(ChangedStrip(before.curveEnds[index], after.curves[index], plan));
    // Looks both ways: marks that are gone must be erased and new ones drawn. A mark that moved
    // adds both its old and its new rectangle.
    for (const auto& [these, those] : {std::pair(&before, &after), std::pair(&after, &before)}) {
        for (const ChartMark& mark : these->marks) {
            if (std::ranges::count(those->marks, mark) == 0)
                rects.push_back(mark.rect);
        }
    }
    // Curves without a change came back as empty rectangles. If no others are left, the result is
    // empty and there is nothing to repaint.
    std::erase_if(rects, [](const CRect& rect) { return rect.IsRectEmpty(); });
    return rects;
}
