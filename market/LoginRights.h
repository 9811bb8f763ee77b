#pragma once

#include "platform/core/String.h"

#include <array>
#include <map>
#include <set>

// What the login says of exchanges and of the broker's order sources. Empty until it is loaded.
class CLoginRights {
public:
    enum class Market { Stock, Future };
    using SourceNames = std::map<CString, CString>;  // by trade ID

    void Load();

    // Granted, and the right has not run out.
    bool IsExchAuthorized(int exchange) const { return m_exchanges.contains(exchange); }
    bool IsAnyExchAuthorized(cstr suffixes) const;  // "TW,TF"

    const SourceNames& GetSourceEntries(Market market) const { return m_sources[static_cast<int>(market)]; }
    std::optional<CString> GetSourceName(Market market, cstr tradeId) const;

private:
    std::set<int> m_exchanges;
    std::array<SourceNames, 2> m_sources;
};
