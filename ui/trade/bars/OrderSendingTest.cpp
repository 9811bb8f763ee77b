/*
 * Fills in the order form as a user would, by typing, picking and clicking, and compares the
 * resulting COrder with the terms on show. The fixture OrderBar gives the cases their bar, client
 * and frame; the client also moves the clock, through its "time" command. Results are read from
 * the journal, from frame.sent, and from Draft(), which shows what the form keeps for the next
 * order. The callback in client.prompts->answer both counts the questions and gives the user's
 * reply, so it must be set before the press that may ask. Replies and clock changes arrive later,
 * so several cases pump messages before they go on.
 */
#include "modules/quotes/Connection.h"
#include "modules/trade/logic/OrderConfirmDlg.h"
#include "platform/core/ScopeExit.h"
#include "ui/trade/PriceEntry.h"
#include "ui/trade/bars/BarTesting.h"
#include "ui/trade/bars/FormControls.h"

using namespace FormControl;

// doctest runs the body again for each SUBCASE, with a newly built fixture, so no subcase finds
// the fields or orders of another in it.
TEST_CASE_FIXTURE(OrderBar, "shares reach the broker in the unit and with the terms that the form shows")
{
    SUBCASE("short sale at the limit, by name")
    {
        Type(Symbol, "台積電");
        PressKey('S', WithAlt);
        Pick(Credit, "融券");
        Pick(PriceType, "漲停");
        Type(Quantity, "2");
        KeepPictures(*bar, "bar-short-sale");
        const COrder order = SendAndFind(client.stocks);
        // The field counts lots and the order counts shares: 2 lots of 1000 become a vol of 2000.
        CHECK(std::tuple(order.bs, order.orderType, order.vol) == std::tuple('S', NyT_OT::Short, 2000));
        CHECK(order.price == client.PriceOf(tsmc, NyT_PT::LimitUp));
    }
    SUBCASE("at the closing price")
    {
        EnterWaitingPurchase();
        Pick(Condition, "IOC");
        Pick(TradeType, "盤後");
        // An order at the closing price has no price of its own, so the draft holds 0. The price
        // entered before must come back with 整股.
        CHECK(Draft().price == 0);
        Pick(TradeType, "整股");
        CHECK(Draft().price == Lowest(tsmc));
        Pick(TradeType, "盤後");
        const COrder order = SendAndFind(client.stocks);
        // The IOC picked above does not survive the change to 盤後: the condition is 'R' again. The
        // single lot is 1000 shares.
        CHECK(std::tuple(order.tradeType, order.cond, order.vol) == std::tuple(NyT_TT::FixedPrice, 'R', 1000));
    }
    SUBCASE("odd shares")
    {
        Open("零股");
        EnterWaitingPurchase();
        Type(Quantity, "350");
        CHECK(Form().GetDlgItemText(Unit) == "股");
        KeepPictures(*bar, "bar-odd-shares");
        const COrder order = SendAndFind(client.stocks);
        // On this tab the number is taken as it stands: 350 is 350 shares, not 350 lots.
        CHECK(std::pair(order.tradeType, order.vol) == std::pair<int, int>(NyT_TT::OddInSession, 350));
    }
}

