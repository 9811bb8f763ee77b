#pragma once

#include "platform/dialogs/Dialog.h"

// Changes the password of the login. It ends with IDOK only when the server has taken the new one.
class CPswDlg : public CDialog {
public:
    explicit CPswDlg(CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;

private:
    void Refuse(int field, cstr reason);
};
