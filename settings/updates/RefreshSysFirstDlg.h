#pragma once

#include "platform/core/Guarded.h"
#include "platform/dialogs/XTResizeDialog.h"
#include "services/Refresher.h"

// Shows how the system data of the first login come, and ends when they are there. It takes the place of the login
// form.
class CRefreshSysFirstDlg : public CXTResizeDialog {
public:
    // The dialog opens only when the data take a while. False: not all of them came.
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
    Guarded<std::vector<CString>> m_begun;  // names not shown yet
    CRefresher m_refresher;                 // declared last, so that it ends before the rest goes
};
