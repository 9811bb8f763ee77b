/*
 * Runs a nested message loop for one drag. A hook, in force until the function returns, sees the
 * messages first and sets the flags that end the loop.
 */
#include "platform/windows/internal/Dragging.h"

#include "platform/windows/MessageLoop.h"
#include "platform/windows/internal/Focus.h"

bool FollowDrag(CWnd& window, const std::function<void(CPoint)>& moved)
{
    const HWND hwnd = window.m_hWnd;
    const auto hasCapture = [&] { return HandleOf(CWnd::GetCapture()) == hwnd; };
    bool isReleased = false;
    // The button may be up already; the drag then counts as cancelled.
    bool isCancelled = !IsKeyDown(VK_LBUTTON);
    const CMessageHook hook([&](MSG& message) {
        if (!hasCapture())  // a dialog has opened and ended the drag; its input is not handled here
            return false;
        if (message.message == WM_MOUSEMOVE)
            moved(message.pt);
        isReleased |= message.message == WM_LBUTTONUP;
        isCancelled |= message.message == WM_KEYDOWN && message.wParam == VK_ESCAPE;
        return (message.message >= WM_MOUSEFIRST && message.message <= WM_MOUSELAST)
               || (message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST);
    });

    window.SetCapture();
    RunLoopUntil([&] { return isReleased || isCancelled || !hasCapture(); });
    // After Escape the window still has the capture and must hear of the cancelling. If the
    // capture is lost, neither call is made, as it may now belong to another window.
    if (hasCapture() && !isReleased)
        CancelCapture();
    else if (hasCapture())
        ReleaseCapture();
    return isReleased;
}
