#pragma once

#include "platform/dialogs/Dialog.h"
#include "ui/widgets/PlainControls.h"

// A status line over a moving bar, for as long as some requests take.
class CBusyDlg : public CDialog {
protected:
    using CDialog::CDialog;

    // Called once the dialog is shown. Work may serve messages, and ends the dialog or says why not.
    virtual void Work() = 0;

    void StartWork();
    void ShowStatus(cstr text);
    // Stops the bar; the dialog grows to hold all lines.
    void ShowProblems(const std::vector<CString>& lines);

    BOOL OnInitDialog() override;

private:
    CProgressCtrlEx m_bar;
};
