#include "web/download/VerifyDownload.h"

#include "modules/log/Log.h"
#include "modules/login/Login.h"
#include "platform/system/Launch.h"

namespace {

constexpr UINT IDS_NOT_SIGNED = 20700;      // 檔案未通過簽章檢查，不會使用：
constexpr UINT IDS_INSTALL_FAILED = 20701;  // 安裝程式執行失敗：

constexpr std::size_t MOST_KEY_BYTES = 1 << 16;

std::vector<CString> InstallerArguments(const std::vector<CString>& further = {})
{
    std::vector<CString> arguments{DataFolder().string(), ProgramFolder().string()};
    arguments.insert(arguments.end(), further.begin(), further.end());
    return arguments;
}

// Checks the signature of a file, and only then makes it executable. Until then it can't run at all.
Result<> MakeExecutable(const Path& file, const FileLabel& expected, const CTrustedKeys& keys)
{
    const Result<std::string> content = VerifyDownload(file, expected, keys);
    if (!content)
        return content.error();
    std::error_code error;
    std::filesystem::permissions(file, std::filesystem::perms::owner_all, error);
    return error ? Result<>(Error{IDS_INSTALL_FAILED, error.message()}) : Result<>();
}

// Opens the package without the signature that we have appended, which the system's installer would not accept.
Result<> OpenPackage(const Path& file, std::string_view content)
{
    const Path package = file.parent_path() / "package" / file.filename();
    if (const Result<> written = WriteFileAtomically(package, content); !written)
        return written;
    return OpenDocument(package) ? Result<>() : Error{IDS_INSTALL_FAILED, file.filename().string()};
}

}  // namespace

CTrustedKeys CTrustedKeys::Now()
{
    std::vector<std::string> pems{VELSGetFileKey()};
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(ProgramFolder() / "Trust", none)) {
        if (entry.path().extension() == ".pem")
            pems.push_back(ReadFile(entry.path(), MOST_KEY_BYTES).value_or({}));
    }
    CTrustedKeys keys;
    for (const std::string& pem : pems) {
        if (const auto key = pem.empty() ? std::nullopt : CFileKey::FromPublicPem(pem))
            keys.m_keys.push_back(*key);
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
    if (!label || *label != expected) {
        MainLog().Error("{} is not {} {}: {}", file.filename().string(), expected.key, expected.version,
                        label ? label->key + " " + label->version : CString("no trusted signature"));
        return Error{IDS_NOT_SIGNED, file.filename().string()};
    }
    bytes->resize(bytes->size() - SIGNED_TAIL_BYTES);
    return bytes;
}

std::optional<FileLabel> GetSignedLabel(const Path& file)
{
    const Result<std::string> bytes = ReadFile(file);
    return bytes ? CTrustedKeys::Now().LabelOf(*bytes) : std::nullopt;
}

Result<> StartInstaller(const Path& file, const FileLabel& expected, const CTrustedKeys& keys)
{
    if (IsSystemPackage(file)) {
        const Result<std::string> content = VerifyDownload(file, expected, keys);
        return content ? OpenPackage(file, *content) : Result<>(content.error());
    }
    if (const Result<> ready = MakeExecutable(file, expected, keys); !ready)
        return ready;
    MainLog().Info("Velc: Exec Image {}", file.string());
    return StartProgram(file, InstallerArguments()) ? Result<>() : Error{IDS_INSTALL_FAILED, file.filename().string()};
}

Result<> RunInstaller(const Path& file, const FileLabel& expected, const CTrustedKeys& keys,
                      const std::vector<CString>& arguments, std::stop_token stop)
{
    if (IsSystemPackage(file))
        return StartInstaller(file, expected, keys);
    if (const Result<> ready = MakeExecutable(file, expected, keys); !ready)
        return ready;
    return RunProgram(file, InstallerArguments(arguments), stop) == EXIT_SUCCESS
               ? Result<>()
               : Error{IDS_INSTALL_FAILED, file.filename().string()};
}

bool IsSystemPackage(const Path& file)
{
    return EqualsNoCase(file.extension().string(), ".deb");
}
