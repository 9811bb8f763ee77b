#include "platform/notices/PopupPlacement.h"

#include "platform/drawing/Theme.h"
#include "platform/notices/PopupControl.h"
#include "platform/windows/Monitors.h"

CPoint FindPopupCorner(CSize size, CPoint origin, std::span<const CRect> taken)
{
    for (CPoint corner = origin; corner.x >= size.cx && origin.y >= size.cy;) {
        const CRect wanted(corner - size, size);
        const auto obstacle = std::ranges::find_if(taken, [&](const CRect& other) {
            return other.left < wanted.right && wanted.left < other.right && other.top < wanted.bottom
                   && wanted.top < other.bottom;
        });
        if (obstacle == taken.end())
            return corner;
        corner = obstacle->top >= size.cy ? CPoint(corner.x, obstacle->top) : CPoint(obstacle->left, origin.y);
    }
    return origin;
}

namespace {

std::vector<HWND> s_keptClear;

// The space between and around them may be covered.
CRect GetControlsRect(const CWnd& window)
{
    CRect controls;
    for (const HWND child : window.GetChildren()) {
        if (const CWnd* const control = CWnd::FromHandle(child); control && control->IsWindowVisible())
            controls |= control->GetWindowRect();
    }
    return controls;
}

}  // namespace

void KeepClearOfPopups(const CWnd& window)
{
    s_keptClear.push_back(window.GetSafeHwnd());
}

BOOL ShowPopupInCorner(CXTPPopupControl& popup, CWnd* notifyWindow)
{
    static std::vector<HWND> shown;
    std::erase_if(shown, [](HWND window) { return !CWnd::FromHandle(window); });
    std::vector<CRect> taken;
    for (const HWND window : shown)
        taken.push_back(CWnd::FromHandle(window)->GetWindowRect());
    for (const HWND handle : CWnd::GetTopLevelWindows()) {
        const CWnd* const window = CWnd::FromHandle(handle);
        if (window && window->IsWindowVisible() && !window->IsIconic()
            && (window->GetExStyle() & (WS_EX_TOPMOST | WS_EX_NOACTIVATE)) == WS_EX_TOPMOST)
            taken.push_back(window->GetWindowRect());
    }

    std::erase_if(s_keptClear, [](HWND window) { return !CWnd::FromHandle(window); });
    for (const HWND window : s_keptClear) {
        if (CWnd::FromHandle(window)->IsWindowVisible())
            taken.push_back(GetControlsRect(*CWnd::FromHandle(window)));
    }

    const CSize clearOfStatusBar(Measure::groupGap, Measure::statusBar + Measure::groupGap);
    const CPoint origin = GetMonitors().front().workArea.BottomRight() - clearOfStatusBar;
    popup.SetPopupPos(FindPopupCorner(popup.GetPopupSize(), origin, taken));
    const BOOL isShown = popup.Show(notifyWindow);
    shown.push_back(popup.GetSafeHwnd());
    return isShown;
}
