/*
 * Builds, places and hides the popup windows that float over a main frame. A derived class
 * supplies the content through Arrange, which runs on WM_SIZE and before the window appears.
 * Closing hides the window instead of destroying it, so the same bar can be shown again.
 */
#include "frame/main/VelDockBarBase.h"

#include "platform/notices/PopupPlacement.h"
#include "platform/windows/Monitors.h"

const MessageMap CVelDockBarBase::s_messages{&CWnd::s_messages,
                                             {
                                                 {WM_SIZE, &CVelDockBarBase::OnSize},
                                                 {WM_GETMINMAXINFO, &CVelDockBarBase::OnGetMinMaxInfo},
                                                 {WM_CLOSE, &CVelDockBarBase::OnClose},
                                             }};

BOOL CVelDockBarBase::CreateBar(CWnd* frame, cstr title, double widthShare, double heightShare)
{
    const CSize screen = MonitorFromRect(frame->GetWindowRect()).workArea.Size();
    const CRect rect(CPoint(),
                     CSize(static_cast<int>(screen.cx * widthShare), static_cast<int>(screen.cy * heightShare)));
    return CreateEx(WS_EX_TOOLWINDOW | WS_EX_OWNCAPTION, nullptr, title,
                    WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_THICKFRAME, rect, frame);
}

void CVelDockBarBase::ShowAt(CPoint corner)
{
    if (IsWindowVisible())
        return;
    MoveWindow(MovedIntoWorkArea({corner, GetWindowRect().Size()}));
    // MoveWindow brings a WM_SIZE only if the size changes, so a bar that was merely moved is laid
    // out here.
    Arrange(GetClientRect());
    ShowWindow(SW_SHOWNA);
}

void CVelDockBarBase::ShowClearOfOrders()
{
    if (!IsWindowVisible())
        MoveClearOfOrders(*this, MonitorFromRect(GetOwner()->GetWindowRect()).workArea);
    ShowAt(GetWindowRect().TopLeft());
}

void CVelDockBarBase::OnGetMinMaxInfo(MINMAXINFO* limits)
{
    limits->ptMinTrackSize = {160, 40};
}

void CVelDockBarBase::OnClose()
{
    // Runs while the bar is still on the screen, so the derived class can read or empty its
    // controls.
    OnDockFrameClose();
    ShowWindow(SW_HIDE);
}
