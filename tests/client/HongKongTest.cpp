/*
 * Opens the page for Hong Kong stocks, module 16, by address, by its code and by going back, and
 * checks the texts that it shows. Entering a stock changes the page in place and its address with
 * it. The last tests look at the surroundings: which list the bars name, and how codes lead from a
 * stock to a text page and back.
 */
#include "app/commands/PageCommands.h"
#include "frame/main/VELToolBar.h"
#include "market/choosers/SymbolGroupSelector.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/VelDoc.h"
#include "platform/bars/CommandBars.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"

TEST_CASE("the Hong Kong page comes back with the stock and the tabs that were left")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    CvelDoc& document = *client.Frame().GetWorkspaces().GetActiveDoc();
    // Asked for anew at each use, since going to another page can put a different root window into
    // the same document.
    const auto page = [&]() -> CWnd& { return *document.GetRootWindow(); };

    REQUIRE(client.Frame().ExecuteCommandString("module://16?0005.HK", 0));
    REQUIRE(ClickText(page(), "支撐壓力"));
    client.Enter("0016.HK");
    CHECK(ShowsText(page(), "新鴻基地產"));

    client.Command(PageCommand::Home);
    // Makes sure that the page was really left. Otherwise the checks after Back would pass without
    // any return.
    REQUIRE_FALSE(ShowsText(page(), "買入經紀"));
    client.Command(PageCommand::Back);
    CHECK(ShowsText(page(), "新鴻基地產"));
    CHECK(ShowsText(page(), "最高值(AH)"));
}

TEST_CASE("an address without a stock, or with one that has no analysis, gives a sentence and takes the next stock")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    CvelDoc& document = *client.Frame().GetWorkspaces().GetActiveDoc();
    // No stock at all, a stock from Taiwan, and a text that is no symbol.
    for (const char* address : {"module://16", "module://16?2330.TW", "module://16?nothing|x"}) {
        INFO(address);
        REQUIRE(client.Frame().ExecuteCommandString(address, 0));
        CHECK(ShowsText(*document.GetRootWindow(), "此商品不適用這項內容"));
    }
    client.Enter("0005.HK");
    CHECK(ShowsText(*document.GetRootWindow(), "買入經紀"));
    // The address now names the stock, so nothing is left of the last bad one.
    CHECK(document.GetPageUrl().GetUrl() == "module://16?0005.HK");
}

TEST_CASE("the code of the Hong Kong page opens it from a tick pane on such a stock")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    REQUIRE(client.Frame().OpenSymbolPage("0005.HK", SymbolPage::Trend));
    // The same as entering "/999", but with real key presses that go to the pane with the focus.
    PressKey(VK_DIVIDE);
    TypeText("999");
    PressKey(VK_RETURN);
    CvelDoc& document = *client.Frame().GetWorkspaces().GetActiveDoc();
    CHECK(document.GetPageUrl().GetModuleType() == 16);
    CHECK(ShowsText(*document.GetRootWindow(), "買入經紀"));
}

TEST_CASE("the bars name the list of the pane in front, and none beside a page of its own")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    CMainFrame& frame = client.Frame();
    // The first tool bar with a list selector decides. Without such a bar the answer is false, the
    // same as for a selector that names no list.
    const auto namesList = [&] {
        for (const CXTPToolBar* bar : frame.GetCommandBars()->GetBars()) {
            const auto* toolBar = dynamic_cast<const CVELToolBar*>(bar);
            if (toolBar && toolBar->GetGroupSelector())
                return toolBar->GetGroupSelector()->GetSelectedListId().GetType() != ListType::Default;
        }
        return false;
    };
    REQUIRE(namesList());
    REQUIRE(frame.ExecuteCommandString("module://16?0005.HK", 0));
    CHECK_FALSE(namesList());
    // The page was opened in workspace 0 only, so the bars must name a list again in workspace 1
    // and none after the return.
    REQUIRE(frame.GetWorkspaces().Switch(1));
    CHECK(namesList());
    REQUIRE(frame.GetWorkspaces().Switch(0));
    CHECK_FALSE(namesList());
}

TEST_CASE("the number of a text page, entered on a stock's page, opens that text, and a stock's code leads back")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    CMainFrame& frame = client.Frame();
    REQUIRE(frame.OpenSymbolPage("2330.TW", SymbolPage::Trend));
    client.Enter("8001");
    CHECK(PumpUntil([&] { return ShowsText(frame, "恆生指數"); }));
    CHECK(frame.GetWorkspaces().GetActiveDoc()->GetTitle() == "指數行情");
    // The code is enough here, without the ending .TW.
    client.Enter("2330");
    CHECK(PumpUntil([&] { return ShowsText(frame, "台積電(2330)"); }));
}
