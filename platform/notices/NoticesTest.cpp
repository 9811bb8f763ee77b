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

TEST_CASE("a notice leaves the controls free that ask for it, and only while they show")
{
    const CPoint corner = GetMonitors().front().workArea.BottomRight();
    CTestWindow form;
    form.MoveWindow({corner - CSize(600, 300), corner});
    CWnd button;
    button.Create(nullptr, "", WS_CHILD | WS_VISIBLE, CRect(350, 150, 450, 180), &form, 1);
    KeepClearOfPopups(form);
    for (const bool isShown : {true, false}) {
        form.ShowWindow(isShown ? SW_SHOW : SW_HIDE);
        CXTPPopupControl notice;
        notice.SetPopupSize({280, 170});
        ShowPopupInCorner(notice, nullptr);
        CHECK(notice.GetWindowRect().Intersects(button.GetWindowRect()) != isShown);
        form.ShowWindow(SW_SHOW);
        button.MoveWindow({350, 20, 450, 50});
        MovePopupsOffControls();
        CHECK_FALSE(notice.GetWindowRect().Intersects(button.GetWindowRect()));
        button.MoveWindow({350, 150, 450, 180});
    }

    CTestWindow pinned;  // over the whole screen: the controls matter more
    pinned.MoveWindow(GetMonitors().front().workArea);
    pinned.SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    CXTPPopupControl notice;
    notice.SetPopupSize({280, 170});
    ShowPopupInCorner(notice, nullptr);
    CHECK_FALSE(notice.GetWindowRect().Intersects(button.GetWindowRect()));
}

TEST_CASE("notices stand in one column, the newest on top, and the oldest success makes way before a failure")
{
    const int screenHeight = GetMonitors().front().workArea.Height();
    const CSize size(280, screenHeight / 7);  // two successes take no more than a third
    std::array<CXTPPopupControl, 5> notices;
    const auto show = [&](int index, PopupRank rank) {
        notices[index].SetPopupSize(size);
        notices[index].SetAnimateDelay(0);
        ShowPopupInCorner(notices[index], nullptr, rank);
    };
    show(0, PopupRank::Stays);
    for (const int index : {1, 2, 3})
        show(index, PopupRank::GivesWay);
    CHECK(notices[0].GetSafeHwnd());
    CHECK(!notices[1].GetSafeHwnd());
    CHECK(notices[3].GetWindowRect().bottom == notices[2].GetWindowRect().top);
    CHECK(notices[2].GetWindowRect().bottom == notices[0].GetWindowRect().top);
    CHECK(notices[3].GetWindowRect().right == notices[0].GetWindowRect().right);

    CTestWindow ladder;  // at that edge: the column moves beside it
    ladder.MoveWindow({notices[0].GetWindowRect().left, 0, notices[0].GetWindowRect().right + 50, screenHeight});
    ladder.SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    show(4, PopupRank::GivesWay);
    for (const int index : {0, 3, 4})
        CHECK(notices[index].GetWindowRect().right == ladder.GetWindowRect().left);

    KeepClearOfPopups(ladder);
    CWnd prices;  // over the whole screen: nothing may take its clicks
    prices.Create(nullptr, "", WS_CHILD | WS_VISIBLE, CRect({}, GetMonitors().front().workArea.Size()), &ladder, 1);
    ladder.MoveWindow(GetMonitors().front().workArea);
    MovePopupsOffControls();
    for (const CXTPPopupControl& notice : notices)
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
