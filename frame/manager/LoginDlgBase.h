#pragma once

#include "platform/dialogs/Dialog.h"
#include "services/LoginSequence.h"

// The base of both login dialogs. OK starts the login, and a second press cancels it. The dialog ends with IDOK when
// the user is logged in and the connection to the quotes is being made.
class CLoginDlgBase : public CDialog, private ILoginWatcher {
public:
    // Returns the server's message if it accepts only a newer version of the program; otherwise nullopt.
    const std::optional<CString>& GetDemandToUpdate() const { return m_demandToUpdate; }

protected:
    struct Controls {
        int user, password, status, keepPassword;
    };

    CLoginDlgBase(UINT templateId, CWnd* owner, Controls controls);

    // Reads the fields. nullopt: an entry is invalid, and the user has been told.
    virtual std::optional<NyTP_LOGIN_INFO> ReadEntry() = 0;
    virtual void OnAccepted() = 0;
    virtual void OnRefused(const LoginFailure& failure) = 0;

    // Writes the user and his password into the fields. If no user is remembered, takes the demo user of the embedded
    // service.
    void FillCredentials(CString user, CString password);
    void OnUserTyped();
    CString Typed(int id) const { return Trimmed(GetDlgItemText(id)); }
    void StartLogin();
    void ShowStatus(cstr line);

    BOOL OnInitDialog() override;
    void OnOK() override;
    void OnCancel() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnDestroy();
    void OnNetworkSettings();
    void OnEnvironmentTest();

private:
    void OnLoginStep(cstr line) override { ShowStatus(line); }
    void OnLoginAccepted() override;
    void OnLoginFailed(const LoginFailure& failure) override;

    void ShowDemoLogin();
    void GiveUp();
    void SetBusy(bool isBusy);

    const Controls m_ids;
    CString m_keptUser;  // the user whose password is kept; empty: none
    bool m_isBusy = false;
    std::optional<CString> m_demandToUpdate;
};
