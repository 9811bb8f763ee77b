#pragma once

#include "platform/core/Calendar.h"

// A page that an item of the trade menus names.
struct BrokerMenuPage {
    CString address;  // may contain macros, which are replaced when the page is opened
    CString tsid;
    int footerId = 0;
    bool option = false;  // true: the address contains the user's name even if several users are logged in
    CString parameter;
};

namespace CMenuCustomHandler {

// Opens the page in a window of the program. `className` is the broker's name for the way to open it; for an unknown
// one the page opens without extras. FALSE: the address is invalid, or must not be told the user's name.
BOOL Handle(cstr className, const BrokerMenuPage& page);

// Replaces the four "%s" in `address` by ID, date, time and a digest, whose rule depends on `footerId`. If there is no
// rule, returns the address unchanged.
CString MakeDigestAddress(cstr address, int footerId, cstr id, CTime now);

}  // namespace CMenuCustomHandler
