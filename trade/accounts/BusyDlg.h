#pragma once

#include "platform/dialogs/Dialog.h"
#include "ui/widgets/PlainControls.h"

// A dialog with a status line above a moving progress bar, open while its requests run.
class CBusyDlg : public CDialog {
protected:
    using CDialog::CDialog;

    // Sends the requests once the dialog is shown, and ends the dialog or calls ShowProblems. Messages may be served
    // meanwhile.
    virtual void Work() = 0;

    void StartWork();
    void ShowStatus(cstr text);
    // Stops the progress bar and shows the lines; the dialog grows to hold them all.
    void ShowProblems(const std::vector<CString>& lines);

    BOOL OnInitDialog() override;

private:
    CProgressCtrlEx m_bar;
};
