/*
 * Checks painting through its visible results: which rectangles a window was asked to paint, and
 * which colours then show. The cases place the fixture's windows a and b in host or in each other,
 * change something, and let PumpMessages deliver the pending paints. m_painted is cleared after
 * the set-up where only later paints should count. Colours are read from the finished picture, so
 * they also reveal pixels that were kept, moved or covered.
 */
#include "platform/drawing/Rgn.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WinApp.h"
#include "platform/windows/WindowPicture.h"
#include "platform/windows/WndTesting.h"

TEST_CASE_FIXTURE(Windows, "invalid rectangles melt into one paint and the rest of the picture stays")
{
    a.Place(host, {10, 10, 210, 110});
    PumpMessages();
    a.m_painted.clear();
    a.m_color = BLUE;
    a.InvalidateRect({20, 30, 30, 40});
    a.InvalidateRect({100, 50, 110, 60});
    PumpMessages();

    // The reported rectangle is the box around both patches, from the smallest left and top to the
    // largest right and bottom.
    CHECK(a.m_painted == std::vector<CRect>{{20, 30, 110, 60}});
    CHECK(GetShownColor(host, {35, 45}) == BLUE);
    // In a's coordinates this is (60, 45), inside the box but in neither patch, so it must keep
    // the old red.
    CHECK(GetShownColor(host, {70, 55}) == RED);
}

TEST_CASE_FIXTURE(Windows, "a window that its child hides is painted when the child makes room")
{
    const CRgn corner(CRect(0, 0, 10, 10));
    // Each way leaves (50, 50) uncovered, which is the point checked below.
    const std::function<void()> ways[] = {
        [&] { b.ShowWindow(SW_HIDE); },       [&] { b.DestroyWindow(); },
        [&] { b.MoveWindow(0, 0, 100, 20); }, [&] { b.SetParent(&host), b.MoveWindow(100, 0, 100, 100); },
        [&] { b.SetWindowRgn(&corner); },
    };
    for (const auto& makeRoom : ways) {
        a.Place(host, {0, 0, 100, 100});
        b.Place(a, {0, 0, 100, 100});
        b.m_color = CLR_NONE;
        a.m_painted.clear();
        PumpMessages();
        // b covers a completely, so a has nothing to paint even though b itself fills no
        // background.
        CHECK(a.m_painted.empty());
        makeRoom();
        PumpMessages();
        CHECK(a.m_painted.size() == 1);
        CHECK(GetShownColor(host, {50, 50}) == RED);
        a.DestroyWindow();
        // One of the ways moves b to host, where it doesn't end with a, so it is destroyed
        // separately before the next round.
        b.DestroyWindow();
    }
}

TEST_CASE_FIXTURE(Windows, "a window keeps its frame around a child that is larger")
{
    a.Place(host, {0, 0, 100, 100}, SHOWN_CHILD | WS_BORDER);
    PumpMessages();
    const COLORREF frame = GetShownColor(host, {50, 0});
    // Without a frame colour that differs from the page, the final comparison would prove nothing.
    REQUIRE(frame != GetTheme().page);
    b.Place(a, {-10, -10, 200, 200});
    a.Invalidate();
    PumpMessages();
    CHECK(GetShownColor(host, {50, 0}) == frame);
}

TEST_CASE_FIXTURE(Windows, "painting waits while redrawing is off")
{
    a.Place(host, {0, 0, 100, 100});
    a.SetRedraw(FALSE);
    PumpMessages();
    CHECK(a.m_painted.empty());
    a.SetRedraw(TRUE);
    PumpMessages();
    CHECK(a.m_painted.size() == 1);
}

TEST_CASE_FIXTURE(Windows, "scrolling moves the pixels and what was invalid")
{
    a.Place(host, {0, 0, 100, 100});
    PumpMessages();
    CClientDC(&a).FillSolidRect({50, 50, 60, 60}, BLUE);
    a.InvalidateRect({0, 70, 100, 75});
    a.ScrollWindow(0, -20);

    CRect invalid;
    a.GetUpdateRect(&invalid);
    // The invalid rows 70 to 75 moved to 50 to 55 and the scroll bared 80 to 100; the box spans
    // both.
    CHECK(invalid == CRect(0, 50, 100, 100));
    // The blue square was drawn straight to the window at rows 50 to 60, and no paint would bring
    // it back, so blue at row 35 proves that pixels moved.
    CHECK(GetShownColor(a, {55, 35}) == BLUE);
    CHECK(GetShownColor(a, {55, 45}) == RED);
}

TEST_CASE_FIXTURE(Windows, "siblings show and are hit in their z-order, and through a transparent one")
{
    a.Place(host, {0, 0, 100, 100});
    b.m_color = BLUE;
    b.Place(host, {50, 50, 150, 150});
    // The windows overlap from 50 to 100, and a, placed first, stays in front.
    CHECK(GetShownColor(host, {75, 75}) == RED);
    CHECK(!ShowsText(host, "b"));

    b.BringWindowToTop();
    CHECK(GetShownColor(host, {75, 75}) == BLUE);
    CHECK(CWnd::WindowFromPoint({75, 75}) == &b);
    CHECK(FindPaintedText(host, "b")->rect.TopLeft() == CPoint(50, 50));

    b.m_color = CLR_NONE;
    b.DestroyWindow();
    b.Place(host, {50, 50, 150, 150}, SHOWN_CHILD, WS_EX_TRANSPARENT);
    b.BringWindowToTop();
    CHECK(GetShownColor(host, {75, 75}) == RED);
}

TEST_CASE_FIXTURE(Windows, "a picture holds the popups and takes a new theme")
{
    a.Place(host, {380, 100, 450, 150}, WS_POPUP | WS_VISIBLE, WS_EX_NOACTIVATE);
    CHECK(CWnd::GetActiveWindow() == &host);
    ApplyTheme(Theme::ForStyle(ThemeStyle::White));
    const CBitmap picture = TakeWindowPicture(host);
    // The popup reaches to x 450, beyond the host's right edge, and the picture widens to hold it.
    CHECK(picture.GetSize() == CSize(450, 300));
    CHECK(picture.GetPixel({390, 140}) == RED);
    CHECK(picture.GetPixel({5, 5}) == Theme::ForStyle(ThemeStyle::White).panel);
    // The theme is shared, so the case doesn't leave White behind for those that follow.
    ApplyTheme(Theme::ForStyle(ThemeStyle::Black));
}
