#include "platform/drawing/internal/Canvas.h"

// True when the painter draws at a reduced scale, where lines one pixel wide would get lost.
static bool IsReduced(const QPainter& painter)
{
    return std::abs(painter.transform().m11()) < 1;
}

void CCanvas::Attach(std::shared_ptr<CSurface> surface, CPoint origin, const QRegion& visible)
{
    m_surface = std::move(surface);
    m_origin = origin;
    m_visible = visible;
    Update();
}

void CCanvas::Attach(const std::shared_ptr<CSurface>& surface)
{
    Attach(surface, {0, 0}, surface ? QRegion(QRect({0, 0}, ToQt(surface->GetSize()))) : QRegion());
}

void CCanvas::SetReduction(double scale)
{
    m_reduction = scale;
    Update();
}

void CCanvas::Update()
{
    static std::uint64_t s_lastStamp = 0;
    m_stamp = ++s_lastStamp;
    m_clip = m_state.clip ? *m_state.clip & m_visible : m_visible;

    const CPoint viewport = m_origin + m_state.viewportOrigin;
    m_shift = viewport - m_state.windowOrigin;
    m_transform = QTransform::fromScale(m_reduction, m_reduction).translate(viewport.x, viewport.y);
    m_transform.scale(static_cast<double>(m_state.viewportExtent.cx) / m_state.windowExtent.cx,
                      static_cast<double>(m_state.viewportExtent.cy) / m_state.windowExtent.cy);
    m_transform.translate(-m_state.windowOrigin.x, -m_state.windowOrigin.y);
}

int CCanvas::SetClip(std::optional<QRegion> clip)
{
    Change(&DCState::clip, std::move(clip));
    return RegionKind(m_clip);
}

CPoint CCanvas::ToSurface(CPoint logical) const
{
    return IsScaled() ? FromQt(m_transform.map(ToQt(logical))) : logical + m_shift;
}

CRect CCanvas::ToSurface(const CRect& logical) const
{
    CRect rect(ToSurface(logical.TopLeft()), ToSurface(logical.BottomRight()));
    if (IsScaled() && !logical.IsRectEmpty())
        rect.NormalizeRect();
    return rect;
}

CPoint CCanvas::ToLogical(CPoint onSurface) const
{
    return IsScaled() ? FromQt(m_transform.inverted().map(ToQt(onSurface))) : onSurface - m_shift;
}

CRect CCanvas::ToLogical(const CRect& onSurface) const
{
    CRect rect(ToLogical(onSurface.TopLeft()), ToLogical(onSurface.BottomRight()));
    rect.NormalizeRect();
    return rect;
}

bool CCanvas::IsVisible(const CRect& logical) const
{
    return !logical.IsRectEmpty() && m_clip.intersects(ToQt(ToSurface(logical).Inflated(IsScaled(), IsScaled())));
}

QPainter* CCanvas::Begin(Mode mode)
{
    QPainter* const painter = m_clip.isEmpty() ? nullptr : m_surface->GetPainter();
    if (!painter)
        return nullptr;
    if (mode != OVER && !m_surface->HasPixels())
        return nullptr;  // only pixels can be inverted, and a printer has none

    if (m_beforeDrawing)
        m_beforeDrawing(m_clip);
    if (std::exchange(m_surface->LoadedStamp(), m_stamp) != m_stamp) {
        const auto& placing = m_surface->GetPlacing();
        const QRegion clip = placing ? m_clip & placing->part : m_clip;
        painter->setTransform(placing ? placing->place : QTransform());
        if (clip.rectCount() == 1)
            painter->setClipRect(clip.boundingRect());
        else
            painter->setClipRegion(clip);
        painter->setTransform(m_transform, placing.has_value());
        if (const bool isReduced = IsReduced(*painter); isReduced != painter->testRenderHint(QPainter::Antialiasing))
            painter->setRenderHint(QPainter::Antialiasing, isReduced);
    }
    if (painter->compositionMode() != mode)
        painter->setCompositionMode(mode);
    return painter;
}

void CCanvas::Fill(const CRect& logical, const CBrush& brush, Mode mode)
{
    QPainter* const painter = brush.GetKind() == CBrush::Kind::Hollow ? nullptr : BeginWithin(logical, mode);
    if (!painter)
        return;

    const bool isSolid = brush.GetKind() == CBrush::Kind::Solid;
    if (mode == OVER && m_surface->HasPixels() && !IsScaled()) {
        const QRect rect = ToQt(ToSurface(logical));
        const QRgb color = ToQColor(brush.GetColor()).rgb();
        // m_clip is sorted from top to bottom, so the loop ends at the first part below `rect`. A busy table has dozens
        // of parts.
        for (const QRect& part : m_clip) {
            if (part.top() > rect.bottom())
                break;
            if (part.bottom() >= rect.top() && part.left() <= rect.right() && part.right() >= rect.left())
                m_surface->FillPixels(part & rect, color,
                                      isSolid ? CSurface::Pattern::Solid : CSurface::Pattern::Halftone);
        }
    } else {
        const bool isPaper = m_surface->GetPlacing() && isSolid && brush.GetColor() == m_surface->GetGround();
        painter->fillRect(ToQt(logical), isPaper ? QBrush(Qt::white) : ToQBrush(brush));
    }
    if (isSolid && mode == OVER)
        CoverTexts(logical);
}

void CCanvas::CoverTexts(const CRect& logical)
{
    constexpr int thickestLine = 3;  // pixels: a line this thin, such as a caret or a divider, hides no text
    if (!m_surface->GetTexts().empty() && std::min(logical.Width(), logical.Height()) > thickestLine)
        m_surface->CoverTexts(m_clip & ToQt(ToSurface(logical)));
}

void CCanvas::AddText(PaintedText text)
{
    if (m_clip.intersects(ToQt(text.rect)))
        m_surface->AddText(std::move(text));
}

QBrush ToQBrush(const CBrush& brush)
{
    const QColor color = ToQColor(brush.GetColor());
    switch (brush.GetKind()) {
    case CBrush::Kind::Solid: return color;
    case CBrush::Kind::Halftone: return {color, Qt::Dense4Pattern};
    case CBrush::Kind::Hollow: break;
    }
    return Qt::NoBrush;
}
