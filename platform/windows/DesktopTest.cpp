// Skipped in normal runs: these need a screen with a window manager, and a process of their own.
#include "platform/windows/MessageLoop.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/WinApp.h"
#include "platform/windows/WndTesting.h"
#include "platform/windows/internal/NativeWindow.h"

#include <QPixmap>
#include <QScreen>

TEST_CASE("on a desktop: a window fills the screen, and comes back to its size before" * doctest::skip())
{
    using namespace std::chrono_literals;
    StartPlatform(DisplayKind::Desktop);
    const CRect normal(100, 100, 900, 700);
    CTestWindow window;
    window.MoveWindow(normal);
    // The condition repaints the window and then yields false, so the loop runs for the whole time
    // with painting to do.
    const auto paintFor = [&](std::chrono::milliseconds time) {
        RunLoopUntil([&] { return window.Invalidate(), false; }, time);
    };
    for (const int command : {SW_MAXIMIZE, SW_RESTORE}) {
        window.ShowWindow(command);
        paintFor(1s);
        const CRect before = window.GetWindowRect();
        // The different pauses let the next change arrive at different moments after the last one,
        // from at once to 200 ms later.
        for (const auto pause : {0ms, 5ms, 10ms, 15ms, 20ms, 30ms, 50ms, 80ms, 120ms, 200ms}) {
            // The last value is true, so the window must end up filling the screen, even if the
            // changes before it were still under way.
            for (const bool fills : {true, false, true}) {
                window.SetFullScreen(fills);
                paintFor(pause);
            }
            paintFor(500ms);
            CHECK(window.GetWindowRect() == GetMonitors().front().bounds);
            window.SetFullScreen(false);
            paintFor(500ms);
            // `before` was measured after the command: in the first pass it is the maximized
            // rectangle, not `normal`.
            CHECK(window.GetWindowRect() == before);
            CHECK(window.IsZoomed() == (command == SW_MAXIMIZE));
        }
    }
    // The last command was SW_RESTORE, so the place from before maximizing must be back.
    CHECK(window.GetWindowRect() == normal);
}

