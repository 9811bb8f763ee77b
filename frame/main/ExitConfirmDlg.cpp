/*
 * Enlarges the font of the exit question before the base class sets up the announcement dialog.
 */
#include "frame/main/ExitConfirmDlg.h"

#include "platform/drawing/Font.h"

namespace {

constexpr UINT IDD_CONFIRM_EXIT = 229;
constexpr int IDC_QUESTION = 651;
constexpr int QUESTION_EXTRA_PIXELS = 3;  // makes the question's font two points larger

}  // namespace

CExitConfirmDlg::CExitConfirmDlg(CWnd* parent, int width, int height)
    : CAnnounceDlg(parent, width, height, IDD_CONFIRM_EXIT)
{
}

BOOL CExitConfirmDlg::OnInitDialog()
{
    CWnd& question = *GetDlgItem(IDC_QUESTION);
    LOGFONT description = question.GetFont()->GetLogFont();
    // A negative lfHeight gives the height of the characters, so subtracting enlarges them: -12
    // becomes -15.
    description.lfHeight -= QUESTION_EXTRA_PIXELS;
    const CFont larger(description);
    question.SetFont(&larger);
    return CAnnounceDlg::OnInitDialog();
}
