/*
 * Checks that a page comes back as it was left after a restart, a crash, a step back, the end of
 * the session or a change of user, and that temporary content does not get into its file. A
 * restart is played by resetting the client and creating it again over the same data folder; a
 * crash also puts back a copy of folders taken while the client was still running. Results are
 * read from the screen with Shown and from the file with Stored or LoadPage, since the two may
 * differ on purpose.
 */
#include "app/commands/FrameCommands.h"
#include "app/commands/PageCommands.h"
#include "app/commands/PaneCommands.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "frame/main/LastPages.h"
#include "frame/manager/FrameMgr.h"
#include "market/StockMgr.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneFrame.h"
#include "platform/dialogs/DialogIds.h"
#include "tests/client/PageSteps.h"
#include "tests/support/Testing.h"
#include "trade/reports/QuickReportModeData.h"

namespace {

// Opens the page by an address with a symbol, which its third pane then shows. The page's file keeps the pane's own
// symbol.
CString MakePageAndOpenWithSymbol(const Client& client)
{
    MakePage(client);
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    // Makes the third pane the active one and saves that, so the symbol in the address goes to
    // this pane when the page is opened again.
    Click(Chart(client, 2), {60, 60});
    client->Command(PageCommand::Save);
    client->Frame().ExecuteCommandString(url + "?2603.TW", 0);
    REQUIRE(Shown(client).Contains("2603.TW"));
    REQUIRE(Stored(url) == "2330.TW 2317.TW 2454.TW 2412.TW");
    return url;
}

}  // namespace

TEST_CASE("a page of four symbols, with lines on two shares, comes back so on every way")
{
    // Each way gets the client by reference, because the first two end it and create a new one in
    // its place. The frame is the one to look at afterwards, which is 1 only for the second
    // window.
    const struct {
        const char* way;
        std::function<void(Client&, cstr url)> go;
        int frame = 0;
    } ways[] = {
        {"restart",
         [](Client& client, cstr) {
             client.reset();
             client.emplace();
         }},
        {"kill",
         [](Client& client, cstr) {
             // Copies the user's folder while the client is still running, then ends the client
             // and puts the copy in place of the folder. Whatever the client writes on its way out
             // is thrown away, as if it had been killed. The wait and the flush come first, so the
             // copy holds what would be on disk by then.
             const Path data = DataFolder(), atDeath = data.string() + "-at-death";
             REQUIRE(PumpUntil([&] { return DocOf(client).GetModifiedLevel() == 0; }));
             CRegConfig::Flush();
             std::filesystem::copy(data / "User", atDeath, std::filesystem::copy_options::recursive);
             client.reset();
             std::filesystem::remove_all(data / "User");
             std::filesystem::rename(atDeath, data / "User");
             client.emplace();
         }},
        {"bookmark", [](Client& client, cstr url) { client->Frame().GetCommandStrings().ExecuteFromMenu(url); }},
        {"recent file", [](Client& client, cstr) { client->Command(FrameCommand::FirstRecentPage + 1); }},
        {"second window",
         [](Client& client, cstr url) {
             client->Command(FrameCommand::NewQuoteFrame);
             client->Frame(1).ExecuteCommandString(url, 0);
         },
         1},
        {"another user",
         [](Client& client, cstr url) {
             LogInAs("demo2");
             LogInToPage(client, "demo");
             PumpMessages();
             client->Frame().ExecuteCommandString(url, 0);
         }},
    };
    const CString made = "2330.TW 1, 2317.TW 1, 2454.TW 0, 2412.TW 0";
    for (const auto& way : ways) {
        INFO(CString(way.way));
        // Each way starts with its own folder, so none can profit from what an earlier one saved.
        // The folder is declared before the client and so outlives it.
        const CFreshDataFolder folder;
        Client client(std::in_place);
        MakePage(client);
        REQUIRE(Shown(client) == made);
        const CString url = DocOf(client).GetPageUrl().GetUrl();

        // A symbol in the page's address is shown, but not saved with the page.
        client->Frame().ExecuteCommandString(url + "?2603.TW", 0);
        CHECK(Shown(client).Contains("2603.TW"));
        client->Command(PageCommand::CrossLine);
        client->Command(PageCommand::Save);
        CHECK(Stored(url) == "2330.TW 2317.TW 2454.TW 2412.TW");

        client->Frame().ExecuteCommandString(url, 0);
        Click(Chart(client, 1), {60, 60});
        // The two restarts need the page to be open at the end, since it has to come back by
        // itself. The other ways leave it first, so that they really have to bring it back.
        if (CString(way.way) != "restart" && CString(way.way) != "kill")
            client->Enter("2");
        way.go(client, url);
        CHECK(Shown(client, way.frame) == made);
        // Another click and save after the return shows whether the page came back with its own
        // symbols, or only looked so and would now write others.
        Click(Chart(client, 2, way.frame), {60, 60});
        client->Command(PageCommand::Save, way.frame);
        CHECK(Stored(url) == "2330.TW 2317.TW 2454.TW 2412.TW");
    }
}

