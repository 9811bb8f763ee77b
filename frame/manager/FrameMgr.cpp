/*
 * Runs the program around one message window, from start to exit. Init creates the services and
 * helpers in order of dependence; afterwards events of the session, the quote line and the server
 * clock are passed on to the frames and helpers. Closing goes through OnClose, which may need
 * several turns, to OnDestroy, which takes the helpers down. The flag m_isExiting links these
 * steps: once it is set, CreateMainFrame, RunModal and RunPendingLink refuse to begin anything
 * new. Helpers held by pointer are null before Init has created them and after OnDestroy, so
 * handlers that can run at such times test them.
 */
#include "frame/manager/FrameMgr.h"

#include "app/commands/ManagerCommands.h"
#include "app/settings/AppIni.h"
#include "app/settings/Config.h"
#include "app/settings/VersionInfo.h"
#include "frame/manager/ExitWatchdog.h"
#include "frame/manager/FileProblemNotices.h"
#include "frame/manager/LoginDlgBase.h"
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
#include "platform/system/Launch.h"
#include "platform/web/WebFetch.h"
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
#include "web/RedirectUrlWnd.h"

namespace {

constexpr UINT IDS_INIT_FAILED = 35001;      // 主程式初始時失敗
constexpr UINT IDS_CONFIRM_EXIT = 37181;     // 相關應用程式仍在執行中\n確定關閉?
constexpr UINT IDS_CONFIRM_END = 37182;      // 確定關閉控制台?
constexpr UINT IDS_MISSING_BROWSER = 20508;  // 無法開啟瀏覽器或郵件程式。

constexpr UINT CLOSE_AGAIN_TIMER = 1;
constexpr UINT CLOSE_AGAIN_MS = 10;
constexpr UINT LONGEST_WAIT_FOR_ORDERS_MS = 5000;

}  // namespace

const MessageMap CFrameMgr::s_messages{&CWnd::s_messages,
                                       {
                                           {WM_CLOSE, &CFrameMgr::OnClose},
                                           {WM_TIMER, &CFrameMgr::OnTimer},
                                           {WM_DESTROY, &CFrameMgr::OnDestroy},
                                           {WM_LOGIN_EVENT, &CFrameMgr::OnLoginEvent},
                                           {WM_QUOTE_EVENT, &CFrameMgr::OnQuoteEvent},
                                           {WM_ORDER_RESULTS, &CFrameMgr::OnOrderWarnings},
                                           {WM_SETUP_ALERT, &CFrameMgr::OnAlertSetupRequest},
                                           {Command{ManagerCommand::Exit}, &CFrameMgr::OnExit},
                                       }};

CFrameMgr::CFrameMgr(CMainFrames::Factory makeFrame)
    : m_frames(std::move(makeFrame))
    , m_alerts([this] { return m_frames.GetDialogOwner(); })
    , m_session(m_frames, m_notices, [this](cstr reason) {
        // The update is posted to the manager window rather than run inside the session's call.
        // The reason is copied because the posted call runs after the caller has returned.
        PostCall(m_hWnd, [this, reason = CString(reason)] { m_news->DemandUpdate(reason); });
    })
{
    SetFrameMgr(this);
}

CFrameMgr::~CFrameMgr()
{
    // The window is destroyed here and not left to the base class, because OnDestroy uses members
    // of this class and these must still exist.
    DestroyWindow();
    SetFrameMgr(nullptr);
}

