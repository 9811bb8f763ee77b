/*
 * Keeps window handles without duplicates and sends messages to them in order of adding. Send
 * walks by index, so entries must not move during a pass, however deeply nested.
 */
#include "platform/windows/NotifyWindows.h"

#include "platform/core/ScopeExit.h"

#include <algorithm>

bool CNotifyWindows::Add(HWND window)
{
    if (!window || std::ranges::count(m_windows, window) > 0)
        return false;
    // Dead windows are dropped only between passes.
    if (m_passes == 0)
        std::erase_if(m_windows, [](HWND held) { return !IsWindow(held); });
    m_windows.push_back(window);
    return true;
}

bool CNotifyWindows::Remove(HWND window)
{
    const auto found = std::ranges::find(m_windows, window);
    if (!window || found == m_windows.end())
        return false;
    if (m_passes == 0)
        m_windows.erase(found);
    else
        *found = HWND();
    return true;
}

void CNotifyWindows::RemoveAll()
{
    std::ranges::fill(m_windows, HWND());
}

void CNotifyWindows::Send(UINT message, WPARAM wParam, LPARAM lParam)
{
    const ScopedValue inPass(m_passes, m_passes + 1);
    // The count is fixed beforehand, so windows added by handlers wait for the next Send.
    for (std::size_t index = 0, count = m_windows.size(); index < count; ++index)
        SendMessage(m_windows[index], message, wParam, lParam);
}
