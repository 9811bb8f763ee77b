#pragma once

#include "platform/core/Guarded.h"
#include "protocol/broker/Certificates.h"
#include "protocol/signing/Credential.h"

#include <map>

// The user's certificates: a PKCS#12 file for each signer, which only this installation's key opens.
// Any thread may call it.
class CCertificateStore final : public ICAPlugin {
public:
    static constexpr const char* PLUGIN_ID = "KorVanVACapiATL";

    // Stores a new certificate. The signer's old one is replaced only if this succeeds.
    Result<> Install(cstr signer, const CCredential& credential);

    // Ignores what the broker passes: he must not be able to make the program load a file.
    bool Init(cstr) override { return true; }
    CertificateState QueryStatus(const CAInfo& certificate, int warningDays) override;
    Result<CString> Sign(const CAInfo& certificate, cstr text) override;
    void Reset() override { m_opened.Exchange({}); }

private:
    std::optional<CCredential> Open(cstr signer);

    Guarded<std::map<CString, CCredential>> m_opened;  // keeps opened certificates, because opening one takes long
};