// Each step relies on those before it: the notices need the window, and the stock managers and the
// trade session come before the helpers. An early return leaves the helper pointers null, which
// OnDestroy allows for.
Result<> CFrameMgr::Init(IStockMgrOwner& stockEvents)
{
    const CTickMeter meter("CFrameMgr::Init");
    if (!CreateMessageWindow())
        return Error{IDS_INIT_FAILED, "no manager window"};
    m_notices.Create(*this);
    // The handler captures this object, so OnDestroy takes it back before the notices are closed.
    OnUnopenedAddress([this](Unopened why) {
        m_notices.Show(
            {.text = LoadString(why == Unopened::NoServer ? WebFailure::NotConnected : IDS_MISSING_BROWSER)});
    });
    if (auto started = GetVelcMgr().InitPos(*this, *this); !started)
        return started;
    if (!StartStockManagers(stockEvents))
        return Error{IDS_INIT_FAILED, "no stock manager"};
    if (auto started = IsTradeLoginEdition() ? StartTradeSession() : Result<>(); !started)
        return started;
    m_pulse.Start(*this, [this](CTime now) { OnServerTime(now); });
    m_pulse.AddListener(this);
    // The owner is looked up at each use, since the frame that was right at the start may be
    // closed by the time a dialog opens.
    const auto dialogOwner = [this] { return m_frames.GetDialogOwner(); };
    m_news = std::make_unique<CSessionNews>(*this, m_notices, dialogOwner);
    m_connection = std::make_unique<CConnectionWindows>(*this, dialogOwner);
    m_scheduler = std::make_unique<CScheduler>(CServerPulse::Now);
    // The commands keep company with the news, the connection windows and the scheduler, which are
    // passed by reference and so must be created first. OnDestroy goes the other way and resets
    // the commands before these three.
    m_commands = std::make_unique<CSessionCommands>(*this, *m_news, *m_connection, *m_scheduler, dialogOwner);
    m_tools = std::make_unique<CSessionTools>(*this, m_appInterface, m_notices, dialogOwner);
    // The tray receives the applications of m_news, so it is created after m_news and destroyed
    // before it.
    m_tray = std::make_unique<CSessionTray>(*this, m_news->GetApplications());
    m_tradeWindows = std::make_unique<CTradeWindows>();
    m_displayModes = std::make_unique<CDisplayModes>([this](ViewMode mode) {
        // Without the key, the icon is the only way back from the hidden mode.
        m_tray->ShowIcon(mode != ViewMode::Hidden || !m_displayModes->IsHideKeyOurs());
        CPluginHost& plugins = m_tools->GetPlugins();
        // The windows of the plug-ins follow the frames: they come back in the normal mode and are
        // hidden in the others.
        mode == ViewMode::Normal ? plugins.RestoreWindows() : plugins.HideWindows();
    });
    return {};
}

bool CFrameMgr::StartStockManagers(IStockMgrOwner& owner)
{
    m_stocks = std::make_unique<CStockMgr>();
    // The chain stops at the first manager that fails, so the later ones are not started. TradeHub
    // must have been created before its window handle is read below.
    if (!m_stocks->Init(this, &owner) || !DealMgr()->Init(this) || !TradeHub()->Create(this))
        return false;
    TradeHub()->Init(m_stocks->GetSymbolListMgr());

    // The order of these listeners matters. Lists and rights must be ready before TradeHub learns of a login, and
    // TradeHub's prices must be ready before a pane sees a quote.
    const HWND stocks = m_stocks->m_hWnd;
    const HWND trade = TradeHub()->m_hWnd;
    const std::pair<CMgrObj&, HWND> listeners[] = {
        {GetMgrVels(), stocks}, {GetMgrVels(), trade},  {GetMgrNyd(), trade},
        {GetMgrNyd(), stocks},  {GetMgrMsg(), trade},   {GetMgrMsg(), stocks},
        {GetMgrNyT2(), trade},  {GetMgrNyT2(), stocks}, {GetMgrTOR(), stocks},
    };
    // Listeners are added from the first pair to the last. GetMgrVels therefore gets the window of
    // the stock manager before that of TradeHub, while GetMgrNyd gets them the other way round.
    for (const auto& [manager, window] : listeners)
        manager.AddListener(window);
    m_appInterface.Init();
    m_stocks->AddNotifyWnd(m_hWnd);
    m_stocks->AddNotifyWnd(GetMgrAlert().m_hWnd);
    m_redirectWindow = std::make_unique<CRedirectUrlWnd>();
    m_redirectWindow->Create(this);
    return true;
}

Result<> CFrameMgr::StartTradeSession()
{
    // The dialog appears only if no trade service is known. An answer other than IDYES ends Init.
    if (GetMgrNyT2().GetTradeServiceCount() == 0 && CTradeConfigUpdateDlg().DoModal() != IDYES)
        return Error{};  // the dialog has told the user the reason, and he chose to end the program
    DealMgr()->SetAccMgrIF(&GetAccountMgr());
    m_tradeSession = std::make_unique<CTradeSessionUI>([this] { return m_frames.GetDialogOwner(); });
    return DealMgr()->SetActService(0) ? Result<>() : Error{IDS_INIT_FAILED, "no trade service"};
}

