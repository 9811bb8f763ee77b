#include "platform/core/ScopeExit.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/SystemMetrics.h"
#include "platform/drawing/Theme.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/Question.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/WinApp.h"
#include "platform/windows/WindowDC.h"
#include "platform/windows/WindowPicture.h"
#include "platform/windows/internal/Focus.h"
#include "platform/windows/internal/NativeWindow.h"
#include "platform/windows/internal/Placement.h"
#include "tests/support/Testing.h"

#include <QPixmap>
#include <QScreen>
#include <QWidget>

namespace {

constexpr DWORD SHOWN_CHILD = WS_CHILD | WS_VISIBLE;
constexpr COLORREF RED = RGB(255, 0, 0), BLUE = RGB(0, 0, 255);
using Log = std::vector<CString>;

// A window that writes chosen messages into a log, which several windows share, and fills itself with one colour.
class CProbe : public CWnd {
public:
    CProbe(CString name, Log& log)
        : m_name(std::move(name))
        , m_log(log)
    {
    }

    void Place(CWnd& parent, const CRect& rect, DWORD style = SHOWN_CHILD, DWORD exStyle = 0)
    {
        REQUIRE(CreateEx(exStyle, nullptr, m_name, style, rect, &parent, 7));
    }

    std::map<UINT, CString> m_watched;
    std::map<UINT, std::function<void()>> m_actions;
    COLORREF m_color = RED;
    std::vector<CRect> m_painted;
    MSG m_last;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (m_watched.contains(message)) {
            m_log.push_back(m_name + " " + m_watched[message]);
            m_last = {m_hWnd, message, wParam, lParam};
        }
        if (m_actions.contains(message))
            return m_actions[message](), 0;
        if (message != WM_PAINT)
            return CWnd::WindowProc(message, wParam, lParam);

        CPaintDC dc(this);
        m_painted.push_back(dc.m_ps.rcPaint);
        if (m_color != CLR_NONE)
            dc.FillSolidRect(GetClientRect(), m_color);
        dc.SetBkMode(TRANSPARENT);
        dc.TextOut(0, 0, m_name);
        return 0;
    }

private:
    CString m_name;
    Log& m_log;
};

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
        return message == WM_CREATE ? -1 : DestroyWindow();
    }
    void PostNcDestroy() override { delete this; }

private:
    int& m_living;
};

struct Windows {
    Log log;
    CTestWindow host{{400, 300}};
    CProbe a{"a", log};
    CProbe b{"b", log};
};

}  // namespace

TEST_CASE_FIXTURE(Windows, "a window hears of its end before its children and is gone after them")
{
    a.Place(host, {0, 0, 100, 100});
    b.Place(a, {0, 0, 50, 50});
    a.m_watched = b.m_watched = {{WM_DESTROY, "destroy"}, {WM_NCDESTROY, "gone"}};
    const HWND dead = b.m_hWnd;
    a.DestroyWindow();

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
        CHECK(living == 0);
    }
}

TEST_CASE_FIXTURE(Windows, "a press tells when the program, not the user, has brought to its place what it hits")
{
    using Time = CSeenPicture::Time;
    a.Place(host, {0, 0, 100, 100});
    b.Place(host, a.GetWindowRect(), WS_POPUP | WS_VISIBLE);
    const auto pressAfter = [&](bool isByUser, const std::function<void()>& change) {
        const ScopedValue cause(s_isSetOffByUser, isByUser);
        change();
        Click(a);
        return CSeenPicture::s_hitCameAt != Time();
    };
    CHECK(!pressAfter(true, [&] { b.ShowWindow(SW_HIDE); }));
    b.ShowWindow(SW_SHOW);
    CHECK(pressAfter(false, [&] { b.ShowWindow(SW_HIDE); }));
    CHECK(pressAfter(false, [&] { a.MoveWindow({10, 10, 110, 110}); }));
}

