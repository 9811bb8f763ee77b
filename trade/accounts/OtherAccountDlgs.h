// Logins that add another account of the same person to the session. They end with IDOK when that has worked.
#pragma once

#include "platform/controls/ComboBox.h"
#include "platform/dialogs/Dialog.h"
#include "protocol/broker/BrokerSession.h"

class COtherAccountDlg : public CDialog {
protected:
    static constexpr int IDC_ACCOUNT = 1121, IDC_PASSWORD = 1122;

    COtherAccountDlg(UINT templateId, CWnd* owner, int service);

    // Makes the login from `account` and `password`, which are not empty. nullopt: the input is invalid, and the user
    // has been told.
    virtual std::optional<NyTP_LOGIN_INFO> MakeLogin(cstr account, cstr password) = 0;
    virtual void OnAccepted(cstr /*password*/) {}

    void OnOK() override;
    void OnCancel() override;

    const int m_service;
};

// Adds an account by its branch and account number.
class DUZReLoginDlg : public COtherAccountDlg {
public:
    DUZReLoginDlg(CWnd* owner, int service);

protected:
    std::optional<NyTP_LOGIN_INFO> MakeLogin(cstr account, cstr password) override;

    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void FillBranches();
    bool IsFuturesChosen() const { return m_kind.GetCurSel() == 1; }

    const std::vector<ITSConfig::Branch> m_branches;
    CComboBox m_kind, m_branch;
};

// Logs the main ID in to its futures account, which has a password of its own.
class CLoginfutureDlg : public COtherAccountDlg {
public:
    CLoginfutureDlg(CWnd* owner, int service);

protected:
    std::optional<NyTP_LOGIN_INFO> MakeLogin(cstr account, cstr password) override;
    void OnAccepted(cstr password) override;

    BOOL OnInitDialog() override;
};
