#include "trade/accounts/BusyDlg.h"

#include "platform/controls/Static.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"

namespace {

constexpr int IDC_STATUS = 1151, IDC_BAR = 1152;

}  // namespace

void CBusyDlg::StartWork()
{
    m_bar.Start();
    PostCall(m_hWnd, [this] { Work(); });
}

void CBusyDlg::ShowStatus(cstr text)
{
    SetDlgItemText(IDC_STATUS, text);
}

void CBusyDlg::ShowProblems(const std::vector<CString>& lines)
{
    m_bar.End();
    const CString text = Join(lines, "\n");
    const CRect status = GetDlgItemRect(IDC_STATUS);
    CRect needed = status;
    CDC dc;
    dc.SetFont(GetThemeFont());
    dc.DrawText(text, &needed, DT_WORDBREAK | DT_CALCRECT);

    const int growth = std::max(needed.Height() - status.Height() + 1, 0) / 2 * 2;
    MoveWindow(GetWindowRect().Inflated(0, growth / 2));
    GetDlgItem(IDC_STATUS)->MoveWindow({status.TopLeft(), status.Size() + CSize(0, growth)});
    for (const int id : {IDC_BAR, int{IDOK}, int{IDCANCEL}, int{IDRETRY}}) {
        if (CWnd* control = GetDlgItem(id))
            control->MoveWindow(GetDlgItemRect(id) + CPoint(0, growth));
    }
    ShowStatus(text);
}

BOOL CBusyDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    m_bar.SubclassDlgItem(IDC_BAR, this);
    GetDlgItemAs<CStatic>(IDC_STATUS)->SetTextColor(GetTheme().accent);
    StartWork();
    return TRUE;
}
