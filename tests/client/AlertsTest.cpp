/*
 * Tests price alerts from the set-up to the history, with a client that is fed by an embedded
 * service. Force makes that service change prices, the time or the line, and PumpUntil lets the
 * client work until the effect shows. A dialog holds up the command that opens it, so its answers
 * are handed to WhenModal beforehand. Each test begins with a fresh data folder, so no alerts are
 * left over from another.
 */
#include "alerts/AlertHistoryDlg.h"
#include "app/commands/FrameCommands.h"
#include "app/settings/SysParam.h"
#include "frame/manager/FrameMgr.h"
#include "modules/alerts/AlertFiles.h"
#include "modules/alerts/AlertMgrInterface.h"
#include "panekit/framework/PaneMessages.h"
#include "platform/core/ScopeExit.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/windows/SeenPicture.h"
#include "services/Session.h"
#include "services/trade/MgrNyT2.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/ChartPane.h"
#include "tests/support/Testing.h"

namespace {

// Controls of the two dialogs. IDC_LIST is used for the list of the history as well as for that of
// the set-up.
constexpr int IDC_ADD = 1101, IDC_ORDER = 1102, IDC_DELETE = 1103, IDC_SYMBOL = 1121, IDC_VALUE = 1122, IDC_TEST = 1131,
              IDC_LIST = 1141;

// Ends the test if the service refuses a command, since the checks after it would mean nothing.
void Force(cstr command)
{
    REQUIRE(CEmbeddedServices::Shared()->Do(command).starts_with("ok"));
}

// Searches anew at each call, because a relogin, a logout or another frame can close or replace
// the window. A hidden history counts as none.
CAlertHistoryDlg* ShownHistory()
{
    for (const HWND handle : CWnd::GetTopLevelWindows()) {
        if (auto* history = CWnd::FromHandleAs<CAlertHistoryDlg>(handle); history && history->IsWindowVisible())
            return history;
    }
    return nullptr;
}

// Counts what has been triggered for this one symbol, not the alerts that are set.
int CountAlerts()
{
    return GetIKeloSymbolAlertData()->GetTriggerCount("2330.TW", AlertDirection::Any);
}

// Tries the points of one row, 12 pixels below the top, from left to right. Messages are handled
// first, so that the title is up to date.
std::optional<CPoint> FindMarkInTitle(const CWnd& window)
{
    PumpMessages();
    for (CPoint point(0, 12); point.x < window.GetClientRect().right; ++point.x) {
        if (IsOverAlertMark(window, point))
            return point;
    }
    return std::nullopt;
}

}  // namespace

