#include "trade/accounts/CertificateChecks.h"

#include "modules/common/Messages.h"
#include "modules/trade/logic/DealMgr.h"
#include "services/trade/MgrNyT2.h"
#include "trade/accounts/BrokerPages.h"
#include "trade/accounts/BusyDlg.h"
#include "trade/accounts/CertificateDlg.h"
#include "ui/html/HtmlMessageWnd.h"

namespace {

constexpr UINT IDD_SIGN_CHECK = 237, IDD_MESSAGE = 388;
constexpr int IDC_MESSAGE = 6538;

constexpr UINT IDS_GOOD = 20551;       // 憑證有效
constexpr UINT IDS_LEAVE = 37073;      // 離開
constexpr UINT IDS_KIND_BASE = 37496;  // + AccountKind: 證券, 期權, 複委託
constexpr UINT IDS_STATE = 38235;      // 憑證狀態
constexpr UINT IDS_ID = 63670;         // 身分證號

struct StatusLook {
    int status;
    UINT textId;
    bool isRenewable;
};

constexpr StatusLook statusLooks[] = {
    {CAStatus::Missing, 38236, true}, {CAStatus::ExpiresSoon, 38237, true},  {CAStatus::Expired, 38238, true},
    {CAStatus::Wrong, 38239, false},  {CAStatus::SystemError, 38240, false},
};

const StatusLook* LookOf(int status)
{
    const auto look = std::ranges::find(statusLooks, status, &StatusLook::status);
    return look != std::end(statusLooks) ? look : nullptr;
}

// Lists each certificate of the service once, even when several accounts share it.
std::vector<CAInfo> CertificatesOf(const ITSObject& service)
{
    std::vector<CAInfo> certificates;
    for (const AccInfo& account : service.GetAccounts()) {
        const std::optional<CAInfo> own = service.GetCertificate(account.kind, account.uid);
        const auto isSame = [&](const CAInfo& other) {
            return other.signer == own->signer && other.signerKey == own->signerKey && other.pluginId == own->pluginId;
        };
        if (own && std::ranges::none_of(certificates, isSame))
            certificates.push_back(*own);
    }
    return certificates;
}

// Tells the user the state of a certificate. OK leads to its renewal: on the broker's web page, or in CCertificateDlg
// when the broker has none.
void ShowCertificateStatus(const CAInfo& certificate, const StatusLook& look, CWnd* owner)
{
    const bool hasKindText =
        certificate.accountKind >= AccountKind::Securities && certificate.accountKind <= AccountKind::SubBrokerage;
    const CString text = fmt::format("{}:{}\n{}{}:\n{}", LoadString(IDS_ID), certificate.uid,
                                     hasKindText ? LoadString(IDS_KIND_BASE + certificate.accountKind) : CString(),
                                     LoadString(IDS_STATE), LoadString(look.textId));
    if (ShowMessageBox(owner, text, look.isRenewable ? MB_OKCANCEL : MB_OK) == IDOK && look.isRenewable
        && !OpenBrokerPage(BrokerPage::Certificates))
        CCertificateDlg(owner, certificate).DoModal();
}

bool NeedsSignCheck(const CAInfo& certificate)
{
    const std::optional<CertificateState> state = QueryCertificateStatus(certificate);
    const bool isKnownAsBad = state && state->status != CAStatus::Good && state->status != CAStatus::ExpiresSoon;
    return certificate.isRequired && !isKnownAsBad && !certificate.pluginId.empty() && !certificate.signer.empty()
           && !certificate.initialSignText.empty() && (certificate.signMode == 0 || certificate.signMode == 1);
}

class CCASignCheck : public CBusyDlg {
public:
    CCASignCheck(CWnd* owner, int service, std::vector<CAInfo> certificates)
        : CBusyDlg(IDD_SIGN_CHECK, owner)
        , m_service(service)
        , m_certificates(std::move(certificates))
    {
    }

private:
    void Work() override
    {
        std::vector<CString> problems;
        for (const CAInfo& certificate : m_certificates) {
            if (!m_isGivenUp && !GetMgrNyT2().SignCheck(m_service, certificate))
                problems.push_back(GetMgrNyT2().GetLastErrorText());
        }
        if (problems.empty())
            return EndDialog(IDOK);
        SetDlgItemText(IDCANCEL, LoadString(IDS_LEAVE));
        ShowProblems(problems);
    }

    void OnCancel() override
    {
        m_isGivenUp = true;
        GetMgrNyT2().AbortRequest();
        CBusyDlg::OnCancel();
    }

    const int m_service;
    const std::vector<CAInfo> m_certificates;
    bool m_isGivenUp = false;
};

}  // namespace

// A modeless dialog with the broker's message about a certificate.
class CMsgCADlg : public CDialog {
public:
    void Show(CString html, CWnd* owner)
    {
        constexpr std::string_view bodyEnd = "</BODY>";
        html = html.Mid(std::max(html.Find("<BODY"), 0));
        if (const int end = html.Find(bodyEnd); end >= 0)
            html.resize(end + bodyEnd.size());
        if (!m_hWnd && !(Create(IDD_MESSAGE, owner) && m_page.CreateFromStatic(IDC_MESSAGE, this)))
            return;
        SetWindowText(LoadString(IDS_STATE));
        m_page.SetHtmlText(html);
        ShowWindow(SW_SHOW);
    }

private:
    CHtmlMessageWnd m_page;
};

std::optional<CertificateState> QueryCertificateStatus(const CAInfo& certificate)
{
    ICAPlugin* const plugin = certificate.skipsStatusCheck ? nullptr : NyTPGetCAObject(certificate.pluginId);
    if (!plugin || !plugin->Init(certificate.parameter))
        return std::nullopt;
    return plugin->QueryStatus(certificate, DealMgr()->GetCASetting());
}

CString CertificateStatusText(int status)
{
    return LoadString(LookOf(status) ? LookOf(status)->textId : IDS_GOOD);
}

CCertificateChecks::CCertificateChecks() = default;
CCertificateChecks::~CCertificateChecks() = default;

// Shows the broker's messages and the state of each certificate, then tests whether the certificates can sign. Those
// that are known to be unusable are left out of the test, because the user has just been told.
void CCertificateChecks::SetupCA(int service, CWnd* owner)
{
    std::vector<CAInfo> certificates = CertificatesOf(*GetMgrNyT2().GetTSObject(service));
    for (const CAInfo& certificate : certificates) {
        if (!certificate.message.empty())
            ShowCAMessage(certificate, owner);
        const auto state = certificate.isRequired ? QueryCertificateStatus(certificate) : std::nullopt;
        if (const StatusLook* look = state ? LookOf(state->status) : nullptr)
            ShowCertificateStatus(certificate, *look, owner);
    }
    std::erase_if(certificates, std::not_fn(NeedsSignCheck));
    if (!certificates.empty() && GetMgrNyT2().TradeConnState(service) == ConnState::In)
        CCASignCheck(owner, service, certificates).DoModal();
}

void CCertificateChecks::ShowCAMessage(const CAInfo& certificate, CWnd* owner)
{
    std::unique_ptr<CMsgCADlg>& window = m_messages[{certificate.accountKind, certificate.uid}];
    if (!window)
        window = std::make_unique<CMsgCADlg>();
    window->Show(certificate.message, owner);
}
