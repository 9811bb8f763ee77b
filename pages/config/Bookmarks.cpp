/*
 * Reads the bookmarks from an XML file into nested CBookmark values, writes them back, and has
 * helpers for names and captions. LoadBookmarkModel falls back on default bars, and saves these at
 * once unless the existing file could not be read. That case is remembered in s_isFileUnread,
 * which makes SaveBookmarkModel refuse until a later load clears it.
 */
#include "pages/config/Bookmarks.h"

#include "app/settings/Config.h"
#include "modules/xml/XmlDoc.h"
#include "pages/config/MenuConfig.h"
#include "platform/core/Encoding.h"
#include "platform/resources/Resources.h"
#include "platform/settings/FileProblems.h"

namespace {

constexpr UINT IDS_FIRST_EMPTY_BAR = 62990;  // 書籤列(1) ... (5)
constexpr UINT IDS_WIDE_AMPERSAND = 62996;   // ＆
constexpr int emptyBars = 5;
constexpr std::size_t mostFileBytes = 4 << 20;  // a larger BookMark.xml is neither read nor written
constexpr int captionBytes = 16;

// Addresses in BookMark.xml are escaped twice: with these entities, and again by the XML writer.
constexpr std::pair<const char*, const char*> entities[] = {
    {"&amp;", "&"}, {"&quot;", "\""}, {"&apos;", "'"}, {"&lt;", "<"}, {"&gt;", ">"}};

CString EscapedUrl(CString url)
{
    // The ampersand goes first: done second, it would turn the new "&quot;" into "&amp;quot;".
    url.Replace("&", "&amp;");
    url.Replace("\"", "&quot;");
    return url;
}

// Replaces the entities by their characters, all in one pass, so that an address that speaks of "&amp;lt;" stays whole.
CString UnescapedUrl(cstr url)
{
    CString plain;
    for (std::size_t at = 0; at < url.size();) {
        const auto entity = std::ranges::find_if(
            entities, [&](const auto& each) { return std::string_view(url).substr(at).starts_with(each.first); });
        plain += entity == std::end(entities) ? url.substr(at, 1) : std::string(entity->second);
        at += entity == std::end(entities) ? 1 : std::strlen(entity->first);
    }
    return plain;
}

std::vector<CBookmark> ReadChildren(pugi::xml_node parent)
{
    std::vector<CBookmark> children;
    for (const pugi::xml_node element : parent.children()) {
        if (element.type() != pugi::node_element)
            continue;
        // Whatever is not a FOLDER is taken for a bookmark, and left out if it has no address,
        // since an empty url marks a folder.
        if (EqualsNoCase(element.name(), "FOLDER"))
            children.push_back({element.attribute("Name").value(), "", ReadChildren(element)});
        else if (const CString url = UnescapedUrl(element.attribute("Url").value()); !url.empty())
            children.push_back({element.attribute("Text").value(), url});
    }
    // A folder without a name goes together with its contents.
    std::erase_if(children, [](const CBookmark& child) { return child.name.empty(); });
    return children;
}

BookmarkModel ReadBars(pugi::xml_node root)
{
    BookmarkModel bars;
    for (const pugi::xml_node element : root.children()) {
        if (element.type() == pugi::node_element)
            bars.push_back({element.attribute("Name").value(), "", ReadChildren(element)});
    }
    return bars;
}

void WriteChildren(pugi::xml_node parent, const std::vector<CBookmark>& children)
{
    for (const CBookmark& child : children) {
        pugi::xml_node element = parent.append_child(child.IsFolder() ? "FOLDER" : "ITEM");
        element.append_attribute(child.IsFolder() ? "Name" : "Text") = child.name.c_str();
        if (child.IsFolder())
            WriteChildren(element, child.children);
        else
            element.append_attribute("Url") = EscapedUrl(child.url).c_str();
    }
}

Path BookmarkFile()
{
    return GetConfig().GetUserDataFolder() / "BookMark.xml";
}

// True after BookMark.xml could not be read though it exists. Saving would then replace bookmarks that may be sound.
bool s_isFileUnread = false;

BookmarkModel MakeDefaultBookmarks()
{
    BookmarkModel bars = ReadBars(GetMenuConfig().GetSection("BOOKMARK"));
    for (int bar = 0; bar < emptyBars; ++bar)
        bars.push_back({LoadString(IDS_FIRST_EMPTY_BAR + bar)});
    return bars;
}

}  // namespace

