/*
 * Plays a list of pages in a frame, driven by a timer with two ticks per second. OnAutoPlay asks
 * for the list, Start filters it and opens the first page, and OnTimer opens the next one when the
 * ticks of the current page have run out. The player counts as running while m_items isn't empty,
 * and Stop empties it as well as ending the timer and the input hook.
 */
#include "frame/main/AutoPlayer.h"

#include "app/UrlMacros.h"
#include "app/commands/FrameCommands.h"
#include "frame/main/MainFrame.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/common/WindowUtil.h"
#include "pages/dialogs/PageDialogs.h"
#include "platform/core/Files.h"

namespace {

constexpr UINT_PTR tickTimer = 3;
constexpr int ticksPerSecond = 2;

}  // namespace

const MessageMap CAutoPlayer::s_messages{&CWnd::s_messages,
                                         {
                                             {Command{FrameCommand::AutoPlay}, &CAutoPlayer::OnAutoPlay},
                                             {WM_TIMER, &CAutoPlayer::OnTimer},
                                         }};

void CAutoPlayer::Start(const CPlayList& list)
{
    m_items = list.items;
    // Leaves out pages whose file was deleted, unless no page would be left.
    const auto isGone = [](const CPlayItem& item) {
        const Path file(ExpandUrlMacros(item.url).c_str());
        return file.is_absolute() && !FileExists(file);
    };
    // For an empty list all_of is true too, so nothing is erased, and the check of IsPlaying below
    // stops the player.
    if (!std::ranges::all_of(m_items, isGone))
        std::erase_if(m_items, isGone);
    m_next = 0;
    m_workspace = m_frame.GetCurWorkspace();
    if (!IsPlaying() || (!GetSafeHwnd() && !CreateMessageWindow(&m_frame)))
        return Stop();
    SetTimer(tickTimer, 1000 / ticksPerSecond);
    m_inputHook.emplace([this](MSG& message) { return OnInput(message); });
    OpenNext();
}

void CAutoPlayer::Stop()
{
    KillTimer(tickTimer);
    m_inputHook.reset();
    m_items.clear();
}

void CAutoPlayer::OnAutoPlay()
{
    std::optional<CPlayList> list;
    // The guard lives only within this if statement, so it is gone before Start opens a page.
    if (CSingleDBChecker guard; guard.Check(&m_frame))
        list = AskPlayList(&m_frame, m_frame.GetMenus().GetPageMenus());
    if (list)
        Start(*list);
}

void CAutoPlayer::OnTimer()
{
    const bool isWatched = m_frame.IsWindowEnabled() && m_frame.IsWindowVisible() && !m_frame.IsIconic();
    if (!isWatched || m_frame.GetCurWorkspace() != m_workspace)
        Stop();
    else if (IsPlaying() && --m_ticksLeft <= 0 && !IsUserBusy())
        OpenNext();
}

// Stops the player after a key or a right click. Escape does nothing else; other input also goes to the page.
bool CAutoPlayer::OnInput(const MSG& message)
{
    const bool isKey = message.message == WM_KEYDOWN && message.wParam != VK_F6;
    const CWnd* target = isKey || message.message == WM_RBUTTONDOWN ? FromHandle(message.hwnd) : nullptr;
    if (!target || target->GetTopLevelParent() != &m_frame)
        return false;
    Stop();
    return isKey && message.wParam == VK_ESCAPE;
}

void CAutoPlayer::OpenNext()
{
    // The list must not be empty here, or the remainder below would divide by zero.
    const CPlayItem item = m_items[m_next];
    m_next = (m_next + 1) % m_items.size();
    // 10 seconds give 20 ticks. The clamp turns a negative time into 0, so that the next tick may
    // move on, and keeps the product within an int.
    m_ticksLeft = std::clamp(item.seconds, 0, INT_MAX / ticksPerSecond) * ticksPerSecond;
    m_frame.ExecuteCommandString(ExpandUrlMacros(item.url, m_frame.GetWorkspaces().GetCurrentSymbol()),
                                 CWorkspaces::OPEN_BY_ITSELF | CWorkspaces::OPEN_IN_PLAY);
}
