#include "services/MgrAlert.h"

#include "app/UserValues.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "modules/alerts/AlertData.h"
#include "modules/alerts/AlertMessages.h"
#include "modules/log/Log.h"
#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "modules/quotes/Directory.h"
#include "services/Session.h"

namespace {

constexpr int DAY_BEGINS = Hms(70000);  // alerts that go off earlier than this count for the day before

bool IsSymbolAuthorized(cstr id)
{
    const SharedAttr symbol = NyDGetBaseAttr(id);
    return symbol && IsExchAuthorized(symbol->exchange);
}

void FollowServerDay()
{
    IKeloSymbolAlertData* const store = GetIKeloSymbolAlertData();
    const int date = NyDGetServerDate();
    if (!store || date == 0)
        return;
    if (const int day = Hms(NyDGetServerTime()) < DAY_BEGINS ? AddDays(date, -1) : date; day != store->GetDay())
        store->NewDay(day);
}

}  // namespace

const MessageMap CMgrAlert::s_messages{&CWnd::s_messages,
                                       {
                                           {WM_QUOTE_EVENT, &CMgrAlert::OnQuoteEvent},
                                           {WM_LOGIN_EVENT, &CMgrAlert::OnLoginEvent},
                                           {WM_ALERT, &CMgrAlert::OnAlert},
                                           {WM_TIMER, &CMgrAlert::OnTimer},
                                           {WM_REFRESH_MARKET, &CMgrAlert::OnRefreshMarket},
                                       }};

bool CMgrAlert::AttachModule()
{
    Init(GetConfig().GetPersonFolder(), GetConfig().GetUserSoundFolder());
    return true;
}

void CMgrAlert::TermPre()
{
    FinitKeloSymbolAlertData();
    Fini();
}

void CMgrAlert::StartSession()
{
    SetUser(GetLoginUser(), GetConfig().GetPersonFolder(), GetConfig().GetUserSoundFolder());
    SetAlertHistSys(GetSysParam().AlertHistDlgShow);
    LoadExchAuthSet();  // loads the exchanges that the user may see, since he can have alerts only for these
    InitKeloSymbolAlertData(*this);
    GetIKeloSymbolAlertData()->SetLogin(IsSymbolAuthorized);
    FollowServerDay();
    GetIKeloSymbolAlertData()->SetOnline(true);
    HoldTests(true);
    SetTimer(CLOUD_TIMER, LONGEST_LOGIN_MS);
    GetNewStockKey();
}

// Delays the alerts until the cloud has told which of them have gone off on another machine. Otherwise they would go
// off here, too. After LONGEST_WAIT_MS they start in any case.
void CMgrAlert::AwaitCloud()
{
    SetTimer(CLOUD_TIMER, LONGEST_WAIT_MS);
}

void CMgrAlert::OnAlertsCompared()
{
    if (KillTimer(CLOUD_TIMER))
        HoldTests(false);
}

void CMgrAlert::OnServerMessage(MessageKind kind, cstr data)
{
    if (kind == MessageKind::AlertRecord) {
        if (std::optional<KeloSymbolAlertCenterDataItem> alert = ReadAlertRecord(data))
            PostOwned(m_hWnd, WM_ALERT, *std::move(alert));
        return;
    }
    PushMsgData message = CreatePushMsgData(data);
    if (auto* alert = std::get_if<KeloSymbolAlertCenterDataItem>(&message))
        PostOwned(m_hWnd, WM_ALERT, std::move(*alert));
    else if (std::holds_alternative<AlertsRefresh>(message))
        ::PostMessage(m_hWnd, WM_REFRESH_MARKET);
    else if (const auto* cloud = std::get_if<CloudUserData>(&message))
        Host().OnCloudListChanged(cloud->fileType);
}

void CMgrAlert::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (event == NyDEvent::ServerTime || event == NyDEvent::Sunrise || event == NyDEvent::SystemStatus)
        FollowServerDay();
    OnNyDSDataNotify(event, notice);
}

void CMgrAlert::OnLoginEvent(int kind, const VELS_NOTIFY* notice)
{
    if (kind == VelsNotify::Connection && notice->code == VelsResult::LoggedOut) {
        KillTimer(CLOUD_TIMER);
        ReleaseStockKeys();
        LogoutKeloSymbolAlertData();
    } else if (kind == VelsNotify::Call && notice->code == VelsCall::SystemParametersChanged) {
        SetAlertHistSys(GetSysParam().AlertHistDlgShow);
    } else if (kind == VelsNotify::Call && notice->code == VelsCall::AlertParametersChanged) {
        AlertParamUpdate();
    }
}

void CMgrAlert::OnAlert(std::unique_ptr<KeloSymbolAlertCenterDataItem> alert)
{
    FollowServerDay();
    if (IKeloSymbolAlertData* store = GetIKeloSymbolAlertData())
        store->AddRecord(std::move(*alert));
}

void CMgrAlert::OnRefreshMarket()
{
    if (IKeloSymbolAlertData* store = GetIKeloSymbolAlertData())
        store->Reload();
}
