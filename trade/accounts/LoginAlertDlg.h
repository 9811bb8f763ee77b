#pragma once

#include "modules/trade/logic/WindowQuery.h"
#include "platform/dialogs/Dialog.h"

// The lines about one account, from the broker's page of settlements. Empty for a page that cannot be read.
CString FormatSettlements(cstr accountText, cstr pageXml);

// Reminds the user of what each securities account has to receive or to pay.
class LoginAlertDlg : public CDialog {
public:
    explicit LoginAlertDlg(CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnQueryButton();
    void OnRequestResult(WPARAM, LPARAM cookie);
    void OnTimer();

    void QueryNext();
    void EndWithError(cstr text);

    std::deque<AccInfo> m_queue;  // the first account is being asked for
    CWindowQuery m_query;
    std::vector<CString> m_blocks;
};
