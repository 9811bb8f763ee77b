#include "frame/main/MacInfoDlg.h"

#include "modules/utility/NetUtil.h"

namespace {

constexpr UINT IDD_MAC_INFO = 25178;
constexpr UINT IDC_READ_AGAIN = 1101, IDC_ADDRESSES = 1121;

}  // namespace

const MessageMap CMacInfoDlg::s_messages{&CDialog::s_messages,
                                         {
                                             {Command{IDC_READ_AGAIN}, &CMacInfoDlg::Fill},
                                         }};

CMacInfoDlg::CMacInfoDlg(CWnd* parent)
    : CDialog(IDD_MAC_INFO, parent)
{
}

BOOL CMacInfoDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    Fill();
    return TRUE;
}

void CMacInfoDlg::Fill()
{
    CString addresses;
    for (const NetworkAdapter& adapter : GetNetworkAdapters())
        addresses += adapter.macAddress + "\r\n";
    SetDlgItemText(IDC_ADDRESSES, addresses);
}
