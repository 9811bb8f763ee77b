/*
 * Edits a copy of the network settings in a dialog, with a second dialog for the HTTP method. Both
 * dialogs write through references into that copy, each on OK. EditNetworkSettings puts the copy
 * into the profile and saves it only when the outer dialog is accepted.
 */
#include "frame/manager/NetworkSettingDlg.h"

#include "platform/dialogs/Dialog.h"
#include "services/VelcMgr.h"

namespace {

constexpr UINT IDD_NETWORK = 355;
constexpr UINT IDD_HTTP_OPTIONS = 361;
constexpr int IDC_HTTP_OPTIONS = 740;
constexpr int IDC_POLLING = 1196;
constexpr int IDC_STREAMING = 1197;
constexpr int IDC_AUTOMATIC = 1198;
constexpr int IDC_OVER_HTTP = 1199;

using HttpMethod = CNetConfig::HttpMethod;

class CHttpOptionDlg : public CDialog {
public:
    CHttpOptionDlg(HttpMethod& method, CWnd* owner)
        : CDialog(IDD_HTTP_OPTIONS, owner)
        , m_method(method)
    {
    }

protected:
    BOOL OnInitDialog() override
    {
        // Each method other than Streaming is shown as polling. CheckRadioButton clears the whole
        // range of numbers it is given, so the buttons of a group must be numbered in sequence.
        CheckRadioButton(IDC_POLLING, IDC_STREAMING, m_method == HttpMethod::Streaming ? IDC_STREAMING : IDC_POLLING);
        return CDialog::OnInitDialog();
    }

    void OnOK() override
    {
        m_method = IsDlgButtonChecked(IDC_STREAMING) ? HttpMethod::Streaming : HttpMethod::Polling;
        CDialog::OnOK();
    }

private:
    HttpMethod& m_method;
};

class CVelNetworkSettingDlg : public CDialog {
public:
    CVelNetworkSettingDlg(CNetConfig& config, CWnd* owner)
        : CDialog(IDD_NETWORK, owner)
        , m_config(config)
    {
    }

protected:
    BOOL OnInitDialog() override
    {
        CheckRadioButton(IDC_AUTOMATIC, IDC_OVER_HTTP, m_config.AutoRT ? IDC_AUTOMATIC : IDC_OVER_HTTP);
        return CDialog::OnInitDialog();
    }

    void OnOK() override
    {
        m_config.AutoRT = IsDlgButtonChecked(IDC_AUTOMATIC);
        CDialog::OnOK();
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // The choice goes straight into the outer dialog's copy, so cancelling the outer dialog also
    // drops a method that was accepted here.
    void OnHttpOptions() { CHttpOptionDlg(m_config.NonAutoRTOption, this).DoModal(); }

    CNetConfig& m_config;
};

const MessageMap CVelNetworkSettingDlg::s_messages{
    &CDialog::s_messages, {{Command{IDC_HTTP_OPTIONS}, &CVelNetworkSettingDlg::OnHttpOptions}}};

}  // namespace

bool EditNetworkSettings(CWnd* owner)
{
    // The profile stays unchanged while the dialogs are open, and after a cancel.
    CNetConfig edited = GetUserProfile().Net;
    if (CVelNetworkSettingDlg(edited, owner).DoModal() != IDOK)
        return false;
    GetUserProfile().Net = edited;
    edited.Save();
    return true;
}
