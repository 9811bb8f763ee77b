#pragma once

#include "modules/login/LoginTypes.h"
#include "platform/core/Files.h"

// The login servers named in "Vels.cfg". If there are none, the embedded server is used.
struct CLoginInfo {
    static CLoginInfo Load(const Path& folder);

    std::vector<LoginServerEntry> servers;
    bool EnableHostSel = false;  // true if the user may choose the server
};
