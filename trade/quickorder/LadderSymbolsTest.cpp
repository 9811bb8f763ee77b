/*
 * Drives the whole client by mouse and keyboard and checks which product and account the price
 * ladder uses: after codes typed with or without Enter, clicks in the side bar, new logins, and
 * presses aimed at a picture that has since changed. Each test case builds its own LadderDesk,
 * acts on its windows, then compares painted texts, accounts or the journal of orders; an empty
 * journal shows that a press ordered nothing. Answers arrive while messages are pumped, so the
 * tests wait for a condition where one is due. Handlers for modal boxes are set up before the step
 * that opens the box, since that step may not return until the box is closed.
 */
#include "app/OrderEntryInterface.h"
#include "app/commands/TradeCommands.h"
#include "modules/common/Messages.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/controls/ComboBox.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/SeenPicture.h"
#include "services/Session.h"
#include "services/accounts/AccountMgr.h"
#include "services/trade/MgrNyT2.h"
#include "tests/support/Testing.h"
#include "trade/frame/OrderEntry.h"
#include "trade/frame/TradeDesk.h"
#include "trade/frame/panes/TradePaneManager.h"
#include "trade/quickorder/LadderTesting.h"
#include "trade/quickorder/QueryQuotaDlg.h"
#include "ui/trade/bars/FormControls.h"
#include "ui/trade/bars/TradeBar.h"

using namespace LadderColumn;
using namespace std::chrono_literals;

// Until Enter the typed code is a mere draft: the ladder, its order and its touch order still
// belong to 2317. Both cancel buttons therefore act on 2317 and leave 1504 in the field, while a
// search closed without a choice puts 2317 back.
TEST_CASE("a code that is typed but not entered leaves the window with the share of its rows")
{
    LadderDesk desk;
    CWnd& window = desk.Open(LadderDesk::stock);
    desk.ClickCell(-3, Bids);
    desk.AwaitCell(-3, Buys, "1(0)");
    desk.ClickCell(4, TouchBuys);
    Click(desk.Item(FormControl::Symbol));
    TypeText("1504");
    CHECK_FALSE(ShowsText(window, "東元"));
    for (const int button : {CQTPriceWnd4::CancelAllBuys, CQTPriceWnd4::CancelAllTouchBuys}) {
        Click(desk.Item(button));
        CHECK(desk.Item(FormControl::Symbol).GetWindowText() == "1504");
    }
    // An order keeps one line in the journal, which changes with its state: the buy at -3 ticks
    // has become cancelled in place, without a second line.
    CHECK(desk.Journal() == Lines{"B 1 @-3 cancelled"});
    CHECK(desk.CellText(4, TouchBuys).empty());

    WhenModal([](CWnd&) { PressKey(VK_ESCAPE); });
    Click(desk.Item(FormControl::Search));
    CHECK(desk.Item(FormControl::Symbol).GetWindowText() == "2317");

    // Ctrl+A selects the old text so that the entry replaces it. Escape must drop the entry and
    // not close the window; messages are pumped before the check so that a close that was merely
    // posted would be noticed.
    for (const auto& [field, entry] : {std::pair(FormControl::Symbol, "15"), {FormControl::Quantity, "2.5"}}) {
        Click(desk.Item(field));
        PressKey('A', WithControl);
        TypeText(entry);
        PressKey(VK_ESCAPE);
        PumpMessages();
        REQUIRE(window.IsWindowVisible());
        CHECK(desk.Item(field).GetWindowText() != entry);
    }

    CWnd& bar = desk.Item(CQuickTradeWnd4::QuickBar);
    REQUIRE(ShowsText(bar, "鴻海"));
    Click(desk.Item(FormControl::Symbol));
    TypeText("9999");
    PressKey(VK_RETURN);
    CHECK(ShowsText(bar, "鴻海"));  // an unknown code changes nothing: the quick bar still shows the former symbol

    // A code typed on a control that takes no letters begins in the symbol field.
    for (const auto& [id, code, name] : {std::tuple(int(FormControl::Account), "1504", "東元"),
                                         {FormControl::Symbol, "2330", "台積電"},
                                         {FormControl::FirstQuickQuantity, "2317", "鴻海"},
                                         {CQTBarInterface4::Symbols, "2412", "中華電"},
                                         {CQTPriceWnd4::Grid, "MXFC5", "小台指03"}}) {
        // Each code differs from the product shown before it, so a code that got lost would leave
        // the former name and fail the check. The last one leaves the bar on a future, whose page
        // has the list of conditions used next.
        desk.Item(id).SetFocus();
        TypeText(code);
        PressKey(VK_RETURN);
        CHECK(ShowsText(bar, name));
    }
    static_cast<CQuickBarWnd4&>(bar).GetPage().GetDlgItem(FormControl::Condition)->SetFocus();
    // the whole code goes to the symbol field: F and I would choose FOK and IOC in the list of conditions
    TypeText("FITX");
    PressKey(VK_RETURN);
    // FITX leads to the contract TXFC5. ROD, still shown after it, tells that no letter has
    // changed the condition.
    CHECK(ShowsText(bar, "TXFC5"));
    CHECK(ShowsText(bar, "ROD"));

    // The next code can be typed at once, even if the one before has switched to another page of the quick bar.
    for (const auto& [code, name] : {std::pair("2330", "台積電"), {"MXFC5", "小台指03"}, {"1504", "東元"}}) {
        // The bar stands on TXFC5 here, so these codes go from future to stock, to future and to
        // stock again. Nothing sets the focus in the loop: typing works only if Enter leaves it
        // where the new page accepts a code.
        TypeText(code);
        PressKey(VK_RETURN);
        CHECK(ShowsText(bar, name));
    }
}