bool CFrameMgr::CreateMainFrame(FrameKind kind, const CWnd* placement)
{
    if (!m_hWnd || m_isExiting || !m_frames.Open(kind, placement))
        return false;
    // The start message belongs to the frame opened at the start, so frames that are added later
    // do not repeat it.
    if (kind == FrameKind::AtStart && IsTradeLoginEdition())
        m_news->ShowStartMessage();
    return true;
}

void CFrameMgr::RemoveFrame(IManagedFrame* frame)
{
    if (!m_frames.Remove(frame))
        return;
    // Set before the message is posted, so that no new frame can open between now and OnClose.
    m_isExiting = true;
    PostMessage(WM_CLOSE);  // ends the program a little later, because the frame is still being destroyed
}

void CFrameMgr::CloseAllFrames()
{
    // Only the first request goes on; once the exit has begun, a repeated call neither saves the
    // numbers again nor posts a second WM_CLOSE.
    if (std::exchange(m_isExiting, true))
        return;
    m_frames.SaveNumbers();
    PostMessage(WM_CLOSE);
}

void CFrameMgr::AskAndCloseAllFrames()
{
    // Nobody is logged in, but a user name is known: the changed pages are kept before the
    // question below, which the user may cancel.
    if (!IsLoggedIn() && !GetConfig().GetUserName().empty())
        KeepUnsavedPages();
    if (!m_frames.SaveModifiedPages())
        return;
    // Comes after the user has agreed to close and before the exit starts, while a frame can still
    // own the message box.
    ShowUnwrittenFiles(m_frames.GetDialogOwner());
    CloseAllFrames();
}

void CFrameMgr::CloseUnasked()
{
    // Both steps save without asking, and unlike AskAndCloseAllFrames there is no way to cancel.
    CvelDoc::AutoSaveAll();
    KeepUnsavedPages();
    CloseAllFrames();
}

void CFrameMgr::OnCommandLine(cstr arguments)
{
    if (m_launchCommands.Obey(arguments))
        return;
    // The link is stored first, whatever happens next. If it cannot open now, it waits for the
    // login or for a later tick of the server time.
    if (!arguments.empty())
        m_pendingLink = arguments;
    // Must be read before the mode is switched, because the last branch needs the old state: a
    // second start brings a hidden program back, and only adds a frame if the program was already
    // in its normal mode.
    const bool wasPutAway = m_displayModes && m_displayModes->GetViewMode() != ViewMode::Normal;
    if (wasPutAway)
        m_displayModes->SwitchDisplayMode(ViewMode::Normal);
    // An open dialog has priority over the link, the login and a new frame, so it is only brought
    // to the front.
    if (CWnd* dialog = GetInnermostModal())
        dialog->SetForegroundWindow();
    else if (!arguments.empty())
        RunPendingLink();
    else if (!IsLoggedIn())
        PostCommand(ManagerCommand::LogIn);
    else if (!wasPutAway)
        CreateMainFrame(FrameKind::Quotes);
}

void CFrameMgr::BroadcastToFrames(UINT message, WPARAM wParam, LPARAM lParam)
{
    // The count is read again on each turn, because a frame may close while it handles the
    // message.
    for (int i = 0; i < GetFrameCount(); ++i)
        m_frames.GetAt(i)->GetFrameWindow().SendMessage(message, wParam, lParam);
}

int CFrameMgr::RunModal(CDialog& dialog)
{
    // Only one dialog at a time runs through here. A second one, or one requested during the exit,
    // is not shown and counts as cancelled.
    if (m_modalDialog || m_isExiting)
        return IDCANCEL;
    // While the dialog runs, m_modalDialog points to it; IsLoginDialogShown depends on this.
    const ScopedValue marker(m_modalDialog, &dialog);
    return static_cast<int>(dialog.DoModal());
}