TEST_CASE("a price alert set from a pane triggers once, pops up, marks its symbol and outlasts relogin and restart")
{
    const CFreshDataFolder data;
    {
        // The client of this block closes at its end. The one after it reads the same data folder,
        // as after a restart.
        const CTestClient client;
        client.Enter("2330");
        CWnd& chart = ClickChartPane(client).GetChartWnd();
        Force("price 2330.TW 941");
        // The set-up suggests the last price, so this price must have arrived before it opens.
        REQUIRE(PumpUntil([&] { return ShowsText(chart, "941"); }));
        CHECK(!FindMarkInTitle(chart));

        WhenModal([](CWnd& setup) {
            CHECK(setup.GetDlgItemText(IDC_VALUE) == "941");
            TypeText("960");
            PressKey(VK_RETURN);
        });
        client.Command(PaneCommand::SetAlert);
        REQUIRE(GetAlertMgr()->GetAlertPrices("2330.TW") == std::vector{960.0});

        DoRelogin();
        REQUIRE(PumpUntil(IsQuoteDataFlowing));
        // Noted before the history pops up, to show that the window does not take the focus from
        // the user.
        const CWnd* focus = CWnd::GetFocus();
        // 961 reaches the limit of 960, 950 falls below it and 970 reaches it again. Only the
        // first may trigger. Waiting for 970 on the chart makes sure that all three prices have
        // arrived before the count.
        for (const int price : {961, 950, 970})
            Force(fmt::format("price 2330.TW {}", price));
        REQUIRE(PumpUntil([&] { return ShownHistory() && ShowsText(chart, "970"); }));
        CHECK(CountAlerts() == 1);
        CHECK(ShowsText(*ShownHistory(), "成交價 ≥ 960"));
        CHECK(CWnd::GetFocus() == focus);
        // Closed, so that the check below can tell whether the next alert opens it again.
        ShownHistory()->SendMessage(WM_CLOSE);

        const auto mark = FindMarkInTitle(chart);
        REQUIRE(mark);
        Click(chart, *mark);
        CAlertInspector& inspector = client.Frame().GetAlertInspector();
        CHECK(ShowsText(inspector, "一般警示"));
        // This alert comes from the service, not from the user's list. It must show up in the
        // inspector that is open already, without the history popping up.
        Force("alert 2330.TW");
        CHECK(PumpUntil([&] { return ShowsText(inspector, "遠帆訊號台"); }));
        CHECK(!ShownHistory());
        client.Frame().OpenSymbolInActiveView("2317.TW", FALSE);
        // The new symbol has no alerts, so the inspector has nothing to show and hides.
        CHECK(PumpUntil([&] { return !inspector.IsWindowVisible(); }));
    }
    const CTestClient client;
    // One alert is set, but two were triggered: the service's own alert counts as a trigger and
    // not as a set alert.
    CHECK(GetAlertMgr()->GetAlerts().size() == 1);
    CHECK(CountAlerts() == 2);
    client.Command(FrameCommand::AlertHistory);
    REQUIRE(ShownHistory());
    auto& list = static_cast<CListCtrl&>(*ShownHistory()->GetDlgItem(IDC_LIST));
    REQUIRE(PumpUntil([&] { return list.GetItemCount() == 2; }));
    // Chooses the older of the two rows, to see whether the choice outlasts a relogin.
    list.SelectItem(1);
    DoRelogin();
    REQUIRE(PumpUntil(IsSessionLive));
    PumpMessages();
    REQUIRE(ShownHistory());
    // The history keeps the price that set off the alert, 961, not the limit of 960.
    CHECK(ShowsText(*ShownHistory(), "961"));
    CHECK(list.GetNextItem(-1, LVNI_SELECTED) == 1);

    // The market moves on to the next day during a relogin. The list of past alerts must then show the new day.
    REQUIRE(GetMgrNyT2().HandleConnUID("KORVAN", "demo2", "demo1234", CMgrNyT2::Join::Aside));
    // The clock changes while the line is off, so the client meets the new day only when it is
    // connected again.
    for (const char* command : {"line off", "time 20250304-100000", "line on"})
        Force(command);
    DoRelogin();
    CHECK(PumpUntil([] { return ShowsText(*ShownHistory(), "2025/03/04"); }));
    // The history and the counts belong to the session: after a logout the window is gone, the
    // count is 0 and the set-up can't be opened.
    Logout();
    PumpMessages();
    CHECK(!ShownHistory());
    CHECK(CountAlerts() == 0);
    CHECK(!client.Frame().IsCommandEnabled(FrameCommand::AlertSettings));
}

TEST_CASE("an alert at the limit has the price of the limit, whatever trades follow")
{
    const CFreshDataFolder data;
    const CTestClient client;
    client.Command(FrameCommand::AlertHistory);
    REQUIRE(ShownHistory());
    // 1030 is the limit, and 1000 follows before the service takes its next steps. The alert must
    // still name 1030, not the later price.
    for (const char* command : {"step 20", "price 2330.TW 1030", "price 2330.TW 1000", "step 20"})
        Force(command);
    REQUIRE(PumpUntil([] { return ShowsText(*ShownHistory(), "觸及漲停"); }));
    CHECK(ShowsText(*ShownHistory(), "1030"));
}

TEST_CASE("the history belongs to the frame that it was opened from last")
{
    const CFreshDataFolder data;
    const CTestClient client;
    client.Command(FrameCommand::AlertHistory);
    REQUIRE(ShownHistory());
    CHECK(ShownHistory()->GetParent() == &client.Frame());
    client.Command(FrameCommand::NewQuoteFrame);
    CWnd* const second = CWnd::GetActiveWindow();
    REQUIRE(second != &client.Frame());
    // Sent to the second frame itself, since the window that gets the command becomes the parent
    // of the history.
    second->SendMessage(WM_COMMAND, FrameCommand::AlertHistory);
    REQUIRE(ShownHistory());
    CHECK(ShownHistory()->GetParent() == second);
}

