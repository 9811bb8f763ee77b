#include "settings/updates/UserVerForceDlg.h"

#include "platform/drawing/Theme.h"

namespace {

constexpr UINT IDD_FORCED_UPDATE = 385;
constexpr int IDC_REASON = 651;

}  // namespace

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
