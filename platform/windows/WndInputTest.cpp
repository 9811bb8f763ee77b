/*
 * Drives windows with simulated clicks, keys and wheel turns, and checks which window reacts and
 * in which order. Many cases place the fixture's windows a and b, name in m_watched the messages
 * to record, and compare the shared log with the expected entries. Where the cause or the moment
 * of an input matters, a case sets s_isSetOffByUser or a CSeenPicture for one scope, so that both
 * are simulated and no real waiting is needed. The last case builds its own windows and pumps
 * messages until the state of the input method is as expected.
 */
#include "platform/core/ScopeExit.h"
#include "platform/windows/Composition.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/Seen.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/WndTesting.h"
#include "platform/windows/internal/Input.h"
#include "platform/windows/internal/Loop.h"

TEST_CASE_FIXTURE(Windows, "a press tells when the program, not the user, has brought to its place what it hits")
{
    using Time = CSeenPicture::Time;
    a.Place(host, {0, 0, 100, 100});
    b.Place(host, a.GetWindowRect(), WS_POPUP | WS_VISIBLE);
    // Runs the change and the click under the same cause and tells whether the click has recorded
    // a time. A default Time stands for no record, which is what a change by the user must leave.
    const auto pressAfter = [&](bool isByUser, const std::function<void()>& change) {
        const ScopedValue cause(s_isSetOffByUser, isByUser);
        change();
        Click(a);
        return CSeenPicture::s_hitCameAt != Time();
    };
    CHECK(!pressAfter(true, [&] { b.ShowWindow(SW_HIDE); }));
    // Covers a again, or the next change would uncover nothing.
    b.ShowWindow(SW_SHOW);
    CProbe notice("notice", log);
    notice.Place(host, {200, 0, 300, 100}, WS_POPUP | WS_VISIBLE);
    // The notice does not overlap a. Hiding it after b checks that a later change elsewhere does
    // not wipe out the record for the place that is clicked.
    CHECK(pressAfter(false, [&] { b.ShowWindow(SW_HIDE), notice.ShowWindow(SW_HIDE); }));
    CHECK(pressAfter(false, [&] { a.MoveWindow({10, 10, 110, 110}); }));
}

TEST_CASE_FIXTURE(Windows,
                  "a window that comes up by itself leaves the cursor alone, and takes no press for half a second")
{
    b.Place(host, {0, 0, 10, 10});
    b.SetFocus();
    // Without WS_VISIBLE the popup stays hidden until the block below shows it as the program's
    // own act.
    a.Place(host, {0, 0, 100, 100}, WS_POPUP);
    a.m_watched = {{WM_LBUTTONDOWN, "pressed"}};
    {
        const ScopedValue byItself(s_isSetOffByUser, false);
        a.ShowWindow(SW_SHOW);
        // This only raises a. The change is not the user's and the root of b is active, so
        // MayTakeKeys refuses and the focus stays with b.
        a.SetForegroundWindow();
        PumpMessages();  // paints the window: its half second begins only then
    }
    const auto shown = std::chrono::steady_clock::now();
    // The checks stand before the click, so the second round proves that the press after 200 ms
    // was dropped. The press after 700 ms must then give the only entry.
    for (const int wait : {200, 700}) {
        CHECK(b.HasFocus());
        CHECK(log.empty());
        const CSeenPicture picture(shown, shown + std::chrono::milliseconds(wait));
        Click(a, {20, 20});
    }
    CHECK(log == Log{"a pressed"});
}

// The clicks are timed from `start` and come 400 ms apart. What counts is the pause since the last
// click as well as the age of the window: even at 1600 ms, long after half a second, a press at
// the same place is still refused.
TEST_CASE_FIXTURE(Windows,
                  "a user who goes on clicking fast presses neither a window that comes by itself, nor what it leaves")
{
    using std::chrono::milliseconds;
    b.Place(host, {0, 0, 100, 100});
    a.Place(host, {0, 0, 100, 100}, WS_POPUP);
    a.m_watched = {{WM_LBUTTONDOWN, "pressed"}};
    auto start = std::chrono::steady_clock::now();
    const auto clickAfter = [&](const CWnd& window, int wait, CPoint place = {5, 5}) {
        const CSeenPicture picture(start, start + milliseconds(wait));
        Click(window, place);
    };
    clickAfter(b, 0);
    {
        const ScopedValue byItself(s_isSetOffByUser, false);
        a.ShowWindow(SW_SHOW);
        PumpMessages();
    }
    for (const int wait : {400, 800, 1200, 1600})
        clickAfter(a, wait);
    CHECK(log.empty());
    // This click again comes only 400 ms after the last one, so it is the new place that lets it
    // through.
    clickAfter(a, 2000, {50, 50});  // he has moved the mouse there
    CHECK(log == Log{"a pressed"});
    // Once a press has been taken, the series is over: the next one counts after 300 ms, at the
    // same place.
    clickAfter(a, 2300, {50, 50});
    CHECK(log == Log{"a pressed", "a pressed"});

    start = std::chrono::steady_clock::now();
    // Begins a new series on a, which hides next. The log is cleared afterwards because this press
    // may be recorded.
    clickAfter(a, 0);
    b.m_watched = a.m_watched;
    log.clear();
    {
        const ScopedValue byItself(s_isSetOffByUser, false);
        a.ShowWindow(SW_HIDE);
    }
    for (const int wait : {400, 800, 1200})
        clickAfter(b, wait);
    CHECK(log.empty());
    // The pause from 1200 to 1800 ms is 600 ms, longer than the gaps before, and ends the series
    // without any move of the mouse.
    clickAfter(b, 1800);
    CHECK(log == Log{"b pressed"});
}

