#pragma once

#include "platform/core/Object.h"
#include "platform/core/String.h"
#include "platform/windows/MessageMap.h"

class CWnd;

// CmdHandlerInfo: given to OnCmdMsg to find out who would handle a command, without running it.
struct CmdHandlerInfo {
    CCmdTarget* target = nullptr;
};

// NotificationInfo: the `extra` of OnCmdMsg for a WM_NOTIFY.
struct NotificationInfo {
    NMHDR* header;
    LRESULT* result;
};

// A class with a message map, to which commands can be offered.
class CCmdTarget : public CObject {
public:
    // OnCmdMsg handles a command or an update request; TRUE: it was handled. `extra` is a CCmdUI* for
    // CN_UPDATE_COMMAND_UI. Override OnCmdMsg to pass commands on to other objects.
    virtual BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo);

protected:
    virtual const MessageMap& Messages() const { return s_messages; }
    static const MessageMap s_messages;

    BOOL RunCommandEntry(MessageKey::Kind kind, UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo);
};

// CCmdUI: the state of a command, which an update handler sets: enabled, ticked, its text. Menus, bars and controls
// derive classes that also show the state.
class CCmdUI {
public:
    explicit CCmdUI(UINT id = 0)
        : m_nID(id)
    {
    }
    virtual ~CCmdUI() = default;

    virtual void Enable(BOOL on = TRUE) { m_enabled = on != FALSE; }
    virtual void SetCheck(int check = 1) { m_check = check; }
    virtual void SetRadio(BOOL on = TRUE) { SetCheck(on ? 1 : 0); }
    virtual void SetText(cstr text) { m_text = text; }
    void ContinueRouting() { m_continueRouting = true; }

    // Asks `target` for the command's state. A command without an update handler is enabled when it has a handler; else
    // it is disabled or, without `disableIfNoHandler`, left alone. TRUE when an update handler ran.
    BOOL DoUpdate(CCmdTarget* target, BOOL disableIfNoHandler);

    bool IsEnabled() const { return m_enabled; }
    int GetCheck() const { return m_check; }
    cstr GetText() const { return m_text; }

    UINT m_nID;
    int m_nIndex = 0;          // position of the item in its menu or bar
    CWnd* m_pOther = nullptr;  // the bar that contains the item; null if none does, as for menus

private:
    friend class CCmdTarget;

    bool m_enabled = true;
    int m_check = 0;
    CString m_text;
    bool m_continueRouting = false;
};
