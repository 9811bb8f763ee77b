// CNativeWindow: brings the desktop's window in line with ours. NativeEvents.cpp does the reverse.
#include "platform/windows/internal/NativeWindow.h"

#include "platform/drawing/Theme.h"
#include "platform/drawing/internal/Canvas.h"
#include "platform/resources/Resources.h"
#include "platform/windows/internal/DesktopLink.h"
#include "platform/windows/internal/Focus.h"
#include "platform/windows/internal/Input.h"
#include "platform/windows/internal/Loop.h"
#include "platform/windows/internal/NonClient.h"
#include "platform/windows/internal/Painting.h"
#include "platform/windows/internal/Placement.h"

#include <QApplication>
#include <QPaintEvent>
#include <QTimer>
#include <QWindow>

using namespace std::chrono_literals;

namespace {

constexpr UINT IDS_PROGRAM_TITLE = 57344;

Qt::WindowFlags FlagsOf(const WindowNode& node)
{
    if (node.HasExStyle(WS_EX_NOACTIVATE)) {
        // WindowTransparentForInput: without this a tip that disappears at a press would also take the release, which
        // belongs to the window below.
        const auto pointer = node.HasExStyle(WS_EX_TRANSPARENT) ? Qt::WindowTransparentForInput : Qt::WindowFlags();
        return Qt::ToolTip | Qt::FramelessWindowHint | Qt::WindowDoesNotAcceptFocus | pointer;
    }

    // Qt::Dialog with an owner that never shows would belong to all windows of the program: some desktops minimise it
    // with any of them.
    const NodePtr owner = node.ParentOrOwner();
    const bool isOwned = owner && (owner->Root().native || node.isModal) && !node.HasExStyle(WS_EX_APPWINDOW);
    Qt::WindowFlags flags = node.HasExStyle(WS_EX_TOOLWINDOW)    ? Qt::Tool
                            : isOwned && node.HasStyle(WS_POPUP) ? Qt::Dialog
                                                                 : Qt::Window;
    flags.setFlag(Qt::WindowStaysOnTopHint, StaysOnTop(node));
    if (!HasDesktopFrame(node))
        return flags | Qt::FramelessWindowHint;
    flags.setFlag(Qt::WindowCloseButtonHint, node.HasStyle(WS_SYSMENU));
    flags.setFlag(Qt::WindowMinimizeButtonHint, node.HasStyle(WS_MINIMIZEBOX));
    flags.setFlag(Qt::WindowMaximizeButtonHint, node.HasStyle(WS_MAXIMIZEBOX));
    return flags | Qt::CustomizeWindowHint | Qt::WindowTitleHint;
}

Qt::WindowStates StatesOf(const WindowNode& node)
{
    Qt::WindowStates states;
    states.setFlag(Qt::WindowMinimized, node.HasStyle(WS_MINIMIZE));
    states.setFlag(Qt::WindowMaximized, node.HasStyle(WS_MAXIMIZE));
    states.setFlag(Qt::WindowFullScreen, node.isFullScreen);
    return states;
}

// True when there is a window manager. Without one a window must take the size of the screen by itself.
bool HasWindowManager()
{
    if (IsOffscreen())
        return false;
    const auto question = xcb_get_window_attributes(DesktopLink(), DesktopRoot());
    const auto attributes = Owned(xcb_get_window_attributes_reply(DesktopLink(), question, nullptr));
    return attributes && attributes->all_event_masks & XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT;
}

xcb_window_t GetDesktopOwner(xcb_window_t window)
{
    const std::vector<std::uint32_t> owner = ReadDesktopProperty(window, XCB_ATOM_WM_TRANSIENT_FOR);
    return owner.empty() ? XCB_NONE : owner.front();
}

// Tells the desktop which window owns a shown window. Qt does so only when a window comes up.
void SetDesktopOwner(xcb_window_t window, xcb_window_t owner)
{
    if (owner == XCB_NONE)
        xcb_delete_property(DesktopLink(), window, XCB_ATOM_WM_TRANSIENT_FOR);
    else
        xcb_change_property(DesktopLink(), XCB_PROP_MODE_REPLACE, window, XCB_ATOM_WM_TRANSIENT_FOR, XCB_ATOM_WINDOW,
                            32, 1, &owner);
}

// Names the program in task lists that show all its windows as one entry. These read the name of the windows' leader, an
// unseen window, which Qt names like the program's file.
void NameProgram(xcb_window_t window)
{
    const std::vector<std::uint32_t> leader = ReadDesktopProperty(window, FindDesktopAtom("WM_CLIENT_LEADER"));
    const CString name = LoadString(IDS_PROGRAM_TITLE);
    if (!leader.empty())
        xcb_change_property(DesktopLink(), XCB_PROP_MODE_REPLACE, leader.front(), FindDesktopAtom("_NET_WM_NAME"),
                            FindDesktopAtom("UTF8_STRING"), 8, name.size(), name.data());
}

// An event by which a program asks the window manager for something.
union ManagerRequest {
    xcb_configure_request_event_t configure;
    xcb_client_message_event_t message;
    char bytes[32];  // the length of every event
};

void SendToWindowManager(const ManagerRequest& request)
{
    xcb_send_event(DesktopLink(), false, DesktopRoot(),
                   XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY, request.bytes);
}

// True when the desktop shows a window above another one already.
bool StandsAbove(xcb_window_t window, xcb_window_t other)
{
    static const xcb_atom_t s_list = FindDesktopAtom("_NET_CLIENT_LIST_STACKING");
    const std::vector<std::uint32_t> lowestFirst = ReadDesktopProperty(DesktopRoot(), s_list);
    return std::find(std::ranges::find(lowestFirst, other), lowestFirst.end(), window) != lowestFirst.end();
}

// Raises a window above our others, and leaves the keyboard where it is. Some desktops give it to each window that asks
// to be the topmost, but to none that asks to stand above a certain other.
void RaiseWithoutKeys(const WindowNode& node)
{
    const std::vector<NodePtr>& topmostFirst = WindowNode::TopLevels();
    const auto self = std::ranges::find(topmostFirst, &node, &NodePtr::get);
    const auto below = std::find_if(self + 1, topmostFirst.end(), [](const NodePtr& other) {
        return other->native && other->native->isVisible() && !other->HasStyle(WS_MINIMIZE);
    });
    if (below == topmostFirst.end())
        return;
    const xcb_window_t window = node.native->windowHandle()->winId();
    const xcb_window_t sibling = (*below)->native->windowHandle()->winId();
    // KWin would lower a main window that stands there already, even below other programs. Dialogs and pinned windows
    // always ask: the desktop may be about to raise another window over them.
    if (node.native->windowType() == Qt::Window && !StaysOnTop(node) && StandsAbove(window, sibling))
        return;
    ManagerRequest request{};
    request.configure.response_type = XCB_CONFIGURE_REQUEST;
    request.configure.stack_mode = XCB_STACK_MODE_ABOVE;
    request.configure.parent = DesktopRoot();
    request.configure.window = window;
    request.configure.sibling = sibling;
    request.configure.value_mask = XCB_CONFIG_WINDOW_SIBLING | XCB_CONFIG_WINDOW_STACK_MODE;
    SendToWindowManager(request);
}

// Has a maximised window fill the screen, or ends that. Qt would end the maximised state for a moment, and a desktop may
// then forget the window's normal size.
void AskForFullScreen(xcb_window_t window, bool fills)
{
    static const xcb_atom_t s_state = FindDesktopAtom("_NET_WM_STATE");
    static const xcb_atom_t s_fullScreen = FindDesktopAtom("_NET_WM_STATE_FULLSCREEN");
    constexpr std::uint32_t byProgram = 1;
    ManagerRequest request{};
    request.message.response_type = XCB_CLIENT_MESSAGE;
    request.message.format = 32;
    request.message.window = window;
    request.message.type = s_state;
    request.message.data = {.data32 = {fills, s_fullScreen, XCB_NONE, byProgram}};
    SendToWindowManager(request);
}

NodePtr MainWindowBelow(const WindowNode& node)
{
    const auto found = std::ranges::find_if(WindowNode::TopLevels(), [&](const NodePtr& other) {
        return !other->owner && !other->HasExStyle(WS_EX_TOPMOST) && other->native && other->IsVisible()
               && !other->HasStyle(WS_MINIMIZE) && other->rect.Intersects(node.rect);
    });
    return found != WindowNode::TopLevels().end() ? *found : nullptr;
}

QWindow* OwnerWindowOf(const WindowNode& node)
{
    const NodePtr owner = node.ParentOrOwner();
    const CNativeWindow* const native = owner ? owner->Root().native.get() : nullptr;
    return native && native->isVisible() ? native->windowHandle() : nullptr;
}

QRect Widened(const QRect& rect, int margin)
{
    return rect.adjusted(-margin, -margin, margin, margin);
}

}  // namespace

