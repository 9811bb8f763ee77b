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
    if (monitors.empty())
        monitors.emplace_back();
    return monitors;
}

MonitorInfo MonitorFromPoint(CPoint point)
{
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

CRect MovedIntoWorkArea(CRect rect)
{
    const CRect work = MonitorFromRect(rect).workArea;
    rect.MoveToXY(std::max(std::min(rect.left, work.right - rect.Width()), work.left),
                  std::max(std::min(rect.top, work.bottom - rect.Height()), work.top));
    return rect;
}
