/*
 * Declares click handlers that keep dependent check boxes in step, and an OnOK that can refuse to
 * store and keep the dialog open.
 */
#pragma once

#include "platform/dialogs/Dialog.h"

// The dialog that edits and stores ReportOptions.
class CActReportSettingDlg : public CDialog {
public:
    explicit CActReportSettingDlg(CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnAlerts();
    void OnKind();
    void OnStyle();
};
