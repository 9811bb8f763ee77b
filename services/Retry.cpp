#include "services/Retry.h"

namespace {

using namespace std::chrono_literals;

constexpr std::chrono::milliseconds FIRST_WAIT = 1s, LONGEST_WAIT = 1min;
constexpr auto CALM = 5min;  // longer than any server takes to refuse

}  // namespace

const MessageMap CRetry::s_messages{&CWnd::s_messages, {{WM_TIMER, &CRetry::OnTimer}}};

void CRetry::AskAgain()
{
    if (std::exchange(m_isWaiting, true))
        return;
    if (!m_hWnd)
        CreateMessageWindow();
    SetTimer(1, static_cast<UINT>(TakeWait(Clock::now()).count()));
}

void CRetry::Cancel()
{
    KillTimer(1);
    m_isWaiting = false;
}

std::chrono::milliseconds CRetry::TakeWait(Clock::time_point now)
{
    const bool isFirst = m_dueAt == Clock::time_point() || now > m_dueAt + CALM;
    m_wait = isFirst ? 0ms : std::clamp(2 * m_wait, FIRST_WAIT, LONGEST_WAIT);
    m_dueAt = now + m_wait;
    return m_wait;
}

void CRetry::OnTimer()
{
    Cancel();
    m_ask();
}
