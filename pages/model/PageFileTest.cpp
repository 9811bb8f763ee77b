/*
 * Tests page files from text to page set and back, mostly by changing one detail of `twoPages` and
 * comparing the outcome. With makes the change, ParsePageFile reads the result, and Rewritten
 * saves it again, so a round trip can be checked as plain text. Tests that need symbols or lists
 * create a CTestMarket, and others a CFreshDataFolder, before they read anything. Further tests
 * cover addresses, the built-in pages that the menus name, damaged copies of them, layouts, links
 * and warrant rules.
 */
#include "pages/model/PageFile.h"

#include "market/testing/TestMarket.h"
#include "modules/lists/RcFile.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/xml/XmlDoc.h"
#include "pages/model/PageErrors.h"
#include "pages/model/PageRules.h"
#include "panekit/framework/PaneWnd.h"
#include "platform/resources/Resources.h"
#include "tests/support/Testing.h"

namespace {

// Gives PaneMode::Tick a small data class whose symbol and list can be set in the text of a page.
class CListModeData : public CModeDataOf<CListModeData, PaneMode::Tick, CSymbolModeData> {
public:
    static const SettingsTable<CListModeData> s_settings;
};

const SettingsTable<CListModeData> CListModeData::s_settings{{"SymbolID", &CListModeData::m_symbolID},
                                                             {"WatchListID", &CListModeData::m_listID}};

// Stands below s_settings on purpose: objects in one source file are constructed in the order of
// their definitions, so the table exists by then.
const WindowType<CListModeData, CPaneWnd> windowType(36005);

// Version 102 is old enough to need no checksum.
const CString twoPages = R"(<Page Version="102" PageNo="2" Active="1">
 <Pages Index="0"><Param Size="1000,1000" Active="0" PaneNo="1" Name="一"/>
  <Pane Index="0" ModeNo="2" Active="0" AssignTab="1">
   <Modes Index="0"><Param Rect="1,1,999,999" Mode="1" SyncID="0"/><Mode Index="1" SymbolID="2330.TW"/></Modes>
   <Modes Index="1"><Param Rect="1,1,999,999" Mode="6" SyncID="0"/><Mode Index="6" Strikes="12"><Leg/></Mode></Modes>
  </Pane></Pages>
 <Pages Index="1"><Param Size="100,100" Active="0" PaneNo="1" Inherit="1" Name="二"/>
  <Pane Index="0"><Param Rect="1,1,99,99" Mode="1"/><Mode Index="1" SymbolID="2317.TW"/></Pane></Pages>
</Page>)";

CString With(CString text, cstr part, cstr other)
{
    // Replaces every occurrence, and fails when there is none. Otherwise a test could pass on an
    // unchanged text after somebody has edited `twoPages`.
    REQUIRE(text.Replace(part, other) > 0);
    return text;
}

// Fills each page with as many tabs as a pane may have, so the number of pages alone decides
// whether the limit for all tabs is passed.
CString FullPages(int count)
{
    CString tabs, pages;
    for (int tab = 0; tab < CMultiPaneDataSet::MAX_TABS; ++tab)
        tabs += fmt::format("<Modes Index='{}'><Param Rect='1,1,99,99'/></Modes>", tab);
    for (int page = 0; page < count; ++page)
        pages += fmt::format("<Pages Index='{}'><Param Size='100,100' Active='0' PaneNo='1'/><Pane Index='0'>{}</Pane>"
                             "</Pages>",
                             page, tabs);
    return fmt::format("<Page Version='102' PageNo='{}'>{}</Page>", count, pages);
}

CString Rewritten(cstr file)
{
    // Dereferences both results without a test, so `file` must be readable. Lists in the file are
    // added to the user's own, as this is the default.
    return *FormatPageFile(*ParsePageFile(file)->pages, PageForm::WithLists);
}

CString SymbolOf(const CMultiPageData& pages, int page)
{
    CString id;
    // Reads the first tab even when another one is in front.
    pages.GetPage(page)->GetPane(0)->GetTab(0)->GetActiveModeData()->GetSymbol(id);
    return id;
}

}  // namespace

