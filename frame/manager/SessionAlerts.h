#pragma once

#include "platform/windows/CmdTarget.h"

#include <functional>

struct AlertSetupRequest;
class CAlertWindows;

// The user's alerts from the first login on, and the commands that open their windows.
class CSessionAlerts : public CCmdTarget {
public:
    explicit CSessionAlerts(std::function<CWnd*()> dialogOwner);
    ~CSessionAlerts() override;

    void Start();  // starts watching the user's alerts at each login
    void End();    // closes the windows of the alerts; the alerts themselves are kept until CMgrAlert ends

    void SetUp(const AlertSetupRequest& request);
    void ShowHistory();
    void CloseHistory();

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnSetUp();

    const std::function<CWnd*()> m_dialogOwner;
    std::unique_ptr<CAlertWindows> m_windows;
};
