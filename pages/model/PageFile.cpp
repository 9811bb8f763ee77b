/*
 * Turns bytes into page sets and page sets into bytes, within fixed size limits. LoadPage sends a
 * built-in name to LoadSystemPage, and another path through ReadPageBytes to ParsePageFile; both
 * ways meet in ReadPageSet, which checks name, version and checksum before it builds a page. A
 * problem that leaves a usable page travels as a notice in LoadedPage, others as an Error. Writing
 * a page file goes through FormatPageFile, which adds the checksum last. The link functions find
 * out where an address leads, and whether it may open without a click.
 */
#include "pages/model/PageFile.h"

#include "app/UrlMacros.h"
#include "app/settings/AppIni.h"
#include "app/settings/Config.h"
#include "modules/lists/RcFile.h"
#include "modules/utility/FileUtil.h"
#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"
#include "pages/model/CarriedLists.h"
#include "pages/model/PageErrors.h"
#include "platform/core/Calendar.h"

namespace {

using Access = CXmlAttrSet::Access;

constexpr int firstVersionWithCheckSum = 103;
constexpr std::size_t maxNamesInNotice = 8;
constexpr std::size_t mostLinkBytes = 1 << 20;

bool LeadsUpward(CString path)
{
    path.Replace('\\', '/');
    // The added slashes let one search find ".." at the start, in the middle or at the end:
    // "pages\..\x" becomes "/pages/../x/". A name such as "a..b" does not match, since the dots
    // must fill a whole part.
    return CString("/" + path + "/").Contains("/../");
}

Result<std::string> ReadPageBytes(cstr path)
{
    if (LeadsUpward(path))
        return Error{IDS_PAGE_PATH, path};
    const Path file = ResolvePath(path);
    std::error_code noPlainFile;
    // This fails for a missing file, and also for a device such as /dev/zero, which could be read
    // without end. Both are refused before a byte is read.
    const std::uintmax_t size = std::filesystem::file_size(file, noPlainFile);
    if (noPlainFile)
        return Error{IDS_PAGE_UNREADABLE, noPlainFile.message()};
    if (size > MAX_PAGE_FILE_BYTES)
        return Error{IDS_PAGE_TOO_LARGE, fmt::format("{} MB", size >> 20)};
    // The limit is passed once more, because the file can grow after its size was asked.
    Result<std::string> bytes = ReadFile(file, MAX_PAGE_FILE_BYTES);
    return bytes ? std::move(bytes) : Error{IDS_PAGE_UNREADABLE, bytes.error().detail};
}

// True for a web address unless it begins with the content server: what comes before a "://" can name another one.
bool IsForeignSite(cstr address)
{
    // The slash behind the macro matters: without it, an address whose host name merely goes on
    // after the macro would count as the content server.
    constexpr const char* ownStarts[] = {"[PELM.HTMLSERVER]/", "http://[PELM.HTMLSERVER]/",
                                         "https://[PELM.HTMLSERVER]/", "http2://[PELM.HTMLSERVER]/"};
    return !address.empty() && address != "about:blank"
           && std::ranges::none_of(ownStarts, [&](const char* start) { return StartsWithNoCase(address, start); });
}

std::optional<std::string_view> BehindStartTag(std::string_view xml)
{
    // The XML declaration has a ">" of its own, so the search for the end of the root's tag starts
    // behind it.
    const std::size_t root = xml.starts_with("<?") ? xml.find("?>") + 2 : 0;
    char quote = 0;
    for (std::size_t at = root; at < xml.size(); ++at) {
        // A ">" inside a quoted value does not end the tag. `quote` holds the character that
        // opened the value, so an apostrophe between double quotes does not close it.
        if (quote)
            quote = xml[at] == quote ? 0 : quote;
        else if (xml[at] == '"' || xml[at] == '\'')
            quote = xml[at];
        else if (xml[at] == '>')
            return xml.substr(at + 1);
    }
    return std::nullopt;
}

// True when the page file's checksum is right. If it does not fit the stored bytes, the XML is written anew and checked
// once more, since another program may have written it differently.
bool HasRightCheckSum(pugi::xml_node root, std::string_view bytes)
{
    // CheckSum stands in the root's start tag, which ComputePageCheckSum leaves out, so the sum
    // does not cover itself.
    const CString stored = root.attribute("CheckSum").value();
    return stored == ComputePageCheckSum(bytes) || stored == ComputePageCheckSum(XmlFileBytesOf(root));
}

Error NoticeOf(UINT textId, std::vector<CString> names)
{
    // The minimum is needed, as resize alone would pad a shorter list with empty names.
    names.resize(std::min(names.size(), maxNamesInNotice));
    return {textId, Join(names, ", ")};
}

// Reads the page set in `root`. Verifies the checksum only when `bytes` are given.
Result<LoadedPage> ReadPageSet(pugi::xml_node root, std::optional<std::string_view> bytes)
{
    const int version = ToInt(root.attribute("Version").value());
    if (root.name() != std::string_view("Page") || version < CMultiPageData::OLDEST_VERSION)
        return Error{IDS_BAD_PAGE, {}};
    // Comes before the checksum and the content, so a file of a newer version is reported as such,
    // whatever else has changed in it.
    if (version > PAGE_VERSION)
        return Error{IDS_PAGE_TOO_NEW, fmt::format("Version {}", version)};
    if (bytes && version >= firstVersionWithCheckSum && GetAppIni().checkSanity && !HasRightCheckSum(root, *bytes))
        return Error{IDS_PAGE_CHECKSUM, {}};

    ReadReport report;
    const auto pages = CMultiPageData::Load(root, version, report);
    if (!pages)
        return pages.error();
    // There is room for one notice, and lost parts go first. Unknown parts alone leave isPartial
    // false: the pages keep them and write them back, so saving loses nothing of them.
    if (!report.lost.empty())
        return LoadedPage{*pages, NoticeOf(IDS_PAGE_READ_IN_PART, report.lost), true};
    if (!report.unknown.empty())
        return LoadedPage{*pages, NoticeOf(IDS_PAGE_UNKNOWN_PARTS, report.unknown)};
    return LoadedPage{*pages};
}

Result<LoadedPage> ParseSystemPage(cstr text)
{
    CXmlDoc document;
    if (const Result<> parsed = document.LoadString(text); !parsed)
        return Error{IDS_BAD_XML, parsed.error().detail};
    // No bytes are passed, so no checksum is verified. SaveSystemPageCopy writes none either.
    Result<LoadedPage> page = ReadPageSet(document.GetRoot(), std::nullopt);
    if (page)
        page->pages->System = true;
    return page;
}

// Loads the user's copy of a built-in page. A damaged copy is moved aside, and the built-in page is loaded instead. A
// copy from a newer version of the program is left for that version.
Result<LoadedPage> LoadSystemPage(cstr name)
{
    if (!IsPlainFileName(name))
        return Error{IDS_PAGE_PATH, name};
    const std::optional<CString> text = velRcLoadFile(name);
    if (!text)
        return Error{IDS_NO_SUCH_SYSTEM_FILE, name};
    Result<LoadedPage> copy = ParseSystemPage(*text);
    // A copy that can be read only in part counts as damaged here and gives way to the built-in
    // page.
    if (copy && !copy->isPartial)
        return copy;

    // If there is no built-in page of this name, the empty text fails to parse. That error is
    // returned, and the user's copy stays where it is.
    Result<LoadedPage> builtIn = ParseSystemPage(velRcLoadSysFile(name).value_or(""));
    if (builtIn) {
        builtIn->notice = Error{IDS_FACTORY_PAGE_SHOWN, name};
        // Set for a copy of a newer version, so that the built-in page is not saved over it. In
        // the other cases the copy is moved aside, and its place is free for a new one.
        builtIn->isPartial = !copy && copy.error().textId == IDS_PAGE_TOO_NEW;
        if (!builtIn->isPartial)
            velRcKeepDamagedFileAside(name);
    }
    return builtIn;
}

std::shared_ptr<CMultiPageData> AsTemplate(const CMultiPageData& pages)
{
    // A clone is reset, so the page that is open keeps its symbols. GetTabs includes the hidden
    // tabs, which are reset as well.
    auto copy = pages.Clone();
    copy->System = true;
    for (const auto& page : copy->pages)
        std::ranges::for_each(page->GetTabs(), &CPaneData::ResetUnpinned);
    return copy;
}

}  // namespace

