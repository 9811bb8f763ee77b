#include "pages/config/MenuConfig.h"

#include "app/settings/Config.h"
#include "modules/login/LoginInfo.h"
#include "modules/quotes/QuoteTypes.h"
#include "pages/config/PageNoTable.h"
#include "tests/support/Testing.h"

namespace {

CMenuConfig SampleConfig()
{
    CXmlDoc document;
    REQUIRE(document.LoadString(R"(<Configuration>
      <TopMenu>
        <Menu ID="0" name="first">
          <MenuItem Text="kept" Url="page://a" Code="04"/><MenuItem Text=""/><MenuItem Text="no address" Url="a"/>
          <MenuItem Text="needs a key" Url="page://b;HtmlKey=HK"/>
          <PopupMenu Text="more"><MenuItem Text="inner" Url="page://c;HtmlKey="/></PopupMenu>
        </Menu>
        <Menu ID="2" name="behind a gap"/>
      </TopMenu>
      <SymbolMenu><Menu SymbolType="1"/><Menu SymbolType="1" SubType="2"><MenuItem Text="own" Url="page://d"/></Menu></SymbolMenu>
      <Urls><Item Type="0" Url="page://trend"/><Item Type="82" Url="page://chart"/></Urls>
      <Module>
        <Map ID="1" Name="home" Col="2"><Node Name="n" Url="page://n" Desc="title" Code="7"/><Node Name="no address"/></Map>
        <Map ID="2" Name="no columns"/>
      </Module>
      <DefaultPageMap><ExchID ID="7"><Symbol ST="1" SST="0" MapPage="page://e"/></ExchID></DefaultPageMap>
      <Gold><TopMenu><Menu ID="0" name="golden"/></TopMenu></Gold>
    </Configuration>)"));
    CMenuConfig config;
    config.Load(std::move(document));
    return config;
}

template <class Entries, class Member>
CString Joined(const Entries& entries, Member member)
{
    CString all;
    for (const auto& entry : entries)
        all += entry.*member + "|";
    return all;
}

}  // namespace

TEST_CASE("a default page is for one exchange, type and sub-type")
{
    BaseAttr symbol;
    symbol.type = 1;
    CHECK(SampleConfig().GetDefaultPage(symbol).empty());
    symbol.exchange = 7;
    CHECK(SampleConfig().GetDefaultPage(symbol) == "page://e");
    symbol.subType = 2;
    CHECK(SampleConfig().GetDefaultPage(symbol).empty());
}

TEST_CASE("menus and maps keep what is complete and allowed")
{
    const CMenuConfig config = SampleConfig();
    REQUIRE(config.GetTopMenus().size() == 1);
    const std::vector<MenuEntry>& items = config.GetTopMenus()[0].children;
    CHECK(Joined(items, &MenuEntry::text) == "kept||more|");
    CHECK(items[0].code == 4);
    CHECK(items[2].children.at(0).url == "page://c");

    CHECK(config.GetMap(1)->nodes.size() == 1);
    CHECK_FALSE(config.GetMap(2));
    CHECK(config.GetUrlTitle("page://n?;PG,2330.TW") == "title");
    CHECK(GetPageNoTable().GetEntry(7)->url == "page://n");
}

TEST_CASE("a menu key chooses the user's sections, and is never read as a path")
{
    for (const auto& [key, firstMenu] : {std::pair{"Gold", "golden"}, {"*", "first"}, {"", "first"}}) {
        INFO(key);
        VELSSetUserExtra(fmt::format("<FullMenuKey>{}</FullMenuKey>", key));
        const CMenuConfig config = SampleConfig();
        CHECK(config.GetTopMenus().at(0).text == firstMenu);
        CHECK(config.GetMap(1));
    }
}

TEST_CASE("a symbol's menu starts with its pages, the common ones where its kind has none")
{
    BaseAttr symbol;
    symbol.exchange = Exchange::Taiwan;
    symbol.type = SymbolType::Stock;
    symbol.subType = 2;
    CHECK(Joined(SampleConfig().GetSymbolMenu(symbol), &MenuEntry::url) == "page://trend|page://chart|page://d|");
    symbol.type = SymbolType::Futures;
    CHECK(SampleConfig().GetSymbolMenu(symbol).empty());
}

TEST_CASE("the favourites give a map for each folder")
{
    const CFreshDataFolder data;
    const Path folder = GetConfig().GetFavoriteFolder();
    for (const char* file : {"a/inner.vell", "b/notes.txt", "top.vell"})
        REQUIRE(WriteFileAtomically(folder / file, ""));
    const CMenuConfig config = SampleConfig();
    CHECK(Joined(config.GetMap(MapId::Favorites)->nodes, &CNode::name) == "a|b|top|");
    CHECK(Joined(config.GetMap(*ParseMapUrl(config.GetMap(MapId::Favorites)->nodes[0].url))->nodes, &CNode::name)
          == "inner|");
    CHECK(config.GetMap(MapId::Favorites + 2)->nodes.empty());
}

TEST_CASE("the user's page numbers survive a restart, those of the menus are not stored")
{
    const CFreshDataFolder data;
    CPageNoTable table;
    table.Load(data.GetPath());
    table.SetMenuEntry(4, {"page://menu", ""});
    table.SetUserEntry(500, "page://a\\it's mine.velp");
    REQUIRE(table.Save());

    CPageNoTable again;
    REQUIRE(again.Load(data.GetPath()));
    CHECK(again.GetEntry(500)->title == "it's mine");
    CHECK_FALSE(again.GetEntry(4));
    CHECK(again.FindFreeNumber() == 501);
}

TEST_CASE("an address leads to the companion's page whichever symbol it names")
{
    CPageNoTable table;
    table.SetCompanionPage("page://p\\list?2,G1", "01");
    table.SetCompanionPage("http://host/p.aspx?a=A-TW&b=[PELM.MENUSYMBOL]&c=1;KeloHELP", "02");
    const std::pair<const char*, const char*> cases[] = {{"page://p\\list?2,G1;PageTab,1", "01"},
                                                         {"PAGE://p\\list?2,G1", ""},
                                                         {"page://p\\list?2,G2", ""},
                                                         {"http://other/q?a=A-TW&b=2330.TW&c=1;KeloHELP", "02"},
                                                         {"http://host/p.aspx?a=A-TW&b=2330", ""}};
    for (const auto& [url, page] : cases)
        CHECK_MESSAGE(table.LookupCompanionPage(url) == page, url);
}
