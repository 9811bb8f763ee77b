#pragma once

#include "platform/core/Guarded.h"
#include "platform/dialogs/XTResizeDialog.h"
#include "services/Refresher.h"

// Shows the progress while the system data are fetched at the first login, and closes itself at the end. It is shown
// instead of the login dialog.
class CRefreshSysFirstDlg : public CXTResizeDialog {
public:
    // Fetches the data. The dialog opens only if this takes a while. False if some of them are missing.
    static bool Run(CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override {}
    void OnCancel() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    explicit CRefreshSysFirstDlg(CWnd* owner);

    // Messages
    void OnTimer(UINT_PTR id);

    std::atomic<bool> m_hasCome = false;
    Guarded<std::vector<CString>> m_begun;  // the items that were begun, but are not shown yet
    // Declared last, so that its thread ends before the other members are destroyed.
    CRefresher m_refresher;
};
