/*
 * Drives the trade desk as its user would, with clicks, keys and commands, and checks what the
 * work-space, its order bar and its views then show. The Desk fixture holds the client and reaches
 * the trade desk through Get(); one test makes its own client for each of two editions. Orders go
 * to the embedded services, and answers, prices and logins come back through the message loop, so
 * tests wait with PumpUntil for what depends on them. Opening a view, tab or group changes what
 * later calls find in front. A modal question needs its WhenModal handler set before the step that
 * opens it.
 */
#include "app/commands/PageCommands.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "news/bar/NewsBarWnd.h"
#include "platform/bars/CommandBars.h"
#include "platform/controls/ComboBox.h"
#include "services/Session.h"
#include "services/accounts/AccountMgr.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/client/TradeDeskTesting.h"
#include "tests/support/Testing.h"
#include "tests/trading/Trading.h"
#include "trade/frame/SendOrders.h"
#include "trade/frame/TradeWindows.h"
#include "trade/frame/views/VeltView.h"
#include "trade/frame/views/ViewPrintout.h"
#include "trade/orderentry/OrderRow.h"
#include "trade/orderentry/ViewTradeM.h"
#include "trade/queries/AccountQueryDlg.h"
#include "trade/reports/TradeReportPane.h"
#include "ui/trade/OrderWindows.h"
#include "ui/trade/bars/FormControls.h"

TEST_CASE_FIXTURE(Desk, "the trade views stay as they are when their user's session begins anew, and go with him")
{
    LogInAs("several");
    const char* second = "SIM0-0000004";
    OrderArray orders;
    // The vector has its full size from the start, because the OrderArray keeps pointers into it,
    // which growth would leave dangling.
    std::vector<COrder> sent(60, {.bs = NyT_BS::Buy, .vol = 1000, .prodId = tsmc, .accountId = second});
    for (COrder& order : sent) {
        // At the lowest price of the day the buys are meant to stay unfilled, so the list keeps
        // all 60 rows and is long enough to scroll.
        order.price = COrderUtil::GetExpectedPrice({.priceType = NyT_PT::LimitDown, .prodId = tsmc});
        orders.push_back(&order);
    }
    SendTradeOrders(COrderTicket::WithoutPress(orders), nullptr);

    constexpr int holdingsTab = 1, ordersTab = 2, fillsTab = 3;
    // Opens the tab as well as finding its view, so each call also brings that tab to the front.
    const auto view = [&](int tab) {
        return FindPane<CAccountViewDlg>(*Get().OpenTradeView({GroupKind::FirstId + GroupKind::Securities, tab}));
    };
    // Joins the last digits of the accounts shown in the three views: "444" means that each of
    // them shows SIM0-0000004. The orders tab comes last and is therefore left in front.
    const auto accounts = [&] {
        CString ids;
        for (const int tab : {holdingsTab, fillsTab, ordersTab})
            ids += view(tab)->GetSelectedAccount()->accountId.Right(1);
        return ids;
    };
    for (const int tab : {holdingsTab, fillsTab, ordersTab})
        REQUIRE(view(tab)->ShowAccount(second));
    client->Command(TradeCommand::OpenBook);
    const CWnd& book = *CTradeWindows::Find(TradeWindowKind::Book)->GetWindow();

    // Looks the control up at each call instead of keeping a reference, as a new session might put
    // another one in its place.
    const auto report = [&]() -> CAuthMatchReportCtrl& {
        return dynamic_cast<CTradeReportPaneImpl&>(*view(ordersTab)).GetReport(ReportSide::Orders);
    };
    REQUIRE(PumpUntil([&] { return report().GetRowCount() == 60; }));
    report().SetFocusedRow(report().GetRow(55));
    const int top = report().GetTopIndex();
    // Focusing row 55 must have scrolled the list. With the top at 0, the comparison after the
    // login would hold even if the position had been lost.
    REQUIRE(top > 0);
    // Remembers the order by its key, for the row object may be replaced when the list is filled
    // again.
    const CString chosen = report().GetOrder(report().GetFocusedRow())->orderKey;
    DoRelogin();
    REQUIRE(PumpUntil(IsSessionLive));
    PumpMessages();
    CHECK(accounts() == "444");
    REQUIRE(report().GetFocusedRow());
    CHECK(report().GetOrder(report().GetFocusedRow())->orderKey == chosen);
    CHECK(report().GetTopIndex() == top);
    CHECK(book.IsWindowVisible());

    // After this command the automatic login does not keep the desk as it was: the book has to
    // close, and the orders view is left without an account.
    CEmbeddedServices::Shared()->Do("login 3 1");
    DoRelogin();
    CHECK(PumpUntil([&] { return !book.IsWindowVisible(); }));
    CHECK(!view(ordersTab)->GetSelectedAccount());
    // The user's own login finds his choices again, so the break before it has not erased them.
    LogInAs("several");
    CHECK(accounts() == "444");
    LogInAs("demo");
    CHECK(accounts() == "111");
    // Now another user has been logged in between. The choices are forgotten, and the views are
    // back at the account ending in 3.
    LogInAs("several");
    CHECK(accounts() == "333");
}

