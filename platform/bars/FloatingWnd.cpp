#include "platform/bars/FloatingWnd.h"

#include "platform/windows/Monitors.h"

namespace {

constexpr CSize leastContentSize{160, 40};

}  // namespace

const MessageMap CFloatingWnd::s_messages{&CWnd::s_messages,
                                          {
                                              {WM_CLOSE, &CFloatingWnd::OnClose},
                                              {WM_SIZE, &CFloatingWnd::OnSize},
                                              {WM_GETMINMAXINFO, &CFloatingWnd::OnGetMinMaxInfo},
                                              {WM_NCLBUTTONDBLCLK, &CFloatingWnd::OnNcLButtonDblClk},
                                              {WM_NCRBUTTONUP, &CFloatingWnd::OnNcRButtonUp},
                                              {WM_ENTERSIZEMOVE, &CFloatingWnd::OnEnterSizeMove},
                                              {WM_EXITSIZEMOVE, &CFloatingWnd::OnExitSizeMove},
                                          }};

BOOL CFloatingWnd::Create(CWnd& frame, cstr title, Sizing sizing, DWORD exStyle)
{
    m_sizing = sizing;
    const DWORD style = WS_POPUP | WS_CAPTION | WS_SYSMENU | (sizing == Sizing::ByUser ? WS_THICKFRAME : 0);
    return CreateEx(exStyle | WS_EX_TOOLWINDOW | WS_EX_OWNCAPTION, "FloatingBar", title, style,
                    {frame.GetWindowRect().TopLeft(), leastContentSize}, &frame);
}

void CFloatingWnd::SetContent(CWnd& content)
{
    m_content = content.GetSafeHwnd();
    content.SetParent(this);
    content.MoveWindow(GetClientRect());
    content.ShowWindow(SW_SHOWNA);
}

void CFloatingWnd::SetContentSize(CSize size)
{
    CRect rect({}, size);
    CalcWindowRect(&rect);
    MoveWindow(MovedIntoWorkArea({GetWindowRect().TopLeft(), rect.Size()}));
}

void CFloatingWnd::MoveTo(CPoint screenTopLeft)
{
    MoveWindow(MovedIntoWorkArea({screenTopLeft, GetWindowRect().Size()}));
}

// Passes keys on to the frame if this window has WS_EX_NOACTIVATE: the frame then stays the active window, so its
// accelerators must work.
BOOL CFloatingWnd::PreTranslateMessage(MSG* message)
{
    return CWnd::PreTranslateMessage(message)
           || ((GetExStyle() & WS_EX_NOACTIVATE) && GetParent()->PreTranslateMessage(message));
}

void CFloatingWnd::OnClose()
{
    if (const auto onClose = m_onClose)  // a copy, because the handler may delete this window
        onClose();
}

void CFloatingWnd::OnSize()
{
    if (CWnd* content = FromHandle(m_content); content && content->GetParent() == this)
        content->MoveWindow(GetClientRect());
}

void CFloatingWnd::OnGetMinMaxInfo(MINMAXINFO* limits)
{
    if (m_sizing == Sizing::Fixed)
        return;
    CRect least({}, leastContentSize);
    CalcWindowRect(&least);
    limits->ptMinTrackSize = {least.Width(), least.Height()};
}

void CFloatingWnd::OnNcLButtonDblClk(UINT hitTest)
{
    if (const auto onDoubleClick = m_onCaptionDoubleClick; onDoubleClick && hitTest == HTCAPTION)
        onDoubleClick();
}

void CFloatingWnd::OnNcRButtonUp(UINT hitTest)
{
    if (m_onCaptionRightClick && hitTest == HTCAPTION)
        m_onCaptionRightClick();
}

// WM_EXITSIZEMOVE also follows a mere click on the caption, a drag that Esc has ended, and a change of size.
void CFloatingWnd::OnExitSizeMove()
{
    const CRect place = GetWindowRect();
    if (m_onDropped && place != m_placeBefore && place.Size() == m_placeBefore.Size())
        m_onDropped();
}
