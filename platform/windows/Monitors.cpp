/*
 * Reads the screens from Qt anew on each call, finds the one nearest to a point and fits
 * rectangles into its work area.
 */
#include "platform/windows/Monitors.h"

#include "platform/drawing/internal/QtBridge.h"

#include <QGuiApplication>
#include <QScreen>

std::vector<MonitorInfo> GetMonitors()
{
    EnsureQtApplication();
    std::vector<MonitorInfo> monitors;
    for (const QScreen* screen : QGuiApplication::screens())
        monitors.push_back({FromQt(screen->geometry()), FromQt(screen->availableGeometry())});
    // MonitorFromPoint takes the minimum of this list, which must not be empty.
    if (monitors.empty())
        monitors.emplace_back();
    return monitors;
}

MonitorInfo MonitorFromPoint(CPoint point)
{
    // Adds the horizontal and vertical gaps, 0 inside. The right edge is exclusive: with right =
    // 1920, x = 1920 is 1 away.
    return std::ranges::min(GetMonitors(), {}, [&](const MonitorInfo& monitor) {
        const CRect& bounds = monitor.bounds;
        return std::max({bounds.left - point.x, point.x - bounds.right + 1, 0})
               + std::max({bounds.top - point.y, point.y - bounds.bottom + 1, 0});
    });
}

MonitorInfo MonitorFromRect(const CRect& rect)
{
    return MonitorFromPoint(rect.CenterPoint());
}

CRect MovedIntoWorkArea(const CRect& rect)
{
    const CRect work = MonitorFromRect(rect).workArea;
    // Shrinking first keeps the upper limits of the clamps from falling below the lower ones.
    const CSize size(std::min(rect.Width(), work.Width()), std::min(rect.Height(), work.Height()));
    return {CPoint(std::clamp(rect.left, work.left, work.right - size.cx),
                   std::clamp(rect.top, work.top, work.bottom - size.cy)),
            size};
}
