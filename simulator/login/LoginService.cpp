/*
 * Decides whether a login succeeds and keeps the open sessions, with one mutex around both. Check
 * asks for maintenance first, then for a forced result, and only then for the password. It opens
 * no session: the caller does that with OpenSession. Handlers run while the mutex is held, so they
 * must not call back into methods that lock it.
 */
#include "simulator/login/LoginService.h"

#include "simulator/login/Secrets.h"

// The folder is read before usersFile is moved from, because m_authority is declared before
// m_users. Keep that order.
CLoginService::CLoginService(Path usersFile, Credentials demo)
    : m_authority(usersFile.parent_path() / "authority.p12")
    , m_users(std::move(usersFile), std::move(demo))
{
}

LoginVerdict CLoginService::Check(const Credentials& credentials, Clock::time_point now)
{
    const std::scoped_lock lock(m_mutex);
    if (m_maintenance)
        return {LoginCode::Maintenance, *m_maintenance};
    // After ForceResult(17, 2), two checks return 17 and the third looks at the password. A forced
    // Accepted uses up its count too, but the password is still checked.
    if (m_forcedCount > 0) {
        --m_forcedCount;
        if (m_forcedCode != LoginCode::Accepted)
            return {m_forcedCode};
    }
    return CheckPassword(credentials, now);
}

bool CLoginService::IsPasswordRight(const Credentials& credentials) const
{
    const std::scoped_lock lock(m_mutex);
    return m_users.Verify(credentials).has_value();
}

Result<> CLoginService::ChangePassword(cstr user, cstr newPassword)
{
    if (newPassword.GetLength() < shortestPassword || newPassword.GetLength() > longestPassword)
        return Error{0, fmt::format("密碼長度須為 {} 至 {} 個字元", shortestPassword, longestPassword)};
    const std::scoped_lock lock(m_mutex);
    if (!m_users.SetPassword(user, newPassword))
        return Error{0, "無法儲存新密碼"};
    // Counted after the password is stored, so whoever sees the new number and checks again meets
    // the new password.
    ++m_passwordChangeCount;
    return {};
}

std::optional<Credentials> CLoginService::DemoHint() const
{
    const std::scoped_lock lock(m_mutex);
    return m_users.DemoHint();
}

bool CLoginService::NeedsCertificate(cstr user) const
{
    const std::scoped_lock lock(m_mutex);
    return m_users.NeedsCertificate(user);
}

CString CLoginService::OpenSession(cstr user, EndHandler onEnd)
{
    const std::scoped_lock lock(m_mutex);
    // Must come before the new session is stored, or that one would be ended as well.
    EndSessions(SessionEnd::Duplicate, {}, user);
    const CString key = RandomKey();
    m_sessions[key] = {user, std::move(onEnd)};
    return key;
}

void CLoginService::CloseSession(cstr key)
{
    const std::scoped_lock lock(m_mutex);
    m_sessions.erase(key);
}

bool CLoginService::HasSession(cstr key) const
{
    const std::scoped_lock lock(m_mutex);
    return m_sessions.contains(key);
}

CString CLoginService::UserOfSession(cstr key) const
{
    const std::lock_guard lock(m_mutex);
    const auto found = m_sessions.find(key);
    return found == m_sessions.end() ? CString() : found->second.user;
}

std::vector<CString> CLoginService::Users() const
{
    const std::scoped_lock lock(m_mutex);
    std::vector<CString> users;
    for (const auto& [key, session] : m_sessions)
        users.push_back(session.user);
    return users;
}

void CLoginService::ForceResult(int code, int count)
{
    const std::scoped_lock lock(m_mutex);
    m_forcedCode = code;
    m_forcedCount = count;
}

int CLoginService::LogInElsewhere()
{
    const std::scoped_lock lock(m_mutex);
    return EndSessions(SessionEnd::Duplicate, {});
}

void CLoginService::SetMaintenance(std::optional<CString> text)
{
    const std::scoped_lock lock(m_mutex);
    m_maintenance = std::move(text);
    if (m_maintenance)
        EndSessions(SessionEnd::Maintenance, *m_maintenance);
}

void CLoginService::CallKeyWrong(cstr key)
{
    const std::scoped_lock lock(m_mutex);
    // The session is not erased, so HasSession stays true for this key.
    if (const auto session = m_sessions.find(key); session != m_sessions.end())
        session->second.onEnd(SessionEnd::KeyWrong, {});
}

// Checks a user's password. Too many wrong ones lock the name, even an unknown one, so that nobody can find out which
// names exist.
LoginVerdict CLoginService::CheckPassword(const Credentials& credentials, Clock::time_point now)
{
    Failures& failures = m_failures[credentials.user];
    // While the lock lasts, even the right password is refused, and further tries neither count
    // nor prolong it.
    if (now < failures.lockedUntil)
        return {LoginCode::WrongUserOrPassword, "密碼連續錯誤五次，帳號鎖定一分鐘", {}, true};

    if (const auto user = m_users.Verify(credentials)) {
        m_failures.erase(credentials.user);
        return {user->forcedCode, {}, *user};
    }
    // The fifth wrong try sets the lock but still gets the ordinary answer; the sixth within 60
    // seconds is told of the lock. The count restarts at 0, so five new tries follow the lock.
    if (++failures.count == triesBeforeLock)
        failures = {0, now + lockTime};
    if (m_users.IsDamaged())
        return {LoginCode::ServerError, "模擬登入服務的使用者檔 users 已損毀"};
    return {LoginCode::WrongUserOrPassword, "帳號ID或是密碼錯誤"};
}

int CLoginService::EndSessions(SessionEnd why, cstr text, const std::optional<CString>& onlyOf)
{
    // Each handler is called just before its session is erased. Without onlyOf, all sessions end;
    // otherwise those of that user, whatever the case of the name.
    return static_cast<int>(std::erase_if(m_sessions, [&](const auto& entry) {
        const Session& session = entry.second;
        const bool ends = !onlyOf || EqualsNoCase(session.user, *onlyOf);
        if (ends)
            session.onEnd(why, text);
        return ends;
    }));
}
