#pragma once

#include "app/ViewModes.h"
#include "frame/modes/MiniModeSettings.h"
#include "platform/windows/Wnd.h"

class CHotKeyHook;
class CMiniWindow;
struct VELS_NOTIFY;

// Switches between the main frames, the mini window and an empty desktop, and brings back exactly what it has hidden.
class CDisplayModes : public CWnd, public IViewModes {
public:
    // Make this object after the stock manager, and delete it before.
    explicit CDisplayModes(std::function<void(ViewMode)> onChanged);
    ~CDisplayModes() override;

    CMiniWindow* GetMiniWindow() const;  // the mini window; null outside the mini mode

    // false: the desktop keeps the key for itself by which the user would leave the hidden mode
    bool IsHideKeyOurs() const { return m_isHideKeyOurs; }

    // shows the main frames again if the user was in the mini mode; not called when the same session is only renewed
    void OnLoggedOut();
    void SaveSettings();

    // Overrides of IViewModes
    UINT GetHotkey(int index) const override;
    bool ChangeHotkey(int index, UINT key) override;
    ViewMode GetViewMode() const override { return m_mode; }
    bool SwitchDisplayMode(ViewMode mode) override;
    bool CanHide() const override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnHotKey(WPARAM key, LPARAM);
    void OnLoginEvent(int kind, const VELS_NOTIFY* notice);

    void LoadHotkeys();  // loads all settings of the user who is logged in
    void RegisterHotkeys();
    void CloseMiniWindow();

    const std::function<void(ViewMode)> m_onChanged;
    Path m_settingsFolder;
    MiniModeSettings m_settings, m_savedSettings;
    std::unique_ptr<CHotKeyHook> m_hook;
    bool m_isHideKeyOurs = false;
    std::unique_ptr<CMiniWindow> m_miniWindow;
    ViewMode m_mode = ViewMode::Normal, m_previousMode = ViewMode::Normal;
    // the windows of each mode that are hidden while another mode is on, topmost first
    std::vector<HWND> m_ofNormalMode, m_ofMiniMode;
};
