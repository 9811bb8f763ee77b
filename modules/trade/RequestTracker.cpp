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

BOOL CRequestTracker::Wait(ITSRequest& request, int timeOutSecs, int* status)
{
    if (!m_receiver.GetSafeHwnd() || !m_isAborted.expired())
        return FALSE;
    const auto isAborted = std::make_shared<bool>(false);
    m_isAborted = isAborted;

    const std::chrono::seconds timeOut(timeOutSecs);
    const auto deadline = std::chrono::steady_clock::now() + timeOut;
    RunLoopUntil([&] { return *isAborted || !request.IsRunning(); }, timeOut);

    if (!*isAborted && request.GetResult()) {
        *status = Answered;
    } else {
        *status = std::chrono::steady_clock::now() < deadline ? Cancelled : TimedOut;
        request.Cancel();
    }
    return TRUE;
}

void CRequestTracker::Abort()
{
    if (const auto isAborted = m_isAborted.lock()) {
        *isAborted = true;
        PostCall([] {});
    }
}
