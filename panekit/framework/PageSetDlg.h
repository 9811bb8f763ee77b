#pragma once

#include "panekit/framework/ModeData.h"
#include "platform/dialogs/Dialog.h"

// For the author of a system page: which of a pane's settings are to be kept when the page is saved.
class CPageSetDlg : public CDialog {
public:
    CPageSetDlg(CModeData& settings, CWnd* parent);

protected:
    void DoDataExchange(CDataExchange* exchange) override;

private:
    CModeData& m_settings;
};
