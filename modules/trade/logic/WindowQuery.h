#pragma once

#include "modules/trade/Request.h"

class ITSObject;

// A query that a window repeats for an account. At most one request runs at a time.
class CWindowQuery {
public:
    ~CWindowQuery() { Cancel(); }

    // Starts a request and cancels the former one. False when it could not start.
    bool Start(ITSObject* service, const TSRequestPtr& request, const NyTP_ACCOUNT_INFO& account,
               NyTP_NOTIFYPARAM notify);
    bool IsUnderWay() const { return m_request != nullptr; }
    std::optional<TSResultPtr> TakeResult(LPARAM cookie);  // nullopt: the request was cancelled or replaced
    void Cancel();

private:
    TSRequestPtr m_request;
    LPARAM m_cookie = 0;
};
