/*
 * Drives the whole client as a trading user would, by quote clicks, keys, menu commands and
 * settings sheets, and then compares what the windows show with the number of orders counted at
 * the broker. The cases run on a Desk, which creates its data folder before its client, so that a
 * client can be replaced while the folder stays. Orders pass from a quote or a form to an embedded
 * broker, whose answers are delayed, dropped or cut off by text commands. Steps inside a modal
 * window are registered with WhenModal before that window can appear, and results that come by
 * messages are awaited with PumpUntil.
 */
#include "app/commands/FrameCommands.h"
#include "frame/manager/FrameMgr.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelView.h"
#include "platform/controls/Edit.h"
#include "platform/dialogs/PropertySheet.h"
#include "services/Session.h"
#include "settings/system/UserFolders.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/client/TradeDeskTesting.h"
#include "tests/support/Testing.h"
#include "tests/trading/Trading.h"
#include "trade/frame/SendOrders.h"
#include "trade/frame/TradeWindows.h"
#include "trade/reports/QuickReportPaneWnd.h"
#include "trade/reports/TradeReportDlg.h"
#include "trade/reports/TradeReportPane.h"
#include "ui/html/Browser.h"
#include "ui/trade/bars/FormControls.h"

TEST_CASE_FIXTURE(Desk, "two main windows keep their accounts, and what belongs to neither means the one used last")
{
    // This user has more than one account, so that the two frames can show different ones.
    LogInAs("several");
    client->Command(FrameCommand::NewQuoteFrame);
    REQUIRE(PumpUntil([] { return GetFrameMgr()->GetFrameCount() == 2; }));
    const auto reports = [&](int frame) { return FindPane<CTradeReportPaneImpl>(client->Frame(frame)); };
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    const CString accounts[] = {"SIM0-0000003", "SIM0-0000004"};
    for (const int frame : {0, 1})
        REQUIRE(reports(frame)->ShowAccount(accounts[frame]));

    // A round sends from one frame and then looks at the reports of both, because an order sent in
    // one window must not switch the account shown in the other.
    for (const int frame : {0, 1}) {
        client->Frame(frame).SetForegroundWindow();
        // ClickQuote names no window, so the quote belongs to neither. It reaches the form of this
        // frame only because the frame was brought to the foreground just before.
        REQUIRE(ClickQuote(tsmc, Field::LimitDown));
        const auto& form = *client->Frame(frame).GetTradeDesk()->GetPaneManager().GetOrderBar();
        // This is a copy, so the account, side and volume set below change what is sent but not
        // what the form shows.
        COrder order = form.GetActiveTradeDlgInterface()->GetOrder();
        CHECK(order.prodId == tsmc);
        order.accountId = accounts[frame];
        order.bs = NyT_BS::Buy;
        order.vol = 1000;
        CMainFrame& window = client->Frame(frame);
        REQUIRE(window.GetTradeDesk()->GetOrderEntry().SendOrders(
                    *COrderGate::Admit(window, {&order}, AUTH_OPTION::New, {}))
                == 1);
        const auto sentAt = std::chrono::steady_clock::now();
        // The check is that nothing changes, so there is no event to wait for. Messages are pumped
        // for a fixed 1.5 seconds instead, which gives a late report time to do its harm.
        REQUIRE(PumpUntil([&] { return std::chrono::steady_clock::now() - sentAt > std::chrono::milliseconds(1500); }));
        for (const int shown : {0, 1})
            CHECK(reports(shown)->GetSelectedAccount()->accountId == accounts[shown]);
    }
}

