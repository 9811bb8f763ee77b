#pragma once

#include "protocol/broker/LoginRecords.h"
#include "services/Retry.h"

struct LoginFailure {
    int code = VelsResult::ServerError;
    CString reason;
    bool isBrokersRefusal = false;
};

// A dialog that starts a login, and is told how it goes.
class ILoginWatcher {
public:
    virtual void OnLoginStep(cstr line) = 0;

    // Each login ends with OnLoginAccepted or OnLoginFailed, unless it is given up.
    virtual void OnLoginAccepted() = 0;
    virtual void OnLoginFailed(const LoginFailure& failure) = 0;

protected:
    ~ILoginWatcher() = default;
};

// LoginSnapshot: who has logged in last, and when.
struct LoginSnapshot {
    CString user;
    CString serverTime;  // "yyyymmdd-hhmmss"
    // Whether windows may open that tell the user something new; false after an automatic login, except for the first
    // one of a day.
    bool hasNews = true;
};

// Logs the user in and out, in both editions, with a login dialog or without. In the brokerage edition the broker is
// asked first, and the quote service then gets the broker's ID.
class CLoginSequence {
public:
    // Begins a login with the name and password in `entry`. Messages are handled while it waits for the broker. If
    // there is no `watcher`, a failure shows the login prompt.
    void Start(const NyTP_LOGIN_INFO& entry, ILoginWatcher* watcher);
    // Ends the session, or gives up the login under way.
    void End();
    // Logs out and in again with the same name and password.
    void Repeat();
    // Repeats the login because a server no longer accepts the session. The more often this happens, the longer it
    // waits.
    void Renew();

    const LoginSnapshot& GetSnapshot() const { return m_snapshot; }
    // Makes the next login fetch the system data again, since they depend on the user's rights.
    void ForgetSystemData() { m_hasSystemData = false; }
    bool IsPassword(cstr password) const { return !password.empty() && password == m_identity.entry.password; }
    void TakeNewPassword(cstr password);  // stores a new password that the server has accepted
    // Returns the password of the session, which must be used only for the broker's own web pages.
    cstr GetPassword() const { return m_identity.entry.password; }

    // CMgrVels calls this function with the answer of the quote service to a login, and when the service ends a
    // session.
    void OnQuoteServiceAnswer(int code);

private:
    // Identity: what a login needs that begins without the user: his name and password, the further login IDs with
    // theirs, and the ID in use.
    struct Identity {
        NyTP_LOGIN_INFO entry;
        std::map<CString, CSecret> furtherIds;
        CString activeId;
    };

    // TakeBrokersAnswer and the functions below are the steps of a login. If one returns false, the login ends.
    bool TakeBrokersAnswer(const std::optional<ITSResultLogin>& answer);
    bool TakeGrant();
    bool LogInFurtherIds();
    bool LogInIdsOfBefore();

    void LogInToQuoteService(cstr user);
    void LogInFurtherId(cstr uid, cstr password);
    void Finish();
    void Fail(const LoginFailure& failure);
    void LogInAgain();
    void Report(cstr line) const;
    Identity GetIdentity() const;

    Identity m_identity;  // the user of the session or login; the further IDs are those of the session before
    std::optional<ITSResultLogin> m_brokersAnswer;  // the broker's answer, kept only during the login
    ILoginWatcher* m_watcher = nullptr;
    // Number of this login: a step that has handled messages must check whether another login has begun.
    int m_attempt = 0;
    LoginSnapshot m_snapshot;
    bool m_hasSystemData = false;  // true when the system data were fetched, which only the first login of a run does
    CRetry m_retry{[this] { LogInAgain(); }};
};
