/*
 * Gives a panel a strip along one side of a frame. Showing, hiding or resizing it ends in
 * Rearrange, which has the parent lay out again; on WM_SIZEPARENT for its layer, a visible bar
 * cuts its strip from the free rectangle that the layout carries.
 */
#include "platform/frames/ControlBar.h"

#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"

const MessageMap CControlBar::s_messages{&CWnd::s_messages,
                                         {
                                             {WM_DESTROY, &CControlBar::OnDestroy},
                                             {WM_ERASEBKGND, &CControlBar::OnEraseBkgnd},
                                             {WM_SIZEPARENT, &CControlBar::OnSizeParent},
                                         }};

BOOL CControlBar::Create(CWnd& frame, UINT id)
{
    return CWnd::Create("ControlBar", "", WS_CHILD, {}, &frame, id);
}

void CControlBar::SetVisible(BOOL visible)
{
    // `visible != 0` turns the BOOL into a bool, so 1 and 2 count as the same state and cause no
    // new layout.
    if (std::exchange(m_visible, visible != 0) != (visible != 0))
        Rearrange();
}

void CControlBar::SetHeight(int height)
{
    if (std::exchange(m_height, height) != height)
        Rearrange();
}

void CControlBar::OnDestroy()
{
    // Must come before CWnd::OnDestroy: the frame closes the gap while this window can still reach
    // its parent.
    SetVisible(FALSE);
    CWnd::OnDestroy();
}

BOOL CControlBar::OnEraseBkgnd(CDC* dc)
{
    dc->FillSolidRect(GetClientRect(), GetTheme().panel);
    return TRUE;
}

void CControlBar::OnSizeParent(FrameLayout* layout)
{
    if (layout->layer == FrameLayer::ControlBars && m_visible)
        MoveWindow(TakeStrip(layout->free, m_side, m_height));
}

void CControlBar::Rearrange()
{
    ShowWindow(m_visible ? SW_SHOWNA : SW_HIDE);
    ::SendMessage(HandleOf(GetParent()), WM_RECALCPARENT);
}
