#include "frame/manager/FrameMgr.h"

#include "alerts/AlertWindows.h"
#include "app/commands/ManagerCommands.h"
#include "app/settings/AppIni.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "app/settings/VersionInfo.h"
#include "frame/manager/ExitWatchdog.h"
#include "frame/manager/LoginDlg.h"
#include "frame/manager/LoginKORVANTradeDlg.h"
#include "frame/manager/SessionCommands.h"
#include "frame/manager/SessionNews.h"
#include "frame/manager/SessionTools.h"
#include "frame/manager/SessionTray.h"
#include "frame/manager/SplashWnd.h"
#include "frame/modes/DisplayModes.h"
#include "market/StockMgr.h"
#include "modules/alerts/AlertData.h"
#include "modules/common/Messages.h"
#include "modules/common/WindowUtil.h"
#include "modules/log/Log.h"
#include "modules/login/Login.h"
#include "modules/login/LoginInfo.h"
#include "modules/trade/TradeObject.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrdersUnderWay.h"
#include "modules/trade/logic/StockMgr2.h"
#include "pages/view/VelDoc.h"
#include "platform/core/ScopeExit.h"
#include "platform/settings/FileProblems.h"
#include "platform/system/Launch.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/Question.h"
#include "services/MgrNyd.h"
#include "services/Session.h"
#include "services/VelcMgr.h"
#include "services/accounts/AccountMgr.h"
#include "settings/connection/ConnectionWindows.h"
#include "settings/schedule/Scheduler.h"
#include "settings/updates/RefreshSysFirstDlg.h"
#include "trade/accounts/TradeConfigUpdateDlg.h"
#include "trade/accounts/TradeSessionUI.h"
#include "trade/frame/TradeWindows.h"
#include "trade/messages/ActReportWnd.h"
#include "trade/mit/TaskMgr.h"
#include "ui/alerts/AlertMarks.h"
#include "web/RedirectUrlWnd.h"

namespace {

constexpr UINT IDS_INIT_FAILED = 35001;       // 主程式初始時失敗
constexpr UINT IDS_CONFIRM_LOGOUT = 37024;    // 確定登出?
constexpr UINT IDS_CONFIRM_EXIT = 37181;      // 相關應用程式仍在執行中\n確定關閉?
constexpr UINT IDS_FILE_DAMAGED = 20500;      // 設定檔已損毀，改用預設值。原檔案保留於：\n%s
constexpr UINT IDS_FILE_NOT_WRITTEN = 20501;  // 無法寫入設定檔，原有內容未被更動：\n%s
constexpr UINT IDS_MISSING_BROWSER = 20508;   // 無法開啟瀏覽器或郵件程式。
constexpr UINT IDS_TOO_MANY_FRAMES = 20505;   // 每個螢幕最多只能執行 %d 個 %s 程式.

constexpr UINT IDS_PAGES_KEPT = 20509;  // 上次連線結束時尚未儲存的頁面，已另存為：\n%s

const CString KEPT_PAGES = "KeptPages";  // by user

constexpr int FRAMES_PER_SCREEN = 2;
constexpr UINT CLOSE_AGAIN_TIMER = 1;
constexpr UINT CLOSE_AGAIN_MS = 10;
constexpr UINT LONGEST_WAIT_FOR_ORDERS_MS = 5000;

int ScreenCount()
{
    return static_cast<int>(GetMonitors().size());
}

// A frame for each screen, or as few as were open at the last end.
int FrameCountAtStart()
{
    const int allowed = ScreenCount() + GetAppIni().extraFrames;
    const int last = GetUserReg().Load("Settings", "LastMonitorOpened", 0);
    return last > 0 ? std::min(last, allowed * FRAMES_PER_SCREEN) : allowed;
}

// Numbers of the frames that were open at the last end: each number has its own settings and pages.
std::vector<int> FrameNumbersAtStart()
{
    std::vector<int> numbers;
    for (cstr text : Split(GetUserReg().Load("Settings", "LastFrames", ""), ',', EmptyParts::Skip)) {
        if (const int number = ToInt(text); number > 0 && std::ranges::count(numbers, number) == 0)
            numbers.push_back(number);
    }
    return numbers;
}

CString NamesOf(const std::vector<Path>& files)
{
    std::vector<CString> names;
    std::ranges::transform(files, std::back_inserter(names),
                           [](const Path& file) { return file.lexically_relative(DataFolder()).string(); });
    return Join(names, "\n");
}

CString NameOf(const FileProblem& problem)
{
    CString name = NamesOf({problem.file});
    if (problem.reasonId)
        name += "\n" + LoadString(problem.reasonId);
    return name;
}

}  // namespace

