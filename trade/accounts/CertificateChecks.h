#pragma once

#include "protocol/broker/Certificates.h"

#include <map>
#include <memory>

class CMsgCADlg;
class CWnd;

// Asks for the state of a certificate. nullopt when the broker does not want it checked, or when the signing plug-in
// can't be loaded.
std::optional<CertificateState> QueryCertificateStatus(const CAInfo& certificate);
CString CertificateStatusText(int status);

// The checks after a login or a change of ID: they show the broker's messages about the certificates and their state,
// and test whether they can sign. A problem with a certificate never stops the login.
class CCertificateChecks {
public:
    CCertificateChecks();
    ~CCertificateChecks();

    void SetupCA(int service, CWnd* owner);

private:
    void ShowCAMessage(const CAInfo& certificate, CWnd* owner);

    // window with the broker's message about each certificate; key: kind of account and ID
    std::map<std::pair<int, CString>, std::unique_ptr<CMsgCADlg>> m_messages;
};
