/*
 * Checks the trading client from end to end against the embedded broker: orders are sent, changed
 * and cancelled, and the results are compared with the broker's books, the pushed reports and the
 * client's own lists. Most cases use the Trading fixture, so each begins with a fresh folder and a
 * new login at 10:00:00 on 3 March 2025. The clock and the market move by commands given to Do,
 * which also sets the broker's delays and faults. Where something must happen while a send is
 * still waiting, PostCall queues it first and the waiting send runs it from its message loop.
 */
#include "tests/trading/Trading.h"
#include "modules/login/LoginInfo.h"
#include "modules/quotes/Directory.h"
#include "modules/router/Router.h"
#include "modules/trade/RequestTracker.h"
#include "modules/trade/logic/OrderConfirmDlg.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/options/OptionSeries.h"
#include "simulator/host/EmbeddedServices.h"

#include <csignal>
#include <spawn.h>
#include <sys/wait.h>

using namespace NyT_BS;
using namespace std::chrono_literals;

namespace {

// Puts into text what must survive a restart: numbers, side, state, and filled and current
// quantities with the price. Two processes can thus compare their orders as plain strings.
CString Summary(const std::vector<COrder>& orders)
{
    CString text;
    for (const COrder& order : orders)
        text += fmt::format("{} {} {} {} {}/{} at {}\n", order.orderNo, order.cid, order.bs, order.state,
                            order.matchVol, order.curVol, order.matchPrice);
    return text;
}

// Waits until the broker has begun to delay an answer. A delay that is set later no longer changes this answer.
void LetAnswerSetOut()
{
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
}

}  // namespace

// Not run by itself: the next test case starts this one in a process of its own, and kills it.
TEST_CASE("a session that is killed" * doctest::skip())
{
    const Path folder = std::getenv("TRADING_FOLDER");
    CTradingClient client(folder);
    const CStockKey* symbol = TradeHub()->AddPoolStockKey(tsmc);
    REQUIRE(symbol);
    const int tradesBefore = symbol->GetQuote().tradeCount;
    client.Do("step 60");
    // Waits for a trade caused by the step, so the session has received live quotes before it
    // orders and is killed.
    REQUIRE(PumpUntil([&] { return symbol->GetQuote().tradeCount > tradesBefore; }));

    COrder purchase = Trading::AboveTheAsk(), waiting = Trading::FarBelow();
    COrder sale = client.NewOrder(tsmc, Sell, client.PriceOf(tsmc, NyT_PT::LimitDown), 1000);
    REQUIRE((client.Send(purchase) && client.Send(sale) && client.Send(waiting)));
    // The summary is written before the kill, since nothing after it runs. The parent compares
    // this file with what a new client finds.
    REQUIRE(WriteFileAtomically(folder / "seen", Summary(client.Orders())));
    // SIGKILL runs no destructors, so the modules get no chance to save anything on the way out.
    // What the next client finds must have been stored while this one was running.
    std::raise(SIGKILL);
}

TEST_CASE("a client that logged in, watched a minute, bought and sold is killed, and finds its orders again")
{
    const CFreshDataFolder folder;
    // The child is this same test program. It needs --no-skip because its case is marked as
    // skipped, and -tc limits the run to that case.
    std::string program = std::filesystem::read_symlink("/proc/self/exe"), noSkip = "--no-skip",
                only = "-tc=a session that is killed";
    char* const arguments[] = {program.data(), noSkip.data(), only.data(), nullptr};
    setenv("TRADING_FOLDER", folder.GetPath().c_str(), 1);
    // the killed program cannot delete its temporary files, so they lie in the test's folder
    setenv("TMPDIR", folder.GetPath().c_str(), 1);
    pid_t child = 0;
    int end = 0;
    const int failure = posix_spawn(&child, program.c_str(), nullptr, nullptr, arguments, environ);
    // The variable was meant for the child; the client below runs in this process and should use
    // the usual place for temporary files.
    unsetenv("TMPDIR");
    REQUIRE(failure == 0);
    waitpid(child, &end, 0);
    // Proves that the child reached its last line. A failed REQUIRE in it would end it with an
    // exit code instead of this signal.
    REQUIRE((WIFSIGNALED(end) && WTERMSIG(end) == SIGKILL));

    CTradingClient client(folder.GetPath());
    const std::vector<COrder> orders = client.Orders();
    CHECK(Summary(orders) == *ReadFile(folder / "seen"));
    REQUIRE(orders.size() == 3);
    CHECK(orders[0].state == OrderState::Filled);
    CHECK(orders[1].state == OrderState::Filled);
    CHECK(orders[2].state == OrderState::Working);
    // The clock also goes on from where it was: the start at 10:00:00 plus the 60 seconds stepped
    // by the killed session.
    CHECK(VELSGetLoginInfo(LoginItem::ServerTime) == "20250303-100100");
    // Two orders were accepted and filled, which makes four messages, and the waiting one was
    // accepted, which makes five. They are read back from the store, and the next line checks that
    // none is pushed again as news.
    CHECK(NyTGetMsgSymbolCount("M1", client.stocks) == 5);
    CHECK(client.TakeReports().empty());
}

