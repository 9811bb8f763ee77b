#include "platform/windows/Question.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/UserElsewhere.h"
#include "platform/windows/Wnd.h"
#include "platform/windows/internal/Focus.h"
#include "platform/windows/internal/Input.h"
#include "platform/windows/internal/Loop.h"
#include "platform/windows/internal/NativeWindow.h"
#include "platform/windows/internal/Painting.h"
#include "platform/windows/internal/Placement.h"

namespace {

HWND s_active;
HWND s_focus;
HWND s_capture;
std::function<void()> s_restore;  // undoes the drag for which s_capture has the mouse
HWND s_keysLeftAt;  // the window that the user has chosen although a dialog blocks it; no window gets keys then
bool s_isInFront = true;

HWND HandleOf(const NodePtr& node)
{
    return node ? node->hwnd : nullptr;
}

bool CanBeActive(const NodePtr& topLevel)
{
    return topLevel->IsVisible() && topLevel->TakesInput() && !topLevel->HasExStyle(WS_EX_NOACTIVATE)
           && !topLevel->isDestroying;
}

NodePtr FirstTopLevel(const std::function<bool(const NodePtr&)>& fits)
{
    const auto found = std::ranges::find_if(WindowNode::TopLevels(), fits);
    return found != WindowNode::TopLevels().end() ? *found : nullptr;
}

// Raises the windows that own a question, because the user must see what the question is about. Hidden owners are left
// alone: raising them would only raise the other windows that they own.
void RaiseOwners(const WindowNode& question)
{
    const NodePtr owner = question.ParentOrOwner();
    if (!owner || !owner->Root().IsVisible())
        return;
    RaiseOwners(owner->Root());
    Restack(owner->Root(), &CWnd::wndTop);
}

// DialogBlocking returns the dialog that keeps a window from taking input. This is a dialog that the window owns, or
// else the one that was opened last, which must be answered first.
NodePtr DialogBlocking(const WindowNode& owner)
{
    const NodePtr own =
        FirstTopLevel([&](const NodePtr& other) { return other->isModal && CanBeActive(other) && owner.Owns(*other); });
    const NodePtr latest = WindowNode::Find(ModalWindow());
    return own || !latest || !CanBeActive(latest) ? own : latest;
}

// The window that gets the keyboard when `topLevel` loses it: its owner, else the window that had it last. Pinned
// windows are the last choice: a key meant for another window could send an order there.
NodePtr SuccessorOf(const WindowNode& topLevel)
{
    const NodePtr owner = topLevel.ParentOrOwner();
    if (owner && CanBeActive(owner->Root().shared_from_this()))
        return owner->Root().shared_from_this();
    const auto rankOf = [](const NodePtr& other) {
        return std::pair(!other->HasExStyle(WS_EX_TOPMOST), other->activatedAt);
    };
    NodePtr best;
    for (const NodePtr& other : WindowNode::TopLevels()) {
        if (CanBeActive(other) && (!best || rankOf(other) > rankOf(best)))
            best = other;
    }
    return best;
}

void MoveFocus(const NodePtr& node)
{
    const HWND next = HandleOf(node);
    if (next != s_focus)
        FinishComposition();
    const HWND old = std::exchange(s_focus, next);
    if (node)
        node->Root().lastFocus = next;
    if (old == next)
        return;
    RequestFrame();  // makes the input method follow the focus with the next frame
    SendMessage(old, WM_KILLFOCUS, WPARAM(next));
    if (s_focus == next)
        SendMessage(next, WM_SETFOCUS, WPARAM(old));
}

// Activates a window. False when a handler has activated another one meanwhile.
bool MoveActivation(const NodePtr& topLevel, UINT how)
{
    s_keysLeftAt = nullptr;
    const HWND next = HandleOf(topLevel);
    const HWND old = std::exchange(s_active, next);
    if (old == next)
        return true;
    if (topLevel) {
        topLevel->activatedAt = Clock::now();
        Restack(*topLevel, &CWnd::wndTop);
        if (s_isInFront && topLevel->native)
            topLevel->native->Ask(CNativeWindow::Activate);
    }
    SendMessage(old, WM_NCACTIVATE, FALSE);
    SendMessage(old, WM_ACTIVATE, WA_INACTIVE, LPARAM(next));
    if (s_active == next) {
        SendMessage(next, WM_NCACTIVATE, TRUE);
        SendMessage(next, WM_ACTIVATE, how, LPARAM(old));
    }
    return s_active == next;
}

void RestoreFocus(const NodePtr& topLevel)
{
    if (!topLevel)
        return MoveFocus(nullptr);
    const NodePtr last = WindowNode::Find(topLevel->lastFocus);
    // isSeen: a website that goes on unseen would otherwise get what the user types for the page before him.
    const bool isSeen = topLevel->Holds(last.get()) && (last->IsVisible() || !topLevel->IsVisible());
    MoveFocus(isSeen ? last : topLevel);
}

void CallForAnswer(WindowNode& question)
{
    if (question.HasStyle(WS_MINIMIZE))
        SetSizeState(question, question.style & WS_MAXIMIZE);
    Restack(question, &CWnd::wndTop);
    if (question.native)
        question.native->Ask(CNativeWindow::Alert);
}

void LeaveKeysAt(const WindowNode& waiting)
{
    Activate(nullptr);
    s_keysLeftAt = waiting.hwnd;
}

void MoveCapture(HWND next, std::function<void()> restore = {})
{
    s_restore.swap(restore);
    const HWND old = std::exchange(s_capture, next);
    if (old == next)
        return;
    RequestFrame();  // tells the desktop with the next frame which window has captured the mouse
    SendMessage(old, WM_CAPTURECHANGED, 0, LPARAM(next));
}

}  // namespace

