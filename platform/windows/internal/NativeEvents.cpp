// CNativeWindow: turns Qt's events into entries of our input queue.
#include "platform/windows/Question.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/internal/DesktopLink.h"
#include "platform/windows/internal/Focus.h"
#include "platform/windows/internal/Input.h"
#include "platform/windows/internal/Loop.h"
#include "platform/windows/internal/NativeWindow.h"
#include "platform/windows/internal/NonClient.h"
#include "platform/windows/internal/Painting.h"
#include "platform/windows/internal/Placement.h"

#include <QAbstractNativeEventFilter>
#include <QApplication>
#include <QKeyEvent>
#include <QTextFormat>
#include <QWindow>

namespace {

struct KeyCode {
    int qtKey;
    UINT key;
};

// clang-format off
constexpr KeyCode keyCodes[] = {
    {Qt::Key_Backspace, VK_BACK}, {Qt::Key_Tab, VK_TAB}, {Qt::Key_Backtab, VK_TAB}, {Qt::Key_Return, VK_RETURN},
    {Qt::Key_Enter, VK_RETURN}, {Qt::Key_Shift, VK_SHIFT}, {Qt::Key_Control, VK_CONTROL}, {Qt::Key_Alt, VK_MENU},
    {Qt::Key_Pause, VK_PAUSE}, {Qt::Key_CapsLock, VK_CAPITAL}, {Qt::Key_Escape, VK_ESCAPE},
    {Qt::Key_PageUp, VK_PRIOR}, {Qt::Key_PageDown, VK_NEXT}, {Qt::Key_End, VK_END}, {Qt::Key_Home, VK_HOME},
    {Qt::Key_Left, VK_LEFT}, {Qt::Key_Up, VK_UP}, {Qt::Key_Right, VK_RIGHT}, {Qt::Key_Down, VK_DOWN},
    {Qt::Key_Print, VK_SNAPSHOT}, {Qt::Key_Insert, VK_INSERT}, {Qt::Key_Delete, VK_DELETE}, {Qt::Key_Menu, VK_APPS},
    {Qt::Key_NumLock, VK_NUMLOCK}, {Qt::Key_ScrollLock, VK_SCROLL},
};
constexpr KeyCode keypadCodes[] = {
    {Qt::Key_Asterisk, VK_MULTIPLY}, {Qt::Key_Plus, VK_ADD}, {Qt::Key_Comma, VK_SEPARATOR},
    {Qt::Key_Minus, VK_SUBTRACT}, {Qt::Key_Period, VK_DECIMAL}, {Qt::Key_Slash, VK_DIVIDE},
    {Qt::Key_Clear, VK_NUMPAD5},
};
// Keys of the keypad that are arrows and the like while NumLock is off.
constexpr KeyCode keypadArrows[] = {
    {Qt::Key_Insert, VK_NUMPAD0}, {Qt::Key_End, VK_NUMPAD1}, {Qt::Key_Down, VK_NUMPAD2},
    {Qt::Key_PageDown, VK_NUMPAD3}, {Qt::Key_Left, VK_NUMPAD4}, {Qt::Key_Right, VK_NUMPAD6},
    {Qt::Key_Home, VK_NUMPAD7}, {Qt::Key_Up, VK_NUMPAD8}, {Qt::Key_PageUp, VK_NUMPAD9},
};
// clang-format on

UINT LookUp(std::span<const KeyCode> codes, int qtKey)
{
    const auto found = std::ranges::find(codes, qtKey, &KeyCode::qtKey);
    return found != codes.end() ? found->key : 0;
}

UINT KeyOf(const QKeyEvent& event)
{
    const int key = event.key();
    if (event.modifiers() & Qt::KeypadModifier) {
        if (key >= Qt::Key_0 && key <= Qt::Key_9)
            return VK_NUMPAD0 + (key - Qt::Key_0);
        if (const UINT sign = LookUp(keypadCodes, key))
            return sign;
    }
    if (key >= Qt::Key_F1 && key <= Qt::Key_F12)
        return VK_F1 + (key - Qt::Key_F1);
    return key < 0x80 ? KeyOfCharacter(static_cast<char>(key)) : LookUp(keyCodes, key);
}

Modifiers ModifiersOf(const QInputEvent& event)
{
    const Qt::KeyboardModifiers held = event.modifiers();
    return {held.testFlag(Qt::ShiftModifier), held.testFlag(Qt::ControlModifier), held.testFlag(Qt::AltModifier),
            held.testFlag(Qt::MetaModifier)};
}

// True for the repeat of a held key, which the desktop sends as a release and a press of the same moment. Qt recognises
// the pair only if both have come when it reads the release, which is not so on a busy machine.
bool IsRepeat(const QKeyEvent& event)
{
    static std::pair<quint32, quint64> s_release;
    const std::pair<quint32, quint64> stroke(event.nativeScanCode(), event.timestamp());
    if (event.type() == QEvent::KeyRelease)
        s_release = stroke;
    return event.isAutoRepeat() || (event.type() == QEvent::KeyPress && stroke == s_release && stroke.second != 0);
}

KeyInput ToKeyInput(const QKeyEvent& event)
{
    const UINT key = KeyOf(event);
    const CString text = key == VK_DELETE ? CString() : FromQt(event.text());
    const UINT digit = event.modifiers() & Qt::KeypadModifier ? LookUp(keypadArrows, event.key()) : 0;
    return {key, event.type() == QEvent::KeyPress, ModifiersOf(event), text, IsRepeat(event), digit};
}

MouseInput ToMouseInput(const QSinglePointEvent& event, UINT message, HWND topLevel)
{
    const Qt::MouseButtons held = event.buttons();
    const UINT buttons = (held & Qt::LeftButton ? MK_LBUTTON : 0) | (held & Qt::RightButton ? MK_RBUTTON : 0)
                         | (held & Qt::MiddleButton ? MK_MBUTTON : 0);
    return {message, FromQt(event.globalPosition().toPoint()), buttons, ModifiersOf(event), 0, topLevel};
}

// Converts the desktop's time of an event to our clock. The event that arrived soonest after its time shows the
// difference between the two clocks.
Clock::time_point TimeOf(quint64 timestamp)
{
    using namespace std::chrono_literals;
    constexpr int driftDivisor = 10'000;  // in 10,000 seconds the two clocks may drift apart by one
    constexpr auto longestWait = 10s;     // after a longer wait one of the clocks must have been set anew
    static Clock::duration s_offset;
    static std::optional<Clock::time_point> s_measuredAt;

    const Clock::time_point now = Clock::now(), stamp{std::chrono::milliseconds(timestamp)};
    if (!s_measuredAt || timestamp == 0 || now - (stamp + s_offset) > longestWait)
        s_offset = now - stamp;
    else
        s_offset = std::min(now - stamp, s_offset + (now - *s_measuredAt) / driftDivisor);
    s_measuredAt = now;
    return stamp + s_offset;
}

// Notices each change in the order of the windows on the screen, even when the user makes it through the desktop.
class CStackingWatch : public QAbstractNativeEventFilter {
public:
    CStackingWatch() { qGuiApp->installNativeEventFilter(this); }

