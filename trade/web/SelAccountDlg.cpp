/*
 * Lists the accounts in a combo box and returns a copy of the chosen one. The index in the box is
 * used as the index in the vector, so the box must keep the entries in the order in which they
 * were added.
 */
#include "trade/web/SelAccountDlg.h"

#include "platform/controls/ComboBox.h"

namespace {

constexpr UINT IDD_SELECT_ACCOUNT = 25529;
constexpr int IDC_ACCOUNTS = 670;

}  // namespace

std::optional<AccInfo> CSelAccountDlg::Choose(const std::vector<AccInfo>& accounts)
{
    CSelAccountDlg dialog(accounts);
    return !accounts.empty() && dialog.DoModal() == IDOK ? std::optional(accounts[dialog.m_chosen]) : std::nullopt;
}

CSelAccountDlg::CSelAccountDlg(const std::vector<AccInfo>& accounts)
    : CDialog(IDD_SELECT_ACCOUNT)
    , m_accounts(accounts)
{
}

BOOL CSelAccountDlg::OnInitDialog()
{
    CComboBox& box = *GetDlgItemAs<CComboBox>(IDC_ACCOUNTS);
    for (const AccInfo& account : m_accounts)
        box.AddString(account.displayText);
    box.SetCurSel(m_chosen);
    return CDialog::OnInitDialog();
}

void CSelAccountDlg::OnOK()
{
    m_chosen = GetDlgItemAs<CComboBox>(IDC_ACCOUNTS)->GetCurSel();
    // GetCurSel gives -1 when nothing is selected. The dialog then stays open, so that Choose gets
    // no negative index together with IDOK.
    if (m_chosen >= 0)
        CDialog::OnOK();
}