TEST_CASE("after a code that was typed without Enter an order shows its share first, and buys no other")
{
    LadderDesk desk;
    desk.Open(LadderDesk::stock);
    CWnd& bar = desk.Item(CQuickTradeWnd4::QuickBar);
    // An unknown code must stop the order with a message and give the field back to 2317. It is
    // tried with a press in the ladder and with the market button, as either could order the
    // former share by mistake.
    const auto buyUnknown = [&](const auto& buy) {
        Click(desk.Item(FormControl::Symbol));
        TypeText("99");
        LadderDesk::ExpectWord("99：查無此商品", buy);
        CHECK(desk.Item(FormControl::Symbol).GetWindowText() == "2317");
    };
    buyUnknown([&] { desk.ClickCell(-3, Buys); });
    buyUnknown([&] { Click(desk.Item(CQTPriceWnd4::BuyAtMarket)); });

    Click(desk.Item(FormControl::Symbol));
    TypeText("2412");
    const CPoint cell = desk.Cell(-3, Buys);
    // Press and release are sent apart to show that the press alone already brings up the typed
    // share. The release then falls on a ladder of another product and must not order there.
    PressMouse(desk.Grid(), cell);
    CHECK(ShowsText(bar, "中華電"));
    ReleaseMouse(desk.Grid(), cell);
    Click(desk.Item(FormControl::Symbol));
    TypeText("2330");
    Click(desk.Item(CQTPriceWnd4::BuyAtMarket));
    CHECK(ShowsText(bar, "台積電"));
    CHECK(desk.Journal().empty());
    // No click into the symbol field is needed: the focus is on the market button or back in the
    // field, and the code ends up in the symbol field either way.
    TypeText("1504");
    {
        // Another window takes the foreground while 1504 is still a draft. Coming back with a
        // click on the market button must still show the share first and order nothing.
        CTestWindow other;
        other.SetForegroundWindow();
        PumpMessages();
    }
    Click(desk.Item(CQTPriceWnd4::BuyAtMarket));
    CHECK(ShowsText(bar, "東元"));
    CHECK(desk.Journal().empty());

    // A click on a quantity applies to the code typed before it, even if that code switches to another page of the
    // quick bar.
    Click(desk.Item(FormControl::Symbol));
    TypeText("1504");
    Click(desk.Item(FormControl::Quantity));
    CHECK(ShowsText(bar, "東元"));
    Click(desk.Item(FormControl::Symbol));
    TypeText("MXFC5");
    Click(desk.Item(FormControl::Quantity));
    // The click was made on the quantity of the stock page, which MXFC5 then replaced. The 3 must
    // arrive in the quantity of the futures page.
    TypeText("3");
    CHECK(ShowsText(bar, "小台指03"));
    // Looks the control up anew on each call, because a code may switch the page and a reference
    // kept from before would mean a control of the former page.
    const auto item = [&](int id) -> CWnd& { return *static_cast<CQuickBarWnd4&>(bar).GetPage().GetDlgItem(id); };
    CHECK(item(FormControl::Quantity).GetWindowText() == "3");
    Click(item(FormControl::Symbol));
    TypeText("1504");
    PressKey(VK_RETURN);
    TypeText("MXFC5");
    // The button is found on the stock page, before the click makes the draft MXFC5 take effect.
    // Its quantity, 2, must still reach the page that replaces it.
    Click(item(FormControl::FirstQuickQuantity + 1));
    CHECK(ShowsText(bar, "小台指03"));
    CHECK(item(FormControl::Quantity).GetWindowText() == "2");
    TypeText("1504");
    PressKey(VK_RETURN);
    const CSeenPicture::Time before = std::chrono::steady_clock::now();
    TypeText("MXFC5");
    PressKey(VK_RETURN);
    // Makes the next press count as aimed at the picture from before MXFC5 was entered. A quick
    // quantity is accepted even so, unlike the orders in the next test case; it must be 3, not the
    // quantity set before.
    const CSeenPicture picture(before, before + CSeenPicture::timeToAim);
    Click(item(FormControl::FirstQuickQuantity + 2));
    CHECK(item(FormControl::Quantity).GetWindowText() == "3");
}

