#include "services/accounts/SecretFile.h"

#include "modules/log/Log.h"
#include "modules/utility/Cipher.h"
#include "platform/core/Encoding.h"
#include "platform/settings/FileProblems.h"

namespace {

constexpr const char* PURPOSE = "trade accounts";

Result<CString> TradeEncryptText(cstr text)
{
    const auto cipher = CEncryptEngine::Open(PURPOSE);
    return cipher ? cipher->EncryptMessage(text) : cipher.error();
}

std::optional<CString> TradeDecryptText(CString encrypted)
{
    encrypted.Remove('\r');
    encrypted.Remove('\n');
    const auto cipher = CEncryptEngine::Open(PURPOSE);
    return cipher ? cipher->DecryptMessage(encrypted) : std::nullopt;
}

// Encrypts a file that an older version has left unencrypted. The old file is deleted only when the new one is
// complete.
std::optional<CString> TakeOverPlainFile(const Path& plainFile, const Path& file)
{
    const auto bytes = ReadFile(plainFile);
    if (!bytes)
        return std::nullopt;
    const CString text = FromBig5(*bytes);
    if (std::error_code ignored; WriteSecretFile(file, text))
        std::filesystem::remove(plainFile, ignored);
    return text;
}

}  // namespace

CString TradeHashText(cstr text)
{
    const auto cipher = CEncryptEngine::Open(PURPOSE);
    return cipher ? cipher->HashMessage(text) : CString();
}

std::optional<CString> ReadSecretFile(const Path& file, const Path& plainFolder, cstr plainName)
{
    if (!FileExists(file))
        return IsPlainFileName(plainName) ? TakeOverPlainFile(plainFolder / plainName.c_str(), file) : std::nullopt;
    std::optional<CString> text = TradeDecryptText(ReadFile(file).value_or({}));
    if (!text)
        ReportDamagedFile(file, "not deciphered");
    return text;
}

bool WriteSecretFile(const Path& file, cstr text)
{
    const Result<CString> encrypted = TradeEncryptText(text);
    if (!encrypted)
        MainLog().Error("The further IDs were not saved: {}", encrypted.error().detail);
    return encrypted && WriteFileOrReport(file, *encrypted);
}
