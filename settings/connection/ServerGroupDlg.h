#pragma once

#include "platform/dialogs/Dialog.h"
#include "settings/connection/LineState.h"

// Moves the line to another group of servers, after a question. IDOK: it is on its way.
class CChangeServerGroupDlg : public CDialog {
public:
    CChangeServerGroupDlg(CWnd* parent, const LineRecord& line);

    cstr GetChosenGroupId() const { return m_chosenId; }

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;

private:
    const LineRecord& m_line;
    std::vector<std::pair<CString, CString>> m_groups;  // ID and name
    CString m_chosenId;
};

// Says that the line is being moved, then that it is there, and goes. Modeless.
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
