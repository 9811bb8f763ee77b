#pragma once

#include "platform/core/String.h"

#include <set>

// The sales ids whose customers a user of the order router may follow.
class CSalesAuth {
public:
    // Takes the sales IDs that the login grants. LoadFromRouter replaces them once the order router is connected.
    void LoadFromLogin();
    void LoadFromRouter();
    // Replaces the sales IDs. An empty list means all accounts; nullopt means that the user may follow none.
    void Load(const std::optional<std::vector<CString>>& ids);

    bool IsSalesAuthorized(cstr id) const;
    CString GetSalesAuthText() const;  // the sales IDs, joined with ","

private:
    bool m_isRefused = false;
    std::set<CString> m_ids;  // numeric IDs, padded with zeros to seven digits
};

// Returns the name of the channel on which the order router sends its reports: of securities for code 1, of futures and
// options for code 2. For code 0 returns the broker's ID. Empty when there is none.
CString GetTORBrokerInfo(int code);
