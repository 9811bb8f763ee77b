/*
 * Collects the shapes of one drawing in pixels, paints them and tells whether a click hits them.
 * The Add methods clip each line to the bounds before storing it, so the bounds must be set first.
 * Draw and HitTest then read the same lines, half circles, polygon and box, so that what is seen
 * is also what can be hit. Draw paints in layers: body, half circles, polygon, lines, hidden
 * rectangles, labels.
 */
#include "panekit/tools/drawings/Figure.h"

#include "panekit/tools/drawings/NoteText.h"
#include "platform/drawing/Scoped.h"
#include "ui/marks/DrawFunc.h"

namespace {

constexpr double HALF_PIXEL = 0.5;
constexpr double ENDLESS = std::numeric_limits<double>::infinity();
constexpr int BAND_ALPHA = 70;

// Adds the line from origin + first * direction to origin + last * direction, clipped to the figure's bounds.
void AddClipped(Figure& figure, FinePoint origin, FinePoint direction, double first, double last, Figure::Stroke stroke)
{
    // Narrows first and last to the part of the line within one pair of bounds. With start 10,
    // step 5 and bounds 0 to 100 the limits are -2 and 18, so a ray from 0 keeps 0 to 18. A
    // negative step swaps the limits, hence min and max.
    const auto narrow = [&](double start, double step, int low, int high) {
        // A line parallel to these bounds is wholly inside or outside, and dividing by its step of
        // 0 must be avoided.
        if (step == 0)
            return start >= low && start <= high;
        const double atLow = (low - start) / step, atHigh = (high - start) / step;
        first = std::max(first, std::min(atLow, atHigh));
        last = std::min(last, std::max(atLow, atHigh));
        return first <= last;
    };
    const CRect& bounds = figure.bounds;
    // A direction of zero would leave the limits of an endless line infinite. It also means that a
    // segment between two equal points adds nothing.
    if ((direction.x == 0 && direction.y == 0) || !narrow(origin.x, direction.x, bounds.left, bounds.right)
        || !narrow(origin.y, direction.y, bounds.top, bounds.bottom))
        return;

    const auto pointAt = [&](double along) {
        return CPoint(static_cast<int>(std::lround(origin.x + along * direction.x)),
                      static_cast<int>(std::lround(origin.y + along * direction.y)));
    };
    figure.lines.push_back({pointAt(first), pointAt(last), stroke});
}

FinePoint Fine(CPoint point)
{
    return {1.0 * point.x, 1.0 * point.y};
}

double DistanceTo(const Figure::Line& line, CPoint point)
{
    return CDrawFunc::GetDistance(point, line.from, line.to);
}

double DistanceTo(const Figure::HalfCircle& arc, CPoint point)
{
    const CSize offset = point - arc.center;
    // The scalar product is negative on the side that isn't drawn. With side (0, -1) and radius 5,
    // offset (3, -4) has distance 0, but (3, 4) is infinitely far away.
    const bool isOnItsSide = offset.cx * arc.side.cx + offset.cy * arc.side.cy >= 0;
    return isOnItsSide ? std::abs(std::hypot(offset.cx, offset.cy) - arc.radius) : ENDLESS;
}

bool IsInPolygon(std::span<const CPoint> corners, CPoint point)
{
    // Counts the edges to the right of the point: an odd number means inside. An empty polygon
    // contains nothing.
    bool inside = false;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const CPoint a = corners[i], b = corners[(i + 1) % corners.size()];
        if (DistanceTo(Figure::Line{a, b}, point) <= HALF_PIXEL)
            return true;
        // The first test excludes level edges, so the division is never by 0, and it counts a
        // corner shared by two edges correctly.
        if ((a.y > point.y) != (b.y > point.y) && point.x < a.x + 1.0 * (b.x - a.x) * (point.y - a.y) / (b.y - a.y))
            inside = !inside;
    }
    return inside;
}

bool IsInEllipse(const CRect& box, CPoint point)
{
    const CSize offset = point - box.CenterPoint();
    // The half pixel includes the rim and prevents division by 0 in a flat box. In a box 20 wide,
    // an offset of 10 gives 10 / 10.5 and is inside; 11 is outside.
    return std::hypot(offset.cx / (box.Width() / 2.0 + HALF_PIXEL), offset.cy / (box.Height() / 2.0 + HALF_PIXEL)) <= 1;
}

void DrawBody(CDC& dc, const Figure& figure, const Figure::Look& look)
{
    const ScopedSmoothing smoothing(dc, figure.body == Figure::Body::Ellipse);
    dc.SetBrush(CBrush(look.fill));
    switch (figure.body) {
    case Figure::Body::None: break;
    case Figure::Body::Rectangle: dc.Rectangle(figure.box); break;
    case Figure::Body::Ellipse: dc.Ellipse(figure.box); break;
    case Figure::Body::Note: DrawNote(dc, figure.box & figure.bounds, look.note); break;
    case Figure::Body::Band: dc.FillAlphaRect(figure.box, look.pen.GetColor(), BAND_ALPHA); break;
    }
}

