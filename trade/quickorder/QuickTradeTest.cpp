#include "app/OrderEntryInterface.h"
#include "app/commands/TradeCommands.h"
#include "app/settings/Config.h"
#include "frame/main/MainFrame.h"
#include "modules/common/Messages.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrdersUnderWay.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/controls/ComboBox.h"
#include "platform/dialogs/PropertySheet.h"
#include "platform/drawing/Theme.h"
#include "platform/notices/BalloonHelp.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/internal/Input.h"
#include "services/Session.h"
#include "services/trade/MgrNyT2.h"
#include "tests/support/Testing.h"
#include "trade/frame/OrderEntry.h"
#include "trade/quickorder/QueryQuotaDlg.h"
#include "trade/quickorder/testing/QuickTradeDesk.h"
#include "ui/trade/OrderWindows.h"
#include "ui/trade/bars/FormControls.h"

using namespace LadderColumn;
using namespace std::chrono_literals;
using Lines = std::vector<CString>;

namespace {

struct Desk : CFreshDataFolder, CQuickTradeDesk {
    explicit Desk(const std::function<void(CQTModeData4&)>& change = [](CQTModeData4&) {})
        : CQuickTradeDesk([&] {
            CQTModeData4 settings = OneClickSettings();
            change(settings);
            return settings;
        }())
    {
    }

    void ClickCell(int ticks, int column) { Click(Grid(), Cell(ticks, column)); }
    void AwaitJournal(const Lines& lines)
    {
        const bool isReached = PumpUntil([&] { return Journal() == lines; });
        REQUIRE_MESSAGE(isReached, Join(Journal(), "; "));
    }
    void AwaitCell(int ticks, int column, cstr text)
    {
        REQUIRE_MESSAGE(PumpUntil([&] { return CellText(ticks, column) == text; }), text);
    }

    // The figures beside "open position": bought, sold.
    void AwaitPosition(cstr figures)
    {
        REQUIRE_MESSAGE(PumpUntil([&] {
                            CString all;
                            for (const PaintedText& painted : GetPaintedTexts(Item(CQuickTradeWnd4::FuturesSideBar)))
                                all += painted.text + " ";
                            return all.Contains("未平倉 " + figures + " ");
                        }),
                        figures);
    }

    // Expects that `act` leads to these words without a box.
    static void ExpectSlip(cstr words, const std::function<void()>& act)
    {
        act();
        CHECK_MESSAGE(std::ranges::any_of(CWnd::GetTopLevelWindows(),
                                          [&](HWND window) {
                                              auto* slip = CWnd::FromHandleAs<CBalloonHelp>(window);
                                              return slip && ShowsText(*slip, words);
                                          }),
                      words);
    }

    // Expects that `act` leads to a message with these words.
    static void ExpectWord(cstr words, const std::function<void()>& act, int answer = IDOK)
    {
        std::optional<bool> isSaid;
        WhenModal([&](CWnd& box) {
            isSaid = ShowsText(box, words);
            box.PostMessage(WM_COMMAND, answer);
        });
        act();
        REQUIRE_MESSAGE(PumpUntil([&] { return isSaid && !CWnd::GetInnermostModal(); }), words);
        CHECK_MESSAGE(*isSaid, words);
    }
};

}  // namespace

TEST_CASE("a position is opened, reversed and closed by the mouse")
{
    Desk desk;
    KeepPicture(desk.Open(Desk::future), "quick-order");
    desk.ClickCell(6, Bids);
    desk.AwaitPosition("1 0");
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
    Desk desk;
    desk.Open(Desk::future);
    const auto isMarked = [&] { return ShowsText(desk.Item(CQuickTradeWnd4::FuturesSideBar), "未更新"); };
    REQUIRE(PumpUntil([&] { return !isMarked(); }));
    desk.Do("delay query 1400");
    desk.ClickCell(6, Bids);
    CHECK(PumpUntil(isMarked));
    desk.AwaitPosition("1 0");
    CHECK(PumpUntil([&] { return !isMarked(); }));
}

TEST_CASE("a position is opened, reversed and closed by keys; held and foreign keys send nothing")
{
    Desk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    desk.Open(Desk::future);
    REQUIRE(desk.Grid().HasFocus());
    for (int tick = 0; tick < 6; ++tick)
        PressKey(VK_UP);
    PressKey(VK_LEFT);
    desk.AwaitPosition("1 0");
    desk.Grid().PostMessage(WM_KEYDOWN, VK_LEFT, MAKELPARAM(1, KF_REPEAT));
    PressKey(VK_LEFT, WithControl);
    PressKey(VK_LEFT, WithWin);
    TypeText("57");
    PressKey(VK_NUMPAD0 + 2);
    PressKey(VK_RIGHT, WithShift);
    desk.AwaitPosition("0 1");
    PressKey(VK_NUMPAD0 + 1);
    NoteKey(VK_NUMPAD6, true);  // without NumLock
    PressKey(VK_RIGHT);
    NoteKey(VK_NUMPAD6, false);
    PressKey(VK_NUMPAD0 + 1);
    PressKey(VK_LEFT, WithShift);
    desk.AwaitPosition("0 0");
    CHECK(desk.Journal() == Lines{"B 1 @6", "S 2 @market", "B 1 @market"});
}

TEST_CASE("a key that waited while the market moved orders at the price that its user saw")
{
    Desk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    desk.Open(Desk::future);
    std::this_thread::sleep_for(CSeenPicture::timeToAim);
    const auto pressed = std::chrono::steady_clock::now();
    desk.Trade(50);  // the price has left the screen
    {
        const CSeenPicture picture(CSeenPicture::Time::max(), pressed);
        PressKey(VK_LEFT);
        PressKey(VK_UP);
        PressKey(VK_RIGHT);
    }
    CHECK(desk.Journal() == Lines{"B 1 @0", "S 1 @-1"});
}

TEST_CASE("a key whose price is out of sight brings it there, and orders when it is pressed again")
{
    Desk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    desk.Open(Desk::future);
    for (int tick = 0; tick < 50; ++tick)
        PressKey(VK_UP);
    PressKey(VK_LEFT);
    desk.Grid().UpdateWindow();
    CHECK(desk.Journal().empty());
    PressKey(VK_LEFT);
    CHECK(desk.Journal() == Lines{"B 1 @50"});
}

TEST_CASE("a click that waited while the market moved means the prices that its user saw")
{
    Desk desk;
    desk.Open(Desk::future);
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
        Click(desk.Grid(), stop);
        PressMouse(sell, sell.GetClientRect().CenterPoint());
    }
    {
        const CSeenPicture picture(CSeenPicture::Time::max(), pressed + std::chrono::seconds(5));  // held so long
        ReleaseMouse(sell, sell.GetClientRect().CenterPoint());
    }
    const std::vector<CString> sold = desk.Journal();
    REQUIRE(sold.size() == 1);
    CHECK_MESSAGE((sold[0] == "S 1 @0" || sold[0] == "S 1 @1"), sold[0]);
    desk.Trade(-2);
    desk.AwaitJournal({sold[0], "S 1 @market"});
}