TEST_CASE_FIXTURE(Windows, "invalid rectangles melt into one paint and the rest of the picture stays")
{
    a.Place(host, {10, 10, 210, 110});
    PumpMessages();
    a.m_painted.clear();
    a.m_color = BLUE;
    a.InvalidateRect({20, 30, 30, 40});
    a.InvalidateRect({100, 50, 110, 60});
    PumpMessages();

    CHECK(a.m_painted == std::vector<CRect>{{20, 30, 110, 60}});
    CHECK(GetShownColor(host, {35, 45}) == BLUE);
    CHECK(GetShownColor(host, {70, 55}) == RED);
}

TEST_CASE_FIXTURE(Windows, "a window that its child hides is painted when the child makes room")
{
    const CRgn corner(CRect(0, 0, 10, 10));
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
        CHECK(a.m_painted.empty());
        makeRoom();
        PumpMessages();
        CHECK(a.m_painted.size() == 1);
        CHECK(GetShownColor(host, {50, 50}) == RED);
        a.DestroyWindow();
        b.DestroyWindow();
    }
}

TEST_CASE_FIXTURE(Windows, "a window keeps its frame around a child that is larger")
{
    a.Place(host, {0, 0, 100, 100}, SHOWN_CHILD | WS_BORDER);
    PumpMessages();
    const COLORREF frame = GetShownColor(host, {50, 0});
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
    CHECK(invalid == CRect(0, 50, 100, 100));
    CHECK(GetShownColor(a, {55, 35}) == BLUE);
    CHECK(GetShownColor(a, {55, 45}) == RED);
}

TEST_CASE_FIXTURE(Windows, "siblings show and are hit in their z-order, and through a transparent one")
{
    a.Place(host, {0, 0, 100, 100});
    b.m_color = BLUE;
    b.Place(host, {50, 50, 150, 150});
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
    CHECK(picture.GetSize() == CSize(450, 300));
    CHECK(picture.GetPixel({390, 140}) == RED);
    CHECK(picture.GetPixel({5, 5}) == Theme::ForStyle(ThemeStyle::White).panel);
    ApplyTheme(Theme::ForStyle(ThemeStyle::Black));
}

TEST_CASE_FIXTURE(Windows,
                  "a window that comes up by itself leaves the cursor alone, and takes no press for half a second")
{
    b.Place(host, {0, 0, 10, 10});
    b.SetFocus();
    a.Place(host, {0, 0, 100, 100}, WS_POPUP);
    a.m_watched = {{WM_LBUTTONDOWN, "pressed"}};
    {
        const ScopedValue byItself(s_isSetOffByUser, false);
        a.ShowWindow(SW_SHOW);
        a.SetForegroundWindow();
    }
    const auto shown = std::chrono::steady_clock::now();
    for (const int wait : {200, 700}) {
        CHECK(b.HasFocus());
        CHECK(log.empty());
        const CSeenPicture picture(shown, shown + std::chrono::milliseconds(wait));
        Click(a, {20, 20});
    }
    CHECK(log == Log{"a pressed"});
}

TEST_CASE_FIXTURE(Windows, "only code moves the focus, and keys follow it")
{
    a.Place(host, {0, 0, 100, 100});
    b.Place(host, {100, 0, 200, 100});
    a.SetFocus();
    a.m_watched = b.m_watched = {{WM_SETFOCUS, "gets"}, {WM_KILLFOCUS, "loses"}, {WM_CHAR, "char"}};
    Click(b);
    CHECK(a.HasFocus());

    b.SetFocus();
    TypeText("A台");
    CHECK(log == Log{"a loses", "b gets", "b char", "b char"});
    CHECK(b.m_last.wParam == U'台');
}

TEST_CASE_FIXTURE(Windows, "a key taken by a hook gives no character")
{
    a.Place(host, {0, 0, 100, 100});
    a.SetFocus();
    a.m_watched = {{WM_KEYDOWN, "key"}, {WM_CHAR, "char"}};
    const CMessageHook hook([](MSG& message) { return message.message == WM_KEYDOWN && message.wParam == 'X'; });
    TypeText("xy");
    CHECK(log == Log{"a key", "a char"});
    CHECK(a.m_last.wParam == 'y');
}