TEST_CASE("an order is offered for a chosen alert only, and for what can't be traded refused with a word")
{
    const CFreshDataFolder data;
    const CTestClient client;
    client.Command(FrameCommand::AlertHistory);
    REQUIRE(ShownHistory());
    Force("alert TSE.TW");
    auto& list = static_cast<CListCtrl&>(*ShownHistory()->GetDlgItem(IDC_LIST));
    REQUIRE(PumpUntil([&] { return list.GetItemCount() == 1; }));
    CWnd& order = *ShownHistory()->GetDlgItem(IDC_ORDER);
    CHECK(!order.IsWindowEnabled());  // no alert is chosen yet
    list.SetItemState(0, LVIS_SELECTED, LVIS_SELECTED);
    CHECK(order.IsWindowEnabled());
    bool isTold = false;
    // If no box appears, `isTold` stays false and the check at the end fails.
    WhenModal([&](CWnd& box) {
        isTold = ShowsText(box, "無法交易");
        PressKey(VK_RETURN);
    });
    ShownHistory()->SendMessage(WM_COMMAND, IDC_ORDER);
    CHECK(isTold);
}

TEST_CASE("a press on the history just after a new alert has moved its rows is none")
{
    const CFreshDataFolder data;
    const CTestClient client;
    client.Command(FrameCommand::AlertHistory);
    REQUIRE(ShownHistory());
    auto& list = static_cast<CListCtrl&>(*ShownHistory()->GetDlgItem(IDC_LIST));
    Force("alert 2330.TW");
    REQUIRE(PumpUntil([&] { return ShowsText(list, "台積電"); }));
    const auto now = [] { return std::chrono::steady_clock::now(); };
    // Waits until the list has stood still for longer than a user needs to aim. `shown` is then a
    // time at which the first row was well known to him.
    REQUIRE(PumpUntil([&] { return StandsSince(list) < now() - CSeenPicture::timeToAim; }));
    const auto shown = now();
    // Marks the next change as one that comes by itself, not as the answer to something the user
    // did.
    const ScopedValue byItself(s_isSetOffByUser, false);
    Force("alert 2317.TW");
    REQUIRE(PumpUntil([&] { return ShowsText(list, "鴻海"); }));

    // The first press comes 100 ms after `shown`, too soon for the user to have seen the moved
    // rows, and must choose nothing. The one after 5000 ms is meant for the new row 0.
    for (const int wait : {100, 5000}) {
        const auto pressed = shown + std::chrono::milliseconds(wait);
        // Sets the time of the press by hand, so that the test need not wait five seconds.
        const CSeenPicture picture(pressed, pressed);
        // Row 1 is chosen first. The expected -1 thus shows that neither the old choice nor the
        // pressed row is selected.
        list.SetItemState(1, LVIS_SELECTED, LVIS_SELECTED);
        Click(list, list.GetItemRect(0).CenterPoint());
        CHECK(list.GetNextItem(-1, LVNI_SELECTED) == (wait == 5000 ? 0 : -1));
    }
}

TEST_CASE("the set-up refuses what is no alert, and does not undo a trigger that comes while it is open")
{
    const CFreshDataFolder data;
    const CTestClient client;
    // Switched on, so that the last check has a meaning: the history must stay away although
    // alerts may open it.
    GetSysParam().AlertHistDlgShow = true;
    GetSysParam().Save();
    GetAlertMgr()->SetAlerts({{.symbol = "2317.TW", .value = 9999}, {.symbol = "2330.TW", .value = 1000}});

    WhenModal([](CWnd& setup) {
        // An unknown symbol, an empty value, a negative one and an infinite one. Each brings up a
        // message, which Escape closes, and the list keeps its two rows.
        for (const auto& [symbol, value] : {std::pair{"nothing", "5"}, {"2330", ""}, {"2330", "-1"}, {"2330", "inf"}}) {
            setup.SetDlgItemText(IDC_SYMBOL, symbol);
            setup.SetDlgItemText(IDC_VALUE, value);
            WhenModal([](CWnd&) { PressKey(VK_ESCAPE); });
            setup.SendMessage(WM_COMMAND, IDC_ADD);
        }
        auto& list = static_cast<CListCtrl&>(*setup.GetDlgItem(IDC_LIST));
        CHECK(list.GetItemCount() == 2);
        // Row 0 is 2317.TW. Once it is deleted, 2330.TW moves up to row 0, which is chosen further
        // down.
        list.SelectItem(0);
        setup.SendMessage(WM_COMMAND, IDC_DELETE);

        // Triggers the remaining alert while the form is open. OK later stores the whole list, and
        // must not bring back the state from before.
        Force("price 2330.TW 1000");
        CHECK(PumpUntil([] { return CountAlerts() == 1; }));

        // The list must show the trigger before the row is chosen, or the form could be filled
        // with the old state.
        CHECK(PumpUntil([&] { return ShowsText(setup, "已觸發"); }));

        list.SelectItem(0);  // shows this alert in the form; since the symbol is changed there, OK makes a new alert
        setup.SetDlgItemText(IDC_SYMBOL, "2412");
        setup.SetDlgItemText(IDC_VALUE, "130");
        setup.PostMessage(WM_COMMAND, IDOK);
    });
    client.Command(FrameCommand::AlertSettings);
    // These are 2330.TW, which stays switched off after its trigger, and the new 2412.TW. The
    // deleted 2317.TW is gone.
    REQUIRE(GetAlertMgr()->GetAlerts().size() == 2);
    CHECK(!GetAlertMgr()->GetAlerts()[0].isEnabled);
    CHECK(!ShownHistory());
}

