/*
 * Tests the way of a message from sending or posting to its handler, through one receiver window
 * that writes down what it gets. Sends are answered at once, but posted messages wait until the
 * test pumps them, so many checks depend on when that happens. Further tests cover objects in the
 * queue, sends from another thread, timers under load and the end of an application.
 */
#include "platform/core/Encoding.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/WinApp.h"
#include "tests/support/Testing.h"

#include <sys/wait.h>
#include <unistd.h>

namespace {

constexpr UINT WM_NUMBER = WM_USER + 1, WM_PARCEL = WM_USER + 2;
constexpr UINT ID_PLAIN = 100, ID_GREY = 101, ID_FIRST = 200, ID_LAST = 209, ID_CHILD = 300;
constexpr int EVENT_OWN = 5, EVENT_PASSED_ON = 6;

// The use count of the shared pointer tells how many parcels are still alive, and so whether the
// queue has freed them.
struct Parcel {
    std::shared_ptr<int> content;
};

class CReceiver : public CWnd {
public:
    // Each receiver takes the same control id, so that the parent's entries for ID_CHILD fit any
    // receiver created as its child.
    explicit CReceiver(CWnd* parent = nullptr)
    {
        CreateMessageWindow(parent);
        SetDlgCtrlID(ID_CHILD);
    }

    std::vector<std::intptr_t> m_got;
    std::unique_ptr<Parcel> m_parcel;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // emplace_back returns the new element, so the answer is twice the number received.
    LRESULT OnNumber(int number) { return m_got.emplace_back(number) * 2; }
    void OnParcel(std::unique_ptr<Parcel> parcel) { m_parcel = std::move(parcel); }
    void OnTimer(UINT_PTR id) { m_got.push_back(static_cast<std::intptr_t>(id)); }
    BOOL OnMouseWheel(UINT flags, short delta, CPoint point) { return m_got = {flags, delta, point.x, point.y}, TRUE; }
    void OnId(UINT id) { m_got.push_back(id); }
    void OnUpdateGrey(CCmdUI* state) { state->Enable(FALSE); }
    // FALSE lets the event go on to the parent after the control has noted it. The void handler
    // OnId, used for EVENT_OWN, ends it at the control.
    BOOL OnSeenAndPassedOn(UINT id) { return OnId(id), FALSE; }
    void OnClick(NMHDR* header, LRESULT* result) { *result = static_cast<LRESULT>(header->idFrom); }
};

// ID_GREY has a command handler as well as an update handler that disables it, so a command that
// doesn't run was stopped by its state and not by a lack of a handler.
const MessageMap CReceiver::s_messages{&CWnd::s_messages,
                                       {
                                           {WM_NUMBER, &CReceiver::OnNumber},
                                           {WM_PARCEL, &CReceiver::OnParcel},
                                           {WM_TIMER, &CReceiver::OnTimer},
                                           {WM_MOUSEWHEEL, &CReceiver::OnMouseWheel},
                                           {Command{ID_PLAIN, ID_GREY}, &CReceiver::OnId},
                                           {UpdateCommand{ID_GREY}, &CReceiver::OnUpdateGrey},
                                           {Command{ID_FIRST, ID_LAST}, &CReceiver::OnId},
                                           {ControlEvent{EVENT_OWN, ID_CHILD}, &CReceiver::OnId},
                                           {ControlEvent{EVENT_PASSED_ON, ID_CHILD}, &CReceiver::OnId},
                                           {ReflectedEvent{EVENT_OWN}, &CReceiver::OnId},
                                           {ReflectedEvent{EVENT_PASSED_ON}, &CReceiver::OnSeenAndPassedOn},
                                           {Notification{NM_CLICK, ID_CHILD}, &CReceiver::OnClick},
                                       }};

using Numbers = std::vector<std::intptr_t>;

}  // namespace

