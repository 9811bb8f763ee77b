// CDC: lines and shapes, drawn with the selected pen and brush.
#include "platform/drawing/DC.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/internal/Canvas.h"

#include <numbers>

namespace {

constexpr std::size_t MOST_SMOOTHED_POINTS = 1000;

CCanvas::Mode ModeOf(int rop2)
{
    switch (rop2) {
    case R2_NOT: return QPainter::RasterOp_NotDestination;
    case R2_XORPEN: return QPainter::RasterOp_SourceXorDestination;
    case R2_NOTXORPEN: return QPainter::RasterOp_NotSourceXorDestination;
    default: return CCanvas::OVER;
    }
}

// Lengths of a pen's dashes and gaps, in widths of the pen; empty for a solid pen.
QList<qreal> DashesOf(const CPen& pen)
{
    switch (pen.GetStyle()) {
    case PS_DOT: return {1, 1};
    case PS_SHORTDASH: return {2, 2};
    case PS_DASH: return {6, 3};
    case PS_DASHDOT: return {6, 3, 2, 3};
    case PS_DASHDOTDOT: return {6, 2, 2, 2, 2, 2};
    default: return {};
    }
}

bool IsSolid(const CPen& pen)
{
    return pen.GetStyle() == PS_SOLID || pen.GetStyle() == PS_INSIDEFRAME;
}

QPen ToQPen(const CPen& pen)
{
    if (pen.GetStyle() == PS_NULL)
        return Qt::NoPen;
    QPen result(ToQColor(pen.GetColor()), std::max(pen.GetWidth(), 0), Qt::SolidLine, Qt::SquareCap, Qt::MiterJoin);
    if (!IsSolid(pen))
        result.setDashPattern(DashesOf(pen));
    if (!IsSolid(pen) || pen.HasFlatEnds())
        result.setCapStyle(Qt::FlatCap);
    else if (pen.GetWidth() > 2)
        result.setCapStyle(Qt::RoundCap);
    return result;
}

QPolygon ToPolygon(std::span<const CPoint> points)
{
    QPolygon polygon(static_cast<qsizetype>(points.size()));
    std::ranges::transform(points, polygon.begin(), [](CPoint point) { return ToQt(point); });
    return polygon;
}

// The rectangle for an outline drawn by Qt, which would end one pixel further right and down than a CRect.
QRect OutlineOf(CRect rect)
{
    rect.NormalizeRect();
    return ToQt(rect).adjusted(0, 0, -1, -1);
}

// Start and length of an arc in sixteenths of a degree, as Qt wants them.
std::pair<int, int> ArcAngles(const CRect& bounds, CPoint start, CPoint end)
{
    constexpr int fullTurn = 360 * 16;
    const auto angle = [&](CPoint point) {
        const CSize ray = point - bounds.CenterPoint();
        const double radians = std::atan2(-1.0 * ray.cy * bounds.Width(), 1.0 * ray.cx * bounds.Height());
        return qRound(radians / (2 * std::numbers::pi) * fullTurn);
    };
    const int length = angle(end) - angle(start);
    return {angle(start), length > 0 ? length : length + fullTurn};
}

// DrawWithTools calls `draw` with a QPainter that has the device context's pen, brush and modes.
template <class Draw>
void DrawWithTools(CCanvas& canvas, const Draw& draw)
{
    const DCState& state = canvas.m_state;
    QPainter* const painter = canvas.Begin(ModeOf(state.rop2));
    if (!painter)
        return;
    painter->setPen(ToQPen(state.pen));
    painter->setBrush(ToQBrush(state.brush));
    const bool isSmoothed = state.smoothing && state.rop2 == R2_COPYPEN;
    if (!isSmoothed && !canvas.GetSurface()->IsFine())
        return draw(*painter);

    painter->save();
    painter->setRenderHint(QPainter::Antialiasing, isSmoothed);
    if (state.pen.GetWidth() != 2)
        // moves lines by half a pixel, to the middle of the pixels; lines of width 2 already cover whole ones
        painter->translate(0.5, 0.5);
    draw(*painter);
    painter->restore();
}

void DrawJoined(QPainter& painter, const QPolygon& points)
{
    QPen pen = painter.pen();
    pen.setJoinStyle(Qt::RoundJoin);
    painter.setPen(pen);
    painter.drawPolyline(points);
}

// Draws the segments of a wide line one by one, many times faster than a whole polyline. Their square ends fill the
// joints; round ends would be as slow as the polyline.
void DrawAsSegments(QPainter& painter, std::span<const CPoint> points)
{
    QPen pen = painter.pen();
    pen.setCapStyle(Qt::SquareCap);
    painter.setPen(pen);
    std::vector<QLine> segments(points.size() - 1);
    for (std::size_t i = 0; i < segments.size(); ++i)
        segments[i] = {ToQt(points[i]), ToQt(points[i + 1])};
    painter.drawLines(segments.data(), static_cast<int>(segments.size()));
}

// Draws a smoothed line as one box for each segment. Qt would take many times as long for the whole line. Its result
// also depends on the clipping, so a chart that repaints only a strip would show a seam.
void DrawAsBoxes(QPainter& painter, std::span<const CPoint> points)
{
    const double halfWidth = painter.pen().widthF() / 2;
    painter.setBrush(painter.pen().color());
    painter.setPen(Qt::NoPen);
    for (std::size_t i = 1; i < points.size(); ++i) {
        const QPointF from = ToQt(points[i - 1]), to = ToQt(points[i]);
        const double length = std::hypot(to.x() - from.x(), to.y() - from.y());
        if (length == 0)
            continue;
        // Each box reaches beyond both ends of its segment by half the line's width, so that the joints have no gaps.
        const QPointF along = (to - from) * (halfWidth / length), across(-along.y(), along.x());
        const QPointF box[] = {from - along + across, to + along + across, to + along - across, from - along - across};
        painter.drawConvexPolygon(box, static_cast<int>(std::size(box)));
    }
}

// The end of a thin line that is drawn from `from` to `to`: one pixel earlier, since lines exclude their last pixel.
CPoint OneStepBefore(CPoint from, CPoint to)
{
    const double dx = to.x - from.x;
    const double dy = to.y - from.y;
    const double steps = std::max(std::abs(dx), std::abs(dy));
    return to - CSize(qRound(dx / steps), qRound(dy / steps));
}

}  // namespace

