#pragma once

#include "platform/core/String.h"
#include "platform/windows/Handle.h"

#include <thread>

// The addresses of the store of alert strategies. Its pages open in the user's own browser, which does not know the
// session: instead of the session's key it gets a token that expires soon.
class CStrategyStoreURLMgrImp {
public:
    // Reads StrategyStoreURL.xml from the program's folder or, if there is none, the built-in one.
    CStrategyStoreURLMgrImp();

    bool IsReady() const { return !m_store.empty() && m_templates.size() >= PAGE_COUNT; }  // false: there is no store
    CString GetTokenURL() const { return GetURL(TOKEN, {"[PELM.NyDKEY]", "[VEL.USERID]", "[VEL.PELMAPPID]"}); }
    // Reads the token from the server's reply. False, with nothing changed, if there is none.
    bool TakeToken(std::string_view reply);

    // The addresses of the store's pages, with the token.
    CString GetHomeURL() const { return GetURL(HOME, {m_token}); }
    CString GetMyURL() const { return GetURL(MY, {m_token}); }
    CString GetStrategyURL() const { return GetURL(STRATEGY, {m_token}); }
    cstr GetLogoutURL() const { return m_logoutURL; }

private:
    enum Page { TOKEN, HOME, MY, STRATEGY, PAGE_COUNT };

    // The page's address, with `values` in place of "{0}", "{1}" and so on; empty unless IsReady.
    CString GetURL(Page page, const std::vector<CString>& values) const;

    CString m_store;                   // its host
    std::vector<CString> m_templates;  // "Token:address", "Home:address", "My:address", "strategy:address"
    CString m_token;
    CString m_logoutURL;
};

// Opens pages of the store of alert strategies, with a new token each time.
class CStrategyStore {
public:
    static bool IsAvailable();  // false: there is no store, or nobody is logged in

    // Opens a page of the store: "My", "Strategy", or the home page for anything else. The page appears when its token
    // has arrived, unless `owner` was destroyed meanwhile.
    void Open(HWND owner, cstr page);
    void LogOut();  // ends the token, so that open pages of the store stop working

private:
    void EndToken(cstr logoutURL);

    int m_session = 0;    // counts logouts, to notice answers that belong to an earlier session
    CString m_logoutURL;  // opening this address makes the last token invalid
    std::jthread m_worker;
};
