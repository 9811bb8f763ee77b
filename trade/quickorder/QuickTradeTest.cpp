/*
 * Drives quick order windows with simulated mouse and key input and checks which orders reach the
 * broker's journal. A LadderDesk supplies window and broker; Do steers the broker, for example to
 * delay an answer, and Trade makes a trade that can move the ladder. Prices are ticks counted from
 * a common zero, so "B 1 @-3" is a buy of one, three ticks below it, and a cancelled order keeps
 * its line with a mark. A CSeenPicture in scope sets the times at which input counts as seen and
 * pressed, which lets a case replay a click that waited.
 */
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrdersUnderWay.h"
#include "platform/drawing/Theme.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/internal/Input.h"
#include "tests/support/Testing.h"
#include "trade/quickorder/LadderTesting.h"
#include "ui/trade/OrderWindows.h"

using namespace LadderColumn;
using namespace std::chrono_literals;

TEST_CASE("a position is opened, reversed and closed by the mouse")
{
    LadderDesk desk;
    KeepPicture(desk.Open(LadderDesk::future), "quick-order");
    // Buys at 6 and 7 fill here. Later cases buy at -7, where the order stays open and can be
    // cancelled.
    desk.ClickCell(6, Bids);
    desk.AwaitPosition("1 0");
    // Selling two closes the one bought and opens one sold, so "1 0" becomes "0 1".
    ClickText(desk.Item(CQuickTradeWnd4::QuickBar), "2");
    Click(desk.Item(CQTPriceWnd4::SellAtMarket));
    desk.AwaitPosition("0 1");
    ClickText(desk.Item(CQuickTradeWnd4::QuickBar), "1");
    desk.ClickCell(7, Buys);
    desk.AwaitPosition("0 0");
    CHECK(desk.Journal() == Lines{"B 1 @6", "S 2 @market", "B 1 @7"});
}

TEST_CASE("a position that a slow broker has not told after a fill is marked as old")
{
    LadderDesk desk;
    desk.Open(LadderDesk::future);
    const auto isMarked = [&] { return ShowsText(desk.Item(CQuickTradeWnd4::FuturesSideBar), "未更新"); };
    REQUIRE(PumpUntil([&] { return !isMarked(); }));
    // Set after the first query, so it slows the one that the fill brings about. The mark has to
    // show in that gap.
    desk.Do("delay query 1400");
    desk.ClickCell(6, Bids);
    CHECK(PumpUntil(isMarked));
    desk.AwaitPosition("1 0");
    CHECK(PumpUntil([&] { return !isMarked(); }));
}

TEST_CASE("a position is opened, reversed and closed by keys; held and foreign keys send nothing")
{
    LadderDesk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    desk.Open(LadderDesk::future);
    REQUIRE(desk.Grid().HasFocus());
    // The key price starts at 0, so six steps up give "B 1 @6".
    for (int tick = 0; tick < 6; ++tick)
        PressKey(VK_UP);
    PressKey(VK_LEFT);
    desk.AwaitPosition("1 0");
    // KF_REPEAT marks the key as already down. Windows sends such messages while a key is held,
    // and they must not order again.
    desk.Grid().PostMessage(WM_KEYDOWN, VK_LEFT, MAKELPARAM(1, KF_REPEAT));
    PressKey(VK_LEFT, WithControl);
    PressKey(VK_LEFT, WithWin);
    TypeText("57");
    PressKey(VK_NUMPAD0 + 2);
    NoteKey(VK_NUMPAD2, true);  // a fast hand presses the next key before the last one is up
    // Shift with an arrow orders at the market instead of the key price.
    PressKey(VK_RIGHT, WithShift);
    NoteKey(VK_NUMPAD2, false);
    desk.AwaitPosition("0 1");
    PressKey(VK_NUMPAD0 + 1);
    // An arrow from the keypad must not sell: the journal shows no sale between "S 2 @market" and
    // the last buy.
    PressKeypadArrow(VK_RIGHT, VK_NUMPAD6);
    PressKey(VK_NUMPAD0 + 1);
    PressKey(VK_LEFT, WithShift);
    desk.AwaitPosition("0 0");
    CHECK(desk.Journal() == Lines{"B 1 @6", "S 2 @market", "B 1 @market"});
}

