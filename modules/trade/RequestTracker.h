#pragma once

#include "modules/trade/Request.h"
#include "platform/windows/Wnd.h"

// Waits for a request while the main thread goes on serving its messages.
class CRequestTracker {
public:
    enum Status : int { Answered = 0, Cancelled = 1, TimedOut = -2 };

    BOOL Init();
    void Fini();  // ends a wait as cancelled

    // The argument for making the request.
    NyTP_NOTIFYPARAM GetNotifyParam() const { return {m_receiver.GetSafeHwnd()}; }

    // FALSE when it cannot wait: before Init, and inside another wait. A request that is given up is cancelled.
    // The tracker may be destroyed meanwhile. While a later wait or dialog holds up the return of this one, `onEnd`
    // hears of the request's end all the same.
    BOOL Wait(ITSRequest& request, int timeOutSecs, int* status, std::function<void()> onEnd = {});

    // Ends the wait, from a window that runs meanwhile. Without a wait it does nothing.
    void Abort();

    // Calls at once, or, during a wait, after the waiting caller has dealt with the answer: `call` would disturb it.
    void CallAfterWait(std::function<void()> call);

    ~CRequestTracker() { Fini(); }

private:
    struct WaitState {
        bool isAborted = false;
        bool isHeldUp = false;  // true: its notice waits though the request has ended
        std::function<void()> next;
    };

    // CReceiver gets the notice that the request has ended, which wakes the loop.
    struct CReceiver : CWnd {
        LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

        std::function<void()> onEnd;
    };

    CReceiver m_receiver;
    std::weak_ptr<WaitState> m_wait;  // lives as long as a wait
};
