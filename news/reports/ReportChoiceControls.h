#pragma once

#include "news/reports/ReportChoice.h"
#include "platform/windows/Wnd.h"

class CDialog;
class CListCtrl;

// The controls by which a dialog edits a ReportChoice. An account is added once the order router has checked it with
// a password; this hidden window gets the answer. The dialog offers it its commands and keys.
class CReportChoiceControls : public CWnd {
public:
    explicit CReportChoiceControls(CDialog& dialog)
        : m_dialog(dialog)
    {
    }

    void Show(const ReportChoice& choice);
    void Read(ReportChoice& choice) const;
    bool TakeKey(const MSG& message);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnDestroy();
    void OnAdd();
    void OnDelete();
    void OnCheckResult(WPARAM result, LPARAM handle);
    void UpdateButtons();

    void AddCheckedAccount();
    void EndCheck();
    std::vector<CString> GetListedAccounts() const;
    CListCtrl& GetList() const;

    CDialog& m_dialog;
    LPARAM m_check = 0;  // the check under way; 0: none
    CString m_checkedAccount;
};

// False: the user is not logged in or lacks the order router, and has been told.
bool CheckOrderRouter(CWnd* owner);
