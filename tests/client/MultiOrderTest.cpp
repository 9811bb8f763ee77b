/*
 * Runs the whole client against the embedded broker and checks what the order lists send, keep and
 * lock. In most cases orders are handed over, become rows of a CViewTradeM, and leave through
 * SendCheckedOrders, which asks the fixture's prompts object before anything is sent. Faults for
 * the broker or the line are set with text commands before the sending they should hit. The
 * outcome is read from two sides: the rows that remain in the view, and the number of orders the
 * broker has counted. Answers to modal boxes have to be registered before the call that opens the
 * box.
 */
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "platform/windows/SeenPicture.h"
#include "services/Session.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/MultiOrderTesting.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/frame/TradeDesk.h"
#include "trade/frame/TradeWindows.h"
#include "trade/messages/ActReportWnd.h"
#include "trade/options/OptionOrders.h"
#include "trade/orderentry/OrderEdits.h"
#include "trade/orderentry/OrderRow.h"
#include "trade/orderentry/ViewTradeM.h"

using namespace std::chrono_literals;

TEST_CASE_FIXTURE(Multi, "each multi-order view of both editions sends an order")
{
    const struct {
        int groupKind;
        const char* id;
        int tradeType;
    } cases[] = {
        {GroupKind::Securities, "2330.TW", NyT_TT::WholeLots},
        {GroupKind::Derivatives, "FITXN*1.TF", NyT_TT::Futures},
        {GroupKind::Emerging, "7801.TE", NyT_TT::Emerging},
        {GroupKind::SubBrokerage, "0005.HK", NyT_TT::SubBrokerage},
    };
    // The fixture has already started a client; Start replaces it, so both editions run through
    // the same cases in one test.
    for (const CString edition : {"broker", "broker2"}) {
        Start(edition);
        for (const auto& c : cases) {
            INFO(edition, " ", c.id);
            HandOver({NewOrder(c.id, c.tradeType)});
            CViewTradeM& view = View(c.groupKind);
            // In "broker2" each of the four views has an account list; in "broker" only the
            // Emerging view has one.
            CHECK((view.GetDlgItem(CViewTradeM::AccountList) != nullptr)
                  == (edition == "broker2" || c.groupKind == GroupKind::Emerging));
            // Counted afresh for each case, so that the check holds whatever earlier cases have
            // left at the broker.
            const int before = CountOrdersAtBroker();
            CHECK(view.SendCheckedOrders());
            CHECK(CountOrdersAtBroker() == before + 1);
            CHECK(view.GetRows().empty());
        }
    }
}

TEST_CASE_FIXTURE(Multi, "the view for single orders adds a row to the list of the order's market")
{
    Start("broker2");
    const std::pair<int, COrder> cases[] = {
        {GroupKind::Derivatives, NewOrder("FITXN*1.TF", NyT_TT::Futures)},
        {GroupKind::Securities, NewOrder("2330.TW", NyT_TT::WholeLots)},
    };
    for (auto [groupKind, order] : cases) {
        // The receiving view is the derivatives one for both orders. The securities order
        // therefore shows that the order's own market picks the list, not the view that was handed
        // the order.
        CViewBase* single = client->Frame().GetTradeDesk()->OpenTradeView(GroupKind::Derivatives, TradeViewKind::Order);
        REQUIRE(single);
        // The message carries a pointer to the loop's own copy. That is enough because SendMessage
        // returns only after the view has handled it.
        CHECK(single->SendMessage(WM_TRADE_FRAME, TradeFrame::HandOverOrder, ToParam(&order)));
        CHECK(View(groupKind).GetRows().size() == 1);
    }
}

