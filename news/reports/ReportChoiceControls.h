#pragma once

#include "news/reports/ReportChoice.h"
#include "platform/windows/Wnd.h"

class CDialog;
class CListCtrl;

// The controls with which a dialog edits a ReportChoice. An account is added only after the order router has checked
// its password. This hidden window receives the answer. The dialog must pass its commands and keys on to it.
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
    LPARAM m_check = 0;  // identifies the account check that is under way; 0: none
    CString m_checkedAccount;
};

// True when the user is logged in and may use the order router. Otherwise tells him so.
bool CheckOrderRouter(CWnd* owner);
