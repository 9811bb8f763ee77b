/*
 * Loads the trade services while a busy dialog is shown, and turns a failure into lines of text.
 * Work runs once for each attempt: it ends the dialog with IDYES, or shows the reason together
 * with the buttons, from where OnRetry starts it again.
 */
#include "trade/accounts/TradeConfigUpdateDlg.h"

#include "app/settings/VersionInfo.h"
#include "modules/trade/TradeObject.h"
#include "platform/resources/Resources.h"
#include "services/trade/MgrNyT2.h"

namespace {

constexpr UINT IDD_UPDATING_CONFIGURATION = 231;

constexpr UINT IDS_NO_ADDRESS = 37365;        // 無法取得交易主機位址
constexpr UINT IDS_NO_CONFIGURATION = 37366;  // 無法取得交易組態設定
constexpr UINT IDS_NOT_STARTED = 37367;       // 交易模組起始失敗
constexpr UINT IDS_REFUSED = 37368;           // 交易模組設定券商組態失敗

// Without a recorded error there is only the general line. Otherwise a line for the type of error
// is followed by its source and text; types not named here count as a refused configuration.
std::vector<CString> LinesOf(const std::optional<NyT_LAST_ERROR>& error)
{
    if (!error)
        return {LoadString(IDS_NOT_STARTED)};
    const UINT textId = error->type == NyT_LAST_ERROR::NoServerAddress   ? IDS_NO_ADDRESS
                        : error->type == NyT_LAST_ERROR::NoConfiguration ? IDS_NO_CONFIGURATION
                                                                         : IDS_REFUSED;
    return {LoadString(textId), fmt::format("[{}] - {}", error->source, error->text)};
}

}  // namespace

const MessageMap CTradeConfigUpdateDlg::s_messages{&CDialog::s_messages,
                                                   {{Command{IDRETRY}, &CTradeConfigUpdateDlg::OnRetry}}};

CTradeConfigUpdateDlg::CTradeConfigUpdateDlg()
    : CBusyDlg(IDD_UPDATING_CONFIGURATION)
{
}

void CTradeConfigUpdateDlg::Work()
{
    SetWindowText(GetAppTitle());
    // Also hides the buttons left from a failed attempt, so that they can't be pressed during the
    // next one.
    ShowButtons(false);
    if (GetMgrNyT2().LoadServices())
        return EndDialog(IDYES);
    ShowProblems(LinesOf(NyTGetLastError()));
    ShowButtons(true);
    GotoDlgCtrl(GetDlgItem(IDOK));
}

void CTradeConfigUpdateDlg::ShowButtons(bool show)
{
    for (const int id : {IDRETRY, IDOK})
        ShowDlgItem(id, show);
}
