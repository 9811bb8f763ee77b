#pragma once

#include "platform/core/Result.h"

// Encrypts passwords that are stored in files. The key is 32 random bytes in a file in the data folder, which only the
// user can read. It is created at the first use.
class CEncryptEngine {
public:
    // Returns an engine for texts of one purpose, such as "profile". Engines for other purposes cannot read them.
    static Result<CEncryptEngine> Open(std::string_view purpose);

    // Encrypts with AES-256-GCM and returns Base64. The same text gives another result each time.
    Result<CString> EncryptMessage(std::string_view text) const;
    // Returns the decrypted text; nullopt when it was changed, or encrypted with another key.
    std::optional<CString> DecryptMessage(std::string_view encrypted) const;
    // True for Base64 that is shorter than any result of EncryptMessage.
    static bool IsTooShort(std::string_view base64);

    // HMAC-SHA-256 in hexadecimal. The same text always gives the same result, which can be used as a file name.
    CString HashMessage(std::string_view text) const;

private:
    explicit CEncryptEngine(std::string_view key);

    std::string m_cipherKey;
    std::string m_hashKey;
};

inline namespace CVelcUtil {

CString Base64Enc(std::string_view bytes);
std::optional<std::string> Base64Dec(std::string_view text);

// The MD5 digest in hexadecimal, for servers that require it. Not suitable for protecting anything.
CString EncryptMD5(std::string_view bytes);

}  // namespace CVelcUtil