TEST_CASE("an address is split at its first marks")
{
    CPageUrl url;
    // The first "?" ends the path, and the second one belongs to the query.
    REQUIRE(url.Parse("OHTTP/help://a/b?c?d"));
    CHECK(std::tuple(url.GetKind(), url.GetPath(), url.GetQuery()) == std::tuple(UrlKind::External, "a/b", "c?d"));
    for (const char* text : {"://x", "ftp://x", "page:/x", ""})
        CHECK_FALSE(url.Parse(text));
    // The failed calls above have left the earlier address untouched.
    CHECK(url.GetPath() == "a/b");
    // A sign, a trailing letter, an empty text and a number too large for an int are all refused
    // as module types.
    for (const char* path : {"-3", "7a", "", "99999999999"})
        CHECK_FALSE(CPageUrl(UrlKind::Module, path).GetModuleType());
    CHECK(CPageUrl(UrlKind::Page, "a", "Q") == CPageUrl(UrlKind::Page, "A", "q"));
    // An address without content equals nothing, not even another empty one.
    CHECK(CPageUrl() != CPageUrl());
}

TEST_CASE("the checksum covers what follows the root's start tag, but no blanks or quotes")
{
    CHECK(ComputePageCheckSum("<P>abc") == "636261");
    // The quoted ">" does not end the tag, and the letters a to e remain. The fifth one returns to
    // shift 0, so the lowest byte is 0x61 ^ 0x65 = 0x04.
    CHECK(ComputePageCheckSum("<?xml ?><P a='>'>a 'b'\n\"cde\"") == "64636204");
    // As a signed byte, 0xA4 widens to 0xFFFFFFA4. XOR with 0xFFFFA400, the same value shifted by
    // 8, clears the upper half and leaves 0x5BA4.
    CHECK(ComputePageCheckSum("<P>\xA4\xA4") == "5ba4");
    // The tag is complete and nothing follows it, so the sum is zero with four digits. Only an
    // unfinished tag gives an empty text.
    CHECK(ComputePageCheckSum("<P/>") == "0000");
}

TEST_CASE("a saved page is read back the same, also when it was reformatted")
{
    CFreshDataFolder folder;
    // The ampersand must be escaped again on writing, and the emoji takes four bytes in UTF-8.
    const CString saved = Rewritten(With(twoPages, "二", "二 &amp; 😀"));
    CHECK(Rewritten(saved) == saved);
    // Other quotes do not alter the sum, but the longer form of Leg does. The file is accepted
    // because HasRightCheckSum writes the XML anew and compares again.
    CHECK(Rewritten(With(With(saved, "\"", "'"), "<Leg />", "<Leg></Leg>")) == saved);
    const auto pages = ParsePageFile(saved)->pages;
    CHECK(pages->GetActivePage()->Name == "二 & 😀");
    CHECK(SymbolOf(*pages, 1) == "2317.TW");
}

TEST_CASE("a bad file is refused with its reason")
{
    CFreshDataFolder folder;
    // Version 103 fails because `twoPages` has no CheckSum, and the next case because one digit
    // differs from what was summed. The last two changes hit both pages, so no usable page is left
    // and the whole file is refused.
    const std::pair<CString, UINT> cases[] = {
        {"", IDS_BAD_XML},
        {twoPages.Left(300), IDS_BAD_XML},
        {"<Link Version='110'/>", IDS_BAD_PAGE},
        {With(twoPages, "102", "99"), IDS_BAD_PAGE},
        {With(twoPages, "102", "118"), IDS_PAGE_TOO_NEW},
        {With(twoPages, "102", "103"), IDS_PAGE_CHECKSUM},
        {With(Rewritten(twoPages), "2330", "2331"), IDS_PAGE_CHECKSUM},
        {With(twoPages, "PageNo=\"2\"", "PageNo=\"2000000000\""), IDS_PAGE_TOO_LARGE},
        {FullPages(CMultiPageData::MAX_PAGES), IDS_PAGE_TOO_LARGE},
        {With(twoPages, "PaneNo=\"1\"", "PaneNo=\"33\""), IDS_BAD_PAGE},
        {With(twoPages, "Rect=\"1,1,", "Rect=\"-5,1,"), IDS_BAD_PAGE},
    };
    for (const auto& [file, reason] : cases) {
        INFO(file);
        const Result<LoadedPage> page = ParsePageFile(file);
        REQUIRE_FALSE(page);
        CHECK(page.error().textId == reason);
    }
    // This number of full pages just reaches the limit for tabs and is still accepted.
    CHECK(ParsePageFile(FullPages(CMultiPageData::MAX_TABS / CMultiPaneDataSet::MAX_TABS)));

    const CString large = (DataFolder() / "large.velp").string();
    REQUIRE(WriteFileAtomically(large.c_str(), std::string(MAX_PAGE_FILE_BYTES + 1, ' ')));
    // The path with ".." needs no file on the disk, since it is refused before the disk is asked.
    // Behind the macro for built-in pages, anything but a plain name is refused in the same way.
    const std::pair<CString, UINT> paths[] = {
        {large, IDS_PAGE_TOO_LARGE},
        {"/dev/zero", IDS_PAGE_UNREADABLE},
        {"pages\\..\\..\\x.velp", IDS_PAGE_PATH},
        {"[PELM.RCFILE]\\..\\SysParam.xml", IDS_PAGE_PATH},
        {"[PELM.RCFILE]\\/etc/passwd", IDS_PAGE_PATH},
        {"[PELM.RCFILE]\\none", IDS_NO_SUCH_SYSTEM_FILE},
    };
    for (const auto& [path, reason] : paths) {
        INFO(path);
        CHECK(LoadPage(path).error().textId == reason);
    }
}