TEST_CASE("another symbol in the form is another alert, and leaves the chosen one")
{
    const CFreshDataFolder data;
    const CTestClient client;
    GetAlertMgr()->SetAlerts({{.symbol = "2330.TW", .value = 1000, .sound = "on another computer.wav"}});
    // The first round keeps the symbol, so the alert itself changes from 1000 to 1010. The second
    // has another symbol and adds an alert. The values also show that a comma between thousands
    // and full-width digits are understood.
    for (const auto& [symbol, value] : {std::pair{"2330", "1,010"}, {"2412", "１３０"}}) {
        WhenModal([=](CWnd& setup) {
            static_cast<CListCtrl&>(*setup.GetDlgItem(IDC_LIST)).SelectItem(0);
            setup.SetDlgItemText(IDC_SYMBOL, symbol);
            setup.SetDlgItemText(IDC_VALUE, value);
            setup.PostMessage(WM_COMMAND, IDOK);
        });
        client.Command(FrameCommand::AlertSettings);
    }
    REQUIRE(GetAlertMgr()->GetAlerts().size() == 2);
    CHECK(GetAlertMgr()->GetAlertPrices("2330.TW") == std::vector{1010.0});
    CHECK(GetAlertMgr()->GetAlertPrices("2412.TW") == std::vector{130.0});
    // The sound can't be chosen on this computer, but a change of the price must not lose it.
    CHECK(GetAlertMgr()->GetAlerts()[0].sound == "on another computer.wav");
}

TEST_CASE("who chose a condition for a further alert and typed no value keeps those that he has added")
{
    const CFreshDataFolder data;
    const CTestClient client;
    WhenModal([](CWnd& setup) {
        setup.SetDlgItemText(IDC_SYMBOL, "2330");
        setup.SetDlgItemText(IDC_VALUE, "1000");
        setup.SendMessage(WM_COMMAND, IDC_ADD);
        // The condition is changed by a key, as a user would do it. The form then holds a started
        // alert without a value, and OK must still keep the one that was added.
        setup.GetDlgItem(IDC_TEST)->SetFocus();
        PressKey(VK_DOWN);
        setup.SetDlgItemText(IDC_VALUE, "");
        setup.PostMessage(WM_COMMAND, IDOK);
    });
    client.Command(FrameCommand::AlertSettings);
    CHECK(GetAlertMgr()->GetAlertPrices("2330.TW") == std::vector{1000.0});
}

TEST_CASE("what is typed after a click into a field of the set-up replaces what stood there for the alert before")
{
    const CFreshDataFolder data;
    const CTestClient client;
    WhenModal([](CWnd& setup) {
        // The form is not emptied by the test between rounds. The click must select the old symbol
        // so that typing replaces it, and a new symbol must clear the value. 1010 and 1020 both
        // stay, because each was added as an alert of its own.
        for (const auto& [symbol, value] : {std::pair{"2330", "1010"}, {"2330", "1020"}, {"2412", "130"}}) {
            Click(*setup.GetDlgItem(IDC_SYMBOL));
            TypeText(symbol);
            CHECK(setup.GetDlgItemText(IDC_VALUE).empty());
            Click(*setup.GetDlgItem(IDC_VALUE));
            TypeText(value);
            setup.SendMessage(WM_COMMAND, IDC_ADD);
        }
        setup.PostMessage(WM_COMMAND, IDOK);
    });
    client.Command(FrameCommand::AlertSettings);
    CHECK(GetAlertMgr()->GetAlertPrices("2330.TW") == std::vector{1010.0, 1020.0});
    CHECK(GetAlertMgr()->GetAlertPrices("2412.TW") == std::vector{130.0});
}

