#pragma once

#include "platform/core/Files.h"

// ReportChoice: the accounts that a sales user follows, and the kinds of their reports.
struct ReportChoice {
    enum Type : int { Securities = 1, Derivatives };
    static constexpr size_t MOST_ACCOUNTS = 1000;

    std::vector<CString> GetAccounts() const;         // empty while the login is with another broker
    void SetAccounts(std::vector<CString> accounts);  // accounts of the present broker
    std::vector<int> GetDisTypes() const;             // both types when none is chosen

    // The accounts as files have them, with the broker's id in front. Those of other brokers are dropped.
    std::vector<CString> GetStoredAccounts() const;
    void SetStoredAccounts(const std::vector<CString>& entries);

    // False: there is no such file, and nothing has changed.
    bool LoadAccountsFile(const Path& file);
    void SaveAccountsFile(const Path& file, cstr rootName) const;

    CString m_brokerId;
    std::vector<CString> m_accounts;  // seven digits each
    std::vector<int> m_disTypes;
};

// Place of the file or folder of that name. Customers are the user's own, also where he shares his settings.
Path GetPathOfCustomers(cstr name);

bool IsSalesAuthorized(cstr account);
std::vector<CString> GetSalesAccounts();  // accounts that the login names; empty when the user may follow all
