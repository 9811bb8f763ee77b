/*
 * Runs ExportPages and ImportPages against real files in a fresh data folder. The fixture lays out
 * a source folder, a target folder that already has a page of its own, and a place for favourites.
 * A test either exports from the source or forges a package entry by entry, then imports it and
 * compares the files on disk with the expected ones. Several tests of a refused import also check
 * that no new file was left behind.
 */
#include "pages/model/PagePackage.h"

#include "market/testing/TestMarket.h"
#include "modules/lists/SSFile.h"
#include "pages/model/PageFile.h"
#include "tests/support/Testing.h"

namespace fs = std::filesystem;

namespace {

struct Desk {
    Desk()
    {
        REQUIRE(WriteFileAtomically(from / "甲/乙.velp", page));
        REQUIRE(WriteFileAtomically(from / "b.velp", page));
        // The target's b.velp has the same name as the source's but other bytes, so a test can
        // tell a page that was kept from one that was overwritten.
        REQUIRE(WriteFileAtomically(to / "b.velp", "mine"));
    }

    struct Entry {
        CString name;
        std::optional<std::string> bytes{};
        CString link{};
    };
    // Writes a package directly through CSSFile, without ExportPages, so that a test can put in
    // names, links and contents of its own choice. The keys are numbered by position, from 0.
    void Forge(const std::vector<Entry>& entries) const
    {
        CSSFile store;
        store.SetFileCount(static_cast<int>(entries.size()));
        for (int index = 0; const Entry& entry : entries) {
            const auto item = [&](const char* name) { return CSSFile::ItemName("FileContent", name, index); };
            store.Write(item("FileName"), entry.name);
            store.Write(item("ZurFileName"), entry.link);
            // FileExt is 1 for an entry with a link and 0 for a plain page.
            store.WriteInt(item("FileExt"), !entry.link.empty());
            // An entry without bytes gets no FileText key at all, which differs from a page whose
            // text is empty.
            if (entry.bytes)
                store.Write(item("FileText"), *entry.bytes);
            ++index;
        }
        REQUIRE(store.Save(file));
    }
    Result<std::vector<Path>> Import() const { return ImportPages(file, to, links); }
    std::vector<CString> FilesBelow(const Path& folder) const
    {
        std::vector<CString> files;
        for (const auto& entry : fs::recursive_directory_iterator(folder)) {
            if (entry.is_regular_file())
                files.push_back(entry.path().lexically_relative(folder).string());
        }
        // A directory iterator gives no fixed order; sorting makes the result comparable with a
        // literal list.
        std::ranges::sort(files);
        return files;
    }

    // Members are initialised in the order of declaration, so `data` must stand before the paths
    // that are built from it. The constructor's body runs after them and can already use `page`.
    const CFreshDataFolder data;
    const Path from = data.GetPath() / "from", to = data.GetPath() / "to/Page", links = data.GetPath() / "to/Favorite";
    const Path file = data.GetPath() / "a.velo";
    const std::string page = *FormatPageFile(CMultiPageData(), PageForm::Plain);
};

}  // namespace

TEST_CASE_FIXTURE(Desk, "exported pages and folders arrive at their places, and overwrite nothing")
{
    REQUIRE(ExportPages(file, {from / "甲", from / "b.velp"}, from, links));
    // The order counts in this comparison: b(1).velp is expected first, although the folder 甲 was
    // the first entry exported. The page from the folder keeps its subfolder.
    CHECK(*Import() == std::vector{to / "b(1).velp", to / "甲/乙.velp"});
    CHECK(FilesBelow(to) == std::vector<CString>{"b(1).velp", "b.velp", "甲/乙.velp"});
    CHECK(*ReadFile(to / "b.velp") == "mine");
    CHECK(*ReadFile(to / "b(1).velp") == page);
}

