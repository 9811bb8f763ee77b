#pragma once

#include "platform/core/String.h"

#include <set>

// The sales ids whose customers a user of the order router may follow.
class CSalesAuth {
public:
    // The login names them first; the router has the last word once it is connected.
    void LoadFromLogin();
    void LoadFromRouter();
    // An empty list means all accounts; nullopt means that the user may follow none.
    void Load(const std::optional<std::vector<CString>>& ids);

    bool IsSalesAuthorized(cstr id) const;
    CString GetSalesAuthText() const;  // joined with ","

private:
    bool m_isRefused = false;
    std::set<CString> m_ids;  // numbers filled to seven digits
};

// The message ID under which the router sends reports of securities (1) or of futures and options (2);
// for 0 the broker's id. Empty when there is none.
CString GetTORBrokerInfo(int code);
