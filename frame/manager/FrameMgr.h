#pragma once

#include "frame/manager/DelayStrip.h"
#include "frame/manager/KeloAppImp.h"
#include "frame/manager/LaunchCommands.h"
#include "frame/manager/MainFrames.h"
#include "frame/manager/NoticeStack.h"
#include "frame/manager/ServerPulse.h"
#include "frame/manager/SessionAlerts.h"
#include "frame/manager/UserSession.h"
#include "platform/core/Array.h"
#include "platform/core/Result.h"

struct AlertSetupRequest;
struct COrder;
struct NyDNotify;
struct VELS_NOTIFY;
class CRedirectUrlWnd;
class CConnectionWindows;
class CDisplayModes;
class CScheduler;
class CSessionCommands;
class CSessionNews;
class CSessionTools;
class CSessionTray;
class CStockMgr;
class CTradeWindows;
class CTradeSessionUI;
class IStockMgrOwner;

// The application manager. The program ends when its window is destroyed, after the last main frame.
class CFrameMgr : public CWnd, public IFrameMgr, public ISessionHost, private IServerTimeNotify {
public:
    explicit CFrameMgr(CMainFrames::Factory makeFrame);
    ~CFrameMgr() override;

    // Returns the application manager; null when there is none.
    static CFrameMgr* Get() { return static_cast<CFrameMgr*>(GetFrameMgr()); }

    // Starts the application manager. Call it after CVelcMgr::Init.
    Result<> Init(IStockMgrOwner& stockEvents);

    CSessionTools& GetTools() { return *m_tools; }
    IKeloApp& GetAppInterface() { return m_appInterface; }

    // Main frames
    const CMainFrames& GetFrames() const { return m_frames; }
    bool CreateMainFrame(FrameKind kind, const CWnd* placement = nullptr);
    void RemoveFrame(IManagedFrame* frame);
    void CloseAllFrames();                                     // closes all main frames without a question
    void KeepUnsavedPages() { m_session.KeepUnsavedPages(); }  // saves changed pages before another user logs in
    void AskAndCloseAllFrames();                               // asks about unsaved pages; the user can cancel
    // Closes all main frames when the desktop session ends: unsaved changes are kept without a question.
    void CloseUnasked();

    // Handles the command line, also that of a second start of the program. A link opens when the user is logged in;
    // without arguments, one more main frame opens.
    void OnCommandLine(cstr arguments);

    // Overrides of IFrameMgr
    CWnd& GetManagerWindow() override { return *this; }
    int GetFrameCount() const override { return m_frames.GetCount(); }
    IManagedFrame* GetFrameAt(int index) const override { return m_frames.GetAt(index); }
    void BroadcastToFrames(UINT message, WPARAM wParam, LPARAM lParam) override;
    int RunModal(CDialog& dialog) override;
    CTime GetServerTime() override { return CServerPulse::Now(); }
    void AddServerTimeNotify(IServerTimeNotify* listener) override { m_pulse.AddListener(listener); }
    void RemoveServerTimeNotify(IServerTimeNotify* listener) override { m_pulse.RemoveListener(listener); }

    // Overrides of ISessionHost
    void OnConnStateChanged(int state) override;
    void OnLineStateChanged(QuoteLine line) override;
    bool RunLoginDialog() override;
    bool IsLoginDialogShown() const override;
    bool AskToLogOut() override;
    void OnUserLeaves() override;
    bool RunFirstRefresh() override;
    void ShowLoginPrompt(cstr reason) override;
    void ShowNotice(cstr title, cstr text) override;
    void ShowLineNotice(cstr text) override;
    void ShowWarning(cstr text) override;
    void ShowPause(cstr text) override;
    void TakeAnnouncements(const std::vector<SystemMessage>& announcements) override;
    void ShowDelayWarning(const WarningDetail& warning) override;
    void TellUser(cstr text) override;
    void OnTradeSessionStarted(int service, bool isRelogin) override;
    void OnLoginNews(int type) override;
    void OnCloudListChanged(cstr fileType) override;
    void PostCommand(UINT id) override { PostMessage(WM_COMMAND, id); }

    BOOL PreTranslateMessage(MSG* message) override;
    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnClose();
    void OnTimer(UINT_PTR id);
    void OnDestroy();
    void OnLoginEvent(int kind, const VELS_NOTIFY* notice);
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnOrderWarnings(int kind, const CArray<COrder*>* orders);
    void OnAlertSetupRequest(WPARAM, const AlertSetupRequest* request);
    void OnExit();

    void OnServerTimeTick() override;
    void OnServerTime(CTime now);

    bool StartStockManagers(IStockMgrOwner& owner);
    Result<> StartTradeSession();
    bool MayShowNotices() const;
    void RunPendingLink();

    CMainFrames m_frames;
    std::unique_ptr<CStockMgr> m_stocks;
    std::unique_ptr<CRedirectUrlWnd> m_redirectWindow;
    std::unique_ptr<CSessionNews> m_news;
    std::unique_ptr<CScheduler> m_scheduler;
    std::unique_ptr<CSessionCommands> m_commands;
    std::unique_ptr<CSessionTools> m_tools;
    std::unique_ptr<CSessionTray> m_tray;
    std::unique_ptr<CDisplayModes> m_displayModes;
    std::unique_ptr<CConnectionWindows> m_connection;
    std::unique_ptr<CTradeWindows> m_tradeWindows;
    std::unique_ptr<CTradeSessionUI> m_tradeSession;  // handles sessions at the broker; null in the quote edition
    CKeloAppImp m_appInterface;
    CLaunchCommands m_launchCommands;
    CServerPulse m_pulse;
    CNoticeStack m_notices;
    CDelayStrip m_delayStrip;
    CSessionAlerts m_alerts;
    CUserSession m_session;
    CDialog* m_modalDialog = nullptr;
    CString m_pendingLink;
    bool m_isExiting = false;
    bool m_isShowingEndPicture = false;
    UINT m_closingTurns = 0;  // how often OnClose has waited for the answers to orders
};
