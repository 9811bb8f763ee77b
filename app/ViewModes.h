#pragma once

#include "platform/windows/Messaging.h"

// How much of the program is on the screen: the main frames, only the mini quote window, or nothing.
enum class ViewMode { Normal, Mini, Hidden };

constexpr UINT WM_VIEW_MODE_CHANGED = WM_APP + 102;  // sent to every top-level window

// The two keys, each one of VK_F1 to VK_F12, that switch the mode from anywhere on the desktop while Ctrl is held.
class CHotkeySetting {
public:
    enum Index { MiniKey = 0, HideKey = 1 };

    virtual UINT GetHotkey(int index) const = 0;  // returns the key at `index`, such as VK_F1; 0 for any other index
    virtual bool ChangeHotkey(int index, UINT key) = 0;

protected:
    ~CHotkeySetting() = default;
};

class IViewModes : public CHotkeySetting {
public:
    virtual ViewMode GetViewMode() const = 0;
    virtual bool SwitchDisplayMode(ViewMode mode) = 0;  // switches to another mode; false: the mode stays as it was
    virtual bool CanHide() const = 0;  // false: on this desktop nothing would lead back from the hidden mode

protected:
    ~IViewModes() = default;

    static inline IViewModes* s_instance = nullptr;
    friend IViewModes* GetViewModes();
};

// Returns the object that switches the mode. Null before the program has started, and after it has ended.
inline IViewModes* GetViewModes()
{
    return IViewModes::s_instance;
}

inline ViewMode GetViewMode()
{
    return GetViewModes() ? GetViewModes()->GetViewMode() : ViewMode::Normal;
}
