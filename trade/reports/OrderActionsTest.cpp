/*
 * Drives the order report as a user would: the tests place orders, click painted texts or press
 * keys, answer dialogs, then compare whole columns, where the newest order comes first. Answers to
 * confirmations come from `prompts->answer`, which also counts them. As the counter rises before
 * it is compared, `++questions > 0` accepts each question, while `++questions > 1` refuses the
 * first. A CSeenPicture on the stack sets the times of a press while it is in scope, so tests
 * about moved rows need not really wait.
 */
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/windows/SeenPicture.h"
#include "trade/frame/SendOrders.h"
#include "trade/reports/ReportTesting.h"

TEST_CASE_FIXTURE(ReportDesk, "an order is reduced, repriced and cancelled from its row")
{
    Place(FarBelow(5000));
    int questions = 0;
    prompts->answer = [&] { return ++questions > 0; };
    const auto change = [&](cstr button, cstr value) {
        // Has to be registered before the click, because the dialog is modal and the click does
        // not return until it is closed.
        WhenModal([&](CWnd& dialog) {
            dialog.SetDlgItemText(1106, value);
            dialog.SendMessage(WM_COMMAND, IDOK);
        });
        REQUIRE(ClickText(orders, button));
        AwaitBroker();
    };
    // The dialog counts in lots, so 3 leaves 3,000 of the 5,000 shares.
    change("改量", "3");
    CHECK(Column(Open) == Texts{"3,000"});
    // Gives the next multiple of ten above the price: 523 becomes 52 * 10 + 10 = 530. The result
    // is always higher than the old price and has no decimals.
    const CString higher = std::to_string(static_cast<int>(FarBelow().price) / 10 * 10 + 10);
    change("追價", higher);
    CHECK(Column(Price) == Texts{higher});
    CHECK(questions == 0);  // no other question after the dialogs of 改量 and 追價
    REQUIRE(ClickText(orders, "刪單"));
    AwaitBroker();
    CHECK(questions == 1);
    // The column adds up both steps: 2,000 shares went with the reduction and 3,000 with the
    // cancellation.
    CHECK(Column(Cancelled) == Texts{"5,000"});
    CHECK(!ShowsText(orders, "改量"));
}

TEST_CASE_FIXTURE(ReportDesk, "a new price goes out although the answer to an earlier one has come while it was typed")
{
    using namespace std::chrono_literals;
    Place(FarBelow());
    REQUIRE(ShowsText(orders, "追價"));
    const auto now = std::chrono::steady_clock::now();
    COrder earlier = Orders(stocks).at(0);
    const double price = earlier.price;
    WhenModal([&](CWnd& dialog) {
        // Runs while the dialog is already open, so the order changes beneath it. In pretended
        // time the row is clicked at 3 s, the earlier change goes out at 4 s, and the dialog is
        // confirmed at 9 s.
        earlier.price = price + 1;
        {
            // The inner braces end this picture before the one for the dialog's OK begins.
            const CSeenPicture picture(now, now + 4s);
            SendTradeOrders(*COrderGate::Admit(pane, {&earlier}, AUTH_OPTION::ChangePrice, {}), nullptr);
        }
        CHECK(Orders(stocks).at(0).price == price + 1);
        dialog.SetDlgItemText(1106, std::to_string(static_cast<int>(price) + 2));
        const CSeenPicture picture(now + 9s, now + 9s);
        dialog.SendMessage(WM_COMMAND, IDOK);
    });
    const CSeenPicture picture(now, now + 3s);
    REQUIRE(ClickText(orders, "追價"));
    // The typed price wins over the earlier one: the order went from price to price + 1 and then
    // to price + 2.
    CHECK(Orders(stocks).at(0).price == price + 2);
}

TEST_CASE_FIXTURE(ReportDesk, "an emerging stock's order of less than a lot is reduced by shares")
{
    COrder order{.bs = NyT_BS::Buy, .price = 1, .vol = 400, .prodId = "7801.TE", .accountId = stocks};
    order.dealType = NyT_DEAL::Emerging;
    order.tradeType = NyT_TT::Emerging;
    Place(order);
    WhenModal([&](CWnd& dialog) {
        CHECK(ShowsText(dialog, "1 × 400 股"));
        // This dialog takes shares, not lots, so 250 means 250 of the 400 shares.
        dialog.SetDlgItemText(1106, "250");
        dialog.SendMessage(WM_COMMAND, IDOK);
    });
    REQUIRE(ClickText(orders, "改量"));
    AwaitBroker();
    CHECK(Column(Open) == Texts{"250"});

    // An order of 1,400 shares is not a whole number of lots, so even a part of exactly 1,000 is
    // written in shares.
    order.curVol = 1400;
    CHECK(CTradeFormatUtil::FormatQuantity(order, 1000) == "1,000 股");
}

