#include "platform/controls/ComboBox.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/internal/Input.h"
#include "tests/support/Testing.h"
#include "trade/quickorder/LadderTesting.h"
#include "ui/trade/bars/FormControls.h"

using namespace LadderColumn;
using namespace std::chrono_literals;

TEST_CASE("a window that was moved keeps its place also when the program does not end in order")
{
    LadderDesk desk;
    CWnd& window = desk.Open(LadderDesk::stock);
    const CRect place = window.GetWindowRect() + CSize(40, 30);
    window.MoveWindow(place);
    window.SendMessage(WM_EXITSIZEMOVE);
    const CQTModeData4 stored = QuickTradeFiles::OfTradeUser().Load()[0];
    CHECK(CPoint(stored.left, stored.top) == place.TopLeft());
}

TEST_CASE("a second window leaves as much of the first one in sight as the screen allows")
{
    LadderDesk desk;
    const CRect first = desk.Open(LadderDesk::stock).GetWindowRect();
    const CRect second = desk.Open(LadderDesk::stock).GetWindowRect();
    const CRect screen = MonitorFromRect(first).workArea;
    const int room = std::max(screen.right - first.left, first.right - screen.left);
    CHECK((first & second).Width() <= std::max(first.Width() + second.Width() - room, 0));
}

TEST_CASE("a window opens clear of the pointer, and takes no order for half a second")
{
    const CRect screen = MonitorFromPoint({}).workArea;
    LadderDesk desk([&](CQTModeData4& settings) {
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
        const CRect place = desk.Open(LadderDesk::stock).GetWindowRect();
        for (const LONG onButton : {-12, 0, 12})
            CHECK(!place.PtInRect(pointer + CSize(0, onButton)));
        CHECK((place & screen) == place);
    }
    SUBCASE("a button in the middle")
    {
        NotePointer(pointer);
        CWnd& window = desk.Open(LadderDesk::stock);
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
    LadderDesk desk;
    const CRect place = desk.Open(LadderDesk::stock).GetWindowRect();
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
        LadderDesk::ExpectWord(
            "鴻海", [&] { desk.ClickCell(-6, Buys); }, IDCANCEL);
    });
    CHECK(desk.Journal() == Lines{"B 1 @-7 cancelled"});
}

TEST_CASE("what is ordered or cancelled while product or quantity lie under a pinned window is asked about first")
{
    LadderDesk desk([](CQTModeData4& settings) { settings.topMost = false; });
    const CRect place = desk.Open(LadderDesk::future).GetWindowRect();
    const LONG fieldsEnd = desk.Item(CQuickTradeWnd4::QuickBar).GetWindowRect().bottom;
    const auto buy = [&] { Click(desk.Item(CQTPriceWnd4::BuyAtMarket)); };
    const auto setTouchOrder = [&] { desk.ClickCell(4, TouchBuys); };
    CTestWindow pinned;
    pinned.SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    pinned.MoveWindow({place.left, place.top, place.right, fieldsEnd});
    for (const auto& [answer, sent] : {std::pair{IDCANCEL, 0U}, {IDOK, 1U}}) {
        LadderDesk::ExpectWord("台指03", buy, answer);
        CHECK(desk.Journal().size() == sent);
    }
    LadderDesk::ExpectWord("觸價", setTouchOrder, IDCANCEL);
    CHECK(desk.CellText(4, TouchBuys).empty());

    pinned.MoveWindow({place.left, fieldsEnd, place.right, fieldsEnd + 50});
    buy();
    CHECK(desk.Journal().size() == 2);
    setTouchOrder();
    CHECK(desk.CellText(4, TouchBuys) == "1");

    pinned.MoveWindow({place.left, place.top, place.right, fieldsEnd});
    LadderDesk::ExpectWord(
        "刪單", [&] { Click(desk.Item(CQTPriceWnd4::CancelAllTouchBuys)); }, IDCANCEL);
    CHECK(desk.CellText(4, TouchBuys) == "1");
}

TEST_CASE("who clicks into a field of a covered window types there, and his keys order nothing")
{
    LadderDesk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    CWnd& window = desk.Open(LadderDesk::stock);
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
    LadderDesk desk;
    desk.Open(LadderDesk::stock);
    auto& list = static_cast<CComboBox&>(desk.Item(FormControl::Credit));
    Click(list);
    REQUIRE(list.GetDroppedState());
    desk.ClickCell(-3, Buys);
    CHECK_FALSE(list.GetDroppedState());
    CHECK(desk.Journal().empty());
    desk.ClickCell(-3, Buys);
    CHECK(desk.Journal() == Lines{"B 1 @-3"});

    Click(list);
    PressKey(VK_DOWN);
    const auto now = std::chrono::steady_clock::now();
    const CSeenPicture picture(now, now + CSeenPicture::timeToAim);
    Click(desk.Item(CQTPriceWnd4::BuyAtMarket));
    CHECK(list.GetCurSel() == 0);
    CHECK(desk.Journal().size() == 1);
}

TEST_CASE("the ordering keys are the ladder's again after a list, an arrow beside the quantity, or the search's menu")
{
    LadderDesk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    desk.Open(LadderDesk::future);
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

TEST_CASE("the keys order only after a click when another window has gone, and that click does its work")
{
    LadderDesk desk([](CQTModeData4& settings) { settings.keyEnable = true; });
    CWnd& window = desk.Open(LadderDesk::future);
    const auto leaveAndReturn = [&] {
        CTestWindow other;
        other.SetForegroundWindow();
        std::this_thread::sleep_for(CSeenPicture::timeToAim);
        other.DestroyWindow();
        window.SetForegroundWindow();
    };
    leaveAndReturn();
    PressKey(VK_LEFT);
    CHECK(desk.Journal().empty());
    desk.ClickCell(-3, Buys);
    PressKey(VK_LEFT);
    CHECK(desk.Journal() == Lines{"B 1 @-3", "B 1 @0"});

    leaveAndReturn();
    desk.ClickCell(2, Price);
    CHECK(desk.Item(CQTPriceWnd4::TypedPrice).GetWindowText() == desk.CellText(2, Price));
}