TEST_CASE("the keys cancel by side, and a plain 8 cancels nothing")
{
    Desk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    desk.Open(Desk::future);
    desk.ClickCell(-7, Buys);
    desk.ClickCell(7, Sells);
    PressKey('8');
    CHECK(desk.Journal() == Lines{"B 1 @-7", "S 1 @7"});
    PressKey('8', WithShift);
    desk.AwaitJournal({"B 1 @-7", "S 1 @7 cancelled"});
    PressKey(VK_SPACE);
    desk.AwaitJournal({"B 1 @-7 cancelled", "S 1 @7 cancelled"});
}

TEST_CASE("a click orders at the price that was painted when the button went down")
{
    SUBCASE("the ladder moves before the release")
    {
        Desk desk;
        desk.Open(Desk::future);
        const CPoint cell = desk.Cell(-7, Buys);
        PressMouse(desk.Grid(), cell);
        desk.Trade(-8);
        REQUIRE(desk.Cell(-7, Buys) != cell);
        ReleaseMouse(desk.Grid(), cell);
        CHECK(desk.Journal() == Lines{"B 1 @-7"});
    }
    SUBCASE("the press waits while the ladder moves, or while another symbol comes")
    {
        Desk desk;
        desk.Open(Desk::future);
        const CPoint cell = desk.Cell(-7, Buys);
        const auto seen = std::chrono::steady_clock::now();
        desk.Trade(-2);
        desk.Trade(1);
        const CSeenPicture picture(seen);
        Click(desk.Grid(), cell);
        desk.Body().ChangeSymbol("FITXN*2.TF");
        desk.Grid().UpdateWindow();
        Click(desk.Grid(), cell);
        CHECK(desk.Journal() == Lines{"B 1 @-7"});
    }
    SUBCASE("the ladder moves within a double click")
    {
        Desk desk([](CQTModeData4& settings) { settings.dblClk = true; });
        desk.Open(Desk::future);
        const CPoint cell = desk.Cell(-7, Buys);
        Click(desk.Grid(), cell);
        CHECK(desk.Journal().empty());
        desk.Trade(8);
        desk.Grid().SendMessage(WM_LBUTTONDBLCLK, 0, MAKELPARAM(cell.x, cell.y));
        desk.Grid().SendMessage(WM_LBUTTONUP, 0, MAKELPARAM(cell.x, cell.y));
        CHECK(desk.Journal() == Lines{"B 1 @-7"});
    }
    SUBCASE("nothing is sent when the symbol changes or the pointer leaves, and a double click is one order")
    {
        Desk desk;
        desk.Open(Desk::future);
        const CPoint cell = desk.Cell(-7, Buys);
        Drag(desk.Grid(), cell, desk.Cell(-6, Buys));
        PressMouse(desk.Grid(), cell);
        desk.Body().ChangeSymbol("FITXN*2.TF");
        desk.Grid().UpdateWindow();
        ReleaseMouse(desk.Grid(), cell);
        CHECK(desk.Journal().empty());
        DoubleClick(desk.Grid(), cell);
        CHECK(desk.Journal().size() == 1);
    }
}

TEST_CASE("the rows stand still under the pointer, and a press just after they had to move orders nothing")
{
    Desk desk;
    desk.Open(Desk::future);
    const CPoint aimed = desk.Cell(-7, Buys);
    MoveMouse(desk.Grid(), aimed);
    desk.Trade(-2);
    CHECK(desk.Cell(-7, Buys) == aimed);
    desk.Trade(-8);
    CHECK(desk.Cell(-7, Buys) != aimed);
    const auto clickAfter = [&](std::chrono::milliseconds wait) {
        const auto now = std::chrono::steady_clock::now();
        const CSeenPicture picture(now, now + wait);
        for (const UINT message : {WM_LBUTTONDOWN, WM_LBUTTONUP})
            desk.Grid().SendMessage(message, 0, MAKELPARAM(aimed.x, aimed.y));
    };
    CWnd& typedPrice = desk.Item(CQTPriceWnd4::TypedPrice);
    typedPrice.SetWindowText(desk.CellText(-9, Price));
    clickAfter(std::chrono::milliseconds(0));
    CHECK(desk.Journal().empty());
    CHECK_MESSAGE(typedPrice.GetWindowText().IsEmpty(), "he has clicked another price than this one");
    clickAfter(std::chrono::milliseconds(300));
    CHECK(desk.Journal().empty());
    clickAfter(std::chrono::seconds(1));
    CHECK(desk.Journal().size() == 1);
    desk.Trade(-60);
    clickAfter(std::chrono::seconds(1));
    CHECK(desk.Journal().size() == 2);

    MoveMouse(desk.Item(CQTPriceWnd4::CancelAllBuys), {1, 1});
    desk.Trade(-61);
    const CPoint centre = desk.Cell(-61, Buys);
    desk.Trade(-62);
    CHECK(desk.Cell(-62, Buys) == centre);
}

TEST_CASE("a window that was moved keeps its place also when the program does not end in order")
{
    Desk desk;
    CWnd& window = desk.Open(Desk::stock);
    const CRect place = window.GetWindowRect() + CSize(40, 30);
    window.MoveWindow(place);
    window.SendMessage(WM_EXITSIZEMOVE);
    const CQTModeData4 stored = QuickTradeFiles::OfTradeUser().Load()[0];
    CHECK(CPoint(stored.left, stored.top) == place.TopLeft());
}

TEST_CASE("a second window leaves as much of the first one in sight as the screen allows")
{
    Desk desk;
    const CRect first = desk.Open(Desk::stock).GetWindowRect(), second = desk.Open(Desk::stock).GetWindowRect();
    const CRect screen = MonitorFromRect(first).workArea;
    const int room = std::max(screen.right - first.left, first.right - screen.left);
    CHECK((first & second).Width() <= std::max(first.Width() + second.Width() - room, 0));
}

