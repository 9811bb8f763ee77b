// CWnd: how a message gets to its handler.
#include "platform/core/ScopeExit.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/Wnd.h"
#include "platform/windows/internal/Focus.h"
#include "platform/windows/internal/Loop.h"
#include "platform/windows/internal/WindowNode.h"

namespace {

using Arguments = MessageEntry::Arguments;
using Kind = MessageKey::Kind;

// Handlers take a CWnd pointer where the message carries a handle.
LPARAM WindowParam(std::intptr_t handle)
{
    return ToParam(CWnd::FromHandle(HWND(handle)));
}

// The parameters of a message, in the order in which CWnd's handler for it takes them.
Arguments Unpack(const MSG& message, const MessageEntry::Signature& signature)
{
    const WPARAM w = message.wParam;
    const LPARAM l = message.lParam;
    if (signature.isRaw)
        return {w, l};

    // clang-format off
    switch (message.message) {
    case WM_SIZE: case WM_INITMENUPOPUP:
    case WM_KEYDOWN: case WM_KEYUP: case WM_CHAR: case WM_SYSKEYDOWN: case WM_SYSKEYUP: case WM_SYSCHAR:
        return {w, LOWORD(l), HIWORD(l)};
    case WM_MOVE:                            return {UnpackPoint(l).x, UnpackPoint(l).y};
    case WM_NCHITTEST:                       return {l};
    // The turn is signed: -120 travels as 65416 in the high word, and only the cast makes it
    // negative again.
    case WM_MOUSEWHEEL:                      return {LOWORD(w), static_cast<short>(HIWORD(w)), l};
    // The shift keeps scroll positions that need more than 16 bits: 70000 stays 70000, while
    // HIWORD would give 4464.
    case WM_HSCROLL: case WM_VSCROLL:        return {LOWORD(w), w >> 16, WindowParam(l)};
    case WM_ACTIVATE:                        return {LOWORD(w), WindowParam(l), HIWORD(w)};
    // The first argument tells whether the receiver is the window that becomes active. Then come
    // the activated window and the deactivated one, the reverse of their order in the message.
    case WM_MDIACTIVATE:                     return {HWND(l) == message.hwnd, WindowParam(l), WindowParam(w)};
    case WM_CAPTURECHANGED:                  return {WindowParam(l)};
    case WM_SETCURSOR: case WM_MOUSEACTIVATE: return {WindowParam(w), LOWORD(l), HIWORD(l)};
    // The kind of control travels in the upper 32 bits of lParam, beside the control's handle.
    case WM_CTLCOLOR:                        return {w, WindowParam(l), l >> 32};
    case WM_SETFOCUS: case WM_KILLFOCUS: case WM_CONTEXTMENU:
        return {WindowParam(w), l};
    case WM_ERASEBKGND: case WM_SETFONT: case WM_PRINT: case WM_PRINTCLIENT:
        return {w, l};
    default:
        // A handler with a single address takes it from lParam. With any other signature the first
        // parameter is wParam.
        return signature.parameterCount == 1 && signature.startsWithAddress ? Arguments{l} : Arguments{w, l};
    }
    // clang-format on
}

// Owner-draw messages name the control inside their structure, the others directly in lParam.
HWND ControlOf(const MSG& message)
{
    switch (message.message) {
    case WM_DRAWITEM: return FromParam<DRAWITEMSTRUCT>(message.lParam)->hwndItem;
    case WM_MEASUREITEM: return FromParam<MEASUREITEMSTRUCT>(message.lParam)->hwndItem;
    default: return HWND(message.lParam);
    }
}

// Empties the list before it enables anything, so a repeated or nested call finds nothing left to
// do. Windows that have gone meanwhile are skipped.
void Unblock(WindowNode& dialog)
{
    for (const HWND other : std::exchange(dialog.blocked, {})) {
        if (CWnd* window = CWnd::FromHandle(other))
            window->EnableWindow(TRUE);
    }
}

}  // namespace

const MessageMap CWnd::s_messages{&CCmdTarget::s_messages, {}};

// Hands a message to its handler, else to DefWindowProc. Looks the window up again after each handler: one that
// declines a message may still have destroyed the window.
LRESULT CWnd::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    // Copied because a handler may delete this object. The comparison afterwards uses only the
    // copy and the address.
    const HWND self = m_hWnd;
    LRESULT result = 0;
    if (OnWndMsg(message, wParam, lParam, &result) || FromHandle(self) != this)
        return result;
    return DefWindowProc(message, wParam, lParam);
}

// Commands and notifications first take their own route. If nobody takes them and the window still
// exists, the message map gets them like any other message. A window that is gone counts as having
// handled the message, so nothing more is done with it.
BOOL CWnd::OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result)
{
    const MSG whole{m_hWnd, message, wParam, lParam};
    if (message == WM_COMMAND && (OnCommand(wParam, lParam) || FromHandle(whole.hwnd) != this))
        return *result = TRUE;
    if (message == WM_NOTIFY && (OnNotify(wParam, lParam, result) || FromHandle(whole.hwnd) != this))
        return TRUE;
    return RunMessageEntry(Kind::Message, whole, result);
}

