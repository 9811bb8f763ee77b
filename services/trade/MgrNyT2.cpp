// CMgrNyT2: its start and end, its services and their state. Logins and passwords are in TradeLogin.cpp.
#include "services/trade/MgrNyT2.h"

#include "app/settings/AppIni.h"
#include "app/settings/VersionInfo.h"
#include "modules/log/Log.h"
#include "modules/login/TradeBoard.h"
#include "modules/trade/TradeObject.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/resources/Resources.h"
#include "services/accounts/AccountMgr.h"
#include "services/accounts/TradeSvcAccount.h"
#include "services/trade/TradeSvcVelc2.h"

namespace {

constexpr UINT IDS_TRADE_PROGRAM_ID = 10015;  // NyTObj.NyTAppKORVAN

}  // namespace

const MessageMap CMgrNyT2::s_messages{&CWnd::s_messages, {{WM_TRADE_NOTICE, &CMgrNyT2::OnTradeNotice}}};

CMgrNyT2::CMgrNyT2()
    : CMgrObj("MgrNyT2")
{
}

CMgrNyT2::~CMgrNyT2() = default;

bool CMgrNyT2::InitPre()
{
    if (!NyTInit(LoadString(IDS_TRADE_PROGRAM_ID)))
        return false;
    NyTSetVersionNum(GetVersionInfo().version);
    NyTSetExecOrderType(GetAppIni().execOrder);
    return NyTInitData(APPID);
}

// Loads the trade services, but does not fail if there are none: the quote edition runs without a broker, and the trade
// edition asks the user.
bool CMgrNyT2::AttachModule()
{
    LoadServices();
    return m_tracker.Init();
}

bool CMgrNyT2::LoadServices()
{
    if (!m_services.empty())
        return true;
    if (!NyTPInit(m_hWnd)) {
        MainLog().Error("CMgrNyT::InitPos() NyTPInit fails.");
        return false;
    }
    for (int index = 0; index < NyTPGetTSCount(); ++index) {
        NyTP_TSINFO info;
        if (!NyTPGetTSInfo(index, info)) {
            MainLog().Error("CMgrNyT::InitPos() NyTPGetTSInfo fails. Index={}", index);
            continue;
        }
        m_services.push_back(std::make_unique<CTradeSvcVelc2>(info.tsid, info.name));
        CTradeSvcAccountVector::AddService(info.tsid).SetServiceName(info.name);
        VELSAddTS(info);
    }
    return !m_services.empty();
}

void CMgrNyT2::TermPre()
{
    m_tracker.Fini();
    m_services.clear();
    CTradeSvcAccountVector::RemoveAll();
    GetAccountMgr().RemoveAll();
    NyTPFini();
}

void CMgrNyT2::TermPos()
{
    NyTFini();
}

CTradeSvcVelc2* CMgrNyT2::GetTradeService(int service) const
{
    return service >= 0 && service < GetTradeServiceCount() ? m_services[service].get() : nullptr;
}

int CMgrNyT2::FindTradeServiceIndex(cstr tsid) const
{
    const auto found = std::ranges::find(m_services, tsid, &CTradeSvcVelc2::GetTSID);
    return found != m_services.end() ? static_cast<int>(found - m_services.begin()) : -1;
}

CString CMgrNyT2::GetTradeServiceId(int service) const
{
    return GetTradeService(service) ? GetTradeService(service)->GetTSID() : CString();
}

ITSObject* CMgrNyT2::GetTSObject(int service) const
{
    return GetTradeService(service) ? GetTradeService(service)->GetTSObject() : nullptr;
}

CString CMgrNyT2::GetServiceUID(int service) const
{
    const CTradeSvcAccount* const users = CTradeSvcAccountVector::FindService(GetTradeServiceId(service));
    return users ? users->GetMainUID() : CString();
}

int CMgrNyT2::TradeConnState(int service) const
{
    return GetTSObject(service) ? GetTSObject(service)->GetState() : ConnState::Out;
}

void CMgrNyT2::SetTradeConnState(int service, int state)
{
    if (ITSObject* object = GetTSObject(service))
        object->SetState(state);
}

bool CMgrNyT2::RequestAccountRefresh(cstr tsid, int accountKind)
{
    for (const auto& service : m_services) {
        if (tsid.empty() || tsid == service->GetTSID())
            service->MarkHoldingRefresh(accountKind);
    }
    return tsid.empty() || FindTradeService(tsid);
}

void CMgrNyT2::OnTradeNotice(int kind, LPARAM handle)
{
    if (const TradeNotice notice = NyTGetNotify(handle); notice.kind == kind)
        SendToListeners(WM_TRADE_NOTICE, kind, reinterpret_cast<LPARAM>(&notice));
}
