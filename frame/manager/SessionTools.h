#pragma once

#include "frame/manager/CloudSync.h"
#include "frame/manager/CompanionKeeper.h"
#include "frame/manager/PluginHost.h"
#include "platform/windows/CmdTarget.h"
#include "platform/windows/Messaging.h"
#include "settings/diagnostics/LogWatcherDlg.h"
#include "settings/spreadsheet/MgrDde.h"

// CSessionTools: the program's dealings with others while the user is logged in: the companion program, the cloud,
// spreadsheets, plug-ins, and the tools that look at the program itself. It handles their commands.
class CSessionTools : public CCmdTarget {
public:
    CSessionTools(CWnd& manager, IKeloApp& application, CNoticeStack& notices, std::function<CWnd*()> dialogOwner);

    CPluginHost& GetPlugins() { return m_plugins; }

    // OnLoggedIn follows the login to the quote service, when the user's folder is known; OnTradeLoggedIn the one to
    // the broker.
    void OnLoggedIn();
    void OnTradeLoggedIn();
    void OnLoggedOut();
    void OnTick(bool mayAsk);  // called about once a second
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
    CCloudSyncEventImp m_cloud;
    CMgrDde m_spreadsheets;
    CPluginHost m_plugins;
    CCompanionKeeper m_companion;
    CLogWatcherDlg m_logViewer;
    bool m_mayAskAboutOrders = false;  // once after a login
    bool m_mayWarn = false;
    bool m_hasOfferedPlugin = false;  // once a run
};