TEST_CASE("after a crash standing pages come back, and a foreign or just opened one waits for a click")
{
    // Lives outside the loop so that one of the cases can fill it and it lasts until the folder
    // has been copied. It is cleared after that, before the client ends.
    CCrashNote ofPlugin;
    const struct {
        const char* page;
        std::function<void(const Client&, cstr url)> open;
        const char* heldBack;  // the name of the page that waits for a click; null: it opens by itself
    } cases[] = {
        {"standing",
         [](const Client& client, cstr url) {
             client->Frame().ExecuteCommandString(url, 0);
             // This call is the only difference from the next case, and decides whether the page
             // opens by itself after the crash. For the page from outside the same call is not
             // enough.
             DocOf(client).TrustPage();
         },
         nullptr},
        {"just opened", [](const Client& client, cstr url) { client->Frame().ExecuteCommandString(url, 0); }, "four"},
        {"just opened, while an add-in ended the program",
         [&](const Client& client, cstr url) {
             client->Frame().ExecuteCommandString(url, 0);
             ofPlugin = CCrashNote("Plugin\\velOrvixTrade.so", "");
         },
         nullptr},
        {"from outside",
         [](const Client& client, cstr) {
             client->Frame().ExecuteCommandString("http://127.0.0.1:1/foreign", 0);
             DocOf(client).TrustPage();
         },
         "127.0.0.1:1/foreign"},
        {"never saved",
         [](const Client& client, cstr) {
             DocOf(client).OpenFromPageSet(*DocOf(client).GetMultiPageData());
             DocOf(client).AutoSaveSilently();
         },
         nullptr},
    };
    for (const auto& c : cases) {
        INFO(CString(c.page));
        const CFreshDataFolder folder;
        Client client(std::in_place);
        MakePage(client);
        const CString url = DocOf(client).GetPageUrl().GetUrl(), shown = Shown(client);
        c.open(client, url);
        client->Frame().GetWorkspaces().SaveLastPages();

        // The copy shows the disk at the moment of the crash, with the notes that a running client
        // keeps. After the client has ended in good order, only the crash notes and the settings
        // are put back from it; the rest of the folder stays as the client left it.
        const Path data = DataFolder(), atDeath = data.string() + "-at-death";
        std::filesystem::copy(data, atDeath, std::filesystem::copy_options::recursive);
        ofPlugin = {};
        client.reset();
        for (const char* name : {"CrashNotes", "Config"}) {
            std::filesystem::remove_all(data / name);
            std::filesystem::rename(atDeath / name, data / name);
        }
        std::filesystem::remove_all(atDeath);
        client.emplace();
        CHECK(DocOf(client).IsStartPage() == (c.heldBack != nullptr));
        if (c.heldBack) {
            // Asking for the last pages once more must not get round the wait: only the click
            // below may open the page.
            client->Frame().GetWorkspaces().OpenLastPages();  // an import of settings calls this
            CHECK(DocOf(client).IsStartPage());
            CWnd& line = *DocOf(client).GetRootWindow();
            CHECK(ShowsText(line, c.heldBack));
            Click(line, {60, 60});
            PumpMessages();
            CHECK(!DocOf(client).IsStartPage());
        }
        if (DocOf(client).IsPageDocument())
            CHECK(Shown(client) == shown);
    }
}

