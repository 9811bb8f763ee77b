/*
 * Takes turns between posted messages, queued input, due timers, idle work and painting, and
 * sleeps inside Qt while none of them is due. Loops can nest, so the input queue, the exit code
 * and the idle count are shared by all running loops, while each loop sets its depth and the cause
 * of its work for its own duration. A posted message goes from Dispatch through RouteMessage to
 * the hooks and PreTranslateMessage, and only then to its window. The dispatcher pointer is
 * atomic, so that WakeLoop can end the sleep from another thread.
 */
#include "platform/windows/MessageLoop.h"

#include "platform/core/ScopeExit.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/WinApp.h"
#include "platform/windows/internal/Focus.h"
#include "platform/windows/internal/Loop.h"
#include "platform/windows/internal/MessageQueue.h"
#include "platform/windows/internal/Painting.h"

#include <QAbstractEventDispatcher>
#include <QCoreApplication>
#include <QTimer>

using namespace std::chrono_literals;

namespace {

constexpr auto SLICE = 5ms;  // longest run of posted messages before input, timers and painting have their turn
constexpr auto FRAME = 33ms;
constexpr auto FRAME_AFTER_INPUT = 8ms;
constexpr auto IDLE_PAUSE = 50ms;
// A loop with a time limit checks its condition this often, since no message may announce the change.
constexpr auto POLL = 5ms;
// Loses to every real time in std::min; ServeQt then sets no alarm and sleeps until something
// wakes it.
constexpr Clock::time_point NEVER = Clock::time_point::max();

using Condition = std::function<bool()>;

struct Input {
    std::function<void()> deliver;
    Merge merge;
};

// `act` may run only in a loop whose number is greater than `afterLoop`, that is, one begun after
// the act was queued.
struct WaitingAct {
    int afterLoop;
    std::function<void()> act;
};

struct Observer {
    UINT message;
    std::weak_ptr<std::function<void(const MSG&)>> tell;
};

std::atomic<QAbstractEventDispatcher*> s_dispatcher = nullptr;
std::deque<Input> s_input;
std::deque<WaitingAct> s_waitingActs;
// Points into the queued message that Dispatch is routing, which is how TakePostedObject finds the
// object.
PostedObject* s_dispatchedObject = nullptr;

int s_depth = 0;
// Never goes down, so it gives each loop a number of its own; s_depth falls again when a loop
// returns.
int s_loopsBegun = 0;
// While this is set, each running loop returns, and so does a new one, until TakeExitCode clears
// it.
std::optional<int> s_exitCode;
bool s_isQtServed = true;

Clock::time_point s_lastFrame;
bool s_hadInputSinceFrame = false;
Clock::time_point s_lastIdle;
// `count` for the next call of OnIdle; nullopt: there is no idle work until something happens
std::optional<LONG> s_idleCount;

// Never destroyed: static windows still get messages at the program's end, and these pass the hooks.
std::vector<std::weak_ptr<std::function<bool(MSG&)>>>& Hooks()
{
    static auto& hooks = *new std::vector<std::weak_ptr<std::function<bool(MSG&)>>>;
    return hooks;
}

std::vector<Observer>& Observers()
{
    static auto& observers = *new std::vector<Observer>;
    return observers;
}

void Dispatch(QueuedMessage& queued)
{
    s_idleCount = 0;
    const ScopedValue cause(s_isSetOffByUser, queued.isByUser);
    const MSG& message = queued.message;
    // WM_CALL carries the address of a function in lParam and passes no hooks. It is dropped if
    // its window has gone; without a window it always runs.
    if (message.message != CMessageQueue::WM_CALL) {
        const ScopedValue dispatched(s_dispatchedObject, &queued.object);
        RouteMessage(message);
    } else if (!message.hwnd || IsWindow(message.hwnd)) {
        (*FromParam<std::function<void()>>(message.lParam))();
    }
}

bool DeliverInput()
{
    if (s_input.empty())
        return false;
    // The entry leaves the queue before it is delivered, because its handler may run a nested loop
    // that serves the same queue.
    const Input input = std::move(s_input.front());
    s_input.pop_front();
    s_idleCount = 0;
    s_hadInputSinceFrame = true;
    const ScopedValue cause(s_isSetOffByUser, true);
    input.deliver();
    return true;
}

// Handles posted messages before input, unless they have used up their slice of time.
void ServeMessages(const Condition& done)
{
    CMessageQueue& queue = CMessageQueue::Get();
    const Clock::time_point sliceEnd = Clock::now() + SLICE;
    // The first message is always handled: on a slow machine the condition alone can use up the slice.
    for (bool isFirst = true; !s_exitCode && !done(); isFirst = false) {
        queue.AnswerSenders();
        // Once the slice is used up this yields nothing, so waiting input is delivered piece by
        // piece, and the function returns when no input is left.
        std::optional<QueuedMessage> posted =
            isFirst || queue.HasTyped() || Clock::now() < sliceEnd ? queue.Take() : std::nullopt;
        if (posted)
            Dispatch(*posted);
        else if (!DeliverInput())
            return;
    }
}

bool HasMessages()
{
    return CMessageQueue::Get().HasMessages() || !s_input.empty();
}

Clock::time_point NextIdleDue()
{
    // The application's idle work waits until no nested loop runs, because it may delete objects that the caller of
    // such a loop still uses.
    return s_idleCount && (ModalWindow() || s_depth <= 1) ? s_lastIdle + IDLE_PAUSE : NEVER;
}

void DoIdleWork()
{
    s_lastIdle = Clock::now();
    // Emptying the count first shows whether a message arrived during the work: Dispatch then sets
    // it to 0, and the idle work starts again from 0 instead of going on with count + 1.
    const LONG count = std::exchange(s_idleCount, std::nullopt).value_or(0);
    bool wantsMore = false;
    if (ModalWindow()) {
        if (count == 0)
            DoDefaultIdleWork();  // updates the commands in the windows that the dialog does not block
        wantsMore = SendMessage(ModalWindow(), WM_KICKIDLE, 0, count) != 0;
    } else {
        wantsMore = AfxGetApp() ? AfxGetApp()->OnIdle(count) : DoDefaultIdleWork();
    }
    if (wantsMore && !s_idleCount)
        s_idleCount = count + 1;
}

Clock::time_point NextFrameDue()
{
    // With the last frame at 100 ms, the next is due at 133 ms, or at 108 ms once input has been
    // delivered, so that its effect shows sooner.
    return IsFrameNeeded() ? s_lastFrame + (s_hadInputSinceFrame ? FRAME_AFTER_INPUT : FRAME) : NEVER;
}

void ShowFrame()
{
    // Taken before painting, so that the time spent painting counts towards the wait for the next
    // frame.
    s_lastFrame = Clock::now();
    s_hadInputSinceFrame = false;
    PaintFrame();
}

void FireTimers()
{
    const ScopedValue noCause(s_isSetOffByUser, false);
    if (FireDueTimers())
        s_idleCount = 0;
}

// Lets Qt handle its events. Sleeps until Qt has some, another thread posts a message, or `until` is reached.
void ServeQt(Clock::time_point until)
{
    // Made on the first call; until then WakeLoop has no dispatcher and does nothing. Nothing is
    // connected to the timer, as its expiry only has to end the wait in processEvents.
    static auto* const alarm = [] {
        EnsureQtApplication();
        s_dispatcher = QAbstractEventDispatcher::instance();
        auto* const timer = new QTimer(QCoreApplication::instance());
        timer->setSingleShot(true);
        timer->setTimerType(Qt::PreciseTimer);
        return timer;
    }();

    const Clock::time_point now = Clock::now();
    const bool sleeps = until > now && !HasMessages();
    // WakeLoop can't interrupt this sleep, so it is kept to 5 ms whatever `until` says.
    if (!s_isQtServed)
        return std::this_thread::sleep_for(sleeps ? POLL : 0ms);
    // Rounded up: with 2.3 ms left the alarm takes 3 ms. Rounded down, it would wake the loop
    // before anything is due.
    if (sleeps && until != NEVER)
        alarm->start(std::chrono::ceil<std::chrono::milliseconds>(until - now));
    QCoreApplication::processEvents(sleeps ? QEventLoop::WaitForMoreEvents : QEventLoop::AllEvents);
    // processEvents alone doesn't carry out deleteLater when no Qt event loop runs. Nested loops
    // leave it undone, since their callers may still use the objects.
    if (s_depth <= 1)
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

bool RunWaitingAct(int loop)
{
    // An act queued when 3 loops had begun waits for loop 4 or later. Looking at the front is
    // enough, because later entries never have a smaller number.
    if (s_waitingActs.empty() || s_waitingActs.front().afterLoop >= loop || HasMessages())
        return false;
    const std::function<void()> act = std::move(s_waitingActs.front().act);
    s_waitingActs.pop_front();
    const ScopedValue cause(s_isSetOffByUser, true);
    act();
    return true;
}

}  // namespace

bool RunLoopUntil(const Condition& done, std::optional<std::chrono::milliseconds> timeout)
{
    const ScopedValue depth(s_depth, s_depth + 1);
    // What happens in this loop was not caused by the press whose handler has started it.
    const CSeenPicture noPress(CSeenPicture::Times{});
    const ScopedValue noCause(s_isSetOffByUser, false);
    const int loop = ++s_loopsBegun;
    const Clock::time_point end = timeout ? Clock::now() + *timeout : NEVER;
    bool isDone = false;
    // Remembers the first true answer, so `done` isn't asked again and can't take it back.
    const Condition hasEnded = [&] { return isDone = isDone || done(); };

    for (;;) {
        ServeMessages(hasEnded);
        if (isDone)
            return true;
        FireTimers();
        if (NextIdleDue() <= Clock::now())
            DoIdleWork();
        if (NextFrameDue() <= Clock::now())
            ShowFrame();
        // Asked again because timers, idle work and painting may have fulfilled the condition.
        // When the application quits or time runs out, the result still tells whether it was met.
        if (hasEnded() || s_exitCode || Clock::now() >= end)
            return isDone;
        // A loop with a time limit never runs waiting acts. After an act, the loop goes round
        // again without sleeping, since the act may have left work behind.
        if (timeout || !RunWaitingAct(loop))
            ServeQt(std::min({NextTimerDue(), NextIdleDue(), NextFrameDue(), timeout ? Clock::now() + POLL : NEVER}));
    }
}

void PumpMessages()
{
    constexpr int mostRounds = 50;  // a limit, because handlers may post new messages for ever
    const ScopedValue depth(s_depth, s_depth + 1);
    // A time that has already passed makes Qt hand over its waiting events without sleeping.
    ServeQt({});
    FireTimers();
    s_idleCount = 0;
    for (int round = 0; round < mostRounds; ++round) {
        ServeMessages([] { return false; });
        if (HasMessages())
            continue;
        // Tests only whether there is idle work, not whether it is due, so the 50 ms pause doesn't
        // apply here.
        if (NextIdleDue() != NEVER)
            DoIdleWork();
        ShowFrame();
        if (!HasMessages() && !IsFrameNeeded())
            return;
    }
}

bool OfferToHooks(MSG& message)
{
    if (Hooks().empty())
        return false;
    // A copy, because a filter may add or remove hooks. A hook destroyed meanwhile fails to lock
    // and is passed over.
    const auto hooks = Hooks();
    return std::ranges::any_of(hooks | std::views::reverse, [&](const auto& hook) {
        const auto filter = hook.lock();
        return filter && (*filter)(message);
    });
}

bool PreTranslate(MSG& message)
{
    return OfferToHooks(message) || CancelDragByKey(message)
           || (AfxGetApp() ? AfxGetApp()->PreTranslateMessage(&message) : OfferToParents(message));
}

bool OfferToParents(MSG& message)
{
    // Ends after the top-level window and doesn't go on to its owner. A disabled child is skipped,
    // but its parents are still asked.
    for (NodePtr node = WindowNode::Find(message.hwnd); node; node = node->parent ? node->ParentOrOwner() : nullptr) {
        const bool isControlThatIsOff = node->parent && node->HasStyle(WS_DISABLED);
        if (node->wnd && !isControlThatIsOff && node->wnd->PreTranslateMessage(&message))
            return true;
    }
    return false;
}

bool RouteMessage(MSG message)
{
    // Works on this function's own copy, so changes made by a hook or PreTranslateMessage reach
    // the window.
    if (PreTranslate(message))
        return false;
    SendMessage(message.hwnd, message.message, message.wParam, message.lParam);
    return true;
}

void PostQuitMessage(int exitCode)
{
    s_exitCode = exitCode;
    WakeLoop();
}

int TakeExitCode()
{
    return std::exchange(s_exitCode, std::nullopt).value_or(0);
}

void ServeQtNoMore()
{
    s_isQtServed = false;
}

bool IsQtServed()
{
    return s_isQtServed;
}

void WakeLoop()
{
    if (QAbstractEventDispatcher* const dispatcher = s_dispatcher)
        dispatcher->wakeUp();
}

void QueueInput(std::function<void()> deliver, Merge merge)
{
    // Only the newest entry can be replaced, which keeps the order of different inputs: of two
    // mergeable inputs, a Never and another mergeable one, the second, third and fourth remain.
    if (merge != Merge::Never && !s_input.empty() && s_input.back().merge == merge)
        s_input.pop_back();
    s_input.push_back({std::move(deliver), merge});
    WakeLoop();
}

bool TakePostedObject(LPARAM address, const std::type_info& type)
{
    PostedObject* const object = s_dispatchedObject;
    // Release comes last, so a wrong address or type leaves the object with the queue.
    return object && ToParam(object->Get()) == address && object->Is(type) && object->Release();
}

HWND& ModalWindow()
{
    static HWND s_modalWindow;
    return s_modalWindow;
}

BOOL DoDefaultIdleWork()
{
    const auto update = [](WindowNode& node) {
        if (node.IsVisible())
            node.Send(WM_IDLEUPDATECMDUI, TRUE);
    };
    // Walks a copy, as the update handlers may open or close windows.
    for (const NodePtr& topLevel : std::vector(WindowNode::TopLevels()))
        if (topLevel->IsVisible() && topLevel->TakesInput())
            topLevel->ForTree(update);
    return FALSE;
}

void CallWhenNestedLoopWaits(std::function<void()> act)
{
    s_waitingActs.push_back({s_loopsBegun, std::move(act)});
}

void TellObservers(const MSG& message)
{
    // Uses an index and reads the size anew each time, because an observer may add others, which
    // can move the vector's elements.
    for (std::size_t i = 0; i < Observers().size(); ++i)
        if (Observers()[i].message == message.message)
            (*Observers()[i].tell.lock())(message);
}

CMessageHook::CMessageHook(std::function<bool(MSG&)> filter)
    : m_filter(std::make_shared<std::function<bool(MSG&)>>(std::move(filter)))
{
    Hooks().push_back(m_filter);
}

CMessageHook::~CMessageHook()
{
    // m_filter is still alive here, so its entry can be found by comparing pointers.
    std::erase_if(Hooks(), [&](const auto& hook) { return hook.lock() == m_filter; });
}

CMessageObserver::CMessageObserver(UINT message, std::function<void(const MSG&)> observer)
    : m_observer(std::make_shared<std::function<void(const MSG&)>>(std::move(observer)))
{
    Observers().push_back({message, m_observer});
}

CMessageObserver::~CMessageObserver()
{
    std::erase_if(Observers(), [&](const Observer& observer) { return observer.tell.lock() == m_observer; });
}
