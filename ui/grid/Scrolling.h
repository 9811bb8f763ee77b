#pragma once

#include "platform/windows/Wnd.h"

// The new top row after a message from a scroll bar. The result may be out of range.
constexpr int GetScrolledRow(UINT code, int position, int topRow, int pageSize)
{
    switch (code) {
    case SB_LINEUP: return topRow - 1;
    case SB_LINEDOWN: return topRow + 1;
    case SB_PAGEUP: return topRow - pageSize;
    case SB_PAGEDOWN: return topRow + pageSize;
    case SB_TOP: return 0;
    case SB_BOTTOM: return INT32_MAX;
    case SB_THUMBTRACK:
    case SB_THUMBPOSITION: return position;
    default: return topRow;
    }
}
