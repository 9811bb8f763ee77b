/*
 * Builds the client up in layers and takes it down again. InitInstance reads the settings, opens
 * the log, loads the resources, and starts the servers, the services and the frame manager, each
 * of which must succeed before the next begins. ExitInstance stops the background tasks and then
 * releases these layers in reverse. In between, login events reload the user's files and refresh
 * the documents before windows hear of them.
 */
#include "start/VelApp.h"

#include "app/RecentSymbols.h"
#include "app/ThreadPool.h"
#include "app/settings/AppIni.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "app/settings/VersionInfo.h"
#include "app/symbols/SymbolText.h"
#include "frame/main/MainFrame.h"
#include "frame/manager/ExitWatchdog.h"
#include "frame/manager/FrameMgr.h"
#include "frame/manager/SplashWnd.h"
#include "modules/common/Messages.h"
#include "modules/log/Log.h"
#include "modules/login/Login.h"
#include "modules/utility/FileUtil.h"
#include "news/store/NewsCage.h"
#include "pages/config/MenuConfig.h"
#include "pages/config/PageNoTable.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/ModeDefaults.h"
#include "panekit/tools/PaneTools.h"
#include "panes/tick/TickPaneWnd.h"
#include "platform/settings/CrashNote.h"
#include "platform/web/WebEngine.h"
#include "services/VelcMgr.h"
#include "settings/system/UserFolders.h"
#include "simulator/host/EmbeddedServices.h"
#include "start/MachineLog.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_INIT_FAILED = 35001;        // 主程式初始時失敗
constexpr UINT IDS_FIRST_HANGS = 35006;        // %s 已在執行中，但沒有回應。...
constexpr UINT IDS_FOLDER_NOT_COPIED = 20520;  // 無法複製個人化資料，儲存方式未變更。
constexpr int RECORD_DAYS = 7;

// A language set in the ini file wins: 2 is Simplified, any other value but 0 Traditional.
// Otherwise the first variable that is not empty decides alone: with LC_ALL=en_US and LANG=zh_CN
// the result is Traditional, as LANG is not looked at.
Language ChooseLanguage()
{
    if (GetAppIni().lang != 0)
        return GetAppIni().lang == 2 ? Language::SimplifiedChinese : Language::TraditionalChinese;
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        if (const CString locale = std::getenv(variable); !locale.empty())
            return locale.starts_with("zh_CN") ? Language::SimplifiedChinese : Language::TraditionalChinese;
    }
    return Language::TraditionalChinese;
}

// Needs the ini settings, since the log folder has a period of its own there; the other records
// are kept for RECORD_DAYS.
void PruneOldRecords()
{
    const CConfig& config = GetConfig();
    PruneOldFiles(config.GetLogFolder(), "*", GetAppIni().logPeriodDays);
    PruneOldFiles(config.GetUserRoot(), "AlertHist*", RECORD_DAYS);
    PruneOldFiles(config.GetInstallFolder() / "MsgRec", "MSGREC*", RECORD_DAYS);
    PruneOldFiles(config.GetInstallFolder() / "CommLog", "*", RECORD_DAYS);
}

bool IsLogin(const VELS_NOTIFY& notice)
{
    return notice.kind == VelsNotify::Connection && notice.code == VelsResult::Accepted;
}

// Both a login and an import of symbol lists can leave open documents with outdated lists.
bool ReplacesLists(const VELS_NOTIFY& notice)
{
    return IsLogin(notice) || (notice.kind == VelsNotify::Call && notice.code == VelsCall::SymbolListsImported);
}

// The log must be open by now, or the complaints about the settings would have nowhere to go.
std::shared_ptr<IServers> StartEmbeddedServices()
{
    const std::shared_ptr<CEmbeddedServices> services = CEmbeddedServices::Shared();
    for (const std::string& complaint : services->Context().settings.Complaints())
        MainLog().Error("Embedded services: {}", complaint);
    return services;
}

}  // namespace

