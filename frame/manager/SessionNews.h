#pragma once

#include "settings/updates/ConfigUpdate.h"
#include "settings/updates/Updates.h"
#include "settings/user/UserInfoDlg.h"
#include "ui/html/AnnounceDlg.h"

class CNoticeStack;

// Tells the user of newer versions, changed menus and announcements of the login service. He can start an update from
// these notices.
class CSessionNews {
public:
    using Action = CUserInfoDlg::Action;

    CSessionNews(CWnd& manager, CNoticeStack& notices, std::function<CWnd*()> dialogOwner);

    // Tells the user of news from the login service; `type`: VelsNotify::Version, Configuration or SystemMessages.
    void OnLoginNews(int type);
    void ShowStartMessage();  // shows the broker's message beside the login dialog, if there is one
    void AskForMessages();    // fetches messages for the user, and tells him if there are none
    void ShowUserInfo();
    void ShowVersionPage(Action action);
    // Asks the user to update the program, since the server no longer accepts this version.
    void DemandUpdate(cstr reason);

    // Tells the user of rights that have run out or soon will, and of missing components. Call it after a login to the
    // quote service.
    void CheckRightsAndComponents();

    // Returns the other programs of the family. Their menu commands start at 1900.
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
    std::unique_ptr<CAnnounceDlg> m_startMessage;
    // The dialog with the user's rights and updates; made anew after its owner was destroyed.
    std::unique_ptr<CUserInfoDlg> m_userInfo;
    CConfigUpdate m_configUpdate;
    bool m_hasCheckedComponents = false;  // true: the components were checked, which happens only once after the start
    bool m_hasAskedForMessages = false;
};