TEST_CASE_FIXTURE(Desk, "pages of one name are numbered past what is there")
{
    REQUIRE(WriteFileAtomically(to / "b(2).velp", "mine"));
    // In order: b.velp is taken, so the first page becomes b(1). The second finds b(1) and b(2)
    // taken and becomes b(3). The third asks for b(1) itself, which is taken by now, and becomes
    // b(1)(1). The last becomes b(4).
    Forge({{"b.velp", page}, {"b.velp", page}, {"b(1).velp", page}, {"b.velp", page}});
    REQUIRE(Import());
    CHECK(FilesBelow(to)
          == std::vector<CString>{"b(1)(1).velp", "b(1).velp", "b(2).velp", "b(3).velp", "b(4).velp", "b.velp"});
    CHECK(*ReadFile(to / "b(2).velp") == "mine");
}

TEST_CASE_FIXTURE(Desk, "a package of more pages than anybody has is refused before any is read")
{
    // The number of entries is the reason for the refusal: the test above shows that repeated
    // names alone are accepted.
    Forge(std::vector<Entry>(1001, {"b.velp", page}));
    CHECK_FALSE(Import());
    CHECK(FilesBelow(to) == std::vector<CString>{"b.velp"});
}

TEST_CASE_FIXTURE(Desk, "links in a package become favourites that lead to the page as it is called here")
{
    // The first entry carries a page and a link to it; the page is renamed to b(1).velp on
    // arrival, and the link must follow the new name. The second has no bytes, because its target
    // is a built-in page, whose address must arrive unchanged. The backslash in "sub\b.vell"
    // separates folders.
    Forge({{"b.velp", page, "sub\\b.vell"}, {"[PELM.RCFILE]\\個股分析", std::nullopt, "c.vell"}});
    REQUIRE(Import());
    CHECK(GetDocOriUrlFromFile((links / "sub/b.vell").string()).value_or("").Contains("b(1).velp"));
    CHECK(GetDocOriUrlFromFile((links / "c.vell").string()).value_or("") == "page://[PELM.RCFILE]\\個股分析");
}

TEST_CASE_FIXTURE(Desk, "exported favourites arrive with the user's own pages to which they lead")
{
    // These favourites lie apart from `links`, where the import writes, so what is found there can
    // only have come out of the package.
    const Path favorites = data.GetPath() / "favorites";
    const CPageUrl own(UrlKind::Page, (from / "甲/乙.velp").string()),
        builtIn(UrlKind::Page, "[PELM.RCFILE]\\個股分析"), module(UrlKind::Module, "5", "1001"),
        foreign(UrlKind::Web, "elsewhere.example/a");
    REQUIRE(SaveLinkFile(favorites / "sub/own.vell", own));
    REQUIRE(SaveLinkFile(favorites / "sub/built-in.vell", builtIn));
    REQUIRE(SaveLinkFile(favorites / "module.vell", module));
    // Only the favourites are named as entries; 甲/乙.velp must get into the package through
    // own.vell, which leads to it.
    REQUIRE(ExportPages(file, {favorites}, from, favorites));
    REQUIRE(Import());
    CHECK(*ReadFile(to / "甲/乙.velp") == page);
    const auto targetOf = [&](const char* link) { return GetDocOriUrlFromFile((links / link).string()).value_or(""); };
    CHECK(targetOf("sub/own.vell").Contains((to / "甲/乙.velp").string()));
    CHECK(targetOf("sub/built-in.vell") == builtIn.GetUrl());
    CHECK(targetOf("module.vell") == module.GetUrl());

    // A single link to a web address is enough to make the whole export fail, though the other
    // links were exported just before.
    REQUIRE(SaveLinkFile(favorites / "foreign.vell", foreign));
    CHECK_FALSE(ExportPages(file, {favorites}, from, favorites));
}

