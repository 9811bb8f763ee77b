#pragma once

#include "platform/core/String.h"

#include <set>

// The exchanges that the login grants. Empty until they are loaded.
class CLoginRights {
public:
    void Load();

    // Granted, and the right has not run out.
    bool IsExchAuthorized(int exchange) const { return m_exchanges.contains(exchange); }
    bool IsAnyExchAuthorized(cstr suffixes) const;  // "TW,TF"

private:
    std::set<int> m_exchanges;
};
