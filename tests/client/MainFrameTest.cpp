/*
 * Runs the main frame through its commands and checks its bars, its place on the desktop and its
 * stored settings. Most effects are read back from the frame's windows and controls, some from the
 * settings store. Where a restart or a new frame matters, the data folder stays the same, so that
 * the later one begins with what the earlier one saved. Frame 0 is the one a client starts with,
 * and frame 1 is opened by a command.
 */
#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/commands/PageCommands.h"
#include "frame/main/BookmarkBar.h"
#include "frame/main/CustomBars.h"
#include "frame/manager/FrameMgr.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/ModeData.h"
#include "panekit/framework/PaneFrame.h"
#include "platform/bars/CommandBars.h"
#include "platform/bars/ControlComboBox.h"
#include "platform/dialogs/DialogIds.h"
#include "services/Session.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "ui/html/VELHtmlCtrl.h"

using namespace FrameCommand;

namespace {

constexpr UINT generalBar = 6993, toolsBar = 6994, editBar = 6995, firstCustomBar = 6997;

bool ShowsBar(CMainFrame& frame, UINT id)
{
    const CXTPToolBar* bar = frame.GetCommandBars()->GetToolBar(id);
    // A bar that does not exist counts as not shown, so callers need no test of their own for
    // null.
    return bar && bar->IsWindowVisible();
}

}  // namespace

TEST_CASE("bars, the user's own among them, and the colour style are back after a restart, also from full screen")
{
    // Declared outside the block, so that it survives the first client and the second one reads
    // the same settings.
    const CFreshDataFolder folder;
    {
        const CTestClient client;
        client.Frame().ShowWindow(SW_SHOWNORMAL);
        // The numbers are left, top, right and bottom, so the window is 1200 by 700. They are
        // stored in the same order.
        client.Frame().MoveWindow({10, 20, 1210, 720});
        client.Command(ToggleToolsBar);
        client.Command(FirstColorStyle + CColorSet::STYLE_WHITE);
        CHECK(PumpUntil([&] {  // settings are saved at once, so that a crash does not lose them
            const CMainFrame& frame = client.Frame();
            return frame.GetReg().Load(frame.GetSettingsSection(), "ColorSet", 0) == CColorSet::STYLE_WHITE
                   && frame.GetReg().Load("Setting", "WindowRect", "") == "10,20,1210,720";
        }));
        WhenModal([](CWnd& sheet) {
            ClickText(sheet, "開啟舊頁");
            Click(*sheet.GetDescendantWindow(1101));
            KeepPicture(sheet, "customize");
            Click(*sheet.GetDlgItem(IDOK));
        });
        client.Command(CustomizeBars);
        // The client ends in full screen, with its bars hidden. That must not be stored as the
        // user's choice: after the restart, Escape has to bring the tools bar back.
        client.Command(PlainFullScreen);
        CHECK_FALSE(ShowsBar(client.Frame(), toolsBar));
    }
    const CTestClient client;
    CHECK(client.Frame().IsPlainFullScreen());
    PressKey(VK_ESCAPE);
    CHECK(ShowsBar(client.Frame(), toolsBar));
    REQUIRE(ShowsBar(client.Frame(), firstCustomBar));
    // The control must be on the user's own bar, where the sheet put it before the restart.
    CHECK(client.Frame().GetCommandBars()->GetToolBar(firstCustomBar)->GetControls()->FindControl(OpenPage));
    CHECK(client.Frame().GetColorSet()->GetStyle() == CColorSet::STYLE_WHITE);
    KeepPicture(client.Frame(), "white-frame");
}

TEST_CASE("in full screen the status bar is there while a line is lost, and only then")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Command(PlainFullScreen);
    CWnd& statusBar = client.Frame().GetBars().GetStatusBar();
    // Both are needed: the bar is hidden in full screen, and being visible is not enough if it
    // says nothing about the line.
    const auto tellsOfLine = [&] { return statusBar.IsWindowVisible() && ShowsText(statusBar, "報價:"); };
    CHECK(!tellsOfLine());
    CEmbeddedServices::Shared()->Do("line off");
    CHECK(PumpUntil(tellsOfLine));
    CEmbeddedServices::Shared()->Do("line on");
    // The bar must go away by itself once the quotes are back, without any command.
    CHECK(PumpUntil(std::not_fn(tellsOfLine)));
    // The line to the broker is a separate one, and losing it must bring the bar back although
    // quotes still flow.
    CutBrokerLine();
    CHECK(PumpUntil(tellsOfLine));
}

