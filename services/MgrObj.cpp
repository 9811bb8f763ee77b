/*
 * Gives each manager its message window and sends notices to the listening windows in the order in
 * which they were added.
 */
#include "services/MgrObj.h"

bool CMgrObj::InitPos(CWnd& parent, ISessionHost& host)
{
    m_host = &host;
    // A manager that already has a window counts as started, so its module is not attached twice.
    return m_hWnd || (CreateMessageWindow(&parent) && AttachModule());
}

void CMgrObj::AddListener(HWND window)
{
    auto listeners = *m_listeners;
    // A window that is added twice still gets each notice once.
    if (std::ranges::find(listeners, window) == listeners.end())
        listeners.push_back(window);
    m_listeners = std::make_shared<std::vector<HWND>>(std::move(listeners));
}

void CMgrObj::RemoveListener(HWND window)
{
    auto listeners = *m_listeners;
    std::erase(listeners, window);
    m_listeners = std::make_shared<std::vector<HWND>>(std::move(listeners));
}

void CMgrObj::SendToListeners(UINT message, WPARAM wParam, LPARAM lParam) const
{
    const auto listeners = m_listeners;  // a copy, since a listener may add or remove others
    for (const HWND window : *listeners)
        ::SendMessage(window, message, wParam, lParam);
}