TEST_CASE("a window opens clear of the pointer, and takes no order for half a second")
{
    const CRect screen = MonitorFromPoint({}).workArea;
    Desk desk([&](CQTModeData4& settings) {
        settings.left = screen.Width() / 6;
        settings.width = screen.Width() * 2 / 3;
        settings.height = screen.Height();
    });
    CPoint pointer = screen.CenterPoint();
    SUBCASE("a button near the edge of the screen")
    {
        SUBCASE("at the top")
        {
            pointer.y = screen.top + 20;
        }
        SUBCASE("at the bottom")
        {
            pointer.y = screen.bottom - 20;
        }
        NotePointer(pointer);
        const CRect place = desk.Open(Desk::stock).GetWindowRect();
        for (const LONG onButton : {-12, 0, 12})
            CHECK(!place.PtInRect(pointer + CSize(0, onButton)));
        CHECK((place & screen) == place);
    }
    SUBCASE("a button in the middle")
    {
        NotePointer(pointer);
        CWnd& window = desk.Open(Desk::stock);
        CHECK((window.GetWindowRect() & screen) == window.GetWindowRect());
        const auto pressAfter = [&, opened = StandsSince(window)](std::chrono::milliseconds wait, int ticks) {
            const CSeenPicture picture(CSeenPicture::Time::max(), opened + wait);
            desk.ClickCell(ticks, Buys);
        };
        pressAfter(400ms, -7);
        CHECK(desk.Journal().empty());
        pressAfter(5s, -6);
        CHECK(desk.Journal() == Lines{"B 1 @-6"});
    }
}

TEST_CASE("a press that raises the window does its work, and asks where product or quantity were hidden until then")
{
    Desk desk;
    const CRect place = desk.Open(Desk::stock).GetWindowRect();
    CTestWindow other;
    other.SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    std::this_thread::sleep_for(CSeenPicture::timeToAim);
    const auto pressBelow = [&](int coveredPixels, const std::function<void()>& press) {
        other.MoveWindow(place + CSize(coveredPixels - place.Width(), 0));
        other.SetForegroundWindow();
        const auto now = std::chrono::steady_clock::now();
        const CSeenPicture picture(now, now);
        press();
    };
    pressBelow(30, [&] { desk.ClickCell(-7, Buys); });
    desk.AwaitCell(-7, Buys, "1(0)");
    pressBelow(30, [&] { Click(desk.Item(CQTPriceWnd4::CancelAllBuys)); });
    desk.AwaitCell(-7, Buys, "");
    pressBelow(place.Width(), [&] {
        Desk::ExpectWord(
            "鴻海", [&] { desk.ClickCell(-6, Buys); }, IDCANCEL);
    });
    CHECK(desk.Journal() == Lines{"B 1 @-7 cancelled"});
}

TEST_CASE("what is ordered or cancelled while product or quantity lie under a pinned window is asked about first")
{
    Desk desk([](CQTModeData4& settings) { settings.topMost = false; });
    const CRect place = desk.Open(Desk::future).GetWindowRect();
    const LONG fieldsEnd = desk.Item(CQuickTradeWnd4::QuickBar).GetWindowRect().bottom;
    const auto buy = [&] { Click(desk.Item(CQTPriceWnd4::BuyAtMarket)); };
    const auto setTouchOrder = [&] { desk.ClickCell(4, TouchBuys); };
    CTestWindow pinned;
    pinned.SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    pinned.MoveWindow({place.left, place.top, place.right, fieldsEnd});
    for (const auto& [answer, sent] : {std::pair{IDCANCEL, 0U}, {IDOK, 1U}}) {
        Desk::ExpectWord("台指03", buy, answer);
        CHECK(desk.Journal().size() == sent);
    }
    Desk::ExpectWord("請確認下列內容", setTouchOrder, IDNO);
    CHECK(desk.CellText(4, TouchBuys).empty());

    pinned.MoveWindow({place.left, fieldsEnd, place.right, fieldsEnd + 50});
    buy();
    CHECK(desk.Journal().size() == 2);
    setTouchOrder();
    CHECK(desk.CellText(4, TouchBuys) == "1");

    pinned.MoveWindow({place.left, place.top, place.right, fieldsEnd});
    Desk::ExpectWord(
        "請確認下列內容", [&] { Click(desk.Item(CQTPriceWnd4::CancelAllTouchBuys)); }, IDNO);
    CHECK(desk.CellText(4, TouchBuys) == "1");
}

TEST_CASE("who clicks into a field of a covered window types there, and his keys order nothing")
{
    Desk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    CWnd& window = desk.Open(Desk::stock);
    CTestWindow other;
    other.SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    other.MoveWindow(window.GetWindowRect() + CSize(window.GetWindowRect().Width() / 2, 0));
    other.SetForegroundWindow();
    const auto now = std::chrono::steady_clock::now();
    const CSeenPicture picture(now, now + std::chrono::milliseconds(500));
    Click(desk.Item(FormControl::Quantity), {3, 5});
    PressKey(VK_LEFT);
    CHECK(desk.Journal().empty());
    CHECK(desk.Item(FormControl::Quantity).HasFocus());
}

TEST_CASE("a click on the ladder that closes a list above it does not order as well")
{
    Desk desk;
    desk.Open(Desk::stock);
    auto& list = static_cast<CComboBox&>(desk.Item(FormControl::Credit));
    Click(list);
    REQUIRE(list.GetDroppedState());
    desk.ClickCell(-3, Buys);
    CHECK_FALSE(list.GetDroppedState());
    CHECK(desk.Journal().empty());
    desk.ClickCell(-3, Buys);
    CHECK(desk.Journal() == Lines{"B 1 @-3"});

    // Nor does a button, while the box shows what is only marked.
    Click(list);
    PressKey(VK_DOWN);
    const auto now = std::chrono::steady_clock::now();
    const CSeenPicture picture(now, now + CSeenPicture::timeToAim);
    Click(desk.Item(CQTPriceWnd4::BuyAtMarket));
    CHECK(desk.Journal().size() == 1);
}

TEST_CASE("the ordering keys are the ladder's again after a list, an arrow beside the quantity, or the search's menu")
{
    Desk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    desk.Open(Desk::future);
    const CWnd& page = static_cast<CQuickBarWnd4&>(desk.Item(CQuickTradeWnd4::QuickBar)).GetPage();
    for (const int id : {FormControl::Account, FormControl::Offset, FormControl::Condition}) {
        for (const int key : {VK_ESCAPE, VK_RETURN}) {
            auto& list = static_cast<CComboBox&>(*page.GetDlgItem(id));
            list.SetFocus();
            PressKey(VK_F4);
            REQUIRE(list.GetDroppedState());
            PressKey(VK_DOWN);
            PressKey(key);
            CHECK_MESSAGE(desk.Grid().HasFocus(), id, " ", key);
        }
    }
    const CWnd& sideBar = desk.Item(CQuickTradeWnd4::FuturesSideBar);
    for (const CWnd* button : {page.GetDlgItem(FormControl::LastQuickQuantity), page.GetDlgItem(FormControl::Search),
                               sideBar.GetDlgItem(CQTBarInterface4::Requery)}) {
        PressMouse(*button, {3, 3});
        ReleaseMouse(desk.Grid(), {3, 3});
        CHECK(desk.Grid().HasFocus());
    }
    Click(*page.GetDlgItem(FormControl::QuantityStep), {3, 3});
    CHECK(desk.Grid().HasFocus());
    CHECK(page.GetDlgItem(FormControl::Quantity)->GetWindowText() == "2");
    WhenModal([](CWnd&) { PressKey(VK_ESCAPE); });
    Click(*page.GetDlgItem(FormControl::Search));
    CHECK(desk.Grid().HasFocus());

    CWnd& quantity = *page.GetDlgItem(FormControl::Quantity);
    WhenModal([&](CWnd&) { PressMouse(quantity, {5, 5}); });
    Click(*page.GetDlgItem(FormControl::Search));
    ReleaseMouse(quantity, {5, 5});
    CHECK(quantity.HasFocus());
}

