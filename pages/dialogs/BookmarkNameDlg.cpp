/*
 * Asks for a name and keeps the dialog open until CheckBookmarkName accepts what was typed or the
 * user cancels.
 */
#include "pages/dialogs/BookmarkNameDlg.h"

#include "modules/common/Messages.h"
#include "pages/config/Bookmarks.h"
#include "platform/controls/Edit.h"
#include "platform/core/Encoding.h"

namespace {

constexpr UINT IDD_BOOKMARK_NAME = 25344;
constexpr UINT IDS_NAME_TOO_LONG = 62988;  // 名稱長度不能超過61個英文字母
constexpr UINT IDS_NAME_EMPTY = 62989;     // 名稱不可為空白
constexpr int IDC_PROMPT = 1151, IDC_NAME = 1121;

}  // namespace

bool CheckBookmarkName(CWnd* owner, cstr name)
{
    // The length limit applies to the name in Big5, not to the string as it is held here.
    if (!name.empty() && Big5Length(name) <= CBookmark::MAX_NAME_LENGTH)
        return CCheckFileName::IsValidName(owner, name);
    ShowMessageBoxById(owner, name.empty() ? IDS_NAME_EMPTY : IDS_NAME_TOO_LONG);
    return false;
}

CBookMarkAdd::CBookMarkAdd(CWnd* owner, UINT captionId, UINT promptId, cstr name)
    : CDialog(IDD_BOOKMARK_NAME, owner)
    , m_captionId(captionId)
    , m_promptId(promptId)
    , m_name(name)
{
}

BOOL CBookMarkAdd::OnInitDialog()
{
    CDialog::OnInitDialog();
    SetWindowText(LoadString(m_captionId));
    SetDlgItemText(IDC_PROMPT, LoadString(m_promptId));
    SetDlgItemText(IDC_NAME, m_name);
    GotoDlgCtrl(GetDlgItem(IDC_NAME));
    // FALSE keeps the focus that was just set on the name field.
    return FALSE;
}

void CBookMarkAdd::OnOK()
{
    // Overwritten even when the name is then refused, so GetName counts only after the dialog has
    // ended with IDOK.
    m_name = Trimmed(GetDlgItemText(IDC_NAME));
    if (CheckBookmarkName(this, m_name))
        EndDialog(IDOK);
    else
        GotoDlgCtrl(GetDlgItem(IDC_NAME));
}
