#pragma once

#include "platform/core/String.h"

#include <set>

// CSalesAuth tells which customers a user of the order router may follow. A sales ID is the number of a customer's
// account.
class CSalesAuth {
public:
    // Takes the sales IDs that the login grants. LoadFromRouter replaces them once the order router is connected.
    void LoadFromLogin();
    void LoadFromRouter();
    // Load replaces the accounts that the user may follow. An empty list means all accounts, nullopt none.
    void Load(const std::optional<std::vector<CString>>& ids);

    bool IsSalesAuthorized(cstr id) const;
    CString GetSalesAuthText() const;  // the sales IDs, joined with ","

private:
    bool m_isRefused = false;
    std::set<CString> m_ids;  // accounts that the user may follow; numbers are padded with zeros to seven digits
};

// GetTORBrokerInfo returns the name of the channel on which the order router sends its reports: of securities if `code`
// is 1, of futures and options if it is 2. For 0 it returns the broker's ID. Empty: the login names none.
CString GetTORBrokerInfo(int code);
