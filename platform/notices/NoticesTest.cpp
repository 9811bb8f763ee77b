#include "platform/notices/BalloonHelp.h"
#include "platform/notices/PopupControl.h"
#include "platform/notices/PopupPlacement.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/Monitors.h"
#include "tests/support/Testing.h"

namespace {

// Closes its notice on a click and deletes it once it has closed, as the application does.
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
        notices[index].SetAnimateDelay(0);
        ShowPopupInCorner(notices[index], nullptr, rank);
    };
    show(0, PopupRank::Stays);
    show(1, PopupRank::GivesWay);
    const CRect corner = notices[0].GetWindowRect();
    CHECK(notices[1].GetWindowRect() == corner - CSize(size.cx, 0));
    for (const int index : {2, 3})  // the oldest success makes way before a failure
        show(index, PopupRank::GivesWay);
    CHECK(notices[0].GetSafeHwnd());
    CHECK(!notices[2].GetSafeHwnd());
    CHECK(notices[3].GetWindowRect() == corner - CSize(size.cx, 0));

    CTestWindow bar;  // across the screen, below its middle
    bar.MoveWindow({screen.left, corner.top - 80, screen.right, corner.top + 1});
    KeepClearOfPopups(bar);
    CTestWindow ladder;  // at the right edge
    ladder.MoveWindow({corner.left, screen.top, screen.right, screen.bottom});
    ladder.SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    ArrangePopups();
    CHECK(notices[0].GetWindowRect().BottomRight() == CPoint(corner.left, bar.GetWindowRect().top));
    ladder.DestroyWindow();
    bar.DestroyWindow();
    ArrangePopups();
    CHECK(notices[0].GetWindowRect() == corner);
}

TEST_CASE("where all is needed a notice lies over prices, and only for a while")
{
    CTestWindow table;
    table.MoveWindow(GetMonitors().front().workArea);
    SpareFromPopups(table);
    MoveMouse(table, {1, 1});
    CXTPPopupControl notice;
    notice.SetShowDelay(0);
    notice.SetAnimateDelay(0);
    ShowPopupInCorner(notice, nullptr);
    CHECK(notice.GetSafeHwnd());
    CHECK(PumpUntil([&] { return !notice.GetSafeHwnd(); }));

    KeepClearOfPopups(table);  // orders are given there: nothing may take its clicks
    ShowPopupInCorner(notice, nullptr);
    CHECK(!notice.GetSafeHwnd());
}

TEST_CASE("a balloon closes when the mouse has moved beyond its tolerance")
{
    CTestWindow host;
    MoveMouse(host, {300, 300});
    CBalloonHelp balloon;
    balloon.SetMouseMoveTolerance(10);
    balloon.Create("title", "first\nsecond line", {300, 300}, CBalloonHelp::unCLOSE_ON_MOUSE_MOVE, &host);
    MoveMouse(host, {305, 305});
    CHECK(ShowsText(balloon, "second line"));
    KeepPicture(host, "balloon");
    MoveMouse(host, {320, 305});
    CHECK_FALSE(balloon.GetSafeHwnd());
}
