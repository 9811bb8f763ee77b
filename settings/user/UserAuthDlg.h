#pragma once

#include "modules/login/LoginTypes.h"
#include "platform/dialogs/XTResizeDialog.h"
#include "settings/user/MenuListBox.h"
#include "settings/user/SizedListCtrl.h"

// The page "使用者權限": shows which exchanges and news the user may see, and until when.
class CUserAuthDlg : public CXTResizeDialog {
public:
    static constexpr UINT TEMPLATE = 376;

    void Refresh();

protected:
    BOOL OnInitDialog() override;
    void OnOK() override {}
    void OnCancel() override {}
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnItemChanging(NMLISTVIEW* change, LRESULT* result);

    void AddRow(cstr name, const LoginRight* right);

    CMenuListBox m_categories;
    CSizedListCtrl m_list;
    CString m_title;           // %s權限
    bool m_isFilling = false;  // true while the program sets the ticks, which the user cannot change
};

// Formats the date "yyyymmdd" or "yyyymmddhhmm" for the user. Empty for any other text.
CString ReadableRightDate(cstr stored);
