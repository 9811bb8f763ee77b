/*
 * Collects what is out of date in each window and works it off once a frame. The Invalidate
 * functions add to a node's region and queue its handle; PaintFrame empties the queue and sends
 * WM_NCPAINT and WM_PAINT. ShowChange gathers at the root window what must reach the screen. For
 * printing, CollectLayers cuts the pictures to their visible parts, and s_printed names a window
 * that counts as painted even when it is hidden.
 */
#include "platform/windows/internal/Painting.h"

#include "platform/core/ScopeExit.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/drawing/internal/Canvas.h"
#include "platform/windows/WindowDC.h"
#include "platform/windows/internal/Loop.h"
#include "platform/windows/internal/NativeWindow.h"

namespace {

constexpr int MOST_RECTANGLES = 100;  // a region of more rectangles is painted faster as one rectangle around them

bool s_isFrameRequested = false;
const WindowNode* s_printed = nullptr;

std::vector<HWND>& AwaitingPaint()
{
    static auto& windows = *new std::vector<HWND>;  // never destroyed, because static windows are destroyed late
    return windows;
}

template <class Area>
void AddTo(QRegion& region, const Area& area)
{
    region += area;
    if (region.rectCount() > MOST_RECTANGLES)
        region = region.boundingRect();
}

void AwaitPaint(WindowNode& node)
{
    // Queues a window once, however often it is invalidated. PaintFrame clears the flag before it
    // paints, so an invalidation from a WM_PAINT handler queues the window for the next frame.
    if (!std::exchange(node.awaitsPaint, true)) {
        AwaitingPaint().push_back(node.hwnd);
        RequestFrame();
    }
}

bool IsHeldBack(const WindowNode& node)
{
    // The walk up the parents ends at the window being printed, so a minimised window above it
    // doesn't matter. A window that is held back keeps its invalid region but leaves the queue,
    // and needs another invalidation, such as that in NoteReturn.
    return &node != s_printed
           && (!node.redraws || node.HasStyle(WS_MINIMIZE) || (node.parent && IsHeldBack(*node.parent)));
}

bool IsCoveredByChildren(const WindowNode& node)
{
    if (node.client != node.Bounds())  // children lie in the client area, and never hide the frame
        return false;
    // Hidden, transparent and shaped children take nothing away. In a client area 100 wide, two
    // others of 50 side by side and of full height leave nothing open.
    QRegion open = ToQt(node.client);
    for (const NodePtr& child : node.children)
        if (child->HasStyle(WS_VISIBLE) && !child->HasExStyle(WS_EX_TRANSPARENT) && !child->shape)
            open -= ToQt(child->rect);
    return open.isEmpty();
}

void Paint(WindowNode& node)
{
    if (!IsPainted(node) || IsHeldBack(node))
        return;
    // The children hide this window whole, so it needs no picture. ShowPlace has it painted when a child goes or moves.
    if (!node.invalid.isEmpty() && IsCoveredByChildren(node)) {
        node.surface.reset();
        // A new picture would lack the old content, so all must count as invalid. ShowPlace also
        // looks at this region to tell whether the parent has to be queued.
        node.invalid = ToQt(node.Bounds());
        node.needsErase = true;
        return;
    }
    if (std::exchange(node.needsFramePaint, false) && node.client != node.Bounds())
        node.Send(WM_NCPAINT);
    if (node.invalid.isEmpty())
        return;
    node.hasBegunPaint = false;
    node.Send(WM_PAINT);
    // The handler has made no CPaintDC. The window counts as painted all the same, or it would get WM_PAINT for ever.
    if (!node.hasBegunPaint) {
        ShowChange(node, node.Bounds());
        node.invalid = {};
    }
}

// Collects the visible parts of a window and its children, from the top down. `open` is what no window covers yet.
void CollectFromTop(WindowNode& node, CPoint origin, const CRect& within, QRegion& open, std::vector<Layer>& layers)
{
    QRegion own = open & ToQt((node.Bounds() + origin) & within);
    if (node.shape)
        own &= node.shape->translated(ToQt(origin));
    if (own.isEmpty())
        return;

    const CRect client = node.client + origin;
    // Children come before their parent, the topmost first, and take their share of `open`. An
    // opaque child of 40 by 40 leaves a parent of 100 by 100 with 8400 of its 10000 pixels.
    for (const NodePtr& child : node.children)
        if (child->HasStyle(WS_VISIBLE))
            CollectFromTop(*child, client.TopLeft() + child->rect.TopLeft(), client & within, open, layers);
    own &= open;
    if (own.isEmpty())
        return;
    layers.push_back({node.hwnd, SurfaceOf(node), origin, own});
    if (node.surface->IsOpaque())
        open -= own;
}

void DrawLayers(CDC& dc, const std::vector<Layer>& layers)
{
    for (const Layer& layer : layers) {
        const ScopedState state(dc);
        const CRgn region(RegionData{layer.region});
        dc.SelectClipRgn(&region);
        dc.DrawBitmap(CBitmap(layer.surface), layer.origin);
    }
}

}  // namespace