void CFrameMgr::OnLineStateChanged(QuoteLine line)
{
    if (m_isExiting)
        return;
    MainLog().Info("CFrameMgr::OnLineStateChanged {}", static_cast<int>(line));
    // The helpers are tested because Init passes this object to GetVelcMgr before it creates them,
    // so a state can arrive early.
    if (m_tray)
        m_tray->SetLineState(line);
    if (m_connection)
        m_connection->OnLineStateChanged(line);
    for (IManagedFrame* frame : m_frames)
        frame->OnLineStateChanged(line);
    m_appInterface.OnLineStateChanged(line);
    if (line == QuoteLine::DataFlowing)
        m_notices.CloseThoseAbout(ManagerCommand::CommunicationStatus);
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
        // Posted, so that it runs after the current change of state has been handled. By then a
        // new login may have succeeded, hence the test inside.
        PostCall(m_hWnd, [this] {
            if (IsLoggedIn())  // the user was logged in again meanwhile
                return;
            if (m_displayModes)
                m_displayModes->OnLoggedOut();
            m_alerts.CloseHistory();
        });
    }
    if (state == ConnState::Out && m_scheduler) {
        // The schedule window is closed before the scheduler stops. Testing m_scheduler is enough
        // here, since Init creates the commands directly after it.
        m_commands->CloseHistorySchedule();
        m_scheduler->Stop();
    }
    // Also true while a login is under way, so the prompt disappears as soon as the user begins to
    // log in.
    if (state != ConnState::Out)
        m_notices.CloseThoseAbout(ManagerCommand::LogIn);
    if (state == ConnState::In) {
        m_session.OnLoggedIn();
        m_tools->OnLoggedIn();
        // opens the page that the command line asks for, but only after the start pages
        PostCall(m_hWnd, [this] { RunPendingLink(); });
    }
    if (state == ConnState::In && !IsTradeLoginEdition())
        m_news->CheckRightsAndComponents();
}

bool CFrameMgr::RunLoginDialog()
{
    return m_session.RunLoginDialog(m_launchCommands.TakeId());
}

bool CFrameMgr::IsLoginDialogShown() const
{
    return m_modalDialog && m_modalDialog->IsKindOf<CLoginDlgBase>();
}

bool CFrameMgr::AskToLogOut()
{
    if (!m_session.AskToLogOut())
        return false;
    // Without this, the link would open after the next login, perhaps for a different user.
    m_pendingLink.clear();
    return true;
}

void CFrameMgr::OnUserLeaves()
{
    if (GetMITHost())
        GetMITHost()->OnUserLeft();
}

bool CFrameMgr::RunFirstRefresh()
{
    // An open dialog becomes the owner if there is one, so that the new dialog appears in front of
    // it.
    return CRefreshSysFirstDlg::Run(GetInnermostModal() ? GetInnermostModal() : m_frames.GetDialogOwner());
}

void CFrameMgr::OnLoginNews(int type)
{
    if (m_news && !m_isExiting)
        m_news->OnLoginNews(type);
}

void CFrameMgr::OnCloudListChanged(cstr fileType)
{
    // The file type is copied for the posted call, and m_tools is tested when the call runs, since
    // the program may have ended its tools in between.
    PostCall(m_hWnd, [this, fileType = CString(fileType)] {
        if (m_tools)
            m_tools->OnCloudListPushed(fileType);
    });
}

void CFrameMgr::TellUser(cstr text)
{
    PostCall(m_hWnd, [this, text] {
        if (!m_isExiting)
            ShowMessageBox(GetInnermostModal() ? GetInnermostModal() : m_frames.GetDialogOwner(), text);
    });
}

void CFrameMgr::OnTradeSessionStarted(int service, bool isRelogin)
{
    m_tradeSession->OnSessionStarted(service, isRelogin);
    m_tools->OnTradeLoggedIn();
}

// Offers messages that no other window has handled to the plug-ins.
BOOL CFrameMgr::PreTranslateMessage(MSG* message)
{
    return (m_tools && m_tools->GetPlugins().PreTranslateMessage(message)) || CWnd::PreTranslateMessage(message);
}

