#pragma once

#include "platform/controls/ListCtrl.h"
#include "platform/dialogs/XTResizeDialog.h"

// Lists the exchanges whose quotes reach the user with a delay, or about which there is a remark. Closes at once if
// there are none.
class CWarnningDlg : public CXTResizeDialog {
public:
    explicit CWarnningDlg(CWnd* owner);

protected:
    BOOL OnInitDialog() override;

private:
    CListCtrl m_list;
};
