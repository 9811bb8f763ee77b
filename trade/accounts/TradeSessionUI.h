#pragma once

#include "platform/windows/Wnd.h"

// What the user sees of a trade session apart from its login dialog: the steps that follow the login, and the
// commands for IDs, accounts and passwords. The application manager owns it and hands it its commands.
class CTradeSessionUI : public CWnd {
public:
    explicit CTradeSessionUI(std::function<CWnd*()> dialogOwner);

    // The steps begin when the running handler has returned, and the login dialog with it.
    void OnSessionStarted(int service);

private:
    void RunStepsAfterLogin(int service);
    void FetchTradeData();
    void CheckFirstLoginAccounts(int service);

    const std::function<CWnd*()> m_dialogOwner;
};
