#pragma once

#include "platform/dialogs/Dialog.h"
#include "trade/accounts/AccountTable.h"

#include <map>
#include <set>

// Edits the list of IDs that log in together, and the default account of each kind.
class CMultiAccount : public CDialog {
public:
    explicit CMultiAccount(CWnd* owner);

    // True if the dialog has changed the accounts, which takes effect at the next login. Call this after the dialog has
    // ended.
    bool NeedsLogout() const { return m_needsLogout; }

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Row {
        CString uid, accountId;
        int accountKind = 0;
    };
    using Defaults = std::map<int, CString>;  // key: kind of account; value: id of its default account

    // Messages
    void OnAddButton();
    void OnVertifyButton();
    void OnRemoveLink(NMHDR* notice, LRESULT*);

    void FillList(Defaults defaults);
    Defaults CheckedDefaults();  // returns for each kind of account the first one that the user has ticked
    UINT FindProblem();
    bool CheckSession();
    void EndWithLogout();

    CAccountTable m_table;
    std::vector<Row> m_rows;
    std::set<CString, LessNoCase> m_removedUids;  // IDs that the user has removed from the table; OK deletes them
    bool m_needsLogout = false;
};
