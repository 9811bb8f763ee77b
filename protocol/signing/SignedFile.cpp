/*
 * Signs files and checks them with Ed25519. SignFile appends a label and then a signature of
 * content and label; VerifyFile cuts the file at the same fixed distances from its end and reads
 * the label only after the signature fits. A content of 1000 bytes gives a file of 1128: the label
 * starts at 1000, the signature at 1064. Copies of a key share one OpenSSL object.
 */
#include "protocol/signing/SignedFile.h"

#include <openssl/evp.h>
#include <openssl/pem.h>

namespace {

constexpr std::size_t LABEL_BYTES = 64, SIGNATURE_BYTES = 64;
static_assert(LABEL_BYTES + SIGNATURE_BYTES == SIGNED_TAIL_BYTES);

const unsigned char* BytesOf(std::string_view text)
{
    return reinterpret_cast<const unsigned char*>(text.data());
}

using Memory = std::unique_ptr<BIO, int (*)(BIO*)>;

Memory Reading(std::string_view bytes)
{
    return {BIO_new_mem_buf(bytes.data(), static_cast<int>(bytes.size())), BIO_free};
}

template <class Write>
std::string Written(Write write)
{
    const Memory memory(BIO_new(BIO_s_mem()), BIO_free);
    if (!memory || write(memory.get()) != 1)
        return {};
    char* bytes = nullptr;
    const long length = BIO_get_mem_data(memory.get(), &bytes);
    return {bytes, static_cast<std::size_t>(length)};
}

std::string WriteLabel(const FileLabel& label)
{
    std::string bytes = label.key + "," + label.version;
    // The first comma separates key and version, so a key must not contain one, while a version
    // may. A label over 64 bytes is refused, not cut.
    if (bytes.size() > LABEL_BYTES || label.key.Contains(","))
        return {};
    bytes.resize(LABEL_BYTES, '\0');
    return bytes;
}

FileLabel ReadLabel(std::string_view bytes)
{
    // c_str() drops the padding by stopping at the first zero byte. A label that fills all 64
    // bytes has none, but the std::string copy ends with one. An empty label is stored as a lone
    // comma and comes back as two empty texts.
    const CString text = std::string(bytes).c_str();
    const int comma = text.Find(',');
    return comma < 0 ? FileLabel{text, {}} : FileLabel{text.Left(comma), text.Mid(comma + 1)};
}

}  // namespace

// Takes ownership of `key`. The factory functions test for null before they call it.
CFileKey::CFileKey(evp_pkey_st* key)
    : m_key(key, EVP_PKEY_free)
{
}

std::optional<CFileKey> CFileKey::Make()
{
    EVP_PKEY* const key = EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519");
    return key ? std::optional(CFileKey(key)) : std::nullopt;
}

std::optional<CFileKey> CFileKey::FromPrivatePem(std::string_view pem)
{
    EVP_PKEY* const key = PEM_read_bio_PrivateKey(Reading(pem).get(), nullptr, nullptr, nullptr);
    return key ? std::optional(CFileKey(key)) : std::nullopt;
}

std::optional<CFileKey> CFileKey::FromPublicPem(std::string_view pem)
{
    EVP_PKEY* const key = PEM_read_bio_PUBKEY(Reading(pem).get(), nullptr, nullptr, nullptr);
    return key ? std::optional(CFileKey(key)) : std::nullopt;
}

std::string CFileKey::ToPrivatePem() const
{
    return Written([this](BIO* memory) {
        return PEM_write_bio_PrivateKey(memory, m_key.get(), nullptr, nullptr, 0, nullptr, nullptr);
    });
}

std::string CFileKey::ToPublicPem() const
{
    return Written([this](BIO* memory) { return PEM_write_bio_PUBKEY(memory, m_key.get()); });
}

std::string CFileKey::SignFile(std::string_view content, const FileLabel& label) const
{
    std::string file = std::string(content) + WriteLabel(label);
    std::string signature(SIGNATURE_BYTES, '\0');
    std::size_t length = signature.size();
    const std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    // If WriteLabel has refused the label, the file has not grown and nothing is signed. Ed25519
    // takes no separate digest, hence the null arguments, and needs the whole message in one call.
    const bool isSigned = file.size() > content.size()
                          && EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, m_key.get()) == 1
                          && EVP_DigestSign(context.get(), reinterpret_cast<unsigned char*>(signature.data()), &length,
                                            BytesOf(file), file.size())
                                 == 1
                          && length == SIGNATURE_BYTES;
    return isSigned ? file + signature : std::string();
}

// Returns the file's label, or nullopt if this key has not signed the file. Accepts Ed25519 keys only: signatures of
// other keys have other lengths, and the file would be split at the wrong place.
std::optional<FileLabel> CFileKey::VerifyFile(std::string_view file) const
{
    // With a shorter file the subtractions below would wrap around.
    if (file.size() < SIGNED_TAIL_BYTES || EVP_PKEY_get_base_id(m_key.get()) != EVP_PKEY_ED25519)
        return std::nullopt;
    const std::string_view signedPart = file.substr(0, file.size() - SIGNATURE_BYTES);
    const std::string_view signature = file.substr(signedPart.size());
    const std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    const bool fits =
        EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, m_key.get()) == 1
        && EVP_DigestVerify(context.get(), BytesOf(signature), signature.size(), BytesOf(signedPart), signedPart.size())
               == 1;
    return fits ? std::optional(ReadLabel(signedPart.substr(signedPart.size() - LABEL_BYTES))) : std::nullopt;
}
