/*
 * Connects the order router first and then the message manager's channels, one for each entry of
 * the login's router information, and closes them in the opposite order. The router's events reach
 * listeners unchanged.
 */
#include "services/MgrTOR.h"

#include "modules/log/Log.h"
#include "modules/login/LoginInfo.h"
#include "modules/router/Router.h"
#include "services/VelcMgr.h"

const MessageMap CMgrTOR::s_messages{&CWnd::s_messages, {{WM_ROUTER_EVENT, &CMgrTOR::OnRouterEvent}}};

bool CMgrTOR::AttachModule()
{
    return TORProxyInit(m_hWnd);
}

void CMgrTOR::TermPre()
{
    // Comes first, since closing the line still calls the router module.
    Disconnect();
    TORProxyFini();
}

void CMgrTOR::Connect()
{
    if (!TORConnect())
        return MainLog().Error("CMgrTOR::Connect Failed");
    std::vector<CString> channels;
    for (const TORInfo::Entry& entry : VELSGetTORInfo().entries)
        channels.push_back(entry.name);
    GetMgrMsg().ConnectRouterChannels(channels);
}

void CMgrTOR::Disconnect()
{
    GetMgrMsg().DisconnectRouterChannels();
    TORDisConnect();
}

void CMgrTOR::OnRouterEvent(WPARAM wParam, LPARAM lParam)
{
    SendToListeners(WM_ROUTER_EVENT, wParam, lParam);
}