TEST_CASE("a press from before the ladder showed the product, or the touch order that was just set, does nothing")
{
    LadderDesk desk;
    desk.Open(LadderDesk::future);
    // Puts a product on the ladder and returns a time at which it was already painted. The sleep
    // comes first, so it gives the product shown before this one its time on the screen.
    const auto show = [&](cstr symbol) {
        // Shown for a shorter time, a product counts as not seen by the user.
        std::this_thread::sleep_for(CSeenPicture::timeToReact);
        desk.Body().ChangeSymbol(symbol);
        desk.Grid().UpdateWindow();
        return std::chrono::steady_clock::now();
    };
    // Clicks as a user would who last saw the window at the given time. The press itself is dated
    // a second ahead, so that it does not fail for coming too soon after the latest change.
    const auto clickHavingSeen = [](CSeenPicture::Time seen, const auto& click) {
        const CSeenPicture picture(seen, std::chrono::steady_clock::now() + std::chrono::seconds(1));
        click();
    };
    const auto buy = [&] { Click(desk.Item(CQTPriceWnd4::BuyAtMarket)); };
    // The two are initialised in this order, so the ladder ends on the future. A press by someone
    // who last saw the stock is then out of date, and one by someone who saw the future is valid.
    const CSeenPicture::Time seenStock = show(LadderDesk::stock), seenFuture = show(LadderDesk::future);
    clickHavingSeen(seenStock, buy);
    CHECK(desk.Journal().empty());
    clickHavingSeen(seenFuture, buy);
    CHECK(desk.Journal() == Lines{"B 1 @market"});

    const auto setTouchOrder = [&] { desk.ClickCell(4, TouchBuys); };
    {
        // The picture is of this very moment, so it is not out of date. The press is dropped
        // because it follows closely on another that was ignored.
        const CSeenPicture::Time now = std::chrono::steady_clock::now();
        const CSeenPicture picture(now, now + CSeenPicture::timeToAim);
        // Pretends that a press on the quick bar has just been ignored.
        NoteMissedPress(desk.Item(CQuickTradeWnd4::QuickBar));
        setTouchOrder();
    }
    CHECK(desk.CellText(4, TouchBuys).empty());
    // Taken while the cell is empty. The first click makes it 1; a click based on the empty cell
    // is then ignored, so it stays 1; a click by someone who has seen the 1 makes it 2.
    const CSeenPicture::Time seenNone = std::chrono::steady_clock::now();
    setTouchOrder();
    clickHavingSeen(seenNone, setTouchOrder);
    CHECK(desk.CellText(4, TouchBuys) == "1");
    clickHavingSeen(std::chrono::steady_clock::now(), setTouchOrder);
    CHECK(desk.CellText(4, TouchBuys) == "2");

    desk.ClickCell(-3, Bids);
    desk.AwaitCell(-3, Buys, "1(0)");
    const auto cancelAll = [&] {
        Click(desk.Item(CQTPriceWnd4::CancelAllBuys));
        Click(desk.Item(CQTPriceWnd4::CancelAllTouchBuys));
    };
    // Stock and future are shown in turn once more, to try the cancel buttons as the market button
    // was tried above. Having seen the stock, the user cancels nothing: the order stands and the
    // touch orders stay at 2. Having seen the future, he cancels both.
    const CSeenPicture::Time seenStockAgain = show(LadderDesk::stock), seenFutureAgain = show(LadderDesk::future);
    desk.AwaitCell(-3, Buys, "1(0)");
    clickHavingSeen(seenStockAgain, cancelAll);
    // The market order of the beginning is in the journal as well, so only the last line is
    // compared.
    CHECK(desk.Journal().back() == "B 1 @-3");
    CHECK(desk.CellText(4, TouchBuys) == "2");
    clickHavingSeen(seenFutureAgain, cancelAll);
    CHECK(desk.Journal().back() == "B 1 @-3 cancelled");
    CHECK(desk.CellText(4, TouchBuys).empty());
}