TEST_CASE_FIXTURE(OrderBar, "contracts are typed or searched, and reach the futures account")
{
    // Runs `act` in the search dialog and then accepts it with OK. An `act` that presses OK itself
    // must therefore expect a refusal, which leaves the dialog open for this last press.
    const auto search = [&](cstr picture, std::function<void(CWnd&)> act) {
        WhenModal([&](CWnd& dialog) {
            act(dialog);
            KeepPictures(dialog, picture);
            Click(*dialog.GetDlgItem(IDOK));
        });
        // Comes after WhenModal, since a modal dialog holds up the click that opens it until it is
        // closed.
        Click(Control(Search));
    };
    SUBCASE("a future at the market cannot rest")
    {
        Open("期貨");
        Type(Symbol, "台指近月");
        Click(Control(Sell));
        Pick(Offset, "新倉");
        Pick(PriceType, "市價");
        KeepPictures(*bar, "bar-futures");
        const COrder order = SendAndFind(client.futures);
        CHECK(order.prodId == NyDGetBaseAttr("FITXN*1.TF")->readId);
        // No condition was picked. The 'I' comes with the market price, and 新倉 gives the offset 0.
        CHECK(std::tuple(order.bs, order.cond, order.offset, order.matchVol) == std::tuple('S', 'I', 0, 1));
        search("search-future", [](CWnd&) { TypeText("小台"); });
        CHECK(Draft().prodName.Contains("小台"));
        // Another product found by the search takes back the market price and its condition: the
        // draft is at a limit with 'R' again.
        CHECK(std::pair(Draft().priceType, Draft().cond) == std::pair<int, char>(NyT_PT::Limit, 'R'));
    }
    SUBCASE("an option")
    {
        Open("選擇權");
        search("search-option", [](CWnd& dialog) { REQUIRE(ClickText(dialog, "賣權(P)")); });
        Click(Control(Buy));
        KeepPictures(*bar, "bar-options");
        const SharedAttr put = NyDGetBaseAttr(SendAndFind(client.futures).prodId);
        CHECK_FALSE(put->isCall);
        // The test picks only the put, so the strike is the one that the dialog offers. It has to
        // lie near the spot price: at 22040, a strike of 22100 passes (60 away) and 21900 does not
        // (140 away).
        CHECK(std::abs(put->strike - COrderUtil::GetFitPrice(put->spotId, NyT_BS::None)) <= 100);
    }
    SUBCASE("an option, in a search that was left open over the last close of its month")
    {
        Open("選擇權");
        search("search-option-after-expiry", [&](CWnd& dialog) {
            client.Do("time 20250319-133001");
            // The dialog must stay open until the contract has ended. Pressed earlier, OK would
            // still accept the March option.
            REQUIRE(PumpUntil([] { return COrderUtil::HasEnded("FITXN03.TF"); }));
            Click(*dialog.GetDlgItem(IDOK));
            CHECK(ShowsText(dialog, "此商品已到期"));
            Choose(dialog, 1102, "TXO 2025/04");
        });
        // The order has the April option, whose last trading day is 16 April, and not the one that
        // was on offer when the dialog opened.
        CHECK(NyDGetBaseAttr(Draft().prodId)->lastTradingDate == 20250416);
    }
    SUBCASE("two options: the offered price is that at which they trade")
    {
        Open("選擇權複式");
        search("search-combination", [](CWnd& dialog) {
            // OK without a side for the legs is refused and leaves the dialog open, so the buttons
            // below can still be pressed.
            Click(*dialog.GetDlgItem(IDOK));
            CHECK(ShowsText(dialog, "請選擇買賣別"));
            for (const int firstSellsSecondBuysAPut : {1106, 1115, 1114})
                Click(*dialog.GetDlgItem(firstSellsSecondBuysAPut));
        });
        Type(Price, "7");
        Click(Control(Buy));  // buys both legs, so that the order's price is the sum of their prices
        const double suggested = Draft().price;
        REQUIRE(ClickText(Control(QuoteLine), "委賣"));
        // Clicking the 委賣 price must change nothing, because a purchase of both legs was already
        // offered that price. The 7 typed before was for other sides.
        CHECK(Draft().price == suggested);
        KeepPictures(*bar, "bar-combination");
        const COrder order = SendAndFind(client.futures);
        CHECK(std::tuple(order.bs, order.bs2, order.matchVol) == std::tuple('B', 'B', 1));
        // Approx, because the match price of two legs is a sum of floating-point numbers and may
        // differ in the last digits.
        CHECK(order.matchPrice == doctest::Approx(order.price));
    }
    SUBCASE("a spread below zero")
    {
        Open("期貨價差");
        Type(Symbol, "FITX");
        search("search-spread", [](CWnd&) { PressKey('B', WithAlt); });
        CHECK(NyDGetTradeID(Draft().prodId2) == NyDGetTradeID("FITXN*2.TF"));
        // Leg 1 is the second symbol field, as legs count from 0. It is emptied so that the check
        // below can't pass on the month that the search left there.
        Type(OfLeg(Symbol, 1), "");
        CString spreadId;
        REQUIRE(COrderUtil::MakeFutureMProdID("FITXN*1.TF", "FITXN*2.TF", spreadId));
        // The id of the whole spread, typed into the first field, must fill both legs.
        Type(Symbol, spreadId);
        CHECK(NyDGetTradeID(Draft().prodId2) == NyDGetTradeID("FITXN*2.TF"));
        Type(Price, "-500");
        KeepPictures(*bar, "bar-spread");
        const COrder order = SendAndFind(client.futures);
        // Buying the spread sells the near month and buys the far one. Its price is far minus
        // near, so it may be negative: 21500 - 22000 = -500.
        CHECK(std::tuple(order.GetLegSides(), order.price) == std::tuple(std::pair('S', 'B'), -500));
    }
}

