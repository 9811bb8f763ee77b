/*
 * Paints windows into bitmaps or onto paper through PrintWindow and PrintOnPaper, apart from their
 * normal painting. A full picture joins the window with the visible ones it owns, while a client
 * picture holds one client area. For a picture to keep, a flag shared by the whole module makes
 * IsOnPaper true while the window paints.
 */
#include "platform/windows/WindowPicture.h"

#include "platform/core/ScopeExit.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"
#include "platform/drawing/internal/Canvas.h"
#include "platform/windows/internal/Painting.h"

namespace {

bool s_isKept = false;  // true while TakePictureToKeep has the window painted

// The windows in a picture, lowest first: `node` and, for a top-level window, the visible windows that it owns.
std::vector<NodePtr> WindowsInPicture(const NodePtr& node)
{
    std::vector<NodePtr> windows{node};
    if (node->IsTopLevel())
        for (const NodePtr& other : WindowNode::TopLevels() | std::views::reverse)
            if (other->IsVisible() && node->Owns(*other))
                windows.push_back(other);
    return windows;
}

}  // namespace

CBitmap TakeWindowPicture(CWnd& window)
{
    const NodePtr node = WindowNode::Of(&window);
    if (!node)
        return {};
    const std::vector<NodePtr> windows = WindowsInPicture(node);
    CRect bounds;
    // Joins the windows in screen coordinates. A window at (100, 100, 500, 400) with a menu at
    // (480, 380, 560, 460) gives a bitmap of 460 x 360, in which the menu starts at (380, 280).
    for (const NodePtr& each : windows)
        bounds |= each->Bounds() + each->ScreenOrigin();

    CBitmapDC dc(bounds.Size());
    // Fills the gaps that no window covers.
    dc.FillSolidRect({CPoint(), bounds.Size()}, GetTheme().page);
    for (const NodePtr& each : windows) {
        dc.SetViewportOrg(each->ScreenOrigin() + -bounds.TopLeft());
        PrintWindow(*each, dc, PRF_NONCLIENT | PRF_CLIENT | PRF_CHILDREN);
    }
    return dc.GetBitmap();
}

bool SaveWindowPicture(CWnd& window, cstr path)
{
    return TakeWindowPicture(window).SaveToFile(path);
}

CBitmap TakeClientPicture(CWnd& window)
{
    const NodePtr node = WindowNode::Of(&window);
    if (!node)
        return {};
    CBitmapDC dc(node->client.Size());
    PrintWindow(*node, dc, PRF_CLIENT | PRF_CHILDREN);
    return dc.GetBitmap();
}

CBitmap TakePictureToKeep(CWnd& window)
{
    const auto paintAnew = [&] { window.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN); };
    // Declared before `isKept`, so it runs after the flag is reset, and the window is then painted
    // with its buttons again.
    const ScopeExit backToScreen(paintAnew);
    const ScopedValue isKept(s_isKept, true);
    paintAnew();
    return TakeClientPicture(window);
}

void PrintClient(CWnd& window, CDC& dc, const CRect& place)
{
    if (const NodePtr node = WindowNode::Of(&window))
        PrintOnPaper(*node, dc, place);
}

bool IsOnPaper(const CDC& dc)
{
    const CSurface* surface = CanvasAccess::Of(dc).GetSurface();
    // The flag counts for any context, even one without a surface.
    return s_isKept || (surface && surface->GetPlacing());
}