TEST_CASE("a new window lists what the account holds, says so while it waits for it, and a click there shows it")
{
    LadderDesk desk;
    // The lists must have arrived before the window opens, or the delay set next would hold up
    // more than the query under test.
    REQUIRE(PumpUntil([] {
        return !CVELSymbolListMgr::GetTSSymbolLists(DealMgr()->GetActServiceTSID(), AccountKind::Securities).empty();
    }));
    desk.Do("delay query 3000");
    desk.Open(LadderDesk::stock);
    // Checked without waiting: the answer is still delayed, so the side bar must say at once that
    // its figures are not up to date. The next line waits for that remark to go.
    CHECK(ShowsText(desk.Item(CQuickTradeWnd4::StockSideBar), "未更新"));
    CHECK(PumpUntil([&] { return !ShowsText(desk.Item(CQuickTradeWnd4::StockSideBar), "未更新"); }));
    REQUIRE(ClickText(desk.Item(CQuickTradeWnd4::StockSideBar), "中華電"));
    CHECK(ShowsText(desk.Item(CQuickTradeWnd4::QuickBar), "2412"));
    CHECK(PumpUntil([&] { return FindPaintedText(desk.Item(CQuickTradeWnd4::StockSideBar), "3").has_value(); }));
}

TEST_CASE("a list of holdings goes with the account, and one that the user has made stays")
{
    LadderDesk desk;
    REQUIRE(GetMgrNyT2().HandleConnUID(DealMgr()->GetActServiceTSID(), "demo2", "demo1234", CMgrNyT2::Join::Together));
    // The second login adds its accounts to those of the first, and they arrive later. The test
    // needs them in the list before the window opens.
    REQUIRE(PumpUntil([] { return DealMgr()->GetAccounts().size() > 4; }));
    desk.Open("2412.TW");
    CWnd& sideBar = desk.Item(CQuickTradeWnd4::StockSideBar);
    auto& bar = static_cast<CQuickBarWnd4&>(desk.Item(CQuickTradeWnd4::QuickBar));
    // Changes the account as a user does, with the arrow keys in the focused list. The control is
    // looked up each time on the page that is current.
    const auto turnAccount = [&](int key) {
        bar.GetPage().GetDlgItem(FormControl::Account)->SetFocus();
        PressKey(key);
    };
    // With several accounts, none is chosen automatically.
    LadderDesk::ExpectWord("請選擇帳號", [&] { DoubleClick(desk.Grid(), desk.Cell(-1, Bids)); });
    turnAccount(VK_DOWN);
    // The click is repeated until the list has its content, since the holdings of the account just
    // chosen may still be on their way.
    REQUIRE(PumpUntil([&] { return ClickText(sideBar, "庫存股") && ShowsText(sideBar, "鴻海"); }));
    turnAccount(VK_DOWN);
    // Down and up again go to an account without this share and back, so the list of holdings must
    // lose the share and regain it. The list made by the user, checked below, must not change with
    // the account.
    CHECK_FALSE(ShowsText(sideBar, "鴻海"));
    turnAccount(VK_UP);
    CHECK(ShowsText(sideBar, "鴻海"));

    REQUIRE(ClickText(sideBar, "自選股1"));
    REQUIRE(ShowsText(sideBar, "聯發科"));
    turnAccount(VK_DOWN);
    CHECK(ShowsText(sideBar, "聯發科"));
}