TEST_CASE_FIXTURE(Desk, "while an order waits for its answer no other main window sends the same")
{
    // With a confirmation dialog in between, the two sends would not overlap as the case needs.
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    client->Command(FrameCommand::NewQuoteFrame);
    REQUIRE(PumpUntil([] { return GetFrameMgr()->GetFrameCount() == 2; }));
    std::vector<CTradeBar*> bars;
    for (const int frame : {0, 1}) {
        bars.push_back(client->Frame(frame).GetTradeDesk()->GetPaneManager().GetOrderBar());
        REQUIRE(bars.back()->ShowOrder(Trading::AboveTheAsk()));
    }
    // SendMessage returns only when the form has handled the button, so send() lasts until the
    // order is answered or refused.
    const auto send = [&](int frame) {
        auto& form = dynamic_cast<CWnd&>(*bars[frame]->GetActiveTradeDlgInterface());
        form.SendMessage(WM_COMMAND, FormControl::Send);
    };
    // The delay holds back the answer to the first order, so that the second attempt falls into
    // the wait.
    CEmbeddedServices::Shared()->Do("delay order 500");
    // The posted call does not run yet. It runs when send(1) pumps messages while it waits for its
    // answer, so frame 1 has its order under way when frame 0 tries the same one. That is why the
    // refusal is expected on bars[0].
    PostCall(bars[0]->m_hWnd, [&] { send(0); });
    send(1);  // sends from the frame in front, so no question is asked
    CHECK(CountOrdersAtBroker() == 1);
    CHECK(ShowsText(*bars[0], "剛送出相同的委託"));
}

TEST_CASE_FIXTURE(Desk, "the title tells whether reports are pushed")
{
    const auto shows = [&](cstr state) {
        // The text looked for has no closing bracket, so the title may go on after the state. The
        // wait is needed because the title follows the line with a delay.
        return PumpUntil([&] { return client->Frame().GetWindowText().Contains("[主動回報 : " + state); });
    };
    CHECK(shows("已連線"));
    CEmbeddedServices::Shared()->Do("line off");
    CHECK(shows("連線中"));
    CEmbeddedServices::Shared()->Do("line on");
    CHECK(shows("已連線"));
}

TEST_CASE_FIXTURE(Desk, "a session that the server begins anew takes no digit from an order that is being typed")
{
    // Types "1", lets the session begin anew, and types "5" without setting the focus again. Only
    // "15" passes: a refilled field would lose the 1, a selection made anew would leave just the
    // 5, and a moved focus would send the 5 elsewhere.
    const auto typeMeanwhile = [](CTradeBar& bar) {
        CWnd& quantity = *dynamic_cast<CWnd&>(*bar.GetActiveTradeDlgInterface()).GetDlgItem(FormControl::Quantity);
        quantity.SetFocus();
        // Selects what is in the field, so that the "1" replaces the quantity that stood there.
        PressKey('A', WithControl);
        TypeText("1");
        DoRelogin();
        REQUIRE(PumpUntil(IsSessionLive));
        TypeText("5");
        CHECK(quantity.GetWindowText() == "15");
    };
    // The same steps are taken in three order bars: that of the main frame, that of the trade
    // work-space, and the one inside a page.
    typeMeanwhile(OrderBar());
    REQUIRE(Get().OpenTradeView(GroupKind::Securities, TradeViewKind::Query));
    typeMeanwhile(*Get().GetTradeWorkView().GetTradeBar());

    REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔下單", 0));
    const CvelDoc& document = *dynamic_cast<CvelView&>(*client->Frame().GetActiveWorkView()).GetDocument();
    auto& page = dynamic_cast<CPageViewWnd&>(*document.GetRootWindow());
    // This bar lies within the quick report pane of the page, so it is searched from there. A
    // search from the frame could find another bar first.
    typeMeanwhile(*FindPane<CTradeBar>(*FindQuickReportPane(page, false)));
}

TEST_CASE_FIXTURE(Desk, "the bar hears of an order that got no answer also when the server begins a session anew")
{
    using namespace std::chrono_literals;
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    // The first look-up comes after 200 ms and the later ones almost at once, which keeps the test
    // short.
    DealMgr()->SetLookUpPauses({200ms, 1ms, 1ms});
    REQUIRE(ClickQuote(tsmc, Field::LimitDown));
    Click(Control(FormControl::Buy));
    // Given only now, just before Send, so that it is this order whose answer gets lost.
    CEmbeddedServices::Shared()->Do("order drop");
    Click(Control(FormControl::Send));
    // The slow login keeps the new session from being ready at once, so the search for the lost
    // order has to carry over from the old session to the new one.
    CEmbeddedServices::Shared()->Do("delay login 1000");
    DoRelogin();
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(PumpUntil([&] { return ShowsText(OrderBar(), "委託成功"); }));
    // One order at the broker shows that the success was found by looking it up and not by sending
    // the order again.
    CHECK(CountOrdersAtBroker() == 1);
}

