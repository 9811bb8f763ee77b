#pragma once

#include "ui/html/HtmlMessageDlg.h"

// Asks whether to leave, below the broker's parting message. Yes is IDOK.
class CExitConfirmDlg : public CHtmlMessageDlg {
public:
    CExitConfirmDlg(CWnd* parent, int width, int height);

private:
    BOOL OnInitDialog() override;
};
