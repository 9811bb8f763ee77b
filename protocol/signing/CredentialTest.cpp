/*
 * Takes a customer's credential through request, issue, storage and signing, then varies one
 * condition at a time to show what is refused.
 */
#include "protocol/signing/Credential.h"

#include "tests/support/Testing.h"

TEST_CASE("a signature holds only for its text, and only under the authority that issued the certificate")
{
    const CTime from(20250101, 0), until(20260101, 0);
    const CCredential authority = CCredential::MakeAuthority("broker", from, until).value();
    // Both authorities have the same name, so only the key can tell them apart when `impostor`
    // refuses the signature below.
    const CCredential impostor = CCredential::MakeAuthority("broker", from, until).value();
    CCredential customer = CCredential::MakeKey().value();
    // The request names another owner on purpose: Issue must put in "cert", which the signer's
    // facts show later.
    const CString certificate = authority.Issue(customer.MakeRequest("somebody else"), "cert", from, until);
    CHECK(!CCredential::MakeKey()->TakeCertificate(certificate));
    REQUIRE(customer.TakeCertificate(certificate));

    const std::string stored = customer.ToPkcs12("secret");
    CHECK(!CCredential::FromPkcs12(stored, "guess"));
    const CString signature = CCredential::FromPkcs12(stored, "secret").value().Sign("buy at 985");

    const std::optional<CertificateFacts> signer = authority.Verify(signature, "buy at 985");
    REQUIRE(signer);
    CHECK(signer->owner == "cert");
    CHECK(signer->validUntil == until);
    CHECK(!authority.Verify(signature, "buy at 986"));
    CHECK(!impostor.Verify(signature, "buy at 985"));
    CHECK(!authority.Verify("not a signature", "buy at 985"));
    CHECK(authority.Issue("not a request", "cert", from, until) == "");
}