bool CBookmark::HasBookmark(cstr bookmarkName) const
{
    // The name of a folder itself does not count as a match, just the bookmarks in it.
    return std::ranges::any_of(children, [&](const CBookmark& child) {
        return child.IsFolder() ? child.HasBookmark(bookmarkName) : EqualsNoCase(child.name, bookmarkName);
    });
}

BookmarkModel LoadBookmarkModel()
{
    const Path file = BookmarkFile();
    if (FileExists(file)) {
        CXmlDoc document;
        std::error_code unknown;
        // When file_size fails, it returns the largest possible number and sets the error code.
        // The test of `unknown` keeps this from passing for a large file.
        const bool isTooLarge = std::filesystem::file_size(file, unknown) > mostFileBytes && !unknown;
        const Result<std::string> bytes = ReadFile(file, mostFileBytes);
        // A file that is too large counts as damaged: it is reported below, and the defaults are
        // saved. After another failed read the defaults are returned without being saved, so the
        // file stays as it is.
        s_isFileUnread = !bytes && !isTooLarge;
        if (s_isFileUnread)
            return MakeDefaultBookmarks();
        const Result<> parsed = bytes ? document.LoadStringA(*bytes) : bytes.error();
        if (parsed && document.GetRootNodeName() == "BOOKMARK")
            return ReadBars(document.GetRoot());
        // This comes before the defaults are saved, since they go to the same path.
        ReportDamagedFile(file, parsed ? document.GetRootNodeName() : parsed.error().detail);
    }
    const BookmarkModel bars = MakeDefaultBookmarks();
    // if saving fails, the next LoadBookmarkModel makes and saves the default bookmarks again
    std::ignore = SaveBookmarkModel(bars);
    return bars;
}

Result<> SaveBookmarkModel(const BookmarkModel& bars)
{
    if (s_isFileUnread)
        return Error{IDS_BOOKMARKS_NOT_SAVED, BookmarkFile().string()};
    const CXmlDoc document("BOOKMARK");
    for (const CBookmark& bar : bars) {
        pugi::xml_node element = document.GetRoot().append_child("CATEGORY");
        element.append_attribute("Name") = bar.name.c_str();
        WriteChildren(element, bar.children);
    }
    // The limit is the same as for reading, because a larger file could not be loaded again.
    const Result<> saved = document.SaveFile(BookmarkFile(), mostFileBytes);
    return saved ? saved : Error{IDS_BOOKMARKS_NOT_SAVED, saved.error().detail};
}

bool IsBookmarkNameTaken(const std::vector<CBookmark>& siblings, cstr name, bool isFolder, const CBookmark* except)
{
    // `except` is compared by address, so it must point into `siblings`; a copy of the entry would
    // not be skipped. A folder and a bookmark may share a name.
    return std::ranges::any_of(siblings, [&](const CBookmark& sibling) {
        return &sibling != except && sibling.IsFolder() == isFolder && EqualsNoCase(sibling.name, name);
    });
}

CString MakeUniqueBookmarkName(cstr name, const std::function<bool(cstr)>& isTaken)
{
    CString unique = name;
    // The number is put behind the original name: News, News(1), News(2), not News(1)(2). The loop
    // ends when isTaken returns false.
    for (int number = 1; isTaken(unique); ++number)
        unique = fmt::format("{}({})", name, number);
    return unique;
}

CString AsBookmarkName(CString name)
{
    name.Replace("&", LoadString(IDS_WIDE_AMPERSAND));
    return name;
}

// Shortens a long name to captionBytes, and appends "...". If the limit would split a Chinese character, one more byte
// is allowed.
CString ShortBookmarkCaption(cstr name)
{
    if (Big5Length(name) <= captionBytes)
        return name;
    // A Chinese character takes two bytes of Big5. One Latin letter and ten Chinese characters
    // make 21 bytes: a cut at 16 would split the eighth character and leaves 15, so 17 bytes are
    // kept, the letter and eight characters.
    const CString start = CutToBig5Length(name, captionBytes);
    return (Big5Length(start) == captionBytes ? start : CutToBig5Length(name, captionBytes + 1)) + "...";
}
