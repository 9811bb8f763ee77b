/*
 * Queries the open positions of one or more accounts and keeps the account list in step with the
 * accounts in use. OnQuery fills m_toQuery, and QueryNext starts a request for its first entry.
 * OnRequestDone removes that entry, starts the next request and passes the positions to the
 * derived class. StopQuery ends the run after the last answer, a failure, a timeout or a change of
 * account.
 */
#include "trade/strategy/views/ViewStrategyTitleBase.h"

#include "modules/common/Messages.h"
#include "modules/log/Log.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/controls/ComboBox.h"
#include "platform/dialogs/MessageBox.h"

namespace {

constexpr UINT IDS_TIMED_OUT = 60081;  // 操作逾時

constexpr UINT_PTR queryTimer = 1;
constexpr UINT longestQueryMs = 60'000;

// Adds up the records of the same contract and side. Bought 2, bought 3 and sold 1 of one contract
// become two entries: bought 5 and sold 1. Records that can't be imported are skipped.
std::vector<COrder> MergePositions(const ITSResultTFXQueryOI& records)
{
    std::vector<COrder> positions;
    for (const NyTP_TFX_QUERYOI_REC& record : LegsOf(records)) {
        COrder position;
        if (!position.ImportFutOptQueryOIData(record))
            continue;
        const auto same = std::ranges::find_if(
            positions, [&](const COrder& p) { return p.prodId == position.prodId && p.bs == position.bs; });
        if (same != positions.end())
            same->vol += position.vol;
        else
            positions.push_back(std::move(position));
    }
    return positions;
}

}  // namespace

const MessageMap CViewStrategyTitleBase::s_messages{
    &CViewStrategyBaseFooter::s_messages,
    {
        {ControlEvent{CBN_SELCHANGE, ID_ACCOUNTS}, &CViewStrategyTitleBase::OnAccountSelected},
        {WM_TRADE_REQUEST_DONE, &CViewStrategyTitleBase::OnRequestDone},
        {WM_TIMER, &CViewStrategyTitleBase::OnTimer},
    }};

CViewStrategyTitleBase::CViewStrategyTitleBase(UINT templateId, UINT queryButtonId)
    : CViewStrategyBaseFooter(templateId)
    , m_queryButtonId(queryButtonId)
    , m_deal(AccountKind::Futures, [this] {
        // A running query belongs to the former account, so it ends before the list and the
        // derived class learn of the change.
        StopQuery();
        ShowAccounts();
        OnAccountChanged();
    })
{
}

bool CViewStrategyTitleBase::SetQueryData(cstr accountId, bool queriesAtOnce)
{
    m_deal.BorrowAccount(accountId);
    return !queriesAtOnce || OnQuery();
}

void CViewStrategyTitleBase::DealFor(cstr accountId)
{
    if (accountId.empty())
        m_deal.ReturnAccount();
    else
        m_deal.BorrowAccount(accountId);
}

bool CViewStrategyTitleBase::OnQuery()
{
    StopQuery();
    m_toQuery = GetQueriedAccounts();
    if (!QueryNext())
        return false;
    // Must follow StopQuery and QueryNext, because StopQuery enables the button again.
    EnableDlgItem(m_queryButtonId, false);
    OnQuerying(true);
    return true;
}

std::vector<AccInfo> CViewStrategyTitleBase::GetQueriedAccounts() const
{
    const std::optional<AccInfo> account = m_deal.GetAccount();
    return account ? std::vector{*account} : std::vector<AccInfo>();
}

void CViewStrategyTitleBase::OnAccountSelected()
{
    // The list index is used as an index into the accounts, so the combo box must keep the order
    // in which ShowAccounts adds them. Without a selection the index is negative and nothing
    // happens.
    const std::vector<AccInfo> accounts = m_deal.GetAccounts();
    if (const int chosen = GetDlgItemAs<CComboBox>(ID_ACCOUNTS)->GetCurSel();
        chosen >= 0 && chosen < std::ssize(accounts))
        m_deal.ChooseAccount(accounts[chosen].accountId);
}

void CViewStrategyTitleBase::OnRequestDone(WPARAM, LPARAM cookie)
{
    const std::optional<TSResultPtr> taken = m_query.TakeResult(cookie);
    if (!taken)
        return;
    const TSResultPtr& result = *taken;
    const auto records = result ? NyTPResult_TFXQueryOI(*result) : std::nullopt;
    // Copied before the entry is erased. With accounts A and B, the answer for A starts the query
    // for B before A's positions are passed on. A failure ends the run, so B isn't asked.
    const CString accountId = m_toQuery.front().accountId;
    m_toQuery.erase(m_toQuery.begin());
    if (!records || !QueryNext())
        StopQuery();
    if (records)
        return OnPositionQueryResult(accountId, MergePositions(*records));

    const CString failure = CDealMgr::GetErrorText(result.get());
    TradeLog().Error("CViewStrategyTitleBase CHECK_RESULT Code:{} CodeMsg:{}", result ? result->GetResultCode() : 0,
                     failure);
    if (IsWindowVisible() && !GetInnermostModal())
        ShowMessageBox(this, failure, MB_ICONERROR);
}

void CViewStrategyTitleBase::OnTimer(UINT_PTR)
{
    // Stops the timer before the message box opens, as it would otherwise fire again while the box
    // is open.
    StopQuery();
    if (IsWindowVisible())
        ShowMessageBoxById(this, IDS_TIMED_OUT, MB_ICONEXCLAMATION);
}

void CViewStrategyTitleBase::ShowAccounts()
{
    CComboBox& list = *GetDlgItemAs<CComboBox>(ID_ACCOUNTS);
    const std::optional<AccInfo> chosen = m_deal.GetAccount();
    list.ResetContent();
    for (const AccInfo& account : m_deal.GetAccounts()) {
        const int index = list.AddString(account.displayText);
        // SetCurSel sends no CBN_SELCHANGE, so this doesn't count as a choice by the user.
        if (chosen && chosen->accountId == account.accountId)
            list.SetCurSel(index);
    }
}

bool CViewStrategyTitleBase::QueryNext()
{
    ITSObject* service = DealMgr()->GetTSObject(m_deal.GetTSID());
    if (m_toQuery.empty() || !m_query.Start(service, NyTPRequest_TFXQueryOI(service), m_toQuery.front(), {m_hWnd}))
        return false;
    // Setting the same timer again restarts it, so each account gets its own 60 seconds.
    SetTimer(queryTimer, longestQueryMs);
    return true;
}

void CViewStrategyTitleBase::StopQuery()
{
    m_query.Cancel();
    KillTimer(queryTimer);
    EnableDlgItem(m_queryButtonId, m_deal.GetAccount().has_value());
    OnQuerying(false);
}