TEST_CASE_FIXTURE(Trading, "a purchase above the ask is filled, reported, held and paid for")
{
    const int heldBefore = Held("2330").today;
    // The ask is read before sending, because the fill is later compared with this price and not
    // with the order's limit, which is the highest price of the day.
    const double ask = COrderUtil::GetFitPrice(tsmc, Buy);
    COrder order = AboveTheAsk();
    REQUIRE(DealMgr()->GetOrderTDate(&order));
    CHECK(order.tradeDate == 20250303);
    REQUIRE(Send(order));
    CHECK(order.status == OrderStatus::Accepted);

    PumpMessages();
    REQUIRE(notices.size() == 1);
    CHECK(notices[0].one.hasNewFill);
    const auto cached = NyTPGet_QueryOrderMatch(service, service->GetAccounts().at(0), notices[0].one.key).value();
    CHECK(cached.order.oid == order.oid);
    CHECK(cached.fills.at(0).price == ask);
    // 01 reports the acceptance and 05 the fill. The same two reports are counted by the single
    // message notice checked next.
    CHECK(ReportCodes() == "01 05");
    CHECK(messages.at(0).count == 2);

    // The cost is price times shares plus the fee of the fill. The books must have lost exactly
    // this from the opening 10,000,000, and the settlement page must show the same sum as due two
    // days after the trade.
    const auto cost = std::llround(ask * 1000 + cached.fills[0].fee);
    CHECK(Held("2330").today == heldBefore + 1000);
    CHECK(Books()["cash"].asInt64() == 10'000'000 - cost);
    const CString settlement = NyTPResult_MIXQueryData(*Ask(NyTPRequest_MIXQueryData(service, "eTransMoney"))).value();
    CHECK(settlement.Contains(fmt::format(R"(PayDate="20250305" Net="0" Net2="{}")", cost)));
    CHECK(Ask(NyTPRequest_MIXQueryData(service, "eNoSuchPage"))->GetErrorCode() == "SIM404");
}

TEST_CASE_FIXTURE(Trading, "a purchase far below waits, is changed and is cancelled")
{
    COrder order = FarBelow(3000);
    REQUIRE(Send(order));
    Do("step 30");
    CHECK(Books()["reserved"].asInt64() > order.price * 3000);

    COrder change = Orders().at(0);
    CHECK(change.state == OrderState::Working);
    change.vol = 2000;
    CHECK(Send(change, AUTH_OPTION::ChangeQuantity));
    // Report 0 is the acceptance of the order and report 1 the change. Quantities are reported in
    // lots of 1000 shares, so 3000 cut to 2000 reads "2 of 3": `vol` is the new quantity, not the
    // amount taken off.
    Fields reduced = TakeReports().at(1);
    CHECK(reduced[quantityTag] + " of " + reduced[formerQuantityTag] == "2 of 3");

    // The price rule counts in hundredths, so the price is turned into a whole number, moved up to
    // the next permitted price and divided by 100 again. A fixed increment could miss the grid.
    change.price = NyDGetBaseAttr(tsmc)->spreadRule->NextAbove(COrderUtil::Double2Long(order.price, 2)) / 100.0;
    CHECK(Send(change, AUTH_OPTION::ChangePrice));
    CHECK(Orders().at(0).price == change.price);
    CHECK(Send(change, AUTH_OPTION::Cancel));
    // Only the price change (03) and the cancel (04) are left, since TakeReports above already
    // took the acceptance and the quantity change.
    CHECK(ReportCodes() == "03 04");
    // 1000 shares went with the reduction and 2000 with the cancel, so the whole 3000 count as
    // cancelled.
    CHECK(Orders().at(0).cancelVol == 3000);
    CHECK(Books()["reserved"].asInt64() == 0);

    CHECK(!Send(change, AUTH_OPTION::Cancel));
    CHECK(failures.orders.size() == 1);
}

TEST_CASE_FIXTURE(Trading, "a waiting order is filled when the market comes to it; the rest ends with the day")
{
    COrder reached = FarBelow(), left = NewOrder("2317.TW", Sell, PriceOf("2317.TW", NyT_PT::LimitUp), 1000);
    COrder atClose = NewOrder("2317.TW", Sell, 0, 2000);
    atClose.tradeType = NyT_TT::FixedPrice;
    const int heldBefore = Held("2317").today;
    REQUIRE(Send({&reached, &left, &atClose}));
    // Throws away the three acceptances, so that the next ReportCodes shows the fill alone.
    TakeReports();

    // Moves the market exactly to the limit of `reached`, which is enough to fill it. The two
    // sales are in another stock and stay open.
    Do(fmt::format("price 2330.TW {}", reached.price));
    CHECK(ReportCodes() == "05");

    Do("time 20250304-100000");
    CHECK(ReportCodes().size() == 5);  // the text has two codes now, for a fill and for a cancelled order
    CHECK(notices.back().kind == TradeNotice::QueryAll);
    CHECK(Orders().empty());
    // What was held today counts as yesterday's after the date changes. The fixed-price sale of
    // 2000 was filled at the close, while the 1000 at the upper limit lapsed, so just 2000 are
    // missing.
    CHECK(Held("2317").yesterday == heldBefore - 2000);
}

TEST_CASE_FIXTURE(Trading, "what was ordered at night pays the first prices of the morning, whatever its limit")
{
    Do("time 20250304-000500");
    COrder limited = NewOrder(nearFuture, Buy, COrderUtil::GetFitPrice(nearFuture, Buy) + 900, 1),
           atMarket = NewOrder(nearFuture, Buy, 0, 1);
    atMarket.priceType = NyT_PT::Market;
    atMarket.cond = NyT_COND::ImmediateOrCancel;
    REQUIRE(Send({&limited, &atMarket}));

    Do("step 60");
    const std::vector<COrder> orders = Orders(futures);
    REQUIRE(orders.size() == 2);
    // The tolerance is about one percent. At a level of 20,000 that is some 200 points, so a fill
    // at the limit itself, set 900 above the ask, would fail the check.
    for (const COrder& order : orders)
        CHECK(order.matchPrice == doctest::Approx(COrderUtil::GetFitPrice(nearFuture, Buy)).epsilon(0.01));
}