TEST_CASE_FIXTURE(Windows, "only code moves the focus, and keys follow it")
{
    a.Place(host, {0, 0, 100, 100});
    b.Place(host, {100, 0, 200, 100});
    a.SetFocus();
    a.m_watched = b.m_watched = {{WM_SETFOCUS, "gets"}, {WM_KILLFOCUS, "loses"}, {WM_CHAR, "char"}};
    // A click alone must leave the focus with a. The exact log below would also show any focus
    // message that it caused.
    Click(b);
    CHECK(a.HasFocus());

    b.SetFocus();
    TypeText("A台");
    CHECK(log == Log{"a loses", "b gets", "b char", "b char"});
    // A character outside ASCII arrives as one WM_CHAR with its whole code point, not as one
    // message for each byte.
    CHECK(b.m_last.wParam == U'台');
}

TEST_CASE_FIXTURE(Windows, "a key taken by a hook gives no character")
{
    a.Place(host, {0, 0, 100, 100});
    a.SetFocus();
    a.m_watched = {{WM_KEYDOWN, "key"}, {WM_CHAR, "char"}};
    // WM_KEYDOWN carries the key code, which is the capital letter, while WM_CHAR carries the
    // typed 'y'. The hook takes only the key message of x, and its character must disappear with
    // it.
    const CMessageHook hook([](MSG& message) { return message.message == WM_KEYDOWN && message.wParam == 'X'; });
    TypeText("xy");
    CHECK(log == Log{"a key", "a char"});
    CHECK(a.m_last.wParam == 'y');
}

TEST_CASE_FIXTURE(Windows, "a blank that the input method leaves as it is presses the space bar")
{
    a.Place(host, {0, 0, 100, 100});
    a.SetFocus();
    a.m_watched = {{WM_KEYDOWN, "key"}, {WM_KEYUP, "up"}, {WM_CHAR, "char"}};
    // Queued, so that the text arrives while messages are pumped, as real input does. The blank
    // must give a full key press, with the character after the release of the key.
    QueueInput([] { DeliverComposition(" ", ""); });
    PumpMessages();
    CHECK(log == Log{"a key", "a up", "a char"});
}

TEST_CASE_FIXTURE(Windows, "the capture gets the mouse everywhere, until its window hides")
{
    a.Place(host, {100, 100, 200, 200});
    a.m_watched = {{WM_MOUSEMOVE, "move"}, {WM_CAPTURECHANGED, "lost"}, {WM_MOUSELEAVE, "left"}};
    a.SetCapture();
    a.TrackMouseEvent();
    MoveMouse(host, {10, 20});
    // The point is relative to a, which begins at (100, 100): 10 - 100 = -90 and 20 - 100 = -80.
    // Coordinates left of or above the window must keep their sign.
    CHECK(UnpackPoint(a.m_last.lParam) == CPoint(-90, -80));

    a.ShowWindow(SW_HIDE);
    MoveMouse(host, {11, 20});
    // A second move shows that the loss and the leaving are each reported once, and that neither
    // move reaches the hidden window.
    MoveMouse(host, {12, 20});
    CHECK(log == Log{"a move", "a lost", "a left"});
}

