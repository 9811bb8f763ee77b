#pragma once

#include "platform/dialogs/Dialog.h"

// Shows how far some work has come, and lets the user cancel it. The owner does the work while the dialog runs, and
// tells it how much is done.
class CProgressDlg : public CDialog {
public:
    // sent to the owner when the work has ended; wParam is an Ending
    static constexpr UINT WM_PROGRESS_ENDED = WM_USER + 426;
    enum Ending : WPARAM { Completed = 1, Cancelled = 2 };

    explicit CProgressDlg(CWnd* owner, int total = 0);

    void SetTotal(int total) { m_total = total; }
    void SetPos(int done);  // closes the dialog when `done` reaches the total
    void CloseIf(BOOL flag);

protected:
    BOOL OnInitDialog() override;
    void OnCancel() override;

private:
    void TellOwner(Ending ending) const;

    int m_total;
};

// DoWithProgress does `count` steps of work one after the other, until one returns false. When that takes longer than
// half a second, a dialog shows how many are done, and everything else in the program goes on between two steps.
enum class StepsEnd { AllDone, Failed, Cancelled };
StepsEnd DoWithProgress(int count, cstr caption, const std::function<bool()>& doNext);
