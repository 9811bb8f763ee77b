#include "frame/main/ExitChoice.h"

#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "platform/dialogs/Dialog.h"

namespace {

constexpr UINT IDS_CONFIRM_EXIT = 230;  // 確定離開?
constexpr UINT IDD_CLOSE_CHOICE = 228;
constexpr int IDC_THIS_FRAME = 1196;

class CAppExistDlg : public CDialog {
public:
    explicit CAppExistDlg(CWnd* parent)
        : CDialog(IDD_CLOSE_CHOICE, parent)
    {
    }

    int m_choice = 0;  // 0: this frame

private:
    void DoDataExchange(CDataExchange* exchange) override { DDX_Radio(exchange, IDC_THIS_FRAME, m_choice); }
};

}  // namespace

ExitChoice AskWhatToClose(CWnd& frame, int frameCount)
{
    if (frameCount <= 1)
        return ShowMessageBoxById(&frame, IDS_CONFIRM_EXIT, MB_YESNO | MB_ICONQUESTION) == IDYES ? ExitChoice::AllFrames
                                                                                                 : ExitChoice::Nothing;
    CSingleDBChecker guard;
    CAppExistDlg dialog(&frame);
    if (!guard.Check(&frame) || dialog.DoModal() != IDOK)
        return ExitChoice::Nothing;
    return dialog.m_choice == 0 ? ExitChoice::ThisFrame : ExitChoice::AllFrames;
}
