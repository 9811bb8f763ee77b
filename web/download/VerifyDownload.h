// The check without which no download runs or takes the place of a file.
#pragma once

#include "platform/core/Files.h"
#include "protocol/signing/SignedFile.h"

#include <stop_token>

// The keys that count now: those in the folder "Trust" beside the program, and that of the login server.
class CTrustedKeys {
public:
    static CTrustedKeys Now();

    CTrustedKeys() = default;
    explicit CTrustedKeys(std::vector<CFileKey> keys)
        : m_keys(std::move(keys))
    {
    }

    std::optional<FileLabel> LabelOf(std::string_view file) const;  // nothing: none of them has signed it

private:
    std::vector<CFileKey> m_keys;
};

// The file's content, when a trusted key has signed it as that version of that component. The error has the words for
// the user. An older version, or another component under the same name, is refused like a forgery.
Result<std::string> VerifyDownload(const Path& file, const FileLabel& expected, const CTrustedKeys& keys);
Result<std::string> VerifyDownload(const Path& file, cstr key, cstr version);

// A file that a page offers may be of any component; nothing when it is not signed.
std::optional<FileLabel> GetSignedLabel(const Path& file);

// StartInstaller and RunInstaller check the file anew, and tell the installer the data folder and the program's. A
// package for the system's own installer goes to the desktop, which asks for the rights.
Result<> StartInstaller(const Path& file, const FileLabel& expected, const CTrustedKeys& keys);
Result<> RunInstaller(const Path& file, const FileLabel& expected, const CTrustedKeys& keys,
                      const std::vector<CString>& arguments, std::stop_token stop);  // waits for its end
bool IsSystemPackage(const Path& file);
