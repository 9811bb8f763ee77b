#include "trade/accounts/TradeSessionUI.h"

#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "services/Session.h"
#include "services/accounts/TradeSvcAccount.h"
#include "services/trade/MgrNyT2.h"
#include "services/trade/TradeSvcVelc2.h"
#include "trade/accounts/LoginAlertDlg.h"
#include "trade/accounts/LoginIDUpdateDlg.h"
#include "trade/accounts/PswDlg.h"

CTradeSessionUI::CTradeSessionUI(std::function<CWnd*()> dialogOwner)
    : m_dialogOwner(std::move(dialogOwner))
{
    CreateMessageWindow();
}

void CTradeSessionUI::OnSessionStarted(int service)
{
    PostCall(m_hWnd, [this, service] { RunStepsAfterLogin(service); });
}

// Each step may open a dialog, during which the session can end.
void CTradeSessionUI::RunStepsAfterLogin(int service)
{
    const auto isIn = [service] { return GetMgrNyT2().TradeConnState(service) == ConnState::In; };
    const bool isTestAccount = isIn() && GetMgrNyT2().GetTradeService(service)->isTestAccount;
    if (isIn() && !isTestAccount)
        FetchTradeData();
    if (isIn() && !isTestAccount && DealMgr()->GetTradeSetting()->showsLoginAlert)
        LoginAlertDlg(m_dialogOwner()).DoModal();
    if (isIn())
        CheckFirstLoginAccounts(service);
}

void CTradeSessionUI::FetchTradeData()
{
    CLoginIDUpdateDlg(m_dialogOwner()).DoModal();
    if (DealMgr()->TradeConnState() != ConnState::In)
        return;
    CDealMgr::bDelayQuery = false;
    StockMgr()->AskViewsToQuery();
    DealMgr()->GetTradeCenter().SetQueryData(TRUE);
}

void CTradeSessionUI::CheckFirstLoginAccounts(int service)
{
    const CTradeSvcAccount& users = *CTradeSvcAccountVector::FindService(GetMgrNyT2().GetTradeServiceId(service));
    if (!std::ranges::any_of(users.FindUserAcc(users.GetMainUID())->accounts, &AccInfo::mustChangePassword))
        return;
    if (CPswDlg(m_dialogOwner(), service, CPswDlg::Occasion::FirstLogin).DoModal() != IDOK
        || DealMgr()->GetTradeDefaultSetting().logsInAfterPasswordChange)
        Logout();
}