Result<LoadedPage> ParsePageFile(std::string_view bytes, CarriedLists lists)
{
    CXmlDoc document;
    if (const Result<> parsed = document.LoadStringA(bytes); !parsed)
        return Error{IDS_BAD_XML, parsed.error().detail};
    Result<LoadedPage> page = ReadPageSet(document.GetRoot(), bytes);
    // Waits until ReadPageSet has accepted the page, so a refused file adds no lists. When adding
    // fails, the page is still returned, and a notice that is already there is not replaced.
    if (page && lists == CarriedLists::Join) {
        CCarriedLists carried;
        carried.Gather(document.GetRoot());
        if (const Result<> added = carried.AddToOwn(); !added && !page->notice)
            page->notice = added.error();
    }
    return page;
}

Result<> CheckPageFile(std::string_view bytes)
{
    const Result<LoadedPage> page = ParsePageFile(bytes, CarriedLists::Leave);
    return page ? Result<>() : page.error();
}

Result<LoadedPage> LoadPage(cstr path, CarriedLists lists)
{
    if (const CString name = GetRcFileName(path); !name.empty())
        return LoadSystemPage(name);
    const Result<std::string> bytes = ReadPageBytes(path);
    const bool isFromOutside = !IsInsideFolder(ResolvePath(path), GetConfig().GetUserRoot());
    return bytes ? ParsePageFile(*bytes, isFromOutside ? lists : CarriedLists::Leave) : bytes.error();
}

