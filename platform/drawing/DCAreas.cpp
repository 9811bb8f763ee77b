// CDC: filled areas, frames and pictures.
#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"
#include "platform/drawing/internal/Canvas.h"

namespace {

// The four sides of a frame, as rectangles that do not overlap.
std::array<CRect, 4> SidesOf(const CRect& rect, int thickness)
{
    const int top = std::min(rect.top + thickness, rect.bottom);
    const int bottom = std::max(rect.bottom - thickness, top);
    const int left = std::min(rect.left + thickness, rect.right);
    const int right = std::max(rect.right - thickness, left);
    return {CRect(rect.left, rect.top, rect.right, top), CRect(rect.left, top, left, bottom),
            CRect(right, top, rect.right, bottom), CRect(rect.left, bottom, rect.right, rect.bottom)};
}

// CopyTexts: surfaces remember their texts for tests. When a picture is drawn on a surface, the picture's texts are
// added there.
void CopyTexts(CCanvas& to, const CRect& target, std::vector<PaintedText> texts, const CRect& part)
{
    const CSize step = to.ToSurface(target).TopLeft() - part.TopLeft();
    for (PaintedText& text : texts) {
        if (!part.PtInRect(text.rect.CenterPoint()))
            continue;
        text.rect.OffsetRect(step);
        to.AddText(std::move(text));
    }
}

void DrawSurface(CCanvas& to, const CRect& target, CSurface& from, const CRect& part, int alpha)
{
    QPainter* const painter = part.IsRectEmpty() ? nullptr : to.BeginWithin(target, CCanvas::OVER);
    if (!painter)
        return;
    painter->setOpacity(alpha / 255.0);
    const QRect pixels = from.ToPixels(ToQt(part));
    painter->setRenderHint(QPainter::SmoothPixmapTransform,
                           to.GetSurface()->ToPixels(ToQt(target)).size() != pixels.size());
    if (&from == to.GetSurface())
        painter->drawImage(ToQt(target), from.GetImage().copy(pixels));
    else
        painter->drawImage(ToQt(target), from.GetImage(), pixels);
    painter->setOpacity(1);

    if (!CSurface::RecordsTexts())
        return;
    std::vector<PaintedText> texts = from.GetTexts();
    if (from.IsOpaque())
        to.CoverTexts(target);
    CopyTexts(to, target, std::move(texts), part);
}

}  // namespace

void CDC::FillSolidRect(const CRect& rect, COLORREF color)
{
    m_canvas->Fill(rect, CBrush(color));
}

void CDC::FillRect(const CRect& rect, const CBrush* brush)
{
    if (brush)
        m_canvas->Fill(rect, *brush);
}

void CDC::FillAlphaRect(const CRect& rect, COLORREF color, int alpha)
{
    QColor translucent = ToQColor(color);
    translucent.setAlpha(std::clamp(alpha, 0, 255));
    if (QPainter* const painter = m_canvas->BeginWithin(rect))
        painter->fillRect(ToQt(rect), translucent);
}

void CDC::FillGradient(const CRect& rect, COLORREF from, COLORREF to, GradientDirection direction)
{
    QPainter* const painter = m_canvas->BeginWithin(rect);
    if (!painter)
        return;
    const CPoint end =
        direction == GradientDirection::Across ? CPoint(rect.right, rect.top) : CPoint(rect.left, rect.bottom);
    QLinearGradient gradient(ToQt(rect.TopLeft()), ToQt(end));
    gradient.setColorAt(0, ToQColor(from));
    gradient.setColorAt(1, ToQColor(to));
    painter->fillRect(ToQt(rect), gradient);
    m_canvas->CoverTexts(rect);
}

void CDC::FrameSolidRect(const CRect& rect, COLORREF color, int thickness)
{
    for (const CRect& side : SidesOf(rect, thickness))
        FillSolidRect(side, color);
}

void CDC::Draw3dRect(const CRect& rect, COLORREF topLeft, COLORREF bottomRight)
{
    const auto [top, left, right, bottom] = SidesOf(rect, 1);
    FillSolidRect(top, topLeft);
    FillSolidRect(left, topLeft);
    FillSolidRect(right, bottomRight);
    FillSolidRect(bottom, bottomRight);
}

void CDC::DrawEdge(const CRect& rect, UINT /*edge*/, UINT sides)
{
    const std::pair<UINT, CRect> lines[] = {
        {BF_LEFT, {rect.left, rect.top, rect.left + 1, rect.bottom}},
        {BF_TOP, {rect.left, rect.top, rect.right, rect.top + 1}},
        {BF_RIGHT, {rect.right - 1, rect.top, rect.right, rect.bottom}},
        {BF_BOTTOM, {rect.left, rect.bottom - 1, rect.right, rect.bottom}},
    };
    for (const auto& [side, line] : lines)
        if (sides & side)
            FillSolidRect(line, GetTheme().line);
}

void CDC::SetPixel(CPoint point, COLORREF color)
{
    FillSolidRect({point, CSize(1, 1)}, color);
}

COLORREF CDC::GetPixel(CPoint point) const
{
    return CBitmap(m_canvas->GetSharedSurface()).GetPixel(m_canvas->ToSurface(point));
}

void CDC::DrawBitmap(const CBitmap& bitmap, CPoint topLeft)
{
    DrawBitmap(bitmap, {topLeft, bitmap.GetSize()}, {CPoint(), bitmap.GetSize()});
}

void CDC::DrawBitmap(const CBitmap& bitmap, const CRect& target, const CRect& part, int alpha)
{
    if (!bitmap.IsEmpty())
        DrawSurface(*m_canvas, target, *bitmap.GetSurface(), part, alpha);
}
