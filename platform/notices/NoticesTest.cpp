/*
 * Drives notices and balloons through test windows: a notice's life up to its deletion by the
 * owner, the arrangement of several popups, and two ways in which a balloon closes. Popups are
 * rearranged when an idle message reaches one of them, so a case pumps messages after it has
 * changed the windows and before it checks rectangles. The placement lists outlive a case; entries
 * whose window has gone are dropped when popups are next arranged.
 */
#include "platform/notices/BalloonHelp.h"
#include "platform/notices/PopupControl.h"
#include "platform/notices/PopupPlacement.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/SeenPicture.h"
#include "tests/support/Testing.h"

namespace {

// The owner of a notice. It closes the notice on a click and deletes it once it has closed, as the application does.
class CNoticeOwner : public CTestWindow {
public:
    std::unique_ptr<CXTPPopupControl> m_notice = std::make_unique<CXTPPopupControl>();
    UINT m_clicked = 0;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message != XTPWM_POPUPCONTROL_NOTIFY)
            return CTestWindow::WindowProc(message, wParam, lParam);
        if (wParam == XTP_PCN_ITEMCLICK) {
            m_clicked = FromParam<CXTPPopupItem>(lParam)->id;
            // Close sends the state change before it returns, so this procedure is entered again
            // and m_notice is already reset when the call comes back. Nothing may use m_notice
            // after it.
            m_notice->Close();
        } else if (m_notice->GetPopupState() == xtpPopupStateClosed) {
            m_notice.reset();
        }
        return 1;
    }
};

}  // namespace

TEST_CASE("a notice reports the item clicked, or goes by itself, and its owner may delete it there and then")
{
    CNoticeOwner owner;
    owner.m_notice->AddItem({.rect = {8, 8, 200, 30}, .caption = "more", .kind = CXTPPopupItem::Kind::Link, .id = 7});
    owner.m_notice->SetAnimateDelay(1);
    // The stay timer does not hide a notice that lies under the pointer, so the pointer is put on
    // the owner.
    MoveMouse(owner, {1, 1});
    SUBCASE("clicked")
    {
        owner.m_notice->Show(&owner);
        CHECK(CWnd::GetActiveWindow() == &owner);
        ClickText(*owner.m_notice, "more");
        CHECK(owner.m_clicked == 7);
    }
    SUBCASE("left alone")
    {
        owner.m_notice->SetShowDelay(1);
        owner.m_notice->Show(&owner);
    }
    CHECK(PumpUntil([&] { return !owner.m_notice; }));
}

TEST_CASE("notices lie side by side above the status bar, clear of what orders are given in")
{
    const CRect screen = GetMonitors().front().workArea;
    const CSize size(screen.Width() / 5, 120);
    std::array<CXTPPopupControl, 4> notices;
    const auto show = [&](int index, PopupRank rank) {
        notices[index].SetPopupSize(size);
        notices[index].SetShowDelay(0);
        notices[index].SetAnimateDelay(0);
        ShowPopupInCorner(notices[index], nullptr, rank);
        return notices[index].GetWindowRect();
    };
    const CRect corner = show(0, PopupRank::GivesWay), beside = corner - CSize(size.cx, 0);
    // Among equal ranks the newest is placed first, so it gets the corner and the older one moves
    // left by one width.
    CHECK(show(1, PopupRank::GivesWay) == corner);
    CHECK(notices[0].GetWindowRect() == beside);
    // Three popups, two of them of rank GivesWay, exceed the limit of two, so notices[0] is closed
    // here. Of the other two, the one of higher rank is placed first.
    CHECK(show(2, PopupRank::Stays) == corner);
    CHECK(notices[1].GetWindowRect() == beside);

    // a dialog opens where the notice of a failure is: the notice moves away, and comes back afterwards
    CTestWindow prices, dialog;
    // Prices fill the screen, so each place covers equally much of them. What the dialog covers in
    // addition makes the corner the worse choice.
    prices.MoveWindow(screen);
    SpareFromPopups(prices);
    dialog.MoveWindow(corner);
    PostCall(dialog.m_hWnd, [&] {
        PumpMessages();
        CHECK(notices[2].GetWindowRect() != corner);
        dialog.EndModalLoop(0);
    });
    dialog.RunModalLoop();
    dialog.DestroyWindow();
    prices.DestroyWindow();
    PumpMessages();
    CHECK(notices[2].GetWindowRect() == corner);

    CTestWindow covered, inFront;
    covered.MoveWindow(corner);
    KeepClearOfPopups(covered);
    // `inFront` hides the whole of `covered`, which therefore does not count as an order window
    // until `inFront` is destroyed.
    inFront.MoveWindow(screen);
    PumpMessages();
    CHECK(notices[2].GetWindowRect() == corner);
    inFront.DestroyWindow();
    PumpMessages();
    CHECK(notices[2].GetWindowRect() != corner);
    covered.DestroyWindow();
    PumpMessages();

    CHECK(show(3, PopupRank::GivesWay) == beside);
    CHECK(!notices[0].GetSafeHwnd());  // the notice of the oldest success is closed

    CTestWindow bar;  // a window across the whole screen
    // The bar reaches one pixel into the corner place: 119 pixels remain below it, too few for a
    // height of 120. With the ladder at the right, the lowest free place ends at the bar's top and
    // the ladder's left edge.
    bar.MoveWindow({screen.left, corner.top - 80, screen.right, corner.top + 1});
    KeepClearOfPopups(bar);
    CTestWindow ladder;  // a window at the right edge of the screen
    ladder.MoveWindow({corner.left, screen.top, screen.right, screen.bottom});
    KeepClearOfPopups(ladder);
    PumpMessages();
    CHECK(notices[2].GetWindowRect().BottomRight() == CPoint(corner.left, bar.GetWindowRect().top));
    ladder.DestroyWindow();
    bar.DestroyWindow();
    PumpMessages();
    CHECK(notices[2].GetWindowRect() == corner);

    CTestWindow page;
    MoveMouse(page, {1, 1});
    // Shown with delay 0, notices[3] was still limited to 8000 ms because of its rank GivesWay.
    // notices[2] ranks higher and was not limited, so it has no stay timer.
    CHECK(PumpUntil([&] { return !notices[3].GetSafeHwnd(); }));
    CHECK(notices[2].GetSafeHwnd());
}