TEST_CASE_FIXTURE(OrderBar,
                  "an order is asked about when a click that should have filled in another has just come too early")
{
    using namespace std::chrono_literals;
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    // The answer is no, so an order in the journal shows that it went without a question.
    client.prompts->answer = [] { return false; };
    EnterWaitingPurchase();
    const auto opened = std::chrono::steady_clock::now();
    CTestWindow prices({100, 100});
    prices.ShowWindow(SW_HIDE);
    {
        // The flag is false only while the window appears, so that this doesn't count as the
        // user's doing. The click below comes after the scope and does count.
        const ScopedValue byItself(s_isSetOffByUser, false);
        prices.ShowWindow(SW_SHOW);
    }
    {
        const CSeenPicture picture(opened, opened + 200ms);
        Click(prices, {50, 50});
    }
    // The same order is pressed twice. At 500 ms it is asked about and, with the answer no, stays
    // in the form; at 5000 ms the early click no longer matters and it goes.
    for (const auto& [pressed, orders] : {std::pair(500ms, 0U), {5000ms, 1U}}) {
        const CSeenPicture picture(opened + pressed, opened + pressed);
        Click(Control(Send));
        CHECK(Journal().size() == orders);
    }
}

TEST_CASE_FIXTURE(OrderBar, "a bell changes no entry, only what a press does")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    int questions = 0;
    client.prompts->answer = [&] { return ++questions, false; };
    enum Answer { Goes, Asked, Refused };
    // A row asks if the session for which the order was begun is still the one it would reach.
    // Begun after one close and pressed in the next session, it goes; if a close has passed since
    // (13:30, or a whole day in the fourth row), it is asked about. A future whose contract ended
    // in between is refused, while one entered after that end goes. Keep the rows in order of
    // time: `jump` waits for a clock at or past its time, so an earlier time would be met at once
    // by the old clock.
    const struct {
        const char *begun, *pressed;
        const char *tab, *code;
        const char* button;
        Answer answer;
    } cases[] = {
        {"20250303-140000", "20250304-090500", "證券", "2330", "買進 1 張", Goes},
        {"20250304-100000", "20250304-133001", "證券", "2330", "預約買進 1 張", Asked},
        {"20250304-140000", "20250305-133001", "證券", "2330", "預約買進 1 張", Asked},
        {"20250305-140000", "20250307-100000", "證券", "2330", "買進 1 張", Asked},
        {"20250319-132900", "20250319-133001", "期貨", "FITX", "買進 1 口", Refused},
        {"20250319-133001", "20250319-133501", "期貨", "FITX", "買進 1 口", Goes},
    };
    for (const auto& c : cases) {
        INFO(c.begun, " ", c.pressed);
        const auto jump = [&](const char* time) {
            client.Do(fmt::format("time {}", time));
            // Texts compare like times here because both have a fixed width: 9:05:00 is the number
            // 90500 and is padded to "090500".
            REQUIRE(PumpUntil([&] { return fmt::format("{}-{:06}", NyDGetServerDate(), NyDGetServerTime()) >= time; }));
        };
        jump(c.begun);
        Open(c.tab);
        // The bar is shared by all rows, and an order answered with no is still in the form.
        Form().Clear();
        Type(Symbol, c.code);
        Click(Control(Buy));
        Type(Price, PriceText(Lowest(Draft().prodId)));
        const COrder before = Draft();
        jump(c.pressed);
        CHECK(HasSameTerms(Draft(), before));
        CHECK(Control(Send).GetWindowText() == c.button);
        const std::size_t sent = frame.sent.size();
        questions = 0;
        Click(Control(Send));
        CHECK(questions == (c.answer == Asked));
        // A new entry in frame.sent is not enough, as its state may be NotSent.
        CHECK((frame.sent.size() > sent && frame.sent.back().sendState != SendState::NotSent) == (c.answer == Goes));
        CHECK(ShowsText(*bar, "此商品已到期") == (c.answer == Refused));
    }
}

