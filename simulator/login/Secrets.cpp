/*
 * Makes random keys and hashes with OpenSSL and writes them as hexadecimal text, two digits a byte
 * with leading zeros kept, so that lengths are fixed: 16 bytes give 32 digits, 32 bytes give 64.
 */
#include "simulator/login/Secrets.h"

#include <fmt/ranges.h>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <stdexcept>

CString RandomKey()
{
    std::array<unsigned char, 16> bytes;
    if (RAND_bytes(bytes.data(), bytes.size()) != 1)
        throw std::runtime_error("the system gives no random numbers");
    return fmt::format("{:02x}", fmt::join(bytes, ""));
}

CString HashPassword(cstr password, cstr salt)
{
    // The users file stores no round count, so a change here makes the passwords that users chose
    // earlier fail.
    constexpr int rounds = 50'000;
    std::array<unsigned char, 32> hash;
    const auto* saltBytes = reinterpret_cast<const unsigned char*>(salt.data());
    if (!PKCS5_PBKDF2_HMAC(password.data(), password.GetLength(), saltBytes, salt.GetLength(), rounds, EVP_sha256(),
                           hash.size(), hash.data()))
        throw std::runtime_error("the password cannot be hashed");
    return fmt::format("{:02x}", fmt::join(hash, ""));
}

CString WebKeyOf(cstr tradeKey)
{
    std::array<unsigned char, 32> digest;
    if (!EVP_Digest(tradeKey.data(), tradeKey.size(), digest.data(), nullptr, EVP_sha256(), nullptr))
        throw std::runtime_error("the key cannot be hashed");
    return fmt::format("{:02x}", fmt::join(digest, ""));
}

bool SecretsMatch(std::string_view a, std::string_view b)
{
    // CRYPTO_memcmp reads the same number of bytes from both sides, so the sizes must be compared
    // first.
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}
