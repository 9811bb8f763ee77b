#pragma once

#include "platform/windows/Wnd.h"
#include "services/SessionHost.h"

// The base of all managers, each of which starts and ends one service module. The manager is also the hidden window to
// which its module posts notices.
class CMgrObj : public CWnd {
public:
    explicit CMgrObj(const char* name)
        : m_name(name)
    {
    }

    const char* GetName() const { return m_name; }

    // InitPre, InitPos, TermPre and TermPos start and end the manager, in this order. TermPre and TermPos are called
    // even if the start has failed.
    virtual bool InitPre() { return true; }  // starts the manager before there is any window
    bool InitPos(CWnd& parent, ISessionHost& host);
    virtual void TermPre() {}  // ends the manager's work while the other modules still work
    virtual void TermPos() {}

    // Adds a window that gets the module's notices, in the order in which they arrive. Windows that no longer exist are
    // skipped. The trade hub and the stock manager are added in CFrameMgr::StartStockManagers.
    void AddListener(HWND window);
    void RemoveListener(HWND window);

protected:
    // Passes the manager's window to its module, as soon as the window exists.
    virtual bool AttachModule() { return true; }

    ISessionHost& Host() const { return *m_host; }
    void SendToListeners(UINT message, WPARAM wParam, LPARAM lParam) const;

private:
    const char* m_name;
    ISessionHost* m_host = nullptr;
    std::shared_ptr<const std::vector<HWND>> m_listeners =
        // A change makes a new list, since SendToListeners may still be going through the old one.
        std::make_shared<std::vector<HWND>>();
};