BOOL CWnd::RunMessageEntry(Kind kind, const MSG& message, LRESULT* result)
{
    const MessageEntry* const entry = Messages().Find(kind, static_cast<int>(message.message));
    if (!entry)
        return FALSE;
    const MessageEntry::Signature& signature = entry->GetSignature();
    // Checked before the arguments are unpacked, so that the handler does not run without its
    // object. The message then counts as not handled and the result stays untouched.
    if (signature.ownedType && !TakePostedObject(message.lParam, *signature.ownedType)) {
        fmt::print(stderr, "Message {} came without the {} that its handler takes\n", message.message,
                   signature.ownedType->name());
        return FALSE;
    }

    Arguments arguments = Unpack(message, signature);
    if (kind == Kind::ReflectedMessage && message.message == WM_CTLCOLOR && !signature.isRaw)
        // the control's own handler takes only the CDC and the kind, without the control between them
        arguments[1] = arguments[2];
    *result = entry->Call(*this, arguments);
    return TRUE;
}

// Offers a message that the parent left alone to the control it is about. The answer is 0 if the
// control has no entry for it.
LRESULT CWnd::ReflectToControl(const MSG& message)
{
    LRESULT result = 0;
    if (CWnd* const control = FromHandle(ControlOf(message)))
        control->RunMessageEntry(Kind::ReflectedMessage, message, &result);
    return result;
}

BOOL CWnd::OnCommand(WPARAM wParam, LPARAM lParam)
{
    const UINT id = LOWORD(wParam);
    const HWND self = m_hWnd;
    // With an lParam of 0, the command comes from a menu, a key or a posted message. It must not run while a menu would
    // show it disabled.
    if (lParam == 0) {
        // The update handlers run first and may disable the command. A disabled command returns
        // TRUE, as if handled, so that nobody else runs it.
        CCmdUI state(id);
        OnCmdMsg(id, CN_UPDATE_COMMAND_UI, &state, nullptr);
        return !state.IsEnabled() || OnCmdMsg(id, CN_COMMAND, nullptr, nullptr);
    }

    const int event = HIWORD(wParam);
    CWnd* const control = FromHandle(HWND(lParam));
    // The control's own class comes before the window that receives the command.
    if (control && control->RunCommandEntry(Kind::ReflectedCommand, id, event, nullptr, nullptr))
        return TRUE;
    // The control's handler may have destroyed this window even though it declined the event. The
    // command is then reported as handled, without touching any member.
    return !IsWindow(self) || OnCmdMsg(id, event, nullptr, nullptr);
}

BOOL CWnd::OnNotify(WPARAM, LPARAM lParam, LRESULT* result)
{
    NotificationInfo info{FromParam<NMHDR>(lParam), result};
    if (!info.header)
        return FALSE;
    const auto id = static_cast<UINT>(info.header->idFrom);
    const int code = NotificationCode(info.header->code);
    const HWND self = m_hWnd;
    CWnd* const control = FromHandle(info.header->hwndFrom);
    if (control && control->RunCommandEntry(Kind::ReflectedCommand, id, code, &info, nullptr))
        return TRUE;
    return !IsWindow(self) || OnCmdMsg(id, code, &info, nullptr);
}

// Passes on the parameters with which the message came, so a handler that changes its own
// arguments does not affect the default. If the current message belongs to another window, nothing
// happens and the result is 0.
LRESULT CWnd::Default()
{
    const MSG* const current = CurrentMessage();
    return current && current->hwnd == m_hWnd ? DefWindowProc(current->message, current->wParam, current->lParam) : 0;
}

const MSG* CWnd::GetCurrentMessage()
{
    // An empty message stands in when none is being handled, so callers need no test for null.
    static const MSG none;
    return CurrentMessage() ? CurrentMessage() : &none;
}

BOOL CWnd::PreTranslateMessage(MSG*)
{
    return FALSE;
}

INT_PTR CWnd::OnToolHitTest(CPoint, TOOLINFO*) const
{
    return -1;
}

LRESULT CWnd::SendMessage(UINT message, WPARAM wParam, LPARAM lParam) const
{
    return ::SendMessage(m_hWnd, message, wParam, lParam);
}

BOOL CWnd::PostMessage(UINT message, WPARAM wParam, LPARAM lParam) const
{
    return ::PostMessage(m_hWnd, message, wParam, lParam);
}

