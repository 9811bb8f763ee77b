/*
 * Lets a caller ask for a tab name; GetName returns a checked one only after the dialog has closed
 * with OK.
 */
#pragma once

#include "platform/dialogs/Dialog.h"

// Asks for the name of a bucket tab.
class CCaptionDlg : public CDialog {
public:
    CCaptionDlg(CWnd* owner, UINT titleId, UINT promptId, cstr name, std::function<bool(cstr)> isTaken);

    cstr GetName() const { return m_name; }

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;

private:
    const UINT m_titleId, m_promptId;
    const CString m_givenName;
    CString m_name;
    const std::function<bool(cstr)> m_isTaken;
};
