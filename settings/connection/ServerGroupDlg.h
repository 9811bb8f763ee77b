#pragma once

#include "platform/dialogs/Dialog.h"
#include "settings/connection/LineState.h"

// The user chooses another group of quote servers, and confirms this. With IDOK the change has begun.
class CChangeServerGroupDlg : public CDialog {
public:
    CChangeServerGroupDlg(CWnd* parent, const LineRecord& line);

    cstr GetChosenGroupId() const { return m_chosenId; }

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;

private:
    const LineRecord& m_line;
    std::vector<std::pair<CString, CString>> m_groups;  // the ID and the name of each group
    CString m_chosenId;
};

// Says that the client is changing to another group of servers, then that it is connected, and closes itself. Modeless.
class CChangeServerGroupMsgDlg : public CDialog {
public:
    void Announce(CWnd* parent, cstr groupId);
    void Complete();

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnTimer(UINT_PTR) { DestroyWindow(); }

    CString m_groupId;
};
