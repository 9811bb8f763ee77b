#include "settings/updates/VersionUpdateDlg.h"

#include "platform/drawing/Theme.h"
#include "platform/windows/Messages.h"
#include "services/VelcMgr.h"

namespace {

constexpr UINT IDD_VERSION_UPDATE = 20710;
constexpr UINT IDD_FORCED_UPDATE = 385;
constexpr int IDC_PAGE = 1120;
constexpr int IDC_REASON = 651;

}  // namespace

void CVersionUpdateDlg::Open(CWnd* owner, Action action)
{
    if (!m_hWnd && !Create(IDD_VERSION_UPDATE, owner))
        return;
    m_page.OnVersionInfo(false);
    ShowWindow(SW_SHOW);
    SetForegroundWindow();
    if (action == Action::Download)
        m_page.StartDownload();
    else if (action == Action::Check)
        GetMgrVels().VersionCheck();
}

BOOL CVersionUpdateDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    m_page.Create(CUserVerDlg::TEMPLATE, this);
    const CSize needed = m_page.GetWindowRect().Size();
    const CRect place = GetDlgItemRect(IDC_PAGE);
    m_page.MoveWindow(place);
    m_page.ShowWindow(SW_SHOW);
    SetResize(&m_page, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(IDCANCEL, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    const int wider = std::max(needed.cx - place.Width(), 0), higher = std::max(needed.cy - place.Height(), 0);
    MoveWindow(GetWindowRect().Inflated((wider + 1) / 2, (higher + 1) / 2));
    CenterWindow();
    return TRUE;
}

const MessageMap CUserVerForceDlg::s_messages{&CDialog::s_messages, {{WM_CTLCOLOR, &CUserVerForceDlg::OnCtlColor}}};

CUserVerForceDlg::CUserVerForceDlg(cstr reason, CWnd* owner)
    : CDialog(IDD_FORCED_UPDATE, owner)
    , m_reason(reason)
{
}

BOOL CUserVerForceDlg::OnInitDialog()
{
    SetDlgItemText(IDC_REASON, m_reason);
    return CDialog::OnInitDialog();
}

HBRUSH CUserVerForceDlg::OnCtlColor(CDC* dc, CWnd* control, UINT kind)
{
    const HBRUSH ground = CDialog::OnCtlColor(dc, control, kind);
    if (control->GetDlgCtrlID() == IDC_REASON)
        dc->SetTextColor(GetTheme().state);
    return ground;
}
