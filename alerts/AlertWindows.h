#pragma once

#include "modules/alerts/VelAlertMgr.h"

#include <functional>

class CAlertHistoryDlg;
class CWnd;

// Opens the set-up and the history, and brings triggered alerts to the user's ears and eyes.
class CAlertWindows : public IAlertPrompt {
public:
    // `getOwner` answers the main frame that the user works in.
    CAlertWindows(IAlertMgr& manager, std::function<CWnd*()> getOwner);
    virtual ~CAlertWindows();

    void SetupAlert(const AlertSetupRequest& request);  // modal
    void AlertHistory();                                // a second call brings the window to the front
    void CloseHistory();

    // IAlertPrompt
    void PlayAlertSound(const Path& file) override;
    void PopUpHistory() override;

private:
    void MakeHistory();

    IAlertMgr& m_manager;
    std::function<CWnd*()> m_getOwner;
    std::unique_ptr<CAlertHistoryDlg> m_history;
};