void DrawHalfCircle(CDC& dc, const Figure::HalfCircle& arc)
{
    // `side` must have length 1, as it is multiplied by the radius. Side (0, -1) with radius 10
    // gives a start 10 pixels right of the centre and an end 10 pixels left; swapping them would
    // draw the other half.
    const CSize toStart(-arc.side.cy * arc.radius, arc.side.cx * arc.radius);
    // Starting from one pixel makes the box 2 * radius + 1 wide, so the centre pixel is exactly in
    // the middle.
    const CRect bounds = CRect(arc.center, CSize(1, 1)).Inflated(arc.radius, arc.radius);
    dc.Arc(bounds, arc.center + toStart, arc.center - toStart);
}

void DrawShapes(CDC& dc, const Figure& figure, const Figure::Look& look)
{
    const ScopedClip clip(dc, figure.bounds);
    const COLORREF color = look.pen.GetColor();
    dc.SetPen(look.pen);
    DrawBody(dc, figure, look);

    dc.SetSmoothing(true);
    for (const Figure::HalfCircle& arc : figure.halfCircles)
        DrawHalfCircle(dc, arc);
    if (!figure.polygon.empty()) {
        // The polygon is filled with the line colour, not with look.fill, and its outline ignores
        // the user's pen style and width.
        dc.SetPen({PS_SOLID, 1, color});
        dc.SetBrush(CBrush(color));
        dc.Polygon(figure.polygon);
    }

    for (const auto& [from, to, stroke] : figure.lines) {
        dc.SetPen(stroke == Figure::Stroke::Pen ? look.pen : CPen(PS_DOT, 1, color));
        // Smoothing is only for slanted solid lines; level, upright and broken ones stay sharp.
        dc.SetSmoothing(from.x != to.x && from.y != to.y && dc.GetPen().GetStyle() == PS_SOLID);
        dc.DrawLine(from, to);
    }
}

}  // namespace

void Figure::AddSegment(CPoint from, CPoint to, Stroke stroke)
{
    // The direction is the whole way from start to end, so 0 to 1 covers just the segment.
    AddClipped(*this, Fine(from), Fine(to + -from), 0, 1, stroke);
}

void Figure::AddRay(CPoint from, FinePoint direction)
{
    AddClipped(*this, Fine(from), direction, 0, ENDLESS, Stroke::Pen);
}

void Figure::AddEndlessLine(FinePoint through, FinePoint direction, Stroke stroke)
{
    AddClipped(*this, through, direction, -ENDLESS, ENDLESS, stroke);
}

void Figure::AddFrame(CPoint corner, CPoint opposite, Stroke stroke)
{
    // Returns to the first corner to close the frame. Each side is clipped by itself, so a side
    // outside the bounds is left out and the cut isn't closed by a new line.
    const CPoint way[] = {corner, {opposite.x, corner.y}, opposite, {corner.x, opposite.y}, corner};
    for (std::size_t i = 1; i < std::size(way); ++i)
        AddSegment(way[i - 1], way[i], stroke);
}

bool Figure::HitTest(CPoint point) const
{
    // With a reach of 1, a click up to 1.5 pixels away hits.
    const auto isNear = [&](const auto& part) { return DistanceTo(part, point) <= reach + HALF_PIXEL; };
    const bool isInBody = body == Body::Ellipse ? IsInEllipse(box, point) : body != Body::None && box.PtInRect(point);
    return bounds.PtInRect(point)
           && (isInBody || std::ranges::any_of(lines, isNear) || std::ranges::any_of(halfCircles, isNear)
               || IsInPolygon(polygon, point));
}

void Figure::Draw(CDC& dc, const Look& look) const
{
    const ScopedState state(dc);
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextAlign(TA_LEFT | TA_TOP);
    // The clipping ends with this call, so it doesn't limit the hidden rectangles and labels
    // below.
    DrawShapes(dc, *this, look);

    // Must come after the shapes, which it paints over, and before the labels, which would
    // otherwise vanish.
    for (const CRect& rect : hidden)
        dc.FillSolidRect(rect, look.ground);
    dc.SetFont(look.labelFont);
    dc.SetTextColor(look.pen.GetColor());
    dc.SetBkColor(look.ground);
    for (const Label& label : labels) {
        dc.SetBkMode(label.coversGround ? OPAQUE : TRANSPARENT);
        dc.TextOut(label.topLeft.x, label.topLeft.y, label.text);
    }
}

CRect BoxBetween(CPoint corner, CPoint opposite)
{
    // The corners may come in any order: (30, 5) and (10, 20) give left 10, top 5, right 30,
    // bottom 20.
    CRect box(corner, opposite);
    box.NormalizeRect();
    return box;
}
