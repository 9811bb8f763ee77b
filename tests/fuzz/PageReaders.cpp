/*
 * Gives fuzz input to the readers of pages, layouts, links, addresses, menus, drawings and split
 * pages. The functions go on working with what was accepted, for instance by scaling a layout or
 * expanding macros, since a fault may show only there. Pages, drawings and split pages are also
 * written and read again, and Require aborts if the compared parts differ. TryPage switches the
 * global checkSanity setting, which outlasts the call.
 */
#include "app/UrlMacros.h"
#include "app/settings/AppIni.h"
#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"
#include "pages/config/MenuConfig.h"
#include "pages/model/PageFile.h"
#include "pages/model/PageRules.h"
#include "panekit/tools/drawings/DrawingStore.h"
#include "panes/splitpage/SplitSettings.h"
#include "platform/resources/Resources.h"
#include "tests/fuzz/Readers.h"

namespace {

void TryGeometry(const CArea& layout)
{
    // Works on a scaled copy, so the page that TryPage saves later keeps its layout. The point is
    // the middle of the area: 640 / 2 and 480 / 2.
    CArea shown = layout.Scaled({640, 480});
    if (const auto bar = shown.FindBar({320, 240}, 200))
        shown.MoveBar(*bar, 100);
}

// Checks that a page file that is accepted can be saved, and is read back whole. The input is the file, a zero byte,
// and the address with which the page is opened.
void TryPage(cstr bytes)
{
    // The length is given because a view made from the literal alone would end at the zero byte
    // and be empty.
    const std::string_view mark("\0", 1);
    CPageUrl url;
    url.Parse(GetSubstringAfter(bytes, mark));
    GetAppIni().checkSanity = false;  // the checksum would refuse nearly every input
    const Result<LoadedPage> page = ParsePageFile(GetSubstringBefore(bytes, mark));
    if (!page)
        return;
    // Applied before saving, so the page that must come back is the one the address has changed.
    page->pages->ApplyUrlParam(url.GetQuery());
    TryGeometry(page->pages->GetActivePage()->GetLayout());
    CPageRule::ParseAll(page->pages->GetActivePage()->Content);

    // Saving a clone brings cloning into the check: a tab lost there shows in the count below.
    const Result<std::string> saved = FormatPageFile(*page->pages->Clone(), PageForm::Plain);
    Require(saved.has_value(), "saving");
    // The program's own output has to pass the check that was off for the input. The setting stays
    // on until the next page input, but a refused page leaves it off.
    GetAppIni().checkSanity = true;
    const Result<LoadedPage> again = ParsePageFile(*saved);
    // The text is built before Require runs, so error() may be asked for only when reading has
    // failed.
    Require(again.has_value(),
            again ? "" : fmt::format("{} {}\n{}", again.error().textId, again.error().detail, *saved));
    Require(!again->isPartial && again->pages->GetTabCount() == page->pages->GetTabCount(), "all is read back");
}

void TryLayoutAndLink(cstr bytes)
{
    CXmlDoc document;
    // Text that is no XML gives a null root, and both attempts below are skipped.
    const auto root =
        document.LoadStringA(bytes) ? CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Read) : nullptr;
    if (CLayout layout; root && layout.Load(*root))
        TryGeometry(layout);
    if (CPageUrl link; root && link.LoadLink(root.get()))
        ExpandUrlMacros(link.GetUrl());
}

void TryAddress(cstr text)
{
    CPageUrl url;
    if (!url.Parse(text))
        return;
    url.GetModuleType();
    CMultiPageData().ApplyUrlParam(url.GetQuery());
    ExpandUrlMacros(MacroizeUrl(url.GetUrl()), "2330.TW");
    // A path without a resource file name is not loaded.
    if (!GetRcFileName(url.GetPath()).empty())
        (void)LoadPage(url.GetPath());
}

void TryMenus(cstr bytes)
{
    CXmlDoc document;
    if (!document.LoadStringA(bytes))
        return;
    CMenuConfig config;
    // The document is moved into the configuration and must not be used afterwards.
    config.Load(std::move(document));
    config.GetWebWorkspaces();
    config.GetHomeUrl();
    config.GetUrlTitle("page://[PELM.RCFILE]\\個股分析");
    config.GetTickModeList(1, 1);
    for (int id = 0; id < 4; ++id) {
        config.GetMap(id);
        config.CollectReportIds(id);
    }
}

void TryDrawings(cstr store)
{
    const auto drawings = CDrawingStore::ParseDrawingSection("2330.TW", store);
    // The section is replaced within the whole input, so other sections stay around it when it is
    // read back. Only the number of drawings is compared.
    const CString saved = CDrawingStore::ReplaceDrawingSection("2330.TW", store, CDrawingStore::JoinDrawings(drawings));
    Require(CDrawingStore::ParseDrawingSection("2330.TW", saved).size() == drawings.size(), "all drawings come back");
}

void TrySplitPage(cstr text)
{
    const CSplitSettings settings = CSplitSettings::Parse(text);
    settings.BuildPage(nullptr);
    Require(CSplitSettings::Parse(settings.Format()).symbolCount == settings.symbolCount, "the split page comes back");
}

std::string BuiltIn(const char* name)
{
    return std::string(LoadRawResource(std::string("pages/") + name));
}

}  // namespace

std::vector<Reader> PageReaders()
{
    const std::string address = "page://[PELM.RCFILE]\\x?2330.TW|1,A;PageTab,1;PaneTab,1;PG,2317.TW";
    // The first page sample has a zero byte and an address behind the file, the second has
    // neither.
    return {
        {"page", TryPage, BuiltIn("個股分析.velp") + std::string(1, '\0') + address},
        {"page", TryPage, BuiltIn("權證報價.velp")},
        {"layout", TryLayoutAndLink, BuiltIn("3_4.vels")},
        {"link", TryLayoutAndLink, "<Link Version=\"100\"><Param Url=\"module://5?[PELM.USER]\"/></Link>"},
        {"address", TryAddress, address},
        {"menus", TryMenus, std::string(LoadRawResource("PELMKORVAN.XML"))},
        {"drawings", TryDrawings,
         "[2330.TW]11:K:0:0:20250303#0#940.5#12;20250304#90000#1#13;0#0#0#0:-1:0#1#255#255|"
         "20:K:0:1:20250303#0#940#1;0#0#0;0#0#0:-1:1?1?255?pXi6og==?12"},
        {"split page", TrySplitPage, CSplitSettings().Format()},
    };
}
