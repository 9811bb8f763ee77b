// Page files, built-in pages and link files. All of them are outside input; all writing is atomic.
#pragma once

#include "pages/model/MultiPageData.h"
#include "pages/model/PageUrl.h"

constexpr std::size_t MAX_PAGE_FILE_BYTES = 16 << 20;

struct LoadedPage {
    std::shared_ptr<CMultiPageData> pages;
    std::optional<Error> notice{};  // something that the user should hear of though the page was read
    bool isPartial = false;         // the page must not be saved over its source
};

enum class CarriedLists { Join, Leave };

// A file's bytes. Lists that it carries join the user's once all of it has proved sound.
Result<LoadedPage> ParsePageFile(std::string_view bytes, CarriedLists lists = CarriedLists::Join);

Result<> CheckPageFile(std::string_view bytes);  // whether it could be opened; nothing joins anything

// `path` is that of a page address: a file, or "[PELM.RCFILE]\name" for the user's copy of a built-in page, else the
// built-in one. Pages that are kept here bring no lists: they may be another user's.
Result<LoadedPage> LoadPage(cstr path, CarriedLists lists = CarriedLists::Join);

enum class PageForm {
    Plain,
    WithLists,  // the user's lists and column sets go along
    System,     // a template: only pinned fonts and symbols stay
};
Result<std::string> FormatPageFile(const CMultiPageData& pages, PageForm form);
Result<> SavePageFile(const Path& file, const CMultiPageData& pages, PageForm form = PageForm::WithLists);
Result<> SaveSystemPageCopy(cstr name, const CMultiPageData& pages);

// The checksum of what follows the start tag of the root; blanks and quotes do not count.
CString ComputePageCheckSum(std::string_view xml);

std::string FormatLinkFile(const CPageUrl& url);
Result<> SaveLinkFile(const Path& file, const CPageUrl& url);

// The address that a page file has, or that a link file holds.
Result<CString> GetDocOriUrlFromFile(cstr path);