const MessageMap CFrameMgr::s_messages{&CWnd::s_messages,
                                       {
                                           {WM_CLOSE, &CFrameMgr::OnClose},
                                           {WM_TIMER, &CFrameMgr::OnTimer},
                                           {WM_DESTROY, &CFrameMgr::OnDestroy},
                                           {WM_LOGIN_EVENT, &CFrameMgr::OnLoginEvent},
                                           {WM_ORDER_RESULTS, &CFrameMgr::OnOrderWarnings},
                                           {WM_SETUP_ALERT, &CFrameMgr::OnAlertSetupRequest},
                                           {WM_ALERT_HISTORY, &CFrameMgr::OnAlertHistory},
                                           {Command{ManagerCommand::AlertSetup}, &CFrameMgr::OnAlertSetup},
                                           {Command{ManagerCommand::AlertHistory}, &CFrameMgr::OnAlertHistory},
                                           {Command{ManagerCommand::LogIn}, &CFrameMgr::OnLogIn},
                                           {Command{ManagerCommand::LogOut}, &CFrameMgr::OnLogOut},
                                           {Command{ManagerCommand::Exit}, &CFrameMgr::OnExit},
                                           {UpdateCommand{ManagerCommand::LogIn}, &CFrameMgr::OnUpdateLogIn},
                                           {UpdateCommand{ManagerCommand::LogOut}, &CFrameMgr::OnUpdateLogOut},
                                       }};

CFrameMgr::CFrameMgr(FrameFactory makeFrame)
    : m_makeFrame(std::move(makeFrame))
{
    SetFrameMgr(this);
}

CFrameMgr::~CFrameMgr()
{
    DestroyWindow();
    SetFrameMgr(nullptr);
}

Result<> CFrameMgr::Init(IStockMgrOwner& stockEvents)
{
    const CTickMeter meter("CFrameMgr::Init");
    if (!CreateMessageWindow())
        return Error{IDS_INIT_FAILED, "no manager window"};
    m_notices.Create(*this);
    OnMissingBrowser([this] { m_notices.Show({.text = LoadString(IDS_MISSING_BROWSER)}); });
    if (auto started = GetVelcMgr().InitPos(*this, *this); !started)
        return started;
    if (!StartStockManagers(stockEvents))
        return Error{IDS_INIT_FAILED, "no stock manager"};
    if (auto started = IsTradeLoginEdition() ? StartTradeSession() : Result<>(); !started)
        return started;
    m_pulse.Start(*this, [this](CTime now) { OnServerTime(now); });
    m_pulse.AddListener(this);
    m_news = std::make_unique<CSessionNews>(*this, m_notices, [this] { return GetDialogOwner(); });
    m_connection = std::make_unique<CConnectionWindows>(*this, [this] { return GetDialogOwner(); });
    m_scheduler = std::make_unique<CScheduler>();
    m_commands = std::make_unique<CSessionCommands>(*this, *m_news, *m_connection, *m_scheduler,
                                                    [this] { return GetDialogOwner(); });
    m_tools = std::make_unique<CSessionTools>(*this, m_appInterface, m_notices, [this] { return GetDialogOwner(); });
    m_tray = std::make_unique<CSessionTray>(*this, m_news->GetApplications());
    m_tradeWindows = std::make_unique<CTradeWindows>();
    m_displayModes = std::make_unique<CDisplayModes>([this](ViewMode mode) {
        m_tray->ShowIcon(mode != ViewMode::Hidden);
        CPluginHost& plugins = m_tools->GetPlugins();
        mode == ViewMode::Normal ? plugins.RestoreWindows() : plugins.HideWindows();
    });
    return {};
}