TEST_CASE_FIXTURE(Desk, "a trade view that is made anew shows the account that its user chose there, else his default")
{
    // doctest runs the body once for each SUBCASE, so the steps below them are gone through first
    // for the holdings and then for the orders.
    TradeViewLocation location;
    int accountList = 0;
    SUBCASE("holdings")
    {
        location = {GroupKind::FirstId + GroupKind::SecuritiesAccounts, 0};
        accountList = CAccountQueryDlg::IDC_ACCOUNT;
    }
    SUBCASE("orders")
    {
        location = {GroupKind::FirstId + GroupKind::Securities, 2};
        accountList = CTradeReportPaneImpl::IDC_ACCOUNT;
    }
    const auto open = [&]() -> CAccountViewDlg& { return *FindPane<CAccountViewDlg>(*Get().OpenTradeView(location)); };
    // Opens a view of another group first, so that the view under test is made anew and has to
    // find its account again.
    const auto shownAfterOthers = [&] {
        Get().OpenTradeView(GroupKind::Derivatives, TradeViewKind::Query);
        return open().GetSelectedAccount()->accountId;
    };
    const CString first = "SIM0-0000003", second = "SIM0-0000004";
    LogInAs("several");
    CHECK(shownAfterOthers() == first);
    auto& accounts = *open().GetDlgItemAs<CComboBox>(accountList);
    // SetCurSel changes the selection without telling the parent window, so the event is sent by
    // hand for the view to take note of the choice.
    accounts.SetCurSel(1);
    accounts.SendControlEvent(CBN_SELCHANGE);
    CHECK(shownAfterOthers() == second);
    // the account chosen in this view does not become that of the order forms
    CHECK(DealMgr()->GetLastAccount(AccountKind::Securities).empty());

    LogInAs("demo");
    LogInAs("several");
    CHECK(shownAfterOthers() == first);
    // The login of the other user has dropped the choice, so a new default decides what the view
    // shows when it is next made.
    GetAccountMgr().SetDefAccount("S", second);
    CHECK(shownAfterOthers() == second);
}

TEST_CASE_FIXTURE(Desk, "an order's history tells of a fill while it is open")
{
    COrder order{.bs = NyT_BS::Buy, .vol = 1000, .prodId = tsmc, .accountId = "SIM0-0000001"};
    order.price = COrderUtil::GetExpectedPrice({.priceType = NyT_PT::LimitDown, .prodId = tsmc});
    SendTradeOrders(COrderTicket::WithoutPress({&order}), nullptr);
    std::optional<NyTP_QUERYORDER_RECORD> record;
    // The record can be found only after the broker has answered. The condition stores it for the
    // dialog that is opened below.
    REQUIRE(PumpUntil([&] { return (record = COrderUtil::FindRecord(order)).has_value(); }));
    WhenModal([&](CWnd& dialog) {
        CHECK(!ShowsText(dialog, "成交"));
        // Moves the market to the price of the order, which fills it while the dialog is open. The
        // dialog then has to show the fill by itself.
        CEmbeddedServices::Shared()->Do(fmt::format("price {} {}", tsmc, order.price));
        CHECK(PumpUntil([&] { return ShowsText(dialog, "成交"); }));
        // Closes the dialog, without which velTradeViewOpenDetail would not return.
        PressKey(VK_ESCAPE);
    });
    velTradeViewOpenDetail(&client->Frame(), *record);
}

