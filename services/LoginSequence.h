#pragma once

#include "protocol/broker/LoginRecords.h"

struct LoginFailure {
    int code = VelsResult::ServerError;
    CString reason;
    bool isBrokersRefusal = false;
};

// The dialog that started a login.
class ILoginWatcher {
public:
    virtual void OnLoginStep(cstr line) = 0;

    // OnLoginAccepted or OnLoginFailed ends each login that is not given up.
    virtual void OnLoginAccepted() = 0;
    virtual void OnLoginFailed(const LoginFailure& failure) = 0;

protected:
    ~ILoginWatcher() = default;
};

// LoginSnapshot: values at the moment of the login.
struct LoginSnapshot {
    CString user;
    CString serverTime;   // "yyyymmdd-hhmmss"
    bool hasNews = true;  // not after an automatic login, unless it is the first of its day
};

// The way from name and password to a live session, and out again; the same for both editions, with a dialog or
// without. In the brokerage edition the broker is asked first, and the quote service then takes the broker's ID.
class CLoginSequence {
public:
    // Serves messages while it waits for the broker. Without a watcher a failure ends in the login prompt.
    void Start(const NyTP_LOGIN_INFO& entry, ILoginWatcher* watcher);
    // Ends the session, or gives up the login under way.
    void End();
    // Logs out and in again with the same name and password.
    void Repeat();

    const LoginSnapshot& GetSnapshot() const { return m_snapshot; }
    // The system data depend on the user's rights: the next login fetches them anew.
    void ForgetSystemData() { m_hasSystemData = false; }
    bool IsPassword(cstr password) const { return !password.empty() && password == m_entry.password; }
    void TakeNewPassword(cstr password);                   // `password`: accepted by the server
    cstr GetPassword() const { return m_entry.password; }  // for the broker's own pages only

    // Called by the manager of the login module.
    void OnQuoteServiceAnswer(int code);

private:
    // Steps of a login; false ends it.
    bool TakeBrokersAnswer(const std::optional<ITSResultLogin>& answer);
    bool TakeGrant();
    bool LogInFurtherIds();
    bool LogInIdsOfBefore();

    void LogInToQuoteService(cstr user);
    void LogInFurtherId(cstr uid, cstr password);
    void Finish();
    void Fail(const LoginFailure& failure);
    void Report(cstr line) const;

    NyTP_LOGIN_INFO m_entry;
    std::optional<ITSResultLogin> m_brokersAnswer;  // only during a login
    // An automatic login brings back the IDs that took turns with the main one, and the one in use stays in use.
    std::map<CString, CSecret> m_passwordsBefore;
    CString m_activeIdBefore;
    ILoginWatcher* m_watcher = nullptr;
    int m_attempt = 0;  // counts logins: a step that has served messages sees by it whether its own login still runs
    LoginSnapshot m_snapshot;
    bool m_hasSystemData = false;  // system data are fetched at the first login of a run only
};