bool CFrameMgr::StartStockManagers(IStockMgrOwner& owner)
{
    m_stocks = std::make_unique<CStockMgr>();
    if (!m_stocks->Init(this, &owner) || !DealMgr()->Init(this) || !TradeHub()->Create(this))
        return false;
    TradeHub()->Init(m_stocks->GetSymbolListMgr());

    // Lists and rights are ready before the trade side hears of a login; its prices are before any pane sees a quote.
    const HWND stocks = m_stocks->m_hWnd;
    const HWND trade = TradeHub()->m_hWnd;
    const std::pair<CMgrObj&, HWND> listeners[] = {
        {GetMgrVels(), stocks}, {GetMgrVels(), trade},  {GetMgrNyd(), trade},
        {GetMgrNyd(), stocks},  {GetMgrMsg(), trade},   {GetMgrMsg(), stocks},
        {GetMgrNyT2(), trade},  {GetMgrNyT2(), stocks}, {GetMgrTOR(), stocks},
    };
    for (const auto& [manager, window] : listeners)
        manager.AddListener(window);
    m_stocks->AddNotifyWnd(m_hWnd);
    m_stocks->AddNotifyWnd(GetMgrAlert().m_hWnd);
    m_redirectWindow = std::make_unique<CRedirectUrlWnd>();
    m_redirectWindow->Create(this);
    return true;
}

Result<> CFrameMgr::StartTradeSession()
{
    if (GetMgrNyT2().GetTradeServiceCount() == 0 && CTradeConfigUpdateDlg().DoModal() != IDYES)
        return Error{};  // the dialog has told the user why, and he has ended the program
    DealMgr()->SetAccMgrIF(&GetAccountMgr());
    m_tradeSession = std::make_unique<CTradeSessionUI>([this] { return GetDialogOwner(); });
    return DealMgr()->SetActService(0) ? Result<>() : Error{IDS_INIT_FAILED, "no trade service"};
}

void CFrameMgr::InitSymbolAlerts()
{
    GetMgrAlert().StartSession();
    InitKeloSymbolAlertMgr(*GetIKeloSymbolAlertData());
    if (!m_alertWindows)
        m_alertWindows = std::make_unique<CAlertWindows>(GetMgrAlert(), [this] { return GetDialogOwner(); });
    GetMgrAlert().AddAlertHistDlg(*m_alertWindows);
}

// The store itself ends with its manager.
void CFrameMgr::FiniSymbolAlerts()
{
    GetMgrAlert().RemoveAlertHistDlg();
    m_alertWindows.reset();
    FiniKeloSymbolAlertMgr();
}

bool CFrameMgr::CreateMainFrame(FrameKind kind, const CWnd* placement)
{
    if (!m_hWnd || m_isExiting)
        return false;
    if (GetFrameCount() >= FRAMES_PER_SCREEN * (ScreenCount() + GetAppIni().extraFrames)) {
        ShowMessageBox(GetDialogOwner(), Format(LoadString(IDS_TOO_MANY_FRAMES), FRAMES_PER_SCREEN, GetAppTitle()));
        return false;
    }
    const std::vector<int> last = kind == FrameKind::AtStart ? FrameNumbersAtStart() : std::vector<int>();
    const int count = kind == FrameKind::AtStart ? FrameCountAtStart() : 1;
    for (int index = 0; index < count; ++index) {
        IManagedFrame* const frame = m_makeFrame(index < std::ssize(last) ? last[index] : GetFreeFrameNumber());
        if (!frame)
            return false;
        m_frames.push_back(frame);
        frame->InitialShow(kind, placement);
        frame->OnConnStateChanged(GetLoginState());
        frame->OnLineStateChanged(GetMgrNyd().GetState());
        frame->OnServerTime(GetServerTime());
    }
    (kind == FrameKind::AtStart ? m_frames.front() : m_frames.back())->GetFrameWindow().SetForegroundWindow();
    if (kind == FrameKind::AtStart && IsTradeLoginEdition())
        m_news->ShowStartMessage();
    return true;
}

void CFrameMgr::RemoveFrame(IManagedFrame* frame)
{
    if (std::erase(m_frames, frame) == 0 || !m_frames.empty())
        return;
    m_isExiting = true;
    PostMessage(WM_CLOSE);  // posted: the frame is still in its own destruction
}

void CFrameMgr::CloseAllFrames()
{
    if (std::exchange(m_isExiting, true))
        return;
    SaveFrameCount();
    PostMessage(WM_CLOSE);
}

void CFrameMgr::SaveFrameCount() const
{
    GetUserReg().Save("Settings", "LastMonitorOpened", GetFrameCount() == ScreenCount() ? 0 : GetFrameCount());
    std::vector<CString> numbers;
    for (const IManagedFrame* frame : m_frames)
        numbers.push_back(std::to_string(frame->GetFrameNo()));
    GetUserReg().Save("Settings", "LastFrames", Join(numbers, ","));
}

