#pragma once

#include "platform/dialogs/Dialog.h"

// True when the name can be used. A name that is empty, too long or not valid as a file name is refused with a message
// box.
bool CheckBookmarkName(CWnd* owner, cstr name);

// Asks for the name of a bookmark bar or folder.
class CBookMarkAdd : public CDialog {
public:
    CBookMarkAdd(CWnd* owner, UINT captionId, UINT promptId, cstr name = {});

    cstr GetName() const { return m_name; }

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;

private:
    UINT m_captionId, m_promptId;
    CString m_name;
};
