#pragma once

#include "modules/alerts/VelAlertMgr.h"

#include <functional>

class CAlertHistoryDlg;
class CWnd;

// Opens the set-up and the history of alerts. When an alert triggers, plays its sound and shows the history.
class CAlertWindows : public IAlertPrompt {
public:
    // `getOwner` returns the main frame that the user works in.
    CAlertWindows(IAlertMgr& manager, std::function<CWnd*()> getOwner);
    virtual ~CAlertWindows();

    void SetupAlert(const AlertSetupRequest& request);  // opens a modal dialog
    void AlertHistory();  // shows the window with the triggered alerts, or brings it to the front
    void CloseHistory();

    // Overrides of IAlertPrompt
    void PlayAlertSound(const Path& file) override;
    void PopUpHistory() override;

private:
    void MakeHistory();

    IAlertMgr& m_manager;
    std::function<CWnd*()> m_getOwner;
    std::unique_ptr<CAlertHistoryDlg> m_history;
};