bool CFrameMgr::SaveModifiedPages()
{
    return CvelDoc::AskAboutAll([this] {
        for (int index = 0; index < GetFrameCount(); ++index) {
            if (!m_frames[index]->SaveModified())
                return false;
        }
        return true;
    });
}

// Nobody else must answer for him, or be told what was meant for him. He hears of them at his next login.
void CFrameMgr::KeepUnsavedPages()
{
    if (!m_user.empty())
        m_notices.CloseAll();
    if (m_hasUserLoggedOut)  // he was asked about his pages as he logged out
        return;
    std::vector<CString> names;
    CvelDoc::SaveAllBeside([&] {
        for (IManagedFrame* frame : m_frames)
            std::ranges::move(frame->SaveBeside(), std::back_inserter(names));
    });
    if (!names.empty())
        GetUserReg().Save(KEPT_PAGES, m_user, Join(names, ", "));
}

void CFrameMgr::AskAndCloseAllFrames()
{
    if (!IsLoggedIn() && !GetConfig().GetUserName().empty())
        KeepUnsavedPages();
    if (!SaveModifiedPages())
        return;
    CRegConfig::Flush();
    if (const std::vector<Path> lost = RetryUnwrittenFiles(); !lost.empty())
        ShowMessageBox(GetDialogOwner(), Format(LoadString(IDS_FILE_NOT_WRITTEN), NamesOf(lost)), MB_ICONEXCLAMATION);
    CloseAllFrames();
}

void CFrameMgr::CloseUnasked()
{
    CvelDoc::AutoSaveAll();
    KeepUnsavedPages();
    CloseAllFrames();
}

IManagedFrame* CFrameMgr::GetActiveFrame() const
{
    const auto active = std::ranges::find(m_frames, GetActiveWindow() ? GetMainFrame(GetActiveWindow()) : nullptr);
    return active == m_frames.end() ? GetFrameAt(0) : *active;
}

void CFrameMgr::OnCommandLine(cstr arguments)
{
    if (m_launchCommands.Obey(arguments))
        return;
    if (!arguments.empty())
        m_pendingLink = arguments;
    const bool wasPutAway = m_displayModes && m_displayModes->GetViewMode() != ViewMode::Normal;
    if (wasPutAway)
        m_displayModes->SwitchDisplayMode(ViewMode::Normal);
    if (CWnd* dialog = GetInnermostModal())
        dialog->SetForegroundWindow();
    else if (!arguments.empty())
        RunPendingLink();
    else if (!IsLoggedIn())
        PostCommand(ManagerCommand::LogIn);
    else if (!wasPutAway)
        CreateMainFrame(FrameKind::Quotes);
}

IManagedFrame* CFrameMgr::GetFrameAt(int index) const
{
    return index >= 0 && index < GetFrameCount() ? m_frames[index] : nullptr;
}

void CFrameMgr::BroadcastToFrames(UINT message, WPARAM wParam, LPARAM lParam)
{
    for (int i = 0; i < GetFrameCount(); ++i)
        m_frames[i]->GetFrameWindow().SendMessage(message, wParam, lParam);
}

int CFrameMgr::RunModal(CDialog& dialog)
{
    if (m_modalDialog || m_isExiting)
        return IDCANCEL;
    const ScopedValue marker(m_modalDialog, &dialog);
    return static_cast<int>(dialog.DoModal());
}

void CFrameMgr::OnLineStateChanged(QuoteLine line)
{
    if (m_isExiting)
        return;
    MainLog().Info("CFrameMgr::OnLineStateChanged {}", static_cast<int>(line));
    if (m_tray)
        m_tray->SetLineState(line);
    if (m_connection)
        m_connection->OnLineStateChanged(line);
    for (IManagedFrame* frame : m_frames)
        frame->OnLineStateChanged(line);
    m_appInterface.OnLineStateChanged(line);
    if (line == QuoteLine::DataFlowing && m_scheduler)
        m_scheduler->Start();
    if (line == QuoteLine::DataFlowing && m_tools)
        m_tools->OnLineBack();
    VELSCall("", -1, VelsCall::ConnectionState, std::to_string(static_cast<int>(line)));
}