TEST_CASE("keys that come back because another window has gone order only after a click")
{
    Desk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    CWnd& window = desk.Open(Desk::future);
    const auto leaveAndReturn = [&] {
        CTestWindow other;
        other.SetForegroundWindow();
        std::this_thread::sleep_for(CSeenPicture::timeToAim);
        other.DestroyWindow();
        window.SetForegroundWindow();
    };
    leaveAndReturn();
    PressKey(VK_LEFT);
    desk.ClickCell(-3, Buys);
    CHECK(desk.Journal().empty());
    PressKey(VK_LEFT);
    desk.ClickCell(-3, Buys);
    CHECK(desk.Journal() == Lines{"B 1 @0", "B 1 @-3"});

    leaveAndReturn();
    desk.ClickCell(2, Price);
    CHECK(desk.Item(CQTPriceWnd4::TypedPrice).GetWindowText() == desk.CellText(2, Price));
}

TEST_CASE("a key that is pressed again while its order waits buys once, though the price has moved")
{
    Desk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    desk.Open(Desk::future);
    desk.Do("delay order 900");
    const std::function<void()> meanwhile = [&] {
        if (!OrdersUnderWay().IsAnyUnderWay())
            return PostCall(meanwhile);
        desk.Trade(1);
        Desk::ExpectSlip("剛送出", [] { PressKey(VK_LEFT); });
        desk.ClickCell(-3, Buys);
    };
    PostCall(meanwhile);
    PressKey(VK_LEFT);
    Lines journal = desk.Journal();
    std::ranges::sort(journal);  // of two that are under way either may come first
    CHECK(journal == Lines{"B 1 @-3", "B 1 @0"});
}

TEST_CASE("the keys that order and cancel answer no question about an order")
{
    Desk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    CWnd& ladder = desk.Open(Desk::future);
    WhenModal([](CWnd& question) {
        for (const UINT key : {VK_LEFT, VK_RETURN, VK_RIGHT, VK_SPACE}) {
            PressKey(key);
            REQUIRE(question.ContinueModal());
        }
        PressKey(VK_ESCAPE);
    });
    CHECK(!AskAbout(&ladder, "仍要另外送出？", {}));
}

TEST_CASE("a click that was made before its user can have seen the last answer orders nothing")
{
    Desk desk;
    desk.Open(Desk::future);
    std::this_thread::sleep_for(CSeenPicture::timeToAim);
    const auto pressed = std::chrono::steady_clock::now();
    desk.ClickCell(-3, Buys);
    const auto answered = std::chrono::steady_clock::now();
    const auto clickAfter = [&](std::chrono::milliseconds wait, CSeenPicture::Time seen) {
        const CSeenPicture picture(seen, answered + wait);
        desk.ClickCell(-3, Buys);
    };
    Desk::ExpectSlip("剛送出", [&] { clickAfter(3s, pressed); });
    CHECK(desk.Journal() == Lines{"B 1 @-3"});
    clickAfter(3s, answered);
    CHECK(desk.Journal() == Lines{"B 1 @-3", "B 1 @-3"});
}

TEST_CASE("a spread of orders stands at its prices in lots, and is cancelled by price and by side")
{
    Desk desk([](CQTModeData4& settings) {
        settings.spreadOrder = true;
        settings.spreadNum = 3;
        settings.spreadPt = 2;
    });
    desk.Open(Desk::stock);
    desk.ClickCell(-3, Bids);
    desk.AwaitCell(-5, Buys, "1(0)");
    desk.ClickCell(-5, CancelBuys);
    desk.AwaitCell(-5, Buys, "");
    Click(desk.Item(CQTPriceWnd4::CancelAllSells));
    CHECK(desk.Journal() == Lines{"B 1 @-3", "B 1 @-5 cancelled", "B 1 @-7"});
    Click(desk.Item(CQTPriceWnd4::CancelAllBuys));
    CHECK(desk.Journal() == Lines{"B 1 @-3 cancelled", "B 1 @-5 cancelled", "B 1 @-7 cancelled"});

    // The question whether others may follow tells how many.
    DealMgr()->SetLookUpPauses({std::chrono::hours(1), {}, {}});
    desk.Do("order drop");
    desk.ClickCell(-3, Buys);
    Desk::ExpectWord(
        fmt::to_string(desk.Price(-7)), [&] { desk.ClickCell(-3, Buys); }, IDNO);
}

TEST_CASE("a code that is typed but not entered leaves the window with the share of its rows")
{
    Desk desk;
    CWnd& window = desk.Open(Desk::stock);
    desk.ClickCell(-3, Bids);
    desk.AwaitCell(-3, Buys, "1(0)");
    Click(desk.Item(FormControl::Symbol));
    TypeText("1504");
    CHECK_FALSE(ShowsText(window, "東元"));
    Click(desk.Item(CQTPriceWnd4::CancelAllBuys));
    CHECK(desk.Journal() == Lines{"B 1 @-3 cancelled"});
    CHECK(desk.Item(FormControl::Symbol).GetWindowText() == "2317");

    Click(desk.Item(FormControl::Symbol));
    TypeText("1504");
    WhenModal([](CWnd&) { PressKey(VK_ESCAPE); });
    Click(desk.Item(FormControl::Search));
    CHECK(desk.Item(FormControl::Symbol).GetWindowText() == "2317");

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
    CHECK(ShowsText(bar, "鴻海"));  // the rows of 鴻海 stay, until a code is known

    // A code typed where none can stand begins in the field.
    for (const auto& [id, code, name] : {std::tuple(int(FormControl::Account), "1504", "東元"),
                                         {FormControl::Symbol, "2330", "台積電"},
                                         {FormControl::FirstQuickQuantity, "2317", "鴻海"},
                                         {CQTBarInterface4::Symbols, "2412", "中華電"},
                                         {CQTPriceWnd4::Grid, "MXFC5", "小台指03"}}) {
        desk.Item(id).SetFocus();
        TypeText(code);
        PressKey(VK_RETURN);
        CHECK(ShowsText(bar, name));
    }
    static_cast<CQuickBarWnd4&>(bar).GetPage().GetDlgItem(FormControl::Condition)->SetFocus();
    TypeText("FITX");  // F and I also begin FOK and IOC
    PressKey(VK_RETURN);
    CHECK(ShowsText(bar, "TXFC5"));
    CHECK(ShowsText(bar, "ROD"));

    // The next one may follow at once, though another kind has brought its own page.
    for (const auto& [code, name] : {std::pair("2330", "台積電"), {"MXFC5", "小台指03"}, {"1504", "東元"}}) {
        TypeText(code);
        PressKey(VK_RETURN);
        CHECK(ShowsText(bar, name));
    }
}

