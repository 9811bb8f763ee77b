/*
 * Fills three tab controls inside a CTestWindow, clicks them by text or by pixel, and reads back
 * the selection and the layout. The coordinates in the first two cases are derived from the size
 * given to the host, which also records what the controls send.
 */
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"
#include "ui/style/ColorSet.h"
#include "ui/tabs/DurezuTabCtrl.h"
#include "ui/tabs/MultiDocTabCtrl.h"
#include "ui/tabs/VeltMainTab.h"

TEST_CASE("tabs that do not fit share the room, and the longest give way first")
{
    LoadColorSets();
    CTestWindow host({25, 330});
    CMultiDocTabCtrl strip;
    strip.Create(CMultiDocTabCtrl::Orientation::Upright, host.GetClientRect(), &host, 1);
    strip.SetTabs({"大盤綜合看盤", "自選"}, 0);
    const int shortHeight = strip.GetTabRect(1).Height();

    strip.SetTabs({"大盤綜合看盤", "自選", "國際股市指數", "近月期貨報價"}, 0);
    // Tab 1 has the shortest title, so it must keep the height it had when two tabs fitted; the
    // longer ones give way.
    CHECK(strip.GetTabRect(1).Height() == shortHeight);
    CHECK(strip.GetTabRect(3).bottom <= 330);
    CHECK(strip.HitTest({10, 320}) == 3);
    KeepPicture(strip, "upright-tabs");
}

TEST_CASE("an inner strip keeps its selected tab in view, and its buttons step and toggle")
{
    LoadColorSets();
    CTestWindow host({200, 18});
    CDurezuTabCtrl strip;
    strip.Create(WS_VISIBLE, host.GetClientRect(), &host, 7);
    for (const char* text : {"明細", "分價表", "分價圖", "最佳買賣", "K線圖", "新聞"})
        strip.InsertTab(strip.GetTabCount(), text);
    strip.SetShowRotationBtn(TRUE);

    CHECK(ClickText(strip, "分價表"));
    CHECK(strip.GetCurSel() == 1);
    KeepPicture(strip, "inner-tabs");
    strip.SetCurSel(5);
    CHECK(ShowsText(strip, "新聞"));
    CHECK_FALSE(ShowsText(strip, "明細"));

    // The buttons are 18 pixels wide and end at the right edge: 200 - 72 + 9 = 137 is the middle
    // of the fourth from the right, which steps from tab 5 back to 4.
    Click(strip, {200 - 4 * 18 + 9, 9});
    CHECK(strip.GetCurSel() == 4);
    Click(strip, {200 - 9, 9});
    CHECK(strip.GetTabRotate());
    using Notice = CTestWindow::Notice;
    // The three notices are from the click on a tab, the step and the toggle. SetCurSel(5) must
    // add none.
    CHECK(host.m_commands
          == std::vector<Notice>{{7, CDurezuTabCtrl::SELECTION_CHANGED},
                                 {7, CDurezuTabCtrl::SELECTION_CHANGED},
                                 {7, CDurezuTabCtrl::ROTATION_TOGGLED}});
}

TEST_CASE("a trade tab may get its view when it is first chosen")
{
    CTestWindow host;
    CVeltMainTab tabs;
    REQUIRE(tabs.Create(WS_VISIBLE, host.GetClientRect(), &host, CVeltMainTab::HOST_ID));
    CWnd orders, fills;
    orders.Create(nullptr, "", WS_CHILD, {}, &tabs, 1);
    tabs.InsertView(0, "orders", &orders);
    tabs.InsertView(1, "fills");
    REQUIRE(ClickText(tabs, "fills"));
    CHECK(host.m_notifications.size() == 1);
    CHECK_FALSE(orders.IsWindowVisible());

    fills.Create(nullptr, "", WS_CHILD, {}, &tabs, 2);
    // Tab 1 is already selected, so its page must be shown at once and stretched from the empty
    // rectangle it was created with.
    tabs.SetItemPage(1, fills.GetSafeHwnd());
    CHECK(fills.IsWindowVisible());
    CHECK(fills.GetClientRect().Width() == host.GetClientRect().Width());
}
