#pragma once

#include "market/StockMgr.h"
#include "platform/windows/WinApp.h"

class CFrameMgr;
class CVelcMgr;
class IServers;

// The program object. The data folder must have been chosen, and locked against other clients, before it runs.
class CvelApp : public CWinApp, private IStockMgrOwner {
public:
    // `link`: the page or symbol that the command line asks for, to be shown after the login.
    explicit CvelApp(cstr link = {});
    ~CvelApp() override;

    // Opens the main frame and begins the login. If that fails, shows a message and returns FALSE.
    BOOL InitInstance() override;
    int ExitInstance() override;

    // Called when the program is started a second time: shows what the new command line asks for.
    void OnSecondInstance(cstr link);
    // Tells the user that another client is running, but does not respond. The second client calls this, and then ends.
    static void ShowThatFirstHangs();

private:
    // InitInstance calls these functions, in this order.
    static Result<> LoadResources();
    void InitLogging();
    Result<> StartServices();
    Result<> LoadUserFiles();

    // Overrides of IStockMgrOwner
    bool OnQuoteEvent(int event, const NyDNotify& notice) override;
    void OnLoginEvent(const VELS_NOTIFY& notice, const std::function<void()>& tellWindows) override;
    void ChooseFolders(cstr user) override;

    CString m_link;
    bool m_hasFailed = false;
    std::shared_ptr<IServers> m_servers;
    std::unique_ptr<CVelcMgr> m_services;
    std::unique_ptr<CFrameMgr> m_manager;
};
