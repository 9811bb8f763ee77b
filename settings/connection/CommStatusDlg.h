#pragma once

#include "platform/dialogs/XTResizeDialog.h"
#include "settings/connection/LineCheck.h"
#include "settings/connection/ServerGroupDlg.h"

// "通訊狀態": shows how the client is connected. The user can check whether a server can be reached, and change to
// another group of servers. Modeless.
class CCommStatusDlg : public CXTResizeDialog {
public:
    explicit CCommStatusDlg(const LineRecord& line)
        : m_line(line)
    {
    }

    BOOL Create(CWnd* owner);
    void OnLineStateChanged();

protected:
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnShowWindow(BOOL shown, UINT status);
    void OnTimer(UINT_PTR id);
    void OnDestroy();
    void OnCheck();
    void OnChecked(std::unique_ptr<LineCheckResult> result);
    void OnChangeGroup();

    void ShowState();
    void ShowServers();
    void ShowCounts();
    void ShowCheckButton();

    const LineRecord& m_line;
    CLineCheck m_check;
    std::vector<CString> m_targets;  // the addresses in the list of servers, in the same order
    CChangeServerGroupMsgDlg m_changeMessage;
};
