#pragma once

#include "platform/core/Files.h"
#include "platform/core/Secret.h"

#include <map>

struct Credentials {
    CString user;
    CSecret password;
};

struct LoginUser {
    CString name;
    bool mustChangePassword = false;
    bool hasOrderRouter = false;
    bool needsCertificate = false;
    int forcedCode = 0;  // code with which each login of this user ends: 3 for the user "code3"

    // True for the user whose login gives the client something to announce, such as a right that runs out.
    bool HasNotices() const { return EqualsNoCase(name, "notices"); }
    // True for the user with a right to US data, which his companion program shows.
    bool HasUSRight() const { return EqualsNoCase(name, "us"); }
    // True for the user who gets the data of Hong Kong late.
    bool LacksLiveHongKong() const { return EqualsNoCase(name, "late"); }
};

// The users file: name, salt, hash and flags with tabs between them, a line a user.
// The demo user, "demo2", "several", "cert", "newpass", "sales", "notices", "us", "late" and "code<N>" need no line:
// they have the demo password until they change it.
class CUsers {
public:
    CUsers(Path file, Credentials demo);

    std::optional<LoginUser> Verify(const Credentials& credentials) const;
    Result<> SetPassword(cstr name, cstr password);
    bool NeedsCertificate(cstr name) const { return Find(name) && Find(name)->user.needsCertificate; }
    cstr DemoUser() const { return m_demo.user; }
    bool IsDamaged() const { return m_isDamaged; }

    // The demo user's name and password, for as long as that password is the well-known one.
    std::optional<Credentials> DemoHint() const;

private:
    struct Entry {
        LoginUser user;
        CString salt, hash;
        bool hasDemoPassword = false;  // true: the password is the demo password of the settings
    };

    using Entries = std::map<CString, Entry, LessNoCase>;

    void Load();
    Result<> Save(const Entries& entries) const;
    std::optional<Entry> Find(cstr typedName) const;  // returns the user with this name, in upper or lower case

    const Path m_file;
    const Credentials m_demo;
    Entries m_entries;
    bool m_isDamaged = false;
};
