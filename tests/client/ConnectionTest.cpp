/*
 * Tests what the user sees and what the quote line does when servers change, give up or go silent.
 * The simulator is steered by text commands such as "line off" or "habit gives-up", and the cases
 * pump messages until the client has caught up. Results are read from the visible windows, the
 * log, the current server group and the count of frames received.
 */
#include "modules/quotes/Connection.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "platform/drawing/Theme.h"
#include "services/ServerGroups.h"
#include "services/Session.h"
#include "services/VelcMgr.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/frame/TradeDesk.h"

namespace {

CWnd* FindTopLevel(cstr title)
{
    for (const HWND handle : CWnd::GetTopLevelWindows()) {
        // Titles must match in full, and hidden windows are passed over, so null also means that
        // the window exists but is not shown.
        if (CWnd* window = CWnd::FromHandle(handle); window->IsWindowVisible() && window->GetWindowText() == title)
            return window;
    }
    return nullptr;
}

}  // namespace

TEST_CASE("the user moves the line to another server group, and the log keeps it")
{
    constexpr int changeGroupButton = 26205;
    const CFreshDataFolder folder;
    {
        // The inner scope ends this client before the next one starts on the same folder, which is
        // how the closing line gets into the log that is read below.
        const CTestClient client;
        client.Command(FrameCommand::CommunicationStatus);
        CWnd* const status = FindTopLevel("通訊狀態");
        REQUIRE(status);
        CHECK(ShowsText(*status, "1[模擬]"));
        // Handlers are set before the dialogs open: this one runs in the first dialog, prepares
        // the next handler, and only then presses Return, which brings up the question.
        WhenModal([](CWnd&) {
            WhenModal([](CWnd& question) {
                CHECK(ShowsText(question, "是否要從 1 機房切換至 2 機房"));
                PressKey(VK_RETURN);
            });
            PressKey(VK_RETURN);
        });
        Click(*status->GetDescendantWindow(changeGroupButton));
        CHECK(CurrentServerGroupID() == "2");
        CHECK(PumpUntil([&] { return IsQuoteDataFlowing() && ShowsText(*status, "2[模擬備援]"); }));
        KeepPicture(*status, "connection-status");
    }
    const CTestClient restarted;
    restarted.Command(ManagerCommand::QuoteLineLog);
    CWnd* const log = FindTopLevel("即時報價通訊記錄");
    REQUIRE(log);
    // The first two lines and the last come from the whole run of the earlier client, so they
    // prove that the log outlives the program.
    for (const char* line : {"系統開啟", "[模擬備援] 連線狀態：已連線", "系統關閉"}) {
        INFO(line);
        CHECK(ShowsText(*log, line));
    }
}

TEST_CASE("a line whose servers give it up goes to those of the next group, and waits where all do")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    const auto force = [](const char* habit) { REQUIRE(CEmbeddedServices::Shared()->Do(habit) == "ok"); };
    force("habit gives-up");
    GetMgrNyd().Reconnect();
    CHECK(PumpUntil(IsQuoteDataFlowing));
    CHECK(CurrentServerGroupID() == "2");

    // Now group 2 gives up as well, so there is no group left to move to.
    force("habit gives-up 2");
    const long long before = NyDGetFrameSummary().frames;
    GetMgrNyd().Reconnect();
    // Lets half a second pass while messages are handled. Fewer than 5 new frames in that time
    // show that the client waits between attempts instead of going round the groups without a
    // pause.
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(500);
    CHECK(PumpUntil([&] { return std::chrono::steady_clock::now() > end; }));
    CHECK(NyDGetFrameSummary().frames - before < 5);
    // The client must recover by itself: no further Reconnect is called.
    force("habit gives-up off");
    CHECK(PumpUntil(IsQuoteDataFlowing));
}

TEST_CASE("the user's details show what the login has granted")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Command(FrameCommand::UserDetails);
    CWnd* const details = FindTopLevel("使用者詳情");
    REQUIRE(details);
    for (const char* text : {"交易所權限", "2024/01/02 00:00", "2099/12/31 00:00"}) {
        INFO(text);
        CHECK(ShowsText(*details, text));
    }
    KeepPicture(*details, "user-details");
    ClickText(*details, "軟體版本");
    CHECK(ShowsText(*details, "版本編號"));
    KeepPicture(*details, "user-versions");
}

TEST_CASE("prices look stopped while the line is lost, and a band says so")
{
    const CFreshDataFolder data;
    const CTestClient client;
    // Counts painted texts that are both in the theme's stale colour and readable as numbers, so
    // that labels in that colour do not count.
    const auto countStopped = [&] {
        return std::ranges::count_if(GetPaintedTexts(client.Frame()), [](const PaintedText& text) {
            return text.color == GetTheme().stale && ParseNumber<double>(text.text);
        });
    };
    CTradePaneManager& panes = client.Frame().GetTradeDesk()->GetPaneManager();
    // The bar is shown and the frame given a fixed size before the order bar's place is noted, so
    // that only the band could move it afterwards.
    panes.ShowBar(CTradePaneManager::Bar::Report, true);
    client.Frame().MoveWindow({0, 0, 1440, 900});
    const auto placeOfOrderBar = [&] { return panes.GetOrderBar()->GetWindowRect(); };
    client.Enter("2330.TW");
    const CRect place = placeOfOrderBar();
    // Without this zero at the start, stale numbers found later would not prove that the cut
    // caused them.
    CHECK(countStopped() == 0);
    CEmbeddedServices::Shared()->Do("line off");
    CHECK(PumpUntil([&] { return countStopped() > 0; }));
    CHECK(PumpUntil([&] { return ShowsText(client.Frame(), "報價中斷"); }));
    CHECK(placeOfOrderBar() == place);  // or a press on it would be lost
    CEmbeddedServices::Shared()->Do("line on");
    CHECK(PumpUntil([&] { return countStopped() == 0; }));
    CHECK_FALSE(ShowsText(client.Frame(), "報價中斷"));
}
