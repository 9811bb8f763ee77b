#include "platform/controls/ScrollBar.h"

const MessageMap CScrollBar::s_messages{&CControl::s_messages,
                                        {
                                            {WM_LBUTTONDOWN, &CScrollBar::OnLButtonDown},
                                            {WM_LBUTTONDBLCLK, &CScrollBar::OnLButtonDown},
                                        }};

BOOL CScrollBar::SetScrollInfo(int, const SCROLLINFO* info, BOOL redraw)
{
    if (m_track.SetInfo(*info) && redraw)
        Invalidate();
    return TRUE;
}

BOOL CScrollBar::GetScrollInfo(int, SCROLLINFO* info, UINT mask) const
{
    *info = m_track.GetInfo();
    info->fMask = mask;
    return TRUE;
}

int CScrollBar::SetScrollPos(int position, BOOL redraw)
{
    const int old = GetScrollPos();
    const SCROLLINFO info{.fMask = SIF_POS, .nPos = position};
    SetScrollInfo(&info, redraw);
    return old;
}

void CScrollBar::SetScrollRange(int minimum, int maximum, BOOL redraw)
{
    const SCROLLINFO info{.fMask = SIF_RANGE, .nMin = minimum, .nMax = maximum};
    SetScrollInfo(&info, redraw);
}

void CScrollBar::Paint(CDC& dc)
{
    const COLORREF ground = GetGroundColor(dc);
    if (!IsWindowEnabled())
        return dc.FillSolidRect(GetClientRect(), ground);
    m_track.SetHot(IsHot());
    m_track.Draw(dc, GetClientRect(), ground);
}

void CScrollBar::PreSubclassWindow()
{
    m_track = CScrollBarTrack(HasStyle(SBS_VERT) ? SB_VERT : SB_HORZ);
}

void CScrollBar::OnLButtonDown(UINT, CPoint point)
{
    ClientToScreen(&point);
    const auto report = [this](UINT code, int position) {
        ::SendMessage(HandleOf(GetOwner()), HasStyle(SBS_VERT) ? WM_VSCROLL : WM_HSCROLL, PackScroll(code, position),
                      LPARAM(m_hWnd));
    };
    m_track.Track(*this, GetWindowRect(), point, report, [this] { Invalidate(); });
}
