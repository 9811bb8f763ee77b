#pragma once

#include "panekit/framework/ModeData.h"
#include "platform/dialogs/Dialog.h"

// Lets the author of a system page choose which of a pane's settings are saved with the page.
class CPageSetDlg : public CDialog {
public:
    CPageSetDlg(CModeData& settings, CWnd* parent);

protected:
    void DoDataExchange(CDataExchange* exchange) override;

private:
    CModeData& m_settings;
};
