#include "services/Session.h"

#include "app/settings/VersionInfo.h"
#include "modules/log/Log.h"
#include "modules/login/Login.h"
#include "modules/login/LoginInfo.h"
#include "services/VelcMgr.h"

bool IsTradeLoginEdition()
{
    return !GetVersionInfo().edition.empty();
}

int GetLoginState()
{
    return VELSGetConnState();
}

bool IsLoggedIn()
{
    return GetLoginState() != ConnState::Out;
}

cstr GetLoginUser()
{
    return GetVelcMgr().session.GetSnapshot().user;
}

bool HasLoginNews()
{
    return GetVelcMgr().session.GetSnapshot().hasNews;
}

bool IsQuoteDataFlowing()
{
    return GetMgrNyd().GetState() == QuoteLine::DataFlowing;
}

void Logout()
{
    GetVelcMgr().GetHost().OnUserLeaves();
    GetVelcMgr().session.End();
}

void EndSession(cstr reason)
{
    MainLog().Info("The session has ended: {}", reason);
    GetVelcMgr().session.End();
    GetVelcMgr().GetHost().ShowLoginPrompt(reason);
}

void LoginOrLogout()
{
    ISessionHost& host = GetVelcMgr().GetHost();
    if (!IsLoggedIn())
        host.RunLoginDialog();
    else if (host.AskToLogOut())
        Logout();
}

void DoRelogin()
{
    GetVelcMgr().session.Repeat();
}

int GetOrderRouterState()
{
    const TORInfo router = VELSGetTORInfo();
    if (router.address.empty() || router.kind == 0)
        return 0;
    return router.kind == 1 ? 4 : router.kind == 3 ? 2 : 1;
}

bool IsOrderRouterAvailable()
{
    return GetOrderRouterState() != 0;
}

bool HasMatchReports()
{
    const int router = GetOrderRouterState();
    return router == 1 || router == 2;
}
