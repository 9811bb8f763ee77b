#include "frame/main/Monitor.h"

CMonitor::CMonitor(std::vector<CRect> workAreas, const std::vector<CRect>& otherFrames)
    : m_workAreas(std::move(workAreas))
{
    for (int index = 0; index < std::ssize(m_workAreas); ++index)
        m_all.insert(index);
    m_free = m_all;
    for (const CRect& frame : otherFrames)
        m_free.erase(MonitorOfWindow(frame).value_or(-1));
}

std::optional<int> CMonitor::MonitorOfWindow(const CRect& window) const
{
    return FindLargestOverlap(window, m_all);
}

std::optional<int> CMonitor::FindFreeMonitor(int preferred) const
{
    if (m_free.empty())
        return std::nullopt;
    return m_free.contains(preferred) ? preferred : *m_free.begin();
}

std::optional<int> CMonitor::ChooseMonitorFor(const CRect& window) const
{
    return FindFreeMonitor(FindLargestOverlap(window, m_free).value_or(-1));
}

CRect CMonitor::FitRectToMonitor(int index, CRect window) const
{
    const CRect& area = m_workAreas.at(index);
    const CSize size(std::min(window.Width(), area.Width()), std::min(window.Height(), area.Height()));
    return {CPoint(std::clamp(window.left, area.left, area.right - size.cx),
                   std::clamp(window.top, area.top, area.bottom - size.cy)),
            size};
}

// Finds the monitor that holds most of the window. If two hold equally much, takes the later one.
std::optional<int> CMonitor::FindLargestOverlap(const CRect& window, const std::set<int>& among) const
{
    std::optional<int> best;
    int largest = 0;
    for (const int index : among) {
        const CRect overlap = window & m_workAreas[index];
        if (!overlap.IsRectEmpty() && overlap.Width() * overlap.Height() >= largest) {
            largest = overlap.Width() * overlap.Height();
            best = index;
        }
    }
    return best;
}
