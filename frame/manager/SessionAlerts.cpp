#include "frame/manager/SessionAlerts.h"

#include "alerts/AlertWindows.h"
#include "app/commands/ManagerCommands.h"
#include "modules/alerts/AlertData.h"
#include "services/Session.h"
#include "services/VelcMgr.h"
#include "ui/alerts/AlertMarks.h"

const MessageMap CSessionAlerts::s_messages{&CCmdTarget::s_messages,
                                            {
                                                {Command{ManagerCommand::AlertSetup}, &CSessionAlerts::OnSetUp},
                                                {Command{ManagerCommand::AlertHistory}, &CSessionAlerts::ShowHistory},
                                            }};

CSessionAlerts::CSessionAlerts(std::function<CWnd*()> dialogOwner)
    : m_dialogOwner(std::move(dialogOwner))
{
}

CSessionAlerts::~CSessionAlerts() = default;

void CSessionAlerts::Start()
{
    GetMgrAlert().StartSession();
    InitKeloSymbolAlertMgr(*GetIKeloSymbolAlertData());
    if (!m_windows)
        m_windows = std::make_unique<CAlertWindows>(GetMgrAlert(), m_dialogOwner);
    GetMgrAlert().AddAlertHistDlg(*m_windows);
}

void CSessionAlerts::End()
{
    GetMgrAlert().RemoveAlertHistDlg();
    m_windows.reset();
    FiniKeloSymbolAlertMgr();
}

void CSessionAlerts::SetUp(const AlertSetupRequest& request)
{
    if (m_windows && IsLoggedIn())
        m_windows->SetupAlert(request);
}

void CSessionAlerts::ShowHistory()
{
    if (m_windows && IsLoggedIn())
        m_windows->AlertHistory();
}

void CSessionAlerts::CloseHistory()
{
    if (m_windows)
        m_windows->CloseHistory();
}

void CSessionAlerts::OnSetUp()
{
    SetUp({});  // opens the set-up without a symbol
}