TEST_CASE_FIXTURE(OrderBar,
                  "what an accepted order has left is asked about on the next day, but not what is entered then")
{
    DealMgr()->GetTradeSetting()->afterSecurities = AfterOrder::NoConfirmation;  // keeps all fields
    EnterWaitingPurchase();
    Type(Price, "900");
    Click(Control(Send));
    REQUIRE(frame.sent.size() == 1);
    int questions = 0;
    client.prompts->answer = [&] { return ++questions, true; };
    client.Do("time 20250304-100000");
    REQUIRE(PumpUntil([&] { return NyDGetServerDate() == 20250304; }));
    bool isEntered = false;
    // Looks empty but is needed: without it doctest would run the body only with the code typed
    // again.
    SUBCASE("nothing") {}
    SUBCASE("the code, once more")
    {
        isEntered = true;
        Type(Symbol, "2330");
    }
    Click(Control(Send));
    CHECK(frame.sent.size() == 2);
    // The order left over from the day before is asked about once. Typing its code again, even the
    // same one, makes it an order of today.
    CHECK(questions == !isEntered);
}

TEST_CASE_FIXTURE(OrderBar, "each click adds the order to the list once more, however quick")
{
    bar->EnableHandOver();
    EnterWaitingPurchase();
    frame.privateMessages.clear();
    DoubleClick(Control(HandOver), {5, 5});
    DoubleClick(Control(HandOver), {5, 5});
    // Two double clicks are four presses. Windows reports the second press of a pair as a double
    // click message, and that has to count, too.
    CHECK(std::ranges::count(frame.privateMessages, CTestWindow::Notice{WM_TRADE_FRAME, TradeFrame::HandOverOrder})
          == 4);
}

TEST_CASE_FIXTURE(OrderBar, "without a confirmation lots are asked about where the order before counted shares")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    int questions = 0;
    // sends an order on the tab for `trade`, and answers `yes` or no if the user is asked
    const auto send = [&](int trade, bool yes) {
        REQUIRE(bar->ChangeTrade(trade));
        EnterWaitingPurchase();
        Type(Quantity, "2");
        client.prompts->answer = [&, yes] { return ++questions, yes; };
        Click(Control(Send));
        CHECK(PumpUntil([&] { return Form().CanSend(); }));
        return Journal().size();
    };
    // std::pair takes its arguments by reference, so `questions` is read after `send` has
    // returned.
    CHECK(std::pair(send(TRADE_TYPE::Securities, true), questions) == std::pair(1U, 0));
    CHECK(std::pair(send(TRADE_TYPE::OddShares, true), questions) == std::pair(2U, 0));
    CHECK(std::pair(send(TRADE_TYPE::OddShares, true), questions) == std::pair(3U, 0));
    // The last order was for 2 shares, and now the same "2" means 2000. The refused order doesn't
    // count as the one before, so the next line is asked about again; once lots have been sent,
    // the last line is not.
    CHECK(std::pair(send(TRADE_TYPE::Securities, false), questions) == std::pair(3U, 1));
    CHECK(std::pair(send(TRADE_TYPE::Securities, true), questions) == std::pair(4U, 2));
    CHECK(std::pair(send(TRADE_TYPE::Securities, true), questions) == std::pair(5U, 2));
}

TEST_CASE_FIXTURE(OrderBar, "without a confirmation an order is asked about after the close if it was typed before")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    int questions = 0;
    EnterWaitingPurchase();
    client.Do("time 20250303-133001");
    for (const auto& [yes, orders] : {std::pair(false, 0U), {true, 1U}}) {
        client.prompts->answer = [&, yes] { return ++questions, yes; };
        Type(Quantity, "2");  // a later edit doesn't renew the day
        Click(Control(Send));
        CHECK(Journal().size() == orders);
    }
    CHECK(questions == 2);
    Type(Quantity, "3");
    REQUIRE(PumpUntil([&] { return Form().CanSend(); }));
    Click(Control(Send));
    // The order typed after the close belongs to the coming session, so the count of questions
    // stays at 2.
    CHECK(std::pair(Journal().size(), questions) == std::pair(2U, 2));
}