void CFrameMgr::OnConnStateChanged(int state)
{
    if (m_isExiting)
        return;
    MainLog().Info("CFrameMgr::OnConnStateChanged {}", state);
    if (m_tray)
        m_tray->SetLoginState(state);
    for (IManagedFrame* frame : m_frames)
        frame->OnConnStateChanged(state);
    m_appInterface.OnConnStateChanged(state);
    VELSCall("", -1, VelsCall::ConnectionState, fmt::format("{} {}", state, DealMgr()->GetActServiceTSID()));

    if (state == ConnState::Out && m_tools)
        m_tools->OnLoggedOut();
    if (state == ConnState::Out) {
        PostCall(m_hWnd, [this] {
            if (IsLoggedIn())  // a relogin is under way by now
                return;
            if (m_displayModes)
                m_displayModes->OnLoggedOut();
            if (m_alertWindows)
                m_alertWindows->CloseHistory();
        });
    }
    if (state == ConnState::Out && m_scheduler) {
        m_commands->CloseHistorySchedule();
        m_scheduler->Stop();
    }
    if (state == ConnState::UnderWay)
        m_notices.CloseThoseAbout(ManagerCommand::LogIn);
    if (state == ConnState::In) {
        m_hasUserLoggedOut = false;
        m_user = GetLoginUser();
        if (const CString kept = GetUserReg().Load(KEPT_PAGES, m_user, ""); !kept.empty())
            m_notices.Show({.text = Format(LoadString(IDS_PAGES_KEPT), kept), .mustBeSeen = true});
        GetUserReg().DeleteValue(KEPT_PAGES, m_user);
        m_tools->OnLoggedIn();
        PostCall(m_hWnd, [this] { RunPendingLink(); });  // behind that call, which opens the start pages
    }
    if (state == ConnState::In && !IsTradeLoginEdition())
        m_news->CheckRightsAndComponents();
}

bool CFrameMgr::RunLoginDialog()
{
    if (IsTradeLoginEdition()) {
        CLoginKORVANTradeDlg dialog(GetDialogOwner(), m_launchCommands.TakeId());
        return RunLogin(dialog) == IDOK;
    }

    // After a logout the dialog asks, or the automatic login could never be switched off again.
    CLoginDlg dialog(GetDialogOwner(), m_hasUserLoggedOut ? CLoginDlg::Automatic::No : CLoginDlg::Automatic::AsChosen);
    if (RunLogin(dialog) != IDOK)
        return false;
    if (GetMgrVels().IsPasswordChangeDemanded())
        PostCommand(ManagerCommand::ChangePassword);  // the demand came while this dialog stood in the way
    return true;
}

int CFrameMgr::RunLogin(CLoginDlgBase& dialog)
{
    const int result = RunModal(dialog);
    if (const std::optional<CString> reason = dialog.GetDemandToUpdate())
        PostCall(m_hWnd, [this, reason] { m_news->DemandUpdate(*reason); });
    return result;
}

bool CFrameMgr::IsLoginDialogShown() const
{
    return m_modalDialog && m_modalDialog->IsKindOf<CLoginDlgBase>();
}

// Asks about unsaved pages before the logout: the next user is not to answer for them.
bool CFrameMgr::AskToLogOut()
{
    m_hasUserLoggedOut = AskToDropTouchOrders(GetDialogOwner(), LoadString(IDS_CONFIRM_LOGOUT)) && SaveModifiedPages();
    if (!m_hasUserLoggedOut)
        return false;
    CvelDoc::DropRefusedChanges();
    m_pendingLink.clear();
    if (GetMITHost())
        GetMITHost()->RemoveAllTasks();
    return true;
}

bool CFrameMgr::RunFirstRefresh()
{
    return CRefreshSysFirstDlg::Run(GetInnermostModal() ? GetInnermostModal() : GetDialogOwner());
}

void CFrameMgr::OnLoginNews(int type)
{
    if (m_news && !m_isExiting)
        m_news->OnLoginNews(type);
}

void CFrameMgr::OnCloudListChanged(cstr fileType)
{
    PostCall(m_hWnd, [this, fileType = CString(fileType)] {
        if (m_tools)
            m_tools->OnCloudListPushed(fileType);
    });
}

void CFrameMgr::TellUser(cstr text)
{
    PostCall(m_hWnd, [this, text] {
        if (!m_isExiting)
            ShowMessageBox(GetInnermostModal() ? GetInnermostModal() : GetDialogOwner(), text);
    });
}

void CFrameMgr::OnTradeSessionStarted(int service, bool isRelogin)
{
    m_tradeSession->OnSessionStarted(service, isRelogin);
    m_tools->OnTradeLoggedIn();
}

