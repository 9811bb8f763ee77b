/*
 * Wraps OpenSSL to issue certificates and to sign and check texts. A customer's key makes a
 * request, the authority's Issue turns it into a certificate, TakeCertificate joins that to the
 * key, and Sign then makes signatures that the authority's Verify accepts. The helpers tie OpenSSL
 * objects to their release functions and collect output in memory. Steps are chained with &&, so
 * the first failure skips the rest and gives an empty result. Copies of a credential share the
 * key, but TakeCertificate replaces the certificate in one copy only.
 */
#include "protocol/signing/Credential.h"

#include <openssl/pem.h>
#include <openssl/pkcs12.h>
#include <openssl/rand.h>
#include <openssl/x509v3.h>

namespace {

// With the top bit set, a serial number lies between 2^62 and 2^63 - 1: it is positive, fits the
// 64-bit integer that FactsOf reads, and fills all 16 hexadecimal digits.
constexpr int SERIAL_BITS = 63;

// Binds an OpenSSL object to the function that frees it, so that early returns and failed chains
// release it too. A null object is allowed; callers test for it.
template <class Object>
std::unique_ptr<Object, void (*)(Object*)> Owned(Object* object, void (*release)(Object*))
{
    return {object, release};
}

// The BIO reads the caller's bytes in place, so they must outlive it. An empty view may hold a
// null pointer, which OpenSSL refuses, hence the empty literal.
auto Reading(std::string_view bytes)
{
    return Owned(BIO_new_mem_buf(bytes.empty() ? "" : bytes.data(), static_cast<int>(bytes.size())), BIO_free_all);
}

// Returns what `write` has written into memory. Empty unless `write` returns 1, for success.
template <class Write>
std::string Written(Write write)
{
    const auto memory = Owned(BIO_new(BIO_s_mem()), BIO_free_all);
    if (!memory || write(memory.get()) != 1)
        return {};
    char* bytes = nullptr;
    const long length = BIO_get_mem_data(memory.get(), &bytes);
    // The BIO owns these bytes, so they are copied before it is freed on return.
    return {bytes, static_cast<std::size_t>(length)};
}

const unsigned char* BytesOf(std::string_view text)
{
    return reinterpret_cast<const unsigned char*>(text.data());
}

CString ToBase64(std::string_view bytes)
{
    // Base64 makes 4 characters of each started group of 3 bytes, and EVP_EncodeBlock adds a zero
    // byte. For 10 bytes that is 16 + 1 = 17, and the formula gives 3 * 4 + 5 = 17. The resize
    // then cuts the text to the 16 characters returned.
    CString text(bytes.size() / 3 * 4 + 5, '\0');
    text.resize(
        EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), BytesOf(bytes), static_cast<int>(bytes.size())));
    return text;
}

// Decodes Base64 text. Leaves up to two zero bytes too many at the end, which a DER reader passes over.
std::string FromBase64(std::string_view text)
{
    std::string bytes(text.size(), '\0');
    const int length =
        EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()), BytesOf(text), static_cast<int>(text.size()));
    // EVP_DecodeBlock returns -1 for malformed text, which becomes an empty result here.
    return bytes.substr(0, std::max(length, 0));
}

bool SetOwner(X509_NAME* name, cstr owner)
{
    return X509_NAME_add_entry_by_NID(name, NID_commonName, MBSTRING_UTF8, BytesOf(owner), owner.GetLength(), -1, 0);
}

// Certificate times are in UTC, so timegm converts them, not mktime. An unreadable time becomes 0,
// the start of 1970.
CTime TimeOf(const ASN1_TIME* time)
{
    std::tm parts{};
    return CTime(ASN1_TIME_to_tm(time, &parts) ? timegm(&parts) : 0);
}

// A missing owner, or a serial number that is negative or wider than 64 bits, leaves its field
// empty. At most 255 bytes of the owner fit, since the buffer needs one for the final zero.
CertificateFacts FactsOf(X509* certificate)
{
    CertificateFacts facts{{}, {}, TimeOf(X509_get0_notBefore(certificate)), TimeOf(X509_get0_notAfter(certificate))};
    if (char owner[256] = {};
        X509_NAME_get_text_by_NID(X509_get_subject_name(certificate), NID_commonName, owner, sizeof owner) > 0)
        facts.owner = owner;
    if (std::uint64_t serial = 0; ASN1_INTEGER_get_uint64(&serial, X509_get0_serialNumber(certificate)))
        facts.serialNumber = fmt::format("{:016X}", serial);
    return facts;
}

