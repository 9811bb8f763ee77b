/*
 * Tests how modal dialogs block other windows, and where clicks, keys and the focus go meanwhile.
 * Each test places windows, hands WhenModal the steps to take while a loop is running, and only
 * then starts the loop, since that call doesn't return until the steps have ended it. The probes
 * write the messages they watch into a shared log, so an empty log means that a click or key was
 * held back.
 */
#include "platform/windows/Question.h"
#include "platform/core/ScopeExit.h"
#include "platform/windows/Seen.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/WndTesting.h"
#include "platform/windows/internal/Focus.h"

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
            // Both loops are nested on one stack: the inner one ends first, with -1 because its
            // window is destroyed, and then the outer one returns the 1 set here.
            a.EndModalLoop(1);  // takes effect only when the loop of `inner` has ended
            inner.DestroyWindow();
        });
        CHECK(b.RunModalLoop() == -1);
    });
    CHECK(a.RunModalLoop() == 1);
    CHECK(log.empty());
    // The focus was on the field before the dialogs came, and has to return there without a click.
    CHECK(field.HasFocus());
    Click(field);
    CHECK(log == Log{"field pressed"});
}

TEST_CASE_FIXTURE(Windows, "of two dialogs only the later one can be answered, since its end is waited for")
{
    a.Place(host, {100, 100, 300, 200}, WS_POPUP | WS_CAPTION);
    // Overlaps the first dialog between x = 250 and 300, so the point (270, 170) lies in both and
    // shows which one is on top.
    b.Place(host, {250, 150, 450, 190}, WS_POPUP | WS_CAPTION);
    a.m_watched = {{WM_LBUTTONDOWN, "pressed"}};
    WhenModal([&](CWnd& earlier) {
        WhenModal([&](CWnd& later) {
            Click(a);
            CHECK(log.empty());
            CHECK(CWnd::WindowFromPoint({270, 170}) == &b);
            b.m_watched = {{WM_KEYDOWN, "key"}};
            FollowDesktopActivation(WindowNode::Of(&a));  // the user chooses window `a` with Alt+Tab
            // The key must reach neither dialog: `a` is blocked, and the user meant it for `a`,
            // not for `b`.
            PressKey('Y');
            CHECK(log.empty());
            b.ShowWindow(SW_MINIMIZE);
            PressKey('Y');
            CHECK(log.empty());
            // A click on the blocked dialog brings the minimized one back, as otherwise the user
            // couldn't see what he has to answer.
            Click(a);
            CHECK_FALSE(b.IsIconic());
            later.EndModalLoop(2);
        });
        CHECK(b.RunModalLoop() == 2);
        // The same click that was held back before now arrives, because the later loop has ended.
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
    // Returns how many watched key messages one press brings to the question: 0 when the key is
    // held back, 1 when it arrives.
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
            // Keys at 200 and 600 ms after the click still count as typed for the host and are
            // dropped; at 1200 ms the question gets them. The times are handed to the picture, so
            // the test needn't wait.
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
        // The question has to come up both from behind another window and from its minimized
        // state.
        for (const int command : {SW_SHOW, SW_MINIMIZE}) {
            question.ShowWindow(command);
            other.SetForegroundWindow();
            AskForAnswer(question);
            // The other window stays active, and so keeps the keys, although the question now lies
            // on top.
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
        // This point lies outside the question, so it tells whether the host or the other window
        // is in front.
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
    // Created without WS_VISIBLE, so this owner of both `a` and the sibling stays hidden.
    manager.Create(nullptr, "", WS_POPUP, {}, nullptr, 0);
    a.Place(manager, {0, 0, 100, 100}, WS_POPUP | WS_VISIBLE);
    sibling.Place(manager, {100, 0, 200, 100}, WS_POPUP | WS_VISIBLE);
    host.BringWindowToTop();
    b.Place(a, {0, 0, 100, 100}, WS_POPUP | WS_CAPTION);
    WhenModal([&](CWnd& question) {
        question.SetForegroundWindow();
        // The point lies in the sibling but outside the question. Finding the host there shows
        // that the sibling has not been raised along with `a`.
        CHECK(CWnd::WindowFromPoint({150, 50}) == &host);
        question.EndModalLoop(1);
    });
    CHECK(b.RunModalLoop() == 1);
}

TEST_CASE_FIXTURE(Windows, "a dialog that comes while a scroll bar is dragged can be answered")
{
    a.Place(host, {0, 0, 100, 200}, SHOWN_CHILD | WS_VSCROLL);
    // A hundred rows with ten to a page leave the scroll bar something to drag.
    const SCROLLINFO rows{.nMax = 99, .nPage = 10};
    a.SetScrollInfo(SB_VERT, &rows);
    b.Place(host, {200, 100, 300, 200}, WS_POPUP | WS_CAPTION);
    b.m_watched = {{WM_LBUTTONDOWN, "pressed"}, {WM_KEYDOWN, "key"}};
    // The outer steps run in the loop of the drag that PressMouse starts below, the inner ones in
    // the loop of the dialog.
    WhenModal([&](CWnd&) {
        WhenModal([&](CWnd& dialog) {
            // The button is released while the dialog's loop is running, so the drag must not keep
            // the mouse from the click that follows.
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