    bool nativeEventFilter(const QByteArray&, void* message, qintptr*) override
    {
        const auto& news = *static_cast<const xcb_property_notify_event_t*>(message);
        if ((news.response_type & 0x7F) == XCB_PROPERTY_NOTIFY
            && (news.atom == m_list || news.atom == m_shownWorkspace || news.atom == m_workspaceOfWindow))
            QueueInput([this] { FollowStacking(AskOrder()); });
        return false;
    }

private:
    // The desktop's order of the windows. Leaves out those on another workspace: they are hidden, wherever they stand
    // in the list.
    std::vector<HWND> AskOrder() const
    {
        constexpr std::uint32_t everywhere = 0xFFFFFFFF;
        const std::vector<std::uint32_t> lowestFirst = ReadDesktopProperty(DesktopRoot(), m_list);
        const std::vector<std::uint32_t> shown = ReadDesktopProperty(DesktopRoot(), m_shownWorkspace);
        std::vector<HWND> order;
        for (const xcb_window_t window : lowestFirst | std::views::reverse) {
            for (const NodePtr& node : WindowNode::TopLevels()) {
                if (!node->native || !node->native->windowHandle() || node->native->windowHandle()->winId() != window)
                    continue;
                const std::vector<std::uint32_t> own = ReadDesktopProperty(window, m_workspaceOfWindow);
                if (own == shown || own.empty() || own.front() == everywhere)
                    order.push_back(node->hwnd);
            }
        }
        return order;
    }