TEST_CASE("a key that waited while the market moved orders at the price that its user saw")
{
    LadderDesk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    desk.Open(LadderDesk::future);
    std::this_thread::sleep_for(CSeenPicture::timeToAim);
    const auto pressed = std::chrono::steady_clock::now();
    desk.Trade(50);  // after this trade, the price at which the keys order is no longer visible
    {
        // Keys in this scope count as pressed before the trade at 50, so both orders stay near
        // tick 0 instead of following the market.
        const CSeenPicture picture(CSeenPicture::Time::max(), pressed);
        PressKey(VK_LEFT);
        PressKey(VK_UP);
        PressKey(VK_RIGHT);
    }
    CHECK(desk.Journal() == Lines{"B 1 @0", "S 1 @-1"});
}

TEST_CASE("a key whose price is out of sight brings it there, and orders when it is pressed again")
{
    LadderDesk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    desk.Open(LadderDesk::future);
    for (int tick = 0; tick < 50; ++tick)
        PressKey(VK_UP);
    PressKey(VK_LEFT);
    // Paints the rows that the first press brought into sight. The second press may order because
    // its price has now been shown.
    desk.Grid().UpdateWindow();
    CHECK(desk.Journal().empty());
    PressKey(VK_LEFT);
    CHECK(desk.Journal() == Lines{"B 1 @50"});
}

TEST_CASE("a click that waited while the market moved means the prices that its user saw")
{
    LadderDesk desk;
    desk.Open(LadderDesk::future);
    const CPoint stop = desk.Cell(-1, TouchSells);
    MoveMouse(desk.Grid(), stop);
    desk.Trade(1);
    desk.Trade(0);
    std::this_thread::sleep_for(CSeenPicture::timeToAim);
    const auto pressed = std::chrono::steady_clock::now();
    desk.Trade(-3);
    CWnd& sell = desk.Item(CQTPriceWnd4::SellAtAsk);
    {
        const CSeenPicture picture(CSeenPicture::Time::max(), pressed);
        // The touch order at -1 is made after the trade at -3, which therefore doesn't set it off.
        // The later trade at -2 does, being below -1 as well.
        Click(desk.Grid(), stop);
        PressMouse(sell, sell.GetClientRect().CenterPoint());
    }
    {
        // The price was on the screen until five seconds after the press.
        const CSeenPicture picture(CSeenPicture::Time::max(), pressed + std::chrono::seconds(5));
        ReleaseMouse(sell, sell.GetClientRect().CenterPoint());
    }
    const std::vector<CString> sold = desk.Journal();
    REQUIRE(sold.size() == 1);
    // Either price fits the ask on the screen at the press, when the last trade was at 0. One near
    // -3 would mean that the later trade had been used.
    CHECK_MESSAGE((sold[0] == "S 1 @0" || sold[0] == "S 1 @1"), sold[0]);
    desk.Trade(-2);
    desk.AwaitJournal({sold[0], "S 1 @market"});
}

TEST_CASE("the keys cancel by side, and a plain 8 cancels nothing")
{
    LadderDesk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    desk.Open(LadderDesk::future);
    desk.ClickCell(-7, Buys);
    desk.ClickCell(7, Sells);
    PressKey('8');
    PressKey('8', WithShift, "8");  // on a French keyboard
    CHECK(desk.Journal() == Lines{"B 1 @-7", "S 1 @7"});
    PressKey('8', WithShift);
    desk.AwaitJournal({"B 1 @-7", "S 1 @7 cancelled"});
    // The sell is already cancelled, so this shows that the space bar cancels a buy, and not
    // whether it would spare a sell.
    PressKey(VK_SPACE);
    desk.AwaitJournal({"B 1 @-7 cancelled", "S 1 @7 cancelled"});
}

