#pragma once

#include "platform/core/Calendar.h"

// A page that an item of the trade menus names.
struct BrokerMenuPage {
    CString address;  // may hold the macros of addresses
    CString tsid;
    int footerId = 0;
    bool option = false;  // the user is named although several are logged in
    CString parameter;
};

namespace CMenuCustomHandler {

// Opens the page in a window of the program, in the way of that class of the broker's configuration; an unknown class
// opens it plainly. FALSE: the address is no web address, or the user cannot be named to it.
BOOL Handle(cstr className, const BrokerMenuPage& page);

// Fills the four "%s" of the address with ID, date, time and a digest by the footer's rule; without a rule it stays.
CString MakeDigestAddress(cstr address, int footerId, cstr id, CTime now);

}  // namespace CMenuCustomHandler
