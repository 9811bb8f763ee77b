#pragma once

#include "platform/controls/ComboBox.h"
#include "protocol/broker/LoginRecords.h"

// A drop-down list of accounts, for views that show one account. Passwords and other secrets of the accounts are not
// kept.
class CAccountList : public CComboBox {
public:
    using Account = NyTP_ACCOUNT_INFO;

    void SetAccounts(const std::vector<Account>& accounts);  // fills the list, and clears the selection

    template <class Condition>
    int Find(Condition isWanted) const  // index of the first account that fits; -1: none
    {
        const auto found = std::ranges::find_if(m_accounts, isWanted);
        return found != m_accounts.end() ? static_cast<int>(found - m_accounts.begin()) : -1;
    }
    int FindId(cstr accountId) const;
    // Index of the account selected last, even if the user has logged out since. -1: it isn't listed.
    int FindLast() const;
    void ForgetLast() { m_last = {}; }
    const Account& At(int index) const { return m_accounts[index]; }

    void Select(int index);  // selects the account at `index`; -1: none
    int GetSelectedIndex() const { return m_selected; }
    const Account* GetSelected() const { return m_selected >= 0 ? &m_accounts[m_selected] : nullptr; }
    UINT GetReasonForNone(cstr tsid) const;  // returns the id of a text that tells why no account is selected

private:
    std::vector<Account> m_accounts;
    Account m_last;
    // Index of the account whose data are shown. The box may show another one until its owner has handled the user's
    // choice.
    int m_selected = -1;
};
