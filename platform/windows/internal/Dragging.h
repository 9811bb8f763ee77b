#pragma once

#include "platform/windows/Wnd.h"

// Captures the mouse and calls `moved` with each new place of the pointer on the screen, until the left button is
// released. False when the drag was broken off: by Escape, by losing the capture or by the window's end.
bool FollowDrag(CWnd& window, const std::function<void(CPoint)>& moved);
