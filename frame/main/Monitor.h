#pragma once

#include "platform/core/Geometry.h"

#include <optional>
#include <set>
#include <vector>

// Finds a monitor for a main frame, if possible one without another frame. A monitor's number is its index in
// `workAreas`.
class CMonitor {
public:
    CMonitor(std::vector<CRect> workAreas, const std::vector<CRect>& otherFrames);

    std::optional<int> MonitorOfWindow(const CRect& window) const;  // the monitor that holds most of the window

    // Finds a monitor without another frame, if possible `preferred`. Nothing when every monitor has one.
    std::optional<int> FindFreeMonitor(int preferred) const;
    std::optional<int> ChooseMonitorFor(const CRect& window) const;

    CRect FitRectToMonitor(int index, CRect window) const;

private:
    std::optional<int> FindLargestOverlap(const CRect& window, const std::set<int>& among) const;

    std::vector<CRect> m_workAreas;
    std::set<int> m_all, m_free;
};