TEST_CASE_FIXTURE(Desk, "who is choosing an account gets the one that he has marked, also when the session begins anew")
{
    LogInAs("several");
    auto& accounts = dynamic_cast<CComboBox&>(Control(FormControl::Account));
    accounts.SetFocus();
    accounts.ShowDropDown();
    // End marks the last entry while the list stays open. Nothing is chosen until Return is
    // pressed below.
    PressKey(VK_END);
    const int marked = accounts.GetCurSel();
    DoRelogin();
    REQUIRE(PumpUntil(IsSessionLive));
    // Handles what the new session may still have posted to the account list, so that a late
    // refill would be seen by the next check.
    PumpMessages();
    CHECK(accounts.GetCurSel() == marked);
    PressKey(VK_RETURN);
    CHECK(Entered().accountId == "SIM0-0000004");
}

TEST_CASE_FIXTURE(Desk, "an order leaves a closed report bar closed, and is counted on its button")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    // The command toggles, so it may be given only when the bar is shown; otherwise it would open
    // the bar.
    if (Get().GetPaneManager().IsShown(Bar::Report))
        client->Command(TradeCommand::ToggleReportBar);
    // Kept to show at the end that neither order has led the user to another page.
    const CView* page = client->Frame().GetActiveWorkView();
    ClickQuote(tsmc, Field::Bid);
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(false);
    SetCursorPos(0, 0);
    // Escape refuses the confirmation, so this first order is never sent and must not be counted.
    WhenModal([](CWnd&) { PressKey(VK_ESCAPE); });
    Control(FormControl::Send).SetFocus();
    PressKey(VK_SPACE);
    PumpMessages();
    // The text has no number after the dot, so it would match any count.
    CHECK_FALSE(ShowsText(client->Frame(), "回報列 ●"));

    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    Control(FormControl::Send).SetFocus();
    PressKey(VK_SPACE);
    CHECK(PumpUntil([&] { return ShowsText(client->Frame(), "回報列 ●1"); }));
    // Another stock, so that the second order is not a repeat of the one just sent.
    ClickQuote("2317.TW", Field::Bid);
    // The place is noted while the count is 1. When it becomes 2, the Send button must not shift
    // under the mouse of a user who clicks again.
    const CRect place = Control(FormControl::Send).GetWindowRect();
    Click(Control(FormControl::Send));
    REQUIRE(PumpUntil([&] { return CountOrdersAtBroker() == 2; }));
    PumpMessages();
    CHECK(Control(FormControl::Send).GetWindowRect() == place);
    CHECK(ShowsText(client->Frame(), "回報列 ●2"));
    CHECK(!Get().GetPaneManager().IsShown(Bar::Report));
    // Opening the report bar shows the user his orders, which clears the count from the button.
    client->Command(TradeCommand::ToggleReportBar);
    CHECK_FALSE(ShowsText(client->Frame(), "回報列 ●"));
    CHECK(!Get().IsInTradeWorkspace());
    CHECK(client->Frame().GetActiveWorkView() == page);
}

TEST_CASE_FIXTURE(Desk, "who ends the program while an order waits for its answer still gets it")
{
    // Without the delay the order could be answered before the posted close has its turn.
    CEmbeddedServices::Shared()->Do("delay order 1000");
    COrder order{.bs = NyT_BS::Buy, .vol = 1000, .prodId = tsmc, .accountId = "SIM0-0000001"};
    order.price = COrderUtil::GetExpectedPrice({.priceType = NyT_PT::LimitDown, .prodId = tsmc});
    // The close is only queued here. It runs when SendTradeOrders below pumps messages for its
    // answer, hence in the middle of the order.
    PostCall([] { CFrameMgr::Get()->CloseAllFrames(); });
    SendTradeOrders(*COrderGate::Admit(client->Frame(), {&order}, AUTH_OPTION::New, {}, COrderGate::Asks::InDoubt),
                    nullptr);
    // The answer is written into the order through its pointer, although the frames were told to
    // close in the meantime.
    CHECK(order.sendState == SendState::Accepted);
    // The close was put off and not dropped: the manager's window is gone once messages are
    // handled again.
    CHECK(PumpUntil([] { return !CFrameMgr::Get()->m_hWnd; }));
}