TEST_CASE("a page that was left unsaved is saved without the lines that were drawn and saved since being lost")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePage(client);
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    GetSysParam().AutoSavePage = false;
    DrawLine(Chart(client, 0), 910);
    client->Enter("01");
    client->Frame().ExecuteCommandString(url, 0);
    DrawLine(Chart(client, 0), 920);
    client->Command(PageCommand::Save);

    // The pane starts with one line; the one at 910 was left unsaved and the one at 920 was saved
    // later. The page two steps back must show all three, and its save must not drop the line at
    // 920.
    client->Command(PageCommand::BackBase + 2);
    CHECK(Shown(client).Contains("2330.TW 3"));
    client->Command(PageCommand::Save);
    client->Enter("01");
    client->Frame().ExecuteCommandString(url, 0);
    CHECK(Shown(client).Contains("2330.TW 3"));
}

TEST_CASE("what is not saved when the desktop's session ends is kept as a new page")
{
    const CFreshDataFolder folder;
    Client client(std::in_place);
    MakePageInTwoWindows(client);
    GetSysParam().AutoSavePage = false;
    // Written to the settings so that the client started below does not save pages by itself
    // either; the last part of the test needs an unsaved line again.
    REQUIRE(GetSysParam().Save());
    DrawLine(Chart(client, 2), 1200);
    const CString drawn = Shown(client);
    CFrameMgr::Get()->CloseUnasked();
    // Waits until the main window is gone before the client is reset, so that closing has had its
    // chance to store the unsaved page.
    REQUIRE(PumpUntil([] { return !CFrameMgr::Get()->m_hWnd; }));
    client.reset();
    client.emplace();
    REQUIRE(PumpUntil([&] { return DocOf(client, 1).GetTitle() == "four(1)"; }));
    CHECK(Shown(client, 1) == drawn);

    DrawLine(Chart(client, 3), 1200);
    CFrameMgr::Get()->CloseUnasked();
    // The name four(1) is taken by the page kept the first time, so this one must get the next
    // number and not replace it.
    CHECK(FileExists(GetConfig().GetUserPageFolder() / "four(2).velp"));
}

TEST_CASE("a line on a page that one has gone back to is saved, also after another login or imported settings")
{
    const CFreshDataFolder folder;
    Client client(std::in_place);
    MakePage(client);
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    // The page is now one that was loaded from disk, not one that this client made itself.
    client.reset();
    client.emplace();
    client->Frame().ExecuteCommandString(url, 0);
    client->Enter("01");
    // Either event falls between leaving the page and going back to it, so the history still
    // refers to the page as it was before. The save after Back must nevertheless reach the file,
    // which takes the count of 2454.TW from 0 to 1.
    SUBCASE("another user")
    {
        LogInToPage(client, "demo2");
    }
    SUBCASE("imported settings")
    {
        CvelDoc::OnFilesReplaced();
    }
    client->Command(PageCommand::Back);
    DrawLine(Chart(client, 2), 1200);
    client->Command(PageCommand::Save);
    client->Enter("01");
    client->Frame().ExecuteCommandString(url, 0);
    CHECK(Shown(client) == "2330.TW 1, 2317.TW 1, 2454.TW 1, 2412.TW 0");
}