TEST_CASE_FIXTURE(Desk, "a look at another trade view doesn't turn odd shares into lots")
{
    const auto open = [this](int group) { client->Command(GroupKind::FirstId + group); };
    GetOrderEntry()->OpenTradeViewBySpec("F::2:6");
    open(GroupKind::Securities);
    CTradeBar& bar = *Get().GetTradeWorkView().GetTradeBar();
    REQUIRE(bar.ChangeTrade(TRADE_TYPE::OddShares));
    // Passes through the derivatives, where the bar trades something else, so the check shows
    // whether odd shares are restored on the way back and not just left untouched.
    for (const int group : {GroupKind::Derivatives, GroupKind::SecuritiesAccounts, GroupKind::Securities})
        open(group);
    CHECK(bar.GetTrade() == TRADE_TYPE::OddShares);
}

TEST_CASE_FIXTURE(Desk, "the trade work-space puts the bars aside, and a page brings them back")
{
    // Kept as a whole, so that the check at the end notices any bar that came back in another
    // place or state.
    const CString bars = client->Frame().GetCommandBars()->SaveBarState();
    GetOrderEntry()->OpenTradeViewBySpec("F::2:6");
    CVeltView& view = Get().GetTradeWorkView();
    CHECK(view.IsWindowVisible());
    CHECK(view.GetGroupKind() == GroupKind::Derivatives);
    CHECK(view.GetTradeBar()->GetTrade() == TRADE_TYPE::Options);
    CHECK(!Get().GetPaneManager().IsShown(Bar::Order));

    client->Command(GroupKind::FirstId + GroupKind::Securities);
    CHECK(view.GetTradeBar()->GetTrade() == TRADE_TYPE::Securities);
    // The bar had options when the derivatives were left for the securities, and must have them
    // again on the return, here by way of another group of the same market.
    client->Command(GroupKind::FirstId + GroupKind::DerivativesAccounts);
    CHECK(view.GetTradeBar()->GetTrade() == TRADE_TYPE::Options);

    client->Frame().OpenSymbolPage(tsmc, SymbolPage::Trend);
    CHECK(client->Frame().GetCurWorkspace() == 0);
    CHECK(!view.IsWindowVisible());
    CHECK(Get().GetPaneManager().IsShown(Bar::Order));
    CHECK(client->Frame().GetCommandBars()->SaveBarState() == bars);
}

TEST_CASE_FIXTURE(Desk,
                  "the order bar's button for the trade work-space leaves the list there that the user had in front")
{
    REQUIRE(Get().OpenTradeView(GroupKind::Securities, TradeViewKind::Query));
    // The query view was asked for by its kind, so its tab is noted here for the comparison after
    // the way through the page.
    const int orders = Get().GetTradeWorkView().GetChosenTab();
    client->Frame().OpenSymbolPage(tsmc, SymbolPage::Trend);
    REQUIRE(OrderBar().ChangeTrade(TRADE_TYPE::OddShares));
    // Runs the handler directly in place of a click on the button. Two things must come through:
    // the tab that was in front, and the odd shares chosen in the order bar.
    Get().GetPaneManager().m_onOpenInViews();
    CHECK(Get().IsInTradeWorkspace());
    CHECK(Get().GetTradeWorkView().GetChosenTab() == orders);
    CHECK(Get().GetTradeWorkView().GetTradeBar()->GetTrade() == TRADE_TYPE::OddShares);
}

