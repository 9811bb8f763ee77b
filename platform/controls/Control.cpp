/*
 * Gives controls their painting, their hot state under the mouse, and their ways to question and
 * inform the owner. A message passes through WindowProc first, which updates the hot state and
 * invalidates, and then goes on to the handlers, where WM_PAINT ends in the derived class's Paint.
 * Questions to the owner are sent with a record on the stack, so the answer stands in that record
 * when the call returns. After an event report the control may be gone, so callers must look at
 * the result before they touch a member.
 */
#include "platform/controls/Control.h"

#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WindowDC.h"

const MessageMap CControl::s_messages{&CWnd::s_messages,
                                      {
                                          {WM_PAINT, &CControl::OnPaint},
                                          {WM_ERASEBKGND, &CControl::OnEraseBkgnd},
                                          {Reflected{WM_DRAWITEM}, &CControl::DrawItem},
                                          {Reflected{WM_MEASUREITEM}, &CControl::MeasureItem},
                                      }};

BOOL CControl::Create(DWORD style, const CRect& rect, CWnd* parent, UINT id)
{
    return CWnd::Create(nullptr, "", style | WS_CHILD, rect, parent, id);
}

// The number lives in the window's user data, so any other call of SetUserData on the same control
// replaces the icon.
void CControl::SetIconId(UINT id)
{
    SetUserData(id);
    Invalidate();
}

ControlState CControl::GetControlState() const
{
    return {.enabled = IsWindowEnabled() != FALSE, .hot = m_hot, .focused = HasFocus()};
}

void CControl::FillGround(CDC& dc, UINT kind)
{
    const CBrush ground = QueryControlColors(dc, kind);
    dc.FillRect(GetClientRect(), &ground);
    dc.SetBkMode(TRANSPARENT);
    // This comes after QueryControlColors, so that a disabled control looks faint even if the
    // parent chose a text colour.
    if (!IsWindowEnabled())
        dc.SetTextColor(GetTheme().faint);
}

DRAWITEMSTRUCT CControl::DescribeItem(CDC& dc, UINT type, const CRect& rect) const
{
    return {.CtlType = type,
            .CtlID = static_cast<UINT>(GetDlgCtrlID()),
            .itemState = IsWindowEnabled() ? 0 : ODS_DISABLED,
            .hwndItem = m_hWnd,
            .pDC = &dc,
            .rcItem = rect};
}

void CControl::AskOwnerToDraw(DRAWITEMSTRUCT item) const
{
    const ScopedClip clip(*item.pDC, item.rcItem);
    ::SendMessage(HandleOf(GetOwner()), WM_DRAWITEM, item.CtlID, ToParam(&item));
}

int CControl::AskOwnerForHeight(UINT type, int usualHeight) const
{
    // The usual height is the default: it stands if the owner leaves the record as it is.
    MEASUREITEMSTRUCT item{
        .CtlType = type, .CtlID = static_cast<UINT>(GetDlgCtrlID()), .itemHeight = usualHeight, .hwndItem = m_hWnd};
    ::SendMessage(HandleOf(GetOwner()), WM_MEASUREITEM, item.CtlID, ToParam(&item));
    // An answer of 0 or less becomes 1, so that the result can serve as a divisor.
    return std::max(item.itemHeight, 1);
}

bool CControl::Tell(int event) const
{
    // The handle is copied because the handler may delete this object; after the send only the
    // local copy may be read.
    const HWND self = m_hWnd;
    SendControlEvent(event);
    return IsWindow(self);
}

bool CControl::Notify(int code, NMHDR* record) const
{
    const HWND self = m_hWnd;
    SendNotification(code, record);
    return IsWindow(self);
}

bool CControl::IsRefused(int code, NMHDR* record) const
{
    const HWND self = m_hWnd;
    // A control without a window asks nobody and counts as not refused.
    return self && (SendNotification(code, record) != 0 || !IsWindow(self));
}

// Handles the messages that every control must see. They are not in the message map, where a derived class could
// replace the handlers.
LRESULT CControl::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_MOUSEMOVE:
        TrackMouseEvent();
        // With the mouse captured, moves also arrive for points outside the client area, so the
        // position must be tested.
        SetHot(GetClientRect().PtInRect(UnpackPoint(lParam)));
        break;
    case WM_MOUSELEAVE: SetHot(false); break;
    case WM_ENABLE: m_hot = false; [[fallthrough]];
    case WM_SETFOCUS:
    case WM_KILLFOCUS: InvalidateFrame(); [[fallthrough]];
    // Invalidate may come before the new text is stored, because it only marks the area; the
    // painting follows with a later WM_PAINT.
    case WM_SETTEXT: Invalidate(); break;
    default: break;
    }
    return CWnd::WindowProc(message, wParam, lParam);
}

COLORREF CControl::GetBorderColor() const
{
    return m_hot && !HasFocus() ? GetTheme().label : GetTheme().line;
}

void CControl::OnPaint()
{
    CPaintDC dc(this);
    dc.SetBkMode(TRANSPARENT);
    Paint(dc);
}

void CControl::SetHot(bool hot)
{
    // Mouse moves call this again and again; only a real change may cause a repaint.
    if (std::exchange(m_hot, hot) == hot)
        return;
    Invalidate();
    InvalidateFrame();
}
