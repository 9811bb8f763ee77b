/*
 * Carries out trade logins and sends orders for other tests. A login is a queue of steps, each
 * naming a dialog, the button to press and the texts to fill in; the command that opens the first
 * dialog is posted, so that the steps can answer it. Orders go out without a mouse press behind
 * them.
 */
#include "tests/client/LoginSteps.h"

#include "app/commands/ManagerCommands.h"
#include "frame/manager/FrameMgr.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "platform/dialogs/DialogIds.h"
#include "services/Session.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/support/Testing.h"
#include "trade/frame/SendOrders.h"

Step LoginAs(cstr user, cstr password)
{
    return {"輸入登入資料", IDOK, {{IDC_LOGIN_ID, user}, {IDC_LOGIN_PASSWORD, password}}};
}

void Choose(UINT command, std::deque<Step> steps)
{
    TakeSteps([&] { CFrameMgr::Get()->PostMessage(WM_COMMAND, command); }, std::move(steps));
}

void LogInAgain(std::deque<Step> steps)
{
    // The login command is disabled while a user is logged in.
    Logout();
    Choose(ManagerCommand::LogIn, std::move(steps));
}

void Force(cstr command)
{
    REQUIRE(CEmbeddedServices::Shared()->Do(command).starts_with("ok"));
}

CString AccountIds()
{
    std::vector<CString> ids;
    std::ranges::transform(DealMgr()->GetAccounts(), std::back_inserter(ids), &AccInfo::accountId);
    return Join(ids, " ");
}

COrder Send(COrder order, int auth)
{
    SendTradeOrders(COrderTicket::WithoutPress({&order}, auth), nullptr);
    // Sending works on this copy, so the caller has to use the returned order to see what was
    // changed in it.
    return order;
}

COrder Buy(cstr account, cstr symbol, int priceType)
{
    COrder order{.bs = NyT_BS::Buy, .vol = 1000, .prodId = symbol, .accountId = account};
    // The price type only serves to look up a price; the order itself carries just the result.
    order.price = COrderUtil::GetExpectedPrice({.priceType = priceType, .prodId = symbol});
    return Send(order);
}