void CNativeWindow::UpdateAll()
{
    const std::vector<NodePtr> topLevels = WindowNode::TopLevels();
    for (const NodePtr& node : topLevels)
        if (node->native && node->native->isVisible())
            // UpdateTie must run before any window fills the screen: that window would hide the pinned windows for a
            // moment.
            node->native->UpdateTie();
    // goes from the lowest window to the topmost, so that owners come before the windows that they own
    for (const NodePtr& node : topLevels | std::views::reverse)
        Update(*node);
}

void CNativeWindow::ShowNow(WindowNode& topLevel)
{
    if (IsOffscreen() || !IsQtServed())
        return;
    const NodePtr held = topLevel.shared_from_this();
    const bool wasShown = topLevel.native && topLevel.native->isVisible();
    if (!wasShown)
        PaintTreeNow(topLevel);
    const QRegion changed = topLevel.changed;
    Update(topLevel);

    // isPending is true until the desktop has put the window on the screen. Nothing can be drawn before that.
    const auto isPending = [&] {
        return topLevel.native && topLevel.native->isVisible() && !topLevel.native->windowHandle()->isExposed();
    };
    for (const QDeadlineTimer limit(200); !wasShown && isPending() && !limit.hasExpired();)
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    if (topLevel.native)
        topLevel.native->repaint(changed);
}