TEST_CASE_FIXTURE(Desk, "too many odd shares go as several orders only when the user has it so")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    ClickQuote(tsmc, Field::OddLast);
    // An odd-lot order takes at most 999 shares, so 2100 shares need three orders. While
    // splitsOddLots is off, nothing is sent at all.
    TypeQuantity("2100");
    Click(Control(FormControl::Send));
    CHECK(CountOrdersAtBroker() == 0);
    DealMgr()->GetTradeSetting()->splitsOddLots = true;
    CTradeSafeSetting& safety = DealMgr()->GetTradeSetting()->safety;
    // Switches on the amount rule alone, so that a refusal can come from no other rule for stocks.
    safety.stockMask = CTradeSafeSetting::MaxAmount;
    // The limit is 1,100,000 dollars. The case needs a price above about 524 dollars, where 2100
    // shares exceed it, and not above 1101, where 999 shares would.
    safety.maxAmount = 110;  // in units of 10,000 dollars: enough for each of the three orders, but not for their sum
    // The rule looks at the whole quantity before it is split, so none of the three parts may go
    // out.
    Click(Control(FormControl::Send));
    CHECK(CountOrdersAtBroker() == 0);
    CHECK(ShowsText(OrderBar(), "每筆委託股票金額不大於 110 萬元"));
    // An empty mask turns the rules for stocks off, and the same entry now goes as three orders.
    safety.stockMask = 0;
    Click(Control(FormControl::Send));
    CHECK(CountOrdersAtBroker() == 3);
}

TEST_CASE_FIXTURE(Desk, "the floating report bar keeps a tall and a wide size")
{
    // Docks the bar at an edge, lets it float from there, and returns the size of the floating
    // window.
    const auto shape = [&](UINT edge) {
        client->Command(edge);
        client->Command(TradeCommand::ReportBarFloats);
        for (const HWND handle : CWnd::GetTopLevelWindows()) {
            // The cast passes over windows of other kinds. The test for visibility is needed
            // because a report window may exist while it is hidden.
            if (const auto* bar = dynamic_cast<CTradeReportDlg*>(CWnd::FromHandle(handle));
                bar && bar->IsWindowVisible())
                return bar->GetWindowRect().Size();
        }
        // With no floating bar the size is 0 by 0, which fails both comparisons below, since
        // neither side is longer.
        return CSize();
    };
    Get().GetPaneManager().ShowBar(Bar::Report, true);
    // The left edge comes first and an edge where the bar lies flat second. The last check goes
    // back to the left, so a single size kept for both would be found out.
    const CSize tall = shape(TradeCommand::ReportBarLeft), wide = shape(TradeCommand::ReportBarLeft + 3);
    CHECK(tall.cx < tall.cy);
    CHECK(wide.cx > wide.cy);
    CHECK(shape(TradeCommand::ReportBarLeft) == tall);
}