TEST_CASE_FIXTURE(Windows, "a drag that is cancelled puts its beginning back, and its release reaches no window")
{
    a.Place(host, {0, 0, 100, 100});
    b.Place(host, {100, 0, 200, 100});
    b.SetFocus();
    a.m_watched = {{WM_LBUTTONUP, "released"}};
    b.m_watched = {{WM_KEYDOWN, "key"}};
    // Each press starts a drag whose restore function writes to the log. The keys go to b, which
    // has the focus, so the log also tells whether a key was used up: Esc is, F8 cancels the drag
    // and still reaches b, and Shift leaves the drag alone.
    a.m_actions[WM_LBUTTONDOWN] = [&] { a.SetCapture([&] { log.push_back("restored"); }); };
    const struct {
        const char* name;
        std::function<void()> act;
        Log expected;
    } cases[] = {
        {"nothing", [] {}, {"a released"}},
        {"Esc", [] { PressKey(VK_ESCAPE); }, {"restored"}},
        {"Shift", [] { PressKey(VK_SHIFT); }, {"b key", "a released"}},
        {"another key", [] { PressKey(VK_F8); }, {"restored", "b key"}},
        {"Esc and the wheel",
         [&] {
             // The wheel turns between the cancelling and the release, and must not make the
             // program forget that this release is to be dropped.
             PressKey(VK_ESCAPE);
             TurnWheel(a, {50, 50}, 1);
         },
         {"restored"}},
        {"another place",
         [&] {
             // The window keeps its size of 100 by 100, so the drag goes on.
             a.MoveWindow({0, 10, 100, 110});
         },
         {"a released"}},
        {"another size",
         [&] {
             // The height changes from 100 to 90, which cancels the drag.
             a.MoveWindow({0, 0, 100, 90});
         },
         {"restored"}},
    };
    for (const auto& [name, act, expected] : cases) {
        INFO(CString(name));
        log.clear();
        PressMouse(a, {50, 50});
        act();
        ReleaseMouse(a, {50, 50});
        CHECK(log == expected);
        // A release of the button does not end the capture here. Letting it go drops the restore
        // function without running it, so the next case starts clean.
        ReleaseCapture();
    }
}

TEST_CASE_FIXTURE(Windows, "a drag in a dialog that a button has opened ends with another size of its window, too")
{
    a.Place(host, {0, 0, 100, 100});
    b.Place(host, {100, 0, 200, 100});
    a.m_actions[WM_LBUTTONDOWN] = [&] { a.SetCapture(); };
    b.m_actions[WM_LBUTTONDOWN] = [&] { b.SetCapture([&] { log.push_back("restored"); }); };
    a.m_actions[WM_LBUTTONUP] = [&] {
        ReleaseCapture();
        // The second drag begins while the handler for the release of the first is still running,
        // as when a button opens a dialog from its handler.
        PressMouse(b, {50, 50});
        b.MoveWindow({100, 0, 200, 90});
    };
    Click(a);
    CHECK(log == Log{"restored"});
}

TEST_CASE_FIXTURE(Windows, "the second half of a double click never goes to another window")
{
    b.Place(host, {0, 0, 100, 100});
    a.Place(host, {0, 0, 100, 100});
    // Both messages get the same word, so the second half is noticed in whichever form it might
    // reach b.
    b.m_watched = {{WM_LBUTTONDOWN, "pressed"}, {WM_LBUTTONDBLCLK, "pressed"}};
    SUBCASE("that comes up under it")
    {
        b.ShowWindow(SW_HIDE);
        // Raised while hidden, b covers a as soon as the first press shows it.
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
    // A separate click must reach b, so only the second half was held back.
    Click(b, {50, 50});
    CHECK(log == Log{"b pressed"});
}

TEST_CASE_FIXTURE(Windows, "a double click says once that it was not taken, whichever of its halves that was")
{
    // The callback is a plain function pointer and can capture nothing, hence the static counter.
    // It outlives a run of the test body, which is repeated for each subcase, so it is set to 0
    // each time.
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
    // Both times are equal, so no time passes between the picture and the press.
    const CSeenPicture seen(now, now);
    DoubleClick(a, {50, 50});
    CHECK(s_told == 1);
}

TEST_CASE("what is typed into a page is composed, but not into a number, a menu over it or a form on it")
{
    CTestWindow page;
    // Even an empty rectangle marks the page as a place for composed text. The view never sets a
    // caret of its own and depends on its parent for this.
    page.SetInputCaret({});
    CWnd view, form, price;
    view.Create(nullptr, "", SHOWN_CHILD, {0, 0, 100, 50}, &page, 1);
    form.CreateEx(WS_EX_CONTROLPARENT, nullptr, "", SHOWN_CHILD, {0, 50, 100, 100}, &page, 2);
    price.Create(nullptr, "", SHOWN_CHILD, {0, 0, 50, 20}, &form, 3);
    view.SetFocus();
    // The input method follows the focus only with a later frame, so each check has to pump
    // messages first.
    CHECK(PumpUntil(IsInputMethodOn));
    CWnd number;
    number.Create(nullptr, "", SHOWN_CHILD, {50, 0, 100, 20}, &view, 4);
    KeepInputMethodOff(number);
    number.SetFocus();
    CHECK(PumpUntil([] { return !IsInputMethodOn(); }));
    view.SetFocus();
    CHECK(PumpUntil(IsInputMethodOn));
    CWnd menu;
    menu.CreateEx(0, nullptr, "", WS_POPUP, {0, 0, 50, 50}, nullptr, 0);
    // The menu takes the mouse but not the focus, which stays in the view. The capture alone must
    // switch the input method off, and its release must bring it back.
    menu.SetCapture();
    CHECK(PumpUntil([] { return !IsInputMethodOn(); }));
    ReleaseCapture();
    CHECK(PumpUntil(IsInputMethodOn));
    price.SetFocus();
    CHECK(PumpUntil([] { return !IsInputMethodOn(); }));
}
