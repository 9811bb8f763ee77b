/*
 * Runs the report panes in real windows against the embedded broker. Most tests use ReportDesk:
 * they place orders or send commands to the broker with Do, wait with AwaitBroker or Settle, and
 * then read rows, painted texts or the chosen account. Place waits until the report agrees with
 * the broker, so Send is used instead where the report is hidden or shows another account. Timer
 * messages are sent by hand to avoid waiting for the real timer. The last tests cover the floating
 * dialog and the trade query pane, with its layouts, filter and stored settings.
 */
#include "modules/login/LoginInfo.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/xml/XmlDoc.h"
#include "panekit/framework/testing/TestPage.h"
#include "platform/resources/Resources.h"
#include "platform/settings/RegConfig.h"
#include "tests/trading/Trading.h"
#include "trade/reports/QuickReportPaneWnd.h"
#include "trade/reports/QuickReportWnd.h"
#include "trade/reports/ReportTesting.h"
#include "trade/reports/TradeReportDlg.h"

TEST_CASE_FIXTURE(ReportDesk, "orders and fills follow the broker, also after being hidden and after a new login")
{
    Place(FarBelow());
    Place(AboveTheAsk(2000));
    // The newer order, filled at once, is in the first row; the one far below the market waits in
    // the second.
    CHECK(Column(Filled) == Texts{"2,000", "0"});
    CHECK(orders.IsMarked(*orders.GetRows().GetRecordData(0)->order));

    pane.ShowWindow(SW_HIDE);
    // Sent without Place, which would wait for rows that a hidden report doesn't load.
    COrder unseen = AboveTheAsk(3000);
    Send(unseen);
    // A hidden pane drops its rows and starts no query. Showing it again has to bring all three
    // orders, including the one it never saw.
    REQUIRE(PumpUntil([&] { return orders.GetRowCount() == 0; }));
    CHECK(!pane.IsQuerying());
    pane.ShowWindow(SW_SHOW);
    AwaitBroker();
    CHECK(orders.GetRowCount() == 3);

    // Makes the broker refuse the next order with this text, which the click on its status then
    // has to show.
    Do("order refuse 1234 nomoney");
    Place(FarBelow());
    KeepPicture(host, "report-bar");
    // Has to be set up before the click, because the message box keeps the click from returning
    // until it is closed.
    WhenModal([&](CWnd& box) {
        CHECK(ShowsText(box, "nomoney"));
        PressKey(VK_RETURN);
    });
    Click(orders, MiddleOf(pane, 0, Status));

    TradeLogout();
    TellLogin(false);
    CHECK(orders.GetRowCount() == 0);
    CHECK(ShowsText(orders, "請登入系統"));
    TradeLogin("demo");
    TellLogin(true);
    AwaitBroker();
    // Three orders from before and the refused one: the rows come back from the broker after the
    // login.
    CHECK(orders.GetRowCount() == 4);
}