// Makes a certificate for `key`. Without an `issuer` it is the certificate of an authority, which signs itself.
std::shared_ptr<X509> MakeCertificate(EVP_PKEY* key, const CertificateFacts& facts, X509* issuer, EVP_PKEY* issuersKey)
{
    const std::shared_ptr<X509> certificate(X509_new(), X509_free);
    X509* const made = certificate.get();
    const auto serial = Owned(BN_new(), BN_free);
    // The extension tells verifiers whether this certificate may issue others. Customers get
    // CA:FALSE, so that their certificates cannot vouch for further ones.
    const auto constraints = Owned(
        X509V3_EXT_conf_nid(nullptr, nullptr, NID_basic_constraints, issuer ? "critical,CA:FALSE" : "critical,CA:TRUE"),
        X509_EXTENSION_free);
    // The order matters: the subject is set before the issuer, because an authority copies its own
    // subject as issuer, and the signature comes last, because it covers the other fields.
    // Extensions need version 3.
    const bool isMade = made && serial && constraints && X509_set_version(made, X509_VERSION_3)
                        && BN_rand(serial.get(), SERIAL_BITS, BN_RAND_TOP_ONE, BN_RAND_BOTTOM_ANY)
                        && BN_to_ASN1_INTEGER(serial.get(), X509_get_serialNumber(made))
                        && ASN1_TIME_set(X509_getm_notBefore(made), facts.validFrom.GetTime())
                        && ASN1_TIME_set(X509_getm_notAfter(made), facts.validUntil.GetTime())
                        && SetOwner(X509_get_subject_name(made), facts.owner)
                        && X509_set_issuer_name(made, X509_get_subject_name(issuer ? issuer : made))
                        && X509_set_pubkey(made, key) && X509_add_ext(made, constraints.get(), -1)
                        && X509_sign(made, issuersKey, EVP_sha256()) > 0;
    return isMade ? certificate : nullptr;
}

}  // namespace

std::optional<CCredential> CCredential::MakeKey()
{
    CCredential made;
    made.m_key.reset(EVP_EC_gen("P-256"), EVP_PKEY_free);
    return made.m_key ? std::optional(made) : std::nullopt;
}

std::optional<CCredential> CCredential::MakeAuthority(cstr name, CTime validFrom, CTime validUntil)
{
    std::optional<CCredential> made = MakeKey();
    if (made)
        made->m_certificate =
            MakeCertificate(made->m_key.get(), {name, {}, validFrom, validUntil}, nullptr, made->m_key.get());
    return made && made->m_certificate ? made : std::nullopt;
}

std::optional<CCredential> CCredential::FromPkcs12(std::string_view bytes, cstr password)
{
    const auto store = Owned(d2i_PKCS12_bio(Reading(bytes).get(), nullptr), PKCS12_free);
    EVP_PKEY* key = nullptr;
    X509* certificate = nullptr;
    if (!store || !PKCS12_parse(store.get(), password.c_str(), &key, &certificate, nullptr))
        return std::nullopt;
    // PKCS12_parse hands over both objects. They get their owners before the test, so that a store
    // with only a key or only a certificate is refused without a leak.
    CCredential read;
    read.m_key.reset(key, EVP_PKEY_free);
    read.m_certificate.reset(certificate, X509_free);
    return key && certificate ? std::optional(read) : std::nullopt;
}

std::string CCredential::ToPkcs12(cstr password) const
{
    // The zeros select OpenSSL's default encryption and iteration counts.
    const auto store =
        Owned(PKCS12_create(password.c_str(), nullptr, m_key.get(), m_certificate.get(), nullptr, 0, 0, 0, 0, 0),
              PKCS12_free);
    return Written([&](BIO* out) { return store && i2d_PKCS12_bio(out, store.get()); });
}

CertificateFacts CCredential::GetFacts() const
{
    return m_certificate ? FactsOf(m_certificate.get()) : CertificateFacts();
}

