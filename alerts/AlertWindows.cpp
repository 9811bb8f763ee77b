#include "alerts/AlertWindows.h"

#include "alerts/AlertHistoryDlg.h"
#include "alerts/AlertSetupDlg.h"
#include "modules/common/SingleDBChecker.h"
#include "platform/system/Sound.h"

namespace {
constexpr UINT IDW_ALERT = 46100;
}

CAlertWindows::CAlertWindows(IAlertMgr& manager, std::function<CWnd*()> getOwner)
    : m_manager(manager)
    , m_getOwner(std::move(getOwner))
{
}

CAlertWindows::~CAlertWindows() = default;

void CAlertWindows::SetupAlert(const AlertSetupRequest& request)
{
    if (CSingleDBChecker guard; guard.Check(m_getOwner()))
        CAlertSetupDlg(m_manager, request, m_getOwner()).DoModal();
}

void CAlertWindows::AlertHistory()
{
    MakeHistory();
    m_history->BringUp();
}

void CAlertWindows::CloseHistory()
{
    if (m_history)
        m_history->DestroyWindow();
}

void CAlertWindows::PlayAlertSound(const Path& file)
{
    if (file.empty() || !PlaySoundFile(file))
        PlaySound(IDW_ALERT);
}

// Shows the window with the triggered alerts without taking the focus, as the user may be typing an order.
void CAlertWindows::PopUpHistory()
{
    MakeHistory();
    m_history->ShowToday();
    m_history->ShowWindow(SW_SHOWNOACTIVATE);
}

// Makes the window with the triggered alerts anew when the user works in another frame, since the window lies only
// above the frame that owns it.
void CAlertWindows::MakeHistory()
{
    CWnd* const owner = m_getOwner();
    if (m_history && m_history->GetSafeHwnd() && m_history->GetParent() == owner)
        return;
    CloseHistory();
    m_history = std::make_unique<CAlertHistoryDlg>(m_manager);
    m_history->Create(owner);
}