Result<std::string> FormatPageFile(const CMultiPageData& pages, PageForm form)
{
    const CXmlDoc document("Page");
    pugi::xml_node root = document.GetRoot();
    if (!(form == PageForm::System ? AsTemplate(pages)->Save(root) : pages.Save(root)))
        return Error{IDS_PAGE_NOT_WRITTEN, {}};
    if (form == PageForm::WithLists)
        WriteCarriedLists(pages, root);
    if (form == PageForm::System)
        root.append_attribute("FileDate") = CTime::GetCurrentTime().GetDate();
    // Everything below the root must be in place by now, or the stored sum would not fit. FileDate
    // and CheckSum are attributes of the root and lie outside the sum, so adding CheckSum
    // afterwards does not change it.
    const CString checkSum = ComputePageCheckSum(document.ToFileBytes());
    root.append_attribute("CheckSum") = checkSum.c_str();
    return document.ToFileBytes();
}

Result<> SavePageFile(const Path& file, const CMultiPageData& pages, PageForm form)
{
    const Result<std::string> bytes = FormatPageFile(pages, form);
    // This is the size limit of ReadPageBytes, so no page is written that would be too large to
    // open again. On an error nothing is written, and the old file stays.
    if (bytes && (bytes->size() > MAX_PAGE_FILE_BYTES || CXmlDoc::HasTooManyParts(*bytes)))
        return Error{IDS_PAGE_TOO_LARGE, {}};
    return bytes ? WriteFileAtomically(file, *bytes) : bytes.error();
}

Result<> SaveSystemPageCopy(cstr name, const CMultiPageData& pages)
{
    // Zoom is switched off in a clone, so the open page stays zoomed.
    const auto copy = pages.Clone();
    for (const auto& page : copy->pages)
        page->Zoom = false;
    const CXmlDoc document("Page");
    if (!copy->Save(document.GetRoot()))
        return Error{IDS_PAGE_NOT_WRITTEN, name};
    return velRcSaveSysFile(name, XmlTextOf(document.GetRoot()));
}

