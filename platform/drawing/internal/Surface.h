#pragma once

#include "platform/drawing/PaintedText.h"
#include "platform/drawing/internal/QtBridge.h"

#include <QImage>
#include <QPainter>

// What device contexts draw on: the pixels of a window or a bitmap, or a printer.
// Qt allows one painter a device, so the surface keeps it and the contexts take turns.
class CSurface {
public:
    enum class Alpha { Opaque, Transparent };

    CSurface(CSize size, Alpha alpha, COLORREF ground = RGB(0, 0, 0));  // the pixels are allocated at their first use
    explicit CSurface(const QImage& image);
    explicit CSurface(QPaintDevice& printer);

    CSize GetSize() const { return m_size; }
    bool IsOpaque() const { return m_alpha == Alpha::Opaque; }
    bool HasPixels() const { return !m_image.isNull(); }
    const QImage& GetImage();
    QPainter* GetPainter();  // null when there is nothing to draw on

    void Resize(CSize size);            // keeps the pixels that remain
    void Clear(const QRegion& region);  // to transparent
    // Past the painter, which hands tall and dotted fills to other threads and waits for them. Needs pixels.
    enum class Pattern { Solid, Halftone };
    void FillPixels(const QRect& rect, QRgb color, Pattern pattern);
    void Scroll(const CRect& area, CSize step);

    // Whose clipping and mapping the painter holds; 0: nobody's.
    std::uint64_t m_loadedStamp = 0;

    // Texts are only kept after RecordPaintedTexts.
    static bool RecordsTexts();
    const std::vector<PaintedText>& GetTexts() const { return m_texts; }
    void AddText(PaintedText text);
    void CoverTexts(const QRegion& region);

private:
    void EndPainter();

    CSize m_size;
    Alpha m_alpha = Alpha::Opaque;
    COLORREF m_ground = 0;  // of new opaque pixels
    QImage m_image;
    QPaintDevice* m_printer = nullptr;
    QPainter m_painter;
    std::vector<PaintedText> m_texts;
};
