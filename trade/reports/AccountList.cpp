/*
 * Fills the drop-down list and keeps a reduced copy of each account at the same index. Select
 * records the shown account and also remembers it in m_last, which outlives SetAccounts, so that
 * FindLast can find it after the list has been filled again.
 */
#include "trade/reports/AccountList.h"

#include "modules/trade/logic/DealMgr.h"

namespace {

constexpr UINT IDS_LOG_IN_FIRST = 37449;    // 請登入系統
constexpr UINT IDS_NO_ACCOUNT = 37450;      // 無交易帳號可供查詢
constexpr UINT IDS_CHOOSE_ACCOUNT = 37451;  // 請選擇查詢的交易帳號

}  // namespace

void CAccountList::SetAccounts(const std::vector<Account>& accounts)
{
    m_selected = -1;
    m_accounts.clear();
    ResetContent();
    for (const Account& account : accounts) {
        // Copies chosen fields only; a field added here is kept in memory with the list.
        m_accounts.push_back({.kind = account.kind,
                              .accountId = account.accountId,
                              .displayText = account.displayText,
                              .uid = account.uid,
                              .hasCredit = account.hasCredit});
        AddString(account.displayText);
    }
}

int CAccountList::FindId(cstr accountId) const
{
    return Find([&](const Account& account) { return account.accountId == accountId; });
}

int CAccountList::FindLast() const
{
    return Find([this](const Account& account) {
        return account.kind == m_last.kind && account.accountId == m_last.accountId;
    });
}

void CAccountList::Select(int index)
{
    m_selected = index;
    // With -1 the account remembered before stays, so clearing the selection doesn't lose it.
    if (index >= 0)
        m_last = m_accounts[index];
    SetCurSel(index);
}

UINT CAccountList::GetReasonForNone(cstr tsid) const
{
    if (DealMgr()->TradeConnState(tsid) < ConnState::In)
        return IDS_LOG_IN_FIRST;
    return m_accounts.empty() ? IDS_NO_ACCOUNT : IDS_CHOOSE_ACCOUNT;
}
