#pragma once

#include "protocol/broker/LoginRecords.h"

// The service that a form deals with, and the account. Only the account's id is kept: it is looked up at each use.
class CDealHelper {
public:
    CDealHelper(int accountKind, std::function<void()> whenChanged);

    // At every login, logout and change of user. An empty service id means the active service.
    void EnableDeal(cstr tsid, bool isConnected);
    cstr GetTSID() const { return m_tsid; }
    bool IsEnabled() const { return m_isEnabled; }
    bool CanDeal() const;  // it was enabled, and the service still is connected

    std::vector<AccInfo> GetAccounts() const;
    std::optional<AccInfo> GetAccount() const;
    void ChooseAccount(cstr accountId);  // one that is not there leaves the choice empty
    void RememberAccount() const;        // for all forms of its kind

private:
    CString& GetRememberedId() const;

    const int m_accountKind;
    const std::function<void()> m_whenChanged;
    CString m_tsid, m_accountId;
    bool m_isEnabled = false;
};
