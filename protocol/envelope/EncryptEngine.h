#pragma once

#include "platform/core/String.h"

#include <memory>

namespace Ts {

// The protocol's old cipher, RC4 with 40-bit keys, and its digests. Any thread may use it.
// The operations throw std::runtime_error when the cryptographic library fails.
class CEncryptEngine {
public:
    static const CEncryptEngine& Get();

    // Enciphers `text` and a zero byte after it. Decrypt returns the text up to the first zero byte.
    std::string EncryptBytes(std::string_view pass, std::string_view text) const;
    CString Decrypt(std::string_view pass, std::string_view bytes) const;
    CString EncryptToBase64(std::string_view pass, std::string_view text) const;

    // BuildKeyText and DeriveKeyText return a pass text of 16 characters.
    CString BuildKeyText(int date, int number) const;
    CString DeriveKeyText(std::string_view text) const;

    CString Sha1Base64(std::string_view text) const;

    // Enciphers a field of a login, with a key made from the built-in keySalt.
    CString EncipherWithSalt(std::string_view value, std::string_view prefix = {}) const;
    CString DecipherWithSalt(std::string_view base64) const;
    CString MakeRequestToken(std::string_view loginText, std::string_view timestamp) const;

private:
    struct Algorithms;

    CEncryptEngine();
    ~CEncryptEngine();

    std::string ApplyRc4(std::string_view pass, std::string bytes) const;

    std::unique_ptr<Algorithms> m_algorithms;
};

}  // namespace Ts
