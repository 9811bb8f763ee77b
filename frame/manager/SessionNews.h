#pragma once

#include "settings/updates/ConfigUpdate.h"
#include "settings/updates/Updates.h"
#include "settings/user/UserInfoDlg.h"
#include "ui/html/HtmlMessageDlg.h"

class CNoticeStack;

// CSessionNews: newer versions and menus, and announcements of the login service. The user hears of them in notices,
// and an update leads on from there.
class CSessionNews {
public:
    using Action = CUserInfoDlg::Action;

    CSessionNews(CWnd& manager, CNoticeStack& notices, std::function<CWnd*()> dialogOwner);

    void OnLoginNews(int type);  // VelsNotify::Version, Configuration or SystemMessages
    void ShowStartMessage();     // the broker's message, if there is one; it stands beside the login
    void AskForMessages();       // called at the user's command: he is told when there are none
    void ShowUserInfo();
    void ShowVersionPage(Action action);
    // The server accepts this version no more: the user is asked to update.
    void DemandUpdate(cstr reason);

    // Called after a login to the quote service: tells of rights that have run out or soon will, and of components that
    // are missing.
    void CheckRightsAndComponents();

    // Other programs of the family, as commands 1900 and on
    const CAppMenuMap& GetApplications() const { return m_updates.GetMap(); }
    void StartApplication(UINT command);

private:
    void OnVersions();
    void OnConfigurations();
    void OnSystemMessages();
    void InstallReadyUpdate();
    CUserInfoDlg& GetUserInfo();

    CWnd& m_manager;
    CNoticeStack& m_notices;
    const std::function<CWnd*()> m_dialogOwner;
    CUpdates m_updates;
    std::unique_ptr<CHtmlMessageDlg> m_startMessage;
    std::unique_ptr<CUserInfoDlg> m_userInfo;  // made anew after its owner has gone
    CConfigUpdate m_configUpdate;
    bool m_hasCheckedComponents = false;  // once a run
    bool m_hasAskedForMessages = false;
};
