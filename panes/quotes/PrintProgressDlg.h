#pragma once

#include "platform/dialogs/ProgressDlg.h"

struct NyDNotify;

// Fetches the quotes of a table's rows before they are sorted or printed, since only those near the page in view are
// subscribed. The dialog shows only when that takes longer than half a second.
class CPrintProgressDlg : public CProgressDlg {
public:
    using CProgressDlg::CProgressDlg;
    ~CPrintProgressDlg() override;

    // Starts to fetch the quotes; `symbols` are IDs joined with ",". False: there are none. Call it before DoModal.
    bool StartAllItems(cstr symbols);
    INT_PTR DoModal() override;  // IDCANCEL: the user has cancelled it

protected:
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    int OnCreate(CREATESTRUCT* create);
    void OnDestroy();
    LRESULT OnQuoteEvent(int event, const NyDNotify* notice);
    void ShowState();

    int m_job = 0;
};