TEST_CASE_FIXTURE(ReportDesk, "what was filled while the line was down shows when it is back, under the same account")
{
    const COrder waiting = FarBelow(5000);
    Place(waiting);
    Do("line off");
    // This query can't succeed while the line is down, and the row already there must survive it.
    pane.SendMessage(WM_TRADE_QUERIED);
    Settle(pane);
    CHECK(orders.GetRowCount() == 1);
    // The price reaches the waiting order between "line off" and "line on", so the pane has to
    // learn of the fill after the line is back.
    Do(fmt::format("price {} {} 2", tsmc, waiting.price));
    Do("line on");
    REQUIRE(PumpUntil([&] { return pane.GetReport(Fills).GetRowCount() > 0; }));
    AwaitBroker();
    VELSSetUserInfo(LoginItem::ReportFlags, "10");
    pane.SendMessage(WM_TIMER, 9239);
    CHECK(pane.GetSelectedAccount()->accountId == stocks);

    Place(NewOrder(tsmc, NyT_BS::Sell, PriceOf(tsmc, NyT_PT::LimitUp), 1000));
    COrder future = NewOrder(nearFuture, NyT_BS::Buy, PriceOf(nearFuture, NyT_PT::LimitUp), 1);
    std::size_t sent = 0;
    // Sends a futures order, either as if the user had pressed for it in the host window or like
    // one that fires by itself. `sent` counts the futures orders so far; it is both the mark to
    // wait for and the number expected in the text of the other market.
    const auto sendFuture = [&](bool byPress = true) {
        byPress ? SendFrom(host, {&future}, true) : Send(future);
        REQUIRE(PumpUntil([&] { return Orders(futures).size() > sent; }));
        ++sent;
        pane.SendMessage(WM_TIMER, 9239);
    };
    // The pointer rests first on the list and then on a button of the pane, as both count as using
    // the report.
    for (const CWnd* used : {static_cast<CWnd*>(&orders), pane.GetDlgItem(Pane::IDC_SELECT)}) {
        // New orders of another market don't switch the report while the pointer is over it, nor after the pointer has
        // left.
        MoveMouse(*used, {2, 2});
        sendFuture();
        // Moves the pointer out above the window. The timer message after it gives the pane a
        // chance to switch, which it must not take.
        MoveMouse(host, {2, -50});
        pane.SendMessage(WM_TIMER, 9239);
        CHECK(pane.GetSelectedMarket() == ReportMarket::Stock);
    }
    // the report switches to the other market only while no order is ticked, and for no order that fires by itself
    for (const auto& [isTicked, byPress] : {std::pair(true, true), {false, false}, {false, true}}) {
        // The case that switches the report comes last, since the others expect it to be on stocks
        // still. Two orders were sent in the loop above, so the expected counts are 3, 4 and 5, of
        // which 5 must not show because the report has switched.
        orders.CheckOrders([=](const COrder&) { return isTicked; });
        sendFuture(byPress);
        const bool stays = isTicked || !byPress;
        CHECK((pane.GetSelectedMarket() == ReportMarket::Stock) == stays);
        CHECK(ShowsText(pane, fmt::format("期權 ●{}", sent)) == stays);
    }
    // Possible only now that the report shows the futures account.
    AwaitBroker(futures);
}

TEST_CASE_FIXTURE(ReportDesk, "the order just sent stays in sight when another account had older news")
{
    SendFutureWhileLookingAtStocks();
    // This stock order is newer than the futures order, so the report has no reason to leave
    // stocks once the pointer is gone.
    Place(FarBelow());
    MoveMouse(host, {2, -50});
    pane.SendMessage(WM_TIMER, 9239);
    CHECK(pane.GetSelectedMarket() == ReportMarket::Stock);
}

TEST_CASE_FIXTURE(ReportDesk, "an account that the user has chosen stays when another had older news")
{
    SendFutureWhileLookingAtStocks();
    // A choice by hand outweighs the waiting news about futures, even after the pointer has left.
    REQUIRE(ClickText(pane, "複委託"));
    MoveMouse(host, {2, -50});
    pane.SendMessage(WM_TIMER, 9239);
    CHECK(pane.GetSelectedMarket() == ReportMarket::Overseas);
}

TEST_CASE_FIXTURE(ReportDesk, "a list that was scrolled keeps its place when orders come")
{
    // Twelve orders are more than the window can show. The first, with 1,000 shares, ends up at
    // the bottom.
    for (int lots = 1; lots <= 12; ++lots)
        Place(FarBelow(lots * 1000));
    orders.SetFocus();
    PressKey(VK_END);
    const CPoint last = FindPaintedText(orders, "1,000")->rect.CenterPoint();
    // The new order goes in above the visible part, so the list has to scroll along by one row to
    // keep the others at the same spot.
    Place(FarBelow(20000));
    // Makes sure that the list was scrolled at all; at the top the next check would prove nothing.
    REQUIRE(orders.GetTopIndex() > 0);
    CHECK(FindPaintedText(orders, "1,000")->rect.CenterPoint() == last);
}