TEST_CASE("a double click in a scrolled list of symbols means the one under it")
{
    LadderDesk desk;
    desk.Open(LadderDesk::stock);
    CWnd& sideBar = desk.Item(CQuickTradeWnd4::StockSideBar);
    REQUIRE(ClickText(sideBar, "自選股1"));
    auto& symbols = static_cast<CGridButtonCtrl&>(*sideBar.GetDlgItem(CQTBarInterface4::Symbols));
    symbols.ScrollIntoView(8);
    // Looked up after scrolling, since the place of the text has changed. Both clicks go to this
    // one point: if the first made the list scroll, the second would hit another symbol and the
    // check would fail.
    const auto pressed = FindPaintedText(symbols, "中華電");
    REQUIRE(pressed);
    Click(symbols, pressed->rect.CenterPoint());
    Click(symbols, pressed->rect.CenterPoint());
    CHECK(ShowsText(desk.Item(CQuickTradeWnd4::QuickBar), "2412"));
}

TEST_CASE("a press on a symbol that has only just moved under the pointer chooses none")
{
    LadderDesk desk;
    desk.Open(LadderDesk::stock);
    CWnd& sideBar = desk.Item(CQuickTradeWnd4::StockSideBar);
    REQUIRE(ClickText(sideBar, "庫存股"));
    CWnd& symbols = *sideBar.GetDlgItem(CQTBarInterface4::Symbols);
    const auto aimedAt = FindPaintedText(symbols, "台積電");
    REQUIRE(aimedAt);
    // Taken before the list changes, so that the presses below can be dated from the moment the
    // user aimed.
    const CSeenPicture::Time aimed = std::chrono::steady_clock::now();
    desk.Body().ChangeSymbol("1504.TW");  // the symbol is added at the top of the list
    symbols.UpdateWindow();
    const auto pressAfter = [&](std::chrono::milliseconds wait) {
        // The picture seen gets the latest time there is, so it cannot be out of date; what
        // differs between the two presses is when they come.
        const CSeenPicture picture(CSeenPicture::Time::max(), aimed + CSeenPicture::timeToAim + wait);
        Click(symbols, aimedAt->rect.CenterPoint());
    };
    // The added row has pushed the list down, so 鴻海 now lies where 台積電 was. A press right away
    // still means the old row and must choose neither; five seconds later the same point chooses
    // 鴻海.
    pressAfter(0s);
    CHECK(ShowsText(desk.Item(CQuickTradeWnd4::QuickBar), "東元"));
    pressAfter(5s);
    CHECK(ShowsText(desk.Item(CQuickTradeWnd4::QuickBar), "鴻海"));
}