TEST_CASE_FIXTURE(Desk, "a floating order bar docks when it is dragged to the top or bottom, but not to a side")
{
    auto& pane = dynamic_cast<CTradePane&>(*OrderBar().GetParent());
    // The cases build on each other. Left and the drag with Control leave the bar floating, and
    // its side is then still Top, as the first case set it. Only the last one changes it to
    // Bottom.
    const struct {
        Side edge;
        bool floats;
        Side side;
        HeldKeys held = NoKey;
    } cases[] = {{Side::Top, false, Side::Top},
                 {Side::Left, true, Side::Top},
                 {Side::Bottom, true, Side::Top, WithControl},
                 {Side::Bottom, false, Side::Bottom}};
    for (const auto& [edge, floats, side, held] : cases) {
        pane.Float(client->Frame().GetWindowRect().TopLeft() + CSize(100, 250));
        CRect pages = client->Frame().GetDlgItem(AFX_IDW_PANE_FIRST)->GetWindowRect();
        // The drop point is the middle of a narrow strip along the tested edge of the page area.
        CPoint target = TakeStrip(pages, edge, 10).CenterPoint();
        // Fetched after Float in each round, because the parent of the pane is another window when
        // it floats than when it is docked.
        const CWnd& window = *pane.GetParent();
        window.ScreenToClient(&target);
        // Both points count from the client area of the floating window. The start has a negative
        // y, so it lies above that area, in the caption by which a window is dragged.
        Drag(window, {30, -10}, target, held);
        CHECK(pane.IsFloating() == floats);
        CHECK(pane.GetSide() == side);
    }
}

TEST_CASE_FIXTURE(Desk, "an order's menu shows what the account holds of its stock, and its credit")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    ClickQuote(tsmc, Field::Last);
    TypeQuantity("1");
    Click(Control(FormControl::Send));
    Get().GetPaneManager().ShowBar(Bar::Report, true);
    auto* orders = FindPane<CXTPReportControl>(*FindPane<CTradeReportPane>(client->Frame()));
    REQUIRE(orders);
    REQUIRE(PumpUntil([&] { return ShowsText(*orders, "台積電"); }));

    // Stays false if the menu or the window behind it never opens, so the last check also covers
    // steps that did not run.
    bool isShown = false;
    orders->SetFocus();
    PressKey(VK_HOME);
    // Two modal windows follow each other: the menu of the order, and the window that its last
    // entry opens. The steps for the second are registered inside the first, before Return is
    // pressed.
    WhenModal([&](CWnd&) {
        WhenModal([&](CWnd& quota) {
            // The credit arrives after the window has opened, so it is awaited. Escape follows in
            // either case, or the window would keep the test from going on.
            isShown = PumpUntil([&] { return ShowsText(quota, "融資"); });
            PressKey(VK_ESCAPE);
        });
        PressKey(VK_UP);  // the last entry
        PressKey(VK_RETURN);
    });
    // Opens the menu for the row that Home has selected. The call comes back after both windows
    // are closed.
    PressKey(VK_APPS);
    CHECK(isShown);
}

TEST_CASE_FIXTURE(Desk, "the trade book and the order folder open with the keys where the user goes on")
{
    client->Command(TradeCommand::OpenBook);
    CWnd& book = *CTradeWindows::Find(TradeWindowKind::Book)->GetWindow();
    CHECK(book.IsChild(CWnd::GetFocus()));
    // Reaches the query button by the Tab key alone, which works only if the focus began inside
    // the book.
    TabTo("查詢");

    DealMgr()->GetTradeSetting()->priceToOrder = true;
    // The stock in the order bar is noted before the folder takes two codes. The bar must show the
    // same one at the end, even with priceToOrder set.
    const CString below = Entered().prodId;
    client->Command(TradeCommand::OpenOrderFolder);
    TypeText("2317");
    PressKey(VK_RETURN);
    CWnd& folder = *CTradeWindows::Find(TradeWindowKind::OrderFolder)->GetWindow();
    CHECK(ShowsText(folder, "鴻海"));
    REQUIRE(FindPane<CXTPReportControl>(folder));
    // The first code was typed where the folder put the focus. The second is typed on its table,
    // which must take it too.
    FindPane<CXTPReportControl>(folder)->SetFocus();
    TypeText("1504");
    PressKey(VK_RETURN);
    CHECK(ShowsText(folder, "東元"));
    PumpMessages();
    CHECK(Entered().prodId == below);
}

