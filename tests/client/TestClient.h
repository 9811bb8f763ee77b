#pragma once

#include "frame/main/MainFrame.h"
#include "platform/testing/WindowTesting.h"
#include "start/VelApp.h"

class CEmbeddedServices;

// True when the login is over, and also everything that the client does by itself after a login.
bool IsSessionLive();

void LogInAs(cstr user);  // logs the present user out, and this one in

bool ShowsNotice(cstr words);  // true: an open notice has these words

int CountOrdersAtBroker();  // orders of all accounts, including refused ones
void CutBrokerLine();       // loses the line to the broker alone; "line on" brings it back

// CTestClient: the whole client on a paused embedded market, in the current data folder, with the demo user logged in.
// The destructor ends the client as a user would. A second object in the same folder is a restart.
class CTestClient {
public:
    explicit CTestClient(cstr edition = "broker");
    ~CTestClient();

    CMainFrame& Frame(int index = 0) const;
    void Command(UINT id, int frame = 0) const;

    void SavePageAs(cstr name) const;

    // Types the text into the page, as the user does, and presses Enter.
    void Enter(cstr text) const;

private:
    std::shared_ptr<CEmbeddedServices> m_services;
    CvelApp m_app;
};
