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

// A private key with its certificate: that of a customer, or of the broker's authority. Requests and certificates
// travel as PEM. What cannot be done gives nothing, false or an empty text.
class CCredential {
public:
    // A key without a certificate.
    static std::optional<CCredential> MakeKey();
    static std::optional<CCredential> MakeAuthority(cstr name, CTime validFrom, CTime validUntil);

    static std::optional<CCredential> FromPkcs12(std::string_view bytes, cstr password);
    std::string ToPkcs12(cstr password) const;

    CertificateFacts GetFacts() const;

    // The customer's side
    CString MakeRequest(cstr owner) const;
    bool TakeCertificate(cstr certificate);     // false: the certificate is for another key
    CString Sign(std::string_view text) const;  // detached PKCS#7 over SHA-256, in Base64

    // The authority's side. The owner is the authority's word, whatever the request says.
    CString Issue(cstr request, cstr owner, CTime validFrom, CTime validUntil) const;
    // Of the signer's certificate, when this authority has issued it and the signature is one of that text.
    // Its dates are the caller's to judge.
    std::optional<CertificateFacts> Verify(cstr signature, std::string_view text) const;

private:
    std::shared_ptr<evp_pkey_st> m_key;
    std::shared_ptr<x509_st> m_certificate;
};
