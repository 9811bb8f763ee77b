#pragma once

#include "modules/trade/Request.h"
#include "platform/windows/Wnd.h"

// Lets the main thread wait for a request while it continues to handle messages.
class CRequestTracker {
public:
    enum Status : int { Answered = 0, Cancelled = 1, TimedOut = -2 };

    BOOL Init();
    void Fini();  // a running Wait ends as cancelled

    // Returns what must be passed to ITSRequest::Call, so that Wait learns of the request's end.
    NyTP_NOTIFYPARAM GetNotifyParam() const { return {m_receiver.GetSafeHwnd()}; }

    // Waits until the request has ended, and cancels it when the time is up. If a later Wait or dialog keeps this
    // function from returning, `onEnd` is called as soon as the request has ended. The tracker may be destroyed
    // meanwhile. Returns FALSE at once before Init, and inside another Wait.
    BOOL Wait(ITSRequest& request, int timeOutSecs, int* status, std::function<void()> onEnd = {});

    // Ends a running Wait and cancels its request.
    void Abort();

    // Calls `call` at once. During a Wait, calls it only after the result has been used, which `call` could change.
    void CallAfterWait(std::function<void()> call);

    ~CRequestTracker() { Fini(); }

private:
    struct WaitState {
        bool isAborted = false;
        bool isHeldUp = false;  // true: the request has ended, but a later Wait or dialog blocks this one
        std::function<void()> next;
    };

    // Receives the notice that the request has ended.
    struct CReceiver : CWnd {
        LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

        std::function<void()> onEnd;
    };

    CReceiver m_receiver;
    std::weak_ptr<WaitState> m_wait;  // set while a Wait is running
};