TEST_CASE("the status bar goes and comes back on command, and leaves its room to the page")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    // Asks for the page's window anew each time, and measures the inside of it, where the page has
    // its room.
    const auto pageHeight = [&] {
        return client.Frame().GetWorkspaces().GetActiveDoc()->GetRootWindow()->GetClientRect().Height();
    };
    const int before = pageHeight();
    client.Command(ToggleStatusBar);
    CHECK_FALSE(client.Frame().GetBars().GetStatusBar().IsWindowVisible());
    CHECK(pageHeight() > before);
    client.Command(ToggleStatusBar);
    CHECK(client.Frame().GetBars().GetStatusBar().IsWindowVisible());
    // The height must be exactly the old one; a bar that covered the page instead of taking room
    // from it would fail here.
    CHECK(pageHeight() == before);
}

TEST_CASE("list boxes on the user's own bar begin with what the others show")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    const CRegConfig& settings = client.Frame().GetReg();
    const CString section = client.Frame().GetSettingsSection();
    // Far more commands than a bar can use are stored, and loading must cut them down.
    SaveCustomBars(settings, section, {CustomBar{.commands = std::vector<UINT>(100'000, ListGroup)}});
    CHECK(LoadCustomBars(settings, section)[0].commands.size() < 1000);  // imported settings may be a stranger's
    SaveCustomBars(settings, section, {CustomBar{.commands = {ListGroup}}});
    // The bar was written straight into the settings. Confirming the sheet brings it into the
    // frame that is already running.
    WhenModal([](CWnd& sheet) { Click(*sheet.GetDlgItem(IDOK)); });
    client.Command(CustomizeBars);
    // Joins the texts of both boxes, such as "category/list". A bare "/" means that both are
    // empty.
    const auto chosen = [&](UINT barId) {
        const CXTPControls& controls = *client.Frame().GetCommandBars()->GetToolBar(barId)->GetControls();
        return controls.Find<CXTPControlComboBox>(CategoryBox)->GetEditText() + "/"
               + controls.Find<CXTPControlComboBox>(ListBox)->GetEditText();
    };
    // Without this check, two bars with empty boxes would count as equal below.
    CHECK(chosen(generalBar) != "/");
    CHECK(chosen(firstCustomBar) == chosen(generalBar));
}

TEST_CASE("the tool bar offers lists for every window type that shows one")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    auto& page = static_cast<CPageViewWnd&>(*client.Frame().GetWorkspaces().GetActiveDoc()->GetRootWindow());
    const CXTPControls& controls = *client.Frame().GetCommandBars()->GetToolBar(generalBar)->GetControls();
    for (int mode = PaneMode::Tick; mode < PaneMode::Count; ++mode) {
        if (!IsModeBuilt(mode))
            continue;
        INFO(GetModeName(mode));
        REQUIRE(page.GetActivePaneFrame()->SwitchMode(mode));
        const bool showsList = MakeModeData(mode)->GetListID() != nullptr;
        // Compares both ways: a window type with a list must fill the box, and one without must
        // leave it empty.
        CHECK((controls.Find<CXTPControlComboBox>(CategoryBox)->GetCount() > 0) == showsList);
    }
}

TEST_CASE("logging out greys the commands, and a grey command does not run")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    CHECK(client.Frame().IsCommandEnabled(ToggleToolsBar));
    CHECK_FALSE(client.Frame().IsCommandEnabled(ManagerCommand::LogIn));
    Logout();
    PumpMessages();
    // The tools bar is hidden at this point, so it would appear if the disabled command ran after
    // all.
    client.Command(ToggleToolsBar);
    CHECK_FALSE(ShowsBar(client.Frame(), toolsBar));
    CHECK(client.Frame().IsCommandEnabled(ManagerCommand::LogIn));
}

TEST_CASE("a second frame begins with the bars of the first, has settings of its own and closes alone")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    // The first frame changes before the second one exists, so the second can have this bar only
    // by taking it over.
    client.Command(ToggleEditBar);
    client.Command(NewQuoteFrame);
    CHECK(ShowsBar(client.Frame(1), editBar));
    REQUIRE(CFrameMgr::Get()->GetFrameCount() == 2);
    const auto countBookmarks = [&](int frame) {
        return client.Frame(frame).GetCommandBars()->GetToolBar(CBookmarkBar::BAR_ID)->GetControls()->GetCount();
    };
    CHECK(countBookmarks(1) == countBookmarks(0));
    client.Command(ToggleToolsBar, 1);
    // The bar was switched on in the second frame, and the first must not follow.
    CHECK_FALSE(ShowsBar(client.Frame(0), toolsBar));

    // Closing a frame asks first, and OK agrees.
    WhenModal([](CWnd& question) { Click(*question.GetDlgItem(IDOK)); });
    client.Command(Exit, 1);
    REQUIRE(CFrameMgr::Get()->GetFrameCount() == 1);
    client.Command(NewQuoteFrame);
    // The new frame takes the place of the closed one and must find its settings, with the tools
    // bar on. The first frame, where it is off, is not the source this time.
    CHECK(ShowsBar(client.Frame(1), toolsBar));
}

