#pragma once

#include "platform/core/String.h"

namespace Ts {

// Proves in a page's address who the user is, without giving his web key away. Valid for that page only, for
// `lifetimeSecs`.
struct PageTicket {
    static constexpr int lifetimeSecs = 60;
    // loginItem is the number of the page that logs the user in to the site. The ticket for this page works only once,
    // and has no user name, since browsers remember addresses.
    static constexpr int loginItem = 3;

    CString user, mainUser;  // owner of the page, and the user who has logged in
    CString service;
    CString time;  // when the ticket was made by the server's clock, in seconds since 1970
    CString item;  // number of the page

    CString Sign(std::string_view webKey) const;
    bool IsCurrent(std::int64_t now) const;  // `now`: the time by the server's clock, in seconds since 1970
};

}  // namespace Ts
