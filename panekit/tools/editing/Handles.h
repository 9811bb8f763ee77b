// The small squares on a selected drawing that the user drags to change it.
#pragma once

#include "panekit/tools/drawings/ShownDrawing.h"

// Grip: what dragging a handle changes: the bar of point `barOf`, the value of point `valueOf`, or, if neither is set,
// the position of the whole drawing.
struct Grip {
    std::optional<int> barOf;
    std::optional<int> valueOf;

    bool IsWhole() const { return !barOf && !valueOf; }
};

struct Handle {
    CRect square;
    Grip grip;
    UINT cursor = 0;
};

std::vector<Handle> GetHandles(const CShownDrawing& shown);
std::optional<Handle> FindHandleAt(const CShownDrawing& shown, CPoint point);
void DrawHandles(CDC& dc, const CShownDrawing& shown);