CString CCredential::MakeRequest(cstr owner) const
{
    const auto request = Owned(X509_REQ_new(), X509_REQ_free);
    // The request is signed with the key it asks a certificate for. Issue checks this signature,
    // so a request cannot be made for a key whose private half the sender lacks.
    return Written([&](BIO* out) {
        return request && SetOwner(X509_REQ_get_subject_name(request.get()), owner)
               && X509_REQ_set_pubkey(request.get(), m_key.get())
               && X509_REQ_sign(request.get(), m_key.get(), EVP_sha256()) > 0
               && PEM_write_bio_X509_REQ(out, request.get());
    });
}

bool CCredential::TakeCertificate(cstr certificate)
{
    std::shared_ptr<X509> read(PEM_read_bio_X509(Reading(certificate).get(), nullptr, nullptr, nullptr), X509_free);
    // The test comes before the assignment, so a refused certificate leaves the present one in
    // place.
    if (!read || !X509_check_private_key(read.get(), m_key.get()))
        return false;
    m_certificate = std::move(read);
    return true;
}

CString CCredential::Sign(std::string_view text) const
{
    // PKCS7_PARTIAL leaves the structure open, so that the signer can be added with SHA-256 before
    // PKCS7_final closes it. PKCS7_BINARY keeps line ends as they are; Verify must pass it too, or
    // the two sides would hash different bytes.
    constexpr int flags = PKCS7_DETACHED | PKCS7_BINARY | PKCS7_NOSMIMECAP | PKCS7_PARTIAL;
    const auto signature = Owned(PKCS7_sign(nullptr, nullptr, nullptr, nullptr, flags), PKCS7_free);
    return ToBase64(Written([&](BIO* out) {
        return signature && m_certificate
               && PKCS7_sign_add_signer(signature.get(), m_certificate.get(), m_key.get(), EVP_sha256(), flags)
               && PKCS7_final(signature.get(), Reading(text).get(), flags) && i2d_PKCS7_bio(out, signature.get());
    }));
}

CString CCredential::Issue(cstr request, cstr owner, CTime validFrom, CTime validUntil) const
{
    const auto read = Owned(PEM_read_bio_X509_REQ(Reading(request).get(), nullptr, nullptr, nullptr), X509_REQ_free);
    EVP_PKEY* const key = read ? X509_REQ_get0_pubkey(read.get()) : nullptr;
    if (!key || !m_certificate || X509_REQ_verify(read.get(), key) != 1)
        return {};
    const auto certificate = MakeCertificate(key, {owner, {}, validFrom, validUntil}, m_certificate.get(), m_key.get());
    return Written([&](BIO* out) { return certificate && PEM_write_bio_X509(out, certificate.get()); });
}

std::optional<CertificateFacts> CCredential::Verify(cstr signature, std::string_view text) const
{
    const std::string bytes = FromBase64(signature);
    const auto read = Owned(d2i_PKCS7_bio(Reading(bytes).get(), nullptr), PKCS7_free);
    const auto trusted = Owned(X509_STORE_new(), X509_STORE_free);
    // The store holds this authority's certificate alone, so no other issuer is accepted. The
    // signer's certificate comes from the signature itself, where Sign has put it. Dates are not
    // checked: an expired certificate still passes. A signature that also carries a content of its
    // own is refused.
    if (!read || !trusted || !X509_STORE_add_cert(trusted.get(), m_certificate.get())
        || !X509_STORE_set_flags(trusted.get(), X509_V_FLAG_NO_CHECK_TIME)
        || PKCS7_verify(read.get(), nullptr, trusted.get(), Reading(text).get(), nullptr,
                        PKCS7_BINARY | PKCS7_NO_DUAL_CONTENT)
               != 1)
        return std::nullopt;
    // Only the list is freed, since its certificates belong to the signature. A signature with two
    // signers is refused, because the result can name just one.
    const auto signers = Owned(
        PKCS7_get0_signers(read.get(), nullptr, 0), +[](STACK_OF(X509) * list) { sk_X509_free(list); });
    return signers && sk_X509_num(signers.get()) == 1 ? std::optional(FactsOf(sk_X509_value(signers.get(), 0)))
                                                      : std::nullopt;
}
