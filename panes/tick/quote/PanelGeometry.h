#pragma once

#include "panes/tick/quote/PanelLayout.h"
#include "platform/core/Geometry.h"
#include "ui/style/FontSize.h"

constexpr int MARKET_BUTTON_HEIGHT = 16;

// How the quote panel fills its window. Each part goes down from its first row, with rows of that size.
struct PanelGeometry {
    const CFontRef* textFont = nullptr;
    const CFontRef* digitFont = nullptr;
    CRect firstUpperRow;
    CRect firstLowerRow;  // the bar, then the book or the breadth of a market
    int bottom = 0;       // of the last row
    CRect divider = {};   // between parts that stand side by side
};

// Where room is short the rows move together, then the font shrinks. Where it would become hard to read, the lower
// part moves beside the upper one, whose last figures are then left out. Only after that is anything cut off.
PanelGeometry CalcPanelGeometry(const PanelLayout& layout, int symbolType, const CFontSize& font, const CRect& area);