// The program's main window is offered every message that no other has taken.
BOOL CFrameMgr::PreTranslateMessage(MSG* message)
{
    return (m_tools && m_tools->GetPlugins().PreTranslateMessage(message)) || CWnd::PreTranslateMessage(message);
}

BOOL CFrameMgr::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    // The login to the broker is the program's.
    id = id == ManagerCommand::TradeLogIn    ? ManagerCommand::LogIn
         : id == ManagerCommand::TradeLogOut ? ManagerCommand::LogOut
                                             : id;
    return (m_tradeSession && m_tradeSession->OnCmdMsg(id, code, extra, handlerInfo))
           || (m_tools && m_tools->OnCmdMsg(id, code, extra, handlerInfo))
           || (m_commands && m_commands->OnCmdMsg(id, code, extra, handlerInfo))
           || CWnd::OnCmdMsg(id, code, extra, handlerInfo);
}

// Dialogs and menus are ended first, innermost first: their callers must get back to frames that still exist.
// The timer stays on, since the end picture lets messages through that may open another.
void CFrameMgr::OnClose()
{
    m_isExiting = true;
    SetTimer(CLOSE_AGAIN_TIMER, CLOSE_AGAIN_MS);
    if (GetInnermostModal() || GetCapture()) {
        ReleaseCapture();
        GetMgrNyT2().AbortRequest();
        DealMgr()->CancelRequest();
        if (CWnd* dialog = GetInnermostModal())
            dialog->EndModalLoop(IDCANCEL);
        return;
    }
    if (OrdersUnderWay().IsAnyUnderWay() && m_closingTurns++ * CLOSE_AGAIN_MS < LONGEST_WAIT_FOR_ORDERS_MS)
        return;  // the answer may still come
    if (std::exchange(m_isShowingEndPicture, true))
        return;
    std::optional<CSplashWnd> splash;
    if (GetAppIni().showSplash)
        splash.emplace(CSplashWnd::Occasion::End);
    const CExitWatchdog watchdog;
    DestroyWindow();
}

void CFrameMgr::OnTimer(UINT_PTR id)
{
    if (id == CLOSE_AGAIN_TIMER)
        OnClose();
}

void CFrameMgr::OnDestroy()
{
    const CTickMeter meter("CFrameMgr::OnDestroy");
    m_isExiting = true;
    m_displayModes.reset();
    for (IManagedFrame* frame : std::vector(m_frames.rbegin(), m_frames.rend()))
        frame->CloseForGood();
    OnMissingBrowser(nullptr);
    m_notices.CloseAll();
    m_delayStrip.Close();
    m_tray.reset();
    m_commands.reset();
    m_news.reset();
    m_scheduler.reset();
    m_pulse.Stop();
    if (m_tools)
        m_tools->OnLoggedOut();  // while the login's key is still there
    Logout();
    GetUserProfile().Save();

    m_connection.reset();
    m_tools.reset();
    m_tradeWindows.reset();
    m_redirectWindow.reset();
    m_tradeSession.reset();
    FiniSymbolAlerts();
    TradeHub()->Fini();
    DealMgr()->Term();
    if (m_stocks)
        m_stocks->Term();
    m_stocks.reset();
    GetVelcMgr().Term();
}

void CFrameMgr::OnLoginEvent(int kind, const VELS_NOTIFY* notice)
{
    if (kind == VelsNotify::Call && notice->code == VelsCall::ConfigurationFileChanged && IsLoggedIn()) {
        m_commands->CloseHistorySchedule();  // the schedule shows data that are read anew here
        m_scheduler->LoadConfig();
        m_scheduler->Start();
    }
    if (kind == VelsNotify::Call && notice->code == VelsCall::ReinstallCompanion && IsLoggedIn())
        m_tools->ShowCompanionInstall();
    if (kind != VelsNotify::Connection)
        return;
    if (notice->code == VelsResult::Accepted)
        InitSymbolAlerts();
}

void CFrameMgr::OnOrderWarnings(int kind, const OrderArray* orders)
{
    CActReportWnd* const reports = CActReportWnd::Get();
    if (!reports || !orders || kind < OrderResultKind::Change || kind > OrderResultKind::SeveralNew)
        return;
    for (const COrder* order : *orders)
        reports->ShowTradeFailWarning(*order, kind != OrderResultKind::Change);
}