TEST_CASE("after a code that was typed without Enter an order shows its share first, and buys no other")
{
    Desk desk;
    desk.Open(Desk::stock);
    CWnd& bar = desk.Item(CQuickTradeWnd4::QuickBar);
    const auto buyUnknown = [&](const auto& buy) {
        Click(desk.Item(FormControl::Symbol));
        TypeText("99");
        Desk::ExpectWord("99：查無此商品", buy);
        CHECK(desk.Item(FormControl::Symbol).GetWindowText() == "2317");
    };
    buyUnknown([&] { desk.ClickCell(-3, Buys); });
    buyUnknown([&] { Click(desk.Item(CQTPriceWnd4::BuyAtMarket)); });

    Click(desk.Item(FormControl::Symbol));
    TypeText("2412");
    const CPoint cell = desk.Cell(-3, Buys);
    PressMouse(desk.Grid(), cell);
    CHECK(ShowsText(bar, "中華電"));
    ReleaseMouse(desk.Grid(), cell);
    Click(desk.Item(FormControl::Symbol));
    TypeText("2330");
    Click(desk.Item(CQTPriceWnd4::BuyAtMarket));
    CHECK(ShowsText(bar, "台積電"));
    CHECK(desk.Journal().empty());
    TypeText("1504");
    Desk::ExpectWord("message", [] { ShowMessageBox(nullptr, "message"); });  // comes by itself
    Click(desk.Item(CQTPriceWnd4::BuyAtMarket));
    CHECK(ShowsText(bar, "東元"));
    CHECK(desk.Journal().empty());

    // A quantity is for what was typed before it, also where that brings another page.
    Click(desk.Item(FormControl::Symbol));
    TypeText("1504");
    Click(desk.Item(FormControl::Quantity));
    CHECK(ShowsText(bar, "東元"));
    Click(desk.Item(FormControl::Symbol));
    TypeText("MXFC5");
    Click(desk.Item(FormControl::Quantity));
    TypeText("3");
    CHECK(ShowsText(bar, "小台指03"));
    const auto item = [&](int id) -> CWnd& { return *static_cast<CQuickBarWnd4&>(bar).GetPage().GetDlgItem(id); };
    CHECK(item(FormControl::Quantity).GetWindowText() == "3");
    Click(item(FormControl::Symbol));
    TypeText("1504");
    PressKey(VK_RETURN);
    TypeText("MXFC5");
    Click(item(FormControl::FirstQuickQuantity + 1));
    CHECK(ShowsText(bar, "小台指03"));
    CHECK(item(FormControl::Quantity).GetWindowText() == "2");
    TypeText("1504");
    PressKey(VK_RETURN);
    const CSeenPicture::Time before = std::chrono::steady_clock::now();
    TypeText("MXFC5");
    PressKey(VK_RETURN);
    const CSeenPicture picture(before, before + CSeenPicture::timeToAim);
    Click(item(FormControl::FirstQuickQuantity + 2));
    CHECK(item(FormControl::Quantity).GetWindowText() == "3");
}

TEST_CASE("a press from before the ladder showed the product, or the touch order that was just set, does nothing")
{
    Desk desk;
    desk.Open(Desk::future);
    const auto show = [&](cstr symbol) {
        std::this_thread::sleep_for(CSeenPicture::timeToReact);  // what came and went in a blink was not aimed at
        desk.Body().ChangeSymbol(symbol);
        desk.Grid().UpdateWindow();
        return std::chrono::steady_clock::now();
    };
    const auto clickHavingSeen = [](CSeenPicture::Time seen, const auto& click) {
        const CSeenPicture picture(seen, std::chrono::steady_clock::now() + std::chrono::seconds(1));
        click();
    };
    const auto buy = [&] { Click(desk.Item(CQTPriceWnd4::BuyAtMarket)); };
    const CSeenPicture::Time seenStock = show(Desk::stock), seenFuture = show(Desk::future);
    clickHavingSeen(seenStock, buy);
    CHECK(desk.Journal().empty());
    clickHavingSeen(seenFuture, buy);
    CHECK(desk.Journal() == Lines{"B 1 @market"});

    const auto setTouchOrder = [&] { desk.ClickCell(4, TouchBuys); };
    {
        const CSeenPicture::Time now = std::chrono::steady_clock::now();
        const CSeenPicture picture(now, now + CSeenPicture::timeToAim);
        NoteMissedPress(desk.Item(CQuickTradeWnd4::QuickBar));  // on a quantity, say
        setTouchOrder();
    }
    CHECK(desk.CellText(4, TouchBuys).empty());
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
    const CSeenPicture::Time seenStockAgain = show(Desk::stock), seenFutureAgain = show(Desk::future);
    desk.AwaitCell(-3, Buys, "1(0)");
    clickHavingSeen(seenStockAgain, cancelAll);
    CHECK(desk.Journal().back() == "B 1 @-3");
    CHECK(desk.CellText(4, TouchBuys) == "2");
    clickHavingSeen(seenFutureAgain, cancelAll);
    CHECK(desk.Journal().back() == "B 1 @-3 cancelled");
    CHECK(desk.CellText(4, TouchBuys).empty());
}

TEST_CASE("a typed price is checked before it orders, and the right button cancels")
{
    Desk desk([](CQTModeData4& settings) { settings.rBtnDel = true; });
    desk.Open(Desk::stock);
    const auto sellAt = [&](cstr text) {
        desk.Item(CQTPriceWnd4::TypedPrice).SetWindowText(text);
        desk.Item(CQTPriceWnd4::Grid).GetParent()->SendMessage(WM_COMMAND, CQTPriceWnd4::SellAtTyped);
    };
    for (const char* text : {"", "1.2.3", "1e2", "-5"})
        Desk::ExpectWord("不正確的價格", [&] { sellAt(text); });
    Desk::ExpectWord("漲跌停", [&] { sellAt("1"); });
    sellAt(fmt::format(" {} ", desk.Price(5)));
    RightClick(desk.Grid(), desk.Cell(5, Bids));
    CHECK(desk.Journal() == Lines{"S 1 @5"});
    RightClick(desk.Grid(), desk.Cell(5, Asks));
    CHECK(desk.Journal() == Lines{"S 1 @5 cancelled"});
}

