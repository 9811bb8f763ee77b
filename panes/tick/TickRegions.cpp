/*
 * Cuts a pane's area into rectangles for the chart, the quote panel, the tabbed view and its strip
 * of tabs. The layout decides which cuts are made, and a part that it does not use stays empty.
 * The strip is cut last and takes its height out of the tabbed region, whichever layout made that
 * region.
 */
#include "panes/tick/TickRegions.h"

#include "platform/drawing/Theme.h"

namespace {

constexpr int DIVIDER = 1;
constexpr int CHART_PERCENT = 60;
// the least height of the chart, in percent of the whole; the rest is enough for large letters below it
constexpr int LEAST_CHART_PERCENT = 42;
// In pixels; before the chart gets lower than this, the quote panel loses its last figures.
constexpr int LEAST_CHART_HEIGHT = 150;
constexpr int LEAST_PANEL_HEIGHT = 80;  // in pixels; enough for the five best bids and asks

// The dividing pixel comes off the upper part: with an area from 0 to 300 and a height of 100, the
// lower part starts at 200 and the upper one ends at 199.
void CutBelow(const CRect& area, int height, CRect& upper, CRect& lower)
{
    upper = lower = area;
    lower.top = area.bottom - height;
    upper.bottom = lower.top - DIVIDER;
}

void CutBeside(const CRect& area, int leftPercent, CRect& left, CRect& right)
{
    left = right = area;
    left.right = area.left + area.Width() * leftPercent / 100;
    right.left = left.right + DIVIDER;
}

// A wish is capped so that the chart keeps its least height: of 300 pixels, at most min(174, 150)
// = 150 go below it. Without a wish, or when it returns 0, the share is 40 percent, here 120.
int HeightBelowChart(const CRect& area, const std::function<int(CSize)>& wish, int extra = 0)
{
    const int most = std::min<int>(area.Height() * (100 - LEAST_CHART_PERCENT) / 100,
                                   std::max<int>(area.Height() - LEAST_CHART_HEIGHT, LEAST_PANEL_HEIGHT));
    // The view is asked with the room that the strip leaves, and the strip's height is added to
    // its answer.
    const int wanted = wish ? wish({area.Width(), most - extra}) : 0;
    return wanted > 0 ? std::min(wanted + extra, most) : area.Height() * (100 - CHART_PERCENT) / 100;
}

void CutTabs(TickRegions& regions, TabAlign align)
{
    regions.tabs = regions.tabbed;
    // The edge of the tabbed region moves first and the strip takes its new value, so the two
    // touch without a divider.
    if (align == TabAlign::Top)
        regions.tabs.bottom = regions.tabbed.top += Measure::innerTabs;
    else
        regions.tabs.top = regions.tabbed.bottom -= Measure::innerTabs;
}

}  // namespace

TickRegions LayOutTickRegions(const CRect& area, TickLayout layout, const TickRegionWishes& wishes)
{
    TickRegions regions;
    CRect part;
    switch (layout) {
    case TickLayout::Single: regions.tabbed = area; break;
    case TickLayout::ChartAbove:
        CutBelow(area, HeightBelowChart(area, wishes.tabbedHeight, wishes.tabs ? Measure::innerTabs : 0), regions.chart,
                 regions.tabbed);
        break;
    case TickLayout::ChartBeside: CutBeside(area, CHART_PERCENT, regions.chart, regions.tabbed); break;
    case TickLayout::QuoteInLeft:
        CutBeside(area, CHART_PERCENT, part, regions.tabbed);
        CutBelow(part, HeightBelowChart(part, wishes.quoteHeight), regions.chart, regions.quote);
        break;
    case TickLayout::QuoteInLower:
        CutBelow(area, area.Height() / 2, regions.chart, part);
        CutBeside(part, 50, regions.quote, regions.tabbed);
        break;
    }
    if (wishes.tabs)
        CutTabs(regions, *wishes.tabs);
    return regions;
}

std::vector<int> GetFixedKinds(TickLayout layout)
{
    switch (layout) {
    case TickLayout::Single: return {};
    case TickLayout::ChartAbove:
    case TickLayout::ChartBeside: return {TickKind::Chart};
    default: return {TickKind::Chart, TickKind::Quote};
    }
}
