#include "settings/transfer/SettingsArchive.h"

#include "app/ThreadPool.h"
#include "modules/lists/ImportLimits.h"
#include "modules/lists/SSFile.h"
#include "modules/utility/Cipher.h"
#include "modules/utility/FileUtil.h"
#include "modules/xml/XmlDoc.h"
#include "pages/model/PageFile.h"
#include "platform/core/PassingFiles.h"
#include "platform/settings/FileProblems.h"

#include <cstdlib>
#include <fnmatch.h>

namespace fs = std::filesystem;

namespace {

constexpr UINT IDS_NO_SETTINGS_FILE = 46702;  // 此檔案不是系統設定檔或已經損毀，目前的設定沒有變更。

constexpr UINT IDS_FILE_TOO_LARGE = 46724;  // 檔案太大

constexpr int MAX_FILES = 3000;  // the program is blocked until all imported files are written

constexpr const char* HEAD_DIGEST = "FileHeadDigest";
constexpr const char* HEAD_FOLDER = "FileHeadUserFolder";

struct FileKind {
    const char* pattern;      // path of the files within the user's folder; "*" stands for any name, also in subfolders
    const char* root;         // name of the file's root element
    bool isPersonal = false;  // true for files in the person's folder
    bool (*isWithinLimits)(pugi::xml_node root) = nullptr;
};

constexpr FileKind fileKinds[] = {
    {"Data/SysParam.xml", "SysParam"},
    {"Data/SysColor.xml", "SysColor"},
    {"Data/SymbolList.xml", "SymbolLists", true, IsWithinImportLimits},
    {"Data/TitleList.xml", "TitleLists", false, IsWithinImportLimits},
    {"Data/AlertList.xml", "AlertList", true, IsWithinAlertLimits},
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

// True for the name of a file or folder that an import may write. A control character could be a line feed, which ends
// a name in CFileExchange's list. Other unusual names are allowed: the files of contracts have a "*" in theirs.
bool IsSafeName(std::string_view name)
{
    const auto isControl = [](unsigned char byte) { return byte < ' ' || byte == 0x7F; };
    return IsPlainFileName(name) && std::ranges::none_of(name, isControl) && !IsPassingName(name);
}

bool StaysInFolder(cstr name)
{
    return std::ranges::all_of(Split(name, '/'), IsSafeName);
}

// Returns the kind of a settings file. Null if `name` is not that of a settings file, or leads out of the user's
// folder.
const FileKind* KindOf(cstr name)
{
    if (!StaysInFolder(name))
        return nullptr;
    const auto kind = std::ranges::find_if(
        fileKinds, [&](const FileKind& each) { return fnmatch(each.pattern, name.c_str(), 0) == 0; });
    return kind == std::end(fileKinds) ? nullptr : kind;
}

Path PlaceOf(cstr name, const Path& userFolder, const Path& personFolder)
{
    const Path place = userFolder / name.c_str();
    return KindOf(name) && KindOf(name)->isPersonal ? personFolder / place.filename() : place;
}

bool IsSound(cstr name, std::string_view bytes)
{
    const FileKind* kind = KindOf(name);
    CXmlDoc document;
    return kind && document.LoadStringA(bytes) && document.GetRootNodeName() == kind->root
           && (!kind->isWithinLimits || kind->isWithinLimits(document.GetRoot()));
}

CString NameEntry(int index)
{
    return CSSFile::ItemName("FileContent", "FileName", index);
}

CString TextEntry(int index)
{
    return CSSFile::ItemName("FileContent", "FileText", index);
}

using Contents = std::map<CString, std::string>;  // the files' bytes, by their path relative to the user's folder

Result<> Move(const Path& from, const Path& to)
{
    std::error_code failure;
    if (fs::is_directory(to, failure))
        return Error{0, to.string()};
    if (const Result<> made = MakeFolders(to.parent_path()); !made)
        return made;
    fs::rename(from, to, failure);
    return failure ? Error{0, fmt::format("{}: {}", to.string(), failure.message())} : Result<>();
}

// Replaces several files, either all or none. All new files are written before the first old one is moved away, so a
// full disk does no harm. After a crash the next start moves the old files back.
class CFileExchange {
public:
    explicit CFileExchange(const Path& folder)
        : m_folder(folder)
    {
        std::string aside = folder / fmt::format("{}XXXXXX", PASSING_FOLDER_START);
        if (MakeFolders(folder) && mkdtemp(aside.data()))
            m_aside = aside;
    }
    // Undoes an exchange that was interrupted by a crash.
    CFileExchange(const Path& folder, const Path& aside)
        : m_folder(folder)
        , m_aside(aside)
    {
        Undo();
    }
    // Removing thousands of files and folders can take many seconds, so a worker does it. What the program's end leaves
    // is removed after the next start.
    ~CFileExchange()
    {
        if (m_aside.empty() || m_isStuck)
            return;
        GetThreadPool().AddTask([aside = m_aside] {
            std::error_code ignored;
            fs::remove_all(aside, ignored);
        });
    }

    Result<> Run(const Contents& wanted)
    {
        if (m_aside.empty())
            return Error{0, m_folder.string()};
        CString newNames;
        std::map<Path, std::string_view> newFiles;
        for (const auto& [name, bytes] : wanted) {
            newNames += name + "\n";
            newFiles[New(name)] = bytes;
        }
        if (const Result<> written = WriteFilesAtomically(newFiles); !written)
            return written;
        if (const Result<> listed = WriteFileAtomically(List(), newNames); !listed)
            return listed;
        for (const auto& [name, bytes] : wanted) {
            if (const Result<> replaced = Replace(name); !replaced) {
                Undo();
                return replaced;
            }
        }
        std::error_code ignored;
        fs::remove(List(), ignored);
        for (const auto& [name, bytes] : wanted)
            ForgetUnwrittenFile(m_folder / name.c_str());
        return {};
    }

private:
    Path New(cstr name) const { return m_aside / "new" / name.c_str(); }
    Path Old(cstr name) const { return m_aside / "old" / name.c_str(); }
    Path List() const { return m_aside / "list"; }

    static bool Exists(const Path& file)
    {
        std::error_code ignored;
        return fs::exists(fs::symlink_status(file, ignored));
    }

    Result<> Replace(cstr name)
    {
        const Path file = m_folder / name.c_str();
        std::error_code failure;
        if (fs::is_directory(file, failure))
            return Error{0, file.string()};
        if (Exists(file)) {
            if (const Result<> kept = Move(file, Old(name)); !kept)
                return kept;
        }
        return Move(New(name), file);
    }

    void Undo()
    {
        const Result<std::string> newFiles = ReadFile(List());
        m_isStuck = !newFiles && Exists(List());
        if (!newFiles)
            return;
        std::error_code failure;
        for (cstr name : Split(*newFiles, '\n')) {
            if (StaysInFolder(name) && !Exists(New(name)) && !Exists(Old(name)))
                fs::remove(m_folder / name.c_str(), failure);
        }
        // The list is emptied before the old files are moved back. If moving is interrupted, the next start would
        // otherwise take the restored files for new ones, and delete them.
        fs::resize_file(List(), 0, failure);
        if (failure) {
            m_isStuck = true;
            return;
        }
        std::vector<Path> oldFiles;
        for (fs::recursive_directory_iterator entry(m_aside / "old", failure), end; entry != end;
             entry.increment(failure)) {
            if (!entry->is_directory(failure) || entry->is_symlink(failure))
                oldFiles.push_back(entry->path());
        }
        for (const Path& file : oldFiles)
            m_isStuck |= !Move(file, m_folder / file.lexically_relative(m_aside / "old"));
    }

    const Path m_folder;
    Path m_aside;
    bool m_isStuck = false;  // true if old files could not be moved back: the next start tries again
};

}  // namespace

Result<CSettingsArchive> CSettingsArchive::Collect(const Path& userFolder, const Path& personFolder)
{
    CSettingsArchive archive;
    archive.m_sourceFolder = userFolder;
    std::set<CString> names;
    for (const FileKind& kind : fileKinds) {
        if (kind.isPersonal && FileExists(PlaceOf(kind.pattern, userFolder, personFolder)))
            names.insert(kind.pattern);
    }
    std::error_code failure;
    for (fs::recursive_directory_iterator entry(userFolder, failure), end; entry != end; entry.increment(failure)) {
        const CString name = entry->path().lexically_relative(userFolder).string();
        if (name.starts_with(PASSING_FOLDER_START))
            entry.disable_recursion_pending();  // may be removed meanwhile
        if (KindOf(name) && !KindOf(name)->isPersonal && fs::is_regular_file(entry->symlink_status(failure)))
            names.insert(name);
    }
    if (failure)
        return Error{0, fmt::format("{}: {}", userFolder.string(), failure.message())};
    for (cstr name : names) {
        const Result<std::string> bytes = ReadFile(PlaceOf(name, userFolder, personFolder));
        if (!bytes)
            return bytes.error();
        if (IsSound(name, *bytes))
            archive.m_files[name] = *bytes;
        else
            archive.m_leftOut.push_back(name);
    }
    return archive;
}

Result<> CSettingsArchive::Save(const Path& file) const
{
    if (m_files.size() > MAX_FILES)
        return Error{IDS_FILE_TOO_LARGE, file.string()};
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
    if (store->GetFileCount() > MAX_FILES)
        return Error{IDS_FILE_TOO_LARGE, file.string()};

    CSettingsArchive archive;
    archive.m_sourceFolder = store->Read(HEAD_FOLDER).value_or("");
    for (int index = 0; index < store->GetFileCount(); ++index) {
        const CString name = store->Read(NameEntry(index)).value_or("");
        archive.m_files[name] = store->Read(TextEntry(index)).value_or("");
    }
    // The digest is checked first, since that is quick, and the program is blocked meanwhile.
    const bool isWhole =
        !archive.m_sourceFolder.empty() && store->Read(HEAD_DIGEST).value_or("") == archive.GetDigest();
    const auto isSound = [](const auto& file) { return IsSound(file.first, file.second); };
    if (!isWhole || !std::ranges::all_of(archive.m_files, isSound))
        return refused;
    // Changed copies of built-in pages, such as the first page, open without a click.
    std::erase_if(archive.m_files, [](const auto& each) {
        return each.first.starts_with("Data/SysFile") && ShowsForeignSite(each.second);
    });
    return archive;
}

Result<> CSettingsArchive::Install(const Path& userFolder, const Path& personFolder) const
{
    const Path root = IsInsideFolder(personFolder, userFolder) ? userFolder : userFolder.parent_path();
    const auto place = [&](cstr name) {
        return CString(PlaceOf(name, userFolder, personFolder).lexically_relative(root).string());
    };
    Contents wanted;
    for (const auto& [name, bytes] : m_files) {
        const Path file = userFolder / name.c_str();
        if (!IsInsideFolder(file.parent_path(), userFolder))  // a symbolic link leads out of the folder
            return Error{0, file.string()};
        wanted[place(name)] = bytes;
    }
    return CFileExchange(root).Run(wanted);
}

void TakeBackBrokenImports(const Path& userRoot)
{
    std::vector<Path> leftOvers;
    std::error_code failure;
    constexpr auto options = fs::directory_options::skip_permission_denied;
    for (fs::recursive_directory_iterator entry(userRoot, options, failure), end; entry != end;
         entry.increment(failure)) {
        if (!entry->is_directory(failure) || !entry->path().filename().string().starts_with(PASSING_FOLDER_START))
            continue;
        leftOvers.push_back(entry->path());
        entry.disable_recursion_pending();
    }
    for (const Path& aside : leftOvers)
        CFileExchange(aside.parent_path(), aside);
}

// Returns a digest of all files. It shows whether they are damaged, but not who has made them.
CString CSettingsArchive::GetDigest() const
{
    std::string digests = EncryptMD5(m_sourceFolder.string());
    for (const auto& [name, bytes] : m_files)
        digests += EncryptMD5(name) + EncryptMD5(bytes);
    return EncryptMD5(digests);
}
