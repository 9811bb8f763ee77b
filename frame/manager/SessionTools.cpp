/*
 * Passes the events of a session on to the cloud, the spreadsheets, the companion program and the
 * plug-ins, and runs their menu commands. Nothing is asked during a login itself: OnTradeLoggedIn
 * only sets flags, and OnTick uses them up at the first tick on which a dialog may open. Most
 * commands are enabled only while the user is logged in, through OnUpdateNeedsLogin. Modal dialogs
 * started from the menu first pass CSingleDBChecker.
 */
#include "frame/manager/SessionTools.h"

#include "app/FrameMgrInterface.h"
#include "app/commands/ManagerCommands.h"
#include "frame/manager/NoticeStack.h"
#include "modules/common/Exporting.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/login/LoginInfo.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/system/Launch.h"
#include "services/Session.h"
#include "services/accounts/AccountMgr.h"
#include "services/accounts/TradeSvcAccount.h"
#include "settings/diagnostics/EnvironmentalTesting.h"
#include "settings/diagnostics/LogPackage.h"
#include "settings/diagnostics/WarnningDlg.h"
#include "settings/spreadsheet/SpreadsheetDialogs.h"
#include "ui/html/AnnounceDlg.h"

namespace {

constexpr UINT IDS_SMART_ORDERS = 63839;           // 智慧下單
constexpr UINT IDS_CLOSE = 43704;                  // 關閉(&C)
constexpr UINT IDS_CONTINUE = 43705;               // 繼續(&C)
constexpr UINT IDS_SMART_ORDERS_WAIT = 38972;      // "智慧下單"條件尚未啟動,是否要檢視設定?
constexpr UINT IDS_SMART_ORDERS_KEPT_OUT = 20513;  // 程式上次執行智慧下單外掛時未正常結束 ...
constexpr UINT IDS_OPEN_SMART_ORDERS = 20514;      // 開啟智慧下單

constexpr int SMART_ORDER_PLUGIN = 10123;  // the number of the smart-order plug-in among the broker's add-ins

constexpr UINT IDS_LOGS_FOR_SUPPORT = 20507;  // 岳禾錦程策士 記錄檔

// Returns the program that sends logs to the support. It is missing in some deliveries; then the logs go into a new
// mail.
Path LogSender()
{
    return ProgramFolder() / "SendLog";
}

// True if at least one exchange right carries a title. OnTick shows the warning dialog only then.
bool HasRemarks()
{
    return std::ranges::any_of(VELSGetLoginInfoAuth(RightKind::Exchange),
                               [](const LoginRight& right) { return !right.exchangeTitle.empty(); });
}

}  // namespace

// The three cloud commands share one handler, which tells them apart by number, as do the
// spreadsheet commands. EnvironmentTest has no update entry here, so this class doesn't tie it to
// the login.
const MessageMap CSessionTools::s_messages{
    &CCmdTarget::s_messages,
    {
        {Command{ManagerCommand::ReinstallCompanion}, &CSessionTools::OnReinstallCompanion},
        {Command{ManagerCommand::CloudLists}, &CSessionTools::OnCloudLists},
        {Command{ManagerCommand::CloudHistory}, &CSessionTools::OnCloudLists},
        {Command{ManagerCommand::CloudSettings}, &CSessionTools::OnCloudLists},
        {Command{SpreadsheetCommand::Quotes, SpreadsheetCommand::History}, &CSessionTools::OnSpreadsheet},
        {Command{SpreadsheetCommand::Series}, &CSessionTools::OnSpreadsheet},
        {Command{ManagerCommand::LogViewer}, &CSessionTools::OnLogViewer},
        {Command{ManagerCommand::EnvironmentTest}, &CSessionTools::OnEnvironmentTest},
        {Command{ManagerCommand::SendLogs}, &CSessionTools::OnSendLogs},
        {UpdateCommand{ManagerCommand::ReinstallCompanion}, &CSessionTools::OnUpdateNeedsLogin},
        {UpdateCommand{ManagerCommand::CloudLists}, &CSessionTools::OnUpdateNeedsLogin},
        {UpdateCommand{ManagerCommand::CloudHistory}, &CSessionTools::OnUpdateNeedsLogin},
        {UpdateCommand{ManagerCommand::CloudSettings}, &CSessionTools::OnUpdateNeedsLogin},
        {UpdateCommand{SpreadsheetCommand::Quotes, SpreadsheetCommand::History}, &CSessionTools::OnUpdateNeedsLogin},
        {UpdateCommand{SpreadsheetCommand::Series}, &CSessionTools::OnUpdateNeedsLogin},
        {UpdateCommand{ManagerCommand::LogViewer}, &CSessionTools::OnUpdateNeedsLogin},
        {UpdateCommand{ManagerCommand::SendLogs}, &CSessionTools::OnUpdateNeedsLogin},
    }};