TEST_CASE_FIXTURE(Desk, "a click on a position leaves an order that was typed for another product, and says so")
{
    constexpr int holdings = 1, heldSinceYesterday = 1;
    auto* pane = FindPane<CGridQueryDlg>(*Get().OpenTradeView({GroupKind::FirstId + GroupKind::Securities, holdings}));
    REQUIRE(pane);
    CVeltReportCtrl& list = pane->GetReport();
    REQUIRE(PumpUntil([&] { return ShowsText(list, "鴻海"); }));
    // Finds the cell by its item index, as a column need not stand at the place that its index
    // suggests, and clicks it in the first row.
    const auto clickPosition = [&] {
        for (const ColumnSpan& span : list.GetColumnSpans()) {
            if (span.column->GetItemIndex() == heldSinceYesterday)
                Click(list, span.CellIn(list.GetRowRect(0)).CenterPoint());
        }
    };
    CTradeBar& bar = *Get().GetTradeWorkView().GetTradeBar();
    const auto product = [&] { return bar.GetActiveTradeDlgInterface()->GetOrder().prodId; };
    REQUIRE(ClickQuote(tsmc, Field::Bid));
    // The typed quantity makes this an order that the user is working on, which the click on the
    // position must not replace.
    TypeText("7");
    clickPosition();
    CHECK(product() == tsmc);
    CHECK(ShowsText(bar, "未換為 鴻海"));
    // Escape in the symbol field gives the typed order up, so the same click may now fill in the
    // other product.
    bar.FocusSymbol();
    PressKey(VK_ESCAPE);
    clickPosition();
    CHECK(product() == "2317.TW");
}

TEST_CASE_FIXTURE(Desk, "a code that is typed in the trade work-space goes into its order bar, also from a report")
{
    client->Command(TradeCommand::ShowTradeWorkspace);
    client->Command(GroupKind::FirstId + GroupKind::Securities);
    const CTradeBar& bar = *Get().GetTradeWorkView().GetTradeBar();
    // No control is given the focus first, so the keys have to find the bar right after the change
    // of group.
    TypeText("2317");
    PressKey(VK_RETURN);
    CHECK(bar.GetActiveTradeDlgInterface()->GetOrder().prodId == "2317.TW");

    CViewBase* view = Get().OpenTradeView(GroupKind::Securities, TradeViewKind::Query);
    REQUIRE(view);
    REQUIRE(view->TakeKeys());
    // The codes change from 2317 to 2330 and back, so that each check would fail if the bar still
    // held the product of the step before.
    TypeText("2330");
    PressKey(VK_RETURN);
    CHECK(bar.GetActiveTradeDlgInterface()->GetOrder().prodId == tsmc);

    // Starts from the account list, a control that could take typed characters for itself.
    view->GetDescendantWindow(CTradeReportPane::IDC_ACCOUNT)->SetFocus();
    TypeText("2317");
    PressKey(VK_RETURN);
    CHECK(bar.GetActiveTradeDlgInterface()->GetOrder().prodId == "2317.TW");
}

TEST_CASE_FIXTURE(Desk, "an order is put on the list of several, and sent from there, by keys alone")
{
    const auto press = [](cstr button) {
        TabTo(button);
        PressKey(VK_RETURN);
    };
    // Without this, the press of the send button would open a question and the order would not go
    // out by the keys below.
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    Control(FormControl::Symbol).SetFocus();
    PressKey('4', WithAlt);
    REQUIRE(Get().IsInTradeWorkspace());
    client->Command(GroupKind::FirstId + GroupKind::Securities);
    TypeText("2317");
    PressKey(VK_RETURN);
    PressKey('B', WithAlt);
    press("加入多筆");
    const CTradeViewHost& views = Get().GetTradeWorkView();
    const int list = views.GetChosenTab();
    // The first step away from the list is made before the loop, whose condition would otherwise
    // end it at once. The limit of 20 turns keeps the test from hanging if the list does not come
    // back.
    PressKey(VK_NEXT, WithControl);
    // switches through the other tabs, until the list of orders is shown again
    for (int turns = 0; views.GetChosenTab() != list && turns < 20; ++turns)
        PressKey(VK_NEXT, WithControl);
    press("確認送出 (1)");
    CHECK(PumpUntil([] { return CountOrdersAtBroker() == 1; }));
}

TEST_CASE_FIXTURE(Desk, "an order sent from the list of several is then shown among those of its account")
{
    LogInAs("several");
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    COrder order = Trading::AboveTheAsk();
    order.accountId = "SIM0-0000004";
    REQUIRE(Get().HandOverOrders({&order}));
    CVeltView& view = Get().GetTradeWorkView();
    Click(*view.GetDescendantWindow(CViewTradeM::SendTicked));
    // Looks into the active view at each call, because the list gives way to the report only after
    // the answer. Until then the search finds nothing.
    const auto findReport = [&] { return FindPane<CTradeReportPaneImpl>(*view.GetActiveView()); };
    REQUIRE(PumpUntil(findReport));
    CHECK(findReport()->GetSelectedAccount()->accountId == order.accountId);
}