NodePtr ActiveNode()
{
    return WindowNode::Find(s_active);
}

NodePtr FocusNode()
{
    return WindowNode::Find(s_focus);
}

NodePtr CaptureNode()
{
    return WindowNode::Find(s_capture);
}

void GiveFocus(const NodePtr& node)
{
    const NodePtr root = node->Root().shared_from_this();
    // remembers the window, in case a dialog must be answered before it can get the focus
    root->lastFocus = node->hwnd;
    if (!MayTakeKeys(root))
        return;
    if (root->TakesInput() && (root->HasExStyle(WS_EX_NOACTIVATE) || MoveActivation(root, WA_ACTIVE)) && node->isAlive)
        MoveFocus(node);
}

void Activate(NodePtr topLevel, UINT how)
{
    if (topLevel && !topLevel->TakesInput()) {
        const NodePtr waiting = topLevel;
        topLevel = DialogBlocking(*topLevel);
        if (!topLevel)
            return;
        if (how == WA_CLICKACTIVE)
            CallForAnswer(*topLevel);
        if (topLevel->HasStyle(WS_MINIMIZE))
            return LeaveKeysAt(*waiting);
        // raises the dialog above an earlier question, which can be answered only after it
        Restack(*topLevel, &CWnd::wndTop);
        if (topLevel->native)
            topLevel->native->Ask(CNativeWindow::Activate);
    }
    if (topLevel && (topLevel->HasExStyle(WS_EX_NOACTIVATE) || topLevel->isDestroying))
        return;
    if ((HandleOf(topLevel) != s_active || !FocusNode()) && MoveActivation(topLevel, how))
        RestoreFocus(topLevel);
}

bool MayTakeKeys(const NodePtr& topLevel)
{
    const NodePtr active = ActiveNode();
    return s_isSetOffByUser || topLevel->isModal || !active || active == topLevel || !CanBeActive(active);
}

NodePtr KeysLeftAt()
{
    const NodePtr node = WindowNode::Find(s_keysLeftAt);
    return node && !node->TakesInput() && DialogBlocking(*node) ? node : nullptr;
}

void ShowQuestion()
{
    if (const NodePtr waiting = KeysLeftAt())
        CallForAnswer(*DialogBlocking(*waiting));
}

void FollowDesktopActivation(const NodePtr& topLevel)
{
    const bool isInFront = topLevel != nullptr;
    const bool wasInFront = std::exchange(s_isInFront, isInFront);
    if (!isInFront)
        CancelCapture();
    const NodePtr question = topLevel && !topLevel->TakesInput() ? DialogBlocking(*topLevel) : nullptr;
    if (question && !topLevel->Owns(*question)) {
        Restack(*question, &CWnd::wndTop);
        LeaveKeysAt(*topLevel);  // what the user types for this window must not answer a question of another window
    } else if (!topLevel || topLevel != KeysLeftAt()) {
        Activate(topLevel);
    }
    if (isInFront != wasInFront)
        for (const HWND hwnd : CWnd::GetTopLevelWindows())
            SendMessage(hwnd, WM_ACTIVATEAPP, isInFront);
}

