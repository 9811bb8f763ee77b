/*
 * Runs work in steps and shows its progress once it takes long. DoWithProgress does steps directly
 * until PATIENCE is over, then passes the rest to a modal CStepsDlg, which does one per timer
 * message. SetPos turns the count into a percentage and ends the dialog at the total; the dialog's
 * result becomes the StepsEnd.
 */
#include "platform/dialogs/ProgressDlg.h"

#include "platform/controls/ProgressCtrl.h"

#include <chrono>

namespace {

using Clock = std::chrono::steady_clock;

constexpr UINT IDD_PROGRESS = 358;
constexpr int IDC_TEXT = 1151, IDC_BAR = 26160;
constexpr auto PATIENCE = std::chrono::milliseconds(500);

// Does one step of the work at each timer message, so that input, quotes and painting have their turn between them.
class CStepsDlg : public CProgressDlg {
public:
    CStepsDlg(int done, int total, cstr caption, const std::function<bool()>& doNext)
        : CProgressDlg(nullptr, total)
        , m_done(done)
        , m_caption(caption)
        , m_doNext(doNext)
    {
    }

private:
    BOOL OnInitDialog() override
    {
        SetWindowText(m_caption);
        SetTimer(1, 1);
        const BOOL result = CProgressDlg::OnInitDialog();
        // Follows the base call, which sets the bar's range, and shows the steps done before the
        // dialog opened.
        SetPos(m_done);
        return result;
    }

    void OnTimer()
    {
        // A timer message can still arrive after the dialog was ended; no further step may run
        // then.
        if (!ContinueModal())
            return;
        if (m_doNext())
            SetPos(++m_done);
        else
            EndDialog(IDABORT);
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    int m_done;
    const CString m_caption;
    // A reference: the caller's function must outlive the dialog, as it does during DoModal in
    // DoWithProgress.
    const std::function<bool()>& m_doNext;
};

const MessageMap CStepsDlg::s_messages{&CProgressDlg::s_messages, {{WM_TIMER, &CStepsDlg::OnTimer}}};

}  // namespace

CProgressDlg::CProgressDlg(CWnd* owner, int total)
    : CDialog(IDD_PROGRESS, owner)
    , m_total(total)
{
    SetUnasked();  // keys that the user types for the window below must not cancel the work
}

void CProgressDlg::SetPos(int done)
{
    // Also keeps a total of 0 out of the division below.
    if (!m_hWnd || m_total == 0)
        return;
    // Multiplied in 64 bits, since done * 100 exceeds an int from 21,474,837 on.
    const int percent = static_cast<int>(std::int64_t{done} * 100 / m_total);
    GetDlgItemAs<CProgressCtrl>(IDC_BAR)->SetPos(percent);
    const CString text = GetDlgItemText(IDC_TEXT);
    // Keeps the label before the colon, so "Copy: 40%" becomes "Copy: 41%".
    const size_t labelEnd = text.starts_with(':') ? CString::npos : text.find(':');
    SetDlgItemText(IDC_TEXT, fmt::format("{}: {}%", text.substr(0, labelEnd), percent));
    if (done != m_total)
        return;
    TellOwner(Completed);
    EndDialog(IDOK);
}

void CProgressDlg::CloseIf(BOOL flag)
{
    if (flag)
        EndDialog(IDOK);
}

BOOL CProgressDlg::OnInitDialog()
{
    GetDlgItemAs<CProgressCtrl>(IDC_BAR)->SetRange(0, 100);
    return CDialog::OnInitDialog();
}

void CProgressDlg::OnCancel()
{
    TellOwner(Cancelled);
    CDialog::OnCancel();
}

void CProgressDlg::TellOwner(Ending ending) const
{
    if (const CWnd* owner = GetIntendedParent())
        owner->SendMessage(WM_PROGRESS_ENDED, ending);
}

StepsEnd DoWithProgress(int count, cstr caption, const std::function<bool()>& doNext)
{
    const Clock::time_point end = Clock::now() + PATIENCE;
    int done = 0;
    // The clock is read between steps, so one long step can overrun the limit.
    for (; done < count && Clock::now() < end; ++done) {
        if (!doNext())
            return StepsEnd::Failed;
    }
    // A count of 0 ends here too, so the dialog starts with at least one step left.
    if (done >= count)
        return StepsEnd::AllDone;
    const INT_PTR result = CStepsDlg(done, count, caption, doNext).DoModal();
    return result == IDOK ? StepsEnd::AllDone : result == IDABORT ? StepsEnd::Failed : StepsEnd::Cancelled;
}
