/*
 * Shows a popup beside a control and calls its owner back when the user presses or turns the wheel
 * elsewhere. Open creates the hook that watches for this and Close destroys it, so IsOpen simply
 * reports whether the hook exists.
 */
#include "platform/controls/DropDown.h"

#include "platform/windows/Monitors.h"
#include "platform/windows/Wnd.h"

namespace {

CRect PlaceBeside(const CRect& control, CSize size)
{
    const CRect screen = MonitorFromRect(control).workArea;
    // The popup goes above only if it does not fit below but does fit above. If neither side has
    // room, it stays below and is moved into the work area.
    const bool above = control.bottom + size.cy > screen.bottom && control.top - size.cy >= screen.top;
    return MovedIntoWorkArea({CPoint(control.left, above ? control.top - size.cy : control.bottom), size});
}

}  // namespace

CDropDownHook::CDropDownHook(const CWnd& popup, std::function<bool(CPoint screen)> onOutside)
    : CMessageHook([hwndPopup = popup.m_hWnd, onOutside = std::move(onOutside)](MSG& message) {
        const bool isOfMouse = message.message == WM_MOUSEACTIVATE || message.message == WM_MOUSEWHEEL;
        return isOfMouse && message.hwnd != hwndPopup && onOutside(message.pt);
    })
{
    ++s_openCount;
}

void CDropDown::CreatePopup(CWnd& popup, CWnd& control)
{
    // Without WS_EX_NOACTIVATE, a click on the popup would take the focus from the control.
    popup.CreateEx(WS_EX_NOACTIVATE | WS_EX_TOOLWINDOW, nullptr, "", WS_POPUP | WS_BORDER, {}, &control);
}

void CDropDown::Open(CWnd& popup, CSize size, CWnd& control, std::function<void()> dismiss)
{
    m_hwndPopup = popup.m_hWnd;
    popup.MoveWindow(PlaceBeside(control.GetWindowRect(), size));
    popup.ShowWindow(SW_SHOWNA);
    m_outsidePresses = std::make_unique<CDropDownHook>(popup, [dismiss = std::move(dismiss)](CPoint) {
        dismiss();
        return true;
    });
}

void CDropDown::Close()
{
    m_outsidePresses.reset();
    if (CWnd* popup = CWnd::FromHandle(m_hwndPopup))
        popup->ShowWindow(SW_HIDE);
}
