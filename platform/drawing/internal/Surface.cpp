#include "platform/drawing/internal/Surface.h"

#include <cstring>

namespace {
bool s_recordsTexts = false;
}

void RecordPaintedTexts(bool on)
{
    s_recordsTexts = on;
}

CSurface::CSurface(CSize size, Alpha alpha, COLORREF ground, int fineness)
    : m_size(size)
    , m_alpha(alpha)
    , m_ground(ground)
    , m_fineness(fineness)
{
}

CSurface::CSurface(const QImage& image)
    : m_size(FromQt(image.size()))
    , m_alpha(image.hasAlphaChannel() ? Alpha::Transparent : Alpha::Opaque)
    , m_image(image.convertToFormat(IsOpaque() ? QImage::Format_RGB32 : QImage::Format_ARGB32_Premultiplied))
{
}

CSurface::CSurface(QPaintDevice& printer)
    : m_size(printer.width(), printer.height())
    , m_printer(&printer)
{
}

CSurface::CSurface(CSize size, Placing placing, COLORREF ground)
    : m_placing(std::move(placing))
    , m_size(size)
    , m_ground(ground)
{
}

const QImage& CSurface::GetImage()
{
    const QSize pixels = ToQt(m_size) * m_fineness;
    if (m_printer || m_placing || m_image.size() == pixels)
        return m_image;
    QImage old = std::exchange(m_image, {});
    if (m_size.cx > 0 && m_size.cy > 0) {
        m_image = QImage(pixels, IsOpaque() ? QImage::Format_RGB32 : QImage::Format_ARGB32_Premultiplied);
        m_image.fill(IsOpaque() ? ToQColor(m_ground) : QColor(Qt::transparent));
    }
    if (!old.isNull() && !m_image.isNull()) {
        old.setDevicePixelRatio(1);  // with a ratio of 1 the old picture is copied pixel by pixel, not scaled
        QPainter(&m_image).drawImage(0, 0, old);
    }
    m_image.setDevicePixelRatio(m_fineness);
    return m_image;
}

QPainter* CSurface::GetPainter()
{
    if (m_placing)
        return m_placing->sheet->GetPainter();
    if (m_painter.isActive())
        return &m_painter;
    EnsureQtApplication();
    if (!m_printer && GetImage().isNull())
        return nullptr;
    return m_painter.begin(m_printer ? m_printer : &m_image) ? &m_painter : nullptr;
}

void CSurface::EndPainter()
{
    if (m_painter.isActive())
        m_painter.end();
    m_loadedStamp = 0;
}

void CSurface::Resize(CSize size)
{
    if (size == m_size)
        return;
    EndPainter();
    m_size = size;
}

void CSurface::Clear(const QRegion& region)
{
    if (!HasPixels() || GetImage().isNull())
        return;
    EndPainter();
    QPainter painter(&m_image);
    painter.setCompositionMode(QPainter::CompositionMode_Source);
    for (const QRect& rect : region)
        painter.fillRect(rect, Qt::transparent);
    CoverTexts(region);
}

void CSurface::FillPixels(const QRect& rect, QRgb color, Pattern pattern)
{
    const QRect inside = ToPixels(rect) & m_image.rect();
    if (inside.isEmpty())
        return;
    uchar* const pixels = m_image.bits();
    const qsizetype rowBytes = m_image.bytesPerLine();
    const auto rowAt = [&](int y) { return reinterpret_cast<QRgb*>(pixels + y * rowBytes); };
    if (pattern == Pattern::Halftone) {
        for (int y = inside.top(); y <= inside.bottom(); ++y)
            for (int x = inside.left() + (inside.left() + y) % 2; x <= inside.right(); x += 2)
                rowAt(y)[x] = color;
        return;
    }

    QRgb* const first = rowAt(inside.top()) + inside.left();
    std::fill_n(first, inside.width(), color);
    // fills the other rows by copying the first one, which is several times faster
    for (int y = inside.top() + 1; y <= inside.bottom(); ++y)
        std::copy_n(first, inside.width(), rowAt(y) + inside.left());
}

void CSurface::Scroll(const CRect& area, CSize step)
{
    const CRect within = area & CRect({0, 0}, m_size);
    const CRect target = within & (within + step);
    if (!HasPixels() || target.IsRectEmpty() || GetImage().isNull())
        return;

    EndPainter();
    const QRect pixels = ToPixels(ToQt(target));
    const QSize moved = ToQt(step) * m_fineness;
    for (int i = 0; i < pixels.height(); ++i) {
        // copies the rows in such an order that none is overwritten before its turn
        const int y = step.cy > 0 ? pixels.bottom() - i : pixels.top() + i;
        auto* const to = reinterpret_cast<QRgb*>(m_image.scanLine(y)) + pixels.left();
        const auto* const from =
            reinterpret_cast<const QRgb*>(m_image.constScanLine(y - moved.height())) + pixels.left() - moved.width();
        std::memmove(to, from, pixels.width() * sizeof(QRgb));
    }

    CoverTexts(QRegion(ToQt(within)) - ToQt(target - step));
    for (PaintedText& text : m_texts)
        if (within.PtInRect(text.rect.CenterPoint()))
            text.rect.OffsetRect(step);
}

bool CSurface::RecordsTexts()
{
    return s_recordsTexts;
}

void CSurface::AddText(PaintedText text)
{
    std::erase_if(m_texts, [&](const PaintedText& old) { return old.rect == text.rect; });
    m_texts.push_back(std::move(text));
}

void CSurface::CoverTexts(const QRegion& region)
{
    std::erase_if(m_texts, [&](const PaintedText& text) { return region.contains(ToQt(text.rect.CenterPoint())); });
}