CPoint CDC::MoveTo(CPoint point)
{
    return std::exchange(m_canvas->m_state.position, point);
}

void CDC::LineTo(CPoint point)
{
    DrawLine(MoveTo(point), point);
}

void CDC::DrawLine(CPoint from, CPoint to)
{
    if (from == to)
        return;
    const CPen& pen = GetPen();
    const bool isThin = pen.GetWidth() <= 1 && !m_canvas->IsScaled();
    const CPoint last = isThin ? OneStepBefore(from, to) : to;
    if (isThin && IsSolid(pen) && (from.x == to.x || from.y == to.y)) {
        CRect pixels(from, last);
        pixels.NormalizeRect();
        pixels.InflateRect(0, 0, 1, 1);
        return m_canvas->Fill(pixels, CBrush(pen.GetColor()), ModeOf(GetROP2()));
    }
    DrawWithTools(*m_canvas, [&](QPainter& painter) { painter.drawLine(ToQt(from), ToQt(IsSolid(pen) ? last : to)); });
}

void CDC::Polyline(std::span<const CPoint> points)
{
    if (points.size() < 2)
        return;
    // Only solid lines that don't invert are split: segments would invert their joints twice, and restart their dashes.
    const bool canSplit = IsSolid(GetPen()) && GetROP2() == R2_COPYPEN;
    const bool isWide = GetPen().GetWidth() > 1;
    DrawWithTools(*m_canvas, [&](QPainter& painter) {
        if (canSplit && isWide && m_canvas->m_state.smoothing && m_canvas->GetSurface()->HasPixels())
            DrawAsBoxes(painter, points);
        else if (canSplit && (isWide || m_canvas->GetSurface()->IsFine()))
            DrawAsSegments(painter, points);
        else
            DrawJoined(painter, ToPolygon(points));
    });
}

void CDC::Polyline(const CPoint* points, int count)
{
    Polyline(std::span(points, std::max(count, 0)));
}

void CDC::Arc(const CRect& bounds, CPoint start, CPoint end)
{
    const std::pair<int, int> angles = ArcAngles(bounds, start, end);
    DrawWithTools(*m_canvas,
                  [&](QPainter& painter) { painter.drawArc(OutlineOf(bounds), angles.first, angles.second); });
}

void CDC::DrawCurve(std::span<const CPoint> points)
{
    const ScopedSmoothing smoothing(*this, points.size() <= MOST_SMOOTHED_POINTS);
    Polyline(points);
}

void CDC::DrawStroke(std::span<const FinePoint> points, COLORREF color, double width)
{
    QPainter* const painter = m_canvas->Begin();
    if (!painter)
        return;
    QPolygonF line;
    for (const FinePoint& point : points)
        line << QPointF(point.x, point.y);
    painter->setPen(QPen(ToQColor(color), width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    const bool isSmooth = painter->testRenderHint(QPainter::Antialiasing);
    painter->setRenderHint(QPainter::Antialiasing);
    painter->drawPolyline(line);
    painter->setRenderHint(QPainter::Antialiasing, isSmooth);
}

void CDC::Rectangle(const CRect& rect)
{
    if (rect.Width() == 0 || rect.Height() == 0)
        return;
    DrawWithTools(*m_canvas, [&](QPainter& painter) {
        painter.drawRect(QRectF(OutlineOf(rect)));
        if (GetBrush().GetKind() == CBrush::Kind::Solid && GetROP2() == R2_COPYPEN)
            m_canvas->CoverTexts(rect);
    });
}

void CDC::Ellipse(const CRect& bounds)
{
    DrawWithTools(*m_canvas, [&](QPainter& painter) { painter.drawEllipse(OutlineOf(bounds)); });
}

void CDC::Polygon(std::span<const CPoint> points)
{
    DrawWithTools(*m_canvas, [&](QPainter& painter) { painter.drawPolygon(ToPolygon(points)); });
}

void CDC::Polygon(const CPoint* points, int count)
{
    Polygon(std::span(points, std::max(count, 0)));
}
