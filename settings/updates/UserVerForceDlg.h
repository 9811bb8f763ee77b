#pragma once

#include "platform/dialogs/Dialog.h"

// Shown when the server accepts the login only from a newer version of the program. IDOK starts the update.
class CUserVerForceDlg : public CDialog {
public:
    CUserVerForceDlg(cstr reason, CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);

    const CString m_reason;
};