TEST_CASE("an own page that was opened on some share shows another user its own symbols")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePage(client);
    client->Frame().ExecuteCommandString(DocOf(client).GetPageUrl().GetUrl() + "?1504.TW", 0);
    REQUIRE(Shown(client).Contains("1504.TW"));
    client->Frame().GetWorkspaces().SaveLastPages();
    // Reads what the next start would open, straight from the stored settings. at(0) throws if no
    // page was stored, so an empty list cannot pass for an address without the symbol.
    const auto atNextStart = [&] {
        return LoadLastPages(client->Frame().GetReg(), client->Frame().GetSettingsSection()).at(0).url;
    };
    REQUIRE(atNextStart().Contains("1504.TW"));
    LogInAs("demo2");
    // The stored address has to be changed by the time the login returns. What the page shows may
    // follow later, hence the pumping in the next check.
    CHECK_FALSE(atNextStart().Contains("1504.TW"));
    CHECK(PumpUntil([&] { return Shown(client) == "2330.TW 1, 2317.TW 1, 2454.TW 0, 2412.TW 0"; }));
}

TEST_CASE("unsaved lines are saved as soon as pages are to save themselves")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePage(client);
    GetSysParam().AutoSavePage = false;
    DrawLine(Chart(client, 2), 1200);
    GetSysParam().AutoSavePage = true;
    // No page is saved by a command here. Storing the setting and handling the messages that
    // follow must be enough to bring the modified level down to 0.
    REQUIRE(GetSysParam().Save());
    PumpMessages();
    CHECK(DocOf(client).GetModifiedLevel() == 0);
}

TEST_CASE("going back to a page that was laid out anew since does not mix up what its panes show")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePage(client);
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    client->Enter("01");
    client->Frame().ExecuteCommandString(url, 0);
    // The panes go from 2330, 2317, 2454, 2412 to 2317, 2454, 2412, and the split then adds a
    // fourth with another type. The count is four again, but each share now has another place than
    // in the history.
    DeletePane(client, 0);
    Click(Chart(client, 2), {60, 60});
    client->Command(PageCommand::SplitTwoColumns);
    PaneFrame(client, 3).SwitchMode(PaneMode::Tick);
    client->Command(PageCommand::Save);

    client->Command(PageCommand::BackBase + 2);
    // Matched by position, the old state would put 2330.TW into the first pane and 2454.TW into
    // the third.
    CHECK(SymbolOf(*DocOf(client).GetActivePageData()->GetTabs()[0]) == "2317.TW");
    CHECK(SymbolOf(*DocOf(client).GetActivePageData()->GetTabs()[2]) == "2412.TW");
}

TEST_CASE("what an address brought is not kept when panes come, go or change their type")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = MakePageAndOpenWithSymbol(client);
    // Moves the pane with the symbol from the address from index 2 to 1. The page must still know
    // that 2603.TW is only borrowed there, and save 2454.TW. The change of type below is made on
    // this same pane, with the same result expected.
    DeletePane(client, 0);
    client->Command(PageCommand::Save);
    CHECK(Stored(url) == "2317.TW 2454.TW 2412.TW");
    PaneFrame(client, 1).SwitchMode(PaneMode::Tick);
    client->Command(PageCommand::Save);
    CHECK(Stored(url) == "2317.TW 2454.TW 2412.TW");
}

TEST_CASE("who has a pane always show a share that an address brought finds that share there again")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = MakePageAndOpenWithSymbol(client);
    WhenModal([](CWnd& sheet) {
        // This choice makes the share that is shown the pane's own. The same save that otherwise
        // keeps 2454.TW must now write 2603.TW.
        CHECK(ClickText(sheet, "永遠使用這個商品"));
        sheet.PostMessage(WM_COMMAND, IDOK);
    });
    client->Command(PaneCommand::Settings);
    client->Command(PageCommand::Save);
    CHECK(Stored(url) == "2330.TW 2317.TW 2603.TW 2412.TW");
}