// m_dialogOwner must stay the first of these members: the parameter is moved into it, and m_cloud
// and m_companion are then built from the member. The frame manager must already exist, because
// its pointer is dereferenced here.
CSessionTools::CSessionTools(CWnd& manager, IKeloApp& application, CNoticeStack& notices,
                             std::function<CWnd*()> dialogOwner)
    : m_dialogOwner(std::move(dialogOwner))
    , m_notices(notices)
    , m_cloud(notices, m_dialogOwner)
    , m_plugins(application, *GetFrameMgr())
    , m_companion(manager, m_dialogOwner)
{
}

void CSessionTools::OnLoggedIn()
{
    m_cloud.Init();
    m_spreadsheets.StartSession();
}

void CSessionTools::OnTradeLoggedIn()
{
    m_companion.GetLink().OnLoggedIn();
    m_plugins.UIAction(PluginExport::LoggedIn, 0);
    m_mayAskAboutOrders = true;
    // Adds to the flag instead of overwriting it, so a warning still waiting from an earlier login
    // isn't lost.
    m_mayWarn |= HasLoginNews();
}

void CSessionTools::OnLoggedOut()
{
    m_cloud.Fini();
    m_spreadsheets.EndSession();
    m_companion.GetLink().OnLoggedOut();
    m_plugins.UIAction(PluginExport::LoggedOut, 0);
}

void CSessionTools::OnTick(bool mayAsk)
{
    // The cloud gets every tick and is told whether it may ask. Everything below waits for a tick
    // that allows dialogs.
    m_cloud.FollowEdits(mayAsk);
    if (!mayAsk)
        return;
    // The flag is cleared before the dialog opens. A modal dialog keeps handling messages, so
    // another tick may arrive while it is open and would otherwise open it again.
    if (std::exchange(m_mayWarn, false) && HasRemarks())
        CWarnningDlg(m_dialogOwner()).DoModal();
    if (std::exchange(m_mayAskAboutOrders, false))
        AskAboutSmartOrders();
    m_companion.GetLink().AskIfMissing();
}

void CSessionTools::AskAboutSmartOrders()
{
    const CTradeSvcAccount* const users = CTradeSvcAccountVector::FindActiveService();
    // Goes on only with an active service and a result of exactly 1 for accounts that may order.
    // Otherwise it ends silently, and as OnTick has cleared the flag, the next try comes after
    // another login to the broker.
    if (!users || GetAccountMgr().FindServiceAccount(CAccountMgr::MayOrder) != 1)
        return;
    const auto open = [this] { m_plugins.PluginCommand(CPluginHost::SMART_ORDERS); };
    // A plug-in that is kept out isn't asked about its orders. The user gets a notice instead, and
    // its link starts the plug-in if he wants it.
    if (m_plugins.IsKeptOut(CPluginHost::SMART_ORDERS))
        return m_notices.Show(
            {.text = LoadString(IDS_SMART_ORDERS_KEPT_OUT), .links = {{LoadString(IDS_OPEN_SMART_ORDERS), open}}});
    const CPluginHost::SmartOrders orders = m_plugins.AskSmartOrders(users->GetMainUID());
    // The order of the tests matters: the offer of a newer plug-in appears only if orders are
    // waiting, and a forced update suppresses the question, since the present plug-in may not be
    // used then.
    if (orders.areWaiting && !DemandsNewPlugin(orders.version)
        && velShowMessage(m_dialogOwner(), IDS_SMART_ORDERS_WAIT, MB_YESNO | MB_ICONQUESTION) == IDYES)
        open();
}

