#pragma once

#include "protocol/broker/LoginRecords.h"
#include "trade/accounts/BusyDlg.h"

// Has the broker make the accounts of the active service ready, one by one, and then asks for their holdings.
// A failure is shown on the way and stops nothing; the user may skip the rest.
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
    bool QueryAccount(const AccInfo& account);  // false: no answer, or the user gave up
};
