// Checks the signature of a file. Without this check no download is started or replaces a file.
#pragma once

#include "platform/core/Files.h"
#include "protocol/signing/SignedFile.h"

#include <stop_token>

// The keys that are trusted now: those in the folder "Trust" beside the program, and that of the login server.
class CTrustedKeys {
public:
    static CTrustedKeys Now();

    CTrustedKeys() = default;
    explicit CTrustedKeys(std::vector<CFileKey> keys)
        : m_keys(std::move(keys))
    {
    }

    std::optional<FileLabel> LabelOf(std::string_view file) const;  // nothing: no trusted key has signed the file

private:
    std::vector<CFileKey> m_keys;
};

// The content of the file, if a trusted key has signed it as `expected`. The error has a text for the user. An older
// version, or another component under the same name, is refused like a forgery.
Result<std::string> VerifyDownload(const Path& file, const FileLabel& expected,
                                   const CTrustedKeys& keys = CTrustedKeys::Now());

// The component and version that the file is signed as, whichever they are; nothing when it is not signed.
std::optional<FileLabel> GetSignedLabel(const Path& file);

// StartInstaller and RunInstaller check the file again, and tell the installer the folders of the data and of the
// program. A package for the system's own installer is passed to the desktop, which asks for the rights.
Result<> StartInstaller(const Path& file, const FileLabel& expected, const CTrustedKeys& keys);
// Runs the installer, and returns when it has ended.
Result<> RunInstaller(const Path& file, const FileLabel& expected, const CTrustedKeys& keys,
                      const std::vector<CString>& arguments, std::stop_token stop);
bool IsSystemPackage(const Path& file);
