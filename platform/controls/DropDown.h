#pragma once

#include "platform/windows/MessageLoop.h"

class CWnd;

// Filters all input while a drop-down list is open. IsAnyOpen is true while any such list is open.
class CDropDownHook : public CMessageHook {
public:
    explicit CDropDownHook(std::function<bool(MSG&)> filter)
        : CMessageHook(std::move(filter))
    {
        ++s_openCount;
    }
    ~CDropDownHook() { --s_openCount; }

    static bool IsAnyOpen() { return s_openCount > 0; }

private:
    static inline int s_openCount = 0;
};

// Keeps a popup open below a control, or above it where the screen ends. The focus stays with the control.
class CDropDown {
public:
    // Makes `popup` the kind of window that Open needs.
    static void CreatePopup(CWnd& popup, CWnd& control);

    // Shows the popup. `dismiss` is called for a press outside the popup and must call Close. A press on the control
    // only closes the popup.
    void Open(CWnd& popup, CSize size, CWnd& control, std::function<void()> dismiss);
    void Close();
    bool IsOpen() const { return m_outsidePresses != nullptr; }

private:
    HWND m_hwndPopup;
    std::unique_ptr<CDropDownHook> m_outsidePresses;
};
