#include "frame/main/PageGate.h"

#include "frame/main/MainFrame.h"
#include "platform/core/ScopeExit.h"
#include "platform/windows/Question.h"
#include "services/Session.h"

namespace {

constexpr UINT_PTR lookTimer = 1;
constexpr UINT lookMs = 10;

}  // namespace

const MessageMap CPageGate::s_messages{&CWnd::s_messages, {{WM_TIMER, &CPageGate::OnTimer}}};

bool CPageGate::Pass(std::function<bool()> open)
{
    if (!IsPageInUse() && m_steps.empty()) {
        m_open = nullptr;  // else the page that has waited would take the place of this newer one
        return open();
    }
    if (CWnd* question = m_frame.IsWindowEnabled() ? nullptr : GetInnermostModal())
        AskForAnswer(*question);  // brings the open dialog to the front, which must be closed before the page can open
    m_open = std::move(open);
    LookAgainSoon();
    return true;
}

void CPageGate::TakeTurn(std::function<void()> step)
{
    m_steps.push_back(std::move(step));
    LookAgainSoon();
    PostCall(m_hWnd, [this] { OnTimer(); });
}

void CPageGate::OnTimer()
{
    if (m_isTakingStep)
        return;
    const ScopedValue taking(m_isTakingStep, true);
    while (!IsPageInUse() && !m_steps.empty()) {
        const std::function<void()> step = std::move(m_steps.front());
        m_steps.pop_front();
        step();
    }
    if (IsPageInUse())
        return;
    KillTimer(lookTimer);
    if (const std::function<bool()> open = std::exchange(m_open, nullptr); open && IsLoggedIn())
        open();
}

// True while a dialog or a menu is open above the page, or the user drags something. A dialog disables its owner; menus
// and drags capture the mouse.
bool CPageGate::IsPageInUse() const
{
    return !m_frame.IsWindowEnabled() || GetCapture();
}

void CPageGate::LookAgainSoon()
{
    if (m_hWnd || CreateMessageWindow(&m_frame))
        SetTimer(lookTimer, lookMs);
}
