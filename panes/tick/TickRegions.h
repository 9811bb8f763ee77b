#pragma once

#include "panes/tick/TickModeData.h"
#include "platform/core/Geometry.h"

// Where the views of a tick pane lie. What a layout does not have is empty; one pixel is left between neighbours.
struct TickRegions {
    CRect chart;
    CRect quote;
    CRect tabbed;
    CRect tabs;
};

struct TickRegionWishes {
    std::optional<TabAlign> tabs;                // none: no strip
    std::function<int(CSize room)> quoteHeight;  // this and the next function may be null or answer 0
    std::function<int(CSize room)> tabbedHeight;
};

TickRegions LayOutTickRegions(const CRect& area, TickLayout layout, const TickRegionWishes& wishes);

// The kinds that a layout shows beside its tabbed region.
std::vector<int> GetFixedKinds(TickLayout layout);