TEST_CASE_FIXTURE(Multi, "the side of a spread turns both legs, also at the broker")
{
    COrder spread = NewOrder("FITXN*1.TF", NyT_TT::FuturesSpread);
    spread.prodId2 = "FITXN*2.TF";
    spread.bs = NyT_BS::Sell;
    spread.bs2 = NyT_BS::Buy;
    // The price is fitted last, because the fit is made from the whole order, here with both legs
    // and both sides.
    spread.price = OrderEdits::GetFitPrice(spread);
    HandOver({spread});
    CViewTradeM& view = View(GroupKind::Derivatives);
    // Enter closes the product dialog without a change. It must be registered before the click,
    // which does not return while the dialog is open.
    WhenModal([](CWnd&) { PressKey(VK_RETURN); });
    REQUIRE(ClickText(view, "商品"));
    CHECK_MESSAGE(view.GetRows().at(0)->GetOrder().price == spread.price, "0 would be a price that nobody has typed");
    // The spread goes in as Sell/Buy. One click on the side has to turn both legs, so that the
    // prompt below sees Buy/Sell.
    REQUIRE(ClickText(view, "賣"));
    // The sides are checked inside the confirmation, because the row leaves the list once the
    // broker accepts it.
    prompts->answer = [&] {
        CHECK(view.GetRows().at(0)->GetOrder().GetLegSides() == std::pair<char, char>(NyT_BS::Buy, NyT_BS::Sell));
        return true;
    };
    CHECK(view.SendCheckedOrders());
    CHECK(view.GetRows().empty());
}

TEST_CASE_FIXTURE(Multi, "the three orders of an arbitrage in the option table become rows, and reach the broker")
{
    const auto futures = CStockMgr2::GetNewStockKey("FITXN*1.TF");
    // Picks the strike nearest to the current price of the futures. The first entry of the list
    // serves as the call and the second as the put.
    const COptSymbolList pair =
        TradeHub()->arrOption().LookupFromTargetID("TXO00.TF")->GetNearestStrikeList(CStockMgr2::GetPriceNow(*futures));
    const auto call = CStockMgr2::GetNewStockKey(pair.at(0).id), put = CStockMgr2::GetNewStockKey(pair.at(1).id);
    REQUIRE(GetOrderEntry()->PassOrdersToMultiEntry(
        put.get(), OptionField::LongArbitrage, OrderClick::Double, "1",
        BuildArbitrageOrders(OptionField::LongArbitrage, *call, *put, *futures)));
    CHECK(View(GroupKind::Derivatives).GetRows().size() == 3);
    CHECK(View(GroupKind::Derivatives).SendCheckedOrders());
    CHECK(CountOrdersAtBroker() == 3);
}

TEST_CASE_FIXTURE(Multi, "too many odd shares become a row for each order, unless their sum breaks the user's limit")
{
    CTradePriceSetting& settings = *DealMgr()->GetTradeSetting();
    settings.splitsOddLots = true;
    // 2100 units of an odd-lot order; with splitting switched on they have to reach the broker as
    // three orders.
    const COrder shares = NewOrder("2330.TW", NyT_TT::OddInSession, 2100);
    HandOver({shares});
    CHECK(View().SendCheckedOrders());
    CHECK(CountOrdersAtBroker() == 3);

    settings.safety.stockMask = CTradeSafeSetting::MaxAmount;
    // the user's limit, in units of 10,000 dollars: enough for each of the three orders, but not for their sum
    settings.safety.maxAmount = 110;
    // The limit is 110 * 10,000 = 1,100,000 dollars. For 2100 shares to break it, the fitted price
    // must be above about 524 dollars (1,100,000 / 2100).
    HandOver({shares});
    ExpectMessage("委託數量輸入錯誤");
    CHECK(!View().SendCheckedOrders());
}

TEST_CASE_FIXTURE(Multi, "accepted rows leave for good; a refused one stays with its reason")
{
    HandOver({NewOrder("2317.TW", NyT_TT::WholeLots, 1), NewOrder("2317.TW", NyT_TT::WholeLots, 2)});
    // The refusal hits one order only: of the two rows sent next, one is accepted and leaves.
    CEmbeddedServices::Shared()->Do("order refuse 1234 NOWAY");
    View().SendCheckedOrders();
    REQUIRE(View().GetRows().size() == 1);
    CHECK(View().GetRows()[0]->GetOrder().vol == 2000);  // the lower row, of 2000 shares, was sent first and refused
    CHECK(View().GetRows()[0]->GetPreviewText().Contains("NOWAY"));

    // The restart keeps the fixture's data folder, so the refused row has to come back from what
    // the first client stored. It can then be sent, as the refusal was used up.
    Start();
    REQUIRE(View().GetRows().size() == 1);
    View().SendCheckedOrders();
    CHECK(View().GetRows().empty());
}

