#pragma once

#include "protocol/broker/LoginRecords.h"

class CUrlReplace {
public:
    // Replaces [UID], [ACCOUNT], [BRANCH], [NUMBER], [KIND] and [PARAM] in the address of a broker's page. There are no
    // placeholders for secrets. Returns an empty text unless the address is https or on this machine.
    static CString UrlReplace(const AccInfo& account, CString address, cstr parameter = {});
};
