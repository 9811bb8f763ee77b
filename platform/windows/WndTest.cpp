/*
 * Exercises whole windows through messages, simulated clicks, drags and keys: their end,
 * activation, scroll bars, captions, and their place on the screen and among other windows. The
 * cases share a fixture with a host and two test windows, a and b, which they place as children or
 * popups. Results are read back as rectangles, the active window or logged messages. Some cases
 * also call the internal functions that follow the desktop's screens and stacking, and set node
 * fields directly.
 */
#include "platform/drawing/SystemMetrics.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/UserElsewhere.h"
#include "platform/windows/WndTesting.h"
#include "platform/windows/internal/Placement.h"

namespace {

// A window on the heap that ends itself when the chosen message arrives. It counts living objects
// in a variable of the test, which can still be read after the object has gone.
class CSelfDeleting : public CWnd {
public:
    explicit CSelfDeleting(int& living)
        : m_living(++living)
    {
    }
    ~CSelfDeleting() override { --m_living; }

    UINT m_endsAt = WM_NULL;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message != m_endsAt)
            return CWnd::WindowProc(message, wParam, lParam);
        // Returning -1 from WM_CREATE makes the creation fail. For other messages DestroyWindow
        // leads to PostNcDestroy and so to delete, after which no member may be touched.
        return message == WM_CREATE ? -1 : DestroyWindow();
    }
    void PostNcDestroy() override { delete this; }

private:
    int& m_living;
};

}  // namespace

TEST_CASE_FIXTURE(Windows, "a window hears of its end before its children and is gone after them")
{
    a.Place(host, {0, 0, 100, 100});
    b.Place(a, {0, 0, 50, 50});
    a.m_watched = b.m_watched = {{WM_DESTROY, "destroy"}, {WM_NCDESTROY, "gone"}};
    const HWND dead = b.m_hWnd;
    a.DestroyWindow();

    // WM_DESTROY travels from the parent down, WM_NCDESTROY from the child up.
    CHECK(log == Log{"a destroy", "b destroy", "b gone", "a gone"});
    CHECK(!IsWindow(dead));
    CHECK(!CWnd::FromHandle(dead));
    CHECK(SendMessage(dead, WM_CLOSE) == 0);
    CHECK(!PostMessage(dead, WM_CLOSE));
    CHECK(b.GetClientRect().IsRectEmpty());
    CHECK(host.GetChildren().empty());
}

TEST_CASE_FIXTURE(Windows, "a window may delete itself in any handler")
{
    for (const UINT message :
         {WM_CREATE, WM_SIZE, WM_SHOWWINDOW, WM_PAINT, WM_NCPAINT, WM_NCHITTEST, WM_SETCURSOR, WM_MOUSEACTIVATE,
          WM_LBUTTONDOWN, WM_SETFOCUS, WM_KEYDOWN, WM_CHAR, WM_KILLFOCUS, WM_WINDOWPOSCHANGING, WM_ENABLE}) {
        INFO(message);
        int living = 0;
        auto* const window = new CSelfDeleting(living);
        // Set before Create, so that messages sent during creation can end the window too.
        window->m_endsAt = message;
        window->Create(nullptr, "", SHOWN_CHILD | WS_BORDER, {0, 0, 50, 50}, &host, 1);
        const std::function<void(CWnd&)> steps[] = {
            [](CWnd& each) { Click(each); },
            [](CWnd& each) { each.SetFocus(), PressKey('A'); },
            [](CWnd& each) { each.MoveWindow(5, 5, 60, 60); },
            [](CWnd& each) { each.EnableWindow(FALSE); },
        };
        for (const auto& step : steps)
            if (CWnd* const alive = host.GetDlgItem(1))
                step(*alive);
        // Zero shows both that the message did arrive and that the object was deleted exactly
        // once.
        CHECK(living == 0);
    }
}

TEST_CASE_FIXTURE(Windows, "the keys go back to the window below, not to one that is pinned above")
{
    CTestWindow pinned, closing;
    pinned.SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    host.SetForegroundWindow();
    pinned.SetForegroundWindow();
    closing.SetForegroundWindow();
    closing.ShowWindow(SW_HIDE);
    // pinned had the keys just before closing did, yet host gets them, because a topmost window is
    // passed over.
    CHECK(CWnd::GetActiveWindow() == &host);
}

TEST_CASE_FIXTURE(Windows, "the user is elsewhere while the keys go to a window beside, or this one is out of sight")
{
    a.Place(host, {0, 0, 50, 50});
    b.Place(host, {50, 0, 100, 50});
    for (const auto& [focused, isElsewhere] : {std::pair<CWnd*, bool>{&host, false}, {&a, false}, {&b, true}}) {
        focused->SetFocus();
        // Focus on the host, which contains a, doesn't count as elsewhere; focus on the sibling b
        // does.
        CHECK(IsUserElsewhere(a) == isElsewhere);
    }
    host.SetFocus();
    a.ShowWindow(SW_HIDE);
    CHECK(IsUserElsewhere(a));
}

