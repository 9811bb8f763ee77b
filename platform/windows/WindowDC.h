// Device contexts of windows. Each starts with the window's font and the theme's text colour. A window draws into a
// picture of its own, so nothing flickers and no second buffer is needed.
#pragma once

#include "platform/drawing/DC.h"
#include "platform/windows/Handle.h"

class CWnd;

// Draws on the whole window with its non-client area; (0, 0) is its top left corner.
class CWindowDC : public CDC {
public:
    explicit CWindowDC(const CWnd* window);
};

// Draws on the client area, at any time. With a null window it only measures.
class CClientDC : public CDC {
public:
    explicit CClientDC(const CWnd* window);
};

struct PAINTSTRUCT {
    CRect rcPaint;  // rectangle around everything that is to be painted
};

// For the handler of WM_PAINT: draws only in the update region, which then counts as painted.
class CPaintDC : public CDC {
public:
    explicit CPaintDC(CWnd* window);

    PAINTSTRUCT m_ps;
};

// Inverts a frame above all windows inside the same top-level window, to show what is being dragged. The same call once
// more removes it.
void InvertScreenFrame(const CWnd& window, const CRect& screenRect, int thickness);
