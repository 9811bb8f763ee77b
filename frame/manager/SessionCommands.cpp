#include "frame/manager/SessionCommands.h"

#include "app/FrameMgrInterface.h"
#include "app/StockMgrUtil.h"
#include "app/commands/ManagerCommands.h"
#include "app/settings/Config.h"
#include "app/settings/VersionInfo.h"
#include "frame/manager/MsgBoardDlg.h"
#include "frame/manager/NetworkSettingDlg.h"
#include "frame/manager/RefreshDlg.h"
#include "frame/manager/SessionNews.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/lists/editors/ListEditors.h"
#include "modules/login/Login.h"
#include "modules/login/LoginInfo.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/system/Launch.h"
#include "services/Session.h"
#include "services/UserProfile.h"
#include "services/VelcMgr.h"
#include "settings/connection/ConnectionWindows.h"
#include "settings/schedule/HistScheduleDlg.h"
#include "trade/accounts/PswDlg.h"
#include "trade/messages/ActReportSettingDlg.h"
#include "trade/messages/ActReportWnd.h"
#include "web/WebAccess.h"

namespace {

constexpr UINT IDS_NETWORK_CHANGED = 47430;  // 將於下次登入後，使用新的網路設置方式。

constexpr UINT ID_REPORT_SETTINGS = 1911;

bool MayChangePassword()
{
    return GetLoginState() == ConnState::In
           && (IsTradeLoginEdition() || GetUserProfile().AutoPro != CUserProfile::AutoLogin::Deployed);
}

}  // namespace

const MessageMap CSessionCommands::s_messages{
    &CCmdTarget::s_messages,
    {
        {Command{ManagerCommand::ShowPopups}, &CSessionCommands::OnShowPopups},
        {Command{ID_REPORT_SETTINGS}, &CSessionCommands::OnReportSettings},
        {Command{ManagerCommand::NetworkSettings}, &CSessionCommands::OnNetworkSettings},
        {Command{ManagerCommand::ChangePassword}, &CSessionCommands::OnChangePassword},
        {Command{ManagerCommand::EditSymbolLists, ManagerCommand::EditColumnSets}, &CSessionCommands::OnEditLists},
        {Command{ManagerCommand::SystemMessages}, &CSessionCommands::OnSystemMessages},
        {Command{ManagerCommand::UserDetails}, &CSessionCommands::OnUserDetails},
        {Command{ManagerCommand::CommunicationStatus}, &CSessionCommands::OnCommunicationStatus},
        {Command{ManagerCommand::QuoteLineLog, ManagerCommand::ReportLineLog}, &CSessionCommands::OnCommunicationLog},
        {Command{ManagerCommand::RefreshData}, &CSessionCommands::OnRefreshData},
        {Command{ManagerCommand::VersionUpdate}, &CSessionCommands::OnVersionUpdate},
        {Command{ManagerCommand::HistorySchedule}, &CSessionCommands::OnHistorySchedule},
        {Command{ManagerCommand::Help}, &CSessionCommands::OnHelp},
        {Command{ManagerCommand::FirstApplicationHelp, ManagerCommand::LastApplicationHelp}, &CSessionCommands::OnHelp},
        {Command{ManagerCommand::ApplicationsPopup, ManagerCommand::LastApplication},
         &CSessionCommands::OnStartApplication},
        {UpdateCommand{ManagerCommand::ApplicationsPopup, ManagerCommand::LastApplication},
         &CSessionCommands::OnUpdateApplication},
        {UpdateCommand{ManagerCommand::ChangePassword}, &CSessionCommands::OnUpdateChangePassword},
        {UpdateCommand{ManagerCommand::EditSymbolLists, ManagerCommand::EditColumnSets},
         &CSessionCommands::OnUpdateNeedsLogin},
        {UpdateCommand{ManagerCommand::AlertSetup, ManagerCommand::AlertHistory},
         &CSessionCommands::OnUpdateNeedsLogin},
        {UpdateCommand{ManagerCommand::SystemMessages}, &CSessionCommands::OnUpdateNeedsLogin},
        {UpdateCommand{ManagerCommand::RefreshData, ManagerCommand::Help}, &CSessionCommands::OnUpdateNeedsLogin},
        {UpdateCommand{ID_REPORT_SETTINGS}, &CSessionCommands::OnUpdateReportSettings},
        {UpdateCommand{ManagerCommand::ShowPopups}, &CSessionCommands::OnUpdateShowPopups},
    }};

CSessionCommands::CSessionCommands(IFrameMgr& manager, CSessionNews& news, CConnectionWindows& connection,
                                   CScheduler& scheduler, std::function<CWnd*()> getOwner)
    : m_manager(manager)
    , m_news(news)
    , m_connection(connection)
    , m_scheduler(scheduler)
    , m_getOwner(std::move(getOwner))
{
}

