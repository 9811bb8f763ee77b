#pragma once

#include "simulator/login/Authority.h"
#include "simulator/login/Users.h"

#include <atomic>
#include <chrono>
#include <functional>
#include <mutex>

// LoginCode: the results that the service gives by itself. A tester can make it give any other number.
namespace LoginCode {
constexpr int Accepted = 0;
constexpr int WrongUserOrPassword = 1;
constexpr int Duplicate = 3;
constexpr int Maintenance = 10;
constexpr int UpdateRequired = 17;
constexpr int ServerError = 99;
constexpr int NetworkError = 100;
}  // namespace LoginCode

struct LoginVerdict {
    int code = LoginCode::Accepted;
    CString text;  // explains the code to the user; may be empty
    LoginUser user;
    bool isLocked = false;
};

// SessionEnd: why the service ends a session.
enum class SessionEnd { Duplicate, Maintenance, KeyWrong };

// Checks users and keeps their sessions. Any thread may call it.
class CLoginService {
public:
    using Clock = std::chrono::steady_clock;  // measures real time, because the market's clock can stand still
    using EndHandler = std::function<void(SessionEnd why, cstr text)>;

    static constexpr int triesBeforeLock = 5;
    static constexpr std::chrono::seconds lockTime{60};
    static constexpr int shortestPassword = 4, longestPassword = 12;

    CLoginService(Path usersFile, Credentials demo);

    LoginVerdict Check(const Credentials& credentials, Clock::time_point now = Clock::now());

    // Checks the password of a user who is logged in. A wrong one does not count towards his lock.
    bool IsPasswordRight(const Credentials& credentials) const;
    // How often passwords were changed. While this number stays the same, a password that was right before needs no new
    // check.
    int PasswordChangeCount() const { return m_passwordChangeCount; }

    // Sets a new password. An error holds the text to show. The caller must have checked the user.
    Result<> ChangePassword(cstr user, cstr newPassword);
    std::optional<Credentials> DemoHint() const;
    cstr DemoUser() const { return m_users.DemoUser(); }

    bool NeedsCertificate(cstr user) const;
    CAuthority& Authority() { return m_authority; }
    const CAuthority& Authority() const { return m_authority; }

    // Opens a session and returns its key. A user has only one: a new session ends the older as a duplicate. `onEnd` is
    // called with the service locked, and never after CloseSession has returned.
    CString OpenSession(cstr user, EndHandler onEnd);
    void CloseSession(cstr key);
    bool HasSession(cstr key) const;
    CString UserOfSession(cstr key) const;  // returns the user whose session has this key; empty: none has
    std::vector<CString> Users() const;

    // Functions by which a tester causes faults
    void ForceResult(int code, int count);
    int LogInElsewhere();  // ends all sessions as duplicates, and returns their number
    void SetMaintenance(std::optional<CString> text);
    void CallKeyWrong(cstr key);  // tells the client that the key is wrong, though the session goes on

private:
    struct Session {
        CString user;
        EndHandler onEnd;
    };
    struct Failures {
        int count = 0;
        Clock::time_point lockedUntil;
    };

    LoginVerdict CheckPassword(const Credentials& credentials, Clock::time_point now);
    int EndSessions(SessionEnd why, cstr text, const std::optional<CString>& onlyOf = {});

    mutable std::mutex m_mutex;
    CAuthority m_authority;
    CUsers m_users;
    std::map<CString, Failures, LessNoCase> m_failures;
    std::map<CString, Session> m_sessions;
    std::optional<CString> m_maintenance;
    int m_forcedCode = 0, m_forcedCount = 0;
    std::atomic<int> m_passwordChangeCount = 0;
};