TEST_CASE("of a damaged file the sound parts are read, and it is marked")
{
    CFreshDataFolder folder;
    // The unchanged text has two tabs on the first page and one on the second. An empty Size loses
    // the first page and leaves 1; a tab without Rect and Mode leaves 2. A PageNo of 3 announces a
    // page that is missing, so all 3 tabs remain, while a PageNo of 1 leaves out the second page.
    const std::pair<CString, int> cases[] = {
        {With(twoPages, "Size=\"1000,1000\"", "Size=\"0,0\""), 1},
        {With(twoPages, "Rect=\"1,1,999,999\" Mode=\"6\"", ""), 2},
        {With(twoPages, "PageNo=\"2\"", "PageNo=\"3\""), 3},
        {With(twoPages, "PageNo=\"2\"", "PageNo=\"1\""), 2},
    };
    for (const auto& [file, tabsLeft] : cases) {
        INFO(file);
        const Result<LoadedPage> page = ParsePageFile(file);
        REQUIRE(page);
        CHECK(page->isPartial);
        CHECK(page->notice->textId == IDS_PAGE_READ_IN_PART);
        CHECK(page->pages->GetTabCount() == tabsLeft);
    }
}

TEST_CASE("window types, attributes and elements of later versions are written back")
{
    CFreshDataFolder folder;
    // Changes both the Mode of the second tab and the Index of its data, so the two still belong
    // together under an unknown type.
    CString file = With(twoPages, "\"6\"", "\"25\"");
    const CString elements[] = {"<Page ",
                                "<Pages Index=\"0\"",
                                "<Param Size=\"1000,1000\"",
                                "<Pane Index=\"0\" ModeNo=\"2\"",
                                "<Modes Index=\"0\"",
                                "<Param Rect=\"1,1,99,99\"",
                                "SymbolID=\"2330.TW\""};
    // Each level of the file gets its own number, so a failed check below tells which level has
    // lost its attribute.
    for (int number = 0; cstr element : elements)
        file = With(file, element, fmt::format("{} Later=\"{}\" ", element, number++));
    file = With(file, "</Page>", "<Clock Zone=\"8\" 시계=\"1\"/></Page>");
    // The two kinds of unknown parts share one notice: the window type inside a pane and the
    // element below the root.
    CHECK(ParsePageFile(file)->notice->detail == "Mode 25, Clock");

    // Saved twice, since a part that survives the first round must also be recognised as unknown
    // when it is read again.
    const CString saved = Rewritten(Rewritten(file));
    for (std::size_t number = 0; number < std::size(elements); ++number)
        CHECK_MESSAGE(saved.Contains(fmt::format("Later=\"{}\"", number)), number);
    for (const char* part : {"Mode=\"25\"", "Strikes=\"12\"", "<Leg", "<Clock Zone=\"8\" 시계"})
        CHECK_MESSAGE(saved.Contains(part), part);
}

