// Every command of every pane, bar and page view, chosen once.
#include "tests/client/PaneWalk.h"

#include "app/ViewModes.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/PageCommands.h"
#include "app/commands/PaneCommands.h"
#include "app/settings/SysParam.h"
#include "frame/main/VelNewsBar.h"
#include "frame/modes/MiniWindow.h"
#include "pages/model/PageFile.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/framework/WindowTypes.h"
#include "panes/kline/KeyBoardMap.h"
#include "panes/tick/TickPaneWnd.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/BuiltInPages.h"
#include "tests/client/ChartPane.h"
#include "tests/support/Testing.h"

namespace {

constexpr const char* trendPage = "page://[PELM.RCFILE]\\個股分析?2330.TW;PaneTab,0";

// Gives the first visible top-level window whose dynamic type is Window or derives from it, or
// null when there is none. A hidden window counts as absent, so the callers below use null as the
// sign that the window has to be opened again.
template <class Window>
CWnd* FindTopLevel()
{
    for (const HWND handle : CWnd::GetTopLevelWindows()) {
        auto* const window = dynamic_cast<Window*>(CWnd::FromHandle(handle));
        if (window && window->IsWindowVisible())
            return window;
    }
    return nullptr;
}

}  // namespace

// The fixture keeps its sets of tried kinds and commands for the whole test case. After the wide
// pass, the narrow one therefore visits only kinds of windows that the first did not have. Each
// pane type is stored as a page file, which WalkWindows can load again whenever a command has led
// away from it.
TEST_CASE_FIXTURE(CPaneWalk, "walk of windows: every command of every window type does something" * doctest::skip())
{
    // Looks the active pane frame up at each call, because loading a page can replace the windows
    // that an earlier result pointed to.
    const auto frame = [&] { return dynamic_cast<CPageViewWnd&>(*Doc().GetRootWindow()).GetActivePaneFrame(); };
    const Path file = DataFolder() / "walk.velp";
    // The list `wide` stays empty, so the first pass runs no split command and keeps the pane at
    // the size it has on the copied page.
    const std::vector<UINT> wide,
        narrow{PageCommand::SplitThreeColumns, PageCommand::SplitThreeColumns, PageCommand::SplitTwoRows};
    // narrow panes also have arrows for scrolling, which must be tried, too
    for (const std::vector<UINT>& splits : {wide, narrow}) {
        OpenPage(trendPage);
        Client().Command(FrameCommand::CopyToNewPage);
        for (const UINT split : splits)
            Client().Command(split);
        for (int mode = PaneMode::Unassigned + 1; mode < PaneMode::Count; ++mode) {
            if (IsModeHidden(mode) || !IsModeBuilt(mode))
                continue;
            CHECK(frame()->SwitchMode(mode));
            // Has to come after SwitchMode, which decides which pane GetPane returns, and before
            // the save, so that the file includes the setting.
            frame()->GetPane()->ShowModeTB = TRUE;
            REQUIRE(SavePageFile(file, *Doc().GetMultiPageData()));
            // Kept in memory because a command of the walk may save over the file. Each opening
            // writes this content back first.
            const std::string content = *ReadFile(file);
            const auto open = [&] {
                // Goes to another page first, so that the file is not the page on show while it is
                // rewritten and OpenPage has to load it anew.
                REQUIRE(Frame().ExecuteCommandString(trendPage, 0));
                REQUIRE(WriteFileAtomically(file, content));
                OpenPage("page://" + file.string(), Wanted::Nothing);
            };
            WalkWindows(open);
            open();  // loads the page again for the next window type
        }
    }
}

// The settings are applied inside the opening function, not once before the walk, so that a page
// opened again after a command shows the same tick view as before.
TEST_CASE_FIXTURE(CPaneWalk, "walk of ticks: every command of every tick view does something" * doctest::skip())
{
    ForEachTickView([&](int, CTickModeData& settings) {
        WalkWindows([&] {
            OpenPage(trendPage);
            FindShown<CTickPaneWnd>(Frame()).at(0)->ApplyModeData(&settings);
            PumpMessages();
        });
    });
}

TEST_CASE_FIXTURE(CPaneWalk, "walk of pages: every command of every page view does something" * doctest::skip())
{
    for (cstr url : ListBuiltInPages())
        WalkWindows([&] { OpenPage(url, Wanted::Nothing); });
}

