#pragma once

#include "platform/controls/ListCtrl.h"
#include "platform/dialogs/XTResizeDialog.h"

// The exchanges whose quotes reach this user late, or otherwise with a remark. Closes at once when there is none.
class CWarnningDlg : public CXTResizeDialog {
public:
    explicit CWarnningDlg(CWnd* owner);

protected:
    BOOL OnInitDialog() override;

private:
    CListCtrl m_list;
};
