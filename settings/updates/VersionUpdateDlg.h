#pragma once

#include "platform/dialogs/XTResizeDialog.h"
#include "settings/updates/UserVerDlg.h"

// The window of the update page. It stays when it is closed, and a download in it goes on.
class CVersionUpdateDlg : public CXTResizeDialog {
public:
    enum class Action { None, Download, Check };

    explicit CVersionUpdateDlg(CUpdates& updates)
        : m_page(updates)
    {
    }

    void Open(CWnd* owner, Action action);
    void OnVersionInfo(bool isUpdateListed) { m_page.OnVersionInfo(isUpdateListed); }

protected:
    BOOL OnInitDialog() override;

private:
    CUserVerDlg m_page;
};

// Before a login that the server accepts only from a newer version: IDOK starts the update.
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
