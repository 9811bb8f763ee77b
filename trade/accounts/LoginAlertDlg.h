#pragma once

#include "modules/trade/logic/WindowQuery.h"
#include "platform/dialogs/Dialog.h"

// Formats what one account has to receive or to pay, as told by a page of the broker. Empty if the page can't be read.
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

    std::deque<AccInfo> m_queue;  // accounts left to query; the first one is being queried
    CWindowQuery m_query;
    std::vector<CString> m_blocks;
};