CSessionCommands::~CSessionCommands() = default;

void CSessionCommands::CloseHistorySchedule()
{
    m_scheduleDlg.reset();
}

void CSessionCommands::AddMsgRecords(const std::vector<MsgRecord>& records)
{
    if (m_messageBoard)
        m_messageBoard->AddMsgRecords(records);
}

void CSessionCommands::OnShowPopups()
{
    GetUserProfile().ShowPopup = !GetUserProfile().ShowPopup;
    GetUserProfile().Save();
}

void CSessionCommands::OnReportSettings()
{
    if (CSingleDBChecker guard; guard.Check(m_getOwner())) {
        CActReportSettingDlg dialog(m_getOwner());
        if (m_manager.RunModal(dialog) == IDOK && CActReportWnd::Get())
            CActReportWnd::Get()->OnOptionsChanged();
    }
}

void CSessionCommands::OnNetworkSettings()
{
    CSingleDBChecker guard;
    if (guard.Check(m_getOwner()) && EditNetworkSettings(m_getOwner()))
        ShowMessageBoxById(m_getOwner(), IDS_NETWORK_CHANGED, MB_ICONINFORMATION);
}

void CSessionCommands::OnChangePassword()
{
    CSingleDBChecker guard;
    if (!MayChangePassword() || !guard.Check(m_getOwner()))
        return;
    CPswDlg dialog(m_getOwner(), IsTradeLoginEdition() ? 0 : CPswDlg::QUOTE_SERVICE,
                   GetMgrVels().IsPasswordChangeDemanded() ? CPswDlg::Occasion::FirstLogin
                                                           : CPswDlg::Occasion::UsersWish);
    m_manager.RunModal(dialog);
}

void CSessionCommands::OnEditLists(UINT command)
{
    CSingleDBChecker guard;
    if (!guard.Check(m_getOwner()))
        return;
    if (command == ManagerCommand::EditSymbolLists)
        DoSymbolListUI(GetStockMgr()->GetSymbolListMgr(), m_getOwner());
    else
        DoTitleListUI(GetStockMgr()->GetTitleMgr(), m_getOwner());
}

// Shows the message board. It is made anew if it was destroyed together with the frame that owned it.
void CSessionCommands::OnSystemMessages()
{
    if (!m_messageBoard || !m_messageBoard->GetSafeHwnd()) {
        m_messageBoard = std::make_unique<CMsgBoardDlg>([this] { m_news.AskForMessages(); });
        m_messageBoard->Create(m_getOwner());
    }
    m_messageBoard->BringUp();
}

void CSessionCommands::OnUserDetails()
{
    m_news.ShowUserInfo();
}

void CSessionCommands::OnCommunicationStatus()
{
    m_connection.ShowStatus();
}

void CSessionCommands::OnCommunicationLog(UINT command)
{
    m_connection.ShowLog(command == ManagerCommand::QuoteLineLog ? CommLogType::Quotes : CommLogType::Reports);
}

void CSessionCommands::OnVersionUpdate()
{
    m_news.ShowVersionPage(CSessionNews::Action::None);
}

void CSessionCommands::OnHistorySchedule()
{
    if (!m_scheduleDlg || !m_scheduleDlg->m_hWnd)
        m_scheduleDlg = std::make_unique<CHistScheduleDlg>(m_scheduler);
    m_scheduleDlg->Open(m_getOwner());
}

void CSessionCommands::OnStartApplication(UINT command)
{
    m_news.StartApplication(command);
}

void CSessionCommands::OnHelp()
{
    OpenDefaultBrowser(GetHelpUrl());
}

void CSessionCommands::OnRefreshData()
{
    if (CSingleDBChecker guard; guard.Check(m_getOwner())) {
        CRefreshDlg dialog(m_getOwner());
        m_manager.RunModal(dialog);
    }
}

void CSessionCommands::OnUpdateChangePassword(CCmdUI* item)
{
    item->Enable(MayChangePassword());
}

void CSessionCommands::OnUpdateNeedsLogin(CCmdUI* item)
{
    item->Enable(GetLoginState() == ConnState::In);
}

void CSessionCommands::OnUpdateApplication(CCmdUI* item)
{
    item->Enable(m_news.GetApplications().FindByCommand(item->m_nID) != nullptr);
}

void CSessionCommands::OnUpdateReportSettings(CCmdUI* item)
{
    item->Enable(DealMgr()->TradeConnState() == ConnState::In);
}

void CSessionCommands::OnUpdateShowPopups(CCmdUI* item)
{
    item->SetCheck(GetUserProfile().ShowPopup);
}
