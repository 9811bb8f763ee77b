// Every window draws into a picture of its own, unless its children hide it whole. Once a frame the invalid ones
// get WM_PAINT, and what changed is put together from those pictures in the native window of its top-level window.
#pragma once

#include "platform/windows/internal/WindowNode.h"

void InvalidateClient(WindowNode& node, const QRegion& region, bool erase);
void InvalidateClient(WindowNode& node, const CRect& rect, bool erase);
void InvalidateNonClient(WindowNode& node);
void InvalidateTree(WindowNode& node);

// Tells that a part of the window (in its own coordinates) looks different, though nothing has to be painted.
void ShowChange(WindowNode& node, const QRegion& region);
void ShowChange(WindowNode& node, const CRect& rect);
// The window comes, goes, moves or changes its outline. What it hid of its parent may have to be painted now.
void ShowPlace(WindowNode& node);

void RequestFrame();
bool IsFrameNeeded();
void PaintFrame();
void PaintTreeNow(WindowNode& node);

bool IsPainted(const WindowNode& node);  // visible, or being printed
const std::shared_ptr<CSurface>& SurfaceOf(WindowNode& node);
void DropPictures(WindowNode& node);  // drops those of its descendants too

// The part of one window's picture that shows, in the coordinates of the window that was asked for.
struct Layer {
    HWND hwnd;
    std::shared_ptr<CSurface> surface;
    CPoint origin;
    QRegion region;
};
std::vector<Layer> CollectLayers(WindowNode& node, const QRegion& region);  // lowest first

void PrintWindow(WindowNode& node, CDC& dc, UINT flags);
// The client area with the children in it, stroke by stroke, so that texts stay texts.
void PrintOnPaper(WindowNode& node, CDC& dc, const CRect& place);
CBrush BandBrush();  // the brush of InvertScreenFrame
