#pragma once

#include "platform/windows/Wnd.h"
#include "web/StrategyStore.h"

struct VELS_NOTIFY;

struct PageMapNode {
    CString id, text, url;
    std::vector<PageMapNode> children;
};

// A hidden window that follows the login for the web: it fetches the map of the user's web pages, and at the logout
// forgets all that pages knew. The application manager owns the only one.
class CRedirectUrlWnd : public CWnd {
public:
    static constexpr UINT WM_PAGE_MAP_CHANGED = WM_USER + 457;

    static CRedirectUrlWnd* Get() { return s_instance; }  // null before it is created and after its end

    ~CRedirectUrlWnd() override;
    BOOL Create(CWnd* manager);

    static CString GetPageMapUrl();
    void Navigate(cstr url);  // fetches the map unless it is there already; tries once a minute until it comes

    void AddListener(HWND window) { m_listeners.push_back(window); }

    // Empty until the map has come.
    const PageMapNode& GetPageMap() const { return m_map; }
    cstr GetPageJSON() const { return m_json; }
    CString GetPageUrl(cstr id) const;

    void OpenStrategyStore(cstr page) { m_strategyStore.Open(m_hWnd, page); }

    // Texts that pages keep with a work-space of a main frame.
    CString& WorkspaceText(int frameNo, int workspace, int key) { return m_workspaceTexts[{frameNo, workspace, key}]; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnLoginEvent(int kind, const VELS_NOTIFY* notice);
    void OnTimer(UINT_PTR id);

    bool TakeMap(cstr url, cstr json);

    static inline CRedirectUrlWnd* s_instance = nullptr;

    std::vector<HWND> m_listeners;
    CString m_url;
    CString m_json;
    PageMapNode m_map;
    std::map<std::array<int, 3>, CString> m_workspaceTexts;
    CStrategyStore m_strategyStore;
    std::jthread m_worker;
};
