#pragma once

#include "protocol/broker/LoginRecords.h"
#include "trade/accounts/BusyDlg.h"

// Asks the broker whether each account of the active service can be queried, then for the holdings. Failures are only
// shown, and the user may skip the rest.
class CLoginIDUpdateDlg : public CBusyDlg {
public:
    explicit CLoginIDUpdateDlg(CWnd* owner);

    // Sends the queries for all accounts at once, without opening the dialog. Does not wait for the answers.
    static void WorkUnseen();

protected:
    void Work() override;
    void OnOK() override { OnCancel(); }
    void OnCancel() override;

private:
    // false: the broker has not answered the query, or the user has cancelled it
    bool QueryAccount(const AccInfo& account);
};