    const xcb_atom_t m_list = FindDesktopAtom("_NET_CLIENT_LIST_STACKING");
    const xcb_atom_t m_shownWorkspace = FindDesktopAtom("_NET_CURRENT_DESKTOP");
    const xcb_atom_t m_workspaceOfWindow = FindDesktopAtom("_NET_WM_DESKTOP");
};

void QueueMove(const QMouseEvent& event, HWND topLevel)
{
    TimeOf(event.timestamp());  // called only because it compares the desktop's clock with ours at each event
    QueueInput([input = ToMouseInput(event, WM_MOUSEMOVE, topLevel)] { DeliverMouse(input); }, Merge::Moves);
}

// Queues a press or release. `forLeft` is the message for the left button; those for the other buttons follow at fixed
// distances.
void QueueButton(const QMouseEvent& event, UINT forLeft, HWND topLevel, Clock::time_point seen,
                 Clock::time_point pressed)
{
    const auto queue = [&](UINT press) {
        QueueInput([input = ToMouseInput(event, forLeft - WM_LBUTTONDOWN + press, topLevel), seen, pressed] {
            const CSeenPicture picture(seen, pressed);
            DeliverMouse(input);
        });
    };
    switch (event.button()) {
    case Qt::LeftButton: return queue(WM_LBUTTONDOWN);
    case Qt::RightButton: return queue(WM_RBUTTONDOWN);
    case Qt::MiddleButton: return queue(WM_MBUTTONDOWN);
    default: return;
    }
}

// Adds up the small steps of touchpads, because windows count whole notches of a wheel.
void QueueWheel(const QWheelEvent& event, HWND topLevel)
{
    static int s_rest = 0;
    MouseInput input = ToMouseInput(event, WM_MOUSEWHEEL, topLevel);
    s_rest += event.angleDelta().y();
    input.wheelDelta = s_rest / WHEEL_DELTA * WHEEL_DELTA;
    s_rest -= input.wheelDelta;
    if (input.wheelDelta != 0)
        QueueInput([input] { DeliverMouse(input); });
}

void FollowLeave()
{
    NotePointer(GetCursorPosNow());
    DeliverMouseLeft();
}

void CloseByUser(HWND hwnd)
{
    if (const NodePtr node = WindowNode::Find(hwnd); node && node->TakesInput())
        node->Send(WM_SYSCOMMAND, SC_CLOSE);
}

// Finds the clause that the user is working on: the input method gives it a background colour.
CompositionMarks MarksOf(const QInputMethodEvent& typed)
{
    const QString text = typed.preeditString();
    const auto bytes = [&](int position) { return FromQt(text.left(position)).GetLength(); };
    CompositionMarks marks{bytes(text.size())};
    for (const QInputMethodEvent::Attribute& attribute : typed.attributes()) {
        const bool isClause = attribute.type == QInputMethodEvent::TextFormat
                              && attribute.value.value<QTextFormat>().hasProperty(QTextFormat::BackgroundBrush);
        if (attribute.type == QInputMethodEvent::Cursor)
            marks.caret = bytes(attribute.start);
        else if (isClause && marks.clauseEnd == 0)
            marks.clauseBegin = bytes(attribute.start), marks.clauseEnd = bytes(attribute.start + attribute.length);
    }
    return marks;
}

void FollowApplicationState()
{
    if (QGuiApplication::applicationState() == Qt::ApplicationActive)
        return;
    ForgetKeys();
    FollowDesktopActivation(nullptr);
}

// Listens to the application's state, to the screens and to the order of the windows on them, from the first call on.
void FollowDesktop()
{
    [[maybe_unused]] static const auto connection = QObject::connect(qGuiApp, &QGuiApplication::applicationStateChanged,
                                                                     [] { QueueInput(FollowApplicationState); });
    [[maybe_unused]] static const auto screens =
        QObject::connect(qGuiApp, &QGuiApplication::screenRemoved, [] { QueueInput(FollowScreens); });
    [[maybe_unused]] static const auto& stacking = *new CStackingWatch;
}

// Makes `hwnd` the active window when the present one was never shown or has just been minimised.
void ClaimKeys(HWND hwnd)
{
    const NodePtr active = ActiveNode();
    const bool isInSight = active && active->IsVisible() && !active->HasStyle(WS_MINIMIZE);
    if (const NodePtr node = WindowNode::Find(hwnd); node && !isInSight && !KeysLeftAt())
        FollowDesktopActivation(node);
}

void QueueKey(const QKeyEvent& event, HWND topLevel, Clock::time_point seen, Clock::time_point pressed)
{
    const KeyInput input = ToKeyInput(event);
    if (!input.isDown && input.isRepeat)  // a repeat begins with a release, which is ignored: the key is still down
        return;
    QueueInput([topLevel, input, pressed, seen] {
        const CSeenPicture picture(seen, pressed);
        ClaimKeys(topLevel);
        DeliverKey(input);
    });
}

void QueueComposition(const QInputMethodEvent& typed, Clock::time_point seen, Clock::time_point pressed)
{
    QueueInput(
        [committed = FromQt(typed.commitString()), unfinished = FromQt(typed.preeditString()), marks = MarksOf(typed),
         seen, pressed] {
            const CSeenPicture picture(seen, pressed);
            DeliverComposition(committed, unfinished, marks);
        },
        typed.commitString().isEmpty() ? Merge::Compositions : Merge::Never);
}

}  // namespace

