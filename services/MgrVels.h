#pragma once

#include "modules/login/LoginTypes.h"
#include "services/LoginServerList.h"
#include "services/MgrObj.h"

// Returns the text for a VelsResult.
CString LoginResultText(int code);
// Returns why a login was refused: the server's own reason, such as a locked name, or else the text for `code`.
CString LoginRefusalText(int code);
// True if the error is the server's, so that another server may accept the login.
bool IsServerFault(int code);

// Manager of the login module. Listeners get WM_LOGIN_EVENT with a const VELS_NOTIFY*.
class CMgrVels : public CMgrObj {
public:
    enum class Outcome { Ready, NoRights, RestartNeeded };

    CMgrVels()
        : CMgrObj("MgrVels")
    {
    }

    bool InitPre() override;
    void TermPre() override;
    void TermPos() override;

    // Returns whether the user is logged in, as a ConnState.
    int GetState() const;
    void SetState(int state);

    // Servers
    const std::vector<LoginServerEntry>& GetServers() const { return m_servers; }
    bool MayUserChooseServer() const { return m_configured.EnableHostSel; }
    int GetSelectedIndex() const { return m_selected; }
    const LoginServerEntry& GetSelectedServer() const { return m_servers.at(m_selected); }
    void SelectServer(int index);

    // The steps of a login, called by CLoginSequence, which also gets the result.
    bool HandleConn(cstr user, cstr password);
    void AnnounceLoginResult(int code);
    Outcome TakeLoginResult();
    void Disconnect();

    // Changes the user's password. If the server refuses, returns false, and VELSLastError may say why.
    bool ChangePwd(cstr newPassword);
    bool IsPasswordChangeDemanded() const { return m_isPasswordChangeDemanded; }

    void SetAppInitState(int state);
    // VersionCheck and MessageCheck ask the login service for newer versions, and for messages. The answers arrive in
    // ISessionHost::OnLoginNews.
    void VersionCheck();
    void MessageCheck();

protected:
    bool AttachModule() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnLoginEvent(int type, LPARAM value);

    void OnConnectionResult(int code);
    void OnServerCommand(const VELS_NOTIFY& notice);

    CLoginInfo m_configured;
    // The login servers, as the login module lists them; not empty once InitPos has succeeded.
    std::vector<LoginServerEntry> m_servers;
    int m_selected = 0;
    bool m_isPasswordChangeDemanded = false;
    bool m_awaitsAnswer = false;
    bool m_isRestartNeeded = false;
};
