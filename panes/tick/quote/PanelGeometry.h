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
    int bottom = 0;       // bottom of the last row
    int leastBottom = 0;  // the bottom with the rows as close as this font allows
    CRect divider = {};   // the line between parts that stand side by side
};

// What a panel is asked for: to fill the room that it has, or to leave as much of it as it can to others.
enum class PanelAim { Fill, SpareHeight };

// The lower part stands below the upper one where there is height for both, else beside it where both fit at the font's
// full size. Where room is short the rows move together, then the font shrinks. Where it would become hard to read, the
// parts stand side by side again, and the last figures of the upper one are left out; then the last rows of both.
PanelGeometry CalcPanelGeometry(const PanelLayout& layout, int symbolType, const CFontSize& font, const CRect& area,
                                PanelAim aim);