TEST_CASE("on a desktop: what stays on top shows over a window that fills the screen" * doctest::skip())
{
    StartPlatform(DisplayKind::Desktop);
    Log log;
    CTestWindow manager, page;
    manager.ShowWindow(SW_HIDE);
    CProbe pinned("pinned", log);
    // Placed with the hidden manager and not with `page`, so it has to stay on top without being a
    // window of the page.
    pinned.Place(manager, {300, 300, 600, 500}, WS_POPUP | WS_VISIBLE, WS_EX_TOPMOST);
    const auto isSeen = [&] {
        RunLoopUntil([] { return false; }, std::chrono::seconds(1));
        // Grabs one pixel of the whole screen, not of a window, so anything that covers the probe
        // changes the result. The point (500, 400) lies within the probe, and the expected value
        // is opaque red.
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

TEST_CASE("on a desktop: a window that is only raised comes in sight, and leaves the keys where they are"
          * doctest::skip())
{
    StartPlatform(DisplayKind::Desktop);
    Log log;
    CTestWindow page;
    const auto wait = [] { RunLoopUntil([] { return false; }, std::chrono::seconds(1)); };
    // WS_OVERLAPPED is 0, so the second pass tests windows that have WS_VISIBLE alone.
    for (const DWORD style : {WS_POPUP, WS_OVERLAPPED}) {
        CAPTURE(style);
        CProbe raised("raised", log), typedInto("typed into", log);
        raised.Place(page, {300, 300, 600, 500}, style | WS_VISIBLE);
        // Overlaps the other window from x = 350 to 600. The pixel at x = 500 lies in both, so its
        // colour tells which is on top: blue for this one, red for `raised`.
        typedInto.Place(page, {350, 300, 650, 500}, style | WS_VISIBLE);
        typedInto.m_color = BLUE;
        wait();
        typedInto.SetForegroundWindow();
        wait();
        // In the first pass the window has to rise; in the second it is on top already, and the
        // same call must still leave the other one active.
        for (const char* const place : {"below the other", "above it already"}) {
            CAPTURE(place);
            // The zeros are ignored because of SWP_NOMOVE and SWP_NOSIZE. SWP_NOACTIVATE asks that
            // the keys stay with `typedInto`.
            raised.SetWindowPos(&CWnd::wndTop, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
            wait();
            CHECK(QWidget().screen()->grabWindow(0, 500, 400, 1, 1).toImage().pixel(0, 0) == 0xFFFF0000);
            CHECK(CWnd::GetActiveWindow() == &typedInto);
        }
    }
}

TEST_CASE(
    "on a desktop: a question shows over a pinned window that is pressed, and has the keys when its owner comes back"
    * doctest::skip())
{
    StartPlatform(DisplayKind::Desktop);
    Log log;
    CTestWindow asking, manager;
    manager.ShowWindow(SW_HIDE);
    CProbe pinned("pinned", log), question("question", log);
    pinned.Place(manager, {300, 300, 600, 500}, WS_POPUP | WS_VISIBLE);
    pinned.m_color = BLUE;
    question.m_watched = {{WM_KEYDOWN, "key"}};
    const auto wait = [] { RunLoopUntil([] { return false; }, std::chrono::seconds(1)); };
    const auto isQuestionSeen = [&] {
        wait();
        return QWidget().screen()->grabWindow(0, 500, 400, 1, 1).toImage().pixel(0, 0) == 0xFFFF0000;
    };
    // REQUIRE ends the test if xdotool is missing or fails, as the checks after it would mean
    // nothing.
    const auto run = [](const std::string& command) { REQUIRE(std::system(("xdotool " + command).c_str()) == 0); };
    wait();
    question.Place(asking, {400, 350, 700, 450}, WS_POPUP);
    // Queued before RunModalLoop blocks, so these steps run while the question is open. The
    // references stay valid, since the loop returns before the variables go.
    PostCall(question.m_hWnd, [&] {
        wait();
        pinned.SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
        CHECK(isQuestionSeen());
        // The point (310, 480) lies in the pinned window, but left of the question, which begins
        // at x = 400, and below its end at y = 450.
        run("mousemove 310 480 click 1");
        CHECK(isQuestionSeen());
        CHECK(CWnd::GetActiveWindow() == &pinned);

        const auto owner = std::to_string(WindowNode::Of(&asking)->native->winId());
        // Goes through the window manager, as a user would, and activates the owner rather than
        // the question. The key below must reach the question all the same.
        run("windowminimize " + owner);
        wait();
        run("windowactivate " + owner);
        CHECK(isQuestionSeen());
        run("key a");
        wait();
        // Compares the whole log, so the key must have arrived exactly once.
        CHECK(log == Log{"question key"});
        // Lets RunModalLoop below return; without it the test would not end.
        question.EndModalLoop(1);
    });
    question.RunModalLoop();
}

TEST_CASE("on a desktop: a window that lies in sight takes the first press, whichever we believe on top"
          * doctest::skip())
{
    using namespace std::chrono_literals;
    StartPlatform(DisplayKind::Desktop);
    Log log;
    CTestWindow manager;
    manager.ShowWindow(SW_HIDE);
    CProbe a("a", log), b("b", log);
    // Both probes have the same rectangle, so only their order decides which one is in sight. `b`
    // is placed last.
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
    // Changes the order on the desktop directly through Qt, not through SetWindowPos, so that `a`
    // comes in sight.
    desktopWindow(b)->lower();
    RunLoopUntil([] { return false; }, 1s);
    desktopWindow(a)->activateWindow();  // desktops activate a window just before they hand on a press
    pressAfter(200ms, a);
    CHECK(log == Log{"b pressed", "a pressed"});

    // xdotool counts workspaces from 0, so 1 is the second. There `b` no longer covers `a`, even
    // when `a` is lowered beneath it.
    const auto toOtherWorkspace = fmt::format("xdotool set_desktop_for_window {} 1", desktopWindow(b)->winId());
    REQUIRE(std::system(toOtherWorkspace.c_str()) == 0);
    RunLoopUntil([] { return false; }, 1s);
    desktopWindow(a)->lower();
    RunLoopUntil([] { return false; }, 1s);
    desktopWindow(a)->activateWindow();
    pressAfter(200ms, a);
    // The third entry shows that this press got through too.
    CHECK(log.size() == 3);
}

TEST_CASE("on a desktop: the pointer counts as moved before a busy program has handled the move" * doctest::skip())
{
    StartPlatform(DisplayKind::Desktop);
    const CTestWindow window;
    REQUIRE(std::system("xdotool mousemove 300 300") == 0);
    RunLoopUntil([] { return false; }, std::chrono::seconds(1));
    // Made after a second of handling messages, so that the move to (300, 300) is over and both of
    // its places start from there.
    const CRestingPointer pointer;
    CHECK(pointer.IsResting());
    REQUIRE(std::system("xdotool mousemove 400 300") == 0);
    // No loop has run since the move, so the handled place is still the old one. Only
    // GetCursorPosNow can show the 100 pixels, far more than the 4 that are allowed.
    CHECK_FALSE(pointer.IsResting());
}

TEST_CASE("on a desktop: a press on a tip that it closes goes with its release to what lies below" * doctest::skip())
{
    StartPlatform(DisplayKind::Desktop);
    Log log;
    CTestWindow host;
    CProbe below("below", log);
    below.Place(host, host.GetClientRect());
    below.m_watched = {{WM_LBUTTONDOWN, "pressed"}, {WM_LBUTTONUP, "released"}};
    CWnd tip;
    // The tip's top left corner is the centre of `below`, so the press at the tip's own centre, 40
    // pixels right and 20 down, has `below` beneath it.
    const CRect place(below.GetWindowRect().CenterPoint(), CSize(80, 40));
    tip.CreateEx(WS_EX_NOACTIVATE | WS_EX_TOOLWINDOW | WS_EX_TRANSPARENT, nullptr, "", WS_POPUP | WS_VISIBLE, place,
                 &host, 0);
    const CMessageHook closing([&](MSG& message) {
        if (message.message == WM_LBUTTONDOWN)
            tip.DestroyWindow();
        // False even after the tip has been destroyed: the hook only closes it, and the press is
        // still expected at `below`.
        return false;
    });
    const auto wait = [] { RunLoopUntil([] { return false; }, std::chrono::seconds(1)); };
    wait();
    const CPoint at = place.CenterPoint();
    // Press and release are separate commands with a wait between them, so the tip is gone before
    // the button comes up.
    REQUIRE(std::system(fmt::format("xdotool mousemove {} {} mousedown 1", at.x, at.y).c_str()) == 0);
    wait();
    CHECK_FALSE(tip.GetSafeHwnd());
    REQUIRE(std::system("xdotool mouseup 1") == 0);
    wait();
    // Checks order and number too: one press, then one release.
    CHECK(Join(log, ", ") == "below pressed, below released");
}