int CNativeWindow::FinenessOf(const WindowNode& topLevel)
{
    EnsureQtApplication();
    return qCeil(topLevel.native ? topLevel.native->devicePixelRatioF() : qGuiApp->devicePixelRatio());
}

CNativeWindow::CNativeWindow(WindowNode& node)
    : QWidget(nullptr, FlagsOf(node))
    , m_node(node)
    , m_fineness(FinenessOf(node))
{
    setAttribute(Qt::WA_OpaquePaintEvent);
    setAttribute(Qt::WA_NoSystemBackground);
    setMouseTracking(true);
    setCursor(ToQCursor(GetCursor()));
    setFocus();
}

CNativeWindow::~CNativeWindow()
{
    if (m_hasGrab)
        windowHandle()->setMouseGrabEnabled(false);
    hide();
}

void CNativeWindow::Ask(Request request)
{
    m_requests |= request;
    RequestFrame();
}

void CNativeWindow::Update(WindowNode& node)
{
    const auto shows = [&] { return node.IsTopLevel() && node.IsVisible() && !node.rect.IsRectEmpty(); };
    const bool hasDesktopGrips = shows() && HasDesktopFrame(node) && node.HasStyle(WS_THICKFRAME);
    const MINMAXINFO limits =
        hasDesktopGrips && (!node.native || node.native->m_rect != node.rect) ? AskSizeLimits(node) : MINMAXINFO();
    if (shows() && !node.native)
        node.native = std::make_unique<CNativeWindow>(node);
    CNativeWindow* const native = node.native.get();
    if (!native)
        return;

    native->UpdateGrab();
    if (!shows())
        return native->hide();
    native->UpdateAttributes();
    native->UpdateGeometry(limits);
    native->UpdateInputMethod();
    if (!native->isVisible())
        native->Show();
    native->UpdateTie();
    native->UpdateFineness();
    native->m_composedAt = Clock::now();
    QRegion changed = std::exchange(node.changed, {});
    // With a fractional scale, the pixels beside a changed part are mixed with it, so they must be drawn again, too.
    if (!native->HasWholePixels())
        for (const QRect& rect : QRegion(changed))
            changed += Widened(rect, 1);
    native->update(changed);
    native->DoRequests();
}

