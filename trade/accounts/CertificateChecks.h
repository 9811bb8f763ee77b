#pragma once

#include "protocol/broker/Certificates.h"

#include <map>
#include <memory>

class CMsgCADlg;
class CWnd;

// nullopt when the broker does not want the certificate checked, or its plug-in cannot be had.
std::optional<CertificateState> QueryCertificateStatus(const CAInfo& certificate);
CString CertificateStatusText(int status);

// After a login or a change of ID: the broker's messages about the certificates, their state, and the proof that they
// sign. No trouble with a certificate stops a login.
class CCertificateChecks {
public:
    CCertificateChecks();
    ~CCertificateChecks();

    void SetupCA(int service, CWnd* owner);

private:
    void ShowCAMessage(const CAInfo& certificate, CWnd* owner);

    std::map<std::pair<int, CString>, std::unique_ptr<CMsgCADlg>> m_messages;  // keyed by kind of account and ID
};
