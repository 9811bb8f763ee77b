/*
 * Keeps the windows in a table from handle to node and ties each node to its CWnd object. Make
 * enters a window in the table and the message queue, and Remove takes it out of both. Send passes
 * a message to the object and notes it as the current one meanwhile. Parents are plain pointers,
 * but owners are handles, looked up at each use.
 */
#include "platform/windows/internal/WindowNode.h"

#include "platform/core/ScopeExit.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/InTimer.h"
#include "platform/windows/internal/Loop.h"
#include "platform/windows/internal/MessageQueue.h"
#include "platform/windows/internal/NativeWindow.h"

namespace {

const MSG* s_currentMessage = nullptr;
bool s_isInTimer = false;

// The table of all windows. Never destroyed, because static windows may be destroyed after everything else.
std::unordered_map<HWND, NodePtr>& Table()
{
    static auto& table = *new std::unordered_map<HWND, NodePtr>;
    return table;
}

// A number for a new window. The same number comes again only after four thousand million others.
HWND NextHandle()
{
    static std::uint32_t s_last = 0x10000;
    // When the number wraps round, this skips zero, the null handle, and the handles still in use.
    while (++s_last == 0 || Table().contains(HWND(s_last))) {
    }
    return HWND(s_last);
}

}  // namespace

WindowNode::WindowNode() = default;
WindowNode::~WindowNode() = default;

NodePtr WindowNode::Make(CWnd& window)
{
    EnsureQtApplication();
    auto node = std::make_shared<WindowNode>();
    node->hwnd = NextHandle();
    node->AttachTo(&window);
    Table().emplace(node->hwnd, node);
    CMessageQueue::Get().AddWindow(node->hwnd);
    return node;
}

NodePtr WindowNode::Find(HWND hwnd)
{
    const auto found = Table().find(hwnd);
    return found != Table().end() ? found->second : nullptr;
}

NodePtr WindowNode::Of(const CWnd* window)
{
    return window && window->m_node ? window->m_node->shared_from_this() : nullptr;
}

std::vector<NodePtr>& WindowNode::TopLevels()
{
    static auto& topLevels = *new std::vector<NodePtr>;
    return topLevels;
}

void WindowNode::AttachTo(CWnd* window)
{
    if (CWnd* const old = std::exchange(wnd, window)) {
        old->m_hWnd = nullptr;
        old->m_node = nullptr;
    }
    if (window) {
        window->m_hWnd = hwnd;
        window->m_node = this;
    }
}

void WindowNode::Remove()
{
    // Keeps the node alive to the end, since the table may hold the last other reference to it.
    const NodePtr self = shared_from_this();
    CWnd* const window = wnd;
    isAlive = false;
    style &= ~WS_VISIBLE;
    Unlink();
    AttachTo(nullptr);
    native.reset();
    Table().erase(hwnd);
    CMessageQueue::Get().RemoveWindow(hwnd);
    StopTimersOf(hwnd);
    // Comes last, when nothing leads to the window any more, because an override may delete the
    // CWnd object.
    if (window)
        window->PostNcDestroy();
}

LRESULT WindowNode::Send(UINT message, WPARAM wParam, LPARAM lParam)
{
    if (!wnd)
        return 0;
    const MSG sent{hwnd, message, wParam, lParam, GetCursorPos()};
    const ScopedValue current(s_currentMessage, &sent);
    // Stays true for messages sent from within a WM_TIMER handler, so a WM_SIZE that it causes
    // counts as in the timer, too.
    const ScopedValue timer(s_isInTimer, s_isInTimer || message == WM_TIMER);
    const LRESULT result = wnd->WindowProc(message, wParam, lParam);
    TellObservers(sent);
    return result;
}

const MSG* CurrentMessage()
{
    return s_currentMessage;
}

bool IsInTimer()
{
    return s_isInTimer;
}

COLORREF WindowNode::GetBorderColor() const
{
    return wnd ? wnd->GetBorderColor() : GetTheme().line;
}

WindowNode& WindowNode::Root()
{
    return parent ? parent->Root() : *this;
}

NodePtr WindowNode::ParentOrOwner() const
{
    // An owner that has been destroyed is no longer in the table, which gives null.
    return parent ? parent->shared_from_this() : Find(owner);
}

std::vector<NodePtr>& WindowNode::Siblings()
{
    return parent ? parent->children : TopLevels();
}

bool WindowNode::Holds(const WindowNode* other) const
{
    return other && (other == this || Holds(other->parent));
}

bool WindowNode::Owns(const WindowNode& topLevel) const
{
    const NodePtr above = Find(topLevel.owner);
    // The owner may be a child window, hence Holds. Ownership also passes on: if A owns B and B
    // owns C, then A owns C.
    return above && (Holds(above.get()) || Owns(above->Root()));
}

void WindowNode::Unlink()
{
    // Must come before `parent` is cleared, since Siblings chooses the list by it.
    std::erase(Siblings(), shared_from_this());
    parent = nullptr;
}

void WindowNode::ForTree(const std::function<void(WindowNode&)>& visit)
{
    const NodePtr self = shared_from_this();
    visit(*this);
    // Walks a copy, because `visit` may add or remove children. Those removed meanwhile are
    // skipped by isAlive.
    for (const NodePtr& child : std::vector(children))
        if (child->isAlive)
            child->ForTree(visit);
}

bool WindowNode::IsVisible() const
{
    return HasStyle(WS_VISIBLE) && (!parent || parent->IsVisible());
}

bool WindowNode::TakesInput() const
{
    return !HasStyle(WS_DISABLED) && (!parent || parent->TakesInput());
}

CPoint WindowNode::ScreenOrigin() const
{
    return parent ? parent->ClientScreenOrigin() + rect.TopLeft() : rect.TopLeft();
}
