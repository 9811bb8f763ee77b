#pragma once

#include "platform/core/Geometry.h"

#include <optional>
#include <set>
#include <vector>

// Finds a main frame a monitor of its own. Monitors are counted as their work areas are given.
class CMonitor {
public:
    CMonitor(std::vector<CRect> workAreas, const std::vector<CRect>& otherFrames);

    std::optional<int> MonitorOfWindow(const CRect& window) const;  // the monitor that holds most of the window

    // Nothing when there is another frame on each.
    std::optional<int> FindFreeMonitor(int preferred) const;
    std::optional<int> ChooseMonitorFor(const CRect& window) const;

    CRect FitRectToMonitor(int index, CRect window) const;

private:
    std::optional<int> FindLargestOverlap(const CRect& window, const std::set<int>& among) const;

    std::vector<CRect> m_workAreas;
    std::set<int> m_all, m_free;
};
