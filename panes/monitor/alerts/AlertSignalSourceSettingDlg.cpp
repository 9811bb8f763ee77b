/*
 * Lists one line per source in the order of m_sources and on OK copies the checks back by the same
 * index, so the list must keep that order.
 */
#include "panes/monitor/alerts/AlertSignalSourceSettingDlg.h"

#include "modules/common/Messages.h"
#include "platform/dialogs/DialogIds.h"

namespace {

constexpr UINT IDD_SIGNAL_SOURCES = 26080;
constexpr int IDC_SOURCES = 26089;
constexpr UINT IDS_NONE_CHOSEN = 64125;  // 尚未勾選任一警示訊號來源，請至少勾選一項。

}  // namespace

CAlertSignalSourceSettingDlg::CAlertSignalSourceSettingDlg(std::vector<Source> sources, CWnd* owner)
    : CDialog(IDD_SIGNAL_SOURCES, owner)
    , m_sources(std::move(sources))
{
}

BOOL CAlertSignalSourceSettingDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    for (const Source& source : m_sources) {
        const int index = GetList().AddString(GetSourceName(source.source));
        GetList().Enable(index, source.isAllowed);
        // A source that is not allowed starts unchecked even if isOn was set.
        GetList().SetCheck(index, source.isAllowed && source.isOn);
    }
    return TRUE;
}

void CAlertSignalSourceSettingDlg::OnOK()
{
    // The checks are stored before they are tested, so m_sources may have none on while the dialog
    // stays open.
    for (int index = 0; Source & source : m_sources)
        source.isOn = GetList().GetCheck(index++) == BST_CHECKED;
    if (std::ranges::any_of(m_sources, &Source::isOn))
        EndDialog(IDOK);
    else
        ShowMessageBoxById(this, IDS_NONE_CHOSEN, MB_ICONEXCLAMATION);
}

CCheckListBox& CAlertSignalSourceSettingDlg::GetList() const
{
    return *GetDlgItemAs<CCheckListBox>(IDC_SOURCES);
}
