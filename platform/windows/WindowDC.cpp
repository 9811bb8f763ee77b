/*
 * Points a device context at the picture a window keeps, with origin and clip set for the whole
 * window, its client area or the region due for painting. Contexts for drawing at any time show
 * each stroke through a callback, while the one for WM_PAINT takes over the invalid region and
 * reports it once. A dragged frame is kept apart, as bands in the top-level node.
 */
#include "platform/windows/WindowDC.h"

#include "platform/drawing/Theme.h"
#include "platform/drawing/internal/Canvas.h"
#include "platform/windows/internal/Painting.h"

namespace {

// Lets a device context draw on the picture of a window; `visible` and `origin` are in the window's own coordinates.
void AttachToWindow(CCanvas& canvas, WindowNode& node, CPoint origin, const QRegion& visible)
{
    canvas.m_state.font = node.font;
    canvas.m_state.textColor = GetTheme().ink;
    canvas.m_state.bkColor = GetTheme().ground;
    if (IsPainted(node))
        canvas.Attach(SurfaceOf(node), origin, visible);
}

// ReportEachStroke makes the screen show each stroke that is drawn outside WM_PAINT, because nobody knows beforehand
// which part will change.
void ReportEachStroke(CCanvas& canvas, HWND hwnd)
{
    // Captures the handle, not the node, so a stroke after the window's end finds nothing to show.
    canvas.m_beforeDrawing = [hwnd](const QRegion& clip) {
        if (const NodePtr node = WindowNode::Find(hwnd))
            ShowChange(*node, clip);
    };
}

}  // namespace

CWindowDC::CWindowDC(const CWnd* window)
{
    if (const NodePtr node = WindowNode::Of(window)) {
        AttachToWindow(GetCanvas(), *node, {0, 0}, ToQt(node->Bounds()));
        ReportEachStroke(GetCanvas(), node->hwnd);
    }
}

CClientDC::CClientDC(const CWnd* window)
{
    if (const NodePtr node = WindowNode::Of(window)) {
        AttachToWindow(GetCanvas(), *node, node->client.TopLeft(), ToQt(node->client));
        ReportEachStroke(GetCanvas(), node->hwnd);
    }
}

CPaintDC::CPaintDC(CWnd* window)
{
    const NodePtr node = WindowNode::Of(window);
    if (!node)
        return;
    const CPoint origin = node->client.TopLeft();
    // Empties `invalid` before any handler runs, so what is invalidated during painting waits for
    // the next paint. With the client area at (2, 20), an invalid (0, 0, 10, 10) becomes (2, 20,
    // 12, 30), and rcPaint shifts it back.
    const QRegion region = std::exchange(node->invalid, {}).translated(ToQt(origin)) & ToQt(node->client);
    m_ps.rcPaint = FromQt(region.boundingRect()) - origin;
    node->hasBegunPaint = true;
    if (!SurfaceOf(*node)->IsOpaque())
        node->surface->Clear(region);
    AttachToWindow(GetCanvas(), *node, origin, region);
    ShowChange(*node, region);

    if (std::exchange(node->needsErase, false)) {
        // Keeps the handler's changes to the context out of the painting that follows.
        const int saved = SaveDC();
        node->Send(WM_ERASEBKGND, ToParam<CDC>(this));
        RestoreDC(saved);
    }
}

void InvertScreenFrame(const CWnd& window, const CRect& screenRect, int thickness)
{
    const NodePtr topLevel = WindowNode::Find(HandleOf(window.GetTopLevelWindow()));
    if (!topLevel)
        return;
    const CRect outer = screenRect - topLevel->rect.TopLeft();
    const CRect inner = outer.Deflated(thickness, thickness);
    // The sides leave out the rows of the top and bottom bands, so no corner lies in two bands.
    for (const CRect& band :
         {CRect(outer.left, outer.top, outer.right, inner.top), CRect(outer.left, inner.top, inner.left, inner.bottom),
          CRect(inner.right, inner.top, outer.right, inner.bottom),
          CRect(outer.left, inner.bottom, outer.right, outer.bottom)}) {
        // Takes out an equal band instead of adding it, so removal needs the same rectangle and
        // thickness.
        if (std::erase(topLevel->bands, band) == 0)
            topLevel->bands.push_back(band);
        ShowChange(*topLevel, band);
    }
}
