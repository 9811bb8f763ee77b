/*
 * Keeps the line to the quote servers open and hands their notices to listeners. Connect asks the
 * database server and then the real-time server, but its success only means that they are being
 * asked: the line works once OnQuoteEvent gets a status that OnLineStatus turns into DataFlowing.
 * Later attempts come from m_retry, whose action is Reconnect. InitPre sets the module up before
 * AttachModule gives it the window, and TermPre and TermPos undo this in reverse order.
 */
#include "services/MgrNyd.h"

#include "app/settings/AppIni.h"
#include "app/settings/VersionInfo.h"
#include "modules/log/Log.h"
#include "modules/login/LoginInfo.h"
#include "modules/quotes/Connection.h"
#include "platform/resources/Resources.h"
#include "services/Session.h"
#include "services/VelcMgr.h"

namespace {

constexpr UINT IDS_DATABASE_FAILED = 37055;  // 連接到 DBSvr 失敗
constexpr UINT IDS_SERVER_SILENT = 38987;    // 連線狀態：伺服器無回應
constexpr UINT IDS_CONNECT_FAILED = 37056;   // 連接到 RTSvr 失敗

constexpr const char* DATA_MODE_NAMES[] = {"Auto", "Http Streamming", "Http Pulling", "Http Auto"};

ConnectionInfo CurrentConnectionInfo(bool usesHttp)
{
    const QuoteServers servers = VELSGetNyDSInfo();
    const CNetConfig& net = GetUserProfile().Net;
    const bool pulls = net.NonAutoRTOption == CNetConfig::HttpMethod::Polling;
    ConnectionInfo info{servers.push, servers.pull.empty() ? servers.push : servers.pull, servers.port};
    info.dataMode = !usesHttp ? DataMode::Auto : pulls ? DataMode::HttpPulling : DataMode::HttpStreaming;
    // A setting of -1 leaves the version to the login; any other value, even 0, overrides it.
    const int own = GetAppIni().realTimeVersion;
    info.realTimeVersion = own != -1 ? own : ToInt(VELSGetUserExtraValue("RTVer"));
    info.detectSecs = ParseNumber<int>(VELSGetLoginInfo(LoginItem::DetectSeconds)).value_or(info.detectSecs);
    info.programVersion = APPID;
    return info;
}

// Sets the options of the connection to the quote servers, such as how often it is tested. Values that come with the
// login replace those in vel.ini.
void TuneLine(const AppIni& ini)
{
    const auto granted = [](cstr name, int own) { return ParseNumber<int>(VELSGetUserExtraValue(name)).value_or(own); };
    NyDRTSetEcho(granted("Echo", ini.echo));
    NyDRTSetNoDelay(granted("NoDelay", ini.noDelay));
    NyDRTSetEchoPeriod(granted("EchoPeriod", ini.echoPeriod));
    NyDRTSetMonitorSymbol(Trimmed(ini.monitor));
}

}  // namespace

const MessageMap CMgrNyd::s_messages{&CWnd::s_messages, {{WM_QUOTE_EVENT, &CMgrNyd::OnQuoteEvent}}};

bool CMgrNyd::InitPre()
{
    NyDInit();
    return NyDInitData();
}

bool CMgrNyd::AttachModule()
{
    return m_orders.CreateMessageWindow(this) && NyDSInit(m_hWnd);
}

void CMgrNyd::TermPre()
{
    Disconnect();
    NyDSFini();
}

void CMgrNyd::TermPos()
{
    NyDFiniData();
    NyDFini();
}

void CMgrNyd::ConnectAfterLogin()
{
    // Forgets earlier logins, so that a first failure may switch to HTTP again.
    m_wasConnectedOnce = false;
    m_usesHttp = !GetUserProfile().Net.AutoRT;
    if (const UINT failure = Connect())
        Host().TellUser(LoadString(failure));
}

UINT CMgrNyd::Connect()
{
    // Set before any server is asked, so that early messages have a receiver. The function holds
    // references to m_orders and the alert manager until Disconnect removes it.
    NyDAddMsgEvent([&orders = m_orders, &alerts = GetMgrAlert()](MessageKind kind, cstr data) {
        if (kind == MessageKind::System)
            orders.OnServerMessage(data);
        else
            alerts.OnServerMessage(kind, data);
    });
    const UINT failure = !NyDDBConnect(VELSGetNyDSInfo().database) ? IDS_DATABASE_FAILED
                         : !ConnectRealTime()                      ? IDS_CONNECT_FAILED
                                                                   : 0;
    SetState(failure ? QuoteLine::NotConnected : QuoteLine::WaitingForData);
    if (failure)
        m_retry.AskAgain();
    // ConnectAfterLogin shows this text; Reconnect drops it, so repeated attempts do not bring up
    // a message each time.
    return failure;
}

bool CMgrNyd::ConnectRealTime()
{
    const ConnectionInfo info = CurrentConnectionInfo(m_usesHttp);
    MainLog().Info("RT Connect: [DataMode-{}] [Push-{}:{}] [Pull-{}] [RTVer-{}] [DetectTime-{}] [Version-{}]",
                   DATA_MODE_NAMES[static_cast<int>(info.dataMode)], info.pushServer, info.port, info.pullServer,
                   info.realTimeVersion, info.detectSecs, info.programVersion);
    return NyDRTConnect(info);
}

