#pragma once

#include "protocol/broker/LoginRecords.h"
#include "trade/accounts/BusyDlg.h"

// Asks the broker whether each account of the active service can be queried, then for the holdings. Failures are only
// shown, and the user may skip the rest.
class CLoginIDUpdateDlg : public CBusyDlg {
public:
    explicit CLoginIDUpdateDlg(CWnd* owner);

    // Sends all requests at once, without a dialog, and waits for no answer.
    static void WorkUnseen();

protected:
    void Work() override;
    void OnOK() override { OnCancel(); }
    void OnCancel() override;

private:
    bool QueryAccount(const AccInfo& account);  // false: no answer came, or the user cancelled
};
