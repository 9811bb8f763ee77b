// CWnd: what happens with messages that a window's class does not handle.
#include "platform/drawing/DC.h"
#include "platform/windows/WindowDC.h"
#include "platform/windows/Wnd.h"
#include "platform/windows/internal/Focus.h"
#include "platform/windows/internal/NonClient.h"
#include "platform/windows/internal/Painting.h"

namespace {

// Only a real parent is asked. A top-level window answers 0 even if it has an owner, so a message
// that climbs by this way stops there.
LRESULT AskParent(const WindowNode& node, const MSG& message)
{
    return node.parent ? node.ParentOrOwner()->Send(message.message, message.wParam, message.lParam) : 0;
}

void SetText(WindowNode& node, const char* text)
{
    node.text = text;
    if (HasOwnCaption(node))
        InvalidateNonClient(node);
    if (node.native)
        RequestFrame();
}

// Only the change from off to on invalidates the window and its children. Switching on twice does
// nothing more.
void SetRedraw(WindowNode& node, bool redraws)
{
    if (std::exchange(node.redraws, redraws) != redraws && redraws)
        InvalidateTree(node);
}

bool EraseBackground(const WindowNode& node, CDC& dc)
{
    dc.FillRect({CPoint(), node.client.Size()}, node.background);
    return node.background != nullptr;
}

// Ancestors choose first, the outermost before the others. wParam still names the window under the
// mouse, so an ancestor that gets here by default sets nothing and answers FALSE, and the choice
// falls back to that window.
LRESULT ChooseCursor(const WindowNode& node, const MSG& message)
{
    if (AskParent(node, message))
        return TRUE;
    if (HWND(message.wParam) == node.hwnd) {
        // Hit codes can be negative: HTTRANSPARENT arrives as 65535 and is -1 again only after the
        // cast.
        const int hit = static_cast<short>(LOWORD(message.lParam));
        SetCursor(hit == HTCLIENT ? node.cursor : CursorOfFramePart(hit));
    }
    return FALSE;
}

void PressKey(WindowNode& node, const MSG& message)
{
    constexpr CPoint byKey(-1, -1);
    if (message.wParam == VK_APPS || (message.wParam == VK_F10 && IsKeyDown(VK_SHIFT)))
        node.Send(WM_CONTEXTMENU, WPARAM(node.hwnd), PackPoint(byKey));
    else if (message.wParam == VK_F4 && message.message == WM_SYSKEYDOWN)
        PostMessage(node.Root().hwnd, WM_SYSCOMMAND, SC_CLOSE);
}

void RunSystemCommand(CWnd& window, UINT command)
{
    // The mask removes the low bits, in which a sender may pass details. Other commands, such as
    // the SC_KEYMENU that WM_SYSCHAR sends to the root, end in the default branch without effect.
    switch (command & SC_MASK) {
    case SC_CLOSE: window.SendMessage(WM_CLOSE); break;
    case SC_MINIMIZE: window.ShowWindow(SW_MINIMIZE); break;
    case SC_MAXIMIZE: window.ShowWindow(SW_MAXIMIZE); break;
    case SC_RESTORE: window.ShowWindow(SW_RESTORE); break;
    default: break;
    }
}

}  // namespace

LRESULT CWnd::DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    // Messages from WM_USER on have no default and give 0. The pointer keeps the node alive until
    // the return, although WM_CLOSE destroys the window on the way.
    const NodePtr held = message < WM_USER ? WindowNode::Of(this) : nullptr;
    if (!held)
        return 0;
    WindowNode& node = *held;
    const MSG whole{m_hWnd, message, wParam, lParam};

    switch (message) {
    case WM_CLOSE: DestroyWindow(); return 0;
    case WM_QUERYENDSESSION: return TRUE;
    case WM_SYSCOMMAND: RunSystemCommand(*this, static_cast<UINT>(wParam)); return 0;
    case WM_SETTEXT: SetText(node, FromParam<const char>(lParam)); return TRUE;
    case WM_GETFONT: return ToParam(&node.font);
    case WM_SETREDRAW: ::SetRedraw(node, wParam != FALSE); return 0;

    case WM_PAINT: CPaintDC{this}; return 0;
    case WM_ERASEBKGND: return EraseBackground(node, *FromParam<CDC>(wParam));
    case WM_PRINT: PrintWindow(node, *FromParam<CDC>(wParam), static_cast<UINT>(lParam)); return 0;
    case WM_PRINTCLIENT: PrintWindow(node, *FromParam<CDC>(wParam), PRF_CLIENT); return 0;

    case WM_CTLCOLOR:
    case WM_DRAWITEM:
    case WM_MEASUREITEM:
    case WM_HSCROLL:
    case WM_VSCROLL: return ReflectToControl(whole);

    case WM_CANCELMODE:
        // CancelCapture sends this message. A window that handles it without calling the default
        // loses the capture, but its restore function does not run.
        if (HasCapture())
            UndoDrag();
        return 0;
    case WM_SETCURSOR: return ChooseCursor(node, whole);
    // The topmost window must answer itself, because AskParent would give 0 there, which is no MA_
    // value.
    case WM_MOUSEACTIVATE: return node.parent ? AskParent(node, whole) : MA_ACTIVATE;
    case WM_MOUSEWHEEL:
    case WM_CONTEXTMENU: return AskParent(node, whole);
    case WM_RBUTTONUP:
        // WM_CONTEXTMENU carries screen coordinates: with the client area at (100, 50), a release
        // at (5, 5) is reported as (105, 55).
        return node.Send(WM_CONTEXTMENU, WPARAM(m_hWnd), PackPoint(node.ClientScreenOrigin() + UnpackPoint(lParam)));
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN: PressKey(node, whole); return 0;
    case WM_SYSCHAR: return node.Root().Send(WM_SYSCOMMAND, SC_KEYMENU, wParam);

    default: return HandleNonClientMessage(node, whole);
    }
}
