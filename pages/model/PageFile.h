// Page files, built-in pages and link files. What is read is untrusted input. A file is replaced only by a complete new
// one.
#pragma once

#include "pages/model/MultiPageData.h"
#include "pages/model/PageUrl.h"

constexpr std::size_t MAX_PAGE_FILE_BYTES = 16 << 20;

struct LoadedPage {
    std::shared_ptr<CMultiPageData> pages;
    std::optional<Error> notice{};  // a problem to tell the user, although the page could be read
    bool isPartial = false;         // parts are missing, so the page must not be saved over its file
};

enum class CarriedLists { Join, Leave };

// Reads a page. With CarriedLists::Join, and if the whole page is sound, the lists in the file are added to the user's
// own.
Result<LoadedPage> ParsePageFile(std::string_view bytes, CarriedLists lists = CarriedLists::Join);

Result<> CheckPageFile(std::string_view bytes);  // tells whether a page can be read; adds no lists

// Loads a page from a file or, for "[PELM.RCFILE]\name", a built-in page. If the user has changed that page, his copy
// is loaded. Lists are added to the user's own only from files outside the user folders: a file inside may belong to
// another user.
Result<LoadedPage> LoadPage(cstr path, CarriedLists lists = CarriedLists::Join);

enum class PageForm {
    Plain,
    WithLists,  // with the watch lists and column sets that the page shows
    System,     // for a built-in page: without fonts, symbols and lists, unless its author has chosen to save them
};
Result<std::string> FormatPageFile(const CMultiPageData& pages, PageForm form);
Result<> SavePageFile(const Path& file, const CMultiPageData& pages, PageForm form = PageForm::WithLists);
Result<> SaveSystemPageCopy(cstr name, const CMultiPageData& pages);

// Returns the checksum of everything behind the start tag of the root element. White space and quotes do not count.
CString ComputePageCheckSum(std::string_view xml);

std::string FormatLinkFile(const CPageUrl& url);
Result<> SaveLinkFile(const Path& file, const CPageUrl& url);

// Returns the address of a page file, or the address that a link file holds.
Result<CString> GetDocOriUrlFromFile(cstr path);

// True for a page file with a pane that shows a web page of a foreign site.
bool ShowsForeignSite(std::string_view pageBytes);

// MayOpenByItself: false for an address at which a foreign site would appear. Addresses that may come from somebody
// else, such as those in imported settings, must not open such a site without a click.
bool MayOpenByItself(cstr address);