TEST_CASE_FIXTURE(Multi, "of rows that are kept, those that are live go again only when they are ticked again")
{
    HandOver({NewOrder("2317.TW"), NewOrder("2330.TW"), NewOrder("2412.TW")});
    // With this option accepted rows stay in the list, so only their ticks can keep them from
    // being sent twice.
    Click(*View().GetDlgItem(CViewTradeM::KeepOrders));
    // The number of orders the broker should have counted after the common SendCheckedOrders
    // below. The test case runs once for each SUBCASE, each time with a new fixture.
    int tries = 3;
    SUBCASE("one was sent by its own button")
    {
        // One order goes by its button and the other two with the common sending: 1 + 2 = 3 tries.
        ClickCell(View(), OrderField::Send);
        REQUIRE(CountOrdersAtBroker() == 1);
    }
    SUBCASE("one was refused at first")
    {
        CEmbeddedServices::Shared()->Do("order refuse 1234 NOWAY");
        View().SendCheckedOrders();
        // The broker counts refused orders too. The first sending makes three tries, and the
        // second repeats only the refused row: 3 + 1 = 4.
        ++tries;
    }
    View().SendCheckedOrders();
    CHECK(CountOrdersAtBroker() == tries);
    // By now each row has been accepted and has lost its tick, so sending only brings up the
    // request to tick some.
    ExpectMessage("請勾選委託單");
    CHECK(!View().SendCheckedOrders());
    Click(*View().GetDlgItem(CViewTradeM::TickAll));
    View().SendCheckedOrders();
    CHECK(CountOrdersAtBroker() == tries + 3);
}

TEST_CASE_FIXTURE(Multi, "a row that is kept after it has gone by its own button does not go again with the others")
{
    HandOver({NewOrder("2317.TW"), NewOrder("2330.TW")});
    Click(*View().GetDlgItem(CViewTradeM::KeepOrders));
    // Clicks the button inside a row, not the one that sends all ticked rows.
    REQUIRE(ClickText(View(), "送出"));
    CHECK(CountOrdersAtBroker() == 1);
    View().SendCheckedOrders();
    // One order for each row: the common sending adds only the row that had not gone yet.
    CHECK(CountOrdersAtBroker() == 2);
}

TEST_CASE_FIXTURE(Multi, "rows that are under way cannot be sent again, also not by a view that is made meanwhile")
{
    HandOver({NewOrder("2317.TW")});
    // Runs inside the outer SendCheckedOrders, before its orders leave. Opening the derivatives
    // list first makes View() go back to the securities list while its row is under way.
    prompts->answer = [&] {
        View(GroupKind::Derivatives);
        CHECK(View().GetRows().at(0)->IsLocked());
        CHECK(!View().SendCheckedOrders());
        return true;
    };
    View().SendCheckedOrders();
    // The inner attempt sent nothing, and the outer one went on undisturbed.
    CHECK(CountOrdersAtBroker() == 1);
    CHECK(View().GetRows().empty());
}

TEST_CASE_FIXTURE(Multi, "rows without an answer are refused with a word beside the press, and keep no other row")
{
    // The first look-up would come only after 10 seconds, so the rows stay without an answer for
    // the length of the test.
    DealMgr()->SetLookUpPauses({10s, 1ms, 1ms});
    HandOver({NewOrder("2317.TW"), NewOrder("2330.TW")});
    CEmbeddedServices::Shared()->Do("order drop");
    View().SendCheckedOrders();
    const auto later = std::chrono::steady_clock::now() + 3s;
    const CSeenPicture picture(later, later);
    CHECK(!ShowsText(View(), "確認送出 ("));  // no number: nothing can be sent
    CHECK(!View().SendCheckedOrders());
    // The word appears in a top-level window of its own, not in the view, so all top-level windows
    // are searched.
    CHECK(std::ranges::any_of(CWnd::GetTopLevelWindows(),
                              [](HWND slip) { return ShowsText(*CWnd::FromHandle(slip), "剛送出"); }));
    HandOver({NewOrder("2412.TW")});
    CHECK(View().SendCheckedOrders());
    // Both first orders did reach the broker, though an answer was missing; the new row makes
    // three.
    CHECK(CountOrdersAtBroker() == 3);
}