TEST_CASE("a notice takes the place where it covers least of prices, and only a refusal one where all is for orders")
{
    const CRect screen = GetMonitors().front().workArea;
    CTestWindow chart, prices;
    chart.MoveWindow(screen);
    // A notice 300 wide covers 50 x 120 = 6000 pixels of prices at the left edge, but 36000 where
    // it lies wholly on them.
    prices.MoveWindow({screen.left + 250, screen.top, screen.right, screen.bottom});
    SpareFromPopups(prices);
    CXTPPopupControl notice;
    notice.SetPopupSize({300, 120});
    ShowPopupInCorner(notice, nullptr);
    CHECK(notice.GetWindowRect().left == screen.left);

    KeepClearOfPopups(chart, {400, wholeExtent});
    PumpMessages();
    CHECK(notice.GetWindowRect().left >= screen.left + 400);

    // Now the whole chart is for orders. The notice has the default rank GivesWay, so without a
    // free place it is closed.
    KeepClearOfPopups(chart);
    PumpMessages();
    CHECK(!notice.GetSafeHwnd());

    CXTPPopupControl refusal, success;  // notices of an order that was given in `chart`
    refusal.SetPopupSize({300, 120});
    success.SetPopupSize({300, 120});
    ShowPopupInCorner(refusal, nullptr, PopupRank::Stays);
    ShowPopupInCorner(success, nullptr);
    CHECK(refusal.GetSafeHwnd());
    CHECK(!success.GetSafeHwnd());
}

TEST_CASE("a press that was not taken says so, and the next one reaches what lies below the slip")
{
    CTestWindow host{{600, 400}};
    int presses = 0;
    const CMessageObserver observer(WM_LBUTTONDOWN,
                                    [&](const MSG& message) { presses += message.hwnd == host.m_hWnd; });
    MoveMouse(host, {300, 300});
    DropPress(host);
    CWnd* const slip = CWnd::FromHandleAs<CBalloonHelp>(CWnd::GetTopLevelWindows().front());
    REQUIRE(slip);
    CHECK(ShowsText(*slip, "這次點選未生效"));
    CPoint onSlip = slip->GetWindowRect().CenterPoint();
    host.ScreenToClient(&onSlip);
    Click(host, onSlip);
    CHECK(presses == 1);
    CHECK_FALSE(slip->GetSafeHwnd());
}

TEST_CASE("a balloon closes when the mouse has moved beyond its tolerance")
{
    CTestWindow host;
    MoveMouse(host, {300, 300});
    CBalloonHelp balloon;
    balloon.SetMouseMoveTolerance(10);
    balloon.Create("title", "first\nsecond line", {300, 300}, CBalloonHelp::unCLOSE_ON_MOUSE_MOVE, &host);
    // 5 pixels each way stay within the tolerance of 10; the later move to 320 is 20 pixels
    // across.
    MoveMouse(host, {305, 305});
    CHECK(ShowsText(balloon, "second line"));
    KeepPicture(host, "balloon");
    MoveMouse(host, {320, 305});
    CHECK_FALSE(balloon.GetSafeHwnd());
}
