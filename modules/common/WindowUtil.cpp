/*
 * Offers keyboard messages to registered windows: the hook looks up the first one that is the
 * message's target or contains it, and its PreTranslateMessage decides whether the key is used up.
 */
#include "modules/common/WindowUtil.h"

#include "platform/windows/MessageLoop.h"

namespace {

std::vector<HWND> filterWindows;

// The first filter window that is the target or holds it.
CWnd* FindFilter(HWND target)
{
    for (const HWND hwnd : filterWindows) {
        CWnd* window = CWnd::FromHandle(hwnd);
        if (window && (hwnd == target || window->IsChild(CWnd::FromHandle(target))))
            return window;
    }
    return nullptr;
}

bool OfferKey(MSG& message)
{
    if (message.message < WM_KEYFIRST || message.message > WM_KEYLAST)
        return false;
    CWnd* filter = FindFilter(message.hwnd);
    return filter && filter->PreTranslateMessage(&message);
}

}  // namespace

void velSetFilterHwnd(const std::vector<HWND>& windows)
{
    static const CMessageHook hook(OfferKey);
    // A window that is named again moves to the end instead of being listed twice; destroyed
    // windows are dropped here too.
    std::erase_if(filterWindows, [&](HWND hwnd) { return !IsWindow(hwnd) || std::ranges::count(windows, hwnd) > 0; });
    filterWindows.insert(filterWindows.end(), windows.begin(), windows.end());
}