TEST_CASE_FIXTURE(ReportDesk, "one long text from the broker leaves the other columns in sight")
{
    NyTP_QUERYORDER_RECORD order{{.product = "2330.TW", .side = NyTP_Side::Buy, .price = 900, .oid = "1"}};
    order.stateText = CString(500, 'x');
    // Given to the report directly, without the broker, as a span of one record.
    orders.ShowChanges({&order, 1});
    CHECK(orders.GetColumns()->GetTotalWidth() < host.GetClientRect().Width());
}

TEST_CASE_FIXTURE(ReportDesk, "the broker cancels the side that was chosen from the menu, and no other")
{
    // One buy and one sell order, both priced so that they wait and can be cancelled.
    Place(FarBelow());
    Place(NewOrder(tsmc, NyT_BS::Sell, PriceOf(tsmc, NyT_PT::LimitUp), 1000));
    // Joins the side of each order that has a cancelled quantity, so "S" means that the sell order
    // was cancelled and the buy order was not.
    const auto cancelled = [&] {
        CString sides;
        for (const COrder& order : Orders(stocks))
            sides += order.cancelVol > 0 ? CString(1, order.bs) : CString();
        return sides;
    };
    // The menu is modal, so the answer is prepared before the click that opens it. The entry is
    // captured by value, because the callback runs later.
    const auto choose = [&](cstr entry) {
        WhenModal([=](CWnd& menu) { CHECK(ClickText(menu, entry)); });
        Click(*pane.GetDlgItem(Pane::IDC_SELECT));
    };
    choose("全部選取");
    choose("全部清除");
    // Everything was ticked and cleared again, so there is nothing to cancel. The tick on the sell
    // orders then enables the button.
    CHECK_FALSE(pane.GetDlgItem(Pane::IDC_CANCEL_TICKED)->IsWindowEnabled());
    choose("賣單全選");
    Click(*pane.GetDlgItem(Pane::IDC_CANCEL_TICKED));
    AwaitBroker();
    CHECK(cancelled() == "S");
}

TEST_CASE_FIXTURE(ReportDesk, "rows of one account never show under another")
{
    Place(FarBelow());
    Click(*pane.GetDlgItem(Pane::IDC_QUERY));
    // Asks again and then changes the market at once, so that answers for stocks may arrive when
    // the report already shows futures.
    pane.SendMessage(WM_COMMAND, Pane::IDC_QUERY);
    pane.SendMessage(WM_COMMAND, CTradeReportPane::IDC_FIRST_MARKET + 1);
    CHECK(orders.GetRowCount() == 0);
    Settle(pane);
    CHECK(pane.GetSelectedAccount()->accountId == futures);
    // Checked again after Settle: a late answer for the stock account must not have put its rows
    // here.
    CHECK(orders.GetRowCount() == 0);

    COrder stock = FarBelow();
    notices.clear();
    Send(stock);
    // Waits for the notice itself, as the report has nothing to show for it. Without this wait the
    // next check could pass before the news has come.
    REQUIRE(PumpUntil([&] { return !notices.empty(); }));
    CHECK(orders.GetRowCount() == 0);
    // Leads to the account that the news is about, where both stock orders are listed.
    Click(*pane.GetDlgItem(Pane::IDC_STATE));
    AwaitBroker();
    CHECK(orders.GetRowCount() == 2);
}

TEST_CASE_FIXTURE(ReportDesk, "what another account told goes with its day")
{
    pane.SendMessage(WM_COMMAND, CTradeReportPane::IDC_FIRST_MARKET + 1);
    COrder stock = FarBelow();
    notices.clear();
    Send(stock);
    REQUIRE(PumpUntil([&] { return !notices.empty(); }));
    // The next day empties the broker's list, so the news about the stock order has lost its
    // object and the click must not lead to that account any more.
    Do("time 20250304-100000");
    REQUIRE(PumpUntil([&] { return Orders(stocks).empty(); }));
    Settle(pane);
    Click(*pane.GetDlgItem(Pane::IDC_STATE));
    CHECK(pane.GetSelectedAccount()->accountId == futures);
}