TEST_CASE_FIXTURE(ReportDesk, "an order is ticked, reduced and cancelled with the keys alone")
{
    Place(FarBelow(5000));
    Place(FarBelow(1000));
    pane.FocusRows();
    int stops = 0;  // how often Tab stops at other controls before the rows get the focus again
    // The limit of ten stops ends the loop if the focus never comes back to the rows. The check
    // below makes sure that Tab really left them.
    for (PressKey(VK_TAB); !orders.HasFocus() && stops < 10; ++stops)
        PressKey(VK_TAB);
    CHECK(stops > 0);
    // The last row holds the order placed first, the one of 5,000 shares.
    PressKey(VK_END);
    PressKey(VK_SPACE);
    REQUIRE(orders.GetRows().CollectCheckedOrders().size() == 1);
    CHECK(orders.GetRows().CollectCheckedOrders()[0].vol == 5000);

    // Two windows open one after the other: first the row's menu, then the dialog of the chosen
    // command. The inner handler must be registered before Return picks the command, since the
    // dialog opens during that key press.
    WhenModal([&](CWnd&) {
        WhenModal([](CWnd&) {
            TypeText("3");
            PressKey(VK_RETURN);
        });
        PressKey(VK_DOWN);
        PressKey(VK_DOWN);
        PressKey(VK_RETURN);
    });
    PressKey(VK_RETURN);
    AwaitBroker();
    CHECK(Column(Open) == Texts{"1,000", "3,000"});
    PressKey(VK_DELETE);
    AwaitBroker();
    // The 5,000 are the 2,000 taken off by the reduction and the 3,000 cancelled with Delete. The
    // other order is untouched.
    CHECK(Column(Cancelled) == Texts{"0", "5,000"});
}

TEST_CASE_FIXTURE(ReportDesk, "a row's menu opens at the pointer, or with a key at the start of the row")
{
    Place(FarBelow());
    const CPoint pointer = MiddleOf(pane, 0, Status);
    // The menu's window rectangle is in screen coordinates, so both expected places are converted
    // from the report's client coordinates.
    CPoint pointerOnScreen = pointer, rowOnScreen = orders.GetRowRect(0).TopLeft();
    orders.ClientToScreen(&pointerOnScreen);
    orders.ClientToScreen(&rowOnScreen);
    const auto expectMenuAt = [](int left) {
        WhenModal([left](CWnd& menu) {
            CHECK(menu.GetWindowRect().left == left);
            // Closes the menu without a command. Until then the click or key that opened it does
            // not return.
            PressKey(VK_ESCAPE);
        });
    };
    expectMenuAt(pointerOnScreen.x);
    RightClick(orders, pointer);
    expectMenuAt(rowOnScreen.x);
    PressKey(VK_APPS);
}

TEST_CASE_FIXTURE(ReportDesk, "a click is for the order that was pressed, also when another one comes meanwhile")
{
    Place(FarBelow());
    const CPoint cancel = FindPaintedText(orders, "刪單")->rect.CenterPoint();
    // Press and release are sent separately, so that a new order can push the pressed row down in
    // between.
    PressMouse(orders, cancel);
    COrder other = FarBelow(2000);
    Send(other);
    REQUIRE(PumpUntil([&] { return Orders(stocks).size() == 2; }));
    // The new row must be on display before the release, or the button would still be under the
    // pointer and the test would prove nothing.
    Settle(pane);
    ReleaseMouse(orders, cancel);
    AwaitBroker();
    CHECK(Column(Cancelled) == Texts{"0", "1,000"});
}

TEST_CASE_FIXTURE(ReportDesk,
                  "a cancel is asked about where a new order has taken the row, whatever became of the last cancel")
{
    using namespace std::chrono_literals;
    // With confirmations switched off, a question can only come from the row having changed hands.
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    Place(FarBelow());
    for (int newOrders = 1; newOrders <= 3; ++newOrders) {
        CAPTURE(newOrders);
        REQUIRE(ShowsText(orders, "刪單"));
        Place(FarBelow());
        REQUIRE(ShowsText(orders, "刪單"));
        int questions = 0;
        // Only the second round accepts, so the third one shows that a question also comes after a
        // successful cancel. The fixture's own answer is kept and put back at the end of each
        // round, before the next Place.
        const auto accept = std::exchange(prompts->answer, [&] { return ++questions > 0 && newOrders == 2; });
        const auto pressed = std::chrono::steady_clock::now() + 1s;
        const CSeenPicture picture(pressed, pressed);
        REQUIRE(ClickText(orders, "刪單"));
        CHECK(questions == 1);
        prompts->answer = accept;
    }
    // Newest first: the fourth order was refused, the third was cancelled in round two, and the
    // second was refused in round one.
    CHECK(Column(Cancelled) == Texts{"0", "1,000", "0", "0"});
}

