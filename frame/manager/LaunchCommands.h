#pragma once

#include "platform/core/String.h"

#include <utility>

// Commands of the broker's web site, which can start the client or reach a running one. Each is a word, a comma, and
// the URL-encoded values "a" (the personal ID), "b" and "c" (a token). The values are never logged or shown.
class CLaunchCommands {
public:
    // Carries out a command of the web site. False if `text` is none.
    bool Obey(cstr text);

    // Returns the personal ID for the next login dialog; empty when none was named.
    CString TakeId() { return std::exchange(m_idForLogin, {}); }

private:
    struct Values {
        CString id, futuresPassword, token;
    };

    void Store(const Values& values);
    void LogIn(const Values& values);
    void Reload(const Values& values);

    Values m_values;
    CString m_idForLogin;
};