TEST_CASE_FIXTURE(Windows, "the capture gets the mouse everywhere, until its window hides")
{
    a.Place(host, {100, 100, 200, 200});
    a.m_watched = {{WM_MOUSEMOVE, "move"}, {WM_CAPTURECHANGED, "lost"}, {WM_MOUSELEAVE, "left"}};
    a.SetCapture();
    a.TrackMouseEvent();
    MoveMouse(host, {10, 20});
    CHECK(UnpackPoint(a.m_last.lParam) == CPoint(-90, -80));

    a.ShowWindow(SW_HIDE);
    MoveMouse(host, {11, 20});
    MoveMouse(host, {12, 20});
    CHECK(log == Log{"a move", "a lost", "a left"});
}

TEST_CASE_FIXTURE(Windows, "the second half of a double click never goes to another window")
{
    b.Place(host, {0, 0, 100, 100});
    a.Place(host, {0, 0, 100, 100});
    b.m_watched = {{WM_LBUTTONDOWN, "pressed"}, {WM_LBUTTONDBLCLK, "pressed"}};
    SUBCASE("that comes up under it")
    {
        b.ShowWindow(SW_HIDE);
        b.SetWindowPos(&CWnd::wndTop, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
        a.m_actions[WM_LBUTTONDOWN] = [&] { b.ShowWindow(SW_SHOW); };
    }
    SUBCASE("that the first half has uncovered")
    {
        a.SetWindowPos(&CWnd::wndTop, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
        a.m_actions[WM_LBUTTONDOWN] = [&] { a.ShowWindow(SW_HIDE); };
    }
    DoubleClick(a, {50, 50});
    CHECK(log.empty());
    Click(b, {50, 50});
    CHECK(log == Log{"b pressed"});
}

TEST_CASE_FIXTURE(Windows, "a double click says once that it was not taken, whichever of its halves that was")
{
    static int s_told;
    s_told = 0;
    const ScopedValue tell(
        s_tellOfMissedPress, +[](CWnd&) { ++s_told; });
    a.Place(host, {0, 0, 100, 100});
    const auto moveByItself = [&] {
        const ScopedValue cause(s_isSetOffByUser, false);
        a.MoveWindow({1, 1, 101, 101});
    };
    SUBCASE("the first")
    {
        moveByItself();
    }
    SUBCASE("the second")
    {
        a.m_actions[WM_LBUTTONDOWN] = moveByItself;
    }
    const auto now = std::chrono::steady_clock::now();
    const CSeenPicture seen(now, now);
    DoubleClick(a, {50, 50});
    CHECK(s_told == 1);
}

TEST_CASE_FIXTURE(Windows, "a dialog in a dialog blocks its owners and gives the focus back")
{
    CProbe field("field", log);
    field.Place(host, {0, 0, 50, 50});
    field.SetFocus();
    field.m_watched = {{WM_LBUTTONDOWN, "pressed"}};
    a.Place(host, {100, 100, 300, 200}, WS_POPUP | WS_CAPTION);
    b.Place(a, {150, 150, 250, 190}, WS_POPUP | WS_CAPTION);

    WhenModal([&](CWnd&) {
        WhenModal([&](CWnd& inner) {
            Click(field);
            a.EndModalLoop(1);  // takes effect only when the loop of `inner` has ended
            inner.DestroyWindow();
        });
        CHECK(b.RunModalLoop() == -1);
    });
    CHECK(a.RunModalLoop() == 1);
    CHECK(log.empty());
    CHECK(field.HasFocus());
    Click(field);
    CHECK(log == Log{"field pressed"});
}

TEST_CASE_FIXTURE(Windows, "of two dialogs only the later one can be answered, since its end is waited for")
{
    a.Place(host, {100, 100, 300, 200}, WS_POPUP | WS_CAPTION);
    b.Place(host, {250, 150, 450, 190}, WS_POPUP | WS_CAPTION);
    a.m_watched = {{WM_LBUTTONDOWN, "pressed"}};
    WhenModal([&](CWnd& earlier) {
        WhenModal([&](CWnd& later) {
            Click(a);
            CHECK(log.empty());
            CHECK(CWnd::WindowFromPoint({270, 170}) == &b);
            b.m_watched = {{WM_KEYDOWN, "key"}};
            FollowDesktopActivation(WindowNode::Of(&a));  // the user chooses window `a` with Alt+Tab
            PressKey('Y');
            CHECK(log.empty());
            b.ShowWindow(SW_MINIMIZE);
            PressKey('Y');
            CHECK(log.empty());
            Click(a);
            CHECK_FALSE(b.IsIconic());
            later.EndModalLoop(2);
        });
        CHECK(b.RunModalLoop() == 2);
        Click(a);
        CHECK(log == Log{"a pressed"});
        earlier.EndModalLoop(1);
    });
    CHECK(a.RunModalLoop() == 1);
    CHECK(host.IsWindowEnabled());
}

TEST_CASE_FIXTURE(
    Windows, "a press on a window that waits for a question gives that the keys, but not those typed on for the window")
{
    using namespace std::chrono_literals;
    a.Place(host, {100, 100, 300, 200}, WS_POPUP | WS_CAPTION);
    a.m_watched = {{WM_KEYDOWN, "key"}};
    const ScopedValue byItself(s_isSetOffByUser, false);
    const auto countKeys = [&] {
        log.clear();
        PressKey(VK_RETURN);
        return log.size();
    };
    WhenModal([&](CWnd& question) {
        for (const bool isMinimized : {false, true}) {
            if (isMinimized) {
                question.ShowWindow(SW_MINIMIZE);
                CHECK(countKeys() == 0);
            }
            Click(host, {10, 10});
            CHECK_FALSE(question.IsIconic());
            const auto pressed = std::chrono::steady_clock::now();
            for (const auto& [after, keys] : {std::pair(200ms, 0), {600ms, 0}, {1200ms, 1}}) {
                const CSeenPicture picture(pressed + after, pressed + after);
                CHECK(countKeys() == keys);
            }
        }
        question.EndModalLoop(1);
    });
    CHECK(a.RunModalLoop() == 1);
}

TEST_CASE_FIXTURE(Windows, "a question that is called for by another window comes up and leaves the keys there")
{
    a.Place(host, {100, 100, 300, 200}, WS_POPUP | WS_CAPTION);
    CTestWindow other;
    WhenModal([&](CWnd& question) {
        for (const int command : {SW_SHOW, SW_MINIMIZE}) {
            question.ShowWindow(command);
            other.SetForegroundWindow();
            AskForAnswer(question);
            CHECK(CWnd::GetActiveWindow() == &other);
            CHECK(CWnd::WindowFromPoint({250, 150}) == &question);
        }
        question.EndModalLoop(1);
    });
    CHECK(a.RunModalLoop() == 1);
}

TEST_CASE_FIXTURE(Windows, "a question comes up with the window that it is about")
{
    a.Place(host, {200, 100, 300, 200}, WS_POPUP | WS_CAPTION);
    CTestWindow other;
    WhenModal([&](CWnd& question) {
        other.BringWindowToTop();
        CHECK(CWnd::WindowFromPoint({10, 10}) == &other);
        question.SetForegroundWindow();
        CHECK(CWnd::WindowFromPoint({10, 10}) == &host);
        CHECK(CWnd::WindowFromPoint({250, 150}) == &question);
        question.EndModalLoop(1);
    });
    CHECK(a.RunModalLoop() == 1);
}

TEST_CASE_FIXTURE(Windows, "a question leaves below what else belongs to the hidden owner of its window")
{
    CProbe manager("manager", log), sibling("sibling", log);
    manager.Create(nullptr, "", WS_POPUP, {}, nullptr, 0);
    a.Place(manager, {0, 0, 100, 100}, WS_POPUP | WS_VISIBLE);
    sibling.Place(manager, {100, 0, 200, 100}, WS_POPUP | WS_VISIBLE);
    host.BringWindowToTop();
    b.Place(a, {0, 0, 100, 100}, WS_POPUP | WS_CAPTION);
    WhenModal([&](CWnd& question) {
        question.SetForegroundWindow();
        CHECK(CWnd::WindowFromPoint({150, 50}) == &host);
        question.EndModalLoop(1);
    });
    CHECK(b.RunModalLoop() == 1);
}

TEST_CASE_FIXTURE(Windows, "the keys go back to the window below, not to one that is pinned above")
{
    CTestWindow pinned, closing;
    pinned.SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    host.SetForegroundWindow();
    pinned.SetForegroundWindow();
    closing.SetForegroundWindow();
    closing.ShowWindow(SW_HIDE);
    CHECK(CWnd::GetActiveWindow() == &host);
}

TEST_CASE_FIXTURE(Windows, "a scroll bar shows only when needed and reports large positions")
{
    a.Place(host, {0, 0, 100, 200}, SHOWN_CHILD | WS_VSCROLL);
    CHECK(a.GetClientRect().Width() == 100);
    const SCROLLINFO rows{.nMax = 999'999, .nPage = 10};
    a.SetScrollInfo(SB_VERT, &rows);
    CHECK(a.GetClientRect().Width() == 83);

    std::vector<WPARAM> reports;
    const CMessageObserver observer(WM_VSCROLL, [&](const MSG& message) { reports.push_back(message.wParam); });
    Click(a, {90, 150});
    CHECK(reports == std::vector{PackScroll(SB_PAGEDOWN, 0), PackScroll(SB_ENDSCROLL, 0)});
    Drag(a, {90, 5}, {90, 290});
    CHECK(reports.end()[-2] == PackScroll(SB_THUMBPOSITION, 999'990));
}

TEST_CASE_FIXTURE(Windows, "a dialog that comes while a scroll bar is dragged can be answered")
{
    a.Place(host, {0, 0, 100, 200}, SHOWN_CHILD | WS_VSCROLL);
    const SCROLLINFO rows{.nMax = 99, .nPage = 10};
    a.SetScrollInfo(SB_VERT, &rows);
    b.Place(host, {200, 100, 300, 200}, WS_POPUP | WS_CAPTION);
    b.m_watched = {{WM_LBUTTONDOWN, "pressed"}, {WM_KEYDOWN, "key"}};
    WhenModal([&](CWnd&) {
        WhenModal([&](CWnd& dialog) {
            ReleaseMouse(a, {90, 60});
            Click(b);
            b.SetFocus();
            PressKey(VK_RETURN);
            dialog.EndModalLoop(1);
        });
        CHECK(b.RunModalLoop() == 1);
    });
    PressMouse(a, {90, 5});
    CHECK(log == Log{"b pressed", "b key"});
}

TEST_CASE_FIXTURE(Windows, "an own caption moves, resizes and closes its window")
{
    a.Place(host, {100, 100, 300, 200}, WS_POPUP | WS_VISIBLE | WS_CAPTION | WS_SYSMENU | WS_THICKFRAME,
            WS_EX_OWNCAPTION);
    KeepPicture(host, "own-caption");
    Drag(a, {50, -10}, {60, 10});
    CHECK(a.GetWindowRect() == CRect(110, 120, 310, 220));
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
    CHECK((a.GetWindowRect() & screen) == a.GetWindowRect());
    CHECK(a.GetWindowRect().top >= screen.top + GetSystemMetrics(SM_CYCAPTION));
}

// Skipped in normal runs: needs a screen with a window manager, and a process of its own.
TEST_CASE("on a desktop: a window fills the screen, and comes back to its size before" * doctest::skip())
{
    using namespace std::chrono_literals;
    StartPlatform(Display::Desktop);
    const CRect normal(100, 100, 900, 700);
    CTestWindow window;
    window.MoveWindow(normal);
    const auto paintFor = [&](std::chrono::milliseconds time) {
        RunLoopUntil([&] { return window.Invalidate(), false; }, time);
    };
    for (const int command : {SW_MAXIMIZE, SW_RESTORE}) {
        window.ShowWindow(command);
        paintFor(1s);
        const CRect before = window.GetWindowRect();
        for (const auto pause : {0ms, 5ms, 10ms, 15ms, 20ms, 30ms, 50ms, 80ms, 120ms, 200ms}) {
            for (const bool fills : {true, false, true}) {
                window.SetFullScreen(fills);
                paintFor(pause);
            }
            paintFor(500ms);
            CHECK(window.GetWindowRect() == GetMonitors().front().bounds);
            window.SetFullScreen(false);
            paintFor(500ms);
            CHECK(window.GetWindowRect() == before);
            CHECK(window.IsZoomed() == (command == SW_MAXIMIZE));
        }
    }
    CHECK(window.GetWindowRect() == normal);
}

TEST_CASE("what is typed into a page is composed, but not into a menu over it or a form on it")
{
    CTestWindow page;
    const auto composes = [&] {
        const NodePtr node = WindowNode::Find(page.GetSafeHwnd());
        return node->native && node->native->testAttribute(Qt::WA_InputMethodEnabled);
    };
    page.SetInputCaret({});
    CWnd view, form, price;
    view.Create(nullptr, "", SHOWN_CHILD, {0, 0, 100, 50}, &page, 1);
    form.CreateEx(WS_EX_CONTROLPARENT, nullptr, "", SHOWN_CHILD, {0, 50, 100, 100}, &page, 2);
    price.Create(nullptr, "", SHOWN_CHILD, {0, 0, 50, 20}, &form, 3);
    view.SetFocus();
    CHECK(PumpUntil(composes));
    CWnd menu;
    menu.CreateEx(0, nullptr, "", WS_POPUP, {0, 0, 50, 50}, nullptr, 0);
    menu.SetCapture();
    CHECK(PumpUntil([&] { return !composes(); }));
    ReleaseCapture();
    CHECK(PumpUntil(composes));
    price.SetFocus();
    CHECK(PumpUntil([&] { return !composes(); }));
}

TEST_CASE("on a desktop: what stays on top shows over a window that fills the screen" * doctest::skip())
{
    StartPlatform(Display::Desktop);
    Log log;
    CTestWindow manager, page;
    manager.ShowWindow(SW_HIDE);
    CProbe pinned("pinned", log);
    pinned.Place(manager, {300, 300, 600, 500}, WS_POPUP | WS_VISIBLE, WS_EX_TOPMOST);
    const auto isSeen = [&] {
        RunLoopUntil([] { return false; }, std::chrono::seconds(1));
        return QWidget().screen()->grabWindow(0, 500, 400, 1, 1).toImage().pixel(0, 0) == 0xFFFF0000;
    };
    page.SetFocus();
    page.SetFullScreen(true);
    CHECK(isSeen());
    page.ShowWindow(SW_MINIMIZE);
    CHECK(isSeen());
    page.ShowWindow(SW_RESTORE);
    CHECK(isSeen());
    page.SetFullScreen(false);
    CHECK(isSeen());
    page.ShowWindow(SW_MINIMIZE);
    CHECK(isSeen());
}

TEST_CASE_FIXTURE(Windows,
                  "what lies under a pinned window is covered, and what lies beside it or under a question is not")
{
    a.Place(host, {100, 100, 300, 200}, WS_POPUP | WS_VISIBLE);
    b.Place(host, {200, 100, 400, 200}, WS_POPUP | WS_VISIBLE, WS_EX_TOPMOST);
    a.BringWindowToTop();
    const CRect left(0, 0, 100, 20), middle(90, 0, 110, 20), beyond(200, 0, 220, 20);
    CHECK(IsCovered(a, middle));
    CHECK(!IsCovered(a, left));
    CHECK(!IsCovered(a, beyond));
    CHECK(!IsCovered(b, left));
    WindowNode::Of(&b)->isModal = true;
    CHECK(!IsCovered(a, middle));
    WindowNode::Of(&b)->isModal = false;
    FollowStacking({a.m_hWnd, b.m_hWnd});
    CHECK(!IsCovered(a, middle));
    FollowStacking({a.m_hWnd});  // the desktop's list contains no notices, and `b` becomes one now
    WindowNode::Of(&b)->exStyle |= WS_EX_NOACTIVATE;
    CHECK(IsCovered(a, middle));
    FollowStacking({});
}

TEST_CASE("on a desktop: a window that lies in sight takes the first press, whichever we believe on top"
          * doctest::skip())
{
    using namespace std::chrono_literals;
    StartPlatform(Display::Desktop);
    Log log;
    CTestWindow manager;
    manager.ShowWindow(SW_HIDE);
    CProbe a("a", log), b("b", log);
    for (CProbe* const probe : {&a, &b}) {
        probe->Place(manager, {300, 300, 600, 500}, WS_POPUP | WS_VISIBLE);
        probe->m_watched = {{WM_LBUTTONDOWN, "pressed"}};
    }
    const auto pressAfter = [&](std::chrono::milliseconds wait, const CWnd& window) {
        RunLoopUntil([] { return false; }, wait);
        const auto now = std::chrono::steady_clock::now();
        const CSeenPicture picture(now, now);
        Click(window);
    };
    const auto desktopWindow = [](const CWnd& window) { return WindowNode::Of(&window)->native.get(); };
    pressAfter(1s, b);
    desktopWindow(b)->lower();
    RunLoopUntil([] { return false; }, 1s);
    desktopWindow(a)->activateWindow();  // desktops activate a window just before they hand on a press
    pressAfter(200ms, a);
    CHECK(log == Log{"b pressed", "a pressed"});

    const auto toOtherWorkspace = fmt::format("xdotool set_desktop_for_window {} 1", desktopWindow(b)->winId());
    REQUIRE(std::system(toOtherWorkspace.c_str()) == 0);
    RunLoopUntil([] { return false; }, 1s);
    desktopWindow(a)->lower();
    RunLoopUntil([] { return false; }, 1s);
    desktopWindow(a)->activateWindow();
    pressAfter(200ms, a);
    CHECK(log.size() == 3);
}

TEST_CASE("on a desktop: a press on a tip that it closes goes with its release to what lies below" * doctest::skip())
{
    StartPlatform(Display::Desktop);
    Log log;
    CTestWindow host;
    CProbe below("below", log);
    below.Place(host, host.GetClientRect());
    below.m_watched = {{WM_LBUTTONDOWN, "pressed"}, {WM_LBUTTONUP, "released"}};
    CWnd tip;
    const CRect place(below.GetWindowRect().CenterPoint(), CSize(80, 40));
    tip.CreateEx(WS_EX_NOACTIVATE | WS_EX_TOOLWINDOW | WS_EX_TRANSPARENT, nullptr, "", WS_POPUP | WS_VISIBLE, place,
                 &host, 0);
    const CMessageHook closing([&](MSG& message) {
        if (message.message == WM_LBUTTONDOWN)
            tip.DestroyWindow();
        return false;
    });
    const auto wait = [] { RunLoopUntil([] { return false; }, std::chrono::seconds(1)); };
    wait();
    const CPoint at = place.CenterPoint();
    REQUIRE(std::system(fmt::format("xdotool mousemove {} {} mousedown 1", at.x, at.y).c_str()) == 0);
    wait();
    CHECK_FALSE(tip.GetSafeHwnd());
    REQUIRE(std::system("xdotool mouseup 1") == 0);
    wait();
    CHECK(Join(log, ", ") == "below pressed, below released");
}
