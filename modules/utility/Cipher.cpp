/*
 * Encrypts and hashes texts with keys derived from one stored random key. Open loads or creates
 * that key and derives a key for the purpose from it by HMAC; from this the constructor derives
 * one key for the cipher and another for hashes. An encrypted text is the Base64 of nonce, tag and
 * ciphertext, in that order, which DecryptMessage takes apart again.
 */
#include "modules/utility/Cipher.h"

#include "platform/core/Files.h"

#include <QByteArray>
#include <QCryptographicHash>
#include <memory>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

namespace {

constexpr std::size_t KEY_BYTES = 32;
constexpr std::size_t NONCE_BYTES = 12;
constexpr std::size_t TAG_BYTES = 16;

unsigned char* BytesOf(std::string& text)
{
    return reinterpret_cast<unsigned char*>(text.data());
}

const unsigned char* BytesOf(std::string_view text)
{
    return reinterpret_cast<const unsigned char*>(text.data());
}

// The result refers to the bytes without copying them, so they must outlive it. The callers below
// convert it within the same statement.
QByteArray ToQt(std::string_view bytes)
{
    return QByteArray::fromRawData(bytes.data(), std::ssize(bytes));
}

Result<std::string> RandomBytes(std::size_t count)
{
    std::string bytes(count, '\0');
    if (RAND_bytes(BytesOf(bytes), static_cast<int>(count)) != 1)
        return Error{0, "no random numbers"};
    return bytes;
}

std::string Hmac(std::string_view key, std::string_view text)
{
    std::string digest(KEY_BYTES, '\0');
    HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), BytesOf(text), text.size(), BytesOf(digest), nullptr);
    return digest;
}

// A file that can't be read is reported as an error and not replaced, because a new key would make
// all earlier texts unreadable. A file of the wrong size is set aside first; if that fails,
// nothing is overwritten. A new key is returned only once it is written, since texts encrypted
// with a lost key could never be decrypted.
Result<std::string> LoadOrMakeUserKey()
{
    const Path file = DataFolder() / "User.key";
    if (FileExists(file)) {
        auto stored = ReadFile(file);
        if (!stored || stored->size() == KEY_BYTES)
            return stored;
        if (const auto aside = KeepDamagedFileAside(file); !aside)
            return aside.error();
    }
    auto key = RandomBytes(KEY_BYTES);
    if (!key)
        return key;
    const Result<> written = WriteFileAtomically(file, *key);
    return written ? key : written.error();
}

enum class Direction { Decrypt, Encrypt };

// Encrypts or decrypts with AES-256-GCM. Encrypting sets `tag`; decrypting fails if `tag` does not match.
std::optional<std::string> RunGcm(Direction direction, std::string_view key, std::string_view nonce,
                                  std::string_view input, std::string& tag)
{
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> owner(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    EVP_CIPHER_CTX* const context = owner.get();
    const bool encrypts = direction == Direction::Encrypt;
    std::string output(input.size(), '\0');
    int length = 0;
    // No nonce length is set, as 12 bytes is the default for GCM. The output is as long as the
    // input because GCM adds no padding. When decrypting, the tag must be set before the final
    // step, which compares it; when encrypting, it exists only after that step.
    const bool succeeded =
        context && EVP_CipherInit_ex(context, EVP_aes_256_gcm(), nullptr, BytesOf(key), BytesOf(nonce), encrypts)
        && EVP_CipherUpdate(context, BytesOf(output), &length, BytesOf(input), static_cast<int>(input.size()))
        && (encrypts || EVP_CIPHER_CTX_ctrl(context, EVP_CTRL_GCM_SET_TAG, TAG_BYTES, tag.data()))
        && EVP_CipherFinal_ex(context, BytesOf(output) + length, &length)
        && (!encrypts || EVP_CIPHER_CTX_ctrl(context, EVP_CTRL_GCM_GET_TAG, TAG_BYTES, tag.data()));
    return succeeded ? std::optional(output) : std::nullopt;
}

}  // namespace

CEncryptEngine::CEncryptEngine(std::string_view key)
    : m_cipherKey(Hmac(key, "cipher"))
    , m_hashKey(Hmac(key, "hash"))
{
}

Result<CEncryptEngine> CEncryptEngine::Open(std::string_view purpose)
{
    const auto userKey = LoadOrMakeUserKey();
    if (!userKey)
        return userKey.error();
    return CEncryptEngine(Hmac(*userKey, purpose));
}

Result<CString> CEncryptEngine::EncryptMessage(std::string_view text) const
{
    const auto nonce = RandomBytes(NONCE_BYTES);
    if (!nonce)
        return nonce.error();
    std::string tag(TAG_BYTES, '\0');
    const auto encrypted = RunGcm(Direction::Encrypt, m_cipherKey, *nonce, text, tag);
    if (!encrypted)
        return Error{0, "the cipher failed"};
    // For example, a text of 3 bytes gives 12 + 16 + 3 = 31 bytes, which are 44 characters of
    // Base64.
    return Base64Enc(*nonce + tag + *encrypted);
}

std::optional<CString> CEncryptEngine::DecryptMessage(std::string_view encrypted) const
{
    const auto bytes = Base64Dec(encrypted);
    // Even an empty text gives 28 bytes. With fewer, the last substr below would start beyond the
    // end and throw.
    if (!bytes || bytes->size() < NONCE_BYTES + TAG_BYTES)
        return std::nullopt;
    std::string tag = bytes->substr(NONCE_BYTES, TAG_BYTES);
    return RunGcm(Direction::Decrypt, m_cipherKey, bytes->substr(0, NONCE_BYTES),
                  bytes->substr(NONCE_BYTES + TAG_BYTES), tag);
}

bool CEncryptEngine::IsTooShort(std::string_view base64)
{
    const auto bytes = Base64Dec(base64);
    return bytes && bytes->size() < NONCE_BYTES + TAG_BYTES;
}

CString CEncryptEngine::HashMessage(std::string_view text) const
{
    return ToQt(Hmac(m_hashKey, text)).toHex().toStdString();
}

CString CVelcUtil::Base64Enc(std::string_view bytes)
{
    return ToQt(bytes).toBase64().toStdString();
}

std::optional<std::string> CVelcUtil::Base64Dec(std::string_view text)
{
    // Without this option Qt would skip invalid characters and decode the rest.
    const auto decoded = QByteArray::fromBase64Encoding(ToQt(text), QByteArray::AbortOnBase64DecodingErrors);
    return decoded ? std::optional(decoded.decoded.toStdString()) : std::nullopt;
}

CString CVelcUtil::EncryptMD5(std::string_view bytes)
{
    return QCryptographicHash::hash(ToQt(bytes), QCryptographicHash::Md5).toHex().toStdString();
}
