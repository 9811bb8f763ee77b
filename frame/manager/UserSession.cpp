#include "frame/manager/UserSession.h"

#include "app/FrameMgrInterface.h"
#include "app/ViewModes.h"
#include "app/commands/ManagerCommands.h"
#include "app/settings/Config.h"
#include "frame/manager/LoginDlg.h"
#include "frame/manager/LoginKORVANTradeDlg.h"
#include "frame/manager/MainFrames.h"
#include "frame/manager/NoticeStack.h"
#include "modules/login/Login.h"
#include "pages/view/VelDoc.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Question.h"
#include "services/Session.h"
#include "services/VelcMgr.h"
#include "trade/mit/TaskMgr.h"

namespace {

constexpr UINT IDS_CONFIRM_LOGOUT = 37024;  // 確定登出?
constexpr UINT IDS_PAGES_KEPT = 20509;      // 上次連線結束時尚未儲存的頁面，已另存為：\n%s

// section that names, for each user, the new pages in which his unsaved changes were saved
const CString KEPT_PAGES = "KeptPages";

// Logs in or out, unless a floating window is asking a question. That must be answered first: the menus work while it
// is open, and the next user must not find it.
void ChangeSession()
{
    if (CWnd* question = CWnd::GetInnermostModal())
        AskForAnswer(*question);
    else
        LoginOrLogout();
}

}  // namespace

const MessageMap CUserSession::s_messages{&CCmdTarget::s_messages,
                                          {
                                              {Command{ManagerCommand::LogIn}, &CUserSession::OnLogIn},
                                              {Command{ManagerCommand::LogOut}, &CUserSession::OnLogOut},
                                              {UpdateCommand{ManagerCommand::LogIn}, &CUserSession::OnUpdateLogIn},
                                              {UpdateCommand{ManagerCommand::LogOut}, &CUserSession::OnUpdateLogOut},
                                          }};

CUserSession::CUserSession(const CMainFrames& frames, CNoticeStack& notices, std::function<void(cstr)> demandUpdate)
    : m_frames(frames)
    , m_notices(notices)
    , m_demandUpdate(std::move(demandUpdate))
{
}

bool CUserSession::RunLoginDialog(cstr idOfLink)
{
    if (IsTradeLoginEdition()) {
        CLoginKORVANTradeDlg dialog(m_frames.GetDialogOwner(), idOfLink);
        return Run(dialog);
    }

    // Only the first login may be automatic. After a logout the dialog always appears, or the user could never get back
    // to its settings.
    CLoginDlg dialog(m_frames.GetDialogOwner(),
                     m_hasLoggedOut ? CLoginDlg::Automatic::No : CLoginDlg::Automatic::AsChosen);
    if (!Run(dialog))
        return false;
    if (GetMgrVels().IsPasswordChangeDemanded())  // the server has asked for a new password during the login
        GetVelcMgr().GetHost().PostCommand(ManagerCommand::ChangePassword);
    return true;
}

bool CUserSession::Run(CLoginDlgBase& dialog)
{
    const int result = GetFrameMgr()->RunModal(dialog);
    if (const std::optional<CString> reason = dialog.GetDemandToUpdate())
        m_demandUpdate(*reason);
    return result == IDOK;
}

void CUserSession::OnLoggedIn()
{
    m_hasLoggedOut = false;
    m_user = GetLoginUser();
    if (const CString kept = GetUserReg().Load(KEPT_PAGES, m_user, ""); !kept.empty())
        m_notices.Show({.text = Format(LoadString(IDS_PAGES_KEPT), kept), .mustBeSeen = true});
    GetUserReg().DeleteValue(KEPT_PAGES, m_user);
}

// Asks about unsaved pages before the logout, since the next user can't decide about them.
bool CUserSession::AskToLogOut()
{
    m_hasLoggedOut =
        AskToDropTouchOrders(m_frames.GetDialogOwner(), LoadString(IDS_CONFIRM_LOGOUT)) && m_frames.SaveModifiedPages();
    if (!m_hasLoggedOut)
        return false;
    CvelDoc::DropRefusedChanges();
    if (GetMITHost())
        GetMITHost()->RemoveAllTasks();
    return true;
}

// Saves the pages of m_user and closes his notices, since the next user must not see or answer them. m_user is told of
// the pages at his next login.
void CUserSession::KeepUnsavedPages()
{
    if (!m_user.empty())
        m_notices.CloseAll();
    if (m_hasLoggedOut)  // the user was already asked about unsaved pages when he logged out
        return;
    if (const std::vector<CString> names = m_frames.SavePagesBeside(); !names.empty())
        GetUserReg().Save(KEPT_PAGES, m_user, Join(names, ", "));
}

// OnLogIn shows the main frames, which may be minimised or hidden, and then opens the login dialog. It takes the place
// of an automatic login that still waits for a server.
void CUserSession::OnLogIn()
{
    if (GetLoginState() == ConnState::In)
        return;
    if (IViewModes* modes = GetViewModes())
        modes->SwitchDisplayMode(ViewMode::Normal);
    if (IManagedFrame* frame = m_frames.GetActive(); frame && frame->GetFrameWindow().IsIconic())
        frame->GetFrameWindow().ShowWindow(SW_RESTORE);
    if (!CWnd::GetInnermostModal())
        GetVelcMgr().session.End();
    ChangeSession();
}

void CUserSession::OnLogOut()
{
    if (IsLoggedIn())
        ChangeSession();
}

void CUserSession::OnUpdateLogIn(CCmdUI* item)
{
    item->Enable(GetLoginState() != ConnState::In);
}

void CUserSession::OnUpdateLogOut(CCmdUI* item)
{
    item->Enable(IsLoggedIn());
}
