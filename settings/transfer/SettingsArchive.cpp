#include "settings/transfer/SettingsArchive.h"

#include "modules/lists/SSFile.h"
#include "modules/utility/Cipher.h"
#include "modules/utility/FileUtil.h"
#include "modules/xml/XmlDoc.h"

#include <fnmatch.h>

namespace fs = std::filesystem;

namespace {

constexpr UINT IDS_NO_SETTINGS_FILE = 46702;  // 此檔案不是系統設定檔或已經損毀，目前的設定沒有變更。

constexpr const char* HEAD_DIGEST = "FileHeadDigest";
constexpr const char* HEAD_FOLDER = "FileHeadUserFolder";

struct FileKind {
    const char* pattern;  // below the user's folder; "*" takes in folders too
    const char* root;     // the name of its root element

    bool IsSingle() const { return !CString(pattern).Contains("*"); }
};

constexpr FileKind fileKinds[] = {
    {"Data/SysParam.xml", "SysParam"},
    {"Data/SysColor.xml", "SysColor"},
    {"Data/SymbolList.xml", "SymbolLists"},
    {"Data/TitleList.xml", "TitleLists"},
    {"Data/AlertList.xml", "AlertList"},
    {"Data/PageNo.xml", "Configuration"},
    {"Data/CommonPage.xml", "COMMONUSEPAGE"},
    {"Data/AutoPlayList.xml", "AutoPlayList"},
    {"Data/BookMark.xml", "BOOKMARK"},
    {"Data/Desk.xml", "Desk"},
    {"Data/ChartStyle.xml", "Mode"},
    {"Data/def.xml", "Default"},
    {"Data/StockData/*.xml", "StockData"},
    {"Data/SysFileTW/*", "Page"},
    {"Data/SysFileCN/*", "Page"},
    {"Page/*.velp", "Page"},
    {"Layout/*.vels", "Layout"},
    {"Favorite/*.vell", "Link"},
};

// Null also for a name that could lead out of the user's folder.
const FileKind* KindOf(cstr name)
{
    if (!std::ranges::all_of(Split(name, '/'), IsPlainFileName))
        return nullptr;
    const auto kind = std::ranges::find_if(
        fileKinds, [&](const FileKind& each) { return fnmatch(each.pattern, name.c_str(), 0) == 0; });
    return kind == std::end(fileKinds) ? nullptr : kind;
}

bool IsSound(cstr name, std::string_view bytes)
{
    const FileKind* kind = KindOf(name);
    CXmlDoc document;
    return kind && document.LoadStringA(bytes) && document.GetRootNodeName() == kind->root;
}

CString NameEntry(int index)
{
    return CSSFile::ItemName("FileContent", "FileName", index);
}

CString TextEntry(int index)
{
    return CSSFile::ItemName("FileContent", "FileText", index);
}

// What files are to hold; nothing: the file is not to exist.
using Contents = std::map<Path, std::optional<std::string>>;

Result<> Put(const Path& file, const std::optional<std::string>& bytes)
{
    if (bytes)
        return WriteFileAtomically(file, *bytes);
    std::error_code failure;
    fs::remove(file, failure);
    return failure ? Error{0, fmt::format("{}: {}", file.string(), failure.message())} : Result<>();
}

Result<> PutAllOrNothing(const Contents& wanted)
{
    Contents before;
    for (const auto& [file, bytes] : wanted) {
        const Result<std::string> old = ReadFile(file);
        const Result<> done = !old && FileExists(file) ? old.error() : Put(file, bytes);
        if (!done) {
            for (const auto& [changed, oldBytes] : before)
                std::ignore = Put(changed, oldBytes);
            return done;
        }
        before[file] = old ? std::optional(*old) : std::nullopt;
    }
    return {};
}

}  // namespace

Result<CSettingsArchive> CSettingsArchive::Collect(const Path& userFolder)
{
    CSettingsArchive archive;
    archive.m_sourceFolder = userFolder;
    std::error_code failure;
    for (fs::recursive_directory_iterator entry(userFolder, failure), end; entry != end; entry.increment(failure)) {
        const CString name = entry->path().lexically_relative(userFolder).string();
        if (!KindOf(name) || !fs::is_regular_file(entry->symlink_status(failure)))
            continue;
        const Result<std::string> bytes = ReadFile(entry->path());
        if (!bytes)
            return bytes.error();
        if (IsSound(name, *bytes))
            archive.m_files[name] = *bytes;
    }
    if (failure)
        return Error{0, fmt::format("{}: {}", userFolder.string(), failure.message())};
    return archive;
}

Result<> CSettingsArchive::Save(const Path& file) const
{
    CSSFile store;
    store.SetFileCount(static_cast<int>(m_files.size()));
    store.Write(HEAD_FOLDER, m_sourceFolder.string());
    store.Write(HEAD_DIGEST, GetDigest());
    for (int index = 0; const auto& [name, bytes] : m_files) {
        store.Write(NameEntry(index), name);
        store.Write(TextEntry(index++), bytes);
    }
    return store.Save(file);
}

Result<CSettingsArchive> CSettingsArchive::Open(const Path& file)
{
    const Error refused{IDS_NO_SETTINGS_FILE, file.string()};
    const Result<CSSFile> store = CSSFile::Open(file);
    if (!store)
        return refused;

    CSettingsArchive archive;
    archive.m_sourceFolder = store->Read(HEAD_FOLDER).value_or("");
    for (int index = 0; index < store->GetFileCount(); ++index) {
        const CString name = store->Read(NameEntry(index)).value_or("");
        if (!IsSound(name, archive.m_files[name] = store->Read(TextEntry(index)).value_or("")))
            return refused;
    }
    if (archive.m_sourceFolder.empty() || store->Read(HEAD_DIGEST).value_or("") != archive.GetDigest())
        return refused;
    return archive;
}

Result<> CSettingsArchive::Install(const Path& userFolder) const
{
    Contents wanted;
    for (const FileKind& kind : fileKinds) {
        if (kind.IsSingle())
            wanted[userFolder / kind.pattern] = std::nullopt;
    }
    for (const auto& [name, bytes] : m_files) {
        const Path file = userFolder / name.c_str();
        if (!IsInsideFolder(file.parent_path(), userFolder))  // by way of a link
            return Error{0, file.string()};
        wanted[file] = bytes;
    }
    return PutAllOrNothing(wanted);
}

// It shows damage; it does not tell who made the file.
CString CSettingsArchive::GetDigest() const
{
    std::string digests = EncryptMD5(m_sourceFolder.string());
    for (const auto& [name, bytes] : m_files)
        digests += EncryptMD5(name) + EncryptMD5(bytes);
    return EncryptMD5(digests);
}
