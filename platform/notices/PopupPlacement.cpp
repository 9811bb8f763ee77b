#include "platform/notices/PopupPlacement.h"

#include "platform/drawing/Theme.h"
#include "platform/notices/PopupControl.h"
#include "platform/windows/Monitors.h"

CPoint FindPopupCorner(CSize size, CPoint origin, std::span<const CRect> taken)
{
    std::vector<int> columns{origin.x};
    for (const CRect& other : taken) {
        if (other.left < origin.x)
            columns.push_back(other.left);
    }
    std::ranges::sort(columns, std::greater());
    for (const int right : columns) {
        for (CPoint corner(right, origin.y); corner.x >= size.cx && corner.y >= size.cy;) {
            const CRect wanted(corner - size, size);
            const auto obstacle =
                std::ranges::find_if(taken, [&](const CRect& other) { return other.Intersects(wanted); });
            if (obstacle == taken.end())
                return corner;
            corner.y = obstacle->top;
        }
    }
    return origin;
}

namespace {

std::vector<HWND> s_keptClear, s_shown;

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

std::vector<CRect> GetKeptClearRects()
{
    std::erase_if(s_keptClear, [](HWND window) { return !CWnd::FromHandle(window); });
    std::vector<CRect> rects;
    for (const HWND window : s_keptClear) {
        if (CWnd::FromHandle(window)->IsWindowVisible())
            rects.push_back(GetControlsRect(*CWnd::FromHandle(window)));
    }
    return rects;
}

// On a full screen it lies over an older popup, else over a pinned window, and only then over what was to stay clear.
CPoint FindPlace(const CXTPPopupControl& popup)
{
    std::vector<CRect> taken = GetKeptClearRects();
    const std::size_t controls = taken.size();
    for (const HWND handle : CWnd::GetTopLevelWindows()) {
        const CWnd* const window = CWnd::FromHandle(handle);
        if (window && window->IsWindowVisible() && !window->IsIconic()
            && (window->GetExStyle() & (WS_EX_TOPMOST | WS_EX_NOACTIVATE)) == WS_EX_TOPMOST)
            taken.push_back(window->GetWindowRect());
    }
    const std::size_t windows = taken.size();
    for (const HWND window : s_shown) {
        if (window != popup.GetSafeHwnd())
            taken.push_back(CWnd::FromHandle(window)->GetWindowRect());
    }
    const CSize clearOfStatusBar(Measure::groupGap, Measure::statusBar + Measure::groupGap);
    const CPoint origin = GetMonitors().front().workArea.BottomRight() - clearOfStatusBar;
    for (const std::size_t count : {taken.size(), windows, controls}) {
        const CPoint corner = FindPopupCorner(popup.GetPopupSize(), origin, std::span(taken).first(count));
        if (corner != origin)
            return corner;
    }
    return origin;
}

void ForgetClosedPopups()
{
    std::erase_if(s_shown, [](HWND window) { return !CWnd::FromHandle(window); });
}

}  // namespace

void KeepClearOfPopups(const CWnd& window)
{
    s_keptClear.push_back(window.GetSafeHwnd());
}

void MovePopupsOffControls()
{
    ForgetClosedPopups();
    for (const HWND window : s_shown) {
        auto& popup = dynamic_cast<CXTPPopupControl&>(*CWnd::FromHandle(window));
        const CRect covered = popup.GetWindowRect();
        if (std::ranges::any_of(GetKeptClearRects(), [&](const CRect& rect) { return rect.Intersects(covered); }))
            popup.SetPopupPos(FindPlace(popup));
    }
}

BOOL ShowPopupInCorner(CXTPPopupControl& popup, CWnd* notifyWindow)
{
    ForgetClosedPopups();
    popup.SetPopupPos(FindPlace(popup));
    const BOOL isShown = popup.Show(notifyWindow);
    s_shown.push_back(popup.GetSafeHwnd());
    return isShown;
}