TEST_CASE("handlers get their parameters unpacked, with their signs")
{
    CReceiver window;
    CHECK(window.SendMessage(WM_NUMBER, -21) == -42);
    // The wheel step of -120 sits in the upper 16 bits as 0xFF88. Read without its sign it would
    // come out as 65416.
    window.SendMessage(WM_MOUSEWHEEL, MAKEWPARAM(MK_SHIFT, -WHEEL_DELTA), PackPoint({-5, -7}));
    CHECK(window.m_got == Numbers{MK_SHIFT, -WHEEL_DELTA, -5, -7});
}

TEST_CASE("a command runs only when it has a handler and is not grey")
{
    const struct {
        UINT id;
        // ID_LAST, 209, still belongs to the range; 210 has no handler and is therefore disabled.
        bool runs;
    } cases[] = {{ID_PLAIN, true}, {ID_GREY, false}, {ID_LAST, true}, {ID_LAST + 1, false}};
    for (const auto& c : cases) {
        INFO(c.id);
        CReceiver window;
        CCmdUI state(c.id);
        state.DoUpdate(&window, TRUE);
        CHECK(state.IsEnabled() == c.runs);
        // The command is sent even when its state is disabled, so the window itself has to refuse
        // it.
        window.SendMessage(WM_COMMAND, c.id);
        CHECK(window.m_got == (c.runs ? Numbers{c.id} : Numbers{}));
    }
}

TEST_CASE("a table in which one handler hides another is refused")
{
    // With `other` = 210 the commands 200 to 209 stay clear of it; with 209 the two entries
    // overlap and the constructor throws. The update entry for 200 shares an id with the range but
    // is of another kind, so it doesn't clash.
    const auto make = [](UINT last, UINT other) {
        return MessageMap(nullptr, {{Command{ID_FIRST, last}, &CWnd::DestroyWindow},
                                    {UpdateCommand{ID_FIRST}, &CWnd::DestroyWindow},
                                    {Command{other}, &CWnd::DestroyWindow}});
    };
    CHECK_NOTHROW(make(ID_LAST, ID_LAST + 1));
    CHECK_THROWS(make(ID_LAST, ID_LAST));
}

TEST_CASE("a control sees its own events before its parent")
{
    CReceiver parent;
    CReceiver child(&parent);
    child.SendControlEvent(EVENT_OWN);
    CHECK(parent.m_got.empty());
    child.SendControlEvent(EVENT_PASSED_ON);
    CHECK(parent.m_got.size() == 1);
    // The child has noted both events, the parent just the one that was passed on.
    CHECK(child.m_got.size() == 2);
    // The child has no reflected entry for NM_CLICK, so the parent's handler answers, with the
    // sender's id.
    CHECK(child.SendNotification(NM_CLICK) == ID_CHILD);
}

TEST_CASE("posted messages come in order, and some can be taken out")
{
    CReceiver window;
    window.PostMessage(WM_NUMBER, 1);
    window.PostMessage(WM_TIMER, 2);
    window.PostMessage(WM_NUMBER, 3);
    MSG taken;
    // Takes the second message out from behind the first. Peeking runs no handler, so nothing has
    // been noted until the pump delivers 1 and 3.
    CHECK(PeekMessage(&taken, window.m_hWnd, WM_TIMER, WM_TIMER, PM_REMOVE));
    CHECK(window.m_got.empty());
    PumpMessages();
    CHECK(window.m_got == Numbers{1, 3});
}

TEST_CASE("a posted object reaches its handler or is freed")
{
    const auto content = std::make_shared<int>();
    CReceiver window;
    const HWND hwnd = window.m_hWnd;
    PostOwned(hwnd, WM_PARCEL, Parcel{content});
    // No handler takes this message, so its parcel must be freed once it has been dispatched.
    PostOwned(hwnd, WM_USER + 99, Parcel{content});
    PumpMessages();
    CHECK(window.m_parcel->content == content);
    window.m_parcel.reset();

    // Posts until PostOwned returns FALSE, which happens when the window is gone. The window must
    // therefore be destroyed before the join, or the join would wait forever.
    std::jthread poster([&] {
        while (PostOwned(hwnd, WM_USER + 99, Parcel{content})) {
        }
    });
    // `content` and the parcel in the poster's hands make two owners. A count above three shows
    // that more parcels are under way when the window is destroyed.
    REQUIRE(PumpUntil([&] { return content.use_count() > 3; }));
    window.DestroyWindow();
    poster.join();
    CHECK(PumpUntil([&] { return content.use_count() == 1; }));
}

