#pragma once

#include "modules/trade/Request.h"

class ITSObject;

// CWindowQuery: a window's question to a broker about an account, asked again and again. At most one request is under
// way.
class CWindowQuery {
public:
    ~CWindowQuery() { Cancel(); }

    // Starts a request in place of one that is under way. False: it could not be asked.
    bool Start(ITSObject* service, const TSRequestPtr& request, const NyTP_ACCOUNT_INFO& account,
               NyTP_NOTIFYPARAM notify);
    bool IsUnderWay() const { return m_request != nullptr; }
    std::optional<TSResultPtr> TakeResult(LPARAM cookie);  // nothing: that request was given up
    void Cancel();

private:
    TSRequestPtr m_request;
    LPARAM m_cookie = 0;
};