void CNativeWindow::UpdateAttributes()
{
    setWindowTitle(ToQt(m_node.text));
    if (const Qt::WindowFlags flags = FlagsOf(m_node); windowHandle() && flags != windowFlags()) {
        overrideWindowFlags(flags);  // setWindowFlags would hide the window and make a new one
        windowHandle()->setFlags(flags);
    }
    if (qRound(windowOpacity() * 255) != m_node.opacity)
        setWindowOpacity(m_node.opacity / 255.0);
    if (mask() != m_node.shape.value_or(QRegion()))
        setMask(m_node.shape.value_or(QRegion()));
    if (m_icon != m_node.icon.GetSurface()) {
        m_icon = m_node.icon.GetSurface();
        setWindowIcon(m_icon ? QIcon(QPixmap::fromImage(m_icon->GetImage())) : QIcon());
        // Task lists also show floating windows, which have no icon of their own.
        if (QApplication::windowIcon().isNull())
            QApplication::setWindowIcon(windowIcon());
    }
}

bool CNativeWindow::HasNews() const
{
    return m_rect != m_node.rect || m_states != StatesOf(m_node);
}

void CNativeWindow::UpdateGeometry(const MINMAXINFO& limits)
{
    if (isVisible() && !HasNews())
        return;
    // Waits while the desktop is still changing the window's state: Qt would compare the new state with a passing one,
    // and not ask for the whole change.
    if (isVisible() && IsOnItsWay())
        return RequestFrame();

    const Qt::WindowStates states = StatesOf(m_node);
    const Qt::WindowStates before = std::exchange(m_states, states);
    // The desktop gives the keyboard to a window that it restores, but not to one that is newly shown. So a window that
    // should not be active is hidden first.
    if ((before & ~states).testFlag(Qt::WindowMinimized) && ActiveNode().get() != &m_node)
        hide();
    if (before != states && !states)
        setWindowState(states);

    if (std::exchange(m_rect, m_node.rect) != m_node.rect) {
        const bool isFixed = HasDesktopFrame(m_node) && !m_node.HasStyle(WS_THICKFRAME) && !states;
        setMinimumSize(isFixed ? ToQt(m_rect.Size()) : QSize(limits.ptMinTrackSize.x, limits.ptMinTrackSize.y));
        setMaximumSize(isFixed ? ToQt(m_rect.Size()) : QSize(limits.ptMaxTrackSize.x, limits.ptMaxTrackSize.y));
    }

    // The desktop chooses the size of a maximised or full-screen window, and later restores the normal one.
    const CRect normalBefore = std::exchange(m_normalRect, m_node.normalRect);
    const bool isSizedByDesktop = (states & filling || (before & filling && m_normalRect == normalBefore))
                                  && HasDesktopFrame(m_node) && HasWindowManager();
    if (!isSizedByDesktop)
        setGeometry(ToQt(m_rect));
    else if (!isVisible() || m_normalRect != normalBefore)
        setGeometry(ToQt(m_normalRect));
    const bool staysMaximized = before & states & Qt::WindowMaximized;
    if (isSizedByDesktop && isVisible() && staysMaximized && (before ^ states) == Qt::WindowFullScreen)
        AskForFullScreen(windowHandle()->winId(), m_node.isFullScreen);
    else if (states)
        setWindowState(states);
    if (isSizedByDesktop)
        FollowAfter(before == states ? 0ms : 1s);
}

// Asks for the window's real place and state after a while: a desktop that leaves the window as it was sends no event.
void CNativeWindow::FollowAfter(std::chrono::milliseconds timeToSettle)
{
    m_settles.setRemainingTime(timeToSettle);
    QTimer::singleShot(timeToSettle, this, [hwnd = m_node.hwnd] { QueueInput([hwnd] { FollowGeometry(hwnd); }); });
}