TEST_CASE_FIXTURE(OrderBar, "who has closed a position by a click does not close with his next order")
{
    REQUIRE(bar->ChangeTrade(TRADE_TYPE::Futures));
    COrder closing = client.NewOrder("FITXN*1.TF", NyT_BS::Sell, Lowest("FITXN*1.TF"), 3);
    closing.offset = NyT_OFFSET::Close;
    REQUIRE(Form().SetOrder(closing));
    SUBCASE("of another contract")
    {
        Type(Symbol, "FITXN*2.TF");
    }
    SUBCASE("after the sending")
    {
        Click(Control(Send));
        CHECK(frame.sent.back().offset == NyT_OFFSET::Close);
        if (!Form().GetNotice().text.starts_with("委託成功"))
            return;  // there is no position to close, so the broker has refused the order, and the form keeps it
    }
    // Side, offset and quantity came with the click on the position and must go with it. Otherwise
    // the next order would sell 3 contracts to close.
    CHECK(Draft().offset == NyT_OFFSET::Automatic);
    CHECK(Draft().bs == NyT_BS::None);
    CHECK(Draft().vol == 1);
}

TEST_CASE_FIXTURE(OrderBar, "who sells what he holds by a click does not sell it again with the next press")
{
    const double price = CTradingClient::PriceOf(tsmc, NyT_PT::LimitUp);
    // Runs the common part below without a sale by hand before it.
    SUBCASE("when he has made it ready") {}
    SUBCASE("when he has sold as much by hand before")
    {
        Type(Symbol, "2330");
        Click(Control(Sell));
        Type(Price, PriceText(price));
        SendAndFind(client.stocks);
        // A side chosen by hand stays for the next order. The order set below has the same terms,
        // but its side must be dropped after the sending.
        CHECK(Draft().bs == NyT_BS::Sell);
    }
    REQUIRE(Form().SetOrder(client.NewOrder(tsmc, NyT_BS::Sell, price, 1000)));
    REQUIRE(PumpUntil([&] { return Form().CanSend(); }));
    SendAndFind(client.stocks);
    const auto sent = Journal(client.stocks).size();
    REQUIRE(PumpUntil([&] { return Form().CanSend(); }));
    CHECK(Draft().price < price);  // the price had come with the holding, too
    Click(Control(Send));
    CHECK(Journal(client.stocks).size() == sent);
    CHECK(ShowsText(*bar, "請選擇買賣別"));
}

TEST_CASE_FIXTURE(OrderBar, "who orders by clicks on one price after another goes on with his side and quantity")
{
    EnterWaitingPurchase();
    Type(Quantity, "3");
    COrder atNextPrice = Draft();
    atNextPrice.price += 1;
    atNextPrice.accountId.clear();
    // Only the price is new, and no account is given. Side and quantity are those the user entered
    // himself, so they outlast the sending: 3 lots, 3000 shares.
    REQUIRE(Form().SetOrder(atNextPrice));
    SendAndFind(client.stocks);
    CHECK(Draft().bs == NyT_BS::Buy);
    CHECK(Draft().vol == 3000);
}

TEST_CASE_FIXTURE(OrderBar, "in a question that stays open the amount follows the market")
{
    COrder order = client.NewOrder(tsmc, NyT_BS::Buy, 0, 1000);
    order.priceType = NyT_PT::Market;
    // Calculated anew at each call, so it follows the market price while the question is open.
    const auto amount = [&] { return CTradeFormatUtil::FormatAmount(order, DealMgr()->EstimateAmount(order)); };
    WhenModal([&](CWnd& question) {
        const CString before = amount();
        CHECK(ShowsText(question, before));
        client.Do(fmt::format("price {} {}", tsmc, Lowest(tsmc)));
        // Both conditions are needed: the text alone would match at once with the old amount.
        CHECK(PumpUntil([&] { return amount() != before && ShowsText(question, amount()); }));
        // Closes the question; DoModal below doesn't return before that.
        question.SendMessage(WM_COMMAND, IDCANCEL);
    });
    COrderConfirmDlg({&order}, OrderAction::New, nullptr).DoModal();
}
