/*
 * Keeps the main thread in a nested message loop until a request ends, is aborted or runs out of
 * time. Wait owns the state of its wait and m_wait only observes it, so Abort and CallAfterWait
 * reach it while Wait runs and find nothing afterwards.
 */
#include "modules/trade/RequestTracker.h"

#include "platform/windows/MessageLoop.h"

BOOL CRequestTracker::Init()
{
    return m_receiver.GetSafeHwnd() || m_receiver.CreateMessageWindow();
}

void CRequestTracker::Fini()
{
    Abort();
    if (m_receiver.GetSafeHwnd())
        m_receiver.DestroyWindow();
}

LRESULT CRequestTracker::CReceiver::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_TRADE_REQUEST_DONE && onEnd)
        return onEnd(), 0;
    return CWnd::WindowProc(message, wParam, lParam);
}

BOOL CRequestTracker::Wait(ITSRequest& request, int timeOutSecs, int* status, std::function<void()> onEnd)
{
    // A held-up Wait doesn't block a new one, as its request has already ended.
    if (const auto other = m_wait.lock(); !m_receiver.GetSafeHwnd() || (other && !other->isHeldUp))
        return FALSE;
    const auto wait = std::make_shared<WaitState>();
    m_wait = wait;
    m_receiver.onEnd = [&request, onEnd = std::move(onEnd), waiting = std::weak_ptr(wait)] {
        // Calls `onEnd` only if Wait cannot return: PostCall gives Wait the time to do so first. The notice may also
        // come from an earlier request, so IsRunning is asked.
        PostCall([=, &request] {
            if (const auto held = waiting.lock(); held && !held->isAborted && !request.IsRunning() && onEnd) {
                held->isHeldUp = true;
                onEnd();
            }
        });
    };

    const std::chrono::seconds timeOut(timeOutSecs);
    const auto deadline = std::chrono::steady_clock::now() + timeOut;
    RunLoopUntil([&] { return wait->isAborted || !request.IsRunning(); }, timeOut);

    // From here on only locals are used, because the tracker may be gone after the loop. An end
    // without a result counts as Cancelled before the deadline and as TimedOut after it.
    if (!wait->isAborted && request.GetResult()) {
        *status = Answered;
    } else {
        *status = std::chrono::steady_clock::now() < deadline ? Cancelled : TimedOut;
        request.Cancel();
    }
    // Posted rather than called, so that Wait's caller uses the result first.
    if (wait->next)
        PostCall(std::move(wait->next));
    return TRUE;
}

void CRequestTracker::Abort()
{
    if (const auto wait = m_wait.lock()) {
        wait->isAborted = true;
        // The empty call wakes the loop, which then sees isAborted.
        PostCall([] {});
    }
}

void CRequestTracker::CallAfterWait(std::function<void()> call)
{
    if (const auto wait = m_wait.lock(); wait && !wait->isHeldUp)
        wait->next = std::move(call);
    else
        call();
}
