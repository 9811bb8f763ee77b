// Device contexts of windows. Each starts with the window's font and the theme's ink.
// A window draws into a picture of its own, so nothing flickers and no second buffer is needed.
#pragma once

#include "platform/drawing/DC.h"
#include "platform/windows/Handle.h"

class CWnd;

// The whole window with its non-client area; (0, 0) is its top left corner.
class CWindowDC : public CDC {
public:
    explicit CWindowDC(const CWnd* window);
};

// The client area, at any time. Without a window it only measures.
class CClientDC : public CDC {
public:
    explicit CClientDC(const CWnd* window);
};

struct PAINTSTRUCT {
    CRect rcPaint;  // bounds of what is to be painted
};

// For the handler of WM_PAINT: clipped to the update region, which it validates.
class CPaintDC : public CDC {
public:
    explicit CPaintDC(CWnd* window);

    PAINTSTRUCT m_ps;
};

// Drag feedback above all children of the window's top-level window: shows until the same frame is inverted again.
void InvertScreenFrame(const CWnd& window, const CRect& screenRect, int thickness);
