/*
 * Works out what closes when the user closes a main frame. With one frame open, the exit
 * confirmation alone decides. With several, a dialog first asks whether this frame or all are
 * meant, and the confirmation follows only for all of them. ConfirmExit puts at most one question:
 * about waiting touch orders, with the broker's message, or a plain one.
 */
#include "frame/main/ExitChoice.h"

#include "frame/main/ExitConfirmDlg.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/trade/logic/DealMgr.h"
#include "trade/mit/TaskMgr.h"

namespace {

constexpr UINT IDS_CONFIRM_EXIT = 230;  // 確定離開?
constexpr UINT IDS_PROGRAM_TITLE = 57344;
constexpr int BROKER_EXIT_MESSAGE = 10012;
constexpr UINT IDD_CLOSE_CHOICE = 228;
constexpr int IDC_THIS_FRAME = 1196;

class CAppExistDlg : public CDialog {
public:
    explicit CAppExistDlg(CWnd* parent)
        : CDialog(IDD_CLOSE_CHOICE, parent)
    {
    }

    int m_choice = 0;  // index of the user's choice; 0: only this frame is closed

private:
    void DoDataExchange(CDataExchange* exchange) override { DDX_Radio(exchange, IDC_THIS_FRAME, m_choice); }
};

enum class WithoutMessage { Ask, Leave };

// Asks whether to leave. With WithoutMessage::Leave it asks only if touch orders are waiting or the broker has a
// message.
bool ConfirmExit(CWnd& frame, WithoutMessage otherwise)
{
    // Waiting touch orders come first, so in that case the broker's message is not even fetched.
    if (AreTouchOrdersWaiting())
        return AskToDropTouchOrders(&frame, LoadString(IDS_CONFIRM_EXIT));
    const BrokerMessage message = DealMgr()->GetHtmlTextMessage({}, BROKER_EXIT_MESSAGE).value_or(BrokerMessage());
    // Leave skips the plain question because the user has just chosen to close all frames in the
    // dialog before.
    if (message.url.empty() && message.html.empty())
        return otherwise == WithoutMessage::Leave
               || ShowMessageBoxById(&frame, IDS_CONFIRM_EXIT, MB_YESNO | MB_ICONQUESTION) == IDYES;
    CExitConfirmDlg dialog(&frame, message.width, message.height);
    dialog.SetTitle(LoadString(IDS_PROGRAM_TITLE));
    // If the message has both an address and a text, the address wins.
    if (message.url.empty())
        dialog.SetHtmlText(message.html);
    else
        dialog.SetHtmlUrl(message.url);
    return dialog.DoModal() == IDOK;
}

}  // namespace

ExitChoice AskWhatToClose(CWnd& frame, int frameCount)
{
    if (frameCount <= 1)
        return ConfirmExit(frame, WithoutMessage::Ask) ? ExitChoice::AllFrames : ExitChoice::Nothing;
    CSingleDBChecker guard;
    CAppExistDlg dialog(&frame);
    // The check runs before DoModal, so a failed check opens no dialog and closes nothing, just as
    // a cancelled dialog does.
    if (!guard.Check(&frame) || dialog.DoModal() != IDOK)
        return ExitChoice::Nothing;
    if (dialog.m_choice == 0)
        return ExitChoice::ThisFrame;
    return ConfirmExit(frame, WithoutMessage::Leave) ? ExitChoice::AllFrames : ExitChoice::Nothing;
}