TEST_CASE_FIXTURE(Desk, "orders of another account that come back into the list just before a press aren't sent by it")
{
    LogInAs("several");
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    PutOnList("SIM0-0000004");
    CViewTradeM& list = ListFirstAccount();
    // Puts the last change of the list at least timeToAim behind, so that only the order added
    // below can make the first press come too early.
    std::this_thread::sleep_for(CSeenPicture::timeToAim);

    // Clicks the send button as if the user had looked at the window from the given moment on, for
    // so many milliseconds. The picture counts only while this object lives, which is why it is
    // made around the click.
    const auto press = [this](CSeenPicture::Time seen, int wait) {
        const CSeenPicture picture(seen, seen + std::chrono::milliseconds(wait));
        Click(*Get().GetTradeWorkView().GetDescendantWindow(CViewTradeM::SendTicked));
    };
    const auto before = std::chrono::steady_clock::now();
    PutOnList("SIM0-0000003");
    const auto added = std::chrono::steady_clock::now();
    // The picture begins before the second order was added, so the press cannot have been meant
    // for the list as it is now. Both orders must stay in it, and neither may be locked as if it
    // were being sent.
    press(before, 200);
    REQUIRE(list.GetRows().size() == 2);
    CHECK(std::ranges::none_of(list.GetRows(), &COrderRow::IsLocked));
    WhenModal([](CWnd&) { PressKey('Y', WithAlt); });
    // This picture begins after the change and lasts 800 ms, so the press counts. It still brings
    // up a question, which the handler answers with Alt+Y, and then both orders go out.
    press(added, 800);
    CHECK(PumpUntil([] { return CountOrdersAtBroker() == 2; }));
}

TEST_CASE_FIXTURE(Desk, "an order file takes the place of the orders that are listed, and of no other account's")
{
    LogInAs("several");
    PutOnList("SIM0-0000003");
    PutOnList("SIM0-0000004");
    CViewTradeM& list = ListFirstAccount();
    const Path file = folder.GetPath() / "orders.xml";
    REQUIRE(list.ExportOrders(file));
    REQUIRE(list.ImportOrders(file));
    std::vector<CString> accounts;
    for (const COrderRow* row : list.GetRows())
        accounts.push_back(row->GetOrder().accountId);
    // The imported order of the first account now stands last. The other account's order was not
    // listed during the import and so kept its place.
    CHECK(accounts == std::vector<CString>{"SIM0-0000004", "SIM0-0000003"});

    REQUIRE(list.ExportOrders(file));  // writes orders of both accounts
    ListFirstAccount();
    REQUIRE(list.ImportOrders(file));
    // The file holds the orders of both accounts, while only the first is listed. Two rows, and
    // not three, show that the import has not doubled the other account's order.
    CHECK(list.GetRows().size() == 2);

    std::string text = *ReadFile(file);
    // Changes just the first code found, to one of the same length, so one of the two orders
    // cannot be traded. If the code were not in the file, replace would throw at the position
    // npos.
    text.replace(text.find("7801.TE"), 7, "9999.TE");
    REQUIRE(WriteFileAtomically(file, text));
    // The import brings up two dialogs, and the handlers are set in the order in which these come:
    // first the question, then the box about the order that was left out.
    WhenModal([](CWnd&) { PressKey('Y', WithAlt); });
    WhenModal([](CWnd& box) {
        CHECK(ShowsText(box, "無法交易"));
        PressKey(VK_ESCAPE);
    });
    REQUIRE(list.ImportOrders(file));
    CHECK(list.GetRows().size() == 1);
}