BOOL CFrameMgr::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    // The trade menus have login and logout commands of their own, which do the same as those of the program.
    id = id == ManagerCommand::TradeLogIn    ? ManagerCommand::LogIn
         : id == ManagerCommand::TradeLogOut ? ManagerCommand::LogOut
                                             : id;
    // The first handler that returns true ends the search, so the order decides who gets a command
    // that two of them know. The pointers are null outside the time between Init and OnDestroy.
    return (m_tradeSession && m_tradeSession->OnCmdMsg(id, code, extra, handlerInfo))
           || (m_tools && m_tools->OnCmdMsg(id, code, extra, handlerInfo))
           || (m_commands && m_commands->OnCmdMsg(id, code, extra, handlerInfo))
           || m_alerts.OnCmdMsg(id, code, extra, handlerInfo) || m_session.OnCmdMsg(id, code, extra, handlerInfo)
           || CWnd::OnCmdMsg(id, code, extra, handlerInfo);
}

// Ends the program. Open dialogs and menus end first, the innermost before the others, since their callers must return
// to frames that still exist. A timer calls this again, also for dialogs that open while the end picture is shown.
void CFrameMgr::OnClose()
{
    m_isExiting = true;
    // Setting a timer with the same id replaces the old one, so repeated calls do not pile up
    // timers.
    SetTimer(CLOSE_AGAIN_TIMER, CLOSE_AGAIN_MS);
    // Each turn ends one dialog. With two nested dialogs, the first turn ends the inner one, the
    // second the outer one, and the third goes on to the orders.
    if (GetInnermostModal() || GetCapture()) {
        ReleaseCapture();
        // Requests under way are dropped too, so that a dialog does not go on waiting for their
        // answers.
        GetMgrNyT2().AbortRequest();
        DealMgr()->CancelRequest();
        // Asked again, because releasing the capture or cancelling a request may already have
        // ended the dialog.
        if (CWnd* dialog = GetInnermostModal())
            dialog->EndModalLoop(IDCANCEL);
        return;
    }
    // Each wait counts as 10 ms, so 500 waits reach the limit of 5000 ms and the exit goes on
    // without the answers. Turns spent on ending dialogs are not counted, because they return
    // earlier.
    if (OrdersUnderWay().IsAnyUnderWay() && m_closingTurns++ * CLOSE_AGAIN_MS < LONGEST_WAIT_FOR_ORDERS_MS)
        return;  // the program ends later: the broker has not answered all orders yet
    // The timer is still running, so OnClose can be entered again while the end picture is shown.
    // Such a call may end dialogs, but must stop here before it destroys the window a second time.
    if (std::exchange(m_isShowingEndPicture, true))
        return;
    std::optional<CSplashWnd> splash;
    if (GetAppIni().showSplash)
        splash.emplace(CSplashWnd::Occasion::End);
    // Lives until the end of OnClose and so covers the whole of OnDestroy, which DestroyWindow
    // calls.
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
    // The destructor can destroy the window without OnClose, so the flag is set here too. It also
    // makes OnConnStateChanged ignore changes that Logout causes below, when half of the helpers
    // are gone.
    m_isExiting = true;
    // Goes first, because its callback uses both the tray and the tools.
    m_displayModes.reset();
    m_frames.CloseForGood();
    OnUnopenedAddress(nullptr);
    m_notices.CloseAll();
    m_delayStrip.Close();
    m_tray.reset();
    m_commands.reset();
    m_news.reset();
    m_scheduler.reset();
    m_pulse.Stop();
    if (m_tools)
        m_tools->OnLoggedOut();  // called before Logout, since it still needs the login's key
    Logout();
    GetUserProfile().Save();

    m_connection.reset();
    m_tools.reset();
    m_tradeWindows.reset();
    m_redirectWindow.reset();
    m_tradeSession.reset();
    m_alerts.End();
    // TradeHub was given the symbol lists of m_stocks, so it finishes before m_stocks is
    // destroyed.
    TradeHub()->Fini();
    DealMgr()->Term();
    // Null if Init failed before it reached the stock managers.
    if (m_stocks)
        m_stocks->Term();
    m_stocks.reset();
    GetVelcMgr().Term();
}

