#pragma once

#include "platform/windows/Wnd.h"
#include "services/SessionHost.h"

// Drives one service module, and is the hidden window that the module posts to.
class CMgrObj : public CWnd {
public:
    explicit CMgrObj(const char* name)
        : m_name(name)
    {
    }

    const char* GetName() const { return m_name; }

    // Life of a manager, in this order. TermPre and TermPos also follow a start that failed or never ran.
    virtual bool InitPre() { return true; }  // runs before there is any window
    bool InitPos(CWnd& parent, ISessionHost& host);
    virtual void TermPre() {}  // runs while the other modules still work
    virtual void TermPos() {}

    // Listeners are sent the module's notices in the order in which they came; dead ones are passed over. The trade hub
    // and the stock manager are added in CFrameMgr::StartStockManagers.
    void AddListener(HWND window);
    void RemoveListener(HWND window);

protected:
    // Called once the window exists: hands it to the module.
    virtual bool AttachModule() { return true; }

    ISessionHost& Host() const { return *m_host; }
    void SendToListeners(UINT message, WPARAM wParam, LPARAM lParam) const;

private:
    const char* m_name;
    ISessionHost* m_host = nullptr;
    std::shared_ptr<const std::vector<HWND>> m_listeners =
        std::make_shared<std::vector<HWND>>();  // the list is replaced, never changed
};
