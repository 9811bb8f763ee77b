#pragma once

#include "platform/drawing/PaintedText.h"
#include "platform/drawing/internal/QtBridge.h"

#include <QImage>
#include <QPainter>

// CSurface: the pixels that device contexts draw on: of a window, a bitmap or a printer. Qt allows only one painter for
// a device, so the surface keeps the painter and the contexts take turns.
class CSurface {
public:
    enum class Alpha { Opaque, Transparent };

    // A surface has `fineness` pixels across and down for each unit of `size`. The pixels are allocated at their first
    // use.
    CSurface(CSize size, Alpha alpha, COLORREF ground = RGB(0, 0, 0), int fineness = 1);
    explicit CSurface(const QImage& image);
    explicit CSurface(QPaintDevice& printer);
    // Placing: where a window is drawn on a printed sheet. A surface with a Placing has no pixels of its own. `place`
    // converts positions in the window to positions on the sheet; only the part `part` of the window is drawn. Areas in
    // the window's background colour stay white.
    struct Placing {
        std::shared_ptr<CSurface> sheet;
        QTransform place;
        QRegion part;
    };
    CSurface(CSize size, Placing placing, COLORREF ground);

    CSize GetSize() const { return m_size; }
    bool IsOpaque() const { return m_alpha == Alpha::Opaque; }
    bool HasPixels() const { return !m_image.isNull(); }
    const QImage& GetImage();
    QRect ToPixels(const QRect& units) const { return {units.topLeft() * m_fineness, units.size() * m_fineness}; }
    bool IsFine() const { return m_fineness > 1; }
    QPainter* GetPainter();  // null when there is nothing to draw on

    // Keeps the pixels that lie in both sizes. They are copied at the next use only: a layout often sizes a window
    // several times.
    void Resize(CSize size);
    void Clear(const QRegion& region);  // makes the region transparent
    // FillPixels fills without the painter, which would hand tall and dotted fills to other threads and wait for them.
    // The surface must have pixels.
    enum class Pattern { Solid, Halftone };
    void FillPixels(const QRect& rect, QRgb color, Pattern pattern);
    void Scroll(const CRect& area, CSize step);

    // LoadedStamp: the number of the device context that has last set up the painter; 0: none.
    std::uint64_t& LoadedStamp() { return m_placing ? m_placing->sheet->m_loadedStamp : m_loadedStamp; }

    const std::optional<Placing>& GetPlacing() const { return m_placing; }
    COLORREF GetGround() const { return m_ground; }

    // RecordsTexts is true after RecordPaintedTexts. Surfaces then remember the texts that are drawn on them, for
    // tests.
    static bool RecordsTexts();
    const std::vector<PaintedText>& GetTexts() const { return m_texts; }
    void AddText(PaintedText text);
    void CoverTexts(const QRegion& region);

private:
    void EndPainter();

    std::uint64_t m_loadedStamp = 0;
    std::optional<Placing> m_placing;
    CSize m_size;
    Alpha m_alpha = Alpha::Opaque;
    COLORREF m_ground = 0;  // colour of an opaque surface before anything is drawn on it
    int m_fineness = 1;
    QImage m_image;
    QPaintDevice* m_printer = nullptr;
    QPainter m_painter;
    std::vector<PaintedText> m_texts;
};
