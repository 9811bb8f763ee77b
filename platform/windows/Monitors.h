// The screens of the desktop, in screen coordinates.
#pragma once

#include "platform/core/Geometry.h"

#include <vector>

struct MonitorInfo {
    CRect bounds;
    CRect workArea;  // the part that the desktop's own bars leave free
};

std::vector<MonitorInfo> GetMonitors();      // the primary one first; never empty
MonitorInfo MonitorFromPoint(CPoint point);  // the screen nearest to the point
MonitorInfo MonitorFromRect(const CRect& rect);

// Shifts a rectangle until it lies in the work area of its monitor, and shrinks one that is too large.
CRect MovedIntoWorkArea(const CRect& rect);
