/*
 * Plays a trader's day at a price ladder through clicks, fed prices, clock changes and scripted
 * broker answers, and checks what becomes of touch orders. A test sets an order by clicking a
 * touch column, moves the price to it, and then compares the journal of sent orders, the host's
 * task count and the words shown to the user. Actions that open a dialog are passed in as
 * callbacks or follow a WhenModal, since a modal dialog holds up its caller until it is answered.
 */
#include "app/settings/Config.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/core/ScopeExit.h"
#include "platform/dialogs/PropertySheet.h"
#include "platform/testing/WindowTesting.h"
#include "services/Session.h"
#include "services/trade/MgrNyT2.h"
#include "tests/support/Testing.h"
#include "trade/helpers/KeloQTHelper.h"
#include "trade/helpers/KeloTradeHelper.h"
#include "trade/quickorder/LadderTesting.h"

using namespace LadderColumn;
using namespace std::chrono_literals;

TEST_CASE("a touch order fires once, also when the touch lasted one trade")
{
    // The buy touched at 4 ticks is sent 2 ticks higher, at 6. The setting leaves the sell side
    // alone, which goes out at the market.
    LadderDesk desk([](CQTModeData4& settings) { settings.mitBuyPrice = 2; });
    desk.Open(LadderDesk::future);
    desk.ClickCell(4, TouchBuys);
    desk.ClickCell(-4, TouchSells);
    // Set and cancelled again before the price moves: the trade at -3 below would fire this order
    // if the cancel had no effect.
    desk.ClickCell(-3, TouchSells);
    desk.ClickCell(-3, CancelTouchSells);
    CHECK(desk.CellText(4, TouchBuys) == "1");
    desk.Trade(3);
    desk.Trade(-3);
    // Price 4 is followed at once by 0, so a single trade has to be enough to fire the buy. Price
    // 5 is beyond the touch price as well and must not send a second order.
    for (const int ticks : {4, 0, 5, 0})
        desk.Do(fmt::format("price {} {}", COrderDraft::FindSymbol(LadderDesk::future)->id, desk.Price(ticks)));
    desk.Trade(1);
    desk.AwaitJournal({"B 1 @6"});
    desk.AwaitCell(4, TouchBuys, "");
    // Jumps over the touch price of -4, so the sell must fire without a trade at exactly its
    // price. The journal adds up, which is why the buy is listed again.
    desk.Trade(-5);
    desk.AwaitJournal({"B 1 @6", "S 1 @market"});
    CHECK(GetMITHost()->GetTaskCount() == 0);
}

TEST_CASE("a touch price that no trade can reach is refused, also for an order at the market")
{
    const LadderDesk desk;
    std::vector<CTaskRecord> tasks;
    for (const double price : {190.0, 0.0, -5.0, 5000.0, 190.3}) {
        tasks.push_back({.order = GetKeloTradeHelper().NewOrder(LadderDesk::stock), .touchPrice = price});
        tasks.back().order.side = NyT_BS::Buy;
    }
    // The count is that of the accepted tasks: 190.0 gets in, the other four don't, not even 190.3
    // right beside it. A refused task doesn't spoil the good one in the same batch.
    CHECK(GetMITHost()->AddTasks(tasks) == 1);
    CHECK(tasks[0].problem == "");
}

TEST_CASE("with a confirmation, setting and cancelling a touch order are asked about like orders, and named")
{
    LadderDesk desk([](CQTModeData4& settings) { settings.noConfirmation = false; });
    desk.Open(LadderDesk::future);
    const CString touch = "觸價 " + desk.CellText(-4, Price), account = LadderDesk::futures;
    // A step looks for one piece of text, so the same question is opened several times. The
    // waiting orders go 0, 1, 1, 1, 0: cancelling a question leaves the count as it was, whether
    // it was about setting or about cancelling.
    const struct {
        int column;
        CString words;
        int answer, waiting;
    } steps[] = {
        {TouchSells, touch, IDCANCEL, 0},       {TouchSells, account, IDOK, 1},
        {CancelTouchSells, touch, IDCANCEL, 1}, {CancelTouchSells, "刪單", IDCANCEL, 1},
        {CancelTouchSells, account, IDOK, 0},
    };
    for (const auto& step : steps) {
        LadderDesk::ExpectWord(
            step.words, [&] { desk.ClickCell(-4, step.column); }, step.answer);
        CHECK(GetMITHost()->GetTaskCount() == step.waiting);
    }
}

TEST_CASE("a touch order ends with its contract, also when others go on trading")
{
    LadderDesk desk;
    // The clock starts a minute before 13:30, on a third Wednesday, the day on which Taiwan's
    // monthly futures expire. Moving it to 13:30:01 is enough to end the order; no price has to
    // arrive.
    desk.Do("time 20250319-132900");
    desk.Open(LadderDesk::future);
    desk.ClickCell(4, TouchBuys);
    REQUIRE(GetMITHost()->GetTaskCount() == 1);
    LadderDesk::ExpectNotice("交易已結束，1 筆", [&] { desk.Do("time 20250319-133001"); });
    CHECK(GetMITHost()->GetTaskCount() == 0);
}