TEST_CASE("of several accounts under one ID each shows its own orders, though the broker answers for all")
{
    // Not a fixture, because the desk needs a user with several accounts.
    ReportDesk bar("several");
    // The map is sorted by account, so the loops end with SIM0-0000004. The check after them
    // relies on this.
    const std::map<CString, int> shares = {{"SIM0-0000003", 1000}, {"SIM0-0000004", 2000}};
    for (const auto& [account, quantity] : shares) {
        COrder order = bar.FarBelow(quantity);
        order.accountId = account;
        REQUIRE(bar.Send(order));
    }
    for (const auto& [account, quantity] : shares) {
        INFO(account);
        REQUIRE(bar.Orders(account).size() == 1);
        bar.pane.ShowAccount(account);
        bar.pane.SendMessage(WM_COMMAND, Pane::IDC_QUERY);
        Settle(bar.pane);
        // Exactly one row, although the answer of the broker has the orders of both accounts.
        // Different quantities tell them apart.
        REQUIRE(bar.orders.GetRows().GetCount() == 1);
        CHECK(bar.orders.GetRows().GetRecordData(0)->order->vol == quantity);
    }

    const auto isShown = [&](cstr account) { return ShowsText(bar.pane, account); };
    // With the same user the pane keeps the account that was shown last.
    bar.pane.SwitchService({}, true);
    CHECK(isShown("SIM0-0000004"));
    // Going from "several" to "another" is a change of user. The account chosen before is then
    // forgotten, and the first one shows.
    for (const char* user : {"several", "another"})
        TradeHub()->SetTradeUser(DealMgr()->GetActServiceTSID(), user);
    bar.pane.SwitchService({}, true);
    CHECK(isShown("SIM0-0000003"));
}

TEST_CASE_FIXTURE(ReportDesk, "a spread takes two rows, of which the first has the buttons")
{
    pane.SendMessage(WM_COMMAND, CTradeReportPane::IDC_FIRST_MARKET + 1);
    // The price of a spread is the difference of its two legs, so it can be negative.
    COrder spread = NewOrder(nearFuture, NyT_BS::Buy, -300, 2);
    spread.dealType = NyT_DEAL::FuturesCombination;
    spread.tradeType = NyT_TT::FuturesSpread;
    spread.prodId2 = "FITXN*2.TF";
    REQUIRE(Send(spread));
    AwaitBroker(futures);
    KeepPicture(host, "report-spread");
    // Quantities belong to the order as a whole and stand in the first row only, while kind and
    // product differ for each leg.
    CHECK(Column(Ordered) == Texts{"2", ""});
    // Buying this spread means selling the first leg and buying the second.
    CHECK(Column(Kind)[0].Contains("賣出"));
    CHECK(Column(Kind)[1].Contains("買進"));
    CHECK(Column(Product)[0] != Column(Product)[1]);
    REQUIRE(ClickText(orders, "刪單"));
    AwaitBroker(futures);
    CHECK(Column(Cancelled) == Texts{"2", ""});
}

TEST_CASE_FIXTURE(ReportDesk, "orders abroad count lots, their fills shares")
{
    pane.SendMessage(WM_COMMAND, CTradeReportPane::IDC_FIRST_MARKET + 2);
    const CString account = pane.GetSelectedAccount()->accountId;
    // One of the two buy orders is filled at once, and the other waits, so that there is something
    // to cancel.
    for (const double price : {500, 10}) {
        COrder order{.dealType = NyT_DEAL::SubBrokerage,
                     .tradeType = NyT_TT::SubBrokerage,
                     .bs = NyT_BS::Buy,
                     .orderType = OverseasOrderType::Limit,
                     .price = price,
                     .prodId = "0005.HK",
                     .accountId = account};
        // Set after the initializer, since the lot size is asked from the order with its product.
        // The fill of 2 lots is 800 shares, so a lot has 400 here.
        order.vol = 2 * order.GetVolUnit();
        REQUIRE(Send(order));
    }
    AwaitBroker(account.c_str());
    KeepPicture(host, "report-overseas");
    CHECK(Column(Ordered) == Texts{"2 張", "2 張"});
    CHECK(Column(FillQuantity, Fills) == Texts{"800 股"});
    REQUIRE(ClickText(orders, "刪單"));
    AwaitBroker(account.c_str());
    CHECK(Column(Cancelled) == Texts{"0", "2 張"});
}