TEST_CASE("after an order without an answer a second click on its price asks, and names both")
{
    Desk desk;
    desk.Open(Desk::stock);
    DealMgr()->SetLookUpPauses({std::chrono::hours(1), {}, {}});
    desk.Do("order drop");
    desk.ClickCell(-5, Buys);
    Desk::ExpectWord(
        "可能已經成立", [&] { desk.ClickCell(-5, Buys); }, IDNO);
    CHECK(desk.Journal() == Lines{"B 1 @-5"});
    Desk::ExpectWord(
        "可能已經成立", [&] { desk.ClickCell(-5, Buys); }, IDYES);
    CHECK(desk.Journal() == Lines{"B 1 @-5", "B 1 @-5"});
    desk.ClickCell(-3, Buys);
    CHECK(desk.Journal() == Lines{"B 1 @-5", "B 1 @-5", "B 1 @-3"});
}

TEST_CASE("a declined confirmation sends nothing, and a declined cancel can be asked for again")
{
    Desk desk([](CQTModeData4& settings) { settings.noConfirmation = false; });
    desk.Open(Desk::future);
    Desk::ExpectWord(
        "", [&] { desk.ClickCell(-7, Buys); }, IDCANCEL);
    Desk::ExpectWord("", [&] { desk.ClickCell(-6, Buys); });
    Desk::ExpectWord(
        "", [&] { desk.ClickCell(-6, CancelBuys); }, IDCANCEL);
    CHECK(desk.Journal() == Lines{"B 1 @-6"});
    Desk::ExpectWord("", [&] { desk.ClickCell(-6, CancelBuys); });
    CHECK(desk.Journal() == Lines{"B 1 @-6 cancelled"});
}

TEST_CASE("a touch order fires once, also when the touch lasted one trade")
{
    Desk desk([](CQTModeData4& settings) { settings.mitBuyPrice = 2; });
    desk.Open(Desk::future);
    desk.ClickCell(4, TouchBuys);
    desk.ClickCell(-4, TouchSells);
    desk.ClickCell(-3, TouchSells);
    desk.ClickCell(-3, CancelTouchSells);
    CHECK(desk.CellText(4, TouchBuys) == "1");
    desk.Trade(3);
    desk.Trade(-3);
    for (const int ticks : {4, 0, 5, 0})
        desk.Do(fmt::format("price {} {}", COrderDraft::FindSymbol(Desk::future)->id, desk.Price(ticks)));
    desk.Trade(1);
    desk.AwaitJournal({"B 1 @6"});
    desk.AwaitCell(4, TouchBuys, "");
    desk.Trade(-5);
    desk.AwaitJournal({"B 1 @6", "S 1 @market"});
    CHECK(GetMITHost()->GetTaskCount() == 0);
}

TEST_CASE("nothing happens to a touch order without a word")
{
    Desk desk;
    CQuickTradeDlg4& dialog = desk.Open(Desk::stock);
    desk.ClickCell(3, TouchBuys);
    const auto touch = [&] { desk.Do(fmt::format("price {} {}", Desk::stock, desk.Price(3))); };

    SUBCASE("refused")
    {
        desk.Do("order refuse 77 NoMoney");
        Desk::ExpectWord("NoMoney", touch);
        CHECK(GetMITHost()->GetTaskCount() == 0);
    }
    SUBCASE("many refused alike")  // in one box
    {
        for (int more = 0; more < 7; ++more)
            desk.ClickCell(3, TouchBuys);
        desk.Do("order refuse 77 NoMoney 8");
        Desk::ExpectWord("NoMoney (×8)", touch);
    }
    SUBCASE("unanswered")
    {
        desk.Do("order drop");
        touch();
        desk.Trade(4);
        desk.AwaitJournal({"B 1 @market"});
    }
    SUBCASE("unanswered, and the line is cut before the broker can be asked")  // the order may stand at the broker
    {
        DealMgr()->SetLookUpPauses({200ms, 1ms, 1ms});
        desk.Do("order drop");
        touch();
        desk.AwaitJournal({"B 1 @market"});
        desk.Do("line off");
        bool isCalledFailure = false;
        WhenModal([&](CWnd& box) {
            isCalledFailure = true;
            box.PostMessage(WM_COMMAND, IDOK);
        });
        const auto lookedUp = std::chrono::steady_clock::now() + 500ms;
        CHECK(PumpUntil([&] { return std::chrono::steady_clock::now() > lookedUp; }));
        CHECK(!isCalledFailure);
        desk.Do("line on");
    }
    SUBCASE("halted")
    {
        desk.Do(fmt::format("halt {} 1", Desk::stock));
        Desk::ExpectWord("暫停交易", [&] { desk.ClickCell(4, TouchBuys); });
        Desk::ExpectWord("暫停交易", [&] { desk.ClickCell(-4, Buys); });
        CHECK(GetMITHost()->GetTaskCount() == 1);
        CHECK(desk.Journal().empty());
    }
    SUBCASE("line lost")
    {
        Desk::ExpectWord("1 筆觸價條件單暫停洗價", [&] { desk.Do("line off"); });
        desk.Do("line on");
        REQUIRE(PumpUntil(IsSessionLive));
        touch();
        desk.AwaitJournal({"B 1 @market"});
    }
    SUBCASE("its day ends")
    {
        Desk::ExpectWord("交易日已結束，1 筆", [&] { desk.Do("time 20250304-100000"); });
        CHECK(GetMITHost()->GetTaskCount() == 0);
    }
    SUBCASE("its day ends while the line is down")
    {
        Desk::ExpectWord("暫停洗價", [&] { desk.Do("line off"); });
        desk.Do("time 20250304-100000");
        Desk::ExpectWord("交易日已結束，1 筆", [&] { desk.Do("line on"); });
    }
    SUBCASE("last window closed")
    {
        Desk::ExpectWord("洗價會繼續進行", [&] { dialog.PostMessage(WM_CLOSE); });
        touch();
        desk.AwaitJournal({"B 1 @market"});
    }
    SUBCASE("logout and exit ask")
    {
        Desk::ExpectWord("尚有 1 筆", LoginOrLogout, IDNO);
        Desk::ExpectWord(
            "尚有 1 筆", [&] { desk.client.Frame().PostMessage(WM_CLOSE); }, IDNO);
        CHECK(GetMITHost()->GetTaskCount() == 1);
    }
    SUBCASE("fired while the question stands")
    {
        bool isSaid = false;
        WhenModal([&](CWnd& question) {
            touch();
            desk.AwaitJournal({"B 1 @market"});
            question.PostMessage(WM_COMMAND, IDYES);
            WhenModal([&](CWnd& word) {
                isSaid = ShowsText(word, "已有 1 筆觸價條件單觸發");
                word.PostMessage(WM_COMMAND, IDOK);
            });
        });
        LoginOrLogout();
        CHECK(PumpUntil([&] { return isSaid && !CWnd::GetInnermostModal(); }));
        CHECK(IsSessionLive());
    }
    SUBCASE("the accounts are exchanged")
    {
        Desk::ExpectWord("1 筆觸價條件單已失效",
                         [] { GetMgrNyT2().SwitchActiveUID(DealMgr()->GetActServiceTSID(), "demo"); });
        CHECK(GetMITHost()->GetTaskCount() == 0);
    }
    SUBCASE("the program is killed")
    {
        const Path note = GetConfig().GetPersonFolder("demo") / "TouchOrders.txt";
        auto left = ReadFile(note);
        SUBCASE("while it waits")
        {
            GetMITHost()->RemoveAllTasks();
        }
        SUBCASE("while its order is on the way")
        {
            const CMessageObserver fired(CTaskMgr::WM_TOUCH_ORDERS_CHANGED, [&](const MSG&) { left = ReadFile(note); });
            desk.Do("delay order 300");
            touch();
            desk.AwaitJournal({"B 1 @market"});
            REQUIRE(PumpUntil([&] { return !FileExists(note); }));
        }
        REQUIRE(left);
        CHECK(!FileExists(note));
        REQUIRE(WriteFileAtomically(note, *left));
        Desk::ExpectWord("請查看委託回報", [] { GetMITHost()->OnLoggedIn(); });
        CHECK(!FileExists(note));
    }
    SUBCASE("logged out unasked")
    {
        Desk::ExpectWord("1 筆觸價條件單已失效", Logout);
        CHECK(GetMITHost()->GetTaskCount() == 0);
        CHECK(!desk.Manager().GetDialog(0));
    }
}