TEST_CASE("where a code of an alert names several contracts, its user chooses one")
{
    const CFreshDataFolder data;
    const CTestClient client;
    WhenModal([](CWnd& setup) {
        setup.SetDlgItemText(IDC_SYMBOL, "FITX");
        setup.SetDlgItemText(IDC_VALUE, "22000");
        // Prepared inside the set-up's own handler, because OK opens this search on top of the
        // set-up.
        WhenModal([](CWnd& search) {
            REQUIRE(ClickText(search, "台指近月"));
            PressKey(VK_RETURN);
        });
        setup.PostMessage(WM_COMMAND, IDOK);
    });
    client.Command(FrameCommand::AlertSettings);
    REQUIRE(GetAlertMgr()->GetAlerts().size() == 1);
    CHECK(GetAlertMgr()->GetAlerts()[0].symbol == "FITXN*1.TF");
}

TEST_CASE("a click in the list does not drop what is typed into the form unasked")
{
    const CFreshDataFolder data;
    const CTestClient client;
    GetAlertMgr()->SetAlerts({{.symbol = "2330.TW", .value = 1000}});
    WhenModal([](CWnd& setup) {
        setup.SetDlgItemText(IDC_SYMBOL, "2412");
        // No keeps the typed symbol, and Yes drops it for the chosen alert. No must come first,
        // since the second round needs the typed text to be there still.
        for (const int answer : {IDNO, IDYES}) {
            WhenModal([&](CWnd& question) { question.PostMessage(WM_COMMAND, answer); });
            static_cast<CListCtrl&>(*setup.GetDlgItem(IDC_LIST)).SelectItem(0);
            PumpMessages();
            // Both sides must agree: 2412 is still in the form exactly when the answer was No.
            CHECK((setup.GetDlgItemText(IDC_SYMBOL) == "2412") == (answer == IDNO));
        }
        setup.PostMessage(WM_COMMAND, IDCANCEL);
    });
    client.Command(FrameCommand::AlertSettings);
}

TEST_CASE("the set-up outlasts the end of the session, and goes with the program")
{
    const CFreshDataFolder data;
    const CTestClient client;
    client.Command(FrameCommand::AlertHistory);
    const auto fillIn = [](CWnd& setup, cstr price) {
        setup.SetDlgItemText(IDC_SYMBOL, "2330");
        setup.SetDlgItemText(IDC_VALUE, price);
    };
    WhenModal([&](CWnd& setup) {
        fillIn(setup, "1000");
        // Ends the session from the service's side. The set-up must stay open and take its OK
        // without a login, while the history closes.
        Force("duplicate");
        CHECK(PumpUntil([] { return !IsLoggedIn() && !ShownHistory(); }));
        setup.PostMessage(WM_COMMAND, IDOK);
    });
    client.Command(FrameCommand::AlertSettings);

    WhenModal([](CWnd& login) { login.PostMessage(WM_COMMAND, IDOK); });
    LoginOrLogout();
    REQUIRE(PumpUntil(IsSessionLive));
    // The alert was confirmed while nobody was logged in. That it triggers now shows that it was
    // stored all the same.
    Force("price 2330.TW 1000");
    CHECK(PumpUntil([] { return CountAlerts() == 1 && ShownHistory(); }));

    // Fetched now, because the alert manager is gone once the program has closed.
    const Path folder = GetAlertMgr()->GetDataFolder();
    WhenModal([&](CWnd& setup) {
        fillIn(setup, "900");
        // Closes the program while the set-up is open. The typed alert at 900 was not confirmed,
        // so the saved list has only the one at 1000.
        CFrameMgr::Get()->PostMessage(WM_CLOSE);
    });
    client.Command(FrameCommand::AlertSettings);
    CHECK(PumpUntil([] { return !GetAlertMgr(); }));
    CHECK(LoadAlertList(folder).size() == 1);
}
