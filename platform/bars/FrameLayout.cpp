#include "platform/bars/FrameLayout.h"

CRect TakeStrip(CRect& free, Side side, int thickness)
{
    thickness = std::clamp(thickness, 0, std::max(IsUpright(side) ? free.Width() : free.Height(), 0));
    CRect strip = free;
    switch (side) {
    case Side::Left: free.left = strip.right = strip.left + thickness; break;
    case Side::Right: free.right = strip.left = strip.right - thickness; break;
    case Side::Top: free.top = strip.bottom = strip.top + thickness; break;
    case Side::Bottom: free.bottom = strip.top = strip.bottom - thickness; break;
    }
    return strip;
}
