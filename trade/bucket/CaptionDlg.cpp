/*
 * Shows the given name for editing and closes with OK only when the new one passes all checks.
 * After a failed check the user sees a message and can correct the text. What counts as a
 * duplicate is decided by the caller's isTaken.
 */
#include "trade/bucket/CaptionDlg.h"

#include "modules/common/Messages.h"
#include "platform/controls/Edit.h"

namespace {

constexpr UINT IDD_BUCKET_NAME = 25191;
constexpr UINT IDS_NAME_TAKEN = 38862;     // 暫存匣名稱不可以重複
constexpr UINT IDS_NAME_EMPTY = 38871;     // 名稱不可以為空白
constexpr UINT IDS_NAME_TOO_LONG = 38872;  // 名稱過長, 請重新輸入

constexpr int IDC_NAME = 1121, IDC_PROMPT = 1151;
constexpr int mostCharacters = 32;

int CountCharacters(cstr text)
{
    // Skips the continuation bytes of UTF-8, which have the form 10xxxxxx. The three bytes E5 8C
    // A3 thus count as one character.
    return static_cast<int>(std::ranges::count_if(text, [](unsigned char byte) { return (byte & 0xC0) != 0x80; }));
}

}  // namespace

CCaptionDlg::CCaptionDlg(CWnd* owner, UINT titleId, UINT promptId, cstr name, std::function<bool(cstr)> isTaken)
    : CDialog(IDD_BUCKET_NAME, owner)
    , m_titleId(titleId)
    , m_promptId(promptId)
    , m_givenName(name)
    , m_isTaken(std::move(isTaken))
{
}

BOOL CCaptionDlg::OnInitDialog()
{
    SetWindowText(LoadString(m_titleId));
    SetDlgItemText(IDC_PROMPT, LoadString(m_promptId));
    SetDlgItemText(IDC_NAME, m_givenName);
    GetDlgItemAs<CEdit>(IDC_NAME)->SetLimitText(mostCharacters);
    return CDialog::OnInitDialog();
}

void CCaptionDlg::OnOK()
{
    // Trimming comes first, so that a name of blanks counts as empty. An unchanged name skips
    // isTaken.
    m_name = Trimmed(GetDlgItemText(IDC_NAME));
    if (m_name.empty())
        ShowMessageBoxById(this, IDS_NAME_EMPTY);
    else if (CountCharacters(m_name) > mostCharacters)
        ShowMessageBoxById(this, IDS_NAME_TOO_LONG);
    else if (m_name != m_givenName && m_isTaken(m_name))
        ShowMessageBoxById(this, IDS_NAME_TAKEN);
    else if (CCheckFileName::IsValidName(this, m_name))
        CDialog::OnOK();
}
