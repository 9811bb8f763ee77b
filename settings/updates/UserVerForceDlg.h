#pragma once

#include "platform/dialogs/Dialog.h"

// Comes up before a login that the server accepts only from a newer version. IDOK starts the update.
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