TEST_CASE("a page brings the user's lists along, unless it is refused")
{
    CTestMarket market;
    CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
    const std::vector<CSymbolList> before = lists.GetLists();
    lists.AddSymbolList("ID_7", "航運", "2603.TW,2609.TW");
    // Has to happen while ID_7 exists, because the symbols of the list are written into the file
    // from the user's lists.
    const CString saved = Rewritten(With(twoPages, "SymbolID=\"2317.TW\"", "WatchListID=\"1,ID_7\""));
    // Removes ID_7 again, so that it can only come back from the file.
    lists.SetLists(before, FIRST_SYSTEM_LIST_ID);

    CHECK_FALSE(ParsePageFile(With(saved, "2330", "2331")));
    CHECK_FALSE(lists.FindList("ID_7"));
    // With Leave the list is not added to the user's own, but the page carries it along and can
    // still write its symbols when it is saved.
    const LoadedPage withoutList = *ParsePageFile(saved, CarriedLists::Leave);
    CHECK(CString(*FormatPageFile(*withoutList.pages, PageForm::WithLists)).Contains("2603.TW,2609.TW"));
    CHECK(ParsePageFile(saved));
    CHECK(lists.GetSymbolListIDs("ID_7") == "2603.TW,2609.TW");
}

TEST_CASE("the query of an address chooses page, tab and symbol")
{
    CTestMarket market;
    // The page opens on page 1 with 2317.TW, and the pane whose tab can be chosen is on page 0. So
    // PaneTab,1 leads to page 0, and numbers without a page or tab change nothing. A symbol at the
    // start goes before the one behind PG, and PG has no effect on the symbol once PageTab is
    // given.
    const struct {
        const char* query;
        int page, tab;
        const char* symbol;
    } cases[] = {
        {"", 1, 0, "2317.TW"},
        {"2412.TW", 1, 0, "2412.TW"},
        {"2412.TW;PaneTab,1", 0, 1, "2412.TW"},
        {";PageTab,9;PaneTab,9", 1, 0, "2317.TW"},
        {";PG,1504.TW|1,KeloSYSLIST1", 1, 0, "1504.TW"},
        {"2412.TW;PG,1504.TW", 1, 0, "2412.TW"},
        {";PageTab,0;PG,1504.TW", 0, 0, "2330.TW"},
        {"1,KeloSYSLIST3", 1, 0, "TWD.FX"},
    };
    // The pages are read anew for each case, because ApplyUrlParam changes them.
    for (const auto& c : cases) {
        INFO(CString(c.query));
        const auto pages = ParsePageFile(twoPages)->pages;
        pages->ApplyUrlParam(c.query);
        CHECK(pages->Active == c.page);
        CHECK(pages->GetPage(0)->GetAssignedTab() == c.tab);
        CHECK(SymbolOf(*pages, c.page) == c.symbol);
    }
}

TEST_CASE("the address of a page names the lists that it shows, but not hundreds of symbols")
{
    CTestMarket market;
    for (const int symbols : {2, 10000}) {
        CString list = "5,1504.TW";
        // Starts at 1, as the list already has its first symbol. For 2 the result is
        // "5,1504.TW,2330.TW".
        for (int symbol = 1; symbol < symbols; ++symbol)
            list += ",2330.TW";
        const CString file = With(twoPages, R"(SymbolID="2317.TW")", "SymbolID='2317.TW' WatchListID='" + list + "'");
        const CString address = ParsePageFile(file)->pages->GetShownTabs();
        CHECK(address.Contains("2317.TW|"));
        // The short list is named with its symbols. The long one is left out, while the symbol of
        // the pane stays in the address.
        CHECK(address.Contains("1504.TW") == (symbols == 2));
        CHECK(address.size() < 200);
    }
}

TEST_CASE("a page can be saved whatever place a damaged file gives to a hidden tab")
{
    CTestMarket market;
    // The second tab gets a right edge of 0, left of its left edge. LoadPanes replaces this with
    // the rectangle of the front tab. Without that, PaneTab,1 would bring the bad rectangle to the
    // front, and Save would fail on an invalid layout.
    const auto pages = ParsePageFile(With(twoPages, R"(1,1,999,999" Mode="6")", R"(1,1,0,999" Mode="6")"))->pages;
    pages->ApplyUrlParam("2412.TW;PaneTab,1");
    CHECK(FormatPageFile(*pages, PageForm::Plain));
}

