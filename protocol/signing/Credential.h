#pragma once

#include "platform/core/Calendar.h"

#include <memory>

struct evp_pkey_st;
struct x509_st;

// CertificateFacts: the contents of a certificate.
struct CertificateFacts {
    CString owner, serialNumber;
    CTime validFrom, validUntil;
};

// A private key with its certificate, owned by a customer or by the broker's authority. Requests and certificates are
// PEM texts. On failure, functions return nullopt, false or an empty text.
class CCredential {
public:
    // A key without a certificate.
    static std::optional<CCredential> MakeKey();
    static std::optional<CCredential> MakeAuthority(cstr name, CTime validFrom, CTime validUntil);

    static std::optional<CCredential> FromPkcs12(std::string_view bytes, cstr password);
    std::string ToPkcs12(cstr password) const;

    CertificateFacts GetFacts() const;

    // The customer's program calls these functions: it requests a certificate, takes it, and signs with it.
    CString MakeRequest(cstr owner) const;
    bool TakeCertificate(cstr certificate);     // false: the certificate is for another key
    CString Sign(std::string_view text) const;  // detached PKCS#7 over SHA-256, in Base64

    // Makes the requested certificate; for the authority. The certificate names `owner`, whatever the request says.
    CString Issue(cstr request, cstr owner, CTime validFrom, CTime validUntil) const;
    // Returns the contents of the signer's certificate if this authority issued it and the signature matches `text`.
    // The caller must check the dates.
    std::optional<CertificateFacts> Verify(cstr signature, std::string_view text) const;

private:
    std::shared_ptr<evp_pkey_st> m_key;
    std::shared_ptr<x509_st> m_certificate;
};