TEST_CASE_FIXTURE(Desk, "the headlines make way for the trade work-space, and are not forgotten there")
{
    constexpr UINT toggleNewsBar = 6253;
    // Asks the client at each call, so that it also works for the new one made at the end.
    const auto isShown = [&] { return client->Frame().GetDlgItem(CNewsBarWnd::ID)->IsWindowVisible(); };
    client->Command(toggleNewsBar);
    client->Command(TradeCommand::ShowTradeWorkspace);
    CHECK(!isShown());
    client->Frame().OpenSymbolPage(tsmc, SymbolPage::Trend);
    CHECK(isShown());
    client->Command(TradeCommand::ShowTradeWorkspace);
    // Ends the running client while the work-space hides the news bar, and starts another. It must
    // show the bar, so what is remembered is the user's choice and not the state at closing.
    client.emplace();
    CHECK(isShown());
}

TEST_CASE_FIXTURE(Desk, "an order of another market brings that market's views under the bar")
{
    client->Command(GroupKind::FirstId + GroupKind::Securities);
    CVeltView& view = Get().GetTradeWorkView();
    // Each click on a quote must turn the views to the market of its product, first away from the
    // securities and then back.
    REQUIRE(ClickQuote("FITXN*1.TF", Field::Bid));
    CHECK(view.GetGroupKind() == GroupKind::Derivatives);
    REQUIRE(ClickQuote(tsmc, Field::Bid));
    CHECK(view.GetGroupKind() == GroupKind::Securities);
    CHECK(view.GetTradeBar()->GetActiveTradeDlgInterface()->GetOrder().prodId == tsmc);
}

TEST_CASE("a holding's link and a price fill in the order form, also where each order view has a form of its own")
{
    for (const CString edition : {"broker", "broker2"}) {
        // Declared before the client so as to outlive it. Each edition gets a folder of its own
        // and finds nothing left by the other.
        const CFreshDataFolder data;
        const CTestClient client(edition);
        CTradeDesk& desk = *client.Frame().GetTradeDesk();
        CWnd& holdings = *desk.OpenTradeView({GroupKind::FirstId + GroupKind::SecuritiesAccounts, 0});
        // Takes the bar in front at each call, because another product may bring another form
        // there. The focus must end in the quantity, the field that is left for the user to fill
        // in.
        const auto checkFilled = [&](int dealType, char side) {
            const CTradeBar* const bar = desk.GetTradeWorkView().GetBarInFront();
            REQUIRE(bar);
            const COrder order = bar->GetActiveTradeDlgInterface()->GetOrder();
            CHECK(order.dealType == dealType);
            CHECK(!order.prodId.empty());
            CHECK(order.bs == side);
            CHECK(order.price > 0);
            CHECK(CWnd::GetFocus()->GetDlgCtrlID() == FormControl::Quantity);
        };
        INFO(edition);
        // The click is tried again until the holdings have loaded and the link is there. A holding
        // fills in a sell order, whereas the bids clicked below fill in buys.
        REQUIRE(PumpUntil([&] { return ClickText(holdings, "10"); }));
        checkFilled(NyT_DEAL::Securities, NyT_BS::Sell);
        for (const auto& [id, dealType] : {std::pair("FITXN*1.TF", NyT_DEAL::Futures),
                                           {"0005.HK", NyT_DEAL::SubBrokerage},
                                           {"7801.TE", NyT_DEAL::Emerging}}) {
            INFO(id);
            REQUIRE(Desk::ClickQuote(id, Field::Bid));
            checkFilled(dealType, NyT_BS::Buy);
        }

        REQUIRE(Desk::ClickQuote(Desk::tsmc, Field::Bid));
        TypeText("7");
        CWnd& sameGroup = *desk.OpenTradeView({GroupKind::FirstId + GroupKind::Securities, 1});
        REQUIRE(PumpUntil([&] { return ClickText(sameGroup, "10"); }));
        // The link belongs to the same group as the typed order, yet the order for tsmc must stay
        // in the form.
        CHECK(desk.GetOrderEntry().GetChosenOrder({}).prodId == Desk::tsmc);
    }
}

