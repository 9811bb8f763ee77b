#pragma once

#include "market/StockMgr.h"
#include "platform/windows/WinApp.h"

class CFrameMgr;
class CVelcMgr;
class IServers;

// The program object. The data folder is chosen, and is this process's alone, before it starts.
class CvelApp : public CWinApp, private IStockMgrOwner {
public:
    // `link`: what the command line asks to be shown after the login.
    explicit CvelApp(cstr link = {});
    ~CvelApp() override;

    // Ends with a main frame on the screen and the login on its way, or with a message.
    BOOL InitInstance() override;
    int ExitInstance() override;

    // Takes the command line of a further start.
    void OnSecondInstance(cstr link);
    // Runs in place of a further client, which then ends.
    static void ShowThatFirstHangs();

private:
    // Start, in this order
    static Result<> LoadResources();
    void InitLogging();
    Result<> StartServices();
    Result<> LoadUserFiles();

    // IStockMgrOwner
    bool OnQuoteEvent(int event, const NyDNotify& notice) override;
    void BeforeLoginEvent(const VELS_NOTIFY& notice) override;
    void AfterLoginEvent(const VELS_NOTIFY& notice) override;
    void ChooseFolders(cstr user) override;

    CString m_link;
    bool m_hasFailed = false;
    std::shared_ptr<IServers> m_servers;
    std::unique_ptr<CVelcMgr> m_services;
    std::unique_ptr<CFrameMgr> m_manager;
};