int QtKeyOf(UINT key)
{
    const auto found = std::ranges::find(keyCodes, key, &KeyCode::key);
    return found != std::end(keyCodes) ? found->qtKey : static_cast<int>(key);
}

bool CNativeWindow::event(QEvent* event)
{
    // Offscreen there is no user, and Qt's events about activation would only disturb our own state.
    return (!IsOffscreen() && QueueEvent(*event)) || QWidget::event(event);
}

bool CNativeWindow::QueueEvent(QEvent& event)
{
    FollowDesktop();
    const HWND hwnd = m_node.hwnd;
    const auto queueButton = [&](UINT forLeft) {
        const auto& mouse = static_cast<QMouseEvent&>(event);
        const Clock::time_point pressed = TimeOf(mouse.timestamp());
        QueueButton(mouse, forLeft, hwnd, FindPictureSeenAt(pressed), pressed);
        return true;
    };
    switch (event.type()) {
    case QEvent::MouseMove: QueueMove(static_cast<QMouseEvent&>(event), hwnd); return true;
    case QEvent::MouseButtonPress: return queueButton(WM_LBUTTONDOWN);
    case QEvent::MouseButtonRelease: return queueButton(WM_LBUTTONUP);
    case QEvent::MouseButtonDblClick: return queueButton(WM_LBUTTONDBLCLK);
    case QEvent::Wheel: QueueWheel(static_cast<QWheelEvent&>(event), hwnd); return true;
    case QEvent::Leave: QueueInput(FollowLeave); return false;

    case QEvent::KeyPress:
    case QEvent::KeyRelease: {
        const auto& key = static_cast<QKeyEvent&>(event);
        const Clock::time_point pressed = TimeOf(key.timestamp());
        QueueKey(key, hwnd, FindPictureSeenAt(pressed), pressed);
        return true;
    }
    case QEvent::InputMethod: {
        const Clock::time_point now = Clock::now();  // the input method doesn't tell when the key was pressed
        QueueComposition(static_cast<QInputMethodEvent&>(event), FindPictureSeenAt(now), now);
        return true;
    }

    case QEvent::Close:
        event.ignore();
        QueueInput([hwnd] { CloseByUser(hwnd); });
        return true;
    case QEvent::WindowActivate: QueueInput([hwnd] { FollowActivation(hwnd); }); return false;
    case QEvent::Move:
    case QEvent::Resize:
    case QEvent::WindowStateChange:
        if (event.spontaneous())
            QueueInput([hwnd] { FollowGeometry(hwnd); });
        return false;
    default: return false;
    }
}