TEST_CASE("a click orders at the price that was painted when the button went down")
{
    SUBCASE("the ladder moves before the release")
    {
        LadderDesk desk;
        desk.Open(LadderDesk::future);
        const CPoint cell = desk.Cell(-7, Buys);
        PressMouse(desk.Grid(), cell);
        desk.Trade(-8);
        // If the rows hadn't moved, the release would lie on the same price and the case would
        // prove nothing.
        REQUIRE(desk.Cell(-7, Buys) != cell);
        ReleaseMouse(desk.Grid(), cell);
        CHECK(desk.Journal() == Lines{"B 1 @-7"});
    }
    SUBCASE("the press waits while the ladder moves, or while another symbol comes")
    {
        LadderDesk desk;
        desk.Open(LadderDesk::future);
        const CPoint cell = desk.Cell(-7, Buys);
        const auto seen = std::chrono::steady_clock::now();
        desk.Trade(-2);
        desk.Trade(1);
        // Both clicks count as aimed at the picture from before the trades. The first buys at -7,
        // as painted there; the second comes after the symbol has changed and is dropped, since
        // that picture belongs to the other symbol.
        const CSeenPicture picture(seen);
        Click(desk.Grid(), cell);
        desk.Body().ChangeSymbol("FITXN*2.TF");
        desk.Grid().UpdateWindow();
        Click(desk.Grid(), cell);
        CHECK(desk.Journal() == Lines{"B 1 @-7"});
    }
    SUBCASE("the ladder moves within a double click")
    {
        LadderDesk desk([](CQTModeData4& settings) { settings.dblClk = true; });
        desk.Open(LadderDesk::future);
        const CPoint cell = desk.Cell(-7, Buys);
        Click(desk.Grid(), cell);
        CHECK(desk.Journal().empty());
        desk.Trade(8);
        // Sends the second half of the double click by itself, because the ladder must move
        // between the halves. The order takes the price of the first click, -7.
        desk.Grid().SendMessage(WM_LBUTTONDBLCLK, 0, MAKELPARAM(cell.x, cell.y));
        desk.Grid().SendMessage(WM_LBUTTONUP, 0, MAKELPARAM(cell.x, cell.y));
        CHECK(desk.Journal() == Lines{"B 1 @-7"});
    }
    SUBCASE(
        "nothing is sent after Esc, or when the symbol changes or the pointer leaves, and a double click is one order")
    {
        LadderDesk desk;
        desk.Open(LadderDesk::future);
        const CPoint cell = desk.Cell(-7, Buys);
        Drag(desk.Grid(), cell, desk.Cell(-6, Buys));
        PressMouse(desk.Grid(), cell);
        PressKey(VK_ESCAPE);
        ReleaseMouse(desk.Grid(), cell);
        PressMouse(desk.Grid(), cell);
        desk.Body().ChangeSymbol("FITXN*2.TF");
        desk.Grid().UpdateWindow();
        ReleaseMouse(desk.Grid(), cell);
        CHECK(desk.Journal().empty());
        // This ladder orders by single click, so the second half of a double click must not add
        // another order.
        DoubleClick(desk.Grid(), cell);
        CHECK(desk.Journal().size() == 1);
    }
}

TEST_CASE("the rows stand still under the pointer, and a press just after they had to move orders nothing")
{
    LadderDesk desk;
    desk.Open(LadderDesk::future);
    const CPoint aimed = desk.Cell(-7, Buys);
    MoveMouse(desk.Grid(), aimed);
    desk.Trade(-2);
    CHECK(desk.Cell(-7, Buys) == aimed);
    const auto moved = std::chrono::steady_clock::now();
    desk.Trade(-8);
    CHECK(desk.Cell(-7, Buys) != aimed);
    const auto clickAt = [&](CSeenPicture::Time time) {
        const CSeenPicture picture(time, time);
        for (const UINT message : {WM_LBUTTONDOWN, WM_LBUTTONUP})
            desk.Grid().SendMessage(message, 0, MAKELPARAM(aimed.x, aimed.y));
    };
    CWnd& typedPrice = desk.Item(CQTPriceWnd4::TypedPrice);
    // A price typed earlier must go even though the click orders nothing, or a later typed order
    // could use it by mistake.
    typedPrice.SetWindowText(desk.CellText(-9, Price));
    clickAt(moved);
    CHECK(desk.Journal().empty());
    CHECK_MESSAGE(typedPrice.GetWindowText().IsEmpty(), "he has clicked another price than this one");
    // 300 ms after the move is still too soon to have aimed at the new rows; a second from now is
    // enough.
    clickAt(moved + std::chrono::milliseconds(300));
    CHECK(desk.Journal().empty());
    clickAt(std::chrono::steady_clock::now() + std::chrono::seconds(1));
    CHECK(desk.Journal().size() == 1);
    desk.Trade(-60);
    clickAt(std::chrono::steady_clock::now() + std::chrono::seconds(1));
    CHECK(desk.Journal().size() == 2);

    // Off the rows, the pointer no longer holds them. The last trade then stays in one place, so
    // -62 appears where -61 stood.
    MoveMouse(desk.Item(CQTPriceWnd4::CancelAllBuys), {1, 1});
    desk.Trade(-61);
    const CPoint centre = desk.Cell(-61, Buys);
    desk.Trade(-62);
    CHECK(desk.Cell(-62, Buys) == centre);
}

