#pragma once

#include "platform/core/String.h"

#include <array>
#include <map>
#include <set>

// What the login says about exchanges and brokers. Empty until it is loaded.
class CLoginRights {
public:
    enum class Market { Stock, Future };
    using SourceNames = std::map<CString, CString>;  // names of the brokers, by their trade ID

    void Load();

    // True when the login grants the exchange and the right has not expired.
    bool IsExchAuthorized(int exchange) const { return m_exchanges.contains(exchange); }
    bool IsAnyExchAuthorized(cstr suffixes) const;  // true if the login grants one of these exchanges, such as "TW,TF"

    const SourceNames& GetSourceEntries(Market market) const { return m_sources[static_cast<int>(market)]; }
    std::optional<CString> GetSourceName(Market market, cstr tradeId) const;

private:
    std::set<int> m_exchanges;
    std::array<SourceNames, 2> m_sources;  // by Market
};
