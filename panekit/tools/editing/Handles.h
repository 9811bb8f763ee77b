// The small squares by which a selected drawing is changed.
#pragma once

#include "panekit/tools/drawings/ShownDrawing.h"

// Grip: a drag changes the bar of one point, the value of one point, or with neither the whole drawing.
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