void CFrameMgr::OnLoginEvent(int kind, const VELS_NOTIFY* notice)
{
    if (kind == VelsNotify::Call && notice->code == VelsCall::ConfigurationFileChanged && IsLoggedIn()) {
        // closes the window with the download schedule, whose data LoadConfig replaces
        m_commands->CloseHistorySchedule();
        // The new configuration is loaded before the start, so the scheduler does not begin with
        // the old one.
        m_scheduler->LoadConfig();
        m_scheduler->Start();
    }
    if (kind == VelsNotify::Call && notice->code == VelsCall::ReinstallCompanion && IsLoggedIn())
        m_tools->ShowCompanionInstall();
    if (kind == VelsNotify::Connection && notice->code == VelsResult::Accepted)
        m_alerts.Start();
}

void CFrameMgr::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (event == NyDEvent::KeloTradeInfoChange && m_tools)
        m_tools->GetPlugins().UIAction(PluginExport::TradeInfoChanged, notice->As<ExchangeDetail>().exchange);
}

void CFrameMgr::OnOrderWarnings(int kind, const OrderArray* orders)
{
    CActReportWnd* const reports = CActReportWnd::Get();
    // Without a report window the warnings are dropped. Kinds outside the range from Change to
    // SeveralNew are no order results that need one.
    if (!reports || !orders || kind < OrderResultKind::Change || kind > OrderResultKind::SeveralNew)
        return;
    for (const COrder* order : *orders)
        reports->ShowTradeFailWarning(*order, kind != OrderResultKind::Change);
}

void CFrameMgr::OnAlertSetupRequest(WPARAM, const AlertSetupRequest* request)
{
    if (request)
        m_alerts.SetUp(*request);
}

void CFrameMgr::OnExit()
{
    // This only chooses the text of the question: more than one registered application or a
    // visible frame gives the one about applications still running.
    const bool isAnythingOpen = VELSApCount() > 1 || std::ranges::any_of(m_frames, [](IManagedFrame* frame) {
                                    return frame->GetFrameWindow().IsWindowVisible();
                                });
    // The trade edition skips the question if no touch orders are waiting. The quote edition asks
    // in each case, and the program closes only if the user agrees.
    if ((IsTradeLoginEdition() && !AreTouchOrdersWaiting())
        || AskToDropTouchOrders(m_frames.GetDialogOwner(),
                                LoadString(isAnythingOpen ? IDS_CONFIRM_EXIT : IDS_CONFIRM_END)))
        AskAndCloseAllFrames();
}

void CFrameMgr::OnServerTimeTick()
{
    // Tries again to open a link that had to wait, for instance because the user was busy.
    RunPendingLink();
    m_tools->OnTick(!IsUserBusy() && !m_isExiting);
    if (!m_isExiting) {
        m_frames.SaveNumbers();
        for (IManagedFrame* frame : m_frames)
            frame->SaveSettings();
        if (m_displayModes)
            m_displayModes->SaveSettings();
    }
    // Comes last, so that a write which failed during the saving above can be reported in the same
    // tick.
    ShowFileProblems(m_notices);
}

void CFrameMgr::OnServerTime(CTime now)
{
    NyTSetServerTime(now.GetDate(), now.GetHhmmss());
    for (IManagedFrame* frame : m_frames)
        frame->OnServerTime(now);

    const CString lastMoment = VELSGetLoginInfo(LoginItem::AutoLogoutTime);
    // Text is compared, not time. This works because the format has a fixed width and runs from
    // the year down to the second, and the server's value must have the same form. On the same
    // day, 133001 is past a limit of 133000, while 133000 itself is not.
    if (GetLoginState() == ConnState::In && !lastMoment.empty() && now.Format("%Y%m%d-%H%M%S") > lastMoment)
        EndSession(LoginResultText(VelsResult::AutomaticLogout));
}

void CFrameMgr::RunPendingLink()
{
    IManagedFrame* const frame = m_frames.GetActive();
    // If one condition fails, the link stays stored and a later call tries again.
    if (!frame || m_pendingLink.empty() || GetLoginState() != ConnState::In || m_isExiting || IsUserBusy())
        return;
    // The link is emptied before the command runs, so a tick that arrives during the command
    // cannot open it twice.
    frame->RunLinkCommand(std::exchange(m_pendingLink, {}));
    frame->GetFrameWindow().SetForegroundWindow();
}
