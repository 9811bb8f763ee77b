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

// ILoginServer: the server behind the login module, either the embedded service or a link to real ones.
class ILoginServer {
public:
    // The server has ended the session: a VelsNotify type, its code and the server's words. On any thread.
    // With Version, Configuration and SystemMessages it goes on: there is something new in that list.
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

    // Lists of what is offered. An entry has language, version, address and description; its group is the component.
    virtual std::vector<UpdateGroup> Versions() const = 0;
    // Here it has the file's name, its time as "yyyymmddhhmmss", and its address.
    virtual std::vector<UpdateGroup> Configurations() const { return {}; }
    // The public half, as PEM, of the key that signs these files; empty: another one does.
    virtual std::string FileKey() const { return {}; }

    // Title, "time,sequence" and address; a sequence of -1 says that there is none.
    virtual std::vector<UpdateGroup> SystemMessages(int afterSequence) const = 0;
};
