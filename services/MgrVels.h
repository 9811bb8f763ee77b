#pragma once

#include "modules/login/LoginTypes.h"
#include "services/LoginServerList.h"
#include "services/MgrObj.h"

// The words for a VelsResult.
CString LoginResultText(int code);
// The words for a login that has just been refused. The server's own reason, such as a locked name, goes first.
CString LoginRefusalText(int code);
// True when another server may give a better answer.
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

    // Answers a ConnState.
    int GetState() const;
    void SetState(int state);

    // Servers
    const std::vector<LoginServerEntry>& GetServers() const { return m_servers; }
    bool MayUserChooseServer() const { return m_configured.EnableHostSel; }
    int GetSelectedIndex() const { return m_selected; }
    const LoginServerEntry& GetSelectedServer() const { return m_servers.at(m_selected); }
    void SelectServer(int index);

    // The steps of CLoginSequence, to which the result goes.
    bool HandleConn(cstr user, cstr password);
    void AnnounceLoginResult(int code);
    Outcome TakeLoginResult();
    void Disconnect();

    // After a refusal VELSLastError may say why.
    bool ChangePwd(cstr newPassword);
    bool IsPasswordChangeDemanded() const { return m_isPasswordChangeDemanded; }

    void SetAppInitState(int state);
    // The answers come as OnLoginNews to the host.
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
    std::vector<LoginServerEntry> m_servers;  // servers as the module lists them; never empty after InitPos
    int m_selected = 0;
    bool m_isPasswordChangeDemanded = false;
    bool m_awaitsAnswer = false;
    bool m_isRestartNeeded = false;
};