TEST_CASE("nothing happens to a touch order without a word")
{
    // doctest runs the test case from the top for each subcase, so each starts with a new desk and
    // one waiting buy at 3 ticks.
    LadderDesk desk;
    CQuickTradeDlg4& dialog = desk.Open(LadderDesk::stock);
    desk.ClickCell(3, TouchBuys);
    // Feeds one price at the touch price of the waiting buy, which is what fires it.
    const auto touch = [&] { desk.Do(fmt::format("price {} {}", LadderDesk::stock, desk.Price(3))); };

    SUBCASE("refused")
    {
        desk.Do("order refuse 77 NoMoney");
        LadderDesk::ExpectNotice("NoMoney", touch);
        // A refused order is used up and doesn't go back to waiting.
        CHECK(GetMITHost()->GetTaskCount() == 0);
    }
    SUBCASE("many refused alike")  // one notice tells of all refused orders
    {
        // Seven more on top of the one set above make the 8 that the notice has to count.
        for (int more = 0; more < 7; ++more)
            desk.ClickCell(3, TouchBuys);
        desk.Do("order refuse 77 NoMoney 8");
        LadderDesk::ExpectNotice("NoMoney (×8)", touch);
    }
    SUBCASE("unanswered")
    {
        desk.Do("order drop");
        touch();
        // This trade lies beyond the touch price too. The journal must still hold a single order,
        // so a missing answer doesn't make the order fire again.
        desk.Trade(4);
        desk.AwaitJournal({"B 1 @market"});
    }
    // The unanswered order may still be live at the broker.
    SUBCASE("unanswered, and the line is cut before the broker can be asked")
    {
        // The first pause of 200 ms leaves time to cut the line before the broker is first asked.
        DealMgr()->SetLookUpPauses({200ms, 1ms, 1ms});
        desk.Do("order drop");
        touch();
        desk.AwaitJournal({"B 1 @market"});
        desk.Do("line off");
        // Waits for something that must not happen: 500 ms outlast the three pauses of 202 ms
        // together, and messages are pumped meanwhile so that a wrong notice could appear.
        const auto lookedUp = std::chrono::steady_clock::now() + 500ms;
        CHECK(PumpUntil([&] { return std::chrono::steady_clock::now() > lookedUp; }));
        CHECK(!ShowsNotice("未成功"));
        desk.Do("line on");
    }
    SUBCASE("unanswered, and the broker does not list it")
    {
        DealMgr()->SetLookUpPauses({1ms, 1ms, 1ms});
        desk.Do("order lose");
        touch();
        const auto lookedUp = std::chrono::steady_clock::now() + 500ms;
        CHECK(PumpUntil([&] { return std::chrono::steady_clock::now() > lookedUp; }));
        CHECK(!ShowsNotice("未成功"));
        // With an order still unanswered, the next one is asked about first. The question is
        // cancelled, so the journal stays empty.
        LadderDesk::ExpectWord(
            "券商尚未回覆", [&] { Click(desk.Item(CQTPriceWnd4::BuyAtMarket)); }, IDCANCEL);
        CHECK(desk.Journal().empty());
    }
    SUBCASE("halted")
    {
        desk.Do(fmt::format("halt {} 1", LadderDesk::stock));
        LadderDesk::ExpectWord("暫停交易", [&] { desk.ClickCell(4, TouchBuys); });
        LadderDesk::ExpectWord("暫停交易", [&] { desk.ClickCell(-4, Buys); });
        // The one left is the order set before the halt; the click at 4 ticks added none.
        CHECK(GetMITHost()->GetTaskCount() == 1);
        CHECK(desk.Journal().empty());
    }
    SUBCASE("line lost")
    {
        // The notice must not take the focus from the window in which the user is typing.
        const CWnd* const typedIn = CWnd::GetFocus();
        REQUIRE(typedIn);
        LadderDesk::ExpectNotice("1 筆觸價條件單暫停洗價", [&] { desk.Do("line off"); });
        CHECK(typedIn->HasFocus());
        desk.Do("line on");
        // The price is fed after the session is back, since the order must fire on the restored
        // line.
        REQUIRE(PumpUntil(IsSessionLive));
        CHECK(PumpUntil([] { return !ShowsNotice("暫停洗價"); }));
        touch();
        desk.AwaitJournal({"B 1 @market"});
    }
    SUBCASE("its day ends")
    {
        LadderDesk::ExpectNotice("交易已結束，1 筆", [&] { desk.Do("time 20250304-100000"); });
        CHECK(GetMITHost()->GetTaskCount() == 0);
    }
    SUBCASE("its day ends while the line is down")
    {
        LadderDesk::ExpectNotice("暫停洗價", [&] { desk.Do("line off"); });
        desk.Do("time 20250304-100000");
        // The day changed while the line was down, so the end of the order is expected to be told
        // on reconnecting.
        LadderDesk::ExpectNotice("交易已結束，1 筆", [&] { desk.Do("line on"); });
    }
    SUBCASE("last window closed")
    {
        LadderDesk::ExpectWord("洗價會繼續進行", [&] { dialog.PostMessage(WM_CLOSE); });
        // The order outlives the window it was set in and still fires.
        touch();
        desk.AwaitJournal({"B 1 @market"});
    }
    SUBCASE("logout and exit ask")
    {
        LadderDesk::ExpectWord("尚有 1 筆", LoginOrLogout, IDNO);
        LadderDesk::ExpectWord(
            "尚有 1 筆", [&] { desk.client.Frame().PostMessage(WM_CLOSE); }, IDNO);
        CHECK(GetMITHost()->GetTaskCount() == 1);
    }
    SUBCASE("fired while the question stands")
    {
        bool isSaid = false;
        // Has to be set up before LoginOrLogout, which opens the question and returns after it is
        // closed. The order fires in between, so the answer "yes" rests on a count that is out of
        // date.
        WhenModal([&](CWnd& question) {
            touch();
            desk.AwaitJournal({"B 1 @market"});
            // Posted, so it is handled after this callback has returned. By then the inner
            // WhenModal waits for the next dialog.
            question.PostMessage(WM_COMMAND, IDYES);
            WhenModal([&](CWnd& word) {
                isSaid = ShowsText(word, "已有 1 筆觸價條件單觸發");
                word.PostMessage(WM_COMMAND, IDOK);
            });
        });
        LoginOrLogout();
        CHECK(PumpUntil([&] { return isSaid && !CWnd::GetInnermostModal(); }));
        // Despite the "yes" the user is still logged in, as the situation had changed since the
        // question was asked.
        CHECK(IsSessionLive());
    }
    SUBCASE("the accounts are exchanged")
    {
        const CString service = DealMgr()->GetActServiceTSID();
        REQUIRE(GetMgrNyT2().HandleConnUID(service, "demo2", "demo1234", CMgrNyT2::Join::Aside));
        LadderDesk::ExpectNotice("1 筆觸價條件單已失效", [&] { GetMgrNyT2().SwitchActiveUID(service, "demo2"); });
        CHECK(GetMITHost()->GetTaskCount() == 0);
    }
    SUBCASE("the program is killed")
    {
        const Path note = GetConfig().GetPersonFolder("demo") / "TouchOrders.txt";
        // Copies the note while the order waits. Writing it back later imitates a program that
        // ended without clearing it.
        auto left = ReadFile(note);
        SUBCASE("while it waits")
        {
            GetMITHost()->RemoveAllTasks();
        }
        SUBCASE("while its order is on the way")
        {
            struct CSink : IKeloQTEvent {
                void OnQTEvent(int, std::vector<CTaskRecord>&) override { whenFired(); }
                std::function<void()> whenFired;
            } sink;
            // Reads the note again at an event of the helper. REQUIRE(left) below then proves that
            // the note was still there, although the order had left the waiting tasks.
            sink.whenFired = [&] { left = ReadFile(note); };
            GetKeloQTHelper().AddQTSink(&sink);
            // The helper holds a pointer to a local object. Declared after the sink, this guard is
            // destroyed first and takes the pointer back in time, also when a REQUIRE fails.
            const ScopeExit forget([&] { GetKeloQTHelper().RemoveQTSink(&sink); });
            desk.Do("delay order 300");
            touch();
            desk.AwaitJournal({"B 1 @market"});
            REQUIRE(PumpUntil([&] { return !FileExists(note); }));
        }
        REQUIRE(left);
        CHECK(!FileExists(note));
        // Orderly ends remove the note, so a note found at login means that the program was cut
        // off. Login tells the user and deletes it, so that the next login is quiet.
        REQUIRE(WriteFileAtomically(note, *left));
        LadderDesk::ExpectNotice("程式上次未正常結束", [] { GetMITHost()->OnLoggedIn(); });
        CHECK(!FileExists(note));
    }
    SUBCASE("logged out unasked")
    {
        LadderDesk::ExpectNotice("1 筆觸價條件單已失效", Logout);
        CHECK(GetMITHost()->GetTaskCount() == 0);
        CHECK(PumpUntil([&] { return !desk.Manager().GetDialog(0); }));
    }
}

TEST_CASE("the sheet keeps touch orders on, and shares keyboard ordering with the other windows")
{
    LadderDesk desk;
    CQuickTradeDlg4& first = desk.Open(LadderDesk::stock);
    desk.Open(LadderDesk::future);
    WhenModal([](CWnd& window) {
        auto& sheet = static_cast<CPropertySheet&>(window);
        // Page 1 comes last because the option clicked below is looked for on the active page.
        for (const int page : {0, 2, 1}) {
            sheet.SetActivePage(page);
            KeepPicture(sheet, fmt::format("quick-order-settings-{}", page));
        }
        ClickText(sheet, "啟動鍵盤下單");
        sheet.PostMessage(WM_COMMAND, IDOK);
    });
    desk.Grid().SetFocus();
    PressKey(VK_APPS);
    // The sheet was opened from the second window, yet the title of the first one shows the change
    // too.
    CHECK(first.GetWindowText() == "閃電下單 1(已啟動鍵盤功能)");
    CHECK(ShowsText(desk.Grid(), "MIT"));
}