// When the last picture was composed that the screen showed at `time`.
Clock::time_point CNativeWindow::FindPictureSeenAt(Clock::time_point time) const
{
    const auto later = std::ranges::upper_bound(m_pictures, time, {}, &Picture::shownAt);
    return later == m_pictures.begin() ? Clock::time_point() : std::prev(later)->composedAt;
}

void CNativeWindow::FollowActivation(HWND hwnd)
{
    const NodePtr node = WindowNode::Find(hwnd);
    const NodePtr active = ActiveNode();
    const bool oursIsNewer =
        active && active != node && active->IsVisible()
        && (!active->native || !active->native->isVisible() || active->native->m_requests & Activate);
    if (!node || !node->native || !node->native->isActiveWindow() || !node->IsVisible() || oursIsNewer)
        return;
    const NodePtr waiting = KeysLeftAt();
    const NodePtr left = waiting || !node->isModal ? waiting : active;
    if (!std::exchange(node->native->m_comesUnasked, {}).hasExpired() && left && left != node && left->native) {
        left->native->activateWindow();
        // Activating `left` may have raised it above the question, so the question is raised again.
        return waiting ? ShowQuestion() : AskForAnswer(*node->wnd);
    }
    FollowDesktopActivation(node);
    if (node->native)
        node->native->m_requests &= ~Activate;  // drops a request to activate the window, which is active already
}

void CNativeWindow::FollowGeometry(HWND hwnd)
{
    const NodePtr node = WindowNode::Find(hwnd);
    CNativeWindow* const native = node ? node->native.get() : nullptr;
    if (!native || native->HasNews() || native->IsOnItsWay())
        return;

    // The desktop may also move a window that has no frame, for example back onto the screen. While the user drags such
    // a window, the desktop still reports its former places, which are ignored.
    const bool isFramed = HasDesktopFrame(*node);
    const Qt::WindowStates states =
        isFramed && !node->isFullScreen
            ? native->windowState() & ~Qt::WindowActive
            : (native->m_states & ~Qt::WindowMinimized) | (native->windowState() & Qt::WindowMinimized);
    const Qt::WindowStates old = std::exchange(native->m_states, states);
    const bool isBack = old.testFlag(Qt::WindowMinimized) && !states.testFlag(Qt::WindowMinimized);
    if (isBack)
        NoteReturn(*node);
    if (states != old)
        node->style = (node->style & ~(WS_MINIMIZE | WS_MAXIMIZE)) | (states & Qt::WindowMinimized ? WS_MINIMIZE : 0)
                      | (states & Qt::WindowMaximized ? WS_MAXIMIZE : 0);
    // KeysLeftAt: a desktop may restore the owner of a question first and give it the keys, which it cannot take.
    if (const NodePtr waiting = KeysLeftAt(); isBack && waiting && waiting->Owns(*node))
        ::Activate(waiting);
    if (!isFramed && CaptureNode())
        return;

    // Some desktops report a new window at the screen's top left corner by mistake, and never correct that. The report
    // is believed only if the window was to stand beyond the screen's edge: desktops really move such a window.
    const CPoint asked = native->m_rect.TopLeft();
    if (!isFramed && !native->m_comesUp.hasExpired() && native->pos().isNull() && asked.x >= 0 && asked.y >= 0) {
        native->m_comesUp = {};  // if the desktop reports the corner once more, it is believed
        return native->setGeometry(ToQt(native->m_rect));
    }
    native->m_rect = FromQt(native->geometry());
    SetRect(*node, native->m_rect);
    native->m_normalRect = node->normalRect;
}

// True while the desktop has not yet carried out a change to or from maximised or full screen. What it reports until
// then is out of date.
bool CNativeWindow::IsOnItsWay() const
{
    const auto filled = [](Qt::WindowStates states) {
        return states & (states.testFlag(Qt::WindowFullScreen) ? Qt::WindowFullScreen : Qt::WindowMaximized);
    };
    return HasDesktopFrame(m_node) && !m_settles.hasExpired() && filled(m_states) != filled(windowState());
}
