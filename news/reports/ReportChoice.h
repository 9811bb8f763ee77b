#pragma once

#include "platform/core/Files.h"

// ReportChoice: the accounts that a sales user follows, and the kinds of their reports.
struct ReportChoice {
    enum Type : int { Securities = 1, Derivatives };
    static constexpr size_t MOST_ACCOUNTS = 1000;

    // GetAccounts returns the customers' accounts that the user follows. Empty if he has chosen them at another broker.
    std::vector<CString> GetAccounts() const;
    // Replaces the accounts to follow by these accounts of the present broker.
    void SetAccounts(std::vector<CString> accounts);
    std::vector<int> GetDisTypes() const;  // returns the chosen values of Type, or both if the user has chosen none

    // The accounts as they are stored in files, each behind the broker's ID. SetStoredAccounts ignores accounts of
    // other brokers.
    std::vector<CString> GetStoredAccounts() const;
    void SetStoredAccounts(const std::vector<CString>& entries);

    // Reads the accounts from the file. Returns false, and changes nothing, when there is no such file.
    bool LoadAccountsFile(const Path& file);
    void SaveAccountsFile(const Path& file, cstr rootName) const;

    CString m_brokerId;
    std::vector<CString> m_accounts;  // numbers of the chosen accounts, with seven digits each
    std::vector<int> m_disTypes;
};

// Returns the path of a file or folder with data about the user's customers. It lies in his own folder, even if he uses
// the shared settings.
Path GetPathOfCustomers(cstr name);

bool IsSalesAuthorized(cstr account);
std::vector<CString> GetSalesAccounts();  // the accounts that the login allows; empty when it allows all
