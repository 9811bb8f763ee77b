#include "trade/reports/AccountViewDlg.h"

#include "modules/common/Messages.h"
#include "modules/trade/logic/AccountMgrInterface.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"

const MessageMap CAccountViewDlg::s_messages{&CDialog::s_messages,
                                             {
                                                 {WM_DESTROY, &CAccountViewDlg::OnDestroy},
                                                 {WM_PAINT, &CAccountViewDlg::OnPaint},
                                                 {WM_TRADE_REQUEST_DONE, &CAccountViewDlg::OnQueryDone},
                                                 {WM_TRADE_QUERIED, &CAccountViewDlg::OnOthersQueried},
                                                 {WM_TRADE_ACCOUNTS, &CAccountViewDlg::OnTradeAccounts},
                                                 {WM_OTHER_TRADE_USER, &CAccountViewDlg::OnOtherUser},
                                             }};

bool CAccountViewDlg::ShowAccount(cstr accountId)
{
    const int index = m_accounts.FindId(accountId);
    if (index >= 0 && index != m_accounts.GetSelectedIndex())
        SelectAccount(index);
    return index >= 0;
}

int CAccountViewDlg::FindUsualAccount(const std::function<bool(const NyTP_ACCOUNT_INFO&)>& isWanted) const
{
    const IAccountMgr* users = DealMgr()->GetAccMgrIF();
    const int last = m_accounts.Find([&](const NyTP_ACCOUNT_INFO& account) {
        return isWanted(account) && account.accountId == DealMgr()->GetLastAccount(account.kind, m_use);
    });
    const int usual = m_accounts.Find([&](const NyTP_ACCOUNT_INFO& account) {
        return isWanted(account) && users
               && account.accountId == users->GetDefAccount(IAccountMgr::DefaultTypeOf(account.kind));
    });
    return last >= 0 ? last : usual >= 0 ? usual : m_accounts.Find(isWanted);
}

void CAccountViewDlg::TakeChosenAccount()
{
    SelectAccount(m_accounts.GetCurSel());
    if (const NyTP_ACCOUNT_INFO* account = GetSelectedAccount())
        DealMgr()->SetLastAccount(account->kind, account->accountId, m_use);
}

void CAccountViewDlg::Query(Asker asker)
{
    if (!GetSelectedAccount())
        return;
    if (!IsWindowVisible() || CDealMgr::bDelayQuery) {
        m_asksWhenPainted = true;
        if (!IsWindowVisible() && (HasAnswer() || IsQuerying()))
            Forget();  // an outdated answer must not be taken for the current one when the view is shown again
        return;
    }
    // Doesn't restart a running query: with frequent notices no answer would ever arrive. Asks again afterwards
    // instead.
    if (IsQuerying()) {
        m_asksAgain = true;
        return;
    }
    m_asker = asker;
    m_asksWhenPainted = false;
    if (!Ask())
        return;
    EnableDlgItem(m_queryButtonId, false);
    if (!HasAnswer())
        ShowNothing(LoadString(IDS_LOADING));
}

void CAccountViewDlg::Forget(cstr reason)
{
    ForgetAnswer();
    m_asksAgain = false;
    EnableDlgItem(m_queryButtonId, true);
    ShowNothing(reason);
}

void CAccountViewDlg::TellOthers()
{
    TradeHub()->PostMessage(WM_TRADE_QUERIED, static_cast<WPARAM>(m_hWnd), GetAskedKind());
}

BOOL CAccountViewDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    ModifyStyle(0, WS_CLIPCHILDREN);
    TradeHub()->AddNotifyWnd(m_hWnd);
    return FALSE;  // FALSE: the focus stays where the user has it
}

void CAccountViewDlg::OnDestroy()
{
    TradeHub()->RemoveNotifyWnd(m_hWnd);
    ForgetAnswer();
    CDialog::OnDestroy();
}

void CAccountViewDlg::OnQueryButton()
{
    if (GetSelectedAccount())
        return Query(Asker::User);
    m_accounts.SetFocus();
    ShowMessageBoxById(this, m_accounts.GetReasonForNone(m_tsid));
}

// Sends the query that has waited until the view is visible. Painting shows that it is, whatever had hidden it before.
void CAccountViewDlg::OnPaint()
{
    if (std::exchange(m_asksWhenPainted, false))
        PostMessage(WM_TRADE_QUERIED);
    CDialog::OnPaint();
}

void CAccountViewDlg::OnQueryDone(WPARAM, LPARAM cookie)
{
    // TakeAnswer may clear m_asksAgain after a failure, so the value is copied before
    const bool asksAgain = m_asksAgain;
    const std::optional<CString> failure = TakeAnswer(cookie);
    if (!failure)
        return;
    EnableDlgItem(m_queryButtonId, true);
    const bool wasUser = m_asker == Asker::User;
    m_asksAgain = false;
    if (asksAgain)
        Query(Asker::Program);
    if (wasUser)
        OnUserAnswered(*failure);
}

void CAccountViewDlg::OnOthersQueried(WPARAM window, LPARAM accountKind)
{
    const bool isForAll = window == 0 || accountKind == 0;
    if (isForAll || (window != static_cast<WPARAM>(m_hWnd) && GetSelectedAccount() && accountKind == GetAskedKind()))
        Query(Asker::Program);
}

void CAccountViewDlg::OnTradeAccounts(TradeAccounts news, const char* tsid)
{
    const bool isGone = news == TradeAccounts::Gone, isKept = news == TradeAccounts::Back && GetSelectedAccount();
    if (isGone ? m_tsid == tsid : !isKept)
        SwitchService(tsid, !isGone);
}

// Forgets the account that was chosen last. The new user may have access to it, too, but begins with his own default.
void CAccountViewDlg::OnOtherUser()
{
    m_accounts.ForgetLast();
}
