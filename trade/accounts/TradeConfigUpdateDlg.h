#pragma once

#include "trade/accounts/BusyDlg.h"

// CTradeConfigUpdateDlg sets up the broker's service if the program has started without one. If this fails, the dialog
// says why, and lets the user try again or close the program. It ends with IDYES when the service is there.
class CTradeConfigUpdateDlg : public CBusyDlg {
public:
    CTradeConfigUpdateDlg();

protected:
    void Work() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnRetry() { StartWork(); }
    void ShowButtons(bool show);
};