TEST_CASE("after a logout each window comes back on its own account, whichever was chosen last")
{
    LadderDesk desk;
    const auto open = [&](int index) -> CQuickBarWnd4& {
        // The warning is expected with the first window after a login, not with the second. It is
        // closed by a posted message, so that the handler returns before the box goes.
        if (index == 0)
            WhenModal([](CWnd& riskWarning) { riskWarning.PostMessage(WM_COMMAND, IDOK); });
        desk.client.Command(TradeCommand::OpenQuickTrade);
        const CQuickTradeDlg4* dialog = desk.Manager().GetDialog(index);
        REQUIRE(dialog);
        return static_cast<CQuickBarWnd4&>(*dialog->GetDescendantWindow(CQuickTradeWnd4::QuickBar));
    };
    LogInAs("several");
    for (int index = 0; index < 2; ++index) {
        auto* accounts = open(index).GetPage().GetDlgItemAs<CComboBox>(FormControl::Account);
        accounts->SetCurSel(index);
        // SetCurSel does not notify the parent, so the event that a user's choice would cause is
        // sent by hand.
        accounts->SendControlEvent(CBN_SELCHANGE);
    }
    LogInAs("several");
    // The account ending in 4 was chosen last, in the second window. The first must still come
    // back on the one ending in 3.
    CHECK(open(0).GetAccount().value().accountId == "SIM0-0000003");
    CHECK(open(1).GetAccount().value().accountId == "SIM0-0000004");
}

TEST_CASE("a new window orders on the account for which the order bar holds its product")
{
    LadderDesk desk;
    LogInAs("several");
    const COrder position{.dealType = NyT_DEAL::Securities,
                          .bs = NyT_BS::Sell,
                          .vol = 1000,
                          .prodId = LadderDesk::stock,
                          .accountId = "SIM0-0000004"};
    REQUIRE(dynamic_cast<COrderEntry&>(*GetOrderEntry()).FillOrderBar(position));
    WhenModal([](CWnd& riskWarning) { riskWarning.PostMessage(WM_COMMAND, IDOK); });
    desk.client.Command(TradeCommand::OpenQuickTrade);
    const CQuickTradeDlg4* dialog = desk.Manager().GetDialog(0);
    REQUIRE(dialog);
    auto& bar = static_cast<CQuickBarWnd4&>(*dialog->GetDescendantWindow(CQuickTradeWnd4::QuickBar));
    CHECK(ShowsText(bar, "2317"));
    // A window without an account gives an empty one here, so the check fails with a readable
    // comparison.
    CHECK(bar.GetAccount().value_or(AccInfo()).accountId == "SIM0-0000004");
}

TEST_CASE("a ladder comes back on its own account, unless another was chosen in the order bar since")
{
    LadderDesk desk;
    LogInAs("several");
    auto& entry = dynamic_cast<COrderEntry&>(*GetOrderEntry());
    const auto chooseInBar = [&](cstr account) {
        REQUIRE(entry.FillOrderBar({.dealType = NyT_DEAL::Securities, .prodId = LadderDesk::stock}));
        CTradeBar& bar = *desk.client.Frame().GetTradeDesk()->GetPaneManager().GetOrderBar();
        bar.GetActiveTradeDlgDealHelper()->ChooseAccount(account);
    };
    const auto reopen = [&] {
        desk.client.Command(TradeCommand::OpenQuickTrade);
        CQuickTradeDlg4* dialog = desk.Manager().GetDialog(0);
        REQUIRE(dialog);
        auto& bar = static_cast<CQuickBarWnd4&>(*dialog->GetDescendantWindow(CQuickTradeWnd4::QuickBar));
        REQUIRE(ShowsText(bar, "2317"));
        // Read before the choice below. Each reopening then leaves the ladder with the first
        // account, which ends in 3, as its own when it closes.
        const CString account = bar.GetAccount().value_or(AccInfo()).accountId;
        auto* accounts = bar.GetPage().GetDlgItemAs<CComboBox>(FormControl::Account);
        accounts->SetCurSel(0);
        accounts->SendControlEvent(CBN_SELCHANGE);
        dialog->SendMessage(WM_CLOSE);
        return account;
    };
    WhenModal([](CWnd& riskWarning) { riskWarning.PostMessage(WM_COMMAND, IDOK); });
    chooseInBar("SIM0-0000004");
    // The choice in the order bar wins the first time. It is then used up: the second opening
    // returns to the ladder's own account, ending in 3. Choosing the same account in the bar again
    // counts as a new choice and wins once more.
    CHECK(reopen() == "SIM0-0000004");
    CHECK(reopen() == "SIM0-0000003");
    chooseInBar("SIM0-0000004");
    CHECK(reopen() == "SIM0-0000004");
}