TEST_CASE_FIXTURE(Multi, "a row without an answer is settled by the look-up")
{
    // After "order drop" the broker has the order but the client gets no answer; after "order
    // lose" the order never arrives. The count is therefore 1 after the first round and still 1
    // after the second.
    for (const CString fault : {"order drop", "order lose"}) {
        INFO(fault);
        HandOver({NewOrder("2317.TW")});
        CEmbeddedServices::Shared()->Do(fault);
        View().SendCheckedOrders();
        // This also holds for an empty list, so it covers both outcomes: a row that leaves and a
        // row that stays unlocked.
        REQUIRE(PumpUntil([&] { return std::ranges::none_of(View().GetRows(), &COrderRow::IsLocked); }));
        CHECK(CountOrdersAtBroker() == 1);
    }
    // The dropped order was found at the broker and its row left. Only the lost one remains,
    // marked as missing.
    REQUIRE(View().GetRows().size() == 1);
    CHECK(View().GetRows()[0]->GetOrder().sendState == SendState::Missing);
}

TEST_CASE_FIXTURE(Multi, "a row without an answer can be sent again when its day is over")
{
    // One second leaves time to move the broker's clock to another day before the first look-up.
    DealMgr()->SetLookUpPauses({1s, 1ms, 1ms});
    HandOver({NewOrder("2317.TW")});
    CViewTradeM& view = View();
    CEmbeddedServices::Shared()->Do("order lose");
    view.SendCheckedOrders();
    CEmbeddedServices::Shared()->Do("time 20250304-100000");
    REQUIRE(PumpUntil([&] { return std::ranges::none_of(view.GetRows(), &COrderRow::IsLocked); }));
    bool isAsked = false;
    // Sending again must first warn that the order may already have been filled. Escape gives the
    // sending up, so the test checks the question and not a second order.
    WhenModal([&](CWnd& question) {
        isAsked = ShowsText(question, "可能已經成立");
        PressKey(VK_ESCAPE);
    });
    view.SendCheckedOrders();
    CHECK(isAsked);
}

TEST_CASE_FIXTURE(Multi, "a row whose look-up has met a cut line is settled when the line is back")
{
    CEmbeddedServices& services = *CEmbeddedServices::Shared();
    DealMgr()->SetLookUpPauses({50ms, 1ms, 1ms});
    HandOver({NewOrder("2317.TW")});
    services.Do("order drop");
    // The problem is reported after the order has gone and before the look-up, so the line is cut
    // exactly between the two.
    prompts->onProblem = [&] { services.Do("line off"); };
    View().SendCheckedOrders();
    // 300 ms is well over the sum of the pauses, 50 + 1 + 1 ms, so the look-up meets the cut line.
    // PumpUntil keeps the client's messages running meanwhile, which a plain sleep would not.
    const auto lookedUp = std::chrono::steady_clock::now() + 300ms;
    REQUIRE(PumpUntil([&] { return std::chrono::steady_clock::now() > lookedUp; }));
    services.Do("line on");
    CHECK(PumpUntil([&] { return std::ranges::none_of(View().GetRows(), &COrderRow::IsLocked); }));
}

TEST_CASE_FIXTURE(Multi, "a row whose answer was lost with the session is settled after the next login")
{
    CEmbeddedServices& services = *CEmbeddedServices::Shared();
    CTradeWindows::Open(TradeWindowKind::OrderFolder, client->Frame());
    CWnd& folder = *CTradeWindows::Find(TradeWindowKind::OrderFolder)->GetWindow();
    // Finds the view again at each call by way of its grid, as the view may be another one after
    // the next login.
    const auto view = [&]() -> CViewTradeM& {
        return dynamic_cast<CViewTradeM&>(*folder.GetDescendantWindow(CViewTradeM::Grid)->GetParent());
    };
    COrder order = NewOrder("2317.TW");
    view().AddOrderRows({&order});
    services.Do("order drop");
    // The delay keeps the sending waiting, so that the call posted on the next line runs in the
    // middle of it and ends the session there.
    services.Do("delay order 2000");
    PostCall(folder.m_hWnd, [&] { services.Do("duplicate"); });
    view().SendCheckedOrders();
    CHECK(!IsLoggedIn());
    services.Do("delay order 0");
    // The fixture's pauses are 1 ms each, so 300 ms without a session is enough for the look-ups
    // to be over before the login.
    const auto givenUp = std::chrono::steady_clock::now() + 300ms;
    REQUIRE(PumpUntil([&] { return std::chrono::steady_clock::now() > givenUp; }));

    WhenModal([](CWnd&) { CWnd::GetInnermostModal()->PostMessage(WM_COMMAND, IDOK); });
    LoginOrLogout();
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(PumpUntil([&] { return view().GetRows().empty(); }));
    CHECK(CountOrdersAtBroker() == 1);
    // the popup has closed that said the order's fate is unknown
    CHECK(CActReportWnd::Get()->GetPopups().GetShown().empty());
}

