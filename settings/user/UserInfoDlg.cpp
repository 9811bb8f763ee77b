#include "settings/user/UserInfoDlg.h"

#include "platform/controls/TabCtrl.h"
#include "platform/resources/Resources.h"
#include "services/Session.h"
#include "services/VelcMgr.h"

namespace {

constexpr UINT IDD_USER_INFO = 375;
constexpr int IDC_USER = 6638, IDC_TABS = 6639;
constexpr UINT IDS_FIRST_TAB = 37095;  // 使用者權限, 軟體版本, 版本更新

constexpr UINT templates[] = {CUserAuthDlg::TEMPLATE, CUserUpDlg::TEMPLATE, CUserVerDlg::TEMPLATE};
constexpr int RIGHTS = 0, UPDATE = 2;

}  // namespace

const MessageMap CUserInfoDlg::s_messages{&CXTResizeDialog::s_messages,
                                          {{Notification{TCN_SELCHANGE, IDC_TABS}, &CUserInfoDlg::OnTabChosen}}};

void CUserInfoDlg::Open(CWnd* owner)
{
    if (!m_hWnd && !Create(IDD_USER_INFO, owner))
        return;
    SetDlgItemText(IDC_USER, GetLoginUser());
    m_rights.Refresh();
    m_update.OnVersionInfo(false);
    BringUp();
}

void CUserInfoDlg::ShowVersionPage(CWnd* owner, Action action)
{
    Open(owner);
    if (!m_hWnd)
        return;
    ShowPage(UPDATE);
    if (action == Action::Download)
        m_update.StartDownload();
    else if (action == Action::Check)
        GetMgrVels().VersionCheck();
}

BOOL CUserInfoDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    auto* const tabs = GetDlgItemAs<CTabCtrl>(IDC_TABS);
    CSize needed;
    for (size_t page = 0; page < m_pages.size(); ++page) {
        tabs->InsertItem(static_cast<int>(page), LoadString(IDS_FIRST_TAB + static_cast<UINT>(page)));
        if (!m_pages[page]->Create(templates[page], this))
            return FALSE;
        const CSize size = m_pages[page]->GetWindowRect().Size();
        needed = {std::max(needed.cx, size.cx), std::max(needed.cy, size.cy)};
    }
    CRect room = GetDlgItemRect(IDC_TABS);
    tabs->AdjustRect(FALSE, &room);
    for (CXTResizeDialog* const page : m_pages) {
        page->MoveWindow(room);
        SetResize(page, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    }
    SetResize(IDC_TABS, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(IDOK, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    const int wider = std::max(needed.cx - room.Width(), 0), higher = std::max(needed.cy - room.Height(), 0);
    MoveWindow(GetWindowRect().Inflated((wider + 1) / 2, (higher + 1) / 2));
    CenterWindow();
    ShowPage(RIGHTS);
    return TRUE;
}

void CUserInfoDlg::OnTabChosen()
{
    ShowPage(GetDlgItemAs<CTabCtrl>(IDC_TABS)->GetCurSel());
}

void CUserInfoDlg::ShowPage(int page)
{
    GetDlgItemAs<CTabCtrl>(IDC_TABS)->SetCurSel(page);
    for (int index = 0; index < std::ssize(m_pages); ++index)
        m_pages[index]->ShowWindow(index == page ? SW_SHOW : SW_HIDE);
}
