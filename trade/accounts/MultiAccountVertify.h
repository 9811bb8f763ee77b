#pragma once

#include "platform/dialogs/Dialog.h"

// Asks for the passwords of up to three of the user's further IDs. Ends with IDOK when all are right (IsVerified), and
// after the third failure; failures are counted across runs of the program.
class CMultiAccountVertify : public CDialog {
public:
    explicit CMultiAccountVertify(CWnd* owner);

    bool IsVerified() const { return m_isVerified; }

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;

private:
    std::vector<CString> m_uids;  // IDs whose passwords are asked for
    bool m_isVerified = false;
};
