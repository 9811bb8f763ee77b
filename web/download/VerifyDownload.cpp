/*
 * Checks that a trusted key has signed a file with exactly the expected label, and starts
 * installers that pass. VerifyDownload reads the file, gets its label from CTrustedKeys, compares
 * it, and returns the content without the signature. StartInstaller and RunInstaller both go
 * through StartChecked, which makes this check before it grants the right to execute; they differ
 * in the function that they pass to it for starting the program.
 */
#include "web/download/VerifyDownload.h"

#include "modules/log/Log.h"
#include "modules/login/Login.h"
#include "platform/system/Launch.h"

namespace {

constexpr UINT IDS_NOT_SIGNED = 20700;      // 檔案未通過簽章檢查，不會使用：
constexpr UINT IDS_INSTALL_FAILED = 20701;  // 安裝程式執行失敗：

constexpr std::size_t MOST_KEY_BYTES = 1 << 16;

// Starts an installer after its signature was checked: only then it becomes executable. The system's own installer
// refuses a package with our signature at its end, so it gets a copy without it.
Result<> StartChecked(const Path& file, const FileLabel& expected, const CTrustedKeys& keys,
                      const std::function<bool(std::vector<CString> arguments)>& start)
{
    const Result<std::string> content = VerifyDownload(file, expected, keys);
    if (!content)
        return content.error();
    const Result<> failed = Error{IDS_INSTALL_FAILED, file.filename().string()};
    // For a package `start` is not called, so its arguments go nowhere. Success means that the
    // desktop could open the package, not that it is installed.
    if (IsSystemPackage(file)) {
        const Path package = file.parent_path() / "package" / file.filename();
        const Result<> written = WriteFileAtomically(package, *content);
        return !written || OpenDocument(package) ? written : failed;
    }
    std::error_code ignored;  // a file that isn't executable doesn't start
    // This replaces the rights with exactly 0700, so group and others lose theirs.
    std::filesystem::permissions(file, std::filesystem::perms::owner_all, ignored);
    return start({DataFolder().string(), ProgramFolder().string()}) ? Result<>() : failed;
}

}  // namespace

CTrustedKeys CTrustedKeys::Now()
{
    CTrustedKeys keys;
    const auto trust = [&](const std::string& pem) {
        if (const auto key = CFileKey::FromPublicPem(pem))
            keys.m_keys.push_back(*key);
    };
    trust(VELSGetFileKey());
    std::error_code none;
    // With the error code, a missing folder gives no entries instead of an exception.
    for (const auto& entry : std::filesystem::directory_iterator(ProgramFolder() / "Trust", none)) {
        if (entry.path().extension() == ".pem")
            trust(ReadFile(entry.path(), MOST_KEY_BYTES).value_or({}));
    }
    return keys;
}

std::optional<FileLabel> CTrustedKeys::LabelOf(std::string_view file) const
{
    for (const CFileKey& key : m_keys) {
        if (const std::optional<FileLabel> label = key.VerifyFile(file))
            return label;
    }
    return std::nullopt;
}

Result<std::string> VerifyDownload(const Path& file, const FileLabel& expected, const CTrustedKeys& keys)
{
    Result<std::string> bytes = ReadFile(file);
    const std::optional<FileLabel> label = bytes ? keys.LabelOf(*bytes) : std::nullopt;
    // A file that can't be read has no label either, and gets the same error as an unsigned one.
    if (!label || *label != expected) {
        MainLog().Error("{} is not {} {}: {}", file.filename().string(), expected.key, expected.version,
                        label ? label->key + " " + label->version : CString("no trusted signature"));
        return Error{IDS_NOT_SIGNED, file.filename().string()};
    }
    // The signature lies at the end. A file too short to hold one has got no label, so the size
    // can't fall below 0 here.
    bytes->resize(bytes->size() - SIGNED_TAIL_BYTES);
    return bytes;
}

// Unlike VerifyDownload, this compares the label with nothing: an old version that is validly
// signed gives its label too.
std::optional<FileLabel> GetSignedLabel(const Path& file)
{
    const Result<std::string> bytes = ReadFile(file);
    return bytes ? CTrustedKeys::Now().LabelOf(*bytes) : std::nullopt;
}

Result<> StartInstaller(const Path& file, const FileLabel& expected, const CTrustedKeys& keys)
{
    return StartChecked(file, expected, keys, [&](const std::vector<CString>& arguments) {
        MainLog().Info("Velc: Exec Image {}", file.string());
        return StartProgram(file, arguments);
    });
}

Result<> RunInstaller(const Path& file, const FileLabel& expected, const CTrustedKeys& keys,
                      const std::vector<CString>& arguments, std::stop_token stop)
{
    // The two folders stay first, and the caller's arguments follow them. An exit code other than
    // EXIT_SUCCESS becomes IDS_INSTALL_FAILED.
    return StartChecked(file, expected, keys, [&](std::vector<CString> all) {
        all.insert(all.end(), arguments.begin(), arguments.end());
        return RunProgram(file, all, stop) == EXIT_SUCCESS;
    });
}

bool IsSystemPackage(const Path& file)
{
    // Only the name decides, in upper or lower case: "Tool.DEB" is a package whatever it contains.
    return EqualsNoCase(file.extension().string(), ".deb");
}