TEST_CASE_FIXTURE(CPaneWalk, "walk of bars: every button of every bar does something" * doctest::skip())
{
    // Copies the command into the returned function, which lives on in the table below after this
    // parameter is gone.
    const auto run = [&](UINT command) { return [&, command] { Client().Command(command); }; };
    // Can be run any number of times: a toggle would hide a bar that is already shown, so the
    // check state of each command is asked for first and only unchecked ones are chosen.
    const auto showAllBars = [&] {
        for (const UINT toggle :
             {FrameCommand::ToggleGeneralBar, FrameCommand::ToggleToolsBar, FrameCommand::ToggleEditBar,
              FrameCommand::ToggleBookmarkBar, FrameCommand::ToggleStockPagesBar, FrameCommand::ToggleCommandWindow}) {
            CCmdUI state(toggle);
            state.DoUpdate(&Frame(), TRUE);
            if (!state.GetCheck())
                Client().Command(toggle);
        }
    };
    // Each look is a pair: what brings it about, and what undoes it after its bars were walked.
    // Where the second is empty, the look stays for those that follow.
    const std::pair<std::function<void()>, std::function<void()>> looks[] = {
        {showAllBars, [] {}},
        {run(FrameCommand::FullScreen), run(FrameCommand::LeaveFullScreen)},
        {run(FrameCommand::SimpleMenu), run(FrameCommand::StandardMenu)},
        {run(FrameCommand::ShowReports), [] {}},
        {run(FrameCommand::LastWorkspaceLink), [] {}},
    };
    for (const auto& [begin, end] : looks) {
        const auto open = [&] {
            OpenPage(trendPage);
            begin();
        };
        open();
        // Read after `begin`, which may itself lead to another page. Comparing with trendPage
        // instead would make the finder below open the page again at every call.
        const CString page = GetPageUrl();
        for (CVELToolBar* bar : Frame().GetBars().GetToolBars()) {
            if (bar->IsVisible())
                PressControls(bar->GetTitle(), [&]() -> CWnd* {
                    // A pressed button may have changed the page or hidden the bar, so the look is
                    // set up once more. If the bar stays hidden even then, the null result makes
                    // PressControls pass over its remaining buttons.
                    if (GetPageUrl() != page || !bar->IsVisible())
                        open();
                    return bar->IsVisible() ? bar : nullptr;
                });
        }
        end();
    }
}

TEST_CASE_FIXTURE(CPaneWalk,
                  "walk of others: every command of the mini mode, a news text and pages of many symbols does something"
                      * doctest::skip())
{
    const auto showMini = [] { GetViewModes()->SwitchDisplayMode(ViewMode::Mini); };
    // Commands of the mini window can close it, so each search first brings the mode back if no
    // such window is visible.
    const auto findMini = [&] {
        if (!FindTopLevel<CMiniWindow>())
            showMini();
        return FindTopLevel<CMiniWindow>();
    };
    OpenPage(trendPage);
    WalkWindows(showMini, findMini);
    ChooseEachEntry("mini", findMini, [](CWnd& mini) {
        // The button's rectangle counts from the corner of the window, but Click takes client
        // coordinates, so the point goes by way of the screen. With the window at (100, 50) and
        // the button's centre at (200, 10), the screen point is (300, 60). If the client area
        // begins at (104, 80), the click goes to (196, -20), above that area.
        CPoint button =
            dynamic_cast<CMiniWindow&>(mini).GetMenuButtonRect().CenterPoint() + mini.GetWindowRect().TopLeft();
        mini.ScreenToClient(&button);
        Click(mini, button);
    });
    CWnd& mini = *findMini();
    Try("mini chart", mini, [&] { CHECK(ClickText(mini, "鴻海")); });
    GetViewModes()->SwitchDisplayMode(ViewMode::Normal);

    for (const char* page : {"多檔分割", "多檔下單"}) {
        OpenPage(CString("page://[PELM.RCFILE]\\") + page, Wanted::Nothing);
        Walk(CString(page) + " settings", [&] { Client().Command(PaneCommand::Settings); });
    }

    constexpr UINT ToggleNewsBar = 6253;
    constexpr const char* flash = "Flash";
    Client().Command(ToggleNewsBar);
    CEmbeddedServices::Shared()->Do(CString("news ") + flash);
    REQUIRE(PumpUntil([&] { return ShowsText(Frame(), flash); }));
    WalkWindows(
        [&] {
            // Clicks on the headline only while no news window is visible, since the walk calls
            // this again after commands that may have left the window open.
            if (!FindTopLevel<CVelNewsBar>())
                CHECK(ClickText(Frame(), flash));
        },
        FindTopLevel<CVelNewsBar>);
}

TEST_CASE_FIXTURE(CPaneWalk, "walk of codes: every code typed into a K chart does something" * doctest::skip())
{
    constexpr const char* technicalPage = "page://[PELM.RCFILE]\\個股分析?2330.TW;PaneTab,1";
    for (const auto& [keyBoard, sign] : {std::pair(KeyBoard::StarCodes, '*'), std::pair(KeyBoard::SlashCodes, '/')}) {
        GetSysParam().KeyBoardType = keyBoard;
        for (int number = 0; number < 100; ++number) {
            // The number is padded to two digits, so 7 becomes "*07" or "/07". Codes without a
            // command are skipped below, before a page is opened for them.
            const CString code = fmt::format("{}{:02}", sign, number);
            if (GetCommandOfCode(keyBoard, code) == 0)
                continue;
            OpenPage(technicalPage, Wanted::Nothing);
            // The click on the chart is an argument, so it happens before Try runs the action that
            // types the code.
            Try(code, ClickChartPane(Client()), [&] { Client().Enter(code); });
        }
    }
}
