#pragma once

#include "protocol/broker/LoginRecords.h"

// The service that a form deals with, and the account. Only the account's id is kept: it is looked up at each use, and
// forgotten once another user trades.
class CDealHelper {
public:
    using Time = std::chrono::steady_clock::time_point;

    CDealHelper(int accountKind, std::function<void()> whenChanged);

    // Call at every login, logout and change of user. An empty service id means the active service.
    void EnableDeal(cstr tsid, bool isConnected);
    cstr GetTSID() const { return m_tsid; }
    bool IsEnabled() const { return m_isEnabled; }
    bool CanDeal() const;  // the helper was enabled, and the service still is connected

    std::vector<AccInfo> GetAccounts() const;
    std::optional<AccInfo> GetAccount() const;

    void ChooseAccount(cstr accountId);  // the user has chosen: forms that are made later start with this account
    void ShareChoice(const CDealHelper& form);  // takes the account chosen in another form of the same kind
    // BorrowAccount: for one order, such as the sale of a holding; then the chosen account comes back.
    void BorrowAccount(cstr accountId, cstr product = {}, char side = '\0');
    void ReturnAccountUnlessFor(cstr product, char side);  // keeps the account for the next sale of that holding
    void ReturnAccount();
    // The account that the user has chosen since then, by hand or with a position; empty: none.
    CString GetAccountChosenSince(Time time) const { return GetChoice().at > time ? GetChoice().accountId : CString(); }

private:
    struct Choice {
        CString accountId;
        Time at{};  // not set: the user has not chosen the account himself
    };

    const Choice& GetChoice() const { return m_borrowed ? *m_borrowed : m_chosen; }

    const int m_accountKind;
    const std::function<void()> m_whenChanged;
    CString m_tsid, m_user;
    Choice m_chosen;
    std::optional<Choice> m_borrowed;
    CString m_borrowedFor;
    char m_borrowedSide = '\0';
    std::optional<CString> m_default;  // the user's usual account when it was last looked up
    bool m_isEnabled = false;
};
