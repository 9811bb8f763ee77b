#include "trade/accounts/CertificateDlg.h"

#include "modules/common/Messages.h"
#include "modules/trade/logic/DealMgr.h"
#include "trade/accounts/CertificateChecks.h"

namespace {

constexpr UINT IDD_CERTIFICATE = 20570;
constexpr int IDC_ID = 1121, IDC_SERIAL = 1122, IDC_VALID_UNTIL = 1123, IDC_STATE = 1151, IDC_FETCH = 1101;

constexpr UINT IDS_RENEW = 20552;      // 更新憑證
constexpr UINT IDS_INSTALLED = 20553;  // 憑證已安裝

}  // namespace

const MessageMap CCertificateDlg::s_messages{&CDialog::s_messages, {{Command{IDC_FETCH}, &CCertificateDlg::OnFetch}}};

CCertificateDlg::CCertificateDlg(CWnd* owner, CAInfo certificate)
    : CDialog(IDD_CERTIFICATE, owner)
    , m_certificate(std::move(certificate))
{
}

BOOL CCertificateDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    SetDlgItemText(IDC_ID, m_certificate.uid);
    ShowState();
    return TRUE;
}

void CCertificateDlg::OnCancel()
{
    DealMgr()->CancelRequest();
    CDialog::OnCancel();
}

void CCertificateDlg::OnFetch()
{
    EnableDlgItem(IDC_FETCH, false);
    const TSResultPtr result = DealMgr()->HandleRequest(NyTPRequest_CAFetch(DealMgr()->GetTSObject(), m_certificate));
    EnableDlgItem(IDC_FETCH, true);
    ShowState();
    if (result && result->GetResultCode() == 0)
        ShowMessageBoxById(this, IDS_INSTALLED, MB_ICONINFORMATION);
    else if (result)
        ShowMessageBox(this, CDealMgr::GetErrorText(result.get()));
    GotoDlgCtrl(GetDlgItem(IDCANCEL));
}

void CCertificateDlg::ShowState()
{
    const CertificateState state =
        QueryCertificateStatus(m_certificate).value_or(CertificateState{CAStatus::SystemError});
    SetDlgItemText(IDC_STATE, CertificateStatusText(state.status));
    if (state.serialNumber.empty())
        return;
    SetDlgItemText(IDC_SERIAL, state.serialNumber);
    SetDlgItemText(IDC_VALID_UNTIL, state.validUntil.Format("%Y/%m/%d %H:%M"));
    SetDlgItemText(IDC_FETCH, LoadString(IDS_RENEW));
}