// True when the broker wants a newer plug-in. If the present one may still be used, the user is asked only once.
bool CSessionTools::DemandsNewPlugin(double version)
{
    // A version of 0 is not compared at all. Otherwise an equal or higher version passes: 2.5 is
    // enough if the broker names 2.5, while 2.4 leads to the notice.
    if (version == 0 || DealMgr()->GetVersion(SMART_ORDER_PLUGIN) <= version)
        return false;
    const bool isForced = DealMgr()->GetForceUpdate(SMART_ORDER_PLUGIN);
    // The first offer sets the flag, forced or not. After that an optional update is passed over
    // in silence, but a forced one is shown each time.
    if (std::exchange(m_hasOfferedPlugin, true) && !isForced)
        return false;
    CString text = DealMgr()->GetFooterInfo({}, SMART_ORDER_PLUGIN);
    // Removes the mark that ends a CDATA section in XML, which would otherwise appear as text in
    // the notice.
    text.Replace("]]>", "");
    CAnnounceDlg notice(m_dialogOwner());
    notice.SetTitle(LoadString(IDS_SMART_ORDERS));
    notice.SetHtmlText(text);
    notice.SetButtonMode(CAnnounceDlg::Buttons::Close);
    // The caption matches what follows: after a forced update the caller stops, after an optional
    // one it goes on to its question.
    notice.SetCloseTextId(isForced ? IDS_CLOSE : IDS_CONTINUE);
    notice.SetBringToTop(true);
    notice.DoModal();
    return isForced;
}

void CSessionTools::OnCloudLists(UINT command)
{
    // CloudLists and CloudSettings both open the synchronization dialog.
    command == ManagerCommand::CloudHistory ? m_cloud.ShowSyncHistory() : m_cloud.ShowSyncDialog();
}

void CSessionTools::OnSpreadsheet(UINT command)
{
    // The guard lives until the end of the statement and so covers the whole time the dialog is
    // open. The dialog made here is a temporary that lasts until RunModal returns.
    if (CSingleDBChecker guard; guard.Check(m_dialogOwner()))
        GetFrameMgr()->RunModal(*CSpreadsheetDlg::Make(command, m_spreadsheets, m_dialogOwner()));
}

void CSessionTools::OnLogViewer()
{
    m_logViewer.Open(m_dialogOwner());
}

void CSessionTools::OnEnvironmentTest()
{
    if (CSingleDBChecker guard; guard.Check(m_dialogOwner())) {
        CEnvironmentalTesting dialog(m_dialogOwner());
        GetFrameMgr()->RunModal(dialog);
    }
}

void CSessionTools::OnSendLogs()
{
    // Looked up at each command. Without the program, PackLogs supplies the attachment for a new
    // mail.
    if (FileExists(LogSender()))
        StartProgram(LogSender(), {"/UserID=" + GetLoginUser()});
    else
        ExportToMail(m_dialogOwner(), {IDS_LOGS_FOR_SUPPORT, "pelmkorvan-log.txt.gz", "", PackLogs});
}

void CSessionTools::OnUpdateNeedsLogin(CCmdUI* item)
{
    // Logging in is not enough: the items stay disabled until the state is In.
    item->Enable(GetLoginState() == ConnState::In);
}
