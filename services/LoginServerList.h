#pragma once

#include "modules/login/LoginTypes.h"
#include "platform/core/Files.h"

// The login servers that an installation names in "Vels.cfg". With none, the embedded one is used.
struct CLoginInfo {
    static CLoginInfo Load(const Path& folder);

    std::vector<LoginServerEntry> servers;
    bool EnableHostSel = false;  // may the user choose among them?
};
