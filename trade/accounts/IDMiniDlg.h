#pragma once

#include "platform/dialogs/Dialog.h"

// Logs one further ID in to a trade service, with its own password. It ends with IDOK when the ID is logged in.
class CIDMiniDlg : public CDialog {
public:
    // Given a password, the dialog logs in by itself, and closes when the login is refused.
    CIDMiniDlg(CWnd* owner, CString tsid, CString uid, CString password = {});

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;
    void OnCancel() override;

private:
    void LogIn(cstr password);
    void Refuse(int field, cstr reason);
    void SetBusy(bool isBusy);

    const CString m_tsid;
    CString m_uid;
    const CString m_password;
    bool m_isBusy = false;
};
