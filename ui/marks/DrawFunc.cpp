#include "ui/marks/DrawFunc.h"

#include "platform/drawing/Scoped.h"

void CDrawFunc::DrawArtLine(CDC& dc, CPoint from, CPoint to, BYTE pattern, COLORREF color, COLORREF backColor)
{
    const CSize way = to - from;
    const CSize step((way.cx > 0) - (way.cx < 0), (way.cy > 0) - (way.cy < 0));
    const int length = std::max(std::abs(way.cx), std::abs(way.cy));
    if (pattern == DOTTED && length > 0) {
        const CRect line = CRect(from, CSize(1, 1)) | CRect(to - step, CSize(1, 1));
        dc.FillSolidRect(line, backColor);
        return dc.FillRect(line, CBrush::Halftone(color));
    }
    for (int pixel = 0; pixel < length; ++pixel, from += step)
        dc.SetPixel(from, pattern & (0x80 >> pixel % 8) ? color : backColor);
}

// Draws the head and the shaft of the arrow row by row, in whole pixels, so that it is sharp even in the smallest size.
void CDrawFunc::DrawArrow(CDC& dc, ArrowDirection direction, COLORREF color, const CRect& place)
{
    const int wing = (place.Width() - 1) / 2;
    const int height = std::min(2 * wing + 3, place.Height());
    const CRect arrow = place.Centered({2 * wing + 1, height});
    for (int row = 0; row < height; ++row) {
        const int half = row <= wing ? row : wing / 3;
        const int y = direction == ArrowDirection::Up ? arrow.top + row : arrow.bottom - 1 - row;
        dc.FillSolidRect(arrow.left + wing - half, y, 2 * half + 1, 1, color);
    }
}

void CDrawFunc::DrawEven(CDC& dc, COLORREF color, const CRect& place)
{
    const int thickness = std::max(place.Width() / 6, 1);
    const CRect mark = place.Centered({place.Width() - 1, 4 * thickness});
    dc.FillSolidRect(mark.left, mark.top, mark.Width(), thickness, color);
    dc.FillSolidRect(mark.left, mark.bottom - thickness, mark.Width(), thickness, color);
}

void CDrawFunc::DrawTriangle(CDC& dc, ArrowDirection direction, COLORREF color, const CRect& place)
{
    const int wing = (std::min(place.Width(), place.Height()) - 1) / 2;
    const CRect triangle = place.Centered({2 * wing + 1, 2 * wing});
    for (int row = 0; row < triangle.Height(); ++row) {
        const int half = (row + 1) / 2;
        const int y = direction == ArrowDirection::Up ? triangle.top + row : triangle.bottom - 1 - row;
        dc.FillSolidRect(triangle.left + wing - half, y, 2 * half + 1, 1, color);
    }
}

void CDrawFunc::DrawAdumbrate(CDC& dc, const CRect& rect, COLORREF shade)
{
    dc.FillSolidRect(rect, shade);
}

void CDrawFunc::DrawTextICON(CDC& dc, const CRect& rect, std::string_view text, COLORREF ink, COLORREF ground)
{
    const CColorText color(dc, ink);
    const CBkMode mode(dc, TRANSPARENT);
    dc.FillSolidRect(rect, ground);
    dc.DrawText(text, rect, DT_SINGLELINE | DT_CENTER | DT_VCENTER | DT_NOPREFIX);
}

int CDrawFunc::MapMinuteX(int time, int open, int close, const CRect& rect)
{
    if (close <= open)
        return rect.left;
    const std::int64_t passed = std::clamp(time, open, close) - open;
    return rect.left + static_cast<int>(passed * rect.Width() / (close - open));
}

double CDrawFunc::GetDistance(CPoint point, CPoint from, CPoint to)
{
    const double dx = to.x - from.x, dy = to.y - from.y;
    const CSize offset = point - from;
    const double along = std::clamp((offset.cx * dx + offset.cy * dy) / std::max(dx * dx + dy * dy, 1.0), 0.0, 1.0);
    return std::hypot(offset.cx - along * dx, offset.cy - along * dy);
}

void CBar::DrawBar(CDC& dc, const CRect& rect, double maximum, double value, COLORREF color, From from)
{
    if (!(maximum > 0 && value > 0))
        return;
    const int width = static_cast<int>(std::ceil(rect.Width() * std::min(value / maximum, 1.0)));
    dc.FillSolidRect(from == From::Left ? rect.left : rect.right - width, rect.top, width, rect.Height(), color);
}