TEST_CASE("a double click just after the rows had to move shows that it was missed, or is asked about")
{
    for (const bool confirms : {false, true}) {
        INFO(confirms);
        LadderDesk desk([&](CQTModeData4& settings) {
            settings.dblClk = true;
            settings.noConfirmation = !confirms;
        });
        desk.Open(LadderDesk::future);
        desk.Trade(-60);
        const CPoint cell = desk.Cell(-62, Buys);
        const auto now = std::chrono::steady_clock::now();
        const auto send = [&](UINT message) { desk.Grid().SendMessage(message, 0, MAKELPARAM(cell.x, cell.y)); };
        const auto doubleClick = [&] {
            {
                const CSeenPicture picture(now, now);
                std::ranges::for_each(std::array{WM_LBUTTONDOWN, WM_LBUTTONUP, WM_LBUTTONDBLCLK}, send);
            }
            send(WM_LBUTTONUP);
        };
        // A question names the price, so the user can check it and the order may go on. Without
        // one the press is dropped, a slip says so and the cell takes the stale colour.
        if (confirms) {
            LadderDesk::ExpectWord(fmt::to_string(desk.Price(-62)), doubleClick);
            CHECK(desk.Journal() == Lines{"B 1 @-62"});
        } else {
            LadderDesk::ExpectSlip("這次點選未生效", doubleClick);
            CHECK(desk.Journal().empty());
            const CPoint corner = desk.Grid().FindCell(desk.Tick(-62), Buys).TopLeft();
            CHECK(GetShownColor(desk.Grid(), corner) == GetTheme().stale);
        }
    }
}

TEST_CASE("a key that is pressed again while its order waits buys once, though the price has moved")
{
    LadderDesk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    desk.Open(LadderDesk::future);
    desk.Do("delay order 900");
    // PressKey below waits for its order and serves messages meanwhile, so the rest runs from
    // posted calls. This one posts itself again until the order is under way, which needs a named
    // std::function.
    const std::function<void()> meanwhile = [&] {
        if (!OrdersUnderWay().IsAnyUnderWay())
            return PostCall(meanwhile);
        desk.Trade(1);
        // The repeated key is stopped although the market has moved to 1. The click at -3 names
        // another price and goes out.
        LadderDesk::ExpectSlip("剛送出", [] { PressKey(VK_LEFT); });
        desk.ClickCell(-3, Buys);
    };
    PostCall(meanwhile);
    PressKey(VK_LEFT);
    Lines journal = desk.Journal();
    std::ranges::sort(journal);  // the two orders are sent at the same time, so the broker may receive either one first
    CHECK(journal == Lines{"B 1 @-3", "B 1 @0"});
}

TEST_CASE("the keys that order and cancel answer no question about an order")
{
    LadderDesk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    CWnd& ladder = desk.Open(LadderDesk::future);
    WhenModal([](CWnd& question) {
        for (const UINT key : {VK_LEFT, VK_RETURN, VK_RIGHT, VK_SPACE}) {
            PressKey(key);
            // Still true after a key means that the question is open and unanswered. Esc then
            // closes it, which counts as no.
            REQUIRE(question.ContinueModal());
        }
        PressKey(VK_ESCAPE);
    });
    CHECK(!AskAbout(&ladder, "仍要另外送出？", {}));
}

TEST_CASE("a click that was made before its user can have seen the last answer orders nothing")
{
    LadderDesk desk;
    desk.Open(LadderDesk::future);
    std::this_thread::sleep_for(CSeenPicture::timeToAim);
    const auto pressed = std::chrono::steady_clock::now();
    desk.ClickCell(-3, Buys);
    const auto answered = std::chrono::steady_clock::now();
    // Both calls press 3s after the answer and differ in what the user had seen. The first had
    // seen the ladder before the order and is stopped; the second had seen it at the answer and
    // orders.
    const auto clickAfter = [&](std::chrono::milliseconds wait, CSeenPicture::Time seen) {
        const CSeenPicture picture(seen, answered + wait);
        desk.ClickCell(-3, Buys);
    };
    LadderDesk::ExpectSlip("剛送出", [&] { clickAfter(3s, pressed); });
    CHECK(desk.Journal() == Lines{"B 1 @-3"});
    clickAfter(3s, answered);
    CHECK(desk.Journal() == Lines{"B 1 @-3", "B 1 @-3"});
}

