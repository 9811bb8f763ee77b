/*
 * Enciphers and deciphers texts with RC4 and derives the pass texts and tokens that go with them.
 * Both directions end in ApplyRc4, which makes its key from the MD5 digest of a pass text. Pass
 * texts come from DeriveKeyText, which itself runs the cipher twice. One engine, built on first
 * use, holds the fetched algorithms; each operation makes its own cipher context, so calls share
 * no changing state.
 */
#include "protocol/envelope/EncryptEngine.h"

#include "platform/core/Owned.h"
#include "protocol/envelope/SharedKeys.h"

#include <openssl/evp.h>
#include <openssl/provider.h>

namespace Ts {
namespace {

constexpr int shortTextLength = 16;

void Require(bool hasWorked)
{
    if (!hasWorked)
        throw std::runtime_error("the cryptographic library has failed, or lacks its legacy provider");
}

unsigned char* BytesOf(std::string& text)
{
    return reinterpret_cast<unsigned char*>(text.data());
}

std::string Digest(const EVP_MD* algorithm, std::string_view text)
{
    std::string digest(static_cast<std::size_t>(EVP_MD_get_size(algorithm)), '\0');
    Require(EVP_Digest(text.data(), text.size(), BytesOf(digest), nullptr, algorithm, nullptr));
    return digest;
}

CString ToBase64(std::string bytes)
{
    // Four characters for every three bytes begun: 4 bytes give (4 + 2) / 3 * 4 = 8.
    // EVP_EncodeBlock also writes a closing zero, which falls on the string's own terminator.
    CString text((bytes.size() + 2) / 3 * 4, '\0');
    EVP_EncodeBlock(BytesOf(text), BytesOf(bytes), static_cast<int>(bytes.size()));
    return text;
}

// Decodes Base64 text. Each "=" at its end leaves a zero byte at the end of the result.
std::string FromBase64(std::string text)
{
    std::string bytes(text.size(), '\0');
    // EVP_DecodeBlock returns -1 for malformed text, which becomes an empty result here.
    bytes.resize(std::max(EVP_DecodeBlock(BytesOf(bytes), BytesOf(text), static_cast<int>(text.size())), 0));
    return bytes;
}

CString Reversed(CString text)
{
    std::ranges::reverse(text);
    return text;
}

}  // namespace

// Keeps the outdated algorithms in a library context of their own, so that nothing else in the process can use them.
struct CEncryptEngine::Algorithms {
    // The order of the members matters: the fetches need the context and its loaded providers, and
    // destruction runs in reverse, so the context goes last.
    Owned<OSSL_LIB_CTX, OSSL_LIB_CTX_free> context{OSSL_LIB_CTX_new()};
    Owned<OSSL_PROVIDER, OSSL_PROVIDER_unload> standard{OSSL_PROVIDER_load(context.get(), "default")};
    Owned<OSSL_PROVIDER, OSSL_PROVIDER_unload> legacy{OSSL_PROVIDER_load(context.get(), "legacy")};
    Owned<EVP_CIPHER, EVP_CIPHER_free> rc4{EVP_CIPHER_fetch(context.get(), "RC4", nullptr)};
    Owned<EVP_MD, EVP_MD_free> md5{EVP_MD_fetch(context.get(), "MD5", nullptr)};
    Owned<EVP_MD, EVP_MD_free> sha1{EVP_MD_fetch(context.get(), "SHA1", nullptr)};
};

const CEncryptEngine& CEncryptEngine::Get()
{
    static const CEncryptEngine engine;
    return engine;
}

CEncryptEngine::CEncryptEngine()
    : m_algorithms(std::make_unique<Algorithms>())
{
    // A provider that did not load shows up here, as a fetch that returned null.
    Require(m_algorithms->rc4 && m_algorithms->md5 && m_algorithms->sha1);
}

// Defined here because unique_ptr can delete Algorithms only where that type is complete.
CEncryptEngine::~CEncryptEngine() = default;

std::string CEncryptEngine::EncryptBytes(std::string_view pass, std::string_view text) const
{
    return ApplyRc4(pass, std::string(text) + '\0');
}

CString CEncryptEngine::Decrypt(std::string_view pass, std::string_view bytes) const
{
    // c_str() cuts at the enciphered zero byte, which also drops what FromBase64 adds for "=".
    // "abc" is enciphered as 4 bytes and comes back from Base64 as 6; the fourth deciphers to zero
    // and ends the text.
    return ApplyRc4(pass, std::string(bytes)).c_str();
}

CString CEncryptEngine::EncryptToBase64(std::string_view pass, std::string_view text) const
{
    return ToBase64(EncryptBytes(pass, text));
}

CString CEncryptEngine::BuildKeyText(int date, int number) const
{
    // The cast and the remainder keep the index within the table, even for a negative number.
    const char* sentence = keySentences[static_cast<std::size_t>(number) % std::size(keySentences)];
    return DeriveKeyText(fmt::format("{:08}-{}-{}", date, number, sentence));
}

CString CEncryptEngine::DeriveKeyText(std::string_view text) const
{
    const CString once = Reversed(EncryptToBase64(text, text));
    const CString twice = Reversed(EncryptToBase64(text, once));
    // Takes the middle of the text. A 26-byte input makes `once` 36 and `twice` 52 characters
    // long, so the cut starts at (52 - 16) / 2 = 18. For a `twice` shorter than 16 characters, max
    // keeps the start at 0.
    return twice.Mid(std::max(twice.GetLength() - shortTextLength, 0) / 2, shortTextLength);
}

CString CEncryptEngine::Sha1Base64(std::string_view text) const
{
    return ToBase64(Digest(m_algorithms->sha1.get(), text));
}

CString CEncryptEngine::EncipherWithSalt(std::string_view value, std::string_view prefix) const
{
    return value.empty() ? CString() : EncryptToBase64(DeriveKeyText(std::string(prefix) + keySalt), value);
}

CString CEncryptEngine::DecipherWithSalt(std::string_view base64) const
{
    // Uses no prefix, so it reads only fields that EncipherWithSalt enciphered with an empty one.
    return Decrypt(DeriveKeyText(keySalt), FromBase64(std::string(base64)));
}

CString CEncryptEngine::MakeRequestToken(std::string_view loginText, std::string_view timestamp) const
{
    return Sha1Base64(fmt::format("{}{}{}", loginText, timestamp, tokenSuffix)).Left(shortTextLength);
}

// Enciphers or deciphers `bytes` with RC4. The key is five bytes of the pass text's digest, filled up with zeros.
std::string CEncryptEngine::ApplyRc4(std::string_view pass, std::string bytes) const
{
    constexpr std::size_t secretBytes = 5;
    std::string key = Digest(m_algorithms->md5.get(), pass);
    // The key keeps its 16 bytes, the length that RC4 expects by default; only the first five
    // vary.
    std::fill(key.begin() + secretBytes, key.end(), '\0');

    const Owned<EVP_CIPHER_CTX, EVP_CIPHER_CTX_free> cipher(EVP_CIPHER_CTX_new());
    int length = static_cast<int>(bytes.size());
    // RC4 combines the bytes with a key stream by XOR, so the encrypting calls also decipher. The
    // fresh context starts that stream at its beginning each time, and the work is done in place
    // because the length does not change.
    Require(cipher && EVP_EncryptInit_ex2(cipher.get(), m_algorithms->rc4.get(), BytesOf(key), nullptr, nullptr)
            && EVP_EncryptUpdate(cipher.get(), BytesOf(bytes), &length, BytesOf(bytes), length));
    return bytes;
}

}  // namespace Ts