TEST_CASE("the sheet keeps touch orders on, and shares keyboard ordering with the other windows")
{
    Desk desk;
    CQuickTradeDlg4& first = desk.Open(Desk::stock);
    desk.Open(Desk::future);
    WhenModal([](CWnd& window) {
        auto& sheet = static_cast<CPropertySheet&>(window);
        for (const int page : {0, 2, 1}) {
            sheet.SetActivePage(page);
            KeepPicture(sheet, fmt::format("quick-order-settings-{}", page));
        }
        ClickText(sheet, "啟動鍵盤下單");
        sheet.PostMessage(WM_COMMAND, IDOK);
    });
    desk.Grid().SetFocus();
    PressKey(VK_APPS);
    CHECK(first.GetWindowText() == "閃電下單 1(已啟動鍵盤功能)");
    CHECK(ShowsText(desk.Grid(), "MIT"));
}

TEST_CASE("a new window lists what the account holds, says so while it waits for it, and a click there shows it")
{
    Desk desk;
    REQUIRE(PumpUntil([] {
        return !CVELSymbolListMgr::GetTSSymbolLists(DealMgr()->GetActServiceTSID(), AccountKind::Securities).empty();
    }));
    desk.Do("delay query 300");
    desk.Open(Desk::stock);
    CHECK(ShowsText(desk.Item(CQuickTradeWnd4::StockSideBar), "未更新"));
    CHECK(PumpUntil([&] { return !ShowsText(desk.Item(CQuickTradeWnd4::StockSideBar), "未更新"); }));
    REQUIRE(ClickText(desk.Item(CQuickTradeWnd4::StockSideBar), "中華電"));
    CHECK(ShowsText(desk.Item(CQuickTradeWnd4::QuickBar), "2412"));
    CHECK(PumpUntil([&] { return FindPaintedText(desk.Item(CQuickTradeWnd4::StockSideBar), "3").has_value(); }));
}

TEST_CASE("a list of holdings goes with the account, and one that the user has made stays")
{
    Desk desk;
    REQUIRE(GetMgrNyT2().HandleConnUID(DealMgr()->GetActServiceTSID(), "demo2", "demo1234", CMgrNyT2::Join::Together));
    REQUIRE(PumpUntil([] { return DealMgr()->GetAccounts().size() > 4; }));
    desk.Open("2412.TW");
    CWnd& sideBar = desk.Item(CQuickTradeWnd4::StockSideBar);
    auto& bar = static_cast<CQuickBarWnd4&>(desk.Item(CQuickTradeWnd4::QuickBar));
    const auto turnAccount = [&](int key) {
        bar.GetPage().GetDlgItem(FormControl::Account)->SetFocus();
        PressKey(key);
    };
    // Of several accounts none is chosen by itself.
    Desk::ExpectWord("請選擇帳號", [&] { DoubleClick(desk.Grid(), desk.Cell(-1, Bids)); });
    turnAccount(VK_DOWN);
    REQUIRE(PumpUntil([&] { return ClickText(sideBar, "庫存股") && ShowsText(sideBar, "鴻海"); }));
    turnAccount(VK_DOWN);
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
    Desk desk;
    desk.Open(Desk::stock);
    CWnd& sideBar = desk.Item(CQuickTradeWnd4::StockSideBar);
    REQUIRE(ClickText(sideBar, "自選股1"));
    auto& symbols = static_cast<CGridButtonCtrl&>(*sideBar.GetDlgItem(CQTBarInterface4::Symbols));
    symbols.ScrollIntoView(8);
    const auto pressed = FindPaintedText(symbols, "中華電");
    REQUIRE(pressed);
    Click(symbols, pressed->rect.CenterPoint());
    Click(symbols, pressed->rect.CenterPoint());
    CHECK(ShowsText(desk.Item(CQuickTradeWnd4::QuickBar), "2412"));
}

TEST_CASE("a press on a symbol that has only just moved under the pointer chooses none")
{
    Desk desk;
    desk.Open(Desk::stock);
    CWnd& sideBar = desk.Item(CQuickTradeWnd4::StockSideBar);
    REQUIRE(ClickText(sideBar, "庫存股"));
    CWnd& symbols = *sideBar.GetDlgItem(CQTBarInterface4::Symbols);
    const auto aimedAt = FindPaintedText(symbols, "台積電");
    REQUIRE(aimedAt);
    const CSeenPicture::Time aimed = std::chrono::steady_clock::now();
    desk.Body().ChangeSymbol("1504.TW");  // joins the list at its top
    symbols.UpdateWindow();
    const auto pressAfter = [&](std::chrono::milliseconds wait) {
        const CSeenPicture picture(CSeenPicture::Time::max(), aimed + CSeenPicture::timeToAim + wait);
        Click(symbols, aimedAt->rect.CenterPoint());
    };
    pressAfter(0s);
    CHECK(ShowsText(desk.Item(CQuickTradeWnd4::QuickBar), "東元"));
    pressAfter(5s);
    CHECK(ShowsText(desk.Item(CQuickTradeWnd4::QuickBar), "鴻海"));
}