TEST_CASE("a ladder whose account nobody has chosen comes back on the new default account")
{
    LadderDesk desk;
    LogInAs("several");
    WhenModal([](CWnd& riskWarning) { riskWarning.PostMessage(WM_COMMAND, IDOK); });
    // Unlike in the test case above, the account is read but not chosen, so the ladder has none of
    // its own to keep.
    const auto reopen = [&] {
        desk.client.Command(TradeCommand::OpenQuickTrade);
        CQuickTradeDlg4& dialog = *desk.Manager().GetDialog(0);
        auto& bar = static_cast<CQuickBarWnd4&>(*dialog.GetDescendantWindow(CQuickTradeWnd4::QuickBar));
        const CString account = bar.GetAccount().value().accountId;
        dialog.SendMessage(WM_CLOSE);
        return account;
    };
    // Two defaults in turn: the second shows that the window follows the change and does not
    // remember the account it had before.
    for (const char* account : {"SIM0-0000003", "SIM0-0000004"}) {
        GetAccountMgr().SetDefAccount("S", account);
        CHECK(reopen() == account);
    }
}

TEST_CASE("futures and options are ordered with the account that was chosen last, whichever of them it was for")
{
    LadderDesk desk;
    LogInAs("several");
    desk.Open(LadderDesk::future);
    auto& bar = static_cast<CQuickBarWnd4&>(desk.Item(CQuickTradeWnd4::QuickBar));
    constexpr const char* option = "TXO22200C5.TF";
    const auto chooseOn = [&](cstr symbol, int item) {
        REQUIRE(desk.Body().ChangeSymbol(symbol));
        auto* accounts = bar.GetPage().GetDlgItemAs<CComboBox>(FormControl::Account);
        accounts->SetCurSel(item);
        accounts->SendControlEvent(CBN_SELCHANGE);
    };
    const auto accountOn = [&](cstr symbol) {
        REQUIRE(desk.Body().ChangeSymbol(symbol));
        return bar.GetAccount().value().accountId;
    };
    // Item 1 is the futures account ending in 1000004, and the stock gets its own. The choice made
    // elsewhere names 1000003, yet the option must use 1000004, the one last chosen in this
    // ladder.
    chooseOn(LadderDesk::future, 1);
    chooseOn(LadderDesk::stock, 0);
    // As if the user had chosen the account in another window.
    DealMgr()->SetLastAccount(AccountKind::Futures, "SIM0-1000003");
    CHECK(accountOn(option) == "SIM0-1000004");
    // Now the choice is made on the option. It must hold for the future too, which moves from
    // 1000004 to 1000003, while the stock keeps its account.
    chooseOn(option, 0);
    CHECK(accountOn(LadderDesk::stock) == "SIM0-0000003");
    CHECK(accountOn(LadderDesk::future) == "SIM0-1000003");
}

