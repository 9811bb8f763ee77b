#pragma once

#include "platform/dialogs/Dialog.h"
#include "trade/web/TradeHostHtml.h"

// Shows a paper of the broker. When its page says that it is signed, the key is noted and the dialog ends with IDOK.
class CSignUsPaperDlg : public CDialog, private IExternalHost {
public:
    CSignUsPaperDlg(WebRequest paper, CString key);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override {}  // Enter signs nothing
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    BOOL OnHostNotify(cstr name, cstr value) override;
    void OnSize() { m_host.MoveWindow(GetClientRect()); }

    const WebRequest m_paper;
    const CString m_key;
    CTradeHostHtml m_host;
};
