#pragma once

#include "platform/drawing/DC.h"
#include "platform/drawing/internal/Surface.h"

#include <functional>
#include <list>

// DCState: the settings of a device context that SaveDC saves.
struct DCState {
    CPen pen;
    CBrush brush{RGB(255, 255, 255)};
    CFont font;
    COLORREF textColor = RGB(0, 0, 0);
    COLORREF bkColor = RGB(255, 255, 255);
    int bkMode = OPAQUE;
    int rop2 = R2_COPYPEN;
    UINT textAlign = TA_LEFT | TA_TOP;
    bool smoothing = false;
    CPoint position;

    int mapMode = MM_TEXT;
    CPoint windowOrigin;
    CPoint viewportOrigin;
    CSize windowExtent{1, 1};
    CSize viewportExtent{1, 1};
    std::optional<QRegion> clip;  // the region that can be drawn on, in pixels of the surface
};

// CCanvas: the inner part of a CDC. It holds the selected tools and modes, and knows on which part of a surface the CDC
// draws.
class CCanvas {
public:
    using Mode = QPainter::CompositionMode;
    static constexpr Mode OVER = QPainter::CompositionMode_SourceOver;

    // Lets the canvas draw on a surface. `origin` is the pixel of the surface that device point (0, 0) means; nothing
    // outside `visible` is drawn.
    void Attach(std::shared_ptr<CSurface> surface, CPoint origin, const QRegion& visible);
    void Attach(const std::shared_ptr<CSurface>& surface);
    // SetReduction sets the scale of the drawing, such as 0.5 for a page shown at half the printer's resolution. The
    // scale is 1 at first.
    void SetReduction(double scale);
    CSurface* GetSurface() const { return m_surface.get(); }
    const std::shared_ptr<CSurface>& GetSharedSurface() const { return m_surface; }
    CPoint GetOrigin() const { return m_origin; }

    // Makes the painter use the mapping and clipping of m_state. To be called whenever one of them has changed.
    void Update();
    template <class Value>
    Value Change(Value DCState::*setting, Value value)
    {
        std::swap(m_state.*setting, value);
        Update();
        return value;
    }
    // limits drawing to a region; returns which kind of region is left, such as NULLREGION
    int SetClip(std::optional<QRegion> clip);

    const QRegion& GetClip() const { return m_clip; }
    bool IsScaled() const { return m_transform.isScaling(); }
    CPoint ToSurface(CPoint logical) const;
    CRect ToSurface(const CRect& logical) const;
    CPoint ToLogical(CPoint onSurface) const;
    CRect ToLogical(const CRect& onSurface) const;
    bool IsVisible(const CRect& logical) const;

    // The painter, ready for logical coordinates; null when nothing would be seen.
    QPainter* Begin(Mode mode = OVER);
    QPainter* BeginWithin(const CRect& logical, Mode mode = OVER) { return IsVisible(logical) ? Begin(mode) : nullptr; }
    void Fill(const CRect& logical, const CBrush& brush, Mode mode = OVER);

    void CoverTexts(const CRect& logical);
    void AddText(PaintedText text);  // remembers a drawn text for tests; its rectangle is in pixels of the surface

    DCState m_state;
    std::vector<DCState> m_savedStates;
    // Tools whose addresses SelectObject has returned. They must exist for as long as the canvas.
    std::list<CPen> m_keptPens;
    std::list<CBrush> m_keptBrushes;
    std::list<CFont> m_keptFonts;
    const CBitmap* m_selectedBitmap = nullptr;
    // called before each drawing, with the region that it may change
    std::function<void(const QRegion&)> m_beforeDrawing;

private:
    std::shared_ptr<CSurface> m_surface;
    CPoint m_origin;
    QRegion m_visible;
    double m_reduction = 1;

    // Update() calculates these members from the ones above.
    QRegion m_clip;
    QTransform m_transform;
    CSize m_shift;  // by how much m_transform moves a point; only used when it does not scale
    std::uint64_t m_stamp = 0;
};

// CanvasAccess reaches the canvas of any CDC, for drawing that the CDC's own operations don't offer.
struct CanvasAccess : CDC {
    static CCanvas& Of(const CDC& dc) { return (dc.*&CanvasAccess::GetCanvas)(); }
};

QBrush ToQBrush(const CBrush& brush);