void CMgrNyd::SubscribeExchanges(const CString& exchanges)
{
    std::set<int> held;
    // With 1 and 2 held and "2,3" given, 2 moves over from the old set, 3 is added, and 1 stays
    // behind to be removed below. An exchange that cannot be added is not remembered, so the next
    // call tries it again.
    for (cstr number : Split(exchanges, ',', EmptyParts::Skip)) {
        if (m_pushedExchanges.erase(ToInt(number)) > 0 || NyDAddExchange(ToInt(number)))
            held.insert(ToInt(number));
    }
    for (const int exchange : std::exchange(m_pushedExchanges, held))
        NyDRemoveExchange(exchange);
}

// Goes on over HTTP, if the connection has never worked: a firewall may block it.
void CMgrNyd::OnConnectFailed()
{
    SetState(QuoteLine::WaitingForData);
    // The exchange sets m_usesHttp and yields its old value, so the switch to HTTP happens at most
    // once per login; later failures only ask for another attempt. If the line has worked before,
    // m_usesHttp is left alone.
    if (m_wasConnectedOnce || std::exchange(m_usesHttp, true))
        return m_retry.AskAgain();
    MainLog().Info("## RT Connect: Change DataMode to Pull ##");
    NyDRTDisconnect();
    ConnectRealTime();
}

void CMgrNyd::Disconnect()
{
    // A pending attempt would otherwise connect again after this call.
    m_retry.Cancel();
    SubscribeExchanges({});
    NyDRTDisconnect();
    NyDDBDisconnect();
    NyDRemoveMsgEvent();
    m_orders.CancelScheduled();
    SetState(QuoteLine::NotConnected);
}

void CMgrNyd::SetPullFrequencies(cstr exchanges, cstr frequencies)
{
    const std::vector<CString> numbers = Split(exchanges, ',');
    const std::vector<CString> values = Split(frequencies, ',');
    // Values are paired by position, and surplus entries of the longer list are ignored: "1,2,3"
    // with "5,10" sets exchange 1 to 5 and 2 to 10. Text that is not a number gives an empty
    // optional, which compares as less than 0 and so fails the test.
    for (std::size_t i = 0; i < std::min(numbers.size(), values.size()); ++i) {
        if (const auto frequency = ParseNumber<int>(values[i]); ToInt(numbers[i]) > 0 && frequency >= 0)
            NyDSetPullFreq(ToInt(numbers[i]), *frequency);
    }
}

bool CMgrNyd::SwapServerGroup(cstr name)
{
    if (!VELSServerGroupNext(name)) {
        MainLog().Info("New Server: No Server Group to swap");
        return false;
    }
    Reconnect();
    return true;
}

void CMgrNyd::Announce(const NyDNotify& notice) const
{
    SendToListeners(WM_QUOTE_EVENT, notice.event, reinterpret_cast<LPARAM>(&notice));
}

void CMgrNyd::OnQuoteEvent(int event, LPARAM handle)
{
    const NyDNotify notice = NyDGetNotify(handle);
    if (notice.event != event || !m_holdBack.Passes(notice))
        return;
    switch (event) {
    case NyDEvent::SystemStatus: OnLineStatus(notice.As<StatusDetail>().status); break;
    case NyDEvent::DiffSession: EndSession(LoginResultText(VelsResult::Duplicate)); break;
    case NyDEvent::WarningMsg: OnWarning(notice.As<WarningDetail>()); break;
    // Returns before Announce, so listeners do not see this notice. A time of 93005 is padded to
    // 093005.
    case NyDEvent::Relogin:
        return m_orders.ScheduleRelogin(
            fmt::format("{:08}-{:06}", notice.As<TimeDetail>().date, notice.As<TimeDetail>().time));
    }
    // Comes after the manager's own handling, so that a listener asking GetState gets the new
    // state.
    Announce(notice);
}

void CMgrNyd::OnLineStatus(int status)
{
    MainLog().Info("MgrNyd SystemStatus: {}", status);
    if (m_state == QuoteLine::NotConnected)
        return;  // ignores a status that was posted before the disconnect
    switch (status) {
    case LineStatus::Connected:
    case LineStatus::Reconnected:
    case LineStatus::Resumed:
        m_wasConnectedOnce = true;
        m_retry.Cancel();
        SubscribeExchanges(VELSGetLoginInfo(LoginItem::PushExchanges));
        TuneLine(GetAppIni());
        return SetState(QuoteLine::DataFlowing);
    case LineStatus::Lost:
    case LineStatus::LostAgain:
    case LineStatus::Suspended: return SetState(QuoteLine::WaitingForData);
    case LineStatus::ConnectFailed: return OnConnectFailed();
    case LineStatus::ServerSilent:
        Host().ShowLineNotice(LoadString(IDS_SERVER_SILENT));
        return SetState(QuoteLine::WaitingForData);
    case LineStatus::ServerGivesUp:
        // Moves on before asking again, so the next attempt goes to another group; if there is
        // none, the same servers are asked again.
        VELSServerGroupNext({});
        SetState(QuoteLine::WaitingForData);
        m_retry.AskAgain();
    }
}

void CMgrNyd::OnWarning(const WarningDetail& warning)
{
    MainLog().Info("CMgrNyd::OnWarning type={} value={} on={}", warning.type, warning.parameter, warning.isOn);
    Host().ShowDelayWarning(warning);
}

void CMgrNyd::Reconnect()
{
    Disconnect();
    Connect();
}

void CMgrNyd::SetState(QuoteLine state)
{
    // m_state changes before the host is told, so GetState is already right during the call. An
    // unchanged state is not reported.
    if (std::exchange(m_state, state) != state)
        Host().OnLineStateChanged(state);
}