TEST_CASE("a frame's place on a wide desktop outlasts a start on a smaller one")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    const auto storedPlace = [&] {
        // Saves first, so that the text read next is what the frame would store now, not what it
        // stored earlier.
        client.Frame(1).SaveSettings();
        return client.Frame(1).GetReg().Load("Setting", "WindowRect", "");
    };
    client.Command(NewQuoteFrame);
    client.Frame(1).ShowWindow(SW_SHOWNORMAL);
    // A left edge of 5000 stands for a place on a desktop wider than the one the test runs on.
    client.Frame(1).MoveWindow({5000, 100, 6200, 800});
    WhenModal([](CWnd& question) { Click(*question.GetDlgItem(IDOK)); });
    client.Command(Exit, 1);
    client.Command(NewQuoteFrame);
    CHECK(client.Frame(1).GetWindowRect().left < 5000);
    // The window was moved into view when it opened, but the wide place must stay stored. Only a
    // real move, as below, replaces it.
    CHECK(storedPlace() == "5000,100,6200,800");
    client.Frame(1).MoveWindow({10, 20, 1210, 720});
    CHECK(storedPlace() == "10,20,1210,720");
}

TEST_CASE("while one frame asks something, the buttons of another follow its pages")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Command(NewQuoteFrame);
    PumpMessages();
    const CXTPControl* back =
        client.Frame(1).GetCommandBars()->GetToolBar(generalBar)->GetControls()->FindControl(PageCommand::Back);
    // A new frame has no earlier page to go back to. The button must start disabled, or the check
    // in the dialog would prove nothing.
    REQUIRE_FALSE(back->GetEnabled());
    WhenModal([&](CWnd& question) {
        // This runs while the first frame's dialog is open, so the second frame has to update its
        // buttons from inside the dialog's message loop.
        client.Frame(1).ExecuteCommandString("page://[PELM.RCFILE]\\多檔分割", 0);
        PumpMessages();
        CHECK(back->GetEnabled());
        // Posted and not sent, so the dialog closes only after this function has returned.
        question.PostMessage(WM_COMMAND, IDCANCEL);
    });
    client.Command(SystemParameters);
}

TEST_CASE("a marked time section opens its page over the frame, and again after that was closed")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    // Only the end of the address is compared, which leaves the server out of the test.
    CHECK(CVelSectionBar::MakeSectionUrl("2330.TW", "2024-01-05", "2024-02-06")
              .ends_with("/pelmweb/Velv3.aspx?A=A-TW&b=2330.TW&C=310&sD=2024-01-05&ed=2024-02-06"));

    const auto& openSection = client.Frame().GetToolMgr()->GetSectionViewer();
    for (const char* symbol : {"2330.TW", "2317.TW"}) {
        openSection(symbol, "2024-01-05", "2024-02-06");
        // The page is found through the focus, so opening it must also give it the focus.
        const auto* page = dynamic_cast<CVELHtmlCtrl*>(CWnd::GetFocus());
        REQUIRE(page);
        CHECK(page->IsWindowVisible());
        // SendMessage returns when the close has been handled. The page is still used afterwards,
        // so closing must hide the window and keep its object; the second round then shows that it
        // opens again.
        page->GetTopLevelWindow()->SendMessage(WM_CLOSE);
        CHECK_FALSE(page->IsWindowVisible());
    }
}