TEST_CASE_FIXTURE(Trading, "what fails a check is not sent, nor is anything that came with it")
{
    // Builds a case from a valid order with one change, so that the error found can come from that
    // change alone.
    const auto with = [](auto change) {
        COrder order = FarBelow();
        change(order);
        return order;
    };
    DealMgr()->GetTradeSetting()->safety = {.stockMask = CTradeSafeSetting::MaxUnits | CTradeSafeSetting::PriceBan,
                                            .maxUnits = 5,
                                            .bans = CTradeSafeSetting::LimitUp};
    // The limits are saved and loaded again before use, so the cases below also prove that they
    // survive the settings file.
    REQUIRE(DealMgr()->SaveTradeSetting());
    DealMgr()->LoadSetting(GetPath());

    const std::pair<COrder, int> cases[] = {
        {with([](COrder& o) { o.bs = None; }), ORDER_NO_SIDE},
        {with([](COrder& o) { o.prodId = "TSE.TW"; }), ORDER_BAD_PRODUCT},
        {with([](COrder& o) { o.price = 0; }), ORDER_NO_PRICE},
        {with([](COrder& o) { o.price += 0.004; }), ORDER_OFF_GRID},
        {with([](COrder& o) { o.price = 5000; }), ORDER_OUTSIDE_LIMITS},
        {with([](COrder& o) { o.accountId = futures; }), ORDER_NO_ACCOUNT},
        {with([](COrder& o) { o.tradeType = NyT_TT::Futures; }), ORDER_BAD_TRADE_TYPE},
        {with([](COrder& o) { o.tradeType = NyT_TT::FixedPrice, o.cond = 'I'; }), ORDER_BAD_CONDITION},
        {with([](COrder& o) { o.vol = 500'000; }), ORDER_BAD_QUANTITY},
        {with([](COrder& o) { o.vol = 2; }), ORDER_BROKEN_UNIT},
        {FarBelow(6000), ORDER_UNSAFE},
        {AboveTheAsk(), ORDER_UNSAFE},
    };
    for (auto [bad, error] : cases) {
        COrder good = FarBelow();
        // `good` would pass by itself. It is sent along to show that one bad order holds back the
        // whole list; the empty books at the end confirm it.
        CHECK(!Send({&good, &bad}));
        REQUIRE(prompts->problems.size() == 1);
        // Takes the problem and empties the list in one step, so the next case again finds exactly
        // one.
        const CString told = std::exchange(prompts->problems, {})[0];
        CHECK(told.starts_with(COrderUtil::OrderCheckErrorString(error, bad.FormatSymbolString())));
        // Both unsafe cases give the same error, but the limit of 5 lots is named just for the
        // 6000 shares, which are 6 lots. The purchase at the upper limit breaks the price ban
        // instead.
        CHECK(told.Contains("不大於 5 張") == (error == ORDER_UNSAFE && bad.vol == 6000));
    }

    COrder order = FarBelow();
    prompts->answer = [] { return false; };
    CHECK(!Send(order));
    // The user says yes, but during the question the session has changed to another login. The
    // order was confirmed for the earlier one and must not go out under the new one.
    prompts->answer = [&] { return TradeLogout(), TradeLogin("sales"), true; };
    CHECK(!Send(order));
    CHECK(Books()["orders"].empty());
}

TEST_CASE_FIXTURE(Trading, "an order that was confirmed for a trading day isn't sent once it would go to a later one")
{
    COrder shares = FarBelow(), afterClose = NewOrder("2317.TW", Buy, 0, 1000);
    afterClose.tradeType = NyT_TT::FixedPrice;
    COrder future = NewOrder(nearFuture, Buy, PriceOf(nearFuture, NyT_PT::LimitDown), 1);
    // `asked` is the time when the question appears and `answered` when it is confirmed. What
    // counts is the trading day, not the time that passed: 08:55 to 09:05 stays in one day, and so
    // does the future from 13:46 to 15:00:10, but shares confirmed at 13:35 have missed theirs.
    // The cases share one broker, so their times run forward.
    const struct {
        OrderArray orders;
        const char *asked, *answered;
        bool isSent;
    } cases[] = {
        {{&shares}, "20250303-100100", "20250303-133500", false},
        {{&shares}, "20250304-085500", "20250304-090500", true},
        {{&shares, &afterClose}, "20250304-134600", "20250305-100000", false},
        {{&future}, "20250305-134600", "20250305-150010", true},
    };
    for (const auto& c : cases) {
        INFO(CString(c.answered));
        Do(fmt::format("time {}", c.asked));
        // Moves the clock while the question is open, then answers yes. The check of the trading
        // day therefore has to be repeated after the confirmation.
        prompts->answer = [&] { return Do(fmt::format("time {}", c.answered)), true; };
        CHECK(Send(c.orders) == c.isSent);
        const CString problems = Join(std::exchange(prompts->problems, {}), " ");
        CHECK(problems.Contains("確認期間交易時段已結束") == !c.isSent);
    }
}

TEST_CASE_FIXTURE(Trading, "the user's limits hold for a new price too")
{
    COrder order = FarBelow();
    REQUIRE(Send(order));
    // The ban is set after the order was accepted, so it can stop nothing but the changes below.
    // The first asks for the forbidden upper limit, the second for a price just above the lower
    // one.
    DealMgr()->GetTradeSetting()->safety = {.stockMask = CTradeSafeSetting::PriceBan,
                                            .bans = CTradeSafeSetting::LimitUp};
    order = Orders().at(0);
    order.price = PriceOf(tsmc, NyT_PT::LimitUp);
    CHECK(!Send(order, AUTH_OPTION::ChangePrice));
    CHECK(prompts->problems.size() == 1);
    order.price = PriceOf(tsmc, NyT_PT::LimitDown) + 1;
    CHECK(Send(order, AUTH_OPTION::ChangePrice));
}

TEST_CASE_FIXTURE(Trading, "the difference of two options has the sign that their strikes give it")
{
    const CFutOptSymbolArray& options = TradeHub()->arrOption();
    // Returns the call and the put at the strike nearest to the current level plus `distance`. The
    // check below makes sure that 400 points are enough to reach another strike.
    const auto callAndPut = [&](double distance) {
        const double level = COrderUtil::GetFitPrice("TXO00.TF", None) + distance;
        return options.LookupFromTargetID("TXO00.TF")->GetNearestStrikeList(level);
    };
    const COptSymbolList lower = callAndPut(0), upper = callAndPut(400);
    REQUIRE((lower.size() == 2 && upper.size() == 2 && lower[0].id != upper[0].id));

    // The price is the second option's value minus the first's. A call loses value as its strike
    // rises: with 300 for the lower and 150 for the upper, the difference is -150, so +100 has the
    // wrong sign. For puts it is the other way round. A call paired with a put is accepted here
    // with a positive price.
    const struct {
        CString first, second;
        double price;
        int result;
    } cases[] = {
        {lower[0].id, upper[0].id, -100, ORDER_VALID},      {lower[0].id, upper[0].id, 100, ORDER_WRONG_SIGN},
        {upper[0].id, lower[0].id, -100, ORDER_WRONG_SIGN}, {lower[1].id, upper[1].id, -100, ORDER_WRONG_SIGN},
        {lower[1].id, upper[1].id, 100, ORDER_VALID},       {lower[0].id, upper[1].id, 100, ORDER_VALID},
    };
    for (const auto& [first, second, price, result] : cases) {
        INFO(first, " ", second, " ", price);
        COrder order = NewOrder(first, Buy, price, 1);
        order.dealType = NyT_DEAL::OptionCombination;
        order.tradeType = NyT_TT::OptionCombination;
        order.prodId2 = second;
        order.bs2 = Sell;
        CHECK(order.IsValid() == result);
    }
}

TEST_CASE_FIXTURE(Trading, "the confirmation shows what is sent, and only its button sends it")
{
    // Replaces the scripted answers of the fixture by the real dialogs, since here the windows
    // themselves are tested.
    DealMgr()->SetPrompts(std::make_shared<COrderDialogs>());
    COrder lots = FarBelow(2000), odd = NewOrder("2317.TW", Sell, PriceOf("2317.TW", NyT_PT::LimitUp), 300);
    COrder future = NewOrder(nearFuture, Buy, PriceOf(nearFuture, NyT_PT::LimitDown), 1);
    odd.tradeType = NyT_TT::OddInSession;
    const OrderArray orders = {&lots, &odd, &future};

    // The reaction has to be set before Send, because Send does not return until the dialog is
    // closed.
    WhenModal([](CWnd&) { PressKey(VK_ESCAPE); });
    CHECK(!Send(orders));
    // An account update while the dialog is open ends it without sending, as Escape does. The
    // empty books below cover both attempts.
    WhenModal([](CWnd&) { DealMgr()->UpdateAccount(); });
    CHECK(!Send(orders));
    CHECK(Books()["orders"].empty());

    WhenModal([](CWnd& dialog) {
        for (const char* text : {"2 張 (2,000 股)", "300 股", "1 口", "盤中零股", stocks, "1,692,000", "184,000"})
            CHECK_MESSAGE(ShowsText(dialog, text), std::string(text));
        // The clock stands within the session, so nothing may be marked as a reservation. The last
        // dialog of this case, opened at 13:35, must show that mark.
        CHECK(!ShowsText(dialog, "預約"));
        KeepPicture(dialog, "order-confirmation");
        dialog.SendMessage(WM_COMMAND, IDOK);
    });
    CHECK(Send(orders));

    COrder spread = NewOrder(nearFuture, Buy, -97, 1);
    spread.dealType = NyT_DEAL::OptionCombination;
    spread.tradeType = NyT_TT::OptionCombination;
    spread.prodId2 = spread.prodId;
    spread.bs2 = Sell;
    WhenModal([](CWnd& dialog) {
        const auto bought = FindPaintedText(dialog, "買進 "), sold = FindPaintedText(dialog, "賣出 ");
        REQUIRE((bought && sold));
        // The bought leg has to stand to the left of the sold one, so the painted positions are
        // compared and not just the texts.
        CHECK(bought->rect.right < sold->rect.left);
        dialog.SendMessage(WM_COMMAND, IDCANCEL);
    });
    CHECK(COrderConfirmDlg({&spread}, OrderAction::New, nullptr).DoModal() == IDCANCEL);

    // The dialog is opened directly from here on, so the long-lived price type and the late hour
    // affect what it shows, and nothing is sent.
    lots.priceType = NyT_PT::LongLivedLimit;
    Do("time 20250303-133500");
    WhenModal([](CWnd& dialog) {
        CHECK(ShowsText(dialog, "長效單　預約單"));
        dialog.SendMessage(WM_COMMAND, IDCANCEL);
    });
    CHECK(COrderConfirmDlg({&lots}, OrderAction::New, nullptr).DoModal() == IDCANCEL);
}

TEST_CASE_FIXTURE(Trading, "the broker refuses with its reason, reserves nothing and takes the other orders")
{
    // The middle order sells 400,000 shares, more than the account holds. Its place between two
    // good ones shows that a refusal does not stop the orders after it.
    COrder first = FarBelow(), uncovered = NewOrder(tsmc, Sell, PriceOf(tsmc, NyT_PT::LimitUp), 400'000),
           last = FarBelow();
    CHECK(Send({&first, &uncovered, &last}));
    CHECK((first.sendState == SendState::Accepted && last.sendState == SendState::Accepted));
    CHECK(uncovered.status == OrderStatus::Refused);
    CHECK(failures.orders.at(0).resultText == "庫存或未平倉部位不足");
    CHECK(ReportCodes() == "01 01");
    const Json::Value reserved = Books()["reserved"];

    // This row goes to the broker directly. SendOrder would stop a price of 5000 in the client's
    // own check, and the broker's refusal would go untested.
    NyTP_ORDER_ROW row{{.product = "2330", .side = NyTP_Side::Buy, .price = 5000}, service->GetAccounts().at(0), 1000};
    const auto result =
        NyTPResult_Order(*DealMgr()->HandleRequest(NyTPRequest_Order(service, {OrderAction::New, {row}})));
    CHECK(result.value().at(0).text == "委託價格超過漲跌停範圍");

    // Refuses one order with code 77 and a text that contains a control character, which must
    // reach the user as a space.
    Do("order refuse 77 closed\x01until 9 1");
    CHECK(!Send(first));
    CHECK(first.resultText == "closed until 9");  // without control characters
    CHECK(Books()["reserved"] == reserved);
}

TEST_CASE_FIXTURE(Trading, "an order without an answer is locked, looked up and never sent twice")
{
    COrder order = FarBelow();
    // How many orders the broker should have at the end. The subcases that really place a second
    // one raise it to 2.
    std::size_t placed = 1;
    // Sends an order under the given fault and checks that it is left as unknown, reported once
    // and without an order ID. Then it waits for the look-up and returns a copy with the outcome,
    // while `order` keeps the CID of the first attempt.
    const auto sendAndWait = [&](cstr fault, std::optional<COrder> other = {}) {
        order = other.value_or(order);
        Do(fault);
        CHECK(!Send(order));
        CHECK(order.sendState == SendState::Unknown);
        CHECK(order.oid.empty());
        REQUIRE(failures.orders.size() == 1);
        CHECK(failures.orders[0].resultText == "券商尚未回覆這筆委託");
        CHECK(prompts->problems.empty());  // a message box would take the keys from the next order
        failures.orders.clear();

        // The lock has to survive saving: a copy read back from XML is refused as well. Otherwise
        // a stored order could be placed twice.
        COrder stored;
        REQUIRE(stored.ReadXML(order.GetXML()));
        CHECK(!Send(stored));
        REQUIRE(PumpUntil([&] { return !lateResults.orders.empty(); }));
        return lateResults.orders[0];
    };

    SUBCASE("the broker has it")
    {
        // With "drop" the order arrives and just its answer is lost, so the look-up finds it. With
        // "lose", used below, the broker has no such order.
        CHECK(sendAndWait("order drop").sendState == SendState::Accepted);
        CHECK(failures.orders.empty());
    }
    SUBCASE("it was lost: it may go again, as another order")
    {
        COrder again = sendAndWait("order lose");
        CHECK(again.sendState == SendState::Missing);
        CHECK(Send(again));
        // The new attempt gets its own CID, so it can be told from the lost one if that should
        // still turn up.
        CHECK(again.cid != order.cid);
    }
    SUBCASE("it was lost, and is sent again with a copy of itself: those are two orders")
    {
        COrder again = sendAndWait("order lose"), copy = again;
        CHECK(Send({&again, &copy}));
        // The copy carries the same state and CID as `again`, yet each must become an order of its
        // own when they are sent together.
        CHECK(again.oid != copy.oid);
        placed = 2;
    }
    SUBCASE("it is edited and sent again, and then comes late: each is told as it stands")
    {
        // The order reaches the broker after 500 ms, but the look-up pauses for just a millisecond
        // at a time and gives it up as missing before that.
        COrder edited = sendAndWait("habit late-orders 500");
        CHECK(edited.sendState == SendState::Missing);
        Do("habit off");
        edited.vol = 2000;
        CHECK(Send(edited));
        placed = 2;
        // The late arrival is recognised by the CID of the first attempt. It must be announced
        // with its own order number and not be mixed up with the edited order, which has a
        // different one.
        const auto isFound = [&](const COrder& late) { return late.cid == order.cid && !late.orderNo.empty(); };
        REQUIRE(PumpUntil([&] { return std::ranges::any_of(lateResults.orders, isFound); }));
        CHECK(std::ranges::find_if(lateResults.orders, isFound)->orderNo != edited.orderNo);
    }
    // Runs after each subcase. The test case is started anew for each of them, so the books hold
    // the orders of one subcase.
    CHECK(Books()["orders"].size() == placed);
}

TEST_CASE_FIXTURE(Trading, "what all users shared stays with the first who comes, but for orders without a question")
{
    CTradePriceSetting shared;
    shared.safety.maxUnits = 7;
    shared.markets[NyT_DEAL::Securities].clickDirection = CTPSettingType::OtherSide;
    shared.SetSkipsConfirmation(true);
    REQUIRE(shared.Save(GetPath() / "Shared/TradeSetting.xml"));
    // Loads the settings as a given user with a folder of his own and returns his unit limit. Each
    // time it also checks that skipping the confirmation was not taken over from the shared file,
    // where it is switched on.
    const auto getLimit = [&](cstr user) {
        const Path person = GetPath() / "Shared/Person" / user.c_str();
        DealMgr()->LoadSetting(GetPath() / "Shared", person, person);
        CHECK(!DealMgr()->GetTradeSetting()->SkipsConfirmation(NyT_DEAL::Securities));
        return DealMgr()->GetTradeSetting()->safety.maxUnits;
    };
    CHECK(getLimit("first") == 7);
    const auto getClickDirection = [] {
        return DealMgr()->GetTradeSetting()->markets[NyT_DEAL::Securities].clickDirection;
    };
    CHECK(getClickDirection() == CTPSettingType::OtherSide);
    // The shared values went to the first user, so the second begins with the defaults. Loading
    // "first" again afterwards shows that he has kept what he received.
    CHECK(getLimit("second") == CTradeSafeSetting().maxUnits);
    CHECK(getClickDirection() == CTPSettingType::SameSide);
    CHECK(getLimit("first") == 7);
    CHECK(getClickDirection() == CTPSettingType::OtherSide);
}

TEST_CASE_FIXTURE(Trading, "an order that waits for its answer cannot be sent again meanwhile")
{
    COrder order = FarBelow();
    Do("delay order 500");
    // The queued call runs while the Send below waits out the delay of 500 ms. It tries to send
    // the same order a second time, and the single entry in the books shows that this had no
    // effect.
    PostCall([&] { Send(order); });
    CHECK(Send(order));
    CHECK(Books()["orders"].size() == 1);
}

TEST_CASE_FIXTURE(Trading, "an order counts as accepted once it is reported, however late its answer")
{
    COrder order = FarBelow();
    // The answer would take 20 seconds. Finishing in under 10 proves that the report settled the
    // order, and its order number must have come from there too.
    Do("delay order 20000");
    const auto start = std::chrono::steady_clock::now();
    CHECK(Send(order));
    CHECK(std::chrono::steady_clock::now() - start < std::chrono::seconds(10));
    CHECK(order.orderNo == Orders().at(0).orderNo);
    CHECK(failures.orders.empty());
}

TEST_CASE_FIXTURE(Trading, "two equal orders that the broker reports without their CIDs are told apart")
{
    COrder order = FarBelow(), twin = order;
    // Without CIDs a report can be matched just by its content, which is the same for both orders.
    // Different order numbers show that one report was not used for both.
    Do("habit no-cids");
    Do("delay order 20000");
    CHECK(Send({&order, &twin}));
    CHECK(order.orderNo != twin.orderNo);
}

TEST_CASE_FIXTURE(Trading, "an order that stands counts as accepted, although its answer is a refusal")
{
    COrder order = FarBelow();
    // The broker places the order but answers with a refusal. The order that stands outweighs the
    // answer.
    Do("order deny");
    CHECK(Send(order));
    CHECK(order.sendState == SendState::Accepted);
    CHECK(order.orderNo == Orders().at(0).orderNo);
    CHECK(failures.orders.empty());

    // The two faults together: now the order is really refused and none stands, so the refusal
    // must hold. A refused order is not locked, which is why the last Send may repeat it.
    Do("order refuse 77 closed 1");
    Do("order deny");
    COrder refused = FarBelow();
    Send(refused);
    CHECK(refused.sendState == SendState::Refused);
    CHECK(refused.resultText == "closed");
    CHECK(Send(refused));
}

TEST_CASE_FIXTURE(Trading, "an order that waits for its answer holds up neither another one nor a cancel")
{
    COrder earlier = FarBelow(), late = FarBelow(), other = FarBelow();
    REQUIRE(Send(earlier));
    Do("habit no-reports");  // a report would settle `late` after a second, before a busy machine is through here
    Do("delay order 5000");
    PostCall([&] {
        // `late` counts as the second order in the books, so it has reached the broker and just
        // its answer is outstanding.
        REQUIRE(PumpUntil([&] { return Books()["orders"].size() == 2; }));
        // Without this pause, the "delay order 0" below could come before the answer of `late` has
        // taken its five seconds, and that answer would not be late at all.
        LetAnswerSetOut();
        Do("delay order 0");
        CHECK(Send(earlier, AUTH_OPTION::Cancel));
        CHECK(Send(other));
        CHECK(late.sendState == SendState::Unknown);
        // The outcome of `late` is known while Send(late) is still running.
        CHECK(PumpUntil([&] { return late.sendState == SendState::Accepted; }));
    });
    CHECK(Send(late));
    // A cancelled order stays in the books, so all three are counted.
    CHECK(Books()["orders"].size() == 3);
}

TEST_CASE_FIXTURE(Trading, "an order can be cancelled while a change of it waits for its answer")
{
    COrder order = FarBelow(3000);
    REQUIRE(Send(order));
    // `cancel` is copied before the quantity is edited, so it still describes the order as the
    // broker first had it.
    COrder change = Orders().at(0), cancel = change;
    change.vol = 2000;
    Do("habit no-reports");  // a report would settle `change` after a second
    Do("delay order 5000");
    PostCall([&] {
        // 1000 cancelled shares show that the broker has already carried out the cut from 3000 to
        // 2000, although its answer is held back.
        REQUIRE(PumpUntil([&] { return Orders().at(0).cancelVol == 1000; }));
        LetAnswerSetOut();
        Do("delay order 0");
        CHECK(Send(cancel, AUTH_OPTION::Cancel));
        CHECK(change.sendState != SendState::Accepted);
    });
    CHECK(Send(change, AUTH_OPTION::ChangeQuantity));
    // The 1000 from the change and the remaining 2000 from the cancel make 3000, so neither
    // request undid or blocked the other.
    CHECK(Orders().at(0).cancelVol == 3000);
}

TEST_CASE_FIXTURE(Trading, "a cancel or change without an answer has failed only when the order is over without it")
{
    COrder dropped = FarBelow(), order = FarBelow(3000), other = FarBelow();
    REQUIRE(Send({&dropped, &order}));
    // This cancel is carried out and just its answer is lost, so the order is over because of it.
    // It must not appear among the failures at the end.
    Do("order drop");
    CHECK(!Send(dropped, AUTH_OPTION::Cancel));
    for (const int auth : {AUTH_OPTION::Cancel, AUTH_OPTION::ChangeQuantity, AUTH_OPTION::ChangePrice}) {
        COrder change = order;
        change.curVol = order.vol;
        change.vol = 2000;
        change.price = NyDGetBaseAttr(tsmc)->spreadRule->NextAbove(COrderUtil::Double2Long(order.price, 2)) / 100.0;
        Do("order lose");
        CHECK(!Send(change, auth));
    }
    Do("order lose");  // loses `other`, which is looked up after the changes
    CHECK(!Send(other));
    // One for the cancel with the dropped answer, three for the lost requests on `order` and one
    // for `other`. They say that no answer came, not that the requests have failed.
    CHECK(std::exchange(failures.orders, {}).size() == 5);
    REQUIRE(PumpUntil([&] { return !lateResults.orders.empty(); }));
    CHECK(lateResults.orders[0].cid == other.cid);
    // The look-up of `other` comes after those of the changes, so they have been looked up by now.
    // The order is still open and they could still arrive, so no failure may be announced yet.
    CHECK(failures.orders.empty());

    Do(fmt::format("price 2330.TW {} 100", order.price));  // fills the order
    // Once the order is filled, none of the three lost requests can take effect any more, and each
    // is now told as failed.
    REQUIRE(PumpUntil([&] { return failures.orders.size() == 3; }));
    for (const COrder& failed : failures.orders)
        CHECK(failed.resultText == COrderUtil::OrderCheckErrorString(ORDER_NOT_CHANGEABLE));
}

TEST_CASE_FIXTURE(Trading, "an unanswered order of a day that has ended is not taken for lost")
{
    // The row belongs to 3 March but the broker is now at 4 March. Its absence from the orders of
    // the new day proves nothing, so the state must stay unknown; calling it missing would allow
    // it to be sent again.
    Do("time 20250304-100000");
    const NyTP_ORDER_ROW row{{.tradeDate = 20250303, .cid = "yesterday"}, service->GetAccounts().at(0)};
    const auto result = DealMgr()->HandleRequest(NyTPRequest_FindOrders(service, {OrderAction::New, {row}}, {1ms}));
    CHECK(NyTPResult_Order(*result).value().at(0).state == SendState::Unknown);
}

TEST_CASE_FIXTURE(Trading, "while the line is down nothing is sent, and what was missed is announced afterwards")
{
    COrder waiting = FarBelow(), order = FarBelow();
    REQUIRE(Send(waiting));
    Do("line off");
    CHECK(messages.back().state == ChannelState::Disconnected);
    CHECK(!Send(order));
    // The order did not leave the client, so it is marked as not sent and not as unknown, which
    // would lock it and start a look-up.
    CHECK(order.sendState == SendState::NotSent);
    CHECK(Ask(NyTPRequest_QueryAll(service))->GetResultCode() == TradeError::NoConnection);

    notices.clear();
    // Fills the waiting order while the line is down. The client must hear nothing of it until the
    // line is back.
    Do(fmt::format("price 2330.TW {}", waiting.price));
    CHECK(notices.empty());
    Do("line on");
    CHECK(notices.front().code == TradeNotice::linkIsUp);
    // The notice to query everything comes last, after the link is announced as up. The cached
    // fill and the two stored messages, acceptance and fill, show that the gap was closed.
    CHECK(notices.back().kind == TradeNotice::QueryAll);
    CHECK(NyTPGet_QueryOrderMatch2(service, service->GetAccounts().at(0), {.oid = waiting.oid}).value().fills.size()
          == 1);
    CHECK(NyTGetMsgSymbolCount("M1", stocks) == 2);
}

TEST_CASE_FIXTURE(Trading, "an order that lapsed while the line was down is announced on the next day")
{
    COrder order = FarBelow();
    REQUIRE(Send(order));
    Do("line off");
    Do("time 20250304-100000");
    notices.clear();
    Do("line on");
    // The order lapsed with its day while nothing could be received. It must be announced exactly
    // once after the line returns, not lost and not repeated.
    CHECK(std::ranges::count(notices, order.oid, [](const TradeNotice& notice) { return notice.one.oid; }) == 1);
    CHECK(notices.back().kind == TradeNotice::QueryAll);
}

TEST_CASE_FIXTURE(Trading, "slow queries hold up neither an order nor the end, and a cancelled one stays silent")
{
    Do("delay query 20000");
    CRequestTracker tracker;
    REQUIRE(tracker.Init());
    std::vector<TSRequestPtr> queries;
    for (int i = 0; i < 5; ++i) {
        queries.push_back(NyTPRequest_TDate(service, AccountKind::Securities));
        // Five queries run at once, each with 20 seconds to go. The order below must get through
        // beside them, and four are left running when the fixture is torn down.
        REQUIRE(queries.back()->Call(tracker.GetNotifyParam()) >= 0);
    }
    COrder order = FarBelow();
    CHECK(Send(order));
    // A request that is still running cannot be started a second time.
    CHECK(queries[0]->Call({}) < 0);

    int status = 0;
    // The abort is queued because Wait blocks this thread; it runs from the message loop inside
    // Wait. The wait then ends as cancelled and without a result, while the other queries go on.
    PostCall([&] { tracker.Abort(); });
    CHECK(tracker.Wait(*queries[0], 120, &status));
    CHECK(status == CRequestTracker::Cancelled);
    CHECK(!queries[0]->GetResult());
    CHECK(queries[1]->IsRunning());
}

TEST_CASE_FIXTURE(Trading, "a wait does not take the end of the request before for its own")
{
    Do("delay query 200");
    CRequestTracker tracker;
    REQUIRE(tracker.Init());
    const auto ask = [&] {
        const TSRequestPtr query = NyTPRequest_TDate(service, AccountKind::Securities);
        REQUIRE(query->Call(tracker.GetNotifyParam()) >= 0);
        return query;
    };
    int status = 0;
    bool isHeldUp = false;
    const TSRequestPtr first = ask();
    REQUIRE(first->Wait(std::chrono::seconds(5)));  // the request's notice has arrived, but has not been read
    CHECK(tracker.Wait(*first, 5, &status));
    // The notice of the first request may still be about when this wait begins. It must neither
    // end the wait early nor make it call the function that sets isHeldUp.
    CHECK(tracker.Wait(*ask(), 5, &status, [&] { isHeldUp = true; }));
    CHECK_FALSE(isHeldUp);
}

TEST_CASE_FIXTURE(Trading, "quantities reach the broker in shares and contracts, and come back as they were")
{
    const CFutOptSymbolArray& options = TradeHub()->arrOption();
    const COptSymbolList atTheMoney =
        options.LookupFromTargetID("TXO00.TF")->GetNearestStrikeList(COrderUtil::GetFitPrice("TXO00.TF", None));
    REQUIRE(atTheMoney.size() == 2);

    // Four kinds of order in one list: 2 single shares, a future at market, a bought call and put,
    // and a spread of two months. The first goes to the stock account and the other three to the
    // futures account.
    COrder odd = AboveTheAsk(2), future = NewOrder(nearFuture, Sell, 0, 1),
           straddle = NewOrder(atTheMoney[0].id, Buy, 5000, 1);
    odd.tradeType = NyT_TT::OddInSession;
    future.priceType = NyT_PT::Market;
    future.cond = NyT_COND::ImmediateOrCancel;
    straddle.dealType = NyT_DEAL::OptionCombination;
    straddle.tradeType = NyT_TT::OptionCombination;
    straddle.prodId2 = atTheMoney[1].id;
    straddle.bs2 = Buy;

    COrder spread = NewOrder(nearFuture, Buy, -500, 1);
    spread.dealType = NyT_DEAL::FuturesCombination;
    spread.tradeType = NyT_TT::FuturesSpread;
    CString spreadId;
    // Joins the two months into one ID and splits it again, so the legs get the order in which the
    // exchange's combined symbol names them.
    REQUIRE(COrderUtil::MakeFutureMProdID(nearFuture, "FITXN*2.TF", spreadId));
    REQUIRE(COrderUtil::FutureMID2TwoID(spreadId, spread.prodId, spread.prodId2));

    Send({&future, &odd, &straddle, &spread});
    CHECK(failures.orders.empty());
    CHECK(Books()["orders"][0]["quantity"] == 2);
    const std::vector<COrder> orders = Orders(futures);
    REQUIRE(orders.size() == 3);
    CHECK(orders[1].tradeType == NyT_TT::OptionCombination);
    CHECK(orders[1].prodId2 == straddle.prodId2);
    // Buying the spread means selling the near month and buying the far one, so the first leg is a
    // sale although the order itself is a purchase.
    CHECK(orders[2].GetLegSides() == std::pair<char, char>(Sell, Buy));
    CHECK(orders[2].state == OrderState::Working);
    CHECK(NyTPResult_TFXQueryMyOI(*Ask(NyTPRequest_TFXQueryMyOI(service), futures)).value().size() == 3);
    const ITSResultTFXQueryOI positions = NyTPResult_TFXQueryOI(*Ask(NyTPRequest_TFXQueryOI(service), futures)).value();
    CHECK(positions.size() == 2);
    // The future is one position with one leg and the bought pair is one with two, so 2 positions
    // have 3 legs. The spread is still waiting and adds none.
    CHECK(LegsOf(positions).size() == 3);
}

TEST_CASE_FIXTURE(Trading, "the trade key ends with the logout; then the journal can be reset")
{
    COrder order = AboveTheAsk();
    REQUIRE(Send(order));
    // The account is copied while its key is valid. The query after the logout uses this copy,
    // because ClearAccounts empties the service's list.
    const AccInfo before = service->GetAccounts().at(0);
    // The journal cannot be reset during a trade session; the same command succeeds after the
    // logout.
    CHECK(services->Do("reset").starts_with("error"));
    TradeLogout();
    const TSRequestPtr query = NyTPRequest_QueryAll(service);
    query->SetAccountInfo(before);
    CHECK(DealMgr()->HandleRequest(query)->GetResultCode() != 0);
    Do("reset");

    CHECK(TradeLogin("newpass").accounts.at(0).mustChangePassword);
    const auto change = [&](cstr oldPassword) {
        return !NyTPResult_ChangePwd(
                    *DealMgr()->HandleRequest(NyTPRequest_ChangePwd(service, {"newpass", oldPassword, "fresh99"})))
                    ->hasFailed;
    };
    // A wrong old password must leave the password as it was, which the successful change on the
    // next line depends on.
    CHECK(!change("wrong"));
    CHECK(change("demo1234"));
    CHECK(TradeLogin("newpass").loginCode == VelsResult::WrongUserOrPassword);
    CHECK(!TradeLogin("newpass", "fresh99").accounts.at(0).mustChangePassword);
    CHECK(Orders().empty());
}

TEST_CASE("the order router shows a sales user the orders of the day, and checks accounts")
{
    {
        // This client lives in its own block so that its modules are ended before the next client
        // starts them again.
        const Trading ordinaryUser;
        CHECK(!TORConnect());
    }
    Trading client("sales");
    COrder earlier = client.FarBelow(2000), later = client.AboveTheAsk();
    // One order is sent before the router is connected and one after it, so the records must
    // include both what was there already and what comes in live.
    REQUIRE(client.Send(earlier));
    REQUIRE(TORConnect());
    NyDMsgConnect("R1");
    NyTAddMsg("R1", "1234567");
    REQUIRE(client.Send(later));

    const std::vector<CString> records = NyTGetMsgSymbolData("R1", "1234567", 1, 99);
    REQUIRE(records.size() == 3);
    // The price stands in hundredths, filled up to eight digits, and the quantity in lots: 900.00
    // and 2000 shares would read 00090000 and 00000002.
    CHECK(records[0].Left(41)
          == fmt::format("10011234567{}00B2330  {:08}00000002", earlier.orderNo, std::lround(earlier.price * 100)));
    CHECK(records[2].Left(4) == "1088");
    CHECK(records[2].Mid(55) == "2025030310000000000002");
    PumpMessages();
    CHECK(std::ranges::count(client.messages, "R1", &TradeMsgNotice::messageId) == 1);

    // A known account with the right password is good. The next two calls change one part each, so
    // an unknown account and a wrong password must give different answers.
    CHECK(TORGetInterfaceVerify(TORVerify({"0000001", "sales", "demo1234"})) == TORStatus::Good);
    CHECK(TORGetInterfaceVerify(TORVerify({"7654321", "sales", "demo1234"})) == TORStatus::UnknownAccount);
    CHECK(TORGetInterfaceVerify(TORVerify({"0000001", "sales", "wrong"})) == TORStatus::WrongPassword);
}