TEST_CASE("every page that the menus name is built in, whole, and shows lists that exist")
{
    CTestMarket market;
    CXmlDoc menus;
    REQUIRE(menus.LoadString(LoadRawResource("PELMKORVAN.XML")));
    const auto links = menus.GetRoot().select_nodes("(TopMenu|Urls|BOOKMARK|Module/Map[@ID=1700])//@Url");
    // Without this, a changed menu file could leave the loop with nothing to do, and the test
    // would pass.
    REQUIRE_FALSE(links.empty());
    for (const pugi::xpath_node& link : links) {
        CPageUrl url;
        if (!url.Parse(link.attribute().value()) || url.GetKind() != UrlKind::Page)
            continue;
        INFO(url.GetUrl());
        const Result<LoadedPage> page = LoadPage(url.GetPath());
        REQUIRE(page);
        // A notice would mean lost or unknown parts, or that the factory page had to step in.
        CHECK_FALSE(page->notice);

        CXmlDoc text;
        // The page is written out again, so that one search finds the lists and symbols of all its
        // tabs, hidden ones included.
        REQUIRE(text.LoadStringA(*FormatPageFile(*page->pages, PageForm::Plain)));
        for (const pugi::xpath_node& named : text.GetRoot().select_nodes("//@ListID|//@WatchListID")) {
            CListID list;
            REQUIRE(list.FromString(named.attribute().value()));
            // Each list ID must be readable, but only groups are looked up by their number.
            if (list.IsGroup())
                CHECK(GetStockMgr()->GetSymbolListMgr().FindGroup(GroupClassOf(list.GetType()), list.GetID()));
        }
        for (const pugi::xpath_node& symbol : text.GetRoot().select_nodes("//@SymbolID[. != '']"))
            CHECK_MESSAGE(GetStockMgr()->GetSymbolTableMgr().LookUpSymbol(symbol.attribute().value()),
                          symbol.attribute().value());
    }
}

TEST_CASE("a damaged copy of a built-in page gives way, and is kept aside; one of a newer version stays")
{
    CTestMarket market;
    // The first copy is broken XML, the second a valid root whose version is higher than this
    // program can read.
    for (const auto& [copy, isKept] : {std::pair{"<Page", false}, {"<Page Version='200'/>", true}}) {
        REQUIRE(velRcSaveSysFile("個股分析", copy));
        const Result<LoadedPage> page = LoadPage("[PELM.RCFILE]\\個股分析");
        REQUIRE(page);
        CHECK(page->notice->textId == IDS_FACTORY_PAGE_SHOWN);
        CHECK(page->isPartial == isKept);
        CHECK(velRcLoadRWFile("個股分析").has_value() == isKept);
        // The copy is found unchanged in both cases: under its own name if it was left in place,
        // otherwise under the name with ".damaged".
        CHECK(velRcLoadRWFile(isKept ? "個股分析" : "個股分析.damaged") == copy);
    }
}

TEST_CASE("layouts and links come back from their files")
{
    CFreshDataFolder folder;
    constexpr UINT firstLayoutName = 47302, lastLayoutName = 47320;
    for (UINT id = firstLayoutName; id <= lastLayoutName; ++id) {
        const Result<CLayout> layout = LoadLayoutFromRcFile(LoadString(id));
        REQUIRE(layout);
        // The number in the layout's name has to be its number of panes.
        CHECK(layout->GetPaneCount() == ToInt(LoadString(id)));
        REQUIRE(SaveLayoutFile(DataFolder() / "a.vels", *layout));
        CHECK(*LoadLayoutFile(DataFolder() / "a.vels") == *layout);
    }
    // The root of a layout file is neither Page nor Link, so it is no document that an address can
    // open.
    CHECK(GetDocOriUrlFromFile((DataFolder() / "a.vels").string()).error().textId == IDS_BAD_DOCUMENT);

    const CPageUrl url(UrlKind::Page, (DataFolder() / "User" / "頁.velp").string(), "2330.TW");
    REQUIRE(SaveLinkFile(DataFolder() / "a.vell", url));
    // The link gives back the whole address with its query. The page it names does not exist here,
    // and need not.
    CHECK(*GetDocOriUrlFromFile((DataFolder() / "a.vell").string()) == url.GetUrl());
}

TEST_CASE("only warrant pages have rules")
{
    // The part "Other" and the empty last one give no rule, while Warrant_HK counts as a warrant
    // page. The numbers behind the dashes fill a rule from the left, and -1 marks the places
    // without one.
    CHECK(CPageRule::ParseAll("Warrant:Search-0,Warrant-1,Stock-2;Other:x-3;Warrant_HK:a-4;Warrant:")
          == std::vector<CPageRule>{{0, 1, 2}, {4, -1, -1}});
}