CString ComputePageCheckSum(std::string_view xml)
{
    const std::optional<std::string_view> content = BehindStartTag(xml);
    if (!content)
        return {};
    std::uint32_t sum = 0, shift = 0;
    // The sign matters: a byte from 0x80 up is negative and sets all higher bits when it is
    // widened. With an unsigned type, text outside ASCII would get other sums than those already
    // stored in files.
    for (const signed char byte : *content) {
        if (byte == ' ' || byte == '\t' || byte == '\n' || byte == '\r' || byte == '"' || byte == '\'')
            continue;
        // `shift` runs through 0, 8, 16 and 24 and starts again, so the fifth counted byte falls
        // on the first. Skipped characters do not advance it; otherwise a change of spacing would
        // alter the sum.
        sum ^= static_cast<std::uint32_t>(byte) << shift;
        shift = (shift + 8) % 32;
    }
    return fmt::format("{:04x}", sum);
}

std::string FormatLinkFile(const CPageUrl& url)
{
    const CXmlDoc document("Link");
    url.SaveLink(CXmlAttrSet::Create(document.GetRoot(), Access::Write).get());
    return document.ToFileBytes();
}

Result<> SaveLinkFile(const Path& file, const CPageUrl& url)
{
    return WriteFileAtomically(file, FormatLinkFile(url));
}

Result<CString> GetDocOriUrlFromFile(cstr path)
{
    std::error_code noPlainFile;
    // On failure file_size returns the largest possible number, which would look like a huge file.
    // The second test lets that case go on to ReadPageBytes, which reports it.
    if (std::filesystem::file_size(ResolvePath(path), noPlainFile) > mostLinkBytes && !noPlainFile)
        // A file that is too large for a link counts as a page: opening the page reports what is wrong.
        return ComposePageUrl(UrlKind::Page, path);
    const Result<std::string> bytes = ReadPageBytes(path);
    if (!bytes)
        return bytes.error();
    CXmlDoc document;
    if (const Result<> parsed = document.LoadStringA(*bytes); !parsed)
        return Error{IDS_BAD_XML, parsed.error().detail};
    // The name of the root is enough here. Whether the page itself can be read shows when it is
    // opened.
    if (document.GetRootNodeName() == "Page")
        return ComposePageUrl(UrlKind::Page, path);
    if (document.GetRootNodeName() != "Link")
        return Error{IDS_BAD_DOCUMENT, {}};
    CPageUrl url;
    if (!url.LoadLink(CXmlAttrSet::Create(document.GetRoot(), Access::Read).get()))
        return Error{IDS_BAD_LINK, {}};
    return ExpandUrlMacros(url.GetUrl());
}

bool ShowsForeignSite(std::string_view pageBytes)
{
    CXmlDoc document;
    // What cannot be parsed cannot be opened as a page either, so no site would appear.
    if (!document.LoadStringA(pageBytes))
        return false;
    // PageRule has an attribute of the same name, with a list of pages of the content server.
    return std::ranges::any_of(document.GetRoot().select_nodes("//*[name()!='PageRule']/@LinkAddr"),
                               [](const auto& found) { return IsForeignSite(found.attribute().value()); });
}

bool MayOpenByItself(cstr address)
{
    // Text that is not an address is taken as the path of a file. For a link file, the target is
    // judged instead of the link.
    const Result<CString> target = address.empty() || IsUrlText(address) ? address : GetDocOriUrlFromFile(address);
    CPageUrl url;
    // An empty address may open; one that cannot be resolved or parsed may not.
    if (!target || !url.Parse(*target))
        return address.empty();
    if (url.GetKind() == UrlKind::Web)
        return !IsForeignSite(url.GetUrl());
    // Built-in pages and modules pass without a look at their content, and kinds such as External
    // are refused. Pages from files go on to the test below.
    if (url.GetKind() != UrlKind::Page || !GetRcFileName(url.GetPath()).empty())
        return url.GetKind() == UrlKind::Page || url.GetKind() == UrlKind::Module;
    const Result<std::string> bytes = ReadPageBytes(ExpandUrlMacros(url.GetPath()));
    // An unreadable page passes, since it cannot bring up a site.
    return !bytes || !ShowsForeignSite(*bytes);
}
