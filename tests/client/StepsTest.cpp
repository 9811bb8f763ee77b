/*
 * Plays a queue of steps against modal dialogs: when a dialog is idle, its text is compared with
 * the front step, and a match is filled in and answered. A timer on a hidden window cancels a
 * dialog that has waited too long.
 */
#include "tests/client/Steps.h"

#include "modules/trade/logic/DealMgr.h"
#include "platform/testing/Patience.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

void TakeSteps(const std::function<void()>& start, std::deque<Step> steps)
{
    const CMessageObserver user(WM_KICKIDLE, [&](const MSG&) {
        CWnd* const dialog = CWnd::GetInnermostModal();
        if (!dialog || steps.empty() || !ShowsText(*dialog, steps.front().text))
            return;
        const Step step = steps.front();
        // The step is copied and removed before it acts, since `before` may open another dialog,
        // whose idle messages enter this observer again.
        steps.pop_front();
        KeepPicture(*dialog, "step-" + step.text);
        for (const auto& [id, text] : step.fields)
            dialog->SetDlgItemText(id, text);
        if (step.before)
            step.before(*dialog);
        dialog->PostMessage(WM_COMMAND, step.button);
    });
    CWnd watchdog;
    watchdog.CreateMessageWindow();
    watchdog.SetTimer(1, PATIENCE * 60'000);
    const CMessageObserver stuck(WM_TIMER, [&](const MSG& message) {
        if (CWnd* const dialog = CWnd::GetInnermostModal(); dialog && message.hwnd == watchdog.m_hWnd) {
            FAIL_CHECK("no dialog showed ", steps.empty() ? CString("nothing more") : steps.front().text);
            steps.clear();
            dialog->EndModalLoop(IDCANCEL);
        }
    });
    start();
    REQUIRE(PumpUntil([&] { return steps.empty() && !CWnd::GetInnermostModal() && !CDealMgr::bDelayQuery; }));
    PumpMessages();
}
