#pragma once

#include "platform/core/String.h"
#include "platform/windows/Handle.h"

#include <thread>

// StrategyStoreConfig: where to find the store of alert strategies. If the data folder has no StrategyStoreURL.xml, the
// built-in file is read. Both texts are empty when there is no store.
struct StrategyStoreConfig {
    CString store;  // host of the store
    CString urls;   // "Token:address;Home:address;My:address;strategy:address"
};
StrategyStoreConfig GetStrategyStoreConfig();

// The addresses of the store of alert strategies. Its pages open in the user's own browser, which does not know the
// session: instead of the session's key it gets a token that expires soon.
class CStrategyStoreURLMgrImp {
public:
    explicit CStrategyStoreURLMgrImp(const StrategyStoreConfig& config);

    bool IsReady() const { return !m_store.empty() && m_templates.size() >= PAGE_COUNT; }
    CString GetTokenURL() const;
    // Reads the token from the server's reply. False, with nothing changed, if there is none.
    bool TakeToken(std::string_view reply);

    // The addresses of the store's pages, with the token.
    CString GetHomeURL() const { return FillToken(HOME); }
    CString GetMyURL() const { return FillToken(MY); }
    CString GetStrategyURL() const { return FillToken(STRATEGY); }
    cstr GetLogoutURL() const { return m_logoutURL; }

private:
    enum Page { TOKEN, HOME, MY, STRATEGY, PAGE_COUNT };

    CString GetTemplate(Page page) const;  // the page's address without the token; empty unless IsReady
    CString FillToken(Page page) const;

    const CString m_store;
    const std::vector<CString> m_templates;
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
