#pragma once

#include "platform/core/String.h"

namespace Ts {

// Names a user in the address of a personal page. It does not give his web key away, and is good for that page only,
// for as long as `lifetimeSecs`.
struct PageTicket {
    static constexpr int lifetimeSecs = 60;
    static constexpr int loginItem = 3;  // logs the user in to the site; taken once; names nobody, for browsers keep it

    CString user, mainUser;  // owner of the page, and the user who has logged in
    CString service;
    CString time;  // seconds since 1970
    CString item;  // number of the page

    CString Sign(std::string_view webKey) const;
    bool IsCurrent() const;
};

}  // namespace Ts