TEST_CASE_FIXTURE(Desk, "a code that is typed after a press on a button of the report bar goes to the page")
{
    CTradeReportPane* reports = FindPane<CTradeReportPane>(client->Frame());
    REQUIRE(reports);
    // The click leaves the focus on a button, which has no use for digits. They have to find their
    // way to the page, whose stock the order bar then shows.
    Click(*reports->GetDlgItem(CTradeReportPane::IDC_QUERY));
    TypeText("2317");
    PressKey(VK_RETURN);
    CHECK(Entered().prodId == "2317.TW");
}

TEST_CASE_FIXTURE(Desk, "what is typed on the table of the report bar begins in the order bar, composed or not")
{
    CTradeReportPane* reports = FindPane<CTradeReportPane>(client->Frame());
    REQUIRE(reports);
    // Both lambdas are wrapped in std::function, because the elements of a braced list need one
    // common type.
    for (const auto& type : {std::function([] { TypeText("2"); }), std::function([] { ComposeText("ㄏ"); })}) {
        // Set again in each round, since the first round has moved the focus to the order bar.
        reports->GetDescendantWindow(CTradeReportPane::IDC_ORDERS)->SetFocus();
        type();
        CHECK(Control(FormControl::Symbol).HasFocus());
    }
    // Ends the composition that the second round has begun.
    ComposeText("");
}

TEST_CASE_FIXTURE(Desk, "a logout closes the browser windows with the user's own pages, and no others")
{
    constexpr UINT brokersStartPage = 6499;
    REQUIRE(IEBrowser("http://127.0.0.1:1/"));
    const HWND general = HandleOf(TopmostShownWindow());
    client->Command(brokersStartPage);
    const HWND personal = HandleOf(TopmostShownWindow());
    // If the command had opened no window of its own, both handles would be the same and the
    // checks after the logout would mean nothing.
    REQUIRE(personal != general);
    Logout();
    // Waits for the personal window to go first, so that the general one is looked at after the
    // closing is done.
    CHECK(PumpUntil([&] { return !IsWindow(personal); }));
    CHECK(IsWindow(general));
}

TEST_CASE_FIXTURE(Desk, "places of the bars and the last group survive a restart from the trade work-space")
{
    client->Command(TradeCommand::OrderBarTop);
    client->Command(TradeCommand::ToggleReportBar);
    client->Command(GroupKind::FirstId + GroupKind::Derivatives);
    // Destroys the running client before it builds a new one. The data folder is a member of its
    // own and stays, which makes this a restart. References into the old client would dangle, so
    // everything below is looked up anew.
    client.emplace();
    CHECK(OrderBar().IsWindowVisible());
    // A bar that ends where the page area begins, or above it, is docked at the top.
    CHECK(OrderBar().GetWindowRect().bottom <= client->Frame().GetMDIClient()->GetWindowRect().top);
    CHECK(!Get().GetPaneManager().IsShown(Bar::Report));
    client->Command(TradeCommand::ShowTradeWorkspace);
    CHECK(Get().GetTradeWorkView().GetGroupKind() == GroupKind::Derivatives);
}

TEST_CASE_FIXTURE(
    Desk, "with settings by account each user has his own places of the bars, and style and columns of the reports")
{
    const auto report = [&](ReportSide side) -> CAuthMatchReportCtrl& {
        return FindPane<CTradeReportPane>(client->Frame())->GetReport(side);
    };
    const auto showsFills = [&] { return report(ReportSide::Fills).IsWindowVisible(); };
    // Names the column in second place by its item index, which stays with the column when it is
    // moved.
    const auto secondColumn = [&] { return report(ReportSide::Orders).GetColumnSpans()[1].column->GetItemIndex(); };
    const auto hasOrdersOnTop = [&] {
        return OrderBar().GetWindowRect().bottom <= client->Frame().GetMDIClient()->GetWindowRect().top;
    };
    // Both users get the setting before either logs in, so that what demo changes is kept for him
    // alone.
    for (cstr user : {"demo", "demo2"})
        KeepSettingsByAccount(true, user);
    Get().GetPaneManager().ShowBar(Bar::Report, true);
    LogInAs("demo");
    client->Command(TradeCommand::OrderBarTop);
    REQUIRE_FALSE(showsFills());
    FindPane<CTradeReportPane>(client->Frame())->SendMessage(WM_COMMAND, CTradeReportPane::IDC_STYLE);
    REQUIRE(showsFills());
    const int usual = secondColumn();
    const std::vector<ColumnSpan> spans = report(ReportSide::Orders).GetColumnSpans();
    const int moved = spans[3].column->GetItemIndex();
    // Drags the header of the fourth column onto that of the second. The spans and the index were
    // read before, because the drag changes them.
    Drag(report(ReportSide::Orders), {spans[3].left + 20, 10}, {spans[1].left + 10, 10});
    REQUIRE(secondColumn() == moved);
    LogInAs("demo2");
    CHECK(PumpUntil([&] { return !showsFills(); }));
    // demo2 sees the usual column, the first style and the bar away from the top, so nothing of
    // demo's has passed to him.
    CHECK(secondColumn() == usual);
    CHECK_FALSE(hasOrdersOnTop());
    LogInAs("demo");
    CHECK(PumpUntil(showsFills));
    CHECK(hasOrdersOnTop());
    CHECK(secondColumn() == moved);
}

