#pragma once

#include "platform/core/String.h"
#include "platform/windows/Handle.h"

#include <thread>

// StrategyStoreConfig: from StrategyStoreURL.xml in the data folder, else built in. Both texts are empty when there is
// no store.
struct StrategyStoreConfig {
    CString store;  // host of the store
    CString urls;   // "Token:address;Home:address;My:address;strategy:address"
};
StrategyStoreConfig GetStrategyStoreConfig();

// The addresses of the store of alert strategies. Its pages open in the user's own browser, which has no part in the
// session: in place of the session's key it gets a token that soon runs out.
class CStrategyStoreURLMgrImp {
public:
    explicit CStrategyStoreURLMgrImp(const StrategyStoreConfig& config);

    bool IsReady() const { return !m_store.empty() && m_templates.size() >= PAGE_COUNT; }
    CString GetTokenURL() const;
    bool TakeToken(std::string_view reply);  // false, and nothing changed, when `reply` holds none

    // The addresses with the token
    CString GetHomeURL() const { return FillToken(HOME); }
    CString GetMyURL() const { return FillToken(MY); }
    CString GetStrategyURL() const { return FillToken(STRATEGY); }
    cstr GetLogoutURL() const { return m_logoutURL; }

private:
    enum Page { TOKEN, HOME, MY, STRATEGY, PAGE_COUNT };

    CString GetTemplate(Page page) const;  // empty unless it is ready
    CString FillToken(Page page) const;

    const CString m_store;
    const std::vector<CString> m_templates;
    CString m_token;
    CString m_logoutURL;
};

// The way to the store for one session at a time.
class CStrategyStore {
public:
    static bool IsAvailable();  // false: there is no store, or nobody is logged in

    // "My" and "Strategy" have pages of their own. It asks for a token first; what comes after the owner's end is
    // dropped.
    void Open(HWND owner, cstr page);
    void LogOut();  // the store's pages open no more

private:
    void EndToken(cstr logoutURL);

    int m_session = 0;    // grows with each logout
    CString m_logoutURL;  // the address that ends the last token
    std::jthread m_worker;
};
