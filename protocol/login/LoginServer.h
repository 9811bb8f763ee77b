#pragma once

#include "platform/core/Result.h"
#include "protocol/login/LoginGrant.h"

#include <functional>
#include <optional>
#include <stop_token>

struct LoginAnswer {
    int code = VelsResult::Accepted;
    CString text;
    LoginGrant grant;
    bool mustChangePassword = false;
};

// What stands behind the login module: the embedded service, or a link to real servers.
class ILoginServer {
public:
    // The server has ended the session: a VelsNotify type, its code and the server's words. On any thread.
    using EndHandler = std::function<void(int type, int code, cstr text)>;

    virtual ~ILoginServer() = default;

    virtual LoginServerEntry Describe() const = 0;
    virtual LoginGrant GrantBeforeLogin() const = 0;
    virtual CTime Now() const = 0;
    virtual std::optional<DemoLogin> Demo() const = 0;

    // Blocks until the answer is there or `stop` is asked for.
    virtual LoginAnswer LogIn(cstr user, cstr password, cstr applicationId, EndHandler onEnd, std::stop_token stop) = 0;
    virtual void LogOut() = 0;
    virtual Result<> ChangePassword(cstr newPassword) = 0;

    virtual std::vector<UpdateGroup> Versions() const = 0;  // a group a component; text 1 of an entry is the version
    virtual std::vector<UpdateGroup> SystemMessages(int afterSequence) const = 0;
};