// Makes a pinned window belong to the full-screen window below it, until that leaves full screen. Desktops put a
// full-screen window with the focus above all pinned windows, except those that belong to it.
void CNativeWindow::UpdateTie()
{
    // A minimised window must not be tied: it might be restored together with the window that it belongs to.
    if (IsOffscreen() || m_node.HasStyle(WS_MINIMIZE))
        return;
    const NodePtr page = MainWindowBelow(m_node), owner = m_node.ParentOrOwner();
    const bool fillsAlready = page && page->native->m_states & Qt::WindowFullScreen;
    const bool staysOnTop = StaysOnTop(m_node) && !m_node.HasExStyle(WS_EX_NOACTIVATE);
    const bool isTied = staysOnTop && page && (fillsAlready || page->isFullScreen) && !page->Owns(m_node)
                        && !(owner && owner->Root().HasExStyle(WS_EX_TOPMOST));
    const xcb_window_t tie = isTied ? page->native->windowHandle()->winId() : XCB_NONE;
    const xcb_window_t old = std::exchange(m_tie, tie);
    if (tie == old)
        return;

    const xcb_window_t window = windowHandle()->winId();  // the widget's own winId may be out of date
    if (old == XCB_NONE)
        m_tieBefore = GetDesktopOwner(window);
    SetDesktopOwner(window, isTied ? tie : m_tieBefore);
    if (!isTied || fillsAlready) {  // restores the order of the windows, which the desktop has just changed
        m_requests |= Raise;
        RaiseQuestionsAbove(m_node);
    }
}

void CNativeWindow::UpdateInputMethod()
{
    const WindowNode* typist = FocusNode().get();
    // Finds the window around the focus that uses the input method. The search ends at a form inside a page: the form
    // takes only numbers and keys, even if the page uses the input method.
    while (typist && !typist->inputCaret)
        typist = typist->keepsInputMethodOff || typist->HasExStyle(WS_EX_CONTROLPARENT) ? nullptr : typist->parent;
    const NodePtr capture = CaptureNode();
    // An open menu takes letters as access keys, without the input method.
    const bool hasMenu = capture && !m_node.Holds(capture.get()) && GetCompositionText().empty();
    std::optional<CRect> caret;
    if (typist && !hasMenu && ActiveNode().get() == &m_node)
        caret = *typist->inputCaret + (typist->ClientScreenOrigin() - m_node.rect.TopLeft());
    if (std::exchange(m_caret, caret) == caret)
        return;
    setAttribute(Qt::WA_InputMethodEnabled, caret.has_value());
    QGuiApplication::inputMethod()->update(Qt::ImEnabled | Qt::ImCursorRectangle);
}

// Draws the window anew when it has come to a screen with another scale.
void CNativeWindow::UpdateFineness()
{
    if (const int fineness = FinenessOf(m_node); std::exchange(m_fineness, fineness) != fineness) {
        DropPictures(m_node);
        InvalidateTree(m_node);
    }
}

// Grabs the mouse for the window with the capture. Without this, the desktop reports the pointer outside our windows
// only while a button is down, which is not enough for an open menu.
void CNativeWindow::UpdateGrab()
{
    const NodePtr capture = CaptureNode();
    const bool wantsGrab = capture && m_node.Holds(capture.get()) && m_node.IsVisible() && isVisible();
    if (wantsGrab != m_hasGrab && !IsOffscreen())
        m_hasGrab = windowHandle()->setMouseGrabEnabled(wantsGrab) && wantsGrab;
}

