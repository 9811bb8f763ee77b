/*
 * Fetches the system data in the background and shows a dialog only if that takes longer than
 * about half a second. The refresher's thread puts the names of begun items into m_begun and the
 * outcome into m_hasCome. OnTimer, on the window's thread, moves the names into the status field
 * and closes the dialog when the refresher has ended.
 */
#include "settings/updates/RefreshSysFirstDlg.h"

#include "modules/quotes/Refresh.h"
#include "platform/controls/Edit.h"
#include "platform/controls/ProgressCtrl.h"
#include "platform/windows/Messages.h"
#include "services/SystemData.h"

namespace {

constexpr UINT IDD_FIRST_REFRESH = 389;
constexpr int IDC_STATUS = 1121, IDC_BUSY = 1152, IDC_SKIP = 6679;

constexpr auto USUAL_TIME = std::chrono::milliseconds(500), STEP = std::chrono::milliseconds(5);
constexpr UINT SHOW_TIMER = 1, SHOW_MS = 50;
constexpr UINT SKIP_TIMER = 2, SKIP_MS = 15'000;

}  // namespace

const MessageMap CRefreshSysFirstDlg::s_messages{&CXTResizeDialog::s_messages,
                                                 {
                                                     {WM_TIMER, &CRefreshSysFirstDlg::OnTimer},
                                                     {Command{IDC_SKIP}, &CRefreshSysFirstDlg::OnCancel},
                                                 }};

bool CRefreshSysFirstDlg::Run(CWnd* owner)
{
    CRefreshSysFirstDlg dialog(owner);
    dialog.m_refresher.Start({});
    // Checks every 5 ms, for 99 steps or 495 ms at most, so a quick fetch returns early. The
    // calling thread is blocked meanwhile.
    for (auto waited = STEP; waited < USUAL_TIME && dialog.m_refresher.IsRunning(); waited += STEP)
        std::this_thread::sleep_for(STEP);
    if (dialog.m_refresher.IsRunning())
        dialog.DoModal();
    // Still false if the user has skipped the rest before the fetch succeeded.
    return dialog.m_hasCome;
}

CRefreshSysFirstDlg::CRefreshSysFirstDlg(CWnd* owner)
    : CXTResizeDialog(IDD_FIRST_REFRESH, owner)
    , m_refresher(
          [this](const std::stop_token& stop) {
              // This is called on the refresher's thread, so it only stores the name and touches
              // no control.
              const auto begin = [this](cstr name) { m_begun.With([&](auto& names) { names.push_back(name); }); };
              m_hasCome = FetchSystemData(stop, begin);
              return m_hasCome.load();
          },
          NyDRefreshAbort)
{
}

BOOL CRefreshSysFirstDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    SetResize(IDC_STATUS, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(IDC_BUSY, SZ_BOTTOM_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(IDC_SKIP, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    // Covers the login form exactly, if the parent is a dialog.
    if (const auto* const loginForm = dynamic_cast<const CDialog*>(GetParent()))
        MoveWindow(loginForm->GetWindowRect());
    // While the button is hidden, OnCancel does nothing, so the dialog cannot be cancelled in the
    // first 15 seconds.
    ShowDlgItem(IDC_SKIP, false);
    if (auto* const busy = GetDlgItemAs<CProgressCtrl>(IDC_BUSY))
        busy->SetMarquee(TRUE);
    SetTimer(SHOW_TIMER, SHOW_MS);
    SetTimer(SKIP_TIMER, SKIP_MS);
    return TRUE;
}

// Closes the dialog if the user may skip the rest: once the button for this is shown. The client then works with the
// data it has.
void CRefreshSysFirstDlg::OnCancel()
{
    if (GetDlgItem(IDC_SKIP)->IsWindowVisible())
        CXTResizeDialog::OnCancel();
}

void CRefreshSysFirstDlg::OnTimer(UINT_PTR id)
{
    if (id == SKIP_TIMER)
        return ShowDlgItem(IDC_SKIP, true);
    // Takes all waiting names out in one step, so that each is shown once.
    for (cstr name : m_begun.Exchange({})) {
        if (auto* const status = GetDlgItemAs<CEdit>(IDC_STATUS))
            status->AppendText(status->GetWindowText().empty() ? name : CString('\n' + name));
    }
    if (!m_refresher.IsRunning())
        EndDialog(IDOK);
}