void InvalidateClient(WindowNode& node, const QRegion& region, bool erase)
{
    for (const QRect& rect : region)
        InvalidateClient(node, FromQt(rect), erase);
}

void InvalidateClient(WindowNode& node, const CRect& rect, bool erase)
{
    // `rect` counts from the corner of the client area. In one 200 wide, a rectangle from 150 to
    // 250 shrinks to 150 to 200.
    const CRect inside = rect & CRect(CPoint(), node.client.Size());
    if (inside.IsRectEmpty() || !IsPainted(node))
        return;
    AddTo(node.invalid, ToQt(inside));
    // Once asked for, erasing stays due, even if a later call doesn't want it.
    node.needsErase |= erase;
    AwaitPaint(node);
}

void InvalidateNonClient(WindowNode& node)
{
    if (!IsPainted(node))
        return;
    node.needsFramePaint = true;
    AwaitPaint(node);
}

void InvalidateTree(WindowNode& node)
{
    if (!IsPainted(node))
        return;
    InvalidateClient(node, node.Bounds(), true);
    InvalidateNonClient(node);
    for (const NodePtr& child : node.children)
        InvalidateTree(*child);
}

void ShowChange(WindowNode& node, const QRegion& region)
{
    if (!node.IsVisible())
        return;
    // Turns the window's coordinates into those of its root: with the root at (100, 50) and the
    // window at (130, 90) on the screen, the region moves by (30, 40).
    WindowNode& root = node.Root();
    AddTo(root.changed, region.translated(ToQt(node.ScreenOrigin() + -root.rect.TopLeft())));
    RequestFrame();
}

void ShowChange(WindowNode& node, const CRect& rect)
{
    ShowChange(node, QRegion(ToQt(rect)));
}

void ShowPlace(WindowNode& node)
{
    ShowChange(node, node.Bounds());
    if (node.parent && !node.parent->invalid.isEmpty())
        AwaitPaint(*node.parent);
}

void RequestFrame()
{
    if (!std::exchange(s_isFrameRequested, true))
        WakeLoop();
}

bool IsFrameNeeded()
{
    return s_isFrameRequested;
}

void PaintFrame()
{
    // Takes the queue away first, since handlers may add to it during the loop. Windows destroyed
    // since they were queued are no longer found.
    for (const HWND hwnd : std::exchange(AwaitingPaint(), {})) {
        if (const NodePtr node = WindowNode::Find(hwnd)) {
            node->awaitsPaint = false;
            Paint(*node);
        }
    }
    s_isFrameRequested = !AwaitingPaint().empty();
    CNativeWindow::UpdateAll();
}

void PaintTreeNow(WindowNode& node)
{
    node.ForTree(Paint);
}

bool IsPainted(const WindowNode& node)
{
    return &node == s_printed || (node.HasStyle(WS_VISIBLE) && (!node.parent || IsPainted(*node.parent)));
}

const std::shared_ptr<CSurface>& SurfaceOf(WindowNode& node)
{
    if (!node.surface) {
        const bool isTransparent = node.parent && node.HasExStyle(WS_EX_TRANSPARENT);
        node.surface = std::make_shared<CSurface>(
            node.rect.Size(), isTransparent ? CSurface::Alpha::Transparent : CSurface::Alpha::Opaque, GetTheme().page,
            CNativeWindow::FinenessOf(node.Root()));
    }
    return node.surface;
}