TEST_CASE_FIXTURE(Desk, "a package that is not sound in all its parts changes nothing")
{
    // Goes in front of each bad entry, so that an import which wrote pages as it met them would
    // leave sound.velp behind.
    const Entry sound{"sound.velp", page};
    // The cases are, in order: names that lead out of the folder or are absolute, a wrong or
    // missing file name, a page cut in half, an entry with neither page nor link, links to web and
    // server addresses, and link names that leave the folder or have the wrong ending.
    const Entry bad[] = {
        {"../out.velp", page},
        {"..\\out.velp", page},
        {"/tmp/out.velp", page},
        {"C:\\out.velp", page},
        {"a.sh", page},
        {"", page},
        {"cut.velp", page.substr(0, page.size() / 2)},
        {"a.velp"},
        {"http://elsewhere/module", std::nullopt, "a.vell"},
        {"[PELM.HTMLSERVER]@elsewhere.example/a", std::nullopt, "a.vell"},
        {"b.velp", page, "../../a.vell"},
        {"b.velp", page, "a.velp"},
    };
    const std::vector<CString> before = FilesBelow(data.GetPath());
    for (const Entry& entry : bad) {
        Forge({sound, entry});
        CHECK_MESSAGE(!Import(), entry.name);
        // The package itself lies in the data folder and `before` was taken without it, so it has
        // to go before the comparison.
        fs::remove(file);
        CHECK(FilesBelow(data.GetPath()) == before);
    }
}

TEST_CASE_FIXTURE(Desk, "the lists of all pages of a package come in together, or the package is refused")
{
    CTestMarket market;
    const CVELSymbolListMgr& lists = market.m_stocks.GetSymbolListMgr();
    const std::size_t before = lists.GetLists().size();
    // Builds a page with one title, "C", and 60 lists whose IDs contain the page's number, so
    // lists of different pages don't collide.
    const auto pageWithLists = [](int page) {
        CString elements = "<TitleList ID='C' Name='c' Value='1,2'/>";
        for (int list = 0; list < 60; ++list)
            elements += fmt::format("<SymbolList ListID='1,{}-{}|a|2330.TW'/>", page, list);
        return "<Page Version='102' PageNo='1'>" + elements
               + "<Pages Index='0'><Param Size='9,9' Active='0' PaneNo='1'/><Pane Index='0'>"
                 "<Modes Index='0'><Param Rect='1,1,9,9'/></Modes></Pane></Pages></Page>";
    };
    std::vector<Entry> entries;
    for (int page = 0; page < 20; ++page)
        entries.push_back({fmt::format("{}.velp", page), pageWithLists(page)});
    Forge(entries);
    // 20 pages with 60 lists each make 1200 lists. No page exceeds 1000 by itself; the sum does.
    CHECK(Import().error().detail.Contains("1000"));
    CHECK(FilesBelow(to) == std::vector<CString>{"b.velp"});
    CHECK(lists.GetLists().size() == before);
    CHECK_FALSE(market.m_stocks.GetTitleMgr().GetTitle("C"));

    // Pages 0 and 1 bring 60 lists each. The third entry repeats page 0 with the same list IDs and
    // adds none, hence 120.
    Forge({entries[0], entries[1], entries[0]});
    REQUIRE(Import());
    CHECK(lists.GetLists().size() == before + 120);
    CHECK(market.m_stocks.GetTitleMgr().GetTitle("C"));
}

TEST_CASE_FIXTURE(Desk, "a file of another kind is refused as that, also an export of lists")
{
    REQUIRE(WriteFileAtomically(file, "no package"));
    const auto text = Import();
    CSSFile lists;
    lists.SetFileCount(1);
    // This store can be opened and has a file count, but its key is not one of those that Forge
    // writes for pages. The error text must be the same as for plain text.
    lists.Write("FileContentSymbolList_0", "1,A|甲|2330.TW");
    REQUIRE(lists.Save(file));
    const auto otherExport = Import();
    REQUIRE(!text);
    REQUIRE(!otherExport);
    CHECK(otherExport.error().textId == text.error().textId);
}

TEST_CASE_FIXTURE(Desk, "an import that cannot be finished takes back what it has written")
{
    // The file z stands where z/b.velp needs a folder, so the second page can't be written, and
    // a.velp must be gone again afterwards.
    REQUIRE(WriteFileAtomically(to / "z", "a file where a folder is needed"));
    Forge({{"a.velp", page}, {"z/b.velp", page}});
    CHECK_FALSE(Import());
    CHECK(FilesBelow(to) == std::vector<CString>{"b.velp", "z"});
}
