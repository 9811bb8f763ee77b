#pragma once

#include "protocol/broker/LoginRecords.h"

// The service that a form deals with, and the account. Only the account's id is kept: it is looked up at each use, and
// forgotten once another user trades.
class CDealHelper {
public:
    CDealHelper(int accountKind, std::function<void()> whenChanged);

    // At every login, logout and change of user. An empty service id means the active service.
    void EnableDeal(cstr tsid, bool isConnected);
    cstr GetTSID() const { return m_tsid; }
    bool IsEnabled() const { return m_isEnabled; }
    bool CanDeal() const;  // the helper was enabled, and the service still is connected

    std::vector<AccInfo> GetAccounts() const;
    std::optional<AccInfo> GetAccount() const;

    void ChooseAccount(cstr accountId);         // by the user: forms that are made later start with it
    void ShareChoice(const CDealHelper& form);  // of a form beside this one, unless it is of another kind
    // Of one order, such as the sale of a holding; then the chosen one comes back. One that is not there leaves none.
    void BorrowAccount(cstr accountId, cstr product = {}, char side = '\0');
    void ReturnAccountUnlessFor(cstr product, char side);  // the rest of the holding is there as well
    void ReturnAccount();
    CString GetBorrowedAccount() const { return m_borrowedId.value_or(""); }

private:
    const int m_accountKind;
    const std::function<void()> m_whenChanged;
    CString m_tsid, m_user, m_accountId;
    std::optional<CString> m_borrowedId;
    CString m_borrowedFor;
    char m_borrowedSide = '\0';
    std::optional<CString> m_default;  // the user's usual account when it was last looked up
    bool m_isEnabled = false;
};
