#pragma once

#include "platform/dialogs/Dialog.h"

// Asks for the passwords of up to three of the further IDs, whose file could not be vouched for.
// It ends with IDOK when they are right, and after the third wrong try; the tries are counted over runs.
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