TEST_CASE_FIXTURE(Desk, "a limit on the amount is checked when it is set, and counts a market order at the day's limit")
{
    constexpr int amountRule = 1217, amountField = 1122, sharedPage = 1;
    const double limitUp = COrderUtil::GetExpectedPrice({.priceType = NyT_PT::LimitUp, .prodId = tsmc});
    // The largest whole limit that one lot of 1000 shares at limit-up exceeds. At 1,100 dollars,
    // 1,099,999 / 10,000 gives 109, which is 1,090,000 dollars. Without the - 1 it would be 110,
    // and the lot would just fit.
    const int justBelow = static_cast<int>(limitUp * 1000 - 1) / CTradeSafeSetting::amountUnit;
    WhenModal([&](CWnd& window) {
        auto& sheet = dynamic_cast<CPropertySheet&>(window);
        CPropertyPage& page = *sheet.GetActivePage();
        Click(*page.GetDlgItem(amountRule));
        for (const auto& [typed, problem] : {std::pair("0", "股票金額不得為0"), {"1.5", "每筆委託股票金額不大於"}}) {
            page.SetDlgItemText(amountField, typed);
            // Leaves the page before OK, so that the client has to come back to it by itself to
            // put the focus on the wrong entry.
            sheet.SetActivePage(sharedPage);
            WhenModal([text = problem](CWnd& box) {
                CHECK(ShowsText(box, text));
                box.PostMessage(WM_COMMAND, IDOK);
            });
            // Sent and not posted, so that the message box has been answered by the time the next
            // two checks run.
            sheet.SendMessage(WM_COMMAND, IDOK);
            CHECK(page.GetDlgItem(amountField)->HasFocus());
            CHECK(page.GetDlgItemAs<CEdit>(amountField)->IsWrongEntry());
        }
        page.SetDlgItemText(amountField, std::to_string(justBelow));
        sheet.PostMessage(WM_COMMAND, IDOK);
    });
    client->Command(TradeCommand::SafetySettings);

    // Reads the file and not the settings in memory, so the limit must have been saved.
    const CTradeSafeSetting safety = CTradePriceSetting::Load(DealMgr()->GetTradeSettingFile()).safety;
    COrder order{.bs = NyT_BS::Buy, .price = COrderUtil::GetFitPrice(tsmc, NyT_BS::Buy), .vol = 1000, .prodId = tsmc};
    CHECK(safety.Allows(order));
    // Only the price type changes. The order passed at its own price, and is refused now because a
    // market order counts at limit-up.
    order.priceType = NyT_PT::Market;
    CHECK(!safety.Allows(order));
}

