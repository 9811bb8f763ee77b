/*
 * Moves ReportOptions between their store and the check boxes of the dialog. OnInitDialog fills
 * the boxes, the click handlers keep them consistent, and OnOK reads them back and stores them.
 * The table `boxes` serves both directions; IDC_POPUPS is not in it, because it is just the
 * opposite of usesCentre.
 */
#include "trade/messages/ActReportSettingDlg.h"

#include "modules/common/Messages.h"
#include "trade/messages/ReportOptions.h"

namespace {

constexpr UINT IDD_REPORT_SETTINGS = 386;
constexpr UINT IDS_TICK_A_KIND = 43530;  // 尚未勾選任一警示視窗選項,請至少勾選一項

constexpr int IDC_POPUPS = 1196, IDC_CENTRE = 1197, IDC_FOLLOW = 1216, IDC_ALERTS = 1217, IDC_ORDERS = 1218;
constexpr int IDC_FILLS = 1219, IDC_LIGHT = 1220, IDC_AUTO_CLOSE = 1221, IDC_SOUND = 6686;

constexpr std::pair<int, bool ReportOptions::*> boxes[] = {
    {IDC_ALERTS, &ReportOptions::alerts},     {IDC_ORDERS, &ReportOptions::ofOrders},
    {IDC_FILLS, &ReportOptions::ofFills},     {IDC_AUTO_CLOSE, &ReportOptions::popupsCloseThemselves},
    {IDC_CENTRE, &ReportOptions::usesCentre}, {IDC_LIGHT, &ReportOptions::light},
    {IDC_SOUND, &ReportOptions::sound},       {IDC_FOLLOW, &ReportOptions::followsAccounts},
};

}  // namespace

const MessageMap CActReportSettingDlg::s_messages{&CDialog::s_messages,
                                                  {
                                                      {Command{IDC_ALERTS}, &CActReportSettingDlg::OnAlerts},
                                                      {Command{IDC_ORDERS}, &CActReportSettingDlg::OnKind},
                                                      {Command{IDC_FILLS}, &CActReportSettingDlg::OnKind},
                                                      {Command{IDC_POPUPS}, &CActReportSettingDlg::OnStyle},
                                                      {Command{IDC_CENTRE}, &CActReportSettingDlg::OnStyle},
                                                  }};

CActReportSettingDlg::CActReportSettingDlg(CWnd* owner)
    : CDialog(IDD_REPORT_SETTINGS, owner)
{
}

BOOL CActReportSettingDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    ReportOptions options = ReportOptions::Get();
    // Alerts must be on exactly when at least one kind is. Stored options that break this, such as
    // alerts without a kind, are shown with all three ticked.
    if (options.alerts != (options.ofOrders || options.ofFills))
        options.alerts = options.ofOrders = options.ofFills = true;
    for (const auto& [id, member] : boxes)
        CheckDlgButton(id, options.*member);
    CheckDlgButton(IDC_POPUPS, !options.usesCentre);
    // CheckDlgButton sends no click notification, so the handler is called by hand.
    OnStyle();
    return TRUE;
}

void CActReportSettingDlg::OnOK()
{
    ReportOptions options;
    for (const auto& [id, member] : boxes)
        options.*member = IsDlgButtonChecked(id);
    // The user gets here by ticking the alerts box alone, since OnAlerts ticks no kind. The dialog
    // then stays open and nothing is stored.
    if (options.alerts && !options.ofOrders && !options.ofFills)
        return void(ShowMessageBoxById(this, IDS_TICK_A_KIND));
    options.Store();
    CDialog::OnOK();
}

void CActReportSettingDlg::OnAlerts()
{
    if (IsDlgButtonChecked(IDC_ALERTS))
        return;
    CheckDlgButton(IDC_ORDERS, false);
    CheckDlgButton(IDC_FILLS, false);
}

void CActReportSettingDlg::OnKind()
{
    CheckDlgButton(IDC_ALERTS, IsDlgButtonChecked(IDC_ORDERS) || IsDlgButtonChecked(IDC_FILLS));
}

void CActReportSettingDlg::OnStyle()
{
    // The box is only disabled: it keeps its tick, and OnOK stores it all the same.
    EnableDlgItem(IDC_AUTO_CLOSE, IsDlgButtonChecked(IDC_POPUPS));
}