TEST_CASE_FIXTURE(ReportDesk, "a failed query leaves the rows; where there are none it shows its reason")
{
    AccInfo account = DealMgr()->GetAccounts()[0], withoutKey = account;
    withoutKey.tradeKey = "wrong";
    // Lets one query fail: the account with the wrong key takes the place of the right one, which
    // is put back afterwards. The button must work again, so that the user can retry.
    const auto failToQuery = [&] {
        service->AddAccount(withoutKey);
        pane.SendMessage(WM_TRADE_QUERIED);
        Settle(pane);
        CHECK(pane.GetDlgItem(Pane::IDC_QUERY)->IsWindowEnabled());
        service->AddAccount(account);
    };
    // Without rows, the list itself shows the error.
    failToQuery();
    CHECK(ShowsText(orders, "錯誤代碼"));
    Place(FarBelow());
    // With a row present, the row stays and the reason is kept as the text that says why the rows
    // may be outdated.
    failToQuery();
    CHECK(orders.GetRowCount() == 1);
    CHECK(orders.GetWhyOutdated().Contains("錯誤代碼"));
    // Notices still add rows after a failed query, and only the next good query clears the reason.
    Place(FarBelow());
    CHECK(orders.GetRowCount() == 2);
    pane.SendMessage(WM_TRADE_QUERIED);
    Settle(pane);
    CHECK(orders.GetWhyOutdated() == "");

    // The wrong key is in place before the day changes, so a query caused by the new day fails
    // too. Rows of the day before must go even then.
    service->AddAccount(withoutKey);
    Do("time 20250304-100000");
    failToQuery();
    CHECK(orders.GetRowCount() == 0);
    CHECK(ShowsText(orders, "錯誤代碼"));
}

TEST_CASE_FIXTURE(ReportDesk, "the orders of the day before leave the report")
{
    // A filled order, so that both orders and fills have a row to lose.
    Place(AboveTheAsk());
    Do("time 20250304-100000");
    pane.SendMessage(WM_TRADE_QUERIED);
    REQUIRE(PumpUntil([&] { return orders.GetRowCount() == 0; }));
    CHECK(pane.GetReport(Fills).GetRowCount() == 0);
}

TEST_CASE_FIXTURE(ReportDesk, "layout and splitter are kept")
{
    const CRect left = orders.GetRectInParent();
    // Starts one pixel to the right of the orders, on the splitter. The host is 1500 wide, so 375
    // is the share of 0.25 expected below.
    Drag(pane, {left.right + 1, 100}, {375, 100});
    CHECK(orders.GetRectInParent().right == 375);
    pane.AdjustLayoutToDock(true);
    KeepPicture(host, "report-vertical");
    CHECK(ShowsText(pane, "成交回報"));
    settings.Save(CRegConfig("Frame"));
    CTradeReportModeData loaded;
    // Read into a new object, so the values can come only from what was saved.
    loaded.Load(CRegConfig("Frame"), "");
    CHECK(loaded.layout == ReportLayout::Vertical);
    CHECK(loaded.ratios.second == 0.25);
}

