/*
 * Loads a document into an embedded page and waits for the page's notice that the user has signed.
 * The notice stores the key in the user's settings and closes the dialog.
 */
#include "trade/web/SignUsPaperDlg.h"

#include "app/settings/Config.h"

namespace {

constexpr UINT IDD_SIGN_PAPER = 45966, IDC_PAPER = 6934;
constexpr const char *section = "Settings", *signedPapers = "SignUsPaper";

}  // namespace

const MessageMap CSignUsPaperDlg::s_messages{&CDialog::s_messages, {{WM_SIZE, &CSignUsPaperDlg::OnSize}}};

CSignUsPaperDlg::CSignUsPaperDlg(WebRequest paper, CString key)
    : CDialog(IDD_SIGN_PAPER)
    , m_paper(std::move(paper))
    , m_key(std::move(key))
{
}

BOOL CSignUsPaperDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    if (m_host.CreateIn(*this, IDC_PAPER)) {
        // Set before the page loads, so that no notice from it is missed.
        m_host.SetListener(this);
        m_host.Navigate(m_paper);
    }
    return TRUE;
}

BOOL CSignUsPaperDlg::OnHostNotify(cstr name, cstr)
{
    if (!EqualsNoCase(name, signedPapers))
        return TRUE;
    std::vector<CString> keys = Split(GetUserReg().Load(section, signedPapers, ""), ';', EmptyParts::Skip);
    // Erasing first keeps the key in the list once, at its end: "a;b" with the key "a" becomes
    // "b;a".
    std::erase(keys, m_key);
    keys.push_back(m_key);
    GetUserReg().Save(section, signedPapers, Join(keys, ";"));
    EndDialog(IDOK);
    return TRUE;
}
