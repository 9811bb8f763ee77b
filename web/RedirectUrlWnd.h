#pragma once

#include "services/Retry.h"
#include "web/StrategyStore.h"

struct VELS_NOTIFY;

struct PageMapNode {
    CString id, text, url;
    std::vector<PageMapNode> children;

    CString FindUrl(cstr wantedId) const;  // of a page below this one
};

// A hidden window that prepares web pages at the login and cleans up at the logout: it fetches the map of the user's
// web pages, and later deletes all texts that pages have stored. The application manager owns the only one.
class CRedirectUrlWnd : public CWnd {
public:
    static constexpr UINT WM_PAGE_MAP_CHANGED = WM_USER + 457;

    static CRedirectUrlWnd* Get() { return s_instance; }  // null before the window is created and after it is destroyed

    ~CRedirectUrlWnd() override { s_instance = nullptr; }
    BOOL Create(CWnd* manager);

    void AddListener(HWND window) { m_listeners.push_back(window); }

    // The map of the user's web pages. Empty until it has arrived.
    const PageMapNode& GetPageMap() const { return m_map; }
    cstr GetPageJSON() const { return m_json; }
    CString GetPageUrl(cstr id) const { return m_map.FindUrl(id); }

    void OpenStrategyStore(cstr page) { m_strategyStore.Open(m_hWnd, page); }

    // A text that a web page stores for a work-space of a main frame; null if there are too many.
    CString* FindWorkspaceText(int frameNo, int workspace, int key);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnLoginEvent(int kind, const VELS_NOTIFY* notice);
    void FetchMap();  // unless it is there; tries again until that succeeds
    bool TakeMap(cstr url, cstr json);
    void SetUser(cstr user);  // who uses the web pages from now on; empty: nobody is logged in

    static inline CRedirectUrlWnd* s_instance = nullptr;

    std::vector<HWND> m_listeners;
    CString m_url;
    CString m_json;
    PageMapNode m_map;
    std::map<std::array<int, 3>, CString> m_workspaceTexts;
    CStrategyStore m_strategyStore;
    CRetry m_retry{[this] { FetchMap(); }};
    CString m_user;
    std::jthread m_worker;
};
