// CDC: tools, modes, mapping and clipping. The drawing itself is in DCShapes.cpp, DCAreas.cpp and DCText.cpp.
#include "platform/drawing/DC.h"

#include "platform/drawing/internal/Canvas.h"

#include <QGuiApplication>
#include <QScreen>

namespace {

// Selects a tool and returns the one before. The result is a copy that the device context keeps, so it can be selected
// again even when its original has gone.
template <class Tool>
Tool* SelectTool(Tool& current, const Tool* tool, std::list<Tool>& kept)
{
    const auto found = std::ranges::find(kept, current);
    Tool* const old = found != kept.end() ? &*found : &kept.emplace_back(current);
    if (tool)
        current = *tool;
    return old;
}

bool CanScale(const CDC& dc, CSize extent)
{
    return dc.GetMapMode() != MM_TEXT && extent.cx != 0 && extent.cy != 0;
}

}  // namespace

CDC::CDC()
    : m_canvas(std::make_unique<CCanvas>())
{
}

CDC::~CDC() = default;

int CDC::GetDeviceCaps(int index) const
{
    EnsureQtApplication();
    const QScreen& screen = *QGuiApplication::primaryScreen();
    switch (index) {
    case HORZRES: return screen.size().width();
    case VERTRES: return screen.size().height();
    case BITSPIXEL: return 32;
    case LOGPIXELSX: return qRound(screen.logicalDotsPerInchX());
    case LOGPIXELSY: return qRound(screen.logicalDotsPerInchY());
    default: return 0;
    }
}

CPen* CDC::SelectObject(const CPen* pen)
{
    return SelectTool(m_canvas->m_state.pen, pen, m_canvas->m_keptPens);
}

CBrush* CDC::SelectObject(const CBrush* brush)
{
    return SelectTool(m_canvas->m_state.brush, brush, m_canvas->m_keptBrushes);
}

CFont* CDC::SelectObject(const CFont* font)
{
    return SelectTool(m_canvas->m_state.font, font, m_canvas->m_keptFonts);
}

CBitmap* CDC::SelectObject(const CBitmap* bitmap)
{
    static CBitmap none;
    m_canvas->Attach(bitmap ? bitmap->GetSurface() : nullptr);
    const CBitmap* const old = std::exchange(m_canvas->m_selectedBitmap, bitmap);
    return old ? const_cast<CBitmap*>(old) : &none;
}

CPen CDC::SetPen(CPen pen)
{
    return std::exchange(m_canvas->m_state.pen, pen);
}

const CPen& CDC::GetPen() const
{
    return m_canvas->m_state.pen;
}

CBrush CDC::SetBrush(CBrush brush)
{
    return std::exchange(m_canvas->m_state.brush, brush);
}

const CBrush& CDC::GetBrush() const
{
    return m_canvas->m_state.brush;
}

CFont CDC::SetFont(CFont font)
{
    return std::exchange(m_canvas->m_state.font, font);
}

const CFont& CDC::GetFont() const
{
    return m_canvas->m_state.font;
}

COLORREF CDC::SetTextColor(COLORREF color)
{
    return std::exchange(m_canvas->m_state.textColor, color);
}

COLORREF CDC::GetTextColor() const
{
    return m_canvas->m_state.textColor;
}

COLORREF CDC::SetBkColor(COLORREF color)
{
    return std::exchange(m_canvas->m_state.bkColor, color);
}

COLORREF CDC::GetBkColor() const
{
    return m_canvas->m_state.bkColor;
}

int CDC::SetBkMode(int mode)
{
    return std::exchange(m_canvas->m_state.bkMode, mode);
}

int CDC::SetROP2(int mode)
{
    return std::exchange(m_canvas->m_state.rop2, mode);
}

int CDC::GetROP2() const
{
    return m_canvas->m_state.rop2;
}

UINT CDC::SetTextAlign(UINT flags)
{
    return std::exchange(m_canvas->m_state.textAlign, flags);
}

UINT CDC::GetTextAlign() const
{
    return m_canvas->m_state.textAlign;
}

