/*
 * Lists the exchanges for which the user's login rights carry a title, with that title as the
 * remark. OnInitDialog does all the work: it sets up the list, joins the known exchanges with the
 * rights by number, and ends the dialog if nothing matched.
 */
#include "settings/diagnostics/WarnningDlg.h"

#include "modules/login/LoginInfo.h"
#include "modules/quotes/Directory.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_EXCHANGES = 25194;
constexpr int IDC_TEXT = 651, IDC_LIST = 26090;

constexpr UINT IDS_EXCHANGE = 37098;      // 交易所
constexpr UINT IDS_REMARK = 38966;        // 備註
constexpr UINT IDS_LATE_QUOTES = 38882;   // 投資人依延遲報價進行委託者,
constexpr UINT IDS_CONFIRM_RISK = 38883;  // 請先確認價差風險。

}  // namespace

CWarnningDlg::CWarnningDlg(CWnd* owner)
    : CXTResizeDialog(IDD_EXCHANGES, owner)
{
}

BOOL CWarnningDlg::OnInitDialog()
{
    m_list.SubclassDlgItem(IDC_LIST, this);
    m_list.InsertColumn(0, LoadString(IDS_EXCHANGE), LVCFMT_LEFT, 170);
    m_list.InsertColumn(1, LoadString(IDS_REMARK), LVCFMT_LEFT, 200);
    CXTResizeDialog::OnInitDialog();
    SetDlgItemText(IDC_TEXT, LoadString(IDS_LATE_QUOTES) + "\r\n" + LoadString(IDS_CONFIRM_RISK));
    SetResize(IDC_LIST, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(IDOK, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);

    const std::vector<LoginRight> rights = VELSGetLoginInfoAuth(RightKind::Exchange);
    for (const ExchangeInfo& exchange : NyDGetExch()) {
        const auto right = std::ranges::find_if(rights, [&](const LoginRight& known) {
            // IDs of rights are texts and exchange numbers are not, hence the conversion. A right
            // without a title does not count, so its exchange gets no row.
            return ToInt(known.id) == exchange.number && !known.exchangeTitle.empty();
        });
        if (right != rights.end())
            m_list.SetItemText(m_list.InsertItem(m_list.GetItemCount(), exchange.name), 1, right->exchangeTitle);
    }
    // Ending the dialog during its initialization keeps it from appearing; the caller gets IDOK,
    // as if the user had confirmed.
    if (m_list.GetItemCount() == 0)
        EndDialog(IDOK);
    return TRUE;
}
