/*
 * Shows the about box and the agreement with one dialog class, which gets a different template and
 * text for each. OnInitDialog reads the formats from the controls, fills in the version data and
 * writes the results back.
 */
#include "frame/main/AboutDlg.h"

#include "app/settings/VersionInfo.h"
#include "platform/dialogs/Dialog.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_ABOUT = 357, IDD_AGREEMENT = 399;
constexpr UINT IDS_DISCLAIMER = 43785, IDS_AGREEMENT = 43786;
constexpr int IDC_PRODUCT = 1151, IDC_VERSION = 1152, IDC_MAKER = 1153, IDC_TEXT = 1121;

// Writes the program's name and version into the texts of the dialog template, which are formats.
class CAboutDlg : public CDialog {
public:
    CAboutDlg(UINT templateId, UINT textId, CWnd* owner)
        : CDialog(templateId, owner)
        , m_textId(textId)
    {
    }

private:
    BOOL OnInitDialog() override
    {
        CDialog::OnInitDialog();
        const VersionInfo& info = GetVersionInfo();
        SetWindowText(Format(GetWindowText(), GetAppTitle()));
        SetDlgItemText(IDC_PRODUCT, Format(GetDlgItemText(IDC_PRODUCT), info.product, info.appId));
        const CString buildNumber = Split(info.version, '.').back();
        SetDlgItemText(IDC_VERSION, Format(GetDlgItemText(IDC_VERSION), info.version, buildNumber));
        SetDlgItemText(IDC_MAKER, Format(GetDlgItemText(IDC_MAKER), info.company, info.edition));
        SetDlgItemText(IDC_TEXT, LoadString(m_textId));
        GotoDlgCtrl(GetDlgItem(IDOK));
        // FALSE tells Windows that the focus was set here, so it stays on the OK button.
        return FALSE;
    }

    UINT m_textId;
};

}  // namespace

void ShowAbout(CWnd* owner)
{
    CAboutDlg(IDD_ABOUT, IDS_DISCLAIMER, owner).DoModal();
}

void ShowAgreement(CWnd* owner)
{
    CAboutDlg(IDD_AGREEMENT, IDS_AGREEMENT, owner).DoModal();
}

bool HasAgreement()
{
    return !LoadString(IDS_AGREEMENT).empty();
}