TEST_CASE("a send from another thread is answered, or given up when the window dies")
{
    CReceiver window;
    std::atomic<LRESULT> answer = -1;
    // The handle is copied, because the second round uses it while the window is being destroyed.
    const auto send = [&, hwnd = window.m_hWnd] { answer = SendMessage(hwnd, WM_NUMBER, 4); };
    std::jthread sender(send);
    // The sender waits for the main thread, so this thread has to pump until the answer, 4 * 2, is
    // there.
    CHECK(PumpUntil([&] { return answer == 8; }));

    sender = std::jthread(send);
    // Nothing is pumped before the join, so the number can't reach its handler. The send must give
    // up with 0, whether it began before or after the window was destroyed.
    window.DestroyWindow();
    sender.join();
    CHECK(answer == 0);
}

TEST_CASE("timers and input get through a flood of posts, and a killed timer stops")
{
    CTestWindow host;
    CReceiver window;
    bool floods = true;
    // Each call posts the next one, so the queue doesn't run empty while `floods` is true.
    const std::function<void()> again = [&] { floods ? PostCall(host.m_hWnd, again) : void(); };
    again();
    window.SetTimer(1, 10);
    CHECK(PumpUntil([&] { return window.m_got.size() == 2; }));
    // A key press ends the flood as soon as the hook sees it, which proves that input got through.
    // The comma makes the hook return false in any case.
    const CMessageHook hook([&](MSG& message) { return floods &= message.message != WM_KEYDOWN, false; });
    PressKey('A');
    CHECK(!floods);

    window.KillTimer(1);
    window.m_got.clear();
    // Timer 1, with its 10 ms, would come before this one with 30 ms if it were still running, so
    // a lone 2 shows that it has stopped.
    window.SetTimer(2, 30);
    CHECK(PumpUntil([&] { return !window.m_got.empty(); }));
    CHECK(window.m_got == Numbers{2});
}

TEST_CASE("quitting ends a modal loop and then the application")
{
    struct CApp : CWinApp {
        BOOL InitInstance() override
        {
            // The modal loop starts inside this call and serves the next one, which quits. The
            // quit ends the inner loop with -1 first, and then Run returns 3.
            PostCall([this] { m_result = m_dialog.RunModalLoop(); });
            PostCall([] { PostQuitMessage(3); });
            return TRUE;
        }
        CTestWindow m_dialog;
        int m_result = 0;
    } application;
    CHECK(application.Run() == 3);
    CHECK(application.m_result == -1);
}

TEST_CASE("an exit() out of the loop, as Qt's without its desktop, ends the application as usual")
{
    struct CApp : CWinApp {
        int ExitInstance() override
        {
            // Static objects may still run a message loop and convert texts while the program ends.
            PostCall([this] { m_isServed = true; });
            const bool isServed = RunLoopUntil([this] { return m_isServed; }, std::chrono::seconds(5));
            std::_Exit(isServed && ToBig5("台") == "\xA5\x78" ? 42 : 43);
        }
        bool m_isServed = false;
    };
    // exit() would end the test program itself, so the application runs in a child process that
    // reports through its exit status: 42 when the loop and the conversion worked in ExitInstance,
    // 43 when one failed, 44 when Run returned after all.
    const pid_t child = fork();
    if (child == 0) {
        CApp app;
        PostCall([] { std::exit(1); });
        app.Run();
        std::_Exit(44);
    }
    int status = 0;
    waitpid(child, &status, 0);
    CHECK(WEXITSTATUS(status) == 42);
}
