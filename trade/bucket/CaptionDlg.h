#pragma once

#include "platform/dialogs/Dialog.h"

// Asks for the name of a bucket tab.
class CCaptionDlg : public CDialog {
public:
    CCaptionDlg(CWnd* owner, UINT titleId, UINT promptId, cstr name = {});

    cstr GetName() const { return m_name; }

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;

private:
    const UINT m_titleId, m_promptId;
    CString m_name;
};