TEST_CASE_FIXTURE(ReportDesk, "a report has the columns as the user left them in another one")
{
    // Describes the columns from left to right by title, chosen width and sort mark. "0 0" at the
    // end means a width that the user hasn't set and no sorting.
    const auto shapeOf = [](CAuthMatchReportCtrl& report) {
        Texts shape;
        for (const ColumnSpan& span : report.GetColumnSpans())
            shape.push_back(fmt::format("{} {} {}", span.column->GetCaption(), span.column->GetChosenWidth(),
                                        static_cast<int>(report.GetColumns()->GetSortMark(span.column))));
        return shape;
    };
    const Texts usual = shapeOf(orders);
    Drag(orders, MiddleOf(pane, -1, Price), MiddleOf(pane, -1, Product));
    // Read after the first drag, which has changed the places of the columns.
    const ColumnSpan sized = orders.GetColumnSpans()[2];
    Drag(orders, {sized.right, 10}, {sized.right + 40, 10});
    // The second click on the same title turns the sorting round, so a direction is kept as well.
    Click(orders, MiddleOf(pane, -1, Ordered));
    Click(orders, MiddleOf(pane, -1, Ordered));
    const Texts changed = shapeOf(orders);
    // If none of the actions had any effect, the comparison below would pass for no reason.
    REQUIRE(changed != usual);

    CTradeReportPane next(settings);
    next.Create(&host);
    CHECK(shapeOf(next.GetReport(ReportSide::Orders)) == changed);
    // The combined layout keeps its own columns, so none of them may have a width or sort mark
    // from the horizontal one.
    settings.layout = ReportLayout::Combined;
    CTradeReportPane other(settings);
    other.Create(&host);
    CHECK(std::ranges::count_if(shapeOf(other.GetReport(ReportSide::Orders)),
                                [](cstr column) { return !column.Contains(" 0 0"); })
          == 0);
}

TEST_CASE_FIXTURE(Trading, "the floating report hides on Esc and comes back in its size")
{
    CTradeReportModeData settings;
    CTradeReportDlg dialog(settings);
    REQUIRE(dialog.Create(nullptr));
    // Closing only hides the dialog, so the same window with its size is there for the second
    // Show.
    dialog.m_onClose = [&] { dialog.Hide(); };
    dialog.Show();
    dialog.MoveWindow(20, 20, 700, 200);
    KeepPicture(dialog, "report-floating");
    // Esc reaches a dialog as the command IDCANCEL.
    dialog.SendMessage(WM_COMMAND, IDCANCEL);
    CHECK(!dialog.IsWindowVisible());
    dialog.Show();
    CHECK(dialog.GetWindowRect().Size() == CSize(700, 200));
    CHECK(dialog.GetPane().GetWindowRect().Size() == dialog.GetClientRect().Size());
}

TEST_CASE_FIXTURE(Trading, "the trade query pane shows its layout and follows the market of the chosen account")
{
    // Sent before the pane exists, so its fill has to come from a query.
    COrder order = AboveTheAsk();
    Send(order);
    CTestPage page;
    auto& window = static_cast<CQuickReportPaneWnd&>(*page.AddPane({PaneMode::QuickReport}).GetActivePaneWnd());
    CHECK(window.GetTabTitle(FALSE) == "委託");

    CQuickReportModeData edited;
    edited.SetLayout(QuickLayout::StockFills);
    window.ApplyModeData(&edited);
    auto& pane = dynamic_cast<CQuickReportPane&>(*window.GetView());
    Settle(pane);
    KeepPicture(page, "report-pane");
    CHECK(ShowsText(pane, "顯示"));
    CHECK(!ColumnOf(pane, Fills, FillQuantity).empty());

    // Choosing the futures account also changes the layout, from fills of stocks to those of
    // futures and options. Only a stock order was filled, so the list is empty.
    Choose(pane, Pane::IDC_ACCOUNT, 1);
    CHECK(window.GetSettings<CQuickReportModeData>().GetLayout() == QuickLayout::FutOptFills);
    CHECK(ColumnOf(pane, Fills, FillQuantity).empty());
}

TEST_CASE_FIXTURE(Trading, "a report in a window of its own starts with the last filter")
{
    COrder filled = AboveTheAsk(), waiting = FarBelow(2000);
    Send({&filled, &waiting});
    CTestWindow host;
    // The filter is chosen in the first window only. The second is a new object and has to start
    // with it, hiding the filled order.
    for (const bool isFirst : {true, false}) {
        CQuickReportWnd window;
        window.Create(nullptr, "", WS_CHILD | WS_VISIBLE, {}, &host, 1);
        window.SetLayout(30);
        window.MoveWindow(host.GetClientRect());
        Settle(window.GetPane());
        if (isFirst)
            Choose(window.GetPane(), CQuickReportPane::IDC_FILTER, static_cast<int>(OrderFilter::Unfinished));
        CHECK(ColumnOf(window.GetPane(), ReportSide::Orders, Ordered) == Texts{"2,000"});
    }
    // The filter is static and outlives the window, so it is put back for the tests that follow.
    CDealMgr::nFilterOrder = -1;
}

