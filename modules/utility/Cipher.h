#pragma once

#include "platform/core/Result.h"

// Keeps stored passwords from everyone who lacks the user's key: 32 random bytes in a file of the data folder that only
// the user can read, made at the first use.
class CEncryptEngine {
public:
    // Texts of one purpose, such as "profile", cannot be read under another.
    static Result<CEncryptEngine> Open(std::string_view purpose);

    // AES-256-GCM, as Base64. The same text gives another answer each time.
    Result<CString> EncryptMessage(std::string_view text) const;
    // Nothing when the text was changed, or written with another key.
    std::optional<CString> DecryptMessage(std::string_view encrypted) const;

    // HMAC-SHA-256 in hexadecimal: always the same, and fit for a file name.
    CString HashMessage(std::string_view text) const;

private:
    explicit CEncryptEngine(std::string_view key);

    std::string m_cipherKey;
    std::string m_hashKey;
};

inline namespace CVelcUtil {

CString Base64Enc(std::string_view bytes);
std::optional<std::string> Base64Dec(std::string_view text);

// The digest in hexadecimal, for peers that ask for it. It protects nothing.
CString EncryptMD5(std::string_view bytes);

}  // namespace CVelcUtil