bool CDC::SetSmoothing(bool on)
{
    return std::exchange(m_canvas->m_state.smoothing, on);
}

int CDC::SaveDC()
{
    m_canvas->m_savedStates.push_back(m_canvas->m_state);
    return static_cast<int>(m_canvas->m_savedStates.size());
}

BOOL CDC::RestoreDC(int saved)
{
    std::vector<DCState>& states = m_canvas->m_savedStates;
    const int count = static_cast<int>(states.size());
    const int index = saved < 0 ? count + saved : saved - 1;
    if (index < 0 || index >= count)
        return FALSE;
    m_canvas->m_state = std::move(states[index]);
    states.resize(index);
    m_canvas->Update();
    return TRUE;
}

int CDC::SetMapMode(int mode)
{
    if (mode == MM_TEXT) {
        SetWindowExt(1, 1);
        SetViewportExt(1, 1);
    }
    return std::exchange(m_canvas->m_state.mapMode, mode);
}

int CDC::GetMapMode() const
{
    return m_canvas->m_state.mapMode;
}

CPoint CDC::SetViewportOrg(CPoint origin)
{
    return m_canvas->Change(&DCState::viewportOrigin, origin);
}

CSize CDC::SetViewportExt(CSize extent)
{
    return CanScale(*this, extent) ? m_canvas->Change(&DCState::viewportExtent, extent) : GetViewportExt();
}

CSize CDC::GetViewportExt() const
{
    return m_canvas->m_state.viewportExtent;
}

CPoint CDC::SetWindowOrg(CPoint origin)
{
    return m_canvas->Change(&DCState::windowOrigin, origin);
}

CSize CDC::SetWindowExt(CSize extent)
{
    return CanScale(*this, extent) ? m_canvas->Change(&DCState::windowExtent, extent) : GetWindowExt();
}

CSize CDC::GetWindowExt() const
{
    return m_canvas->m_state.windowExtent;
}

void CDC::LPtoDP(CPoint* points, int count) const
{
    for (CPoint& point : std::span(points, count))
        point = m_canvas->ToSurface(point) + -m_canvas->GetOrigin();
}

void CDC::LPtoDP(CRect* rect) const
{
    *rect = m_canvas->ToSurface(*rect) - m_canvas->GetOrigin();
}

void CDC::DPtoLP(CPoint* points, int count) const
{
    for (CPoint& point : std::span(points, count))
        point = m_canvas->ToLogical(point + m_canvas->GetOrigin());
}

void CDC::DPtoLP(CRect* rect) const
{
    *rect = m_canvas->ToLogical(*rect + m_canvas->GetOrigin());
}

int CDC::GetClipBox(CRect* box) const
{
    *box = m_canvas->ToLogical(FromQt(m_canvas->GetClip().boundingRect()));
    return RegionKind(m_canvas->GetClip());
}

BOOL CDC::RectVisible(const CRect& rect) const
{
    return m_canvas->IsVisible(rect);
}

int CDC::IntersectClipRect(const CRect& rect)
{
    return m_canvas->SetClip(m_canvas->GetClip() & ToQt(m_canvas->ToSurface(rect)));
}

int CDC::ExcludeClipRect(const CRect& rect)
{
    return m_canvas->SetClip(m_canvas->GetClip() - ToQt(m_canvas->ToSurface(rect)));
}

int CDC::SelectClipRgn(const CRgn* deviceRegion, int mode)
{
    if (!deviceRegion)
        return m_canvas->SetClip(std::nullopt);
    const QRegion region = deviceRegion->GetData().translated(ToQt(m_canvas->GetOrigin()));
    return m_canvas->SetClip(mode == RGN_COPY ? region : CombineRegions(m_canvas->GetClip(), region, mode));
}

CBitmapDC::CBitmapDC(CSize size)
{
    m_bitmap.CreateCompatibleBitmap(this, size.cx, size.cy);
    SelectObject(&m_bitmap);
}

CBitmapDC::CBitmapDC(CBitmap bitmap)
    : m_bitmap(std::move(bitmap))
{
    SelectObject(&m_bitmap);
}
