#include "pages/model/PagePackage.h"

#include "app/UrlMacros.h"
#include "modules/lists/SSFile.h"
#include "modules/utility/FileUtil.h"
#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"
#include "pages/model/CarriedLists.h"
#include "pages/model/PageErrors.h"
#include "pages/model/PageFile.h"
#include "platform/core/Encoding.h"

namespace fs = std::filesystem;

namespace {

constexpr UINT IDS_NO_PAGE_PACKAGE = 21720;  // 此檔案不是頁面匯出檔，或已經損毀。
constexpr UINT IDS_FILE_TOO_LARGE = 46724;   // 檔案太大
constexpr int MAX_PAGES = 1000;              // the program is blocked until all imported pages are written
constexpr std::string_view builtInPage = "[PELM.RCFILE]", contentServer = "[PELM.HTMLSERVER]/";

CString ItemName(cstr item, int index)
{
    return CSSFile::ItemName("FileContent", item, index);
}

bool HasExtension(const Path& file, cstr extension)
{
    return EqualsNoCase(file.extension().string(), extension);
}

std::vector<Path> FilesIn(const std::vector<Path>& entries, const Path& favoriteFolder)
{
    std::vector<Path> files;
    std::error_code ignored;
    for (const Path& entry : entries) {
        if (!fs::is_directory(entry, ignored)) {
            files.push_back(entry);
            continue;
        }
        const CString extension = entry == favoriteFolder || IsInsideFolder(entry, favoriteFolder) ? ".vell" : ".velp";
        for (const fs::directory_entry& below : fs::recursive_directory_iterator(entry, ignored)) {
            if (below.is_regular_file(ignored) && HasExtension(below.path(), extension))
                files.push_back(below.path());
        }
    }
    return files;
}

// What is stored of a page or link: the user's own page, or the name of another page to which the link leads.
struct Exported {
    Path page{};
    CString linkedName{};
};

Result<Exported> Describe(const Path& file)
{
    if (!HasExtension(file, ".vell"))
        return Exported{.page = file};
    const Result<CString> target = GetDocOriUrlFromFile(file.string());
    if (!target)
        return target.error();
    CPageUrl url;
    const CString text = MacroizeUrl(*target);
    const CString name = GetSubstringAfter(text, "://");
    if (url.Parse(text) && url.GetKind() == UrlKind::Module)
        return Exported{.linkedName = text};
    if (name.starts_with(builtInPage) || name.starts_with(contentServer))
        return Exported{.linkedName = name};
    // Other web pages are refused, because an import takes no links to them.
    if (!url.Parse(*target) || url.GetKind() != UrlKind::Page)
        return Error{IDS_BAD_URL, file.stem().string()};
    return Exported{.page = url.GetPath().c_str()};
}

// Returns the path of an imported file. Refuses names that lead out of `folder` or have another extension.
Result<Path> PlaceOf(CString name, const Path& folder, cstr extension)
{
    name.Replace('\\', '/');
    const Path place = folder / name.c_str();
    const bool isSound = std::ranges::all_of(Split(name, '/'), IsValidFileName)
                         && EqualsNoCase(place.extension().string(), extension) && IsInsideFolder(place, folder);
    return isSound ? Result<Path>(place) : Error{IDS_PAGE_PATH, name};
}

// CNewFiles: the files that an import is to write. Nothing is overwritten.
class CNewFiles {
public:
    // Returns the path that the file will get. If the name is taken, a number is added before its first dot.
    Path Add(const Path& wanted, std::string bytes)
    {
        const CString name = wanted.filename().string();
        const auto dot = std::min(name.find('.'), name.size());
        int& number = m_numbers[wanted];
        Path free = wanted;
        while (FileExists(free) || m_contents.contains(free))
            free = wanted.parent_path() / fmt::format("{}({}){}", name.substr(0, dot), ++number, name.substr(dot));
        m_contents[free] = std::move(bytes);
        return free;
    }
    const std::map<Path, std::string>& GetContents() const { return m_contents; }

private:
    std::map<Path, std::string> m_contents;
    std::map<Path, int> m_numbers;  // the last number that was added to each name
};

// Returns the address of an entry that is only a link to a page.
Result<CPageUrl> LinkTarget(cstr name)
{
    CPageUrl url;
    const CString text = name.starts_with(builtInPage)     ? CString("page://" + name)
                         : name.starts_with(contentServer) ? CString("http://" + name)
                                                           : name;
    const bool isKnown = url.Parse(text) && (text != name || url.GetKind() == UrlKind::Module);
    return isKnown ? Result<CPageUrl>(url) : Error{IDS_BAD_URL, name};
}

// Returns the address of the imported page. If the entry is only a link, returns the address it leads to.
Result<CPageUrl> AddPage(const CSSFile& store, int index, const Path& pageFolder, CNewFiles& files)
{
    const CString name = FromUtf8OrBig5(store.Read(ItemName("FileName", index)).value_or(""));
    const std::optional<std::string> bytes = store.Read(ItemName("FileText", index));
    if (!bytes)
        return LinkTarget(name);
    const Result<Path> place = PlaceOf(name, pageFolder, ".velp");
    if (!place)
        return place.error();
    if (const Result<> sound = CheckPageFile(*bytes); !sound)
        return Error{sound.error().textId, name + "\n" + sound.error().detail};
    return CPageUrl(UrlKind::Page, files.Add(*place, *bytes).string());
}

Result<> AddLink(const CSSFile& store, int index, const CPageUrl& target, const Path& favoriteFolder, CNewFiles& files)
{
    CString name = FromUtf8OrBig5(store.Read(ItemName("ZurFileName", index)).value_or(""));
    if (name.empty())
        name = Path(target.GetPath().c_str()).stem().string() + ".vell";
    const Result<Path> place = PlaceOf(name, favoriteFolder, ".vell");
    if (!place)
        return place.error();
    files.Add(*place, FormatLinkFile(target));
    return {};
}

Result<CNewFiles> ReadPackage(const Path& file, const Path& pageFolder, const Path& favoriteFolder)
{
    const Result<CSSFile> store = CSSFile::Open(file);
    // Exported lists and settings use the same file format, but have no "FileExt".
    if (!store || store->GetFileCount() == 0 || !store->Exists(ItemName("FileExt", 0)))
        return Error{IDS_NO_PAGE_PACKAGE, file.string()};
    if (store->GetFileCount() > MAX_PAGES)
        return Error{IDS_FILE_TOO_LARGE, file.string()};
    CNewFiles files;
    for (int index = 0; index < store->GetFileCount(); ++index) {
        const Result<CPageUrl> page = AddPage(*store, index, pageFolder, files);
        if (!page)
            return page.error();
        if (store->ReadInt(ItemName("FileExt", index)).value_or(0) != 1)
            continue;
        if (const Result<> linked = AddLink(*store, index, *page, favoriteFolder, files); !linked)
            return linked.error();
    }
    return files;
}

}  // namespace

