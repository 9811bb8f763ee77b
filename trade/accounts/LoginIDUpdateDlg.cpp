#include "trade/accounts/LoginIDUpdateDlg.h"

#include "modules/trade/logic/DealMgr.h"
#include "services/trade/MgrNyT2.h"

#include <set>

namespace {

constexpr UINT IDD_FETCHING_TRADE_DATA = 227;

// Returns the request that asks the broker about `account`. Null if accounts of its kind need no query, or if its data
// are missing.
TSRequestPtr MakeQuery(const AccInfo& account)
{
    ITSObject* const service = DealMgr()->GetTSObject();
    const TSRequestPtr request = account.kind == AccountKind::Securities ? NyTPRequest_QueryTrade(service)
                                 : account.kind == AccountKind::Futures  ? NyTPRequest_TFX_QueryTrade(service)
                                                                         : nullptr;
    AccInfo current;
    if (!request || !CDealMgr::BuildRequestAccInfo(service, current, account.accountId, {}, account.kind)
        || request->SetAccountInfo(current) < 0)
        return nullptr;
    return request;
}

void AskForHoldings()
{
    std::set<int> kinds;
    for (const AccInfo& account : DealMgr()->GetAccounts())
        kinds.insert(account.kind);
    for (const int kind : kinds)
        GetMgrNyT2().RequestAccountRefresh(DealMgr()->GetActServiceTSID(), kind);
}

}  // namespace

CLoginIDUpdateDlg::CLoginIDUpdateDlg(CWnd* owner)
    : CBusyDlg(IDD_FETCHING_TRADE_DATA, owner)
{
}

void CLoginIDUpdateDlg::WorkUnseen()
{
    for (const AccInfo& account : DealMgr()->GetAccounts()) {
        if (const TSRequestPtr request = MakeQuery(account))
            request->CallNoWait();
    }
    AskForHoldings();
}

void CLoginIDUpdateDlg::Work()
{
    bool goesOn = true;
    for (const AccInfo& account : DealMgr()->GetAccounts())
        goesOn = goesOn && QueryAccount(account);
    AskForHoldings();
    EndDialog(IDYES);
}

void CLoginIDUpdateDlg::OnCancel()
{
    DealMgr()->CancelRequest();
    CBusyDlg::OnCancel();
}

bool CLoginIDUpdateDlg::QueryAccount(const AccInfo& account)
{
    const TSRequestPtr request = MakeQuery(account);
    if (!request)
        return true;
    const TSResultPtr result = DealMgr()->HandleRequest(request);
    if (result && result->GetResultCode() != 0)
        ShowStatus(CDealMgr::GetErrorText(result.get()));
    return result != nullptr;
}
