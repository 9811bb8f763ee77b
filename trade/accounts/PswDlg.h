#pragma once

#include "platform/dialogs/Dialog.h"
#include "trade/accounts/BrokerMessageWnd.h"

// Changes the password of the quote service's login, or of one ID of a trade service.
// It ends with IDOK only when the server has taken the new one.
class CPswDlg : public CDialog {
public:
    static constexpr int QUOTE_SERVICE = -1;
    enum class Occasion { UsersWish, FirstLogin };

    CPswDlg(CWnd* owner, int service, Occasion occasion);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;
    void OnCancel() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnUserChange();

    void FillUsers();
    void RemoveNote();  // hides the broker's notice and moves the controls below it up
    void ShowBrokersNotice();
    bool CheckEntry();
    bool Refuse(int field, cstr reason);
    CString ChosenUser() const;
    CString Typed(int field) const { return Trimmed(GetDlgItemText(field)); }

    const int m_service;
    const Occasion m_occasion;
    const std::pair<int, int> m_lengths;  // shortest and longest password; 0: not known
    CBrokerMessageWnd m_notice;
};