TEST_CASE_FIXTURE(Desk,
                  "the stock that was typed last as never ordered is not ordered, also when no button has added it")
{
    constexpr int excludedRule = 1220, editExcluded = 1101, excludedField = 1121;
    WhenModal([&](CWnd& sheet) {
        CWnd& page = *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
        Click(*page.GetDlgItem(excludedRule));
        WhenModal([&](CWnd& dialog) {
            dialog.GetDlgItem(excludedField)->SetFocus();
            TypeText("2317");
            // Return takes this code, but the next one is typed over it. Only the code that stands
            // in the field at OK ends up in the list.
            PressKey(VK_RETURN);
            TypeText("2330");
            dialog.PostMessage(WM_COMMAND, IDOK);
        });
        // Returns when the inner dialog is closed, so the OK for the sheet comes after it.
        Click(*page.GetDlgItem(editExcluded));
        sheet.PostMessage(WM_COMMAND, IDOK);
    });
    client->Command(TradeCommand::SafetySettings);
    CHECK(DealMgr()->GetTradeSetting()->safety.excludedProducts == std::vector<CString>{tsmc});
}

TEST_CASE_FIXTURE(Desk, "what the trade settings sheet changes counts only after OK")
{
    constexpr int personalPage = 2, clearAll = 1216;
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    // Cancel comes first, while the value from before is still there: 0x0400 must stay. The same
    // click on the same button followed by OK turns it into 0x1702.
    for (const auto& [button, word] : {std::pair(IDCANCEL, 0x0400), {IDOK, 0x1702}}) {
        WhenModal([&, button = button](CWnd& window) {
            auto& sheet = dynamic_cast<CPropertySheet&>(window);
            sheet.SetActivePage(personalPage);
            Click(*sheet.GetActivePage()->GetDlgItem(clearAll));
            sheet.PostMessage(WM_COMMAND, button);
        });
        client->Command(TradeCommand::TradeSettings);
        CHECK(DealMgr()->GetTradeSetting()->afterSecurities == word);
    }
}

TEST_CASE_FIXTURE(Desk, "the page of trade defaults puts the usual quantities and sides of all markets in order")
{
    constexpr int defaultsPage = 4;
    auto& markets = DealMgr()->GetTradeSetting()->markets;
    // The sheet gets no entry at all; showing the page and pressing OK is enough. The 600 pieces
    // become 0, while the 999 shares stay and also reach the emerging stocks.
    markets[NyT_DEAL::Securities] = {.defaultSide = NyT_BS::Sell, .defaultPieces = 600, .defaultShares = 999};
    // The 100 pieces are kept, but the side becomes Sell, as for securities.
    markets[NyT_DEAL::Futures] = {.defaultSide = NyT_BS::Buy, .defaultPieces = 100};
    WhenModal([&](CWnd& sheet) {
        dynamic_cast<CPropertySheet&>(sheet).SetActivePage(defaultsPage);
        sheet.PostMessage(WM_COMMAND, IDOK);
    });
    client->Command(TradeCommand::TradeSettings);

    const struct {
        int dealType, pieces, shares;
    } cases[] = {{NyT_DEAL::Securities, 0, 999}, {NyT_DEAL::Emerging, 0, 999}, {NyT_DEAL::Futures, 100, 0}};
    for (const auto& c : cases) {
        INFO(c.dealType);
        CHECK(markets[c.dealType].defaultPieces == c.pieces);
        CHECK(markets[c.dealType].defaultShares == c.shares);
        CHECK(markets[c.dealType].defaultSide == NyT_BS::Sell);
    }
}

TEST_CASE_FIXTURE(Desk, "trade settings that cannot be saved say so")
{
    const Path file = DealMgr()->GetTradeSettingFile();
    std::filesystem::remove(file);
    // A folder that is not empty now has the name of the settings file, so the file can be neither
    // written nor put in its place. The file had to be removed first, or the folder could not be
    // created.
    std::filesystem::create_directories(file / "in the way");
    bool wasTold = false;
    WhenModal([&](CWnd& sheet) {
        // The OK is only queued, so the steps for the error box are registered before it takes
        // effect.
        sheet.PostMessage(WM_COMMAND, IDOK);
        WhenModal([&](CWnd& box) {
            wasTold = ShowsText(box, "無法儲存設定");
            box.PostMessage(WM_COMMAND, IDOK);
        });
    });
    client->Command(TradeCommand::TradeSettings);
    CHECK(wasTold);
}