TEST_CASE("a page keeps its watch list while the user's lists have given way to others")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const auto shownList = [&] {
        return DocOf(client).GetActivePageData()->GetActivePaneData(0)->GetActiveModeData()->GetListID()->ToString();
    };
    // Each user gets a list that the other one lacks, so after a login the list of the page cannot
    // be found under the same name.
    LogInAs("demo2");
    AddList("his");
    LogInAs("demo");
    AddList("mine");
    client->Enter("01");
    SUBCASE("built in") {}
    SUBCASE("of his own")
    {
        // Opens the same content as a page without a name, which is why the Save below has to be
        // given one.
        DocOf(client).OpenFromPageSet(*DocOf(client).GetMultiPageData());
        WhenModal([](CWnd&) {
            TypeText("own");
            PressKey(VK_RETURN);
        });
        client->Command(PageCommand::Save);
    }
    client->Frame().GetWorkspaces().ShowList({ListType::User, "mine"});
    REQUIRE(shownList() == "1,mine");
    DocOf(client).AutoSave();

    LogInAs("demo2");
    REQUIRE(PumpUntil([&] { return shownList() == CListID(ListType::User, FIRST_SYSTEM_LIST_ID).ToString(); }));
    CHECK_FALSE(GetStockMgr()->GetSymbolListMgr().FindList("mine"));
    DocOf(client).AutoSave();
    LogInAs("demo");
    CHECK(PumpUntil([&] { return shownList() == "1,mine"; }));

    // Now the list itself is gone, not just the user. The page must turn to another list once it
    // is told that the lists were replaced, and this must not count as a change by the user.
    std::filesystem::remove(GetConfig().GetPersonFolder() / "SymbolList.xml");
    GetStockMgr()->GetManagerWindow().SendMessage(CStockMgr::WM_LISTS_REPLACED, VelsNotify::Call,
                                                  VelsCall::SymbolListsImported);
    CHECK(shownList() != "1,mine");
    CHECK(DocOf(client).GetModifiedLevel() == 0);
}

TEST_CASE("a page goes on showing orders abroad after somebody without such an account has changed it")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePage(client);
    // Fetches the pane at each call and keeps no reference, since a login may build the panes
    // anew. The return type is spelled out because a lambda would otherwise return the frame by
    // value.
    const auto orders = [&]() -> CPaneFrame& { return PaneFrame(client, 1); };
    const auto shown = [&] { return orders().GetActivePaneWnd()->GetSettings<CQuickReportModeData>().GetLayout(); };
    orders().SwitchMode(PaneMode::QuickReport);
    CQuickReportModeData abroad;
    abroad.SetLayout(QuickLayout::OverseasOrders);
    orders().GetActivePaneWnd()->ApplyModeData(&abroad);
    DocOf(client).SetModifiedLevel(Modified::Settings);
    DocOf(client).AutoSave();

    LogInToPage(client, "demo2");
    // This user gets orders for shares in place of those abroad. The save below stores a new
    // symbol for another pane, and must leave the layout in the file as it was.
    CHECK(shown() == QuickLayout::StockOrders);
    Click(Chart(client, 0), {60, 60});
    REQUIRE(client->Frame().GetWorkspaces().ShowSymbol("1504.TW"));
    DocOf(client).SetModifiedLevel(Modified::Settings);
    DocOf(client).AutoSave();
    LogInToPage(client, "demo");
    // Both must hold after the first user's return: the symbol that the other user changed, and
    // the layout that the other user could not see.
    CHECK(SymbolOf(*DocOf(client).GetActivePageData()->GetActivePaneData(0)) == "1504.TW");
    CHECK(shown() == QuickLayout::OverseasOrders);
}

TEST_CASE("a table that is to follow a chart's symbol keeps its watch list")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePage(client);
    CPaneFrame& table = PaneFrame(client, 0);
    table.SwitchMode(PaneMode::Quote);
    Click(table, {60, 60});
    AddList("mine");
    client->Frame().GetWorkspaces().ShowList({ListType::User, "mine"});

    Click(Chart(client, 1), {60, 60});
    // Starts from the active chart; the click and Enter below then choose the table as the one to
    // follow it. The table must get a sync ID while its list stays, although following a chart
    // changes where its symbol comes from.
    client->Command(PageCommand::SetSync);
    Click(table, {60, 60});
    PressKey(VK_RETURN);
    CHECK(table.GetActiveTabData()->GetSyncID() != CPaneData::NO_SYNC);
    CHECK(table.GetActiveTabData()->GetActiveModeData()->GetListID()->ToString() == "1,mine");
}
