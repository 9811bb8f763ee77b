#include "platform/controls/DropDown.h"

#include "platform/windows/Monitors.h"
#include "platform/windows/Wnd.h"

namespace {

bool IsPress(UINT message)
{
    constexpr UINT presses[] = {WM_LBUTTONDOWN,   WM_LBUTTONDBLCLK, WM_RBUTTONDOWN, WM_MBUTTONDOWN,
                                WM_NCLBUTTONDOWN, WM_NCRBUTTONDOWN, WM_MOUSEWHEEL};
    return std::ranges::count(presses, message) > 0;
}

CRect PlaceBeside(const CRect& control, CSize size)
{
    const CRect screen = MonitorFromRect(control).workArea;
    const bool above = control.bottom + size.cy > screen.bottom && control.top - size.cy >= screen.top;
    return MovedIntoWorkArea({CPoint(control.left, above ? control.top - size.cy : control.bottom), size});
}

}  // namespace

void CDropDown::CreatePopup(CWnd& popup, CWnd& control)
{
    popup.CreateEx(WS_EX_NOACTIVATE | WS_EX_TOOLWINDOW, nullptr, "", WS_POPUP | WS_BORDER, {}, &control);
}

void CDropDown::Open(CWnd& popup, CSize size, CWnd& control, std::function<void()> dismiss)
{
    m_hwndPopup = popup.m_hWnd;
    popup.MoveWindow(PlaceBeside(control.GetWindowRect(), size));
    popup.ShowWindow(SW_SHOWNA);
    m_outsidePresses = std::make_unique<CDropDownHook>(
        [hwndPopup = popup.m_hWnd, hwndControl = control.m_hWnd, dismiss](MSG& message) {
            if (!IsPress(message.message) || message.hwnd == hwndPopup)
                return false;
            const bool onControl = message.hwnd == hwndControl;
            const auto ownCopy = dismiss;  // a copy, because the call destroys this hook and `dismiss` with it
            ownCopy();
            return onControl;
        });
}

void CDropDown::Close()
{
    m_outsidePresses.reset();
    if (CWnd* popup = CWnd::FromHandle(m_hwndPopup))
        popup->ShowWindow(SW_HIDE);
}
