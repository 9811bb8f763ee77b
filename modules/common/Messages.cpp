/*
 * Puts messages together and shows them in message boxes. Errors pass from ShowError through
 * ReasonOf, which builds the text, to ShowMessageBox, which adds an icon if none is given.
 */
#include "modules/common/Messages.h"

#include "modules/common/SingleDBChecker.h"
#include "modules/utility/FileUtil.h"
#include "platform/core/FileReasons.h"

namespace {

constexpr UINT IDS_BAD_FILE_NAME = 35071;      // 檔案名稱格式不正確
constexpr UINT IDS_FORBIDDEN_LETTERS = 46726;  // 名稱不可含有 / \\ : * ? " < > | . ; 等字元...

}  // namespace

int velShowMessageStr(CWnd* owner, cstr text, UINT style)
{
    return MessageBox(owner, text, "", style);
}

int ShowMessageBox(CWnd* owner, cstr text, UINT style)
{
    return velShowMessageStr(owner, text, style & MB_ICONMASK ? style : style | MB_ICONEXCLAMATION);
}

int ShowMessageBoxById(CWnd* owner, UINT textId, UINT style)
{
    return ShowMessageBox(owner, LoadString(textId), style);
}

bool Confirm(CWnd& window, UINT questionId, UINT titleId)
{
    return AskAlone(window, [&] {
        return MessageBox(&window, LoadString(questionId), LoadString(titleId), MB_OKCANCEL | MB_ICONQUESTION) == IDOK;
    });
}

bool AskUser(CWnd* owner, cstr question)
{
    // Any result other than Yes counts as No.
    return ShowMessageBox(owner, question, MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) == IDYES;
}

CString ReasonOf(const Error& error)
{
    const CString text = LoadString(error.textId);
    CString detail = error.detail;
    // The detail may contain the system's own wording of a reason, which is replaced by the string
    // in the user's language.
    for (const auto& [reason, textId] : FILE_REASONS)
        detail.Replace(std::make_error_code(reason).message(), LoadString(textId));
    // Must follow the replacement, since it compares translated texts. A detail that already ends
    // with the error's text isn't given that text twice, and trimming removes the blank lines left
    // by an empty detail.
    return detail.ends_with(text) ? detail : Trimmed(text + "\n\n" + detail);
}

void ShowError(CWnd* owner, const Error& error)
{
    ShowMessageBox(owner, ReasonOf(error), MB_ICONERROR);
}

bool CCheckFileName::IsValidName(CWnd* owner, cstr name)
{
    if (IsValidFileName(name))
        return true;
    ShowMessageBox(owner, LoadString(IDS_BAD_FILE_NAME) + "\n\n" + LoadString(IDS_FORBIDDEN_LETTERS));
    return false;
}