TEST_CASE("while the session begins anew the ladder says so, and not that its user has no account")
{
    LadderDesk desk;
    desk.Open(LadderDesk::stock);
    const auto isOn = [] { return DealMgr()->TradeConnState() == ConnState::In; };
    // Keeps the session away long enough for the press below to fall between logout and login.
    desk.Do("delay login 500");
    DoRelogin();
    REQUIRE(PumpUntil([&] { return !isOn(); }));
    LadderDesk::ExpectWord("目前尚未登入", [&] { desk.ClickCell(-3, Buys); });
    CHECK(PumpUntil(isOn));
}

TEST_CASE("the window opens also when its user was logged in anew while he read the warning")
{
    LadderDesk desk;
    WhenModal([](CWnd& riskWarning) {
        const auto isOn = [] { return DealMgr()->TradeConnState() == ConnState::In; };
        DoRelogin();
        // Straight after the call the old session may still count as on, so the test waits first
        // for it to end and then for the new one. Only then is the warning answered.
        REQUIRE(PumpUntil([&] { return !isOn(); }));
        REQUIRE(PumpUntil(isOn));
        riskWarning.PostMessage(WM_COMMAND, IDOK);
    });
    desk.client.Command(TradeCommand::OpenQuickTrade);
    CHECK(desk.Manager().GetDialog(0));
}

TEST_CASE("a click on a quote brings its symbol to the open windows, and orders nothing")
{
    LadderDesk desk;
    CQuickTradeDlg4& dialog = desk.Open(LadderDesk::future);
    CStockKey* clicked = TradeHub()->AddPoolStockKey("2330.TW");
    // A double click is passed, the stronger case: even that may only change the symbol.
    CHECK(GetOrderEntry()->PassQuoteToOrder(clicked, Field::Bid, OrderClick::Double, CTradePriceSetting::QuickWindows));
    CHECK(ShowsText(dialog, "台積電"));
    CHECK(ShowsText(desk.Grid(), clicked->GetFieldText(Field::Last)));
    CHECK(desk.Journal().empty());
}

TEST_CASE("a ladder keeps its month when that has ended, and says so when pressed; opened anew it takes the next one")
{
    LadderDesk desk;
    CQuickTradeDlg4& dialog = desk.Open(LadderDesk::future);
    REQUIRE(ShowsText(dialog, "台指03"));
    desk.Do("time 20250319-133001");
    // The new time reaches the client with a delay; a press before that would still find the
    // contract running.
    REQUIRE(PumpUntil([] { return COrderUtil::HasEnded("FITXN03.TF"); }));
    LadderDesk::ExpectSlip("此商品已到期", [&] { Click(desk.Item(CQTPriceWnd4::SellAtMarket)); });
    CHECK(ShowsText(dialog, "台指03"));
    CHECK(desk.Journal().empty());
    // The old window has to go first, so that the dialog at index 0 is the new one, which takes
    // the next month.
    dialog.DestroyWindow();
    desk.client.Command(TradeCommand::OpenQuickTrade);
    CHECK(ShowsText(*desk.Manager().GetDialog(0), "台指04"));
}

TEST_CASE("the quota query shows the broker's figures, or why there are none")
{
    LadderDesk desk;
    desk.client.Command(11082);
    auto& dialog = static_cast<CQueryQuotaDlg&>(*CTradeWindows::Find(TradeWindowKind::Quota));
    Click(*dialog.GetDlgItem(CQueryQuotaDlg::Query));
    REQUIRE(PumpUntil([&] { return ShowsText(dialog, "15,000,000"); }));
    CHECK(ShowsText(dialog, "[2025/03/03 09:10:00]"));
    KeepPicture(dialog, "quota-query");

    desk.Do("line off");
    dialog.SendMessage(WM_COMMAND, CQueryQuotaDlg::Query);
    // The button being enabled again marks the end of the query, also of one that failed. The
    // table then paints a single text in place of the figures.
    REQUIRE(PumpUntil([&] { return dialog.GetDlgItem(CQueryQuotaDlg::Query)->IsWindowEnabled(); }));
    CHECK(GetPaintedTexts(*dialog.GetDlgItem(CQueryQuotaDlg::Table)).size() == 1);
}
