#pragma once

#include "platform/controls/ComboBox.h"
#include "platform/controls/Edit.h"
#include "platform/dialogs/Dialog.h"

// The login to the quote service. It ends with IDOK when the user is logged in and the line is being connected.
class CLoginDlg : public CDialog {
public:
    enum class Automatic { No, AsChosen };

    CLoginDlg(CWnd* owner, Automatic automatic);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;  // logs in, or gives up the login under way
    void OnCancel() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnDestroy();
    void OnNetworkSettings();
    void OnServerChange();
    void OnLoginEvent(int type, int code);

    void FillServerBox();
    void FillCredentials();
    void StartLogin();
    void GiveUp();
    void OnAccepted();
    void OnRefused(int code);
    void OfferBackupServer();
    void SetBusy(bool busy);
    void ShowStatus(cstr line);

    const Automatic m_automatic;
    CEdit m_user;
    CEdit m_password;
    CEdit m_status;
    CComboBox m_server;
    std::vector<int> m_untriedBackups;  // places in the manager's list
    bool m_isBusy = false;
};