CvelApp::CvelApp(cstr link)
    : m_link(link)
{
}

CvelApp::~CvelApp() = default;

BOOL CvelApp::InitInstance()
{
    // The order of these steps matters: the configuration names the ini file, and the ini file
    // holds the log level and the pruning period that InitLogging uses.
    GetConfig() = {};
    GetAppIni() = AppIni::Read(GetConfig().GetIniFile());
    InitLogging();
    CCrashNote::ReadLeft();
    AllowWebEngine(GetAppIni().webEngine);

    Result<> started = LoadResources();
    if (started) {
        // The splash window lives only in this block, so it is gone before an error message is
        // shown below.
        std::optional<CSplashWnd> splash;
        if (GetAppIni().showSplash)
            splash.emplace(CSplashWnd::Occasion::Start);
        started = StartServices();
        if (started && !m_manager->CreateMainFrame(FrameKind::AtStart))
            started = Error{IDS_INIT_FAILED, "Frame manager create main window fail"};
    }
    if (!started) {
        // An error with neither text nor detail means a silent end. It leaves m_hasFailed false,
        // so that ExitInstance does not count it as a failure.
        if (started.error().textId == 0 && started.error().detail.empty())
            return FALSE;  // the user has ended the start himself, so he needs no message
        m_hasFailed = true;
        MainLog().Error("{}", started.error().detail);
        const CString text = Format(LoadString(started.error().textId), GetAppTitle());
        ShowError(nullptr, {0, text + "\n\n" + started.error().detail});
        return FALSE;
    }

    SetMainWnd(m_manager.get());
    if (!m_link.empty())
        m_manager->OnCommandLine(m_link);
    VELSCall("", -1, VelsCall::ShowLogin, "");
    return TRUE;
}

int CvelApp::ExitInstance()
{
    const CExitWatchdog watchdog;
    GetNewsCage().RemoveProviders();
    GetThreadPool().Stop();  // must come first: running tasks still use objects that m_manager owns
    // The reverse of the order in StartServices. After a failed start some of these are still
    // null, and resetting them does nothing.
    m_manager.reset();
    m_services.reset();
    m_servers.reset();
    // Takes back the notice from StartServices, so that it makes no VELSCall once the services are
    // gone.
    GetSysParam().SetSavedNotice(nullptr);
    GetConfig().DeleteTempFiles();
    const bool isSaved = CRegConfig::Flush();
    if (!isSaved)
        MainLog().Error("The settings store could not be written");
    MainLog().Info("VEL App ExitInstance");
    // Comes after the last messages, among them the one about the settings store.
    VELLogFini();
    return m_hasFailed || !isSaved ? EXIT_FAILURE : CWinApp::ExitInstance();
}

void CvelApp::OnSecondInstance(cstr link)
{
    // There is no manager before StartServices has made one, nor after ExitInstance; a link that
    // comes then is dropped.
    if (m_manager)
        m_manager->OnCommandLine(link);
}

void CvelApp::ShowThatFirstHangs()
{
    // ChooseLanguage needs the ini settings, and InitInstance does not run in this case. If the
    // resources cannot be loaded, no message box appears.
    GetAppIni() = AppIni::Read(GetConfig().GetIniFile());
    if (LoadResources())
        ShowMessageBox(nullptr, Format(LoadString(IDS_FIRST_HANGS), GetAppTitle()), MB_ICONEXCLAMATION);
}

Result<> CvelApp::LoadResources()
{
    const Language language = ChooseLanguage();
    // This error has no text number, since the texts would come from the very module that failed
    // to load.
    if (CString error; !LoadResourceModule(language, error))
        return Error{0, error};
    GetConfig().SetRegion(language == Language::SimplifiedChinese ? "CN" : "TW");
    return LoadColorSets() ? Result<>() : Error{IDS_INIT_FAILED, "no colours in the resources"};
}

