/*
 * Pins down the rules by which a main frame reads typed text and links, opens commands, builds
 * menus, begins a user's settings and picks a monitor. Each test calls the rule directly with
 * small literal inputs, without making a frame window. The menu and settings tests first set up a
 * test market or a fresh data folder, which must exist before the code that they check runs.
 */
#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "frame/main/CommandGate.h"
#include "frame/main/DeskFile.h"
#include "frame/main/MenuBuilder.h"
#include "frame/main/Monitor.h"
#include "frame/main/TypedText.h"
#include "market/testing/TestMarket.h"
#include "pages/config/PageNoTable.h"
#include "platform/settings/RegConfig.h"
#include "tests/support/Testing.h"

TEST_CASE("a typed text is a page number, a command or a symbol")
{
    using enum TypedText::Kind;
    // Blanks around the text are dropped and full-width digits become plain ones. A leading dot
    // stays before digits but goes before letters. With keyboard 1, "*12" is a symbol, while "/1"
    // is still a command.
    struct {
        const char* typed;
        int keyboard;
        TypedText meaning;
    } cases[] = {
        {" 4 ", 0, {PageNumber, "4"}},       {"1234", 0, {Symbol, "1234"}},    {".2330", 0, {Symbol, ".2330"}},
        {".ab", 0, {Symbol, "ab"}},          {"*12", 0, {PaneCommand, "*12"}}, {"*12", 1, {Symbol, "*12"}},
        {"/1", 1, {WorkspaceCommand, "/1"}}, {"*", 0, {Symbol, "*"}},          {"２０", 0, {PageNumber, "20"}},
    };
    for (const auto& c : cases) {
        INFO(c.typed);
        CHECK(ClassifyTypedText(c.typed, c.keyboard) == c.meaning);
    }
}

TEST_CASE("a link names its kind in the second piece that is not empty")
{
    using enum LinkCommand::Kind;
    CHECK(ParseLinkCommand("go,TICK,2330,") == LinkCommand{Trend, "2330"});
    CHECK(ParseLinkCommand("go,k,2330.TW,extra") == LinkCommand{Technical, "2330.TW"});
    // Empty pieces are skipped, so "baseinfo" counts as the second piece here, and 1101 as the
    // symbol after it.
    CHECK(ParseLinkCommand("x,,,baseinfo,1101") == LinkCommand{BaseInfo, "1101"});
    // A known kind without a symbol gives no command, and neither does an unknown kind.
    CHECK_FALSE(ParseLinkCommand("go,Tick"));
    CHECK_FALSE(ParseLinkCommand("go,kline,2330"));
}

TEST_CASE("without a login or without exchanges only the ways in and out are open")
{
    using namespace FrameCommand;
    for (const UserAccess access : {UserAccess::LoggedOut, UserAccess::NoExchanges}) {
        CHECK_FALSE(PassesCommandGate(NewPage, access));
        CHECK(PassesCommandGate(Exit, access));
        CHECK(PassesCommandGate(FirstGeneral, access) == (access == UserAccess::NoExchanges));
        // Unequal results mean that exactly one of the two commands is open in each state.
        CHECK(PassesCommandGate(ManagerCommand::LogIn, access) != PassesCommandGate(ManagerCommand::LogOut, access));
    }
}

TEST_CASE("a configured menu holds what the user may see, and numbers its pages")
{
    const CTestMarket market;
    const std::vector<MenuEntry> entries{
        {.text = "R&D", .url = "page://a", .code = 4},
        {.text = "own market", .url = "page://b?EXCHAUTH:XX,TW"},
        {.text = "foreign market", .url = "page://c?EXCHAUTH:XX"},
        {.text = "emptied", .children = {{""}, {"old browser", "http://d;IE:6.0"}}},
        {.text = "locked;FUNC:none", .children = {{"inner", "page://e"}}},
        {.text = "sectors",
         .url = "page://f?%s",
         .expansion = MenuEntry::Expansion::SymbolGroups,
         .expansionParameter = "G00020"},
    };
    // The range includes both ends: 100, 101 and 102. Entries that are left out use up no number,
    // so "own market" gets 101 although it follows "R&D" directly, and "sectors" gets 102 after
    // three dropped entries.
    CCmdMgr table(100, 102);
    CMenu menu;
    CMenuBuilder(table).AppendEntries(menu, entries);

    // "own market" stays because one exchange of its list is enough. "emptied" goes because none
    // of its children is left.
    REQUIRE(menu.GetMenuItemCount() == 3);  // `table` has command numbers for three entries only
    CHECK(StripMnemonics(menu.Items().front().text) == "R&D [04]");
    // Building the menu also enters the page under its code in the shared table.
    CHECK(GetPageNoTable().GetEntry(4).value().url == "page://a");
    CHECK(table.Lookup(101)->url == "page://b");
    CHECK(table.Lookup(102)->url.starts_with("page://f?2,G00020,"));
}

TEST_CASE("a user who keeps his own settings begins with the shared bars, and gets none that is made later")
{
    const CFreshDataFolder folder;
    const CRegConfig frame("Frame");
    frame.Save("Setting", "ColorSet", 2);
    frame.Save("CustomBar0", "Name", "first");
    BeginDeskSections(frame, "anna-Setting");
    CHECK(frame.Load("anna-CustomBar0", "Name", "") == "first");
    frame.Save("CustomBar1", "Name", "later");
    // The second call finds a user who has already begun, so it must not copy the bar added in
    // between.
    BeginDeskSections(frame, "anna-Setting");
    CHECK_FALSE(frame.Has("anna-CustomBar1", "Name"));
}

TEST_CASE("a frame goes to a monitor that no other frame is on")
{
    const std::vector<CRect> areas = {{0, 0, 1000, 800}, {1000, 0, 2000, 800}, {2000, 0, 2600, 400}};
    const CMonitor monitors(areas, {{700, 0, 1100, 500}});
    // The other frame covers 300 units of monitor 0 but only 100 of monitor 1, which still counts
    // as free.
    CHECK(monitors.FindFreeMonitor(0) == 1);
    CHECK(monitors.FindFreeMonitor(2) == 2);
    // 500 of the 600 units of width lie on monitor 2.
    CHECK(monitors.ChooseMonitorFor({1900, 0, 2500, 300}) == 2);
    CHECK(monitors.ChooseMonitorFor({10, 10, 500, 300}) == 1);
    // The width of 490 is kept from the left edge at 2000, and the height of 890 is cut to the
    // monitor's 400.
    CHECK(monitors.FitRectToMonitor(2, {10, 10, 500, 900}) == CRect(2000, 0, 2490, 400));
    // With a frame on each monitor there is no choice, and Restore falls back to
    // MovedIntoWorkArea.
    CHECK(!CMonitor(areas, areas).ChooseMonitorFor({10, 10, 500, 300}));
}
