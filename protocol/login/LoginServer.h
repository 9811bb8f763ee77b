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

// ILoginServer: the server behind the login module, either the embedded service or a connection to real ones.
class ILoginServer {
public:
    // Called on any thread when the server ends the session, with a VelsNotify type, its code and the server's text.
    // The types Version, Configuration and SystemMessages do not end it: they tell that the server has something new to
    // fetch.
    using EndHandler = std::function<void(int type, int code, cstr text)>;

    virtual ~ILoginServer() = default;

    virtual LoginServerEntry Describe() const = 0;
    virtual LoginGrant GrantBeforeLogin() const = 0;
    virtual CTime Now() const = 0;
    virtual std::optional<DemoLogin> Demo() const = 0;

    // Logs a user in. Blocks until the server has answered or `stop` is requested.
    virtual LoginAnswer LogIn(cstr user, cstr password, cstr applicationId, EndHandler onEnd, std::stop_token stop) = 0;
    virtual void LogOut() = 0;
    virtual Result<> ChangePassword(cstr newPassword) = 0;

    // The program versions on offer. A group is a component; its entries hold language, version, address and
    // description.
    virtual std::vector<UpdateGroup> Versions() const = 0;
    // The configuration files on offer. An entry holds the file's name, its time as "yyyymmddhhmmss", and its address.
    virtual std::vector<UpdateGroup> Configurations() const { return {}; }
    // The public key (PEM) for checking the signatures of offered files. Empty: only the keys installed with the
    // program count.
    virtual std::string FileKey() const { return {}; }

    // The messages for all users. An entry holds the title, "time,sequence" and the address; the sequence is -1 when
    // there is no message.
    virtual std::vector<UpdateGroup> SystemMessages(int afterSequence) const = 0;
};