TEST_CASE_FIXTURE(ReportDesk, "ticked orders are cancelled together, and sorting keeps the ticks")
{
    for (const int shares : {2000, 3000, 1000})
        Place(FarBelow(shares));
    // Row -1 is the header, whose box ticks all rows. The next click unticks row 1, the order of
    // 3,000, which leaves 1,000 and 2,000 ticked.
    Click(orders, MiddleOf(pane, -1, Tick));
    Click(orders, MiddleOf(pane, 1, Tick));
    // Three clicks on the header sort upwards, then downwards, then return to the order of
    // arrival.
    for (const Texts& expected :
         {Texts{"1,000", "2,000", "3,000"}, Texts{"3,000", "2,000", "1,000"}, Texts{"1,000", "3,000", "2,000"}}) {
        Click(orders, MiddleOf(pane, -1, Ordered));
        CHECK(Column(Ordered) == expected);
    }
    Click(*pane.GetDlgItem(Pane::IDC_CANCEL_TICKED));
    AwaitBroker();
    CHECK(Column(Cancelled) == Texts{"1,000", "0", "2,000"});
}

TEST_CASE_FIXTURE(ReportDesk,
                  "ticked orders are asked about when a tick was missed just before because the rows had moved")
{
    using namespace std::chrono_literals;
    Place(FarBelow());
    Click(orders, MiddleOf(pane, 0, Tick));
    const CWnd& cancel = *pane.GetDlgItem(Pane::IDC_CANCEL_TICKED);
    // Waits until the button itself has stood still for long enough, so that a later question can
    // only be due to the rows.
    REQUIRE(
        PumpUntil([&] { return StandsSince(cancel) < std::chrono::steady_clock::now() - CSeenPicture::timeToAim; }));
    REQUIRE(FindPaintedText(orders, "1,000"));
    Place(FarBelow(2000));
    REQUIRE(FindPaintedText(orders, "2,000"));
    const auto moved = std::chrono::steady_clock::now();
    const auto after = [&](std::chrono::milliseconds wait, const std::function<void()>& act) {
        const CSeenPicture picture(moved, moved + wait);
        act();
    };
    // At 100 ms this click comes too soon after the move and is ignored. Had it counted, it would
    // have unticked the first order, which now stands in row 1.
    after(100ms, [&] { Click(orders, MiddleOf(pane, 1, Tick)); });
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    int questions = 0;
    // Refuses the first question, so the click at 400 ms cancels nothing.
    prompts->answer = [&] { return ++questions > 1; };
    after(400ms, [&] { Click(cancel); });
    AwaitBroker();
    CHECK(questions == 1);
    CHECK(Column(Cancelled) == Texts{"0", "0"});
    const auto later = std::chrono::steady_clock::now() + 3s;
    const CSeenPicture picture(later, later);
    Click(cancel);
    AwaitBroker();
    CHECK(questions == 1);
    // After 3 s the same click goes through without another question, and cancels the order that
    // kept its tick.
    CHECK(Column(Cancelled) == Texts{"0", "1,000"});
}

TEST_CASE_FIXTURE(ReportDesk,
                  "to cancel in a row that a new order has just taken is asked about, also where that is switched off")
{
    using namespace std::chrono_literals;
    for (const int shares : {1000, 2000}) {
        Place(FarBelow(shares));
        REQUIRE(FindPaintedText(orders, shares == 1000 ? "1,000" : "2,000"));
    }
    const auto moved = std::chrono::steady_clock::now();
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    int questions = 0;
    prompts->answer = [&] { return ++questions > 1; };
    // At 1 s the row is too new: the cancel is asked about and refused. At 5 s it goes out
    // unasked, so the count stays at 1 and the top order of 2,000 is cancelled.
    for (const auto& [wait, first] : {std::pair(1s, "0"), {5s, "2,000"}}) {
        const CSeenPicture picture(moved + wait, moved + wait);
        REQUIRE(ClickText(orders, "刪單"));
        AwaitBroker();
        CHECK(questions == 1);
        CHECK(Column(Cancelled) == Texts{first, "0"});
    }
}

TEST_CASE_FIXTURE(ReportDesk, "a cancel just after its user has chosen another account is not asked about")
{
    using namespace std::chrono_literals;
    Place(FarBelow());
    // Switches to the other account and back, so the same order is drawn anew. The rows are as
    // fresh as after a new order, but here the user caused the change.
    for (const int account : {1, 0}) {
        Choose(pane, Pane::IDC_ACCOUNT, account);
        Settle(pane);
    }
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    int questions = 0;
    prompts->answer = [&] { return ++questions > 0; };
    const auto pressed = std::chrono::steady_clock::now() + 1s;
    const CSeenPicture picture(pressed, pressed);
    REQUIRE(ClickText(orders, "刪單"));
    AwaitBroker();
    CHECK(questions == 0);
    CHECK(Column(Cancelled) == Texts{"1,000"});
}
