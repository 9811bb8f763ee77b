#pragma once

#include "platform/controls/ComboBox.h"
#include "protocol/broker/LoginRecords.h"

// The accounts of a view that is about one of them. It keeps none of their secrets.
class CAccountList : public CComboBox {
public:
    using Account = NyTP_ACCOUNT_INFO;

    void SetAccounts(const std::vector<Account>& accounts);  // selects no account

    template <class Condition>
    int Find(Condition isWanted) const  // index of the first; -1: none
    {
        const auto found = std::ranges::find_if(m_accounts, isWanted);
        return found != m_accounts.end() ? static_cast<int>(found - m_accounts.begin()) : -1;
    }
    int FindId(cstr accountId) const;
    int FindLast() const;  // the account that was selected last, also before a logout; -1: not listed
    void ForgetLast() { m_last = {}; }
    const Account& At(int index) const { return m_accounts[index]; }

    void Select(int index);  // -1: none
    int GetSelectedIndex() const { return m_selected; }
    const Account* GetSelected() const { return m_selected >= 0 ? &m_accounts[m_selected] : nullptr; }
    UINT GetReasonForNone(cstr tsid) const;  // id of a text

private:
    std::vector<Account> m_accounts;
    Account m_last;
    int m_selected = -1;  // the box may show another account, until its owner has heard of the user's choice
};
