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
    m_history->ShowWindow(SW_SHOW);
    m_history->SetForegroundWindow();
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

// The user may be typing an order: the keyboard stays where it is.
void CAlertWindows::PopUpHistory()
{
    MakeHistory();
    m_history->ShowToday();
    m_history->ShowWindow(SW_SHOWNOACTIVATE);
}

// The history goes with the frame that owns it, and lies above that frame only: the one that the user works with.
void CAlertWindows::MakeHistory()
{
    CWnd* const owner = m_getOwner();
    if (m_history && m_history->GetSafeHwnd() && m_history->GetParent() == owner)
        return;
    CloseHistory();
    m_history = std::make_unique<CAlertHistoryDlg>(m_manager);
    m_history->Create(owner);
}
