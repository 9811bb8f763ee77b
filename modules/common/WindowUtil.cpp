#include "modules/common/WindowUtil.h"

#include "platform/windows/MessageLoop.h"

#include <utility>

namespace {

std::vector<HWND> filterWindows;
std::vector<HWND> filterPopups;
std::vector<HWND> hiddenTopWindows;

// The first of the windows that is the target or holds it.
CWnd* FindHolder(const std::vector<HWND>& windows, HWND target)
{
    for (const HWND hwnd : windows) {
        CWnd* window = CWnd::FromHandle(hwnd);
        if (window && (hwnd == target || window->IsChild(CWnd::FromHandle(target))))
            return window;
    }
    return nullptr;
}

bool OfferKey(MSG& message)
{
    if (message.message < WM_KEYFIRST || message.message > WM_KEYLAST || FindHolder(filterPopups, message.hwnd))
        return false;
    CWnd* filter = FindHolder(filterWindows, message.hwnd);
    return filter && filter->PreTranslateMessage(&message);
}

void Add(std::vector<HWND>& list, const std::vector<HWND>& windows)
{
    std::erase_if(list, [&](HWND hwnd) { return !IsWindow(hwnd) || std::ranges::count(windows, hwnd) > 0; });
    list.insert(list.end(), windows.begin(), windows.end());
}

}  // namespace

void velSetFilterHwnd(const std::vector<HWND>& windows)
{
    static const CMessageHook hook(OfferKey);
    Add(filterWindows, windows);
}

void velSetFilterPopupHwnd(const std::vector<HWND>& popups)
{
    Add(filterPopups, popups);
}

int velRemoveFilterHwnd(const std::vector<HWND>& windows)
{
    std::size_t count = 0;
    for (const HWND hwnd : windows)
        count += std::erase(filterWindows, hwnd) + std::erase(filterPopups, hwnd);
    return static_cast<int>(count);
}

void velShowTopWindow(bool show)
{
    if (show) {
        for (const HWND hwnd : std::exchange(hiddenTopWindows, {})) {
            if (CWnd* window = CWnd::FromHandle(hwnd))
                window->ShowWindow(SW_SHOWNA);
        }
        return;
    }
    for (const HWND hwnd : CWnd::GetTopLevelWindows()) {
        CWnd* window = CWnd::FromHandle(hwnd);
        if (window && window->IsWindowVisible() && (window->GetExStyle() & WS_EX_TOPMOST)) {
            window->ShowWindow(SW_HIDE);
            hiddenTopWindows.push_back(hwnd);
        }
    }
}