TEST_CASE_FIXTURE(Windows, "a scroll bar shows only when needed and reports large positions")
{
    a.Place(host, {0, 0, 100, 200}, SHOWN_CHILD | WS_VSCROLL);
    // WS_VSCROLL alone takes no room, since there is nothing to scroll yet. Once the rows are set,
    // the bar takes 17 of the 100 pixels.
    CHECK(a.GetClientRect().Width() == 100);
    // The range goes far beyond 16 bits, so a position cut to that size would show up below.
    const SCROLLINFO rows{.nMax = 999'999, .nPage = 10};
    a.SetScrollInfo(SB_VERT, &rows);
    CHECK(a.GetClientRect().Width() == 83);

    std::vector<WPARAM> reports;
    const CMessageObserver observer(WM_VSCROLL, [&](const MSG& message) { reports.push_back(message.wParam); });
    Click(a, {90, 150});
    CHECK(reports == std::vector{PackScroll(SB_PAGEDOWN, 0), PackScroll(SB_ENDSCROLL, 0)});
    Drag(a, {90, 5}, {90, 290});
    // The drag ends well below the bar, so the thumb stops at the last full page, 999'999 - 9. The
    // final report closes the scrolling, which makes the position the last but one.
    CHECK(reports.end()[-2] == PackScroll(SB_THUMBPOSITION, 999'990));
}

TEST_CASE_FIXTURE(Windows, "an own caption moves, resizes and closes its window")
{
    a.Place(host, {100, 100, 300, 200}, WS_POPUP | WS_VISIBLE | WS_CAPTION | WS_SYSMENU | WS_THICKFRAME,
            WS_EX_OWNCAPTION);
    KeepPicture(host, "own-caption");
    // Points are in client coordinates, so a negative y lies in the caption. The window moves by
    // the drag's (10, 20).
    Drag(a, {50, -10}, {60, 10});
    CHECK(a.GetWindowRect() == CRect(110, 120, 310, 220));
    // This grips the left border, so only the left edge follows, from 110 to 100; the downward
    // part of the drag has no effect.
    Drag(a, {-3, 40}, {-13, 60});
    CHECK(a.GetWindowRect() == CRect(100, 120, 310, 220));
    Click(a, {a.GetClientRect().right - 8, -10});
    CHECK(!a.m_hWnd);
    CHECK(CWnd::GetActiveWindow() == &host);
}

TEST_CASE_FIXTURE(Windows, "a place kept from a larger screen comes back wholly in sight, with the desktop's title bar")
{
    const CRect screen = GetMonitors().front().workArea;
    a.Place(host, {}, WS_OVERLAPPEDWINDOW);
    const WINDOWPLACEMENT kept{SW_SHOWNORMAL, screen.Inflated(50, 50)};
    a.SetWindowPlacement(&kept);
    // An intersection equal to the window itself means that no part sticks out.
    CHECK((a.GetWindowRect() & screen) == a.GetWindowRect());
    CHECK(a.GetWindowRect().top >= screen.top + GetSystemMetrics(SM_CYCAPTION));
}

TEST_CASE_FIXTURE(Windows, "a window without the desktop's frame comes back from a screen that has gone")
{
    const CRect screen = GetMonitors().front().workArea;
    // b starts 50 pixels before the right edge of the work area, so only a quarter of its width of
    // 200 is in sight.
    const CRect inSight(100, 100, 300, 200), mostlyGone = inSight + CSize(screen.right - 150, 0);
    a.Place(host, inSight, WS_POPUP | WS_VISIBLE);
    b.Place(host, mostlyGone, WS_POPUP | WS_VISIBLE);
    FollowScreens();
    CHECK(a.GetWindowRect() == inSight);
    // b moves left just far enough for its right edge to meet the screen's, while a, already in
    // sight, stays put.
    CHECK(b.GetWindowRect() == inSight + CSize(screen.right - 300, 0));
}

TEST_CASE_FIXTURE(Windows,
                  "what lies under a pinned window is covered, and what lies beside it or under a question is not")
{
    a.Place(host, {100, 100, 300, 200}, WS_POPUP | WS_VISIBLE);
    b.Place(host, {200, 100, 400, 200}, WS_POPUP | WS_VISIBLE, WS_EX_TOPMOST);
    a.BringWindowToTop();
    // In a's client coordinates, b begins at 100. left ends exactly there and isn't covered,
    // middle reaches 10 pixels under b, and beyond lies outside a altogether.
    const CRect left(0, 0, 100, 20), middle(90, 0, 110, 20), beyond(200, 0, 220, 20);
    CHECK(IsCovered(a, middle));
    CHECK(!IsCovered(a, left));
    CHECK(!IsCovered(a, beyond));
    CHECK(!IsCovered(b, left));
    // The modal mark alone changes the answer; both windows stay where they are.
    WindowNode::Of(&b)->isModal = true;
    CHECK(!IsCovered(a, middle));
    WindowNode::Of(&b)->isModal = false;
    // The list runs from the top down, and with a before b it overrides the topmost style.
    FollowStacking({a.m_hWnd, b.m_hWnd});
    CHECK(!IsCovered(a, middle));
    FollowStacking({a.m_hWnd});  // the desktop's list contains no notices, and `b` becomes one now
    WindowNode::Of(&b)->exStyle |= WS_EX_NOACTIVATE;
    CHECK(IsCovered(a, middle));
    // Clears the stacking order so that it doesn't carry over into other cases.
    FollowStacking({});
}
