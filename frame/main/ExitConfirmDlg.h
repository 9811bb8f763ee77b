#pragma once

#include "ui/html/AnnounceDlg.h"

// Asks whether to leave the program, below a message of the broker. Yes is IDOK.
class CExitConfirmDlg : public CAnnounceDlg {
public:
    CExitConfirmDlg(CWnd* parent, int width, int height);

private:
    BOOL OnInitDialog() override;
};