void CNativeWindow::Show()
{
    const bool isActive = ActiveNode().get() == &m_node;
    const bool comesBack = windowHandle();
    setAttribute(Qt::WA_ShowWithoutActivating, !isActive);
    winId();  // creates the QWindow that windowHandle() returns
    // Must run before the first window shows: task lists read the program's name only once.
    if (static bool isNamed = IsOffscreen(); !std::exchange(isNamed, true))
        NameProgram(windowHandle()->winId());
    windowHandle()->setTransientParent(OwnerWindowOf(m_node));
    m_pictures.clear();
    m_comesUp.setRemainingTime(2000);
    m_comesUnasked = isActive ? QDeadlineTimer() : m_comesUp;
    m_tie = XCB_NONE;  // 0, since Qt gives the window its usual owner again when it is shown
    setVisible(true);
    // Sets WindowStaysOnTopHint again for a window that was hidden: the desktop forgets it, sometimes only now.
    if (const Qt::WindowFlags flags = windowFlags(); comesBack && flags & Qt::WindowStaysOnTopHint) {
        windowHandle()->setFlags(flags & ~Qt::WindowStaysOnTopHint);
        windowHandle()->setFlags(flags);
    }
    // Changes WindowTransparentForInput twice: the desktop hears of it only when it changes on a shown window.
    if (const Qt::WindowFlags flags = windowFlags(); flags & Qt::WindowTransparentForInput) {
        windowHandle()->setFlags(flags & ~Qt::WindowTransparentForInput);
        windowHandle()->setFlags(flags);
    }
    m_requests = (m_requests & Alert) | (isActive ? Activate : 0);
    UpdateGrab();
}

void CNativeWindow::DoRequests()
{
    const int requests = std::exchange(m_requests, 0);
    if (IsOffscreen())
        return;
    const bool isActive = ActiveNode().get() == &m_node;
    if (requests & (Raise | Activate)) {
        if (isActive || m_node.HasExStyle(WS_EX_NOACTIVATE) || !HasWindowManager())
            raise();
        else
            RaiseWithoutKeys(m_node);
        update(0, 0, 1, 1);  // without this an idle program never sends the request
    }
    // Qt would activate a minimised window later, when it is restored.
    if (requests & Activate && isActive && !m_node.HasStyle(WS_MINIMIZE))
        activateWindow();
    if (requests & Alert) {
        QApplication::alert(this);
        QApplication::beep();
    }
}

void CNativeWindow::DrawPictures(QPainter& painter, const QRegion& region)
{
    for (const Layer& layer : CollectLayers(m_node, region)) {
        CSurface& surface = *layer.surface;
        for (const QRect& rect : layer.region) {
            // One rectangle at a time: with a region Qt hands each image to other threads, and waits for them.
            painter.setClipRect(rect);
            if (surface.HasPixels())
                painter.drawImage(ToQt(layer.origin), surface.GetImage());
            else if (surface.IsOpaque())  // a window that was not painted yet shows its background colour
                painter.fillRect(rect, ToQColor(surface.GetGround()));
        }
    }
    painter.setClipping(false);
    for (const CRect& band : m_node.bands)
        painter.fillRect(ToQt(band), ToQBrush(BandBrush()));
}

// Joins the pictures of all windows and then reduces them as one. Reduced one by one, they would leave gaps.
void CNativeWindow::DrawReduced(QPainter& painter, const QRect& part)
{
    const QRect area = Widened(part, 2);
    QImage joined(area.size() * m_fineness, QImage::Format_RGB32);
    joined.setDevicePixelRatio(m_fineness);
    joined.fill(ToQColor(GetTheme().page));  // this colour shows beyond the window's edge
    QPainter joining(&joined);
    joining.translate(-area.topLeft());
    DrawPictures(joining, area);
    joining.end();

    // Leaves out the outermost pixels, which have no neighbours to be mixed with.
    painter.setClipRect(Widened(part, 1));
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawImage(area.topLeft(), joined);
}

void CNativeWindow::paintEvent(QPaintEvent* event)
{
    QPainter painter(this);
    if (HasWholePixels())
        DrawPictures(painter, event->region());
    else
        for (const QRect& rect : event->region())
            DrawReduced(painter, rect);

    constexpr std::size_t rememberedPictures = 128;
    if (m_pictures.size() == rememberedPictures)
        m_pictures.erase(m_pictures.begin());
    const Clock::time_point now = Clock::now();
    if (m_pictures.empty()) {  // the first picture: only now can the window be seen
        m_node.placedAt = now;
        if (m_node.unaskedAt != Clock::time_point())
            m_node.unaskedAt = now;
    }
    m_pictures.push_back({m_composedAt, now});
}

QVariant CNativeWindow::inputMethodQuery(Qt::InputMethodQuery query) const
{
    return query == Qt::ImCursorRectangle && m_caret ? ToQt(*m_caret) : QWidget::inputMethodQuery(query);
}
