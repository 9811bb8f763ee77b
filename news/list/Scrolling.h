#pragma once

#include "platform/windows/Wnd.h"

// The first row that a WM_VSCROLL asks for. It may lie outside the list.
constexpr int TopAfterScroll(UINT code, UINT position, int top, int pageRows)
{
    switch (code) {
    case SB_LINEUP: return top - 1;
    case SB_LINEDOWN: return top + 1;
    case SB_PAGEUP: return top - pageRows;
    case SB_PAGEDOWN: return top + pageRows;
    case SB_THUMBPOSITION:
    case SB_THUMBTRACK: return static_cast<int>(position);
    default: return top;
    }
}
