#pragma once

#include "platform/dialogs/Dialog.h"

// Lists the addresses of the computer's network adapters.
class CMacInfoDlg : public CDialog {
public:
    explicit CMacInfoDlg(CWnd* parent);

protected:
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void Fill();
};
