#pragma once

#include "panes/tick/quote/PanelLayout.h"
#include "platform/core/Geometry.h"
#include "ui/style/FontSize.h"

constexpr int MARKET_BUTTON_HEIGHT = 16;

// Where the parts of the quote panel lie. Each part is given by its first row; its other rows have the same size.
struct PanelGeometry {
    const CFontRef* textFont = nullptr;
    const CFontRef* digitFont = nullptr;
    CRect firstUpperRow;
    // the first row of the lower part, which has the in-out bar; the best bids and asks or the market's breadth follow
    CRect firstLowerRow;
    int bottom = 0;       // bottom of the last row
    int leastBottom = 0;  // `bottom` if the rows were as close as this font allows
    CRect divider = {};   // the line between two parts that are side by side
};

// Fill uses the whole window. SpareHeight leaves as much height as possible to the other views.
enum class PanelAim { Fill, SpareHeight };

// Places the parts of the panel: the lower part below the upper one if the height allows it, or else beside it. In a
// small window the rows get closer, and the font smaller. When the font would become hard to read, the last figures of
// the upper part are left out.
PanelGeometry CalcPanelGeometry(const PanelLayout& layout, int symbolType, const CFontSize& font, const CRect& area,
                                PanelAim aim);