Result<> ExportPages(const Path& file, const std::vector<Path>& entries, const Path& pageFolder,
                     const Path& favoriteFolder)
{
    CSSFile store;
    const std::vector<Path> files = FilesIn(entries, favoriteFolder);
    if (std::cmp_greater(files.size(), MAX_PAGES))
        return Error{IDS_FILE_TOO_LARGE, file.string()};
    store.SetFileCount(static_cast<int>(files.size()));
    for (int index = 0; const Path& exported : files) {
        const bool isLink = HasExtension(exported, ".vell");
        const Result<Exported> content = Describe(exported);
        if (!content)
            return content.error();
        store.WriteInt(ItemName("FileExt", index), isLink);
        store.Write(ItemName("ZurFileName", index),
                    isLink ? exported.lexically_relative(favoriteFolder).string() : std::string());
        if (content->linkedName.empty()) {
            const Result<std::string> bytes = ReadFile(content->page, MAX_PAGE_FILE_BYTES);
            if (!bytes)
                return bytes.error();
            const bool isInside = IsInsideFolder(content->page, pageFolder);
            store.Write(ItemName("FileName", index),
                        (isInside ? content->page.lexically_relative(pageFolder) : content->page.filename()).string());
            store.Write(ItemName("FileText", index), *bytes);
        } else {
            store.Write(ItemName("FileName", index), content->linkedName);
        }
        ++index;
    }
    return files.empty() ? Error{IDS_PAGE_UNREADABLE, {}} : store.Save(file);
}

Result<std::vector<Path>> ImportPages(const Path& file, const Path& pageFolder, const Path& favoriteFolder)
{
    const Result<CNewFiles> files = ReadPackage(file, pageFolder, favoriteFolder);
    if (!files)
        return files.error();
    std::vector<Path> made;
    CCarriedLists lists;
    for (const auto& [place, bytes] : files->GetContents()) {
        made.push_back(place);
        if (CXmlDoc page; HasExtension(place, ".velp") && page.LoadStringA(bytes))
            lists.Gather(page.GetRoot());
    }
    // Lists come first, because a package can be refused for them. If its pages then can't be written, the lists stay,
    // and a second try adds no others.
    if (const Result<> added = lists.AddToOwn(); !added)
        return added.error();
    const Result<> written = WriteFilesAtomically({files->GetContents().begin(), files->GetContents().end()});
    if (written)
        return made;
    std::error_code ignored;
    for (const Path& place : made)
        fs::remove(place, ignored);
    return written.error();
}
