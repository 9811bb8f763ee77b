// An input is a page file, a layout or a link file; behind a zero byte follows an address.
#include "app/UrlMacros.h"
#include "app/settings/AppIni.h"
#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"
#include "pages/model/PageFile.h"
#include "pages/model/PageRules.h"
#include "tests/support/folder/FreshDataFolder.h"

namespace {

void Require(bool holds, std::string_view what)
{
    if (holds)
        return;
    fmt::print(stderr, "Failed: {}\n", what);
    std::abort();
}

void TryGeometry(const CArea& layout)
{
    CArea shown = layout.Scaled({640, 480});
    if (const auto bar = shown.FindBar({320, 240}, 200))
        shown.MoveBar(*bar, 100);
}

// Whatever is accepted can be saved, and what is saved is read back whole.
void TryPage(std::string_view bytes, const CPageUrl& url)
{
    GetAppIni().checkSanity = false;  // or hardly any input would get further
    const Result<LoadedPage> page = ParsePageFile(bytes);
    if (!page)
        return;
    page->pages->ApplyUrlParam(url.GetQuery());
    TryGeometry(page->pages->GetActivePage()->GetLayout());
    CPageRule::ParseAll(page->pages->GetActivePage()->Content);

    const Result<std::string> saved = FormatPageFile(*page->pages->Clone(), PageForm::Plain);
    Require(saved.has_value(), "saving");
    GetAppIni().checkSanity = true;
    const Result<LoadedPage> again = ParsePageFile(*saved);
    Require(again.has_value(),
            again ? "" : fmt::format("{} {}\n{}", again.error().textId, again.error().detail, *saved));
    Require(!again->isPartial && again->pages->GetTabCount() == page->pages->GetTabCount(), "all is read back");
}

void TryLayoutAndLink(std::string_view bytes)
{
    CXmlDoc document;
    const auto root =
        document.LoadStringA(bytes) ? CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Read) : nullptr;
    if (CLayout layout; root && layout.Load(*root))
        TryGeometry(layout);
    if (CPageUrl link; root && link.LoadLink(root.get()))
        ExpandUrlMacros(link.GetUrl());
}

}  // namespace

extern "C" {
extern unsigned char* __afl_area_ptr;
}

// Called by every block of the watched folders: counts the step from the block before in the fuzzer's map.
extern "C" void __sanitizer_cov_trace_pc()
{
    static thread_local std::uint16_t before = 0;
    const auto offset = static_cast<char*>(__builtin_return_address(0)) - reinterpret_cast<char*>(&__afl_area_ptr);
    const auto block = static_cast<std::uint16_t>(static_cast<std::uint64_t>(offset) * 0x9E3779B97F4A7C15 >> 48);
    ++__afl_area_ptr[block ^ before];
    before = block >> 1;
}

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size)
{
    static const CFreshDataFolder folder;
    const std::string_view input(data, size), mark("\0", 1);
    CPageUrl url;
    if (url.Parse(GetSubstringAfter(input, mark))) {
        url.GetModuleType();
        if (!GetRcFileName(url.GetPath()).empty())
            (void)LoadPage(url.GetPath());
    }
    const CString file = GetSubstringBefore(input, mark);
    TryPage(file, url);
    TryLayoutAndLink(file);
    return 0;
}
