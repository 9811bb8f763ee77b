#pragma once

#include "frame/manager/CloudSync.h"
#include "frame/manager/CompanionKeeper.h"
#include "frame/manager/PluginHost.h"
#include "platform/windows/CmdTarget.h"
#include "platform/windows/Messaging.h"
#include "settings/diagnostics/LogWatcherDlg.h"
#include "settings/spreadsheet/MgrDde.h"

// Connects the program with others while the user is logged in: the companion program, the cloud, spreadsheets and
// plug-ins. Also has the log viewer, and handles the commands of all these.
class CSessionTools : public CCmdTarget {
public:
    CSessionTools(CWnd& manager, IKeloApp& application, CNoticeStack& notices, std::function<CWnd*()> dialogOwner);

    CPluginHost& GetPlugins() { return m_plugins; }

    // Call OnLoggedIn after the login to the quote service, when the user's folder is known, and OnTradeLoggedIn after
    // the login to the broker.
    void OnLoggedIn();
    void OnTradeLoggedIn();
    void OnLoggedOut();
    void OnTick(bool mayAsk);  // called about once a second; `mayAsk` is false while no dialog may open
    void OnCloudListPushed(cstr fileType) { m_cloud.OnPushed(fileType); }
    void OnLineBack() { m_cloud.OnLineBack(); }
    void ShowCompanionInstall() { m_companion.ShowKeloUSInstall(); }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnReinstallCompanion() { m_companion.AskToReinstall(); }
    void OnCloudLists(UINT command);
    void OnSpreadsheet(UINT command);
    void OnLogViewer();
    void OnEnvironmentTest();
    void OnSendLogs();
    void OnUpdateNeedsLogin(CCmdUI* item);

    void AskAboutSmartOrders();
    bool DemandsNewPlugin(double version);

    const std::function<CWnd*()> m_dialogOwner;
    CNoticeStack& m_notices;
    CCloudSyncEventImp m_cloud;
    CMgrDde m_spreadsheets;
    CPluginHost m_plugins;
    CCompanionKeeper m_companion;
    CLogWatcherDlg m_logViewer;
    bool m_mayAskAboutOrders = false;  // true from a login until the user has been asked about waiting smart orders
    bool m_mayWarn = false;
    // true: a newer plug-in was offered since the start
    bool m_hasOfferedPlugin = false;
};
