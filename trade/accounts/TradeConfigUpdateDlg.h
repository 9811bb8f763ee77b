#pragma once

#include "trade/accounts/BusyDlg.h"

// Shown at the start when the broker's service could not be set up: says why, and lets the user try again or close the
// program. It ends with IDYES when the service is there.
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
