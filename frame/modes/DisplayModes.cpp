#include "frame/modes/DisplayModes.h"

#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "app/settings/Config.h"
#include "frame/modes/MiniWindow.h"
#include "modules/log/Log.h"
#include "modules/login/LoginTypes.h"
#include "platform/hotkeys/HotKeyHook.h"
#include "platform/notices/PopupControl.h"
#include "platform/system/TrayIcon.h"
#include "services/Session.h"
#include "services/VelcMgr.h"

namespace {

// Hides all windows, and lists those that must be shown again: all but tips and menus. The active window comes first in
// the list. Windows that stay on top come last, since a key pressed there can send an order.
void HideAllWindows(std::vector<HWND>& toBringBack)
{
    if (CWnd* holder = CWnd::GetCapture())
        holder->SendMessage(WM_CANCELMODE);
    const HWND active = HandleOf(CWnd::GetActiveWindow());
    for (const HWND handle : CWnd::GetTopLevelWindows()) {
        CWnd* window = CWnd::FromHandle(handle);
        if (!window || !window->IsWindowVisible())
            continue;
        if (!(window->GetExStyle() & WS_EX_NOACTIVATE) || window->IsKindOf<CXTPPopupControl>())
            toBringBack.push_back(handle);
        window->ShowWindow(SW_HIDE);
    }
    std::ranges::stable_partition(
        toBringBack, [](HWND handle) { return !(CWnd::FromHandle(handle)->GetExStyle() & WS_EX_TOPMOST); });
    std::ranges::stable_partition(toBringBack, [active](HWND handle) { return handle == active; });
}

// Shows the windows again, and activates only the first: any other that was activated would stay active and in front.
void BringBack(std::vector<HWND>& windows)
{
    const std::vector<HWND> handles = std::exchange(windows, {});
    for (const HWND handle : handles | std::views::reverse) {
        if (CWnd* window = CWnd::FromHandle(handle))
            window->ShowWindow(handle == handles.front() ? SW_SHOW : SW_SHOWNA);
    }
}

}  // namespace

const MessageMap CDisplayModes::s_messages{&CWnd::s_messages,
                                           {
                                               {WM_HOT_KEY, &CDisplayModes::OnHotKey},
                                               {WM_LOGIN_EVENT, &CDisplayModes::OnLoginEvent},
                                           }};

CDisplayModes::CDisplayModes(std::function<void(ViewMode)> onChanged)
    : m_onChanged(std::move(onChanged))
{
    s_instance = this;
    CreateMessageWindow();
    m_hook = std::make_unique<CHotKeyHook>(m_hWnd);
    GetStockMgr()->AddNotifyWnd(m_hWnd);
    LoadHotkeys();
}

CDisplayModes::~CDisplayModes()
{
    CloseMiniWindow();
    GetStockMgr()->RemoveNotifyWnd(m_hWnd);
    s_instance = nullptr;
}

CMiniWindow* CDisplayModes::GetMiniWindow() const
{
    return m_mode == ViewMode::Mini ? m_miniWindow.get() : nullptr;
}

UINT CDisplayModes::GetHotkey(int index) const
{
    return index == MiniKey || index == HideKey ? m_settings.hotKeys[index] : 0;
}

bool CDisplayModes::ChangeHotkey(int index, UINT key)
{
    if (GetHotkey(index) == 0 || key < VK_F1 || key > VK_F12)
        return false;
    if (std::exchange(m_settings.hotKeys[index], key) != key) {
        RegisterHotkeys();
        SaveSettings();
    }
    return true;
}

// Switches to another mode. The user can leave the main frames only while quotes arrive. He can always return to them,
// or a lost connection would lock him out.
bool CDisplayModes::SwitchDisplayMode(ViewMode mode)
{
    if (mode == m_mode)
        return true;
    if (m_mode == ViewMode::Normal && !(IsQuoteDataFlowing() && GetMainFrame()))
        return false;
    if (mode == ViewMode::Hidden && !CanHide())
        return false;

    CloseMiniWindow();
    if (m_mode == ViewMode::Normal)
        HideAllWindows(m_ofNormalMode);
    else if (mode == ViewMode::Hidden)
        HideAllWindows(m_ofMiniMode);

    if (mode == ViewMode::Mini && !m_miniWindow)
        m_miniWindow = std::make_unique<CMiniWindow>(m_settings);
    if (mode == ViewMode::Mini && !m_miniWindow->Open())
        mode = ViewMode::Normal;
    m_previousMode = std::exchange(m_mode, mode);
    if (mode == ViewMode::Normal)
        BringBack(m_ofNormalMode);
    if (mode != ViewMode::Hidden)
        BringBack(m_ofMiniMode);
    m_onChanged(mode);
    GetMgrAlert().SetShowAletMsg(mode == ViewMode::Normal);
    for (const HWND window : GetTopLevelWindows())
        ::SendMessage(window, WM_VIEW_MODE_CHANGED);
    return m_mode != m_previousMode;
}

bool CDisplayModes::CanHide() const
{
    return m_isHideKeyOurs || CTrayIcon::IsAvailable();
}

void CDisplayModes::OnHotKey(WPARAM key, LPARAM)
{
    if (key == GetHotkey(MiniKey)) {
        if (m_mode != ViewMode::Hidden)
            SwitchDisplayMode(m_mode == ViewMode::Normal ? ViewMode::Mini : ViewMode::Normal);
    } else if (key == GetHotkey(HideKey)) {
        SwitchDisplayMode(m_mode == ViewMode::Hidden ? m_previousMode : ViewMode::Hidden);
    }
}

void CDisplayModes::OnLoginEvent(int kind, const VELS_NOTIFY* notice)
{
    if (kind == VelsNotify::Connection && notice->code == VelsResult::Accepted
        && m_settingsFolder != GetConfig().GetUserDataFolder())
        LoadHotkeys();
}

// Leaves the mini mode: the mini window has nothing to show after a logout, and the next login needs a main frame.
void CDisplayModes::OnLoggedOut()
{
    if (m_mode == ViewMode::Mini)
        SwitchDisplayMode(ViewMode::Normal);
    m_previousMode = ViewMode::Normal;
}

void CDisplayModes::LoadHotkeys()
{
    m_settingsFolder = GetConfig().GetUserDataFolder();
    m_settings = m_savedSettings = MiniModeSettings::Load(m_settingsFolder);
    RegisterHotkeys();
}

void CDisplayModes::RegisterHotkeys()
{
    m_hook->UnregisterAll();
    for (const int index : {MiniKey, HideKey}) {
        const UINT key = GetHotkey(index);
        const bool isOurs = m_hook->Register(key);
        if (index == HideKey)
            m_isHideKeyOurs = isOurs;
        if (!isOurs)
            MainLog().Info("The desktop does not give us Ctrl+F{}", key - VK_F1 + 1);
    }
}

void CDisplayModes::SaveSettings()
{
    if (CMiniWindow* window = GetMiniWindow())
        window->StoreState();
    if (m_settings != m_savedSettings) {
        m_savedSettings = m_settings;
        m_settings.Save(m_settingsFolder);
    }
}

// Hides the mini window. It is not destroyed, since one of its own handlers may have called this function.
void CDisplayModes::CloseMiniWindow()
{
    if (!GetMiniWindow())
        return;
    SaveSettings();
    m_miniWindow->Close();
}