TEST_CASE("a spread of orders stands at its prices in lots, and is cancelled by price and by side")
{
    LadderDesk desk([](CQTModeData4& settings) {
        settings.spreadOrder = true;
        settings.spreadNum = 3;
        settings.spreadPt = 2;
    });
    desk.Open(LadderDesk::stock);
    // Three orders, two ticks apart and going down from the click: -3, -5 and -7.
    desk.ClickCell(-3, Bids);
    desk.AwaitCell(-5, Buys, "1(0)");
    desk.ClickCell(-5, CancelBuys);
    desk.AwaitCell(-5, Buys, "");
    Click(desk.Item(CQTPriceWnd4::CancelAllSells));
    CHECK(desk.Journal() == Lines{"B 1 @-3", "B 1 @-5 cancelled", "B 1 @-7"});
    Click(desk.Item(CQTPriceWnd4::CancelAllBuys));
    CHECK(desk.Journal() == Lines{"B 1 @-3 cancelled", "B 1 @-5 cancelled", "B 1 @-7 cancelled"});

    // For the next hour, the client doesn't ask the broker about an order that got no answer. So another click first
    // opens a question, which names the lowest of the click's three prices.
    DealMgr()->SetLookUpPauses({std::chrono::hours(1), {}, {}});
    desk.Do("order drop");
    desk.ClickCell(-3, Buys);
    LadderDesk::ExpectWord(
        fmt::to_string(desk.Price(-7)), [&] { desk.ClickCell(-3, Buys); }, IDNO);
}

TEST_CASE("a typed price is checked before it orders, and the right button cancels")
{
    LadderDesk desk([](CQTModeData4& settings) { settings.rBtnDel = true; });
    desk.Open(LadderDesk::stock);
    const auto sellAt = [&](cstr text) {
        desk.Item(CQTPriceWnd4::TypedPrice).SetWindowText(text);
        desk.Item(CQTPriceWnd4::Grid).GetParent()->SendMessage(WM_COMMAND, CQTPriceWnd4::SellAtTyped);
    };
    // An empty text, a second point, an exponent and a sign are refused as no price. The "1" after
    // this loop is one, but lies outside the day's price limits and gets a different message.
    for (const char* text : {"", "1.2.3", "1e2", "-5"})
        LadderDesk::ExpectWord("不正確的價格", [&] { sellAt(text); });
    LadderDesk::ExpectWord("漲跌停", [&] { sellAt("1"); });
    // Spaces around the number are allowed. The sell stands at 5, where a right click cancels it
    // in the Asks column but not in Bids.
    sellAt(fmt::format(" {} ", desk.Price(5)));
    RightClick(desk.Grid(), desk.Cell(5, Bids));
    CHECK(desk.Journal() == Lines{"S 1 @5"});
    RightClick(desk.Grid(), desk.Cell(5, Asks));
    CHECK(desk.Journal() == Lines{"S 1 @5 cancelled"});

    const CString typed = desk.Item(CQTPriceWnd4::TypedPrice).GetWindowText();
    // Moves the broker to the next day. The typed price stays in its box, but ordering with it
    // asks first, because it was typed on an earlier trading day.
    desk.Do("time 20250304-100000");
    REQUIRE(PumpUntil([&] { return NyDGetServerDate() == 20250304; }));
    CHECK(desk.Item(CQTPriceWnd4::TypedPrice).GetWindowText() == typed);
    LadderDesk::ExpectWord(
        "先前交易日輸入", [&] { Click(desk.Item(CQTPriceWnd4::SellAtTyped)); }, IDCANCEL);
}