TEST_CASE_FIXTURE(
    Desk, "the trade work-space turns to its orders with the answer, or tells of it where the hand has moved on")
{
    constexpr int holdings = 1;
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    CViewBase* list = Get().OpenTradeView({GroupKind::FirstId + GroupKind::Securities, holdings});
    REQUIRE(list);
    CVeltView& view = Get().GetTradeWorkView();
    const int orders = view.GetViewLocation(TradeViewKind::Query)->viewIndex;
    // Kept from the start, so that the cases below can reach the send button after the order has
    // been filled in.
    CWnd& form = dynamic_cast<CWnd&>(*view.GetTradeBar()->GetActiveTradeDlgInterface());
    REQUIRE(ClickQuote(tsmc, Field::Bid));
    SUBCASE("")
    {
        // The pointer stays on the button after the click, so the hand has not moved on and the
        // view may change. Orders that are in front are not counted as news.
        Click(*form.GetDlgItem(FormControl::Send));
        CHECK(PumpUntil([&] { return view.GetChosenTab() == orders; }));
        CHECK(view.GetMainTab()->GetItemNews(orders) == 0);
    }
    SUBCASE("")
    {
        const CPoint inList(20, 90);
        MoveMouse(*list, inList);
        // Clicks into the holdings at the moment when the answer comes, as a user would who is
        // already at work there. The tab must then stay, and the orders be counted on theirs.
        const CMessageObserver answer(WM_ORDERS_SETTLED, [&](const MSG&) { Click(*list, inList); });
        form.GetDlgItem(FormControl::Send)->SetFocus();
        PressKey(VK_RETURN);
        CHECK(PumpUntil([&] { return view.GetMainTab()->GetItemNews(orders) == 1; }));
        CHECK(view.GetChosenTab() == holdings);
    }
    SUBCASE("")
    {
        // moves the pointer after the answer has come, but before the work-space hears of it
        const CMessageObserver answer(WM_ORDERS_SETTLED, [&](const MSG&) {
            // SetCursorPos takes screen coordinates, so the point is reckoned from the corner of
            // the list's window.
            const CPoint movedTo = list->GetWindowRect().TopLeft() + CSize(20, 90);
            SetCursorPos(movedTo.x, movedTo.y);
        });
        Click(*form.GetDlgItem(FormControl::Send));
        REQUIRE(PumpUntil([&] { return view.GetMainTab()->GetItemNews(orders) == 1; }));
        // Gives a late change of tab the chance to happen before the check.
        PumpMessages();
        CHECK(view.GetChosenTab() == holdings);
        // Opening the tab counts as having seen the orders, which sets the number back to 0.
        Click(*view.GetMainTab(), view.GetMainTab()->GetItemRect(orders).CenterPoint());
        CHECK(view.GetMainTab()->GetItemNews(orders) == 0);
    }
}

TEST_CASE_FIXTURE(Desk, "who has sent one order of several keeps the buttons for the others under the pointer")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    COrder first = Trading::AboveTheAsk(), second = first;
    REQUIRE(Get().HandOverOrders({&first, &second}));
    CVeltView& view = Get().GetTradeWorkView();
    REQUIRE(ClickText(view, "送出"));
    REQUIRE(PumpUntil([] { return CountOrdersAtBroker() == 1; }));
    // This button stands with the order that is still unsent. It can be found only if the
    // work-space has not turned to the orders after the first was sent.
    REQUIRE(ClickText(view, "全部市價"));
    const auto pressed = std::chrono::steady_clock::now();
    // Lets 1.5 seconds pass while messages go on running, so that whatever the client does
    // meanwhile can take effect before the last press.
    REQUIRE(PumpUntil([&] { return std::chrono::steady_clock::now() - pressed > std::chrono::milliseconds(1500); }));
    Click(*view.GetDescendantWindow(CViewTradeM::SendTicked));
    CHECK(PumpUntil([] { return CountOrdersAtBroker() == 2; }));
}

TEST_CASE_FIXTURE(Desk, "an order from another window leaves what is being entered in the trade work-space")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    client->Command(GroupKind::FirstId + GroupKind::Derivatives);
    const CVeltView& view = Get().GetTradeWorkView();
    REQUIRE(ClickQuote("FITXN*1.TF", Field::Bid));
    const CTradeBar& bar = *view.GetTradeBar();
    // A copy, so that it still tells what was entered after the other order has gone out.
    const COrder entered = bar.GetActiveTradeDlgInterface()->GetOrder();

    COrder share = Trading::AboveTheAsk();
    REQUIRE(Get().GetOrderEntry().SendOrders(*COrderGate::Admit(client->Frame(), {&share}, AUTH_OPTION::New, {})) == 1);
    CHECK(PumpUntil([&] { return view.GetGroupKind() == GroupKind::Securities; }));
    // The views have followed the sent share order to its market, but the bar keeps the futures
    // and the product that the user was entering.
    CHECK(bar.GetTrade() == TRADE_TYPE::Futures);
    CHECK(bar.GetActiveTradeDlgInterface()->GetOrder().prodId == entered.prodId);
}

