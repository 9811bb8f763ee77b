#include "services/TradeManagers.h"

#include "app/settings/AppIni.h"
#include "app/settings/VersionInfo.h"
#include "modules/log/Log.h"
#include "modules/login/LoginInfo.h"
#include "modules/router/Router.h"
#include "modules/trade/TradeNotice.h"
#include "modules/trade/TradeObject.h"
#include "modules/trade/TradeProxy.h"
#include "modules/trade/logic/OrderUtil.h"
#include "platform/resources/Resources.h"
#include "services/VelcMgr.h"

namespace {

constexpr UINT IDS_TRADE_PROGRAM_ID = 10015;  // NyTObj.NyTAppKORVAN

}  // namespace

const MessageMap CMgrNyT2::s_messages{&CWnd::s_messages, {{WM_TRADE_NOTICE, &CMgrNyT2::OnTradeNotice}}};

bool CMgrNyT2::InitPre()
{
    if (!NyTInit(LoadString(IDS_TRADE_PROGRAM_ID)))
        return false;
    NyTSetVersionNum(GetVersionInfo().version);
    NyTSetExecOrderType(GetAppIni().execOrder);
    return NyTInitData(APPID);
}

bool CMgrNyT2::AttachModule()
{
    return NyTPInit(m_hWnd);
}

void CMgrNyT2::TermPre()
{
    NyTPFini();
}

void CMgrNyT2::TermPos()
{
    NyTFini();
}

int CMgrNyT2::TradeConnState(int service) const
{
    NyTP_TSINFO info;
    const ITSObject* object = NyTPGetTSInfo(service, info) ? NyTPGetTSObject(info.tsid) : nullptr;
    return object ? object->GetState() : ConnState::Out;
}

void CMgrNyT2::OnTradeNotice(int kind, LPARAM handle)
{
    if (const TradeNotice notice = NyTGetNotify(handle); notice.kind == kind)
        SendToListeners(WM_TRADE_NOTICE, kind, reinterpret_cast<LPARAM>(&notice));
}

const MessageMap CMgrTOR::s_messages{&CWnd::s_messages, {{WM_ROUTER_EVENT, &CMgrTOR::OnRouterEvent}}};

bool CMgrTOR::AttachModule()
{
    return TORProxyInit(m_hWnd);
}

void CMgrTOR::TermPre()
{
    Disconnect();
    TORProxyFini();
}

void CMgrTOR::Connect()
{
    COrderUtil::SetFeeSpec(VELSGetUserInfo(LoginItem::BrokerValue, "FeeRate"));
    COrderUtil::SetTaxSpec(VELSGetUserInfo(LoginItem::BrokerValue, "TaxRate"));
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