void DropPictures(WindowNode& node)
{
    node.ForTree([](WindowNode& each) { each.surface.reset(); });
}

std::vector<Layer> CollectLayers(WindowNode& node, const QRegion& region)
{
    std::vector<Layer> layers;
    QRegion open = region;
    CollectFromTop(node, {0, 0}, node.Bounds(), open, layers);
    std::ranges::reverse(layers);
    return layers;
}

void PrintWindow(WindowNode& node, CDC& dc, UINT flags)
{
    // Has to be asked before s_printed is set, which makes IsPainted true for this window.
    const bool wasPainted = IsPainted(node) && !IsHeldBack(node);
    if (!wasPainted && flags & PRF_CHECKVISIBLE)
        return;
    const ScopedValue<const WindowNode*> printed(s_printed, &node);
    // Hidden windows record no invalidations, so all is marked now. It works only once s_printed
    // is set.
    if (!wasPainted)
        InvalidateTree(node);
    PaintTreeNow(node);

    const QRegion whole = ToQt(node.Bounds());
    CBitmap picture;
    picture.CreateTransparent(node.rect.Width(), node.rect.Height());
    CBitmapDC pictureDC(picture);
    DrawLayers(pictureDC, flags & PRF_CHILDREN ? CollectLayers(node, whole)
                                               : std::vector<Layer>{{node.hwnd, SurfaceOf(node), {0, 0}, whole}});
    for (const CRect& band : node.bands)
        pictureDC.FillRect(band, BandBrush());

    const CRect part = flags & PRF_NONCLIENT ? node.Bounds() : node.client;
    // The chosen part goes to the origin of `dc`: with a client area at (4, 24), that pixel of the
    // picture lands at (0, 0).
    dc.DrawBitmap(picture, {CPoint(), part.Size()}, part);
    if (!node.IsVisible())
        DropPictures(node);
}

// Prints the windows from the lowest up. Each paints itself once more, on the paper in place of its picture.
void PrintOnPaper(WindowNode& node, CDC& dc, const CRect& place)
{
    const CCanvas& paper = CanvasAccess::Of(dc);
    const CRect target = paper.ToSurface(place), client = node.client;
    if (!paper.GetSurface() || target.IsRectEmpty() || client.IsRectEmpty())
        return;
    // Qt applies the last call to a point first. With a client area 200 wide at 10 and a target
    // 1000 wide at 50, x = 110 becomes 100, then 500, then 550.
    QTransform toPaper = QTransform::fromTranslate(target.left, target.top);
    toPaper.scale(static_cast<double>(target.Width()) / client.Width(),
                  static_cast<double>(target.Height()) / client.Height());
    toPaper.translate(-client.left, -client.top);

    const ScopedValue<const WindowNode*> printed(s_printed, &node);
    PaintTreeNow(node);
    for (const Layer& layer : CollectLayers(node, ToQt(client))) {
        // A handler called for an earlier layer may have destroyed this window.
        const NodePtr window = WindowNode::Find(layer.hwnd);
        if (!window)
            continue;
        QTransform windowToPaper = toPaper;
        windowToPaper.translate(layer.origin.x, layer.origin.y);
        const CSurface::Placing placing{paper.GetSharedSurface(), windowToPaper,
                                        layer.region.translated(-layer.origin.x, -layer.origin.y)};
        // Swaps in a surface placed on the paper. The whole window must then be invalid, or its
        // WM_PAINT would draw only what happened to be due.
        const auto picture =
            std::exchange(window->surface, std::make_shared<CSurface>(window->rect.Size(), placing, GetTheme().ground));
        InvalidateClient(*window, window->Bounds(), true);
        InvalidateNonClient(*window);
        Paint(*window);
        window->surface = picture;
    }
    paper.GetSurface()->LoadedStamp() = 0;
}

CBrush BandBrush()
{
    return CBrush::Halftone(GetTheme().accent);
}