void CWnd::SendMessageToDescendants(UINT message, WPARAM wParam, LPARAM lParam, BOOL deep) const
{
    const auto send = [&](WindowNode& node) { node.Send(message, wParam, lParam); };
    // Goes through a copy of the list, because a handler may create or destroy children. The
    // copied pointers also keep each node alive until its turn.
    for (const NodePtr& child : m_node ? std::vector(m_node->children) : std::vector<NodePtr>()) {
        if (deep)
            child->ForTree(send);
        else
            send(*child);
    }
}

LRESULT CWnd::SendControlEvent(int event) const
{
    // The handle in lParam is what makes OnCommand treat this as an event of a control and not as
    // a menu command.
    return ::SendMessage(HandleOf(GetOwner()), WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(), event), LPARAM(m_hWnd));
}

LRESULT CWnd::SendNotification(int event, NMHDR* record) const
{
    NMHDR plain;
    // Without a record, a plain header on the stack is enough: the message is sent, not posted, so
    // the header is needed only until the call returns.
    NMHDR& header = record ? *record : plain;
    header.hwndFrom = m_hWnd;
    header.idFrom = static_cast<UINT>(GetDlgCtrlID());
    header.code = event;
    return ::SendMessage(HandleOf(GetOwner()), WM_NOTIFY, GetDlgCtrlID(), ToParam(&header));
}

UINT_PTR CWnd::SetTimer(UINT_PTR id, UINT periodMs, std::nullptr_t)
{
    // Shorter periods are raised to this one, so a period of 0 also ticks every 10 ms at most.
    constexpr UINT shortestPeriodMs = 10;
    if (!m_node)
        return 0;
    const MSG tick{m_hWnd, WM_TIMER, static_cast<WPARAM>(id)};
    // The callback holds a copy of the message with the handle, not a pointer to this object,
    // which may be gone when the timer fires. KillTimer has to name the same window and id.
    StartTimer({m_hWnd, WM_TIMER, id}, std::chrono::milliseconds(std::max(periodMs, shortestPeriodMs)),
               [tick] { RouteMessage(tick); });
    return id;
}

BOOL CWnd::KillTimer(UINT_PTR id)
{
    return StopTimer({m_hWnd, WM_TIMER, id});
}

int CWnd::RunModalLoop()
{
    const NodePtr node = WindowNode::Of(this);
    if (!node)
        return -1;
    // Set before anything that can run a handler. If one calls EndModalLoop during the
    // preparations, the flag is already off when the loop starts, and the loop ends at once.
    node->isModal = true;
    CancelCapture();

    const NodePtr ownerNode = node->IsTopLevel() ? node->ParentOrOwner() : nullptr;
    const NodePtr owner = ownerNode ? ownerNode->Root().shared_from_this() : nullptr;
    const HWND ownerWindow = owner ? owner->hwnd : HWND();
    // Blocks the owner and the dialog that was innermost until now, so this must run before
    // ModalWindow changes. EnableWindow returns nonzero for a window that was already disabled.
    // Such a window is not recorded and stays disabled afterwards, because somebody else has to
    // enable it.
    for (const HWND other : {ownerWindow, node->IsTopLevel() ? ModalWindow() : HWND()}) {
        if (CWnd* window = FromHandle(other); window && !window->EnableWindow(FALSE))
            node->blocked.push_back(other);
    }
    // Remembered here because UnblockOthers can empty the list before the loop ends.
    const bool disablesOwner = std::ranges::count(node->blocked, ownerWindow) > 0;
    if (node->isModal && node->wnd && !node->HasStyle(WS_VISIBLE))
        node->wnd->ShowWindow(SW_SHOW);

    const ScopedValue modal(ModalWindow(), node->hwnd);
    RunLoopUntil([&] { return !node->isModal || !node->isAlive; });
    // If the flag is still on, the window was destroyed without EndModalLoop, and the result is
    // -1. Clearing it also stops the node from counting as a modal dialog in the steps below.
    const int result = std::exchange(node->isModal, false) ? -1 : node->modalResult;

    // Must come before the activation: for an owner that is still disabled, Activate would turn to
    // a dialog that blocks it.
    Unblock(*node);
    // The owner becomes active only if the dialog has disappeared or was itself active. A user who
    // has gone to another window meanwhile is not pulled back.
    if (disablesOwner && owner->wnd && (!node->IsVisible() || ActiveNode() == node))
        Activate(owner);
    return result;
}

// Only stores the result and ends the waiting; the window is neither hidden nor destroyed here.
// The wake-up makes an idle loop test its condition again.
void CWnd::EndModalLoop(int result)
{
    if (!m_node)
        return;
    m_node->modalResult = result;
    m_node->isModal = false;
    WakeLoop();
}

// Enables the blocked windows while the loop still runs. The call at the end of RunModalLoop then
// finds an empty list.
void CWnd::UnblockOthers()
{
    if (m_node)
        Unblock(*m_node);
}

BOOL CWnd::ContinueModal() const
{
    return m_node && m_node->isModal;
}

CWnd* CWnd::GetInnermostModal()
{
    return FromHandle(ModalWindow());
}
