#include "platform/frames/ControlBar.h"

#include "platform/bars/FloatingWnd.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"
#include "platform/frames/FrameWnd.h"

const MessageMap CControlBar::s_messages{&CWnd::s_messages,
                                         {
                                             {WM_DESTROY, &CControlBar::OnDestroy},
                                             {WM_ERASEBKGND, &CControlBar::OnEraseBkgnd},
                                             {WM_SIZEPARENT, &CControlBar::OnSizeParent},
                                         }};

CControlBar::CControlBar() = default;

CControlBar::~CControlBar()
{
    CWnd::DestroyWindow();  // before the floating window takes it along
}

BOOL CControlBar::Create(CFrameWnd& frame, cstr title, UINT id)
{
    m_frame = frame.GetSafeHwnd();
    if (!CWnd::Create("ControlBar", title, WS_CHILD, {{}, m_dockedSize}, &frame, id))
        return FALSE;
    SetOwner(&frame);
    return TRUE;
}

CFrameWnd* CControlBar::GetDockingFrame() const
{
    return FromHandleAs<CFrameWnd>(m_frame);
}

void CControlBar::Dock(Side side)
{
    m_side = side;
    SetParent(GetDockingFrame());
    Rearrange();
}

void CControlBar::Float(CPoint screenTopLeft)
{
    if (!m_floatingWnd) {
        m_floatingWnd = std::make_unique<CFloatingWnd>();
        m_floatingWnd->Create(*GetDockingFrame(), GetWindowText(), CFloatingWnd::Sizing::ByUser);
        m_floatingWnd->m_onClose = [this] { OnDockFrameClose(); };
        m_floatingWnd->m_onResized = [this](CSize size) { m_floatingSize = size; };
    }
    m_side.reset();
    m_floatingWnd->SetContentSize(m_floatingSize);
    m_floatingWnd->SetContent(*this);
    m_floatingWnd->MoveTo(screenTopLeft);
    Rearrange();
}

CWnd* CControlBar::GetFloatingFrame() const
{
    return m_floatingWnd.get();
}

void CControlBar::SetVisible(BOOL visible)
{
    if (std::exchange(m_visible, visible != 0) != m_visible)
        Rearrange();
}

void CControlBar::SetTitle(cstr title)
{
    SetWindowText(title);
    if (m_floatingWnd)
        m_floatingWnd->SetWindowText(title);
}

void CControlBar::SetDockedSize(CSize size)
{
    if (std::exchange(m_dockedSize, size) != size)
        Rearrange();
}

void CControlBar::SetFloatingSize(CSize size)
{
    m_floatingSize = size;
    if (IsFloating())
        m_floatingWnd->SetContentSize(size);
}

void CControlBar::OnDockFrameClose()
{
    SetVisible(FALSE);
}

void CControlBar::OnDestroy()
{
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
    if (layout->layer == FrameLayer::ControlBars && m_visible && m_side)
        MoveWindow(TakeStrip(layout->free, *m_side, IsUpright(*m_side) ? m_dockedSize.cx : m_dockedSize.cy));
}

void CControlBar::Rearrange()
{
    ShowWindow(m_visible ? SW_SHOWNA : SW_HIDE);
    if (m_floatingWnd)
        m_floatingWnd->ShowWindow(m_visible && IsFloating() ? SW_SHOWNA : SW_HIDE);
    ::SendMessage(m_frame, WM_RECALCPARENT);
}
