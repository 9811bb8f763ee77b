#pragma once

#include "platform/dialogs/Dialog.h"
#include "trade/accounts/AccountTable.h"

// Adds IDs to the multi-account manager, removes them, and leads to their certificates. The caller saves.
class CMultiAccSetDlg : public CDialog {
public:
    explicit CMultiAccSetDlg(CWnd* owner);

    bool HasChanged() const { return m_hasChanged; }

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;
    void OnCancel() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnAddAccount();
    void OnDeleteAccount();
    void OnSettingsLink(NMHDR* notice, LRESULT*);

    void Add(cstr uid, cstr password);
    void Tell(cstr text, UINT icon = 0);
    void FillList();
    void SetBusy(bool isBusy);

    CAccountTable m_table;
    std::vector<CString> m_uids;  // IDs in the order of the list
    bool m_isBusy = false;
    bool m_hasChanged = false;
};
