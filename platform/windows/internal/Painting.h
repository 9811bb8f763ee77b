// Every window draws into a picture of its own, unless its children hide it whole. Once a frame the invalid ones
// get WM_PAINT, and what changed is put together from those pictures in the native window of its top-level window.
#pragma once

#include "platform/windows/internal/WindowNode.h"

void InvalidateClient(WindowNode& node, const QRegion& region, bool erase);
void InvalidateClient(WindowNode& node, const CRect& rect, bool erase);
void InvalidateNonClient(WindowNode& node);
void InvalidateTree(WindowNode& node);

// Brings a changed part of a window to the screen with the next frame, without a WM_PAINT. `region` is in the window's
// own coordinates.
void ShowChange(WindowNode& node, const QRegion& region);
void ShowChange(WindowNode& node, const CRect& rect);
// Lets the next frame redraw the place of a window. To be called before a window goes or moves, and after it has come,
// moved or changed its outline. The parts of its parent that it hid may have to be painted.
void ShowPlace(WindowNode& node);

void RequestFrame();
bool IsFrameNeeded();
void PaintFrame();
void PaintTreeNow(WindowNode& node);

bool IsPainted(const WindowNode& node);  // true: the window is visible or is being printed
const std::shared_ptr<CSurface>& SurfaceOf(WindowNode& node);
void DropPictures(WindowNode& node);  // frees the pictures of a window and of all windows inside it

// Layer: the visible part of one window's picture, in the coordinates of the window given to CollectLayers.
struct Layer {
    HWND hwnd;
    std::shared_ptr<CSurface> surface;
    CPoint origin;
    QRegion region;
};
// returns the pictures that are visible in `region`, that of the lowest window first
std::vector<Layer> CollectLayers(WindowNode& node, const QRegion& region);

void PrintWindow(WindowNode& node, CDC& dc, UINT flags);
// Prints the client area with the children in it stroke by stroke, so that texts stay texts.
void PrintOnPaper(WindowNode& node, CDC& dc, const CRect& place);
CBrush BandBrush();  // the brush with which InvertScreenFrame draws