void CvelApp::InitLogging()
{
    // Pruning comes before the log is opened, so it does not meet this run's own log file in use.
    PruneOldRecords();
    VELLogInit(GetConfig().GetLogFolder(), GetAppIni().logLevel);
    MainLog().Info("VEL App InitInstance {}", GetVersionInfo().version);
    LogSystemInfo();
}

Result<> CvelApp::StartServices()
{
    WriteAppList();
    GetConfig().SetUserName({});
    GetConfig().SetPerson({});
    GetSysParam() = {};
    GetSysParam().Load(GetConfig().GetUserDataFolder());
    GetSysParam().SetSavedNotice([] { VELSCall("", -1, VelsCall::SystemParametersChanged, ""); });

    m_servers = StartEmbeddedServices();
    SetServers(m_servers);
    m_services = std::make_unique<CVelcMgr>();
    if (auto started = m_services->Init(); !started)
        return started;
    InstallPaneTools();
    // Assigned before Init receives this object, because ChooseFolders uses m_manager without a
    // check.
    m_manager = std::make_unique<CFrameMgr>(CMainFrame::Open);
    if (auto started = m_manager->Init(*this); !started)
        return started;

    GetRecentSymbolMgr().LoadRecentSymbols(SymbolExists);
    // Asks for the menu configuration at each call, and so follows the menus that LoadUserFiles
    // loads again at a login.
    CTickPaneWnd::SetKindSource([](int type, int subType) { return GetMenuConfig().GetTickModeList(type, subType); });
    return LoadUserFiles();
}

// Loads the user's page numbers, his defaults for panes, and the menus. Runs again at each login, since his files may
// lie in a folder of his own.
Result<> CvelApp::LoadUserFiles()
{
    GetPageNoTable().Load(GetConfig().GetUserDataFolder());
    LoadModeDefaults();
    // A missing menu configuration ends the start, but at a later login OnLoginEvent only logs it.
    return GetMenuConfig().Load() ? Result<>() : Error{IDS_INIT_FAILED, "no menu configuration"};
}

bool CvelApp::OnQuoteEvent(int event, const NyDNotify& notice)
{
    return GetNewsCage().OnNewsNotify(event, notice);
}

void CvelApp::ChooseFolders(cstr user)
{
    // A copy, since UseFoldersOf may change the configured folder and the comparison below needs
    // the old one.
    const Path former = GetConfig().GetUserFolder();
    if (const Result<> chosen = UseFoldersOf(user, [this] { m_manager->KeepUnsavedPages(); }); !chosen) {
        MainLog().Error("ChooseFolders: {}", chosen.error().detail);
        m_manager->TellUser(LoadString(IDS_FOLDER_NOT_COPIED));
    }
    // Decides by the folder itself and not by the result above: if it is the same as before,
    // documents and recent symbols stay as they are.
    if (GetConfig().GetUserFolder() == former)
        return;
    CvelDoc::OnFilesReplaced();
    GetRecentSymbolMgr().LoadRecentSymbols(SymbolExists);
}

void CvelApp::OnLoginEvent(const VELS_NOTIFY& notice, const std::function<void()>& tellWindows)
{
    const bool isRefresh = notice.kind == VelsNotify::Call && notice.code == VelsCall::ConfigurationFileChanged;
    // The condition reads as (login or refresh) ? load : nothing. A failed load is logged, and the
    // windows are told all the same.
    if (const auto loaded = IsLogin(notice) || isRefresh ? LoadUserFiles() : Result<>(); !loaded)
        MainLog().Error("{}", loaded.error().detail);
    // A login loads files and replaces lists, a changed configuration file only loads files, and
    // an import of symbol lists only replaces lists. ReplaceLists receives tellWindows, so that
    // the telling is part of the replacement.
    ReplacesLists(notice) ? CvelDoc::ReplaceLists(tellWindows) : tellWindows();
}