TEST_CASE_FIXTURE(Trading, "orders that are placed while the day is still being asked for pass the filter too")
{
    // Keeps the query running long enough for the filter and the orders to arrive before its
    // answer.
    Do("delay query 1000");
    CTestWindow host;
    CQuickReportWnd window;
    window.Create(nullptr, "", WS_CHILD | WS_VISIBLE, {}, &host, 1);
    window.SetLayout(30);
    window.MoveWindow(host.GetClientRect());
    Choose(window.GetPane(), CQuickReportPane::IDC_FILTER, static_cast<int>(OrderFilter::Unfinished));
    // Makes sure that the query is still running when the orders are sent; otherwise this would be
    // the same as the test before.
    REQUIRE(PumpUntil([&] { return ShowsText(window, "資料讀取中"); }));
    COrder filled = AboveTheAsk(), waiting = FarBelow(2000);
    Send({&filled, &waiting});
    Settle(window.GetPane());
    // The filled order must stay out, whether it came by notice or with the answer to the query.
    CHECK(ColumnOf(window.GetPane(), ReportSide::Orders, Ordered) == Texts{"2,000"});
    CHECK(ColumnOf(window.GetPane(), ReportSide::Orders, Source) == Texts{"網路"});
    CDealMgr::nFilterOrder = -1;
}

TEST_CASE_FIXTURE(Trading, "the filter of one user does not hide the orders of the next")
{
    COrder waiting = FarBelow(2000);
    Send({&waiting});
    CTestWindow host;
    CQuickReportWnd window;
    window.Create(nullptr, "", WS_CHILD | WS_VISIBLE, {}, &host, 1);
    window.SetLayout(30);
    window.MoveWindow(host.GetClientRect());
    Settle(window.GetPane());
    Choose(window.GetPane(), CQuickReportPane::IDC_FILTER, static_cast<int>(OrderFilter::Failed));
    // The waiting order hasn't failed, so the list is empty, and a text explains that the filter
    // is the cause.
    REQUIRE(ColumnOf(window.GetPane(), ReportSide::Orders, Ordered).empty());
    CHECK(ShowsText(window, "沒有符合篩選條件的委託"));
    // The second call changes the user from "one" to "another". The order then shows without
    // anyone touching the filter.
    for (const char* user : {"one", "another"})
        TradeHub()->SetTradeUser(DealMgr()->GetActServiceTSID(), user);
    CHECK(ColumnOf(window.GetPane(), ReportSide::Orders, Ordered) == Texts{"2,000"});
}

TEST_CASE_FIXTURE(Trading, "stored settings of the pane are mended as they are read")
{
    // The two sync attributes are read together: SyncTradeBar='1' alone gives BothWays,
    // MiniSyncType='2' alone gives None, and both give TradeOnly.
    const struct {
        const char* attributes;
        int layout, syncType;
    } cases[] = {
        {"Layout='7' SyncTradeBar='1'", QuickLayout::StockOrders, MiniSync::BothWays},
        {"Layout='13' MiniSyncType='2'", QuickLayout::StockHoldings, MiniSync::None},
        {"Layout='18' SyncTradeBar='1' MiniSyncType='2'", QuickLayout::FutOptFills2, MiniSync::TradeOnly},
    };
    for (const auto& c : cases) {
        INFO(c.attributes);
        CXmlDoc document;
        REQUIRE(document.LoadString(fmt::format("<Mode {}/>", c.attributes)));
        CQuickReportModeData settings;
        settings.Load(*CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Read), PAGE_VERSION);
        CHECK(settings.GetLayout() == c.layout);
        CHECK(settings.GetMiniSyncType() == c.syncType);
    }
}