TEST_CASE_FIXTURE(Multi, "a row whose answer was lost is settled when the server begins a new session")
{
    CEmbeddedServices& services = *CEmbeddedServices::Shared();
    // The look-up is due after 200 ms, while the login below takes a second, so it falls into the
    // time between two sessions.
    DealMgr()->SetLookUpPauses({200ms, 1ms, 1ms});
    HandOver({NewOrder("2317.TW")});
    services.Do("order drop");
    CViewTradeM& view = View();
    view.SendCheckedOrders();
    REQUIRE(view.GetRows().at(0)->IsLocked());
    services.Do("delay login 1000");
    DoRelogin();
    REQUIRE(PumpUntil(IsSessionLive));
    // Asks for the view again instead of using the reference from above, because a new session may
    // have made a new view.
    CHECK(PumpUntil([&] { return View().GetRows().empty(); }));
    CHECK(CountOrdersAtBroker() == 1);
}

TEST_CASE_FIXTURE(Multi, "after a kill in the middle of a sending the row is locked until the broker has been asked")
{
    HandOver({NewOrder("2317.TW")});
    const Path file = BucketFile();
    std::string whileSending;
    // Keeps the stored list as it is on disk while the sending is under way, which is what a
    // killed client would leave behind.
    prompts->answer = [&] {
        whileSending = *ReadFile(file);
        return true;
    };
    View().SendCheckedOrders();
    // The client has to be gone before the file is written, or it could overwrite the kept state
    // on its way out.
    client.reset();
    REQUIRE(WriteFileAtomically(file, whileSending));

    Start();
    CViewTradeM& view = View();
    CHECK(view.GetRows().at(0)->IsLocked());
    CHECK(PumpUntil([&] { return view.GetRows().empty(); }));
    // The broker knew the order, so the row left without being sent a second time.
    CHECK(CountOrdersAtBroker() == 1);
}

TEST_CASE_FIXTURE(Multi, "the first faulty row from below stops the sending")
{
    // Each case spoils one good order. With price and volume both zero the message is about the
    // price, so that check comes first. 1500 is no whole number of lots of 1000 shares, and 0.003
    // takes the price off its grid.
    const struct {
        std::function<void(COrder&)> spoil;
        CString message;
    } cases[] = {
        {[](COrder& order) { order.bs = NyT_BS::None; }, "請填入買賣別"},
        {[](COrder& order) { order.price = order.vol = 0; }, "請填入價格"},
        {[](COrder& order) { order.vol = 0; }, "請填入委託數量"},
        {[](COrder& order) { order.vol = 1500; }, "委託數量輸入錯誤"},
        {[](COrder& order) { order.price += 0.003; }, COrderUtil::OrderCheckErrorString(ORDER_OFF_GRID)},
    };
    for (const auto& c : cases) {
        COrder faulty = NewOrder("2317.TW");
        c.spoil(faulty);
        // Rows of earlier cases stay, so from the second case on there are several faulty ones.
        // The message must be that of the newest, which lies lowest among them.
        HandOver({faulty, NewOrder("2317.TW")});
        ExpectMessage(c.message);
        CHECK(!View().SendCheckedOrders());
    }
    // Not even the good rows went: one faulty row stops the whole sending, also for the rows below
    // it.
    CHECK(CountOrdersAtBroker() == 0);
    CHECK(View().GetRows().size() == 2 * std::size(cases));
}
