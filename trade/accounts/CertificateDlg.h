#pragma once

#include "platform/dialogs/Dialog.h"
#include "protocol/broker/Certificates.h"

// Shows the certificate of one ID, and fetches or renews it.
class CCertificateDlg : public CDialog {
public:
    CCertificateDlg(CWnd* owner, CAInfo certificate);

protected:
    BOOL OnInitDialog() override;
    void OnCancel() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnFetch();
    void ShowState();

    const CAInfo m_certificate;
};
