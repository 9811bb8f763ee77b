#pragma once

#include "protocol/broker/LoginRecords.h"

// The trade service and the account of an order form. Only the id of the chosen account is stored; GetAccount looks it
// up each time. The choice is forgotten when another user logs in.
class CDealHelper {
public:
    using Time = std::chrono::steady_clock::time_point;

    CDealHelper(int accountKind, std::function<void()> whenChanged);

    // Connects the form with a trade service, and chooses its account. Call this after each login, logout and change of
    // user. Without an id, uses the active service.
    void EnableDeal(cstr tsid, bool isConnected);
    cstr GetTSID() const { return m_tsid; }
    bool IsEnabled() const { return m_isEnabled; }
    bool CanDeal() const;  // true: the form may send orders, and the service is connected

    std::vector<AccInfo> GetAccounts() const;
    std::optional<AccInfo> GetAccount() const;

    void ChooseAccount(cstr accountId);  // stores the user's choice; forms made later start with it
    // Takes the account that was chosen in `form`, if that is for the same kind of account.
    void ShareChoice(const CDealHelper& form);
    // Uses another account for one order, such as the sale of a holding. ReturnAccount restores the chosen one.
    void BorrowAccount(cstr accountId, cstr product = {}, char side = '\0');
    // Restores the chosen account, unless `product` and `side` are those for which BorrowAccount was called. If `side`
    // is NyT_BS::None, only the product counts.
    void ReturnAccountUnlessFor(cstr product, char side);
    void ReturnAccount();
    // The account that the user has chosen after `time`, himself or with a holding; empty: none.
    CString GetAccountChosenSince(Time time) const { return GetChoice().at > time ? GetChoice().accountId : CString(); }

private:
    struct Choice {
        CString accountId;
        Time at{};  // when the user chose the account; 0: the program has chosen it
    };

    const Choice& GetChoice() const { return m_borrowed ? *m_borrowed : m_chosen; }

    const int m_accountKind;
    const std::function<void()> m_whenChanged;
    CString m_tsid, m_user;
    Choice m_chosen;
    std::optional<Choice> m_borrowed;
    CString m_borrowedFor;
    char m_borrowedSide = '\0';
    std::optional<CString> m_default;  // the default account when EnableDeal was last called
    bool m_isEnabled = false;
};
