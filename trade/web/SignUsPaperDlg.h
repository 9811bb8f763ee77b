#pragma once

#include "platform/dialogs/Dialog.h"
#include "trade/web/TradeHostHtml.h"

// Shows a document of the broker that the user has to sign. When the page reports the signature, its key is saved and
// the dialog ends with IDOK.
class CSignUsPaperDlg : public CDialog, private IExternalHost {
public:
    CSignUsPaperDlg(WebRequest paper, CString key);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override {}  // does nothing: the page itself must be signed, and Enter must not close the dialog
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    BOOL OnHostNotify(cstr name, cstr value) override;
    void OnSize() { m_host.MoveWindow(GetClientRect()); }

    const WebRequest m_paper;
    const CString m_key;
    CTradeHostHtml m_host;
};
