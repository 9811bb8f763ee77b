#include "frame/main/FrameCommands.h"
#include "frame/manager/FrameMgr.h"
#include "platform/bars/CommandBars.h"
#include "platform/dialogs/DialogIds.h"
#include "services/Session.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"

using namespace FrameCommand;

namespace {

constexpr UINT toolsBar = 6994, firstCustomBar = 6997;

bool ShowsBar(CMainFrame& frame, UINT id)
{
    const CXTPToolBar* bar = frame.GetCommandBars()->GetToolBar(id);
    return bar && bar->IsWindowVisible();
}

}  // namespace

TEST_CASE("bars, the user's own among them, and the colour style are back after a restart, also from full screen")
{
    const CFreshDataFolder folder;
    {
        const CTestClient client;
        client.Command(ToggleToolsBar);
        client.Command(FirstColorStyle + CColorSet::STYLE_WHITE);
        WhenModal([](CWnd& sheet) {
            ClickText(sheet, "開啟舊頁");
            Click(*sheet.GetDescendantWindow(1101));
            KeepPicture(sheet, "customize");
            Click(*sheet.GetDlgItem(IDOK));
        });
        client.Command(CustomizeBars);
        client.Command(PlainFullScreen);
        CHECK_FALSE(ShowsBar(client.Frame(), toolsBar));
    }
    const CTestClient client;
    CHECK(client.Frame().IsPlainFullScreen());
    PressKey(VK_ESCAPE);
    CHECK(ShowsBar(client.Frame(), toolsBar));
    REQUIRE(ShowsBar(client.Frame(), firstCustomBar));
    CHECK(client.Frame().GetCommandBars()->GetToolBar(firstCustomBar)->GetControls()->FindControl(OpenPage));
    CHECK(client.Frame().GetColorSet()->GetStyle() == CColorSet::STYLE_WHITE);
    KeepPicture(client.Frame(), "white-frame");
}

TEST_CASE("logging out greys the commands, and a grey command does not run")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    CHECK(client.Frame().IsCommandEnabled(ToggleToolsBar));
    CHECK_FALSE(client.Frame().IsCommandEnabled(LogIn));
    Logout();
    PumpMessages();
    client.Command(ToggleToolsBar);
    CHECK_FALSE(ShowsBar(client.Frame(), toolsBar));
    CHECK(client.Frame().IsCommandEnabled(LogIn));
}

TEST_CASE("a second frame has settings of its own and closes alone")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Command(NewQuoteFrame);
    REQUIRE(CFrameMgr::Get()->GetFrameCount() == 2);
    client.Command(ToggleToolsBar, 1);
    CHECK_FALSE(ShowsBar(client.Frame(0), toolsBar));

    WhenModal([](CWnd& question) { Click(*question.GetDlgItem(IDOK)); });
    client.Command(Exit, 1);
    REQUIRE(CFrameMgr::Get()->GetFrameCount() == 1);
    client.Command(NewQuoteFrame);
    CHECK(ShowsBar(client.Frame(1), toolsBar));
}
