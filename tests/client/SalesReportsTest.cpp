/*
 * Checks the reports that a sales user gets on his customers' orders: a work-space that exists
 * while he is logged in, with colours of its own, and a report bar that follows the user. Both
 * tests place an accepted order, so that there is something to report, and then read the texts on
 * the windows. The work-space is reached by a typed code or a command and has to be gone after the
 * logout.
 */
#include "app/commands/FrameCommands.h"
#include "app/commands/PaneCommands.h"
#include "app/settings/Config.h"
#include "panekit/framework/sheet/ModePropertySheet.h"
#include "platform/dialogs/DialogIds.h"
#include "services/Session.h"
#include "simulator/login/Secrets.h"
#include "tests/client/LoginSteps.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"

TEST_CASE("a sales user has his customers' reports in a work-space of their own, and nobody else has")
{
    using namespace FrameCommand;
    const CFreshDataFolder data;
    const CTestClient client;
    CMainFrame& frame = client.Frame();
    client.Command(FirstReport);
    CHECK(frame.GetCurWorkspace() == 0);
    LogInAgain({LoginAs("sales")});
    REQUIRE(PumpUntil(IsSessionLive));
    REQUIRE(Buy(STOCKS).sendState == SendState::Accepted);

    const int own = frame.GetColorSet()->GetStyle();
    // The first work-space is still the current one, so the white of the reports must not reach
    // it; it shows at the switch below.
    client.Command(ReportsInWhite);
    CHECK(frame.GetColorSet()->GetStyle() == own);
    client.Enter("98");
    REQUIRE(PumpUntil([&] { return frame.GetCurWorkspace() == CReportWorkspace::WORKSPACE; }));
    CHECK(frame.GetColorSet()->GetStyle() == CColorSet::STYLE_WHITE);
    CHECK(PumpUntil([&] { return ShowsText(frame, "鴻海(2317)"); }));
    KeepPicture(frame, "sales-reports");
    REQUIRE(ShowsText(frame, "全部委託"));
    // shows the next tab of the report, as the key "-" does
    client.Command(PaneCommand::PreviousSymbol);
    CHECK(PumpUntil([&] { return !ShowsText(frame, "全部委託"); }));  // this tab lists fills, not orders

    WhenModal([](CWnd& sheet) {
        // Registered inside the sheet's handler, because the SendMessage below returns after the
        // question has been answered.
        WhenModal([](CWnd& question) { question.SendMessage(WM_COMMAND, IDYES); });
        sheet.SendMessage(WM_COMMAND, CModePropertySheet::ID_USE_DEFAULT);
        CHECK(ShowsText(sheet, "0000001"));  // restoring the default settings has not removed the list of customers
        sheet.SendMessage(WM_COMMAND, IDCANCEL);
    });
    client.Command(PaneCommand::Settings);

    // opens a page of quotes, which appears in another work-space
    CHECK(frame.ExecuteCommandString("page://[PELM.RCFILE]\\自選股報價", 0));
    CHECK(frame.GetCurWorkspace() == 0);
    // Goes back to the reports so that the logout takes place while their work-space is the
    // current one.
    client.Command(ShowReports);
    Logout();
    PumpMessages();
    CHECK(frame.GetCurWorkspace() == 0);
    CHECK(frame.GetColorSet()->GetStyle() == own);
    CHECK(frame.GetWorkspaces().GetKind(CReportWorkspace::WORKSPACE) == WorkspaceKind::None);
}

TEST_CASE("sales users who share their settings follow each his own customers")
{
    const CFreshDataFolder data;
    const CString salt = "salt", entry = "colleague\t" + salt + "\t" + HashPassword("demo1234", salt) + "\tr\n";
    REQUIRE(WriteFileAtomically(data / "embedded/users", entry));
    REQUIRE(WriteFileAtomically(
        GetConfig().GetUserDataFolder() / "MatchReport/Accounts0.xml",
        "<Info BID='SIM0' Accounts='SIM00000001'/>"));  // Accounts0.xml is where older versions have kept the customers
    const CTestClient client;
    LogInAs("sales");
    client.Command(FrameCommand::ToggleReportBar);

    constexpr int ID_REPORT_BAR = 7001;
    CWnd& bar = *client.Frame().GetDescendantWindow(ID_REPORT_BAR);
    // The first user comes back in the third round, which shows that his customers are still known
    // after another user's login.
    for (const char* user : {"sales", "colleague", "sales"}) {
        INFO(user);
        LogInAs(user);
        REQUIRE(Buy(STOCKS).sendState == SendState::Accepted);
        PumpMessages();
        CHECK(bar.IsWindowVisible());
        // Expects the order in the rounds of sales and its absence in that of colleague. CString
        // makes this a comparison of text and not of pointers.
        CHECK(ShowsText(bar, "鴻海(2317)") == (CString(user) == "sales"));
    }
}
