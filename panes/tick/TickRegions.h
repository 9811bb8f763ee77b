#pragma once

#include "panes/tick/TickModeData.h"
#include "platform/core/Geometry.h"

// Where the views of a tick pane lie. A view that is not shown has an empty rectangle. Neighbours are one pixel apart.
struct TickRegions {
    CRect chart;
    CRect quote;
    CRect tabbed;
    CRect tabs;
};

struct TickRegionWishes {
    std::optional<TabAlign> tabs;  // where the strip of tabs is; nothing: there is no strip
    // returns the height that the quote panel asks for; may be null or return 0
    std::function<int(CSize room)> quoteHeight;
    std::function<int(CSize room)> tabbedHeight;
};

TickRegions LayOutTickRegions(const CRect& area, TickLayout layout, const TickRegionWishes& wishes);

// The kinds that a layout shows beside its tabbed region.
std::vector<int> GetFixedKinds(TickLayout layout);