TEST_CASE("after a logout each window comes back on its own account, whichever was chosen last")
{
    Desk desk;
    const auto open = [&](int index) -> CQuickBarWnd4& {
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
        accounts->SendControlEvent(CBN_SELCHANGE);
    }
    LogInAs("several");
    CHECK(open(0).GetAccount().value().accountId == "SIM0-0000003");
    CHECK(open(1).GetAccount().value().accountId == "SIM0-0000004");
}

TEST_CASE("a new window orders on the account for which the order bar holds its product")
{
    Desk desk;
    LogInAs("several");
    const COrder position{.dealType = NyT_DEAL::Securities,
                          .bs = NyT_BS::Sell,
                          .vol = 1000,
                          .prodId = Desk::stock,
                          .accountId = "SIM0-0000004"};
    REQUIRE(dynamic_cast<COrderEntry&>(*GetOrderEntry()).FillOrderBar(position));
    WhenModal([](CWnd& riskWarning) { riskWarning.PostMessage(WM_COMMAND, IDOK); });
    desk.client.Command(TradeCommand::OpenQuickTrade);
    const CQuickTradeDlg4* dialog = desk.Manager().GetDialog(0);
    REQUIRE(dialog);
    auto& bar = static_cast<CQuickBarWnd4&>(*dialog->GetDescendantWindow(CQuickTradeWnd4::QuickBar));
    CHECK(ShowsText(bar, "2317"));
    CHECK(bar.GetAccount().value_or(AccInfo()).accountId == "SIM0-0000004");
}

TEST_CASE("the button that cancels all of a side is lit while there is one, and says so when there is none")
{
    Desk desk;
    desk.Open(Desk::stock);
    const auto inkOf = [&](cstr caption) { return FindPaintedText(desk.Body(), caption).value().color; };
    CHECK(inkOf("買全刪") == GetTheme().faint);
    Desk::ExpectSlip("目前沒有可刪的委託", [&] { ClickText(desk.Body(), "買全刪"); });
    desk.ClickCell(-3, Buys);
    desk.AwaitJournal({"B 1 @-3"});
    CHECK(PumpUntil([&] { return inkOf("買全刪") != GetTheme().faint; }));
    CHECK(inkOf("賣全刪") == GetTheme().faint);
}

TEST_CASE("futures and options are ordered with the account that was chosen last, whichever of them it was for")
{
    Desk desk;
    LogInAs("several");
    desk.Open(Desk::future);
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
    chooseOn(Desk::future, 1);
    chooseOn(Desk::stock, 0);
    DealMgr()->SetLastAccount(AccountKind::Futures, "SIM0-1000003");  // in another window
    CHECK(accountOn(option) == "SIM0-1000004");
    chooseOn(option, 0);
    CHECK(accountOn(Desk::stock) == "SIM0-0000003");
    CHECK(accountOn(Desk::future) == "SIM0-1000003");
}

TEST_CASE("while the session begins anew the ladder says so, and not that its user has no account")
{
    Desk desk;
    desk.Open(Desk::stock);
    const auto isOn = [] { return DealMgr()->TradeConnState() == ConnState::In; };
    desk.Do("delay login 500");
    DoRelogin();
    REQUIRE(PumpUntil([&] { return !isOn(); }));
    Desk::ExpectWord("目前尚未登入", [&] { desk.ClickCell(-3, Buys); });
    CHECK(PumpUntil(isOn));
}

TEST_CASE("the window opens also when its user was logged in anew while he read the warning")
{
    Desk desk;
    WhenModal([](CWnd& riskWarning) {
        const auto isOn = [] { return DealMgr()->TradeConnState() == ConnState::In; };
        DoRelogin();
        REQUIRE(PumpUntil([&] { return !isOn(); }));
        REQUIRE(PumpUntil(isOn));
        riskWarning.PostMessage(WM_COMMAND, IDOK);
    });
    desk.client.Command(TradeCommand::OpenQuickTrade);
    CHECK(desk.Manager().GetDialog(0));
}

TEST_CASE("a click on a quote brings its symbol to the open windows, and orders nothing")
{
    Desk desk;
    CQuickTradeDlg4& dialog = desk.Open(Desk::future);
    CStockKey* clicked = TradeHub()->AddPoolStockKey("2330.TW");
    CHECK(GetOrderEntry()->PassQuoteToOrder(clicked, Field::Bid, FALSE, CTradePriceSetting::QuickWindows));
    CHECK(ShowsText(dialog, "台積電"));
    CHECK(ShowsText(desk.Grid(), clicked->GetFieldText(Field::Last)));
    CHECK(desk.Journal().empty());
}

TEST_CASE(
    "on the day after its last one a contract gives way to the new near month, and a press just then orders nothing")
{
    Desk desk;
    CQuickTradeDlg4& dialog = desk.Open(Desk::future);
    REQUIRE(ShowsText(dialog, "台指03"));
    const CSeenPicture::Time before = StandsSince(desk.Grid());
    desk.Do("time 20250320-090000");
    CHECK(PumpUntil([&] { return ShowsText(dialog, "台指04"); }));
    CHECK(!ShowsText(dialog, "台指03"));
    CHECK(StandsSince(desk.Grid()) > before);
}

TEST_CASE("the quota query shows the broker's figures, or why there are none")
{
    Desk desk;
    desk.client.Command(11082);
    auto& dialog = static_cast<CQueryQuotaDlg&>(*CTradeWindows::Find(TradeWindowKind::Quota));
    Click(*dialog.GetDlgItem(CQueryQuotaDlg::Query));
    REQUIRE(PumpUntil([&] { return ShowsText(dialog, "15,000,000"); }));
    CHECK(ShowsText(dialog, "[2025/03/03 09:10:00]"));
    KeepPicture(dialog, "quota-query");

    desk.Do("line off");
    dialog.SendMessage(WM_COMMAND, CQueryQuotaDlg::Query);
    REQUIRE(PumpUntil([&] { return dialog.GetDlgItem(CQueryQuotaDlg::Query)->IsWindowEnabled(); }));
    CHECK(GetPaintedTexts(*dialog.GetDlgItem(CQueryQuotaDlg::Table)).size() == 1);
}
