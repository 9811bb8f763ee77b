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

// CDropDown shows a window, such as a list, below a control, or above it if there is no room below. The control keeps
// the focus.
class CDropDown {
public:
    // Makes `popup` the kind of window that Open needs.
    static void CreatePopup(CWnd& popup, CWnd& control);

    // Open shows the popup. When the user presses outside of it, `dismiss` is called and must call Close; a press on
    // the control does nothing else.
    void Open(CWnd& popup, CSize size, CWnd& control, std::function<void()> dismiss);
    void Close();
    bool IsOpen() const { return m_outsidePresses != nullptr; }

private:
    HWND m_hwndPopup;
    std::unique_ptr<CDropDownHook> m_outsidePresses;
};
