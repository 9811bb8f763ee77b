#pragma once

#include "platform/controls/ListBox.h"
#include "platform/dialogs/Dialog.h"

class CTradeSvcAccount;

// Lists the further IDs of one trade service, to log them in and out, delete them and change their order.
class CIDSetupDlg : public CDialog {
public:
    CIDSetupDlg(CWnd* owner, CTradeSvcAccount& users, std::function<void(cstr uid)> switchActiveUid);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;  // logs the typed ID in
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnLoginID();
    void OnLogoutID();
    void OnDeleteID();
    void OnMove(UINT button);
    void UpdateButtons();

    bool LogOut(cstr uid);
    void RefreshList(cstr chosenUid);
    CString UidAt(int index) const { return index >= 0 && index < std::ssize(m_uids) ? m_uids[index] : CString(); }
    CString ChosenUid() const { return UidAt(m_list.GetCurSel()); }

    CTradeSvcAccount& m_users;
    const std::function<void(cstr)> m_switchActiveUid;
    CListBox m_list;
    std::vector<CString> m_uids;  // the ID in each row of m_list
};
