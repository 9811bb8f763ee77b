#pragma once

#include "platform/windows/MessageLoop.h"

class CWnd;

// Tells an open list of each press and turn of the wheel outside of it. IsAnyOpen is true while any such list is open.
class CDropDownHook : public CMessageHook {
public:
    // `onOutside` closes the list. It returns true if the press or turn does nothing else, as after a list that the
    // user has opened. A press on a text field moves the cursor there in any case.
    CDropDownHook(const CWnd& popup, std::function<bool(CPoint screen)> onOutside);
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

    // Open shows the popup. When the user presses outside of it, `dismiss` is called and must call Close. Except on a
    // text field, the press does nothing else.
    void Open(CWnd& popup, CSize size, CWnd& control, std::function<void()> dismiss);
    void Close();
    bool IsOpen() const { return m_outsidePresses != nullptr; }

private:
    HWND m_hwndPopup;
    std::unique_ptr<CDropDownHook> m_outsidePresses;
};
