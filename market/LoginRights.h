#pragma once

#include "platform/core/String.h"

#include <set>

// The exchanges that the login grants. Empty until they are loaded.
class CLoginRights {
public:
    void Load();

    // True when the login grants the exchange and the right has not expired.
    bool IsExchAuthorized(int exchange) const { return m_exchanges.contains(exchange); }
    bool IsAnyExchAuthorized(cstr suffixes) const;  // true if the login grants one of these exchanges, such as "TW,TF"

private:
    std::set<int> m_exchanges;
};
