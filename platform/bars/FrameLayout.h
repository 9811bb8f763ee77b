// How a frame shares its client area among its bars without knowing them.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/Types.h"

// FrameLayer: the kinds of bars around a frame's content, from the frame's edge inwards.
enum class FrameLayer { StatusBar, CommandBars, ControlBars, DockingPanes };

// FrameLayout: lParam of WM_SIZEPARENT. A frame sends this message to its children once for each layer. A child that
// belongs to `layer` then places itself, and takes its room out of `free`.
struct FrameLayout {
    FrameLayer layer = FrameLayer::StatusBar;
    CRect free;
};

// WM_RECALCPARENT: sent by a bar to its frame when it needs more or less room.
constexpr UINT WM_RECALCPARENT = 0x0368;

enum class Side { Left, Right, Top, Bottom };

constexpr bool IsUpright(Side side)
{
    return side == Side::Left || side == Side::Right;
}

// Cuts a strip off one side of `free`, at most all of it.
CRect TakeStrip(CRect& free, Side side, int thickness);