void CFrameMgr::OnAlertSetupRequest(WPARAM, const AlertSetupRequest* request)
{
    if (request && m_alertWindows && IsLoggedIn())
        m_alertWindows->SetupAlert(*request);
}

void CFrameMgr::OnAlertSetup()
{
    const AlertSetupRequest noSymbol;
    OnAlertSetupRequest(0, &noSymbol);
}

void CFrameMgr::OnAlertHistory()
{
    if (m_alertWindows && IsLoggedIn())
        m_alertWindows->AlertHistory();
}

// A login shows the program, also where it was put away when the last session ended.
void CFrameMgr::OnLogIn()
{
    if (IsLoggedIn())
        return;
    if (m_displayModes)
        m_displayModes->SwitchDisplayMode(ViewMode::Normal);
    if (IManagedFrame* frame = GetActiveFrame(); frame && frame->GetFrameWindow().IsIconic())
        frame->GetFrameWindow().ShowWindow(SW_RESTORE);
    ChangeSession();
}

void CFrameMgr::OnLogOut()
{
    if (IsLoggedIn())
        ChangeSession();
}

// A question in a floating window leaves the menus usable; another may have outlived its session. It is that user's to
// answer, not the next one's.
void CFrameMgr::ChangeSession()
{
    if (CWnd* question = GetInnermostModal())
        AskForAnswer(*question);
    else
        LoginOrLogout();
}

void CFrameMgr::OnExit()
{
    if ((IsTradeLoginEdition() && !AreTouchOrdersWaiting())
        || AskToDropTouchOrders(GetDialogOwner(), LoadString(IDS_CONFIRM_EXIT)))
        AskAndCloseAllFrames();
}

void CFrameMgr::OnUpdateLogIn(CCmdUI* item)
{
    item->Enable(!IsLoggedIn());
}

void CFrameMgr::OnUpdateLogOut(CCmdUI* item)
{
    item->Enable(IsLoggedIn());
}

void CFrameMgr::OnServerTimeTick()
{
    RunPendingLink();
    m_tools->OnTick(!IsUserBusy() && !m_isExiting);
    if (!m_isExiting) {
        SaveFrameCount();
        for (IManagedFrame* frame : m_frames)
            frame->SaveSettings();
        if (m_displayModes)
            m_displayModes->SaveSettings();
    }
    CRegConfig::Flush();
    RetryUnwrittenFiles();

    // Together: of several notices only the newest are seen, and his order limits may be among what the user has lost.
    std::map<FileProblem::Kind, std::vector<CString>> files;
    for (const FileProblem& problem : TakeFileProblems()) {
        MainLog().Error("{}: {}", problem.file.string(), problem.detail);
        files[problem.kind].push_back(NameOf(problem));
    }
    for (const auto& [kind, names] : files) {
        const bool isDamaged = kind == FileProblem::Kind::Damaged;
        const CString text = LoadString(isDamaged ? IDS_FILE_DAMAGED : IDS_FILE_NOT_WRITTEN);
        m_notices.Show({.text = Format(text, Join(names, "\n")), .mustBeSeen = isDamaged});
    }
}

void CFrameMgr::OnServerTime(CTime now)
{
    NyTSetServerTime(now.GetDate(), now.GetHhmmss());
    for (IManagedFrame* frame : m_frames)
        frame->OnServerTime(now);

    const CString lastMoment = VELSGetLoginInfo(LoginItem::AutoLogoutTime);
    if (GetLoginState() == ConnState::In && !lastMoment.empty() && now.Format("%Y%m%d-%H%M%S") > lastMoment)
        EndSession(LoginResultText(VelsResult::AutomaticLogout));
}

int CFrameMgr::GetFreeFrameNumber() const
{
    int number = 1;
    while (std::ranges::count(m_frames, number, &IMainFrame::GetFrameNo) > 0)
        ++number;
    return number;
}

CWnd* CFrameMgr::GetDialogOwner() const
{
    IManagedFrame* const frame = GetActiveFrame();
    return frame ? &frame->GetFrameWindow() : nullptr;
}

void CFrameMgr::RunPendingLink()
{
    IManagedFrame* const frame = GetActiveFrame();
    if (!frame || m_pendingLink.empty() || GetLoginState() != ConnState::In || m_isExiting || IsUserBusy())
        return;
    frame->RunLinkCommand(std::exchange(m_pendingLink, {}));
    frame->GetFrameWindow().SetForegroundWindow();
}