TEST_CASE_FIXTURE(Desk, "an order of another market is told of on that market's button, where the hand has moved on")
{
    const CViewBase* list = Get().OpenTradeView(GroupKind::Derivatives, TradeViewKind::Query);
    REQUIRE(list);
    CVeltView& view = Get().GetTradeWorkView();
    MoveMouse(*list, {20, 90});
    // Reports two orders directly, without sending any. The pointer rests on the list of the
    // derivatives, so the views must stay there, and the button of the securities counts both.
    Get().ShowOrdersAfter({Trading::AboveTheAsk(), Trading::AboveTheAsk()});
    PumpMessages();
    CHECK(view.GetGroupKind() == GroupKind::Derivatives);
    CHECK(ShowsText(view, "●2"));
    // Goes to a tab other than that of the orders, so that the number can be seen to pass from the
    // button of the group to the tab of the orders.
    REQUIRE(view.SwitchGroup(GroupKind::Securities, 1));
    CHECK(view.GetMainTab()->GetItemNews(view.GetViewLocation(TradeViewKind::Query)->viewIndex) == 2);
}

TEST_CASE_FIXTURE(Desk, "the orders that one user was told of are not marked for the next")
{
    const CViewBase* list = Get().OpenTradeView(GroupKind::Derivatives, TradeViewKind::Query);
    REQUIRE(list);
    MoveMouse(*list, {20, 90});
    Get().ShowOrdersAfter({Trading::AboveTheAsk()});
    PumpMessages();
    REQUIRE(ShowsText(Get().GetTradeWorkView(), "●1"));
    // The number belongs to the first user's orders, so it must be gone once another has logged
    // in.
    LogInAs("several");
    CHECK_FALSE(ShowsText(Get().GetTradeWorkView(), "●1"));
}

TEST_CASE_FIXTURE(Desk, "the trade work-space prints the day's orders as text, without ticks and buttons")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    ClickQuote(tsmc, Field::Bid);
    TypeQuantity("7");
    Click(Control(FormControl::Send));
    CViewBase* view = Get().OpenTradeView(GroupKind::Securities, TradeViewKind::Query);
    REQUIRE(view);
    // The table is read after the order has its row; before that there would be nothing to print.
    REQUIRE(PumpUntil([&] { return CViewPrintout::HasRows(*view); }));
    const PrintedTable table = CViewPrintout(*view, "委託回報").GetTables().at(0);
    REQUIRE(table.rows.size() == 1);
    CHECK(table.title.starts_with("委託回報"));
    CHECK(table.title.Contains("SIM0-0000001"));
    CHECK(std::ranges::any_of(table.rows[0], [](const auto& cell) { return cell.text.Contains("台積電"); }));
    // A column without a heading would be one of ticks or buttons, which have no place on paper.
    CHECK(std::ranges::none_of(table.columns, [](const auto& column) { return column.head.empty(); }));

    // Set by the handler, because a preview that did not open would otherwise go unnoticed: the
    // handler would simply not run.
    bool wasPreviewed = false;
    WhenModal([&](CWnd& preview) {
        KeepPicture(preview, "orders-preview");
        wasPreviewed = true;
        PressKey(VK_ESCAPE);
    });
    client->Command(PageCommand::PrintPreview);
    CHECK(wasPreviewed);

    view = Get().OpenTradeView({GroupKind::FirstId + GroupKind::Securities, 1});
    REQUIRE(PumpUntil([&] { return CViewPrintout::HasRows(*view); }));
    const PrintedTable holdings = CViewPrintout(*view, "").GetTables().at(0);
    // The heading has to be there exactly once, so the check fails when the column is missing as
    // well as when it is printed twice.
    CHECK(std::ranges::count(holdings.columns, CString("融資今餘"), &PrintedTable::Column::head) == 1);
}
