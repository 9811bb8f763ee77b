#include "frame/main/SettingsCommands.h"

#include "app/FrameMgrInterface.h"
#include "app/StockMgrUtil.h"
#include "app/ViewModes.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/commands/ViewModeCommands.h"
#include "app/settings/VersionInfo.h"
#include "frame/main/AboutDlg.h"
#include "frame/main/MacInfoDlg.h"
#include "frame/main/MainFrame.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/lists/TitleMgr.h"
#include "modules/lists/editors/ListEditors.h"
#include "modules/utility/NetUtil.h"
#include "pages/view/VelDoc.h"
#include "platform/system/Launch.h"
#include "settings/colors/SelectColorDlg.h"
#include "settings/colors/UpDnColorSetDlg.h"
#include "settings/system/SysparamDlg.h"
#include "web/WebAccess.h"

using namespace FrameCommand;

namespace {

constexpr UINT IDS_NO_WEB_HOME_PAGE = 47445;  // 網頁頁面不能設為首頁
constexpr UINT IDS_SAVE_PAGE_FIRST = 47446;   // 請先儲存頁面

constexpr UINT FUTURES_PASSWORD_ITEM = 6425;

// Each command of a main frame's menu with the manager's command that does the work.
constexpr std::pair<UINT, UINT> managerCommands[] = {
    {AlertSettings, ManagerCommand::AlertSetup},
    {AlertHistory, ManagerCommand::AlertHistory},
    {SystemMessages, ManagerCommand::SystemMessages},
    {CommunicationStatus, ManagerCommand::CommunicationStatus},
    {UserDetails, ManagerCommand::UserDetails},
    {ChangePassword, ManagerCommand::ChangePassword},
    {LogOutButton, ManagerCommand::LogOut},
    {ManagerCommand::IdSetupItem, ManagerCommand::IdSetup},
    {FUTURES_PASSWORD_ITEM, ManagerCommand::FuturesPasswordPage},
};

UINT ManagerCommandOf(UINT command)
{
    if (ManagerCommand::Includes(command))
        return command;
    const auto found = std::ranges::find(managerCommands, command, &std::pair<UINT, UINT>::first);
    return found == std::end(managerCommands) ? 0 : found->second;
}

Result<CString> AsHomePage(const CvelDoc* document)
{
    if (!document || document->IsUntitled() || document->IsStartPage())
        return Error{IDS_SAVE_PAGE_FIRST};
    if (!document->IsPageDocument() && !document->GetPageUrl().GetModuleType())
        return Error{IDS_NO_WEB_HOME_PAGE};
    CString title = document->GetTitle();
    title.Replace('@', ' ');
    return CString(title + '@' + document->GetUrlForLink().GetUrl());
}

}  // namespace

const MessageMap CSettingsCommands::s_messages{
    &CCmdTarget::s_messages,
    {
        {Command{FirstColorStyle, LastColorStyle}, &CSettingsCommands::OnColorStyle},
        {UpdateCommand{FirstColorStyle, LastColorStyle}, &CSettingsCommands::OnUpdateColorStyle},
        {Command{ViewModeCommand::Mini, ViewModeCommand::Hidden}, &CSettingsCommands::OnViewMode},
        {UpdateCommand{ViewModeCommand::Hidden}, &CSettingsCommands::OnUpdateHiddenMode},
        {Command{EditSymbolLists}, &CSettingsCommands::OnEditSymbolLists},
        {Command{EditColumnSets}, &CSettingsCommands::OnEditColumnSets},
        {Command{SystemParameters}, &CSettingsCommands::OnSystemParameters},
        {Command{SymbolColors}, &CSettingsCommands::OnSymbolColors},
        {Command{FieldColors}, &CSettingsCommands::OnFieldColors},
        {Command{UpDownColors}, &CSettingsCommands::OnUpDownColors},
        {Command{MacInfo}, &CSettingsCommands::OnMacInfo},
        {Command{About}, &CSettingsCommands::OnAbout},
        {Command{Agreement}, &CSettingsCommands::OnAbout},
        {UpdateCommand{Agreement}, &CSettingsCommands::OnUpdateAgreement},
        {Command{Help}, &CSettingsCommands::OnHelp},
        {UpdateCommand{Help}, &CSettingsCommands::OnUpdateHelp},
    }};

BOOL CSettingsCommands::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    if (const UINT command = ManagerCommandOf(id))
        return GetFrameMgr()->GetManagerWindow().OnCmdMsg(command, code, extra, handlerInfo);
    return CCmdTarget::OnCmdMsg(id, code, extra, handlerInfo);
}

void CSettingsCommands::OnColorStyle(UINT command)
{
    m_frame.SetColorStyle(static_cast<int>(command - FirstColorStyle));
}

void CSettingsCommands::OnUpdateColorStyle(CCmdUI* item)
{
    item->SetRadio(static_cast<int>(item->m_nID - FirstColorStyle) == m_frame.GetColorSet()->GetSelectedStyle());
}

void CSettingsCommands::OnViewMode(UINT command)
{
    GetViewModes()->SwitchDisplayMode(command == ViewModeCommand::Mini ? ViewMode::Mini : ViewMode::Hidden);
}

void CSettingsCommands::OnUpdateHiddenMode(CCmdUI* item)
{
    item->Enable(GetViewModes()->CanHide());
}

void CSettingsCommands::OnEditSymbolLists()
{
    if (CSingleDBChecker guard; guard.Check(&m_frame))
        DoSymbolListUI(GetStockMgr()->GetSymbolListMgr(), &m_frame);
}

void CSettingsCommands::OnEditColumnSets()
{
    if (CSingleDBChecker guard; guard.Check(&m_frame))
        DoTitleListUI(GetStockMgr()->GetTitleMgr(), &m_frame);
}

void CSettingsCommands::OnSystemParameters()
{
    if (CSingleDBChecker guard; guard.Check(&m_frame))
        CSysparamDlg(&m_frame, [this] { return AsHomePage(m_frame.GetWorkspaces().GetActiveDoc()); }).DoModal();
}

void CSettingsCommands::OnSymbolColors()
{
    if (CSingleDBChecker guard; guard.Check(&m_frame))
        CSelectSymbolColorDlg(&m_frame).DoModal();
}

void CSettingsCommands::OnFieldColors()
{
    if (CSingleDBChecker guard; guard.Check(&m_frame))
        CSelectFieldColorDlg(&m_frame).DoModal();
}

void CSettingsCommands::OnUpDownColors()
{
    if (CSingleDBChecker guard; guard.Check(&m_frame))
        CUpDnColorSetDlg(&m_frame).DoModal();
}

void CSettingsCommands::OnMacInfo()
{
    if (CSingleDBChecker guard; guard.Check(&m_frame))
        CMacInfoDlg(&m_frame).DoModal();
}

// Shows the program's version or its agreement. With Ctrl held, reads the menu configuration again instead.
void CSettingsCommands::OnAbout(UINT command)
{
    if (GetKeyState(VK_CONTROL) < 0) {
        GetMenuConfig().Load();
        m_frame.GetMenus().Rebuild();
    } else if (CSingleDBChecker guard; guard.Check(&m_frame)) {
        command == About ? ShowAbout(&m_frame) : ShowAgreement(&m_frame);
    }
}

void CSettingsCommands::OnUpdateAgreement(CCmdUI* item)
{
    item->Enable(HasAgreement());
}

void CSettingsCommands::OnHelp()
{
    OpenDefaultBrowser(GetHelpUrl());
}

void CSettingsCommands::OnUpdateHelp(CCmdUI* item)
{
    item->Enable(IsValidUrl(GetHelpUrl()));
}