void GiveUpFocus(WindowNode& node, Manner manner)
{
    const bool hasFocus = node.Holds(FocusNode().get());
    if (node.parent) {
        if (hasFocus && manner == Manner::WithMessages)
            MoveFocus(node.ParentOrOwner());
        else if (hasFocus)
            s_focus = node.Root().lastFocus = node.parent->hwnd;
    } else if (s_active != node.hwnd) {
        if (hasFocus && manner == Manner::WithMessages)
            RestoreFocus(ActiveNode());
    } else if (manner == Manner::WithMessages) {
        Activate(SuccessorOf(node));
    } else {
        s_active = s_focus = nullptr;
        PostCall(HandleOf(SuccessorOf(node)), [successor = HandleOf(SuccessorOf(node))] {
            if (!s_active)
                Activate(WindowNode::Find(successor));
        });
    }
}

void GiveUpCapture(WindowNode& node, Manner manner)
{
    if (!node.Holds(CaptureNode().get()))
        return;
    if (manner == Manner::Silently)
        s_capture = nullptr;
    // A window that is being destroyed may have lost already what its drag would put back.
    if (node.isDestroying)
        ReleaseCapture();
    else
        CancelCapture();
}

void CancelCapture()
{
    if (s_capture)
        DropRelease();
    SendMessage(s_capture, WM_CANCELMODE);
    ReleaseCapture();
}

void UndoDrag()
{
    const HWND dragged = s_capture;
    const auto restore = std::exchange(s_restore, {});
    ReleaseCapture();
    if (restore && IsWindow(dragged))
        restore();
}

bool CancelDragByKey(const MSG& message)
{
    const bool isKey = message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN;
    const bool isModifier = message.wParam == VK_SHIFT || message.wParam == VK_CONTROL || message.wParam == VK_MENU;
    if (!s_capture || !isKey || isModifier)
        return false;
    CancelCapture();
    return message.wParam == VK_ESCAPE;
}

BOOL ReleaseCapture()
{
    MoveCapture(nullptr);
    return TRUE;
}

void AskForAnswer(CWnd& question)
{
    if (const NodePtr node = WindowNode::Of(&question)) {
        RaiseOwners(*node);
        CallForAnswer(*node);
    }
}

bool IsUserElsewhere(const CWnd& window)
{
    const CWnd* const focus = CWnd::GetFocus();
    return !window.IsWindowVisible()
           || (focus && focus != &window && !window.IsChild(focus) && !focus->IsChild(&window));
}

CWnd* CWnd::SetFocus()
{
    const NodePtr node = WindowNode::Of(this);
    if (!node || node->isDestroying || (node->parent && node->HasStyle(WS_DISABLED)))
        return nullptr;
    const HWND old = s_focus;
    GiveFocus(node);
    return FromHandle(old);
}

CWnd* CWnd::GetFocus()
{
    return FromHandle(s_focus);
}

CWnd* CWnd::GetActiveWindow()
{
    return FromHandle(s_active);
}

BOOL CWnd::SetForegroundWindow()
{
    if (!m_node)
        return FALSE;
    const NodePtr root = m_node->Root().shared_from_this();
    if (root->HasStyle(WS_MINIMIZE))
        SetSizeState(*root, root->style & WS_MAXIMIZE);
    if (root->isModal)
        RaiseOwners(*root);
    if (!MayTakeKeys(root)) {
        Restack(*root, &wndTop);
        return TRUE;
    }
    Activate(root);
    if (root->native && !root->HasExStyle(WS_EX_NOACTIVATE))
        root->native->Ask(CNativeWindow::Activate);
    return TRUE;
}

CWnd* CWnd::GetForegroundWindow()
{
    return s_isInFront ? GetActiveWindow() : nullptr;
}

CWnd* CWnd::SetCapture(std::function<void()> restore)
{
    const HWND old = s_capture;
    if (m_node)
        MoveCapture(m_hWnd, std::move(restore));
    return FromHandle(old);
}

void CWnd::CancelDrag()
{
    if (HasCapture())
        CancelCapture();
}

CWnd* CWnd::GetCapture()
{
    return FromHandle(s_capture);
}

void CWnd::TrackMouseEvent()
{
    if (m_node)
        WatchMouse(m_hWnd);
}

void CWnd::SetInputCaret(const CRect& clientRect)
{
    if (!m_node)
        return;
    m_node->keepsInputMethodOff = false;
    if (std::exchange(m_node->inputCaret, clientRect) != clientRect)
        RequestFrame();
}

void KeepInputMethodOff(const CWnd& window)
{
    const NodePtr node = WindowNode::Of(&window);
    if (!node || std::exchange(node->keepsInputMethodOff, true))
        return;
    node->inputCaret.reset();
    RequestFrame();
}
