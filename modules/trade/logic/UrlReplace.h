#pragma once

#include "protocol/broker/LoginRecords.h"

class CUrlReplace {
public:
    // Fills [UID], [ACCOUNT], [BRANCH], [NUMBER], [KIND] and [PARAM] in the address of a broker's page; there is no
    // placeholder for a secret. Empty for an address that is neither https nor on this machine.
    static CString UrlReplace(const AccInfo& account, CString address, cstr parameter = {});
};