TEST_CASE("after an order without an answer a second click on its price asks, and names both")
{
    LadderDesk desk;
    desk.Open(LadderDesk::stock);
    DealMgr()->SetLookUpPauses({std::chrono::hours(1), {}, {}});
    // After "order drop" the order stands in the journal although no answer came. After "order
    // lose" it is missing there, so the one line for -4 comes from the repeated click.
    desk.Do("order drop");
    desk.ClickCell(-5, Buys);
    LadderDesk::ExpectWord(
        "券商已收到前一筆委託", [&] { desk.ClickCell(-5, Buys); }, IDNO);
    CHECK(desk.Journal() == Lines{"B 1 @-5"});
    desk.Do("order lose");
    desk.ClickCell(-4, Buys);
    LadderDesk::ExpectWord(
        "可能已經成立", [&] { desk.ClickCell(-4, Buys); }, IDYES);
    CHECK(desk.Journal() == Lines{"B 1 @-5", "B 1 @-4"});
    desk.ClickCell(-3, Buys);
    CHECK(desk.Journal() == Lines{"B 1 @-5", "B 1 @-4", "B 1 @-3"});
    // Two orders without an answer exist at once here. A yes for -1 must leave the question for -2
    // to be asked.
    for (const int price : {-2, -1}) {
        desk.Do("order lose");
        desk.ClickCell(price, Buys);
    }
    for (const int price : {-1, -2}) {  // yes to one is none to the other
        LadderDesk::ExpectWord(
            "可能已經成立", [&] { desk.ClickCell(price, Buys); }, IDYES);
    }
}

TEST_CASE("a declined confirmation sends nothing, and a declined cancel can be asked for again")
{
    LadderDesk desk([](CQTModeData4& settings) { settings.noConfirmation = false; });
    desk.Open(LadderDesk::future);
    LadderDesk::ExpectWord(
        "", [&] { desk.ClickCell(-7, Buys); }, IDCANCEL);
    LadderDesk::ExpectWord("", [&] { desk.ClickCell(-6, Buys); });
    // Declining leaves the order open and must not block the same click, which asks again below
    // and then cancels.
    LadderDesk::ExpectWord(
        "", [&] { desk.ClickCell(-6, CancelBuys); }, IDCANCEL);
    CHECK(desk.Journal() == Lines{"B 1 @-6"});
    LadderDesk::ExpectWord("", [&] { desk.ClickCell(-6, CancelBuys); });
    CHECK(desk.Journal() == Lines{"B 1 @-6 cancelled"});
}

TEST_CASE("the button that cancels all of a side is lit while there is one, and says so when there is none")
{
    LadderDesk desk;
    desk.Open(LadderDesk::stock);
    // value() throws if the caption isn't painted, so a missing button fails the case instead of
    // passing for a lit or faint one.
    const auto inkOf = [&](cstr caption) { return FindPaintedText(desk.Body(), caption).value().color; };
    CHECK(inkOf("買全刪") == GetTheme().faint);
    LadderDesk::ExpectSlip("目前沒有可刪的委託", [&] { ClickText(desk.Body(), "買全刪"); });
    desk.ClickCell(-3, Buys);
    desk.AwaitJournal({"B 1 @-3"});
    CHECK(PumpUntil([&] { return inkOf("買全刪") != GetTheme().faint; }));
    CHECK(inkOf("賣全刪") == GetTheme().faint);
}

TEST_CASE("after the close a ladder says that its orders wait, and asks about the first one")
{
    LadderDesk desk;
    desk.Open(LadderDesk::future);
    const auto press = [&](UINT button) { Click(desk.Item(button)); };
    press(CQTPriceWnd4::BuyAtMarket);
    CHECK(desk.Journal().size() == 1);
    // One second after the futures day session ends at 13:45. Orders now wait for the next trading
    // day, which the question names as 03/04.
    desk.Do("time 20250303-134501");
    CHECK(PumpUntil([&] { return ShowsText(desk.Body(), "預約賣出"); }));
    KeepPicture(desk.Body(), "ladder-after-close");
    // A declined question leaves the count at 1 and comes again; an accepted one makes it 2. After
    // that the buy goes out without a question, though it is on the other side.
    for (const auto& [answer, orders] : {std::pair{IDCANCEL, 1U}, {IDOK, 2U}}) {
        LadderDesk::ExpectWord(
            "預約單 03/04", [&] { press(CQTPriceWnd4::SellAtMarket); }, answer);
        CHECK(desk.Journal().size() == orders);
    }
    press(CQTPriceWnd4::BuyAtMarket);
    CHECK(desk.Journal().size() == 3);
}
