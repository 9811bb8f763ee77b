#include "ui/widgets/HyperlinkStatic.h"

#include "platform/drawing/Scoped.h"

const MessageMap CHyperlinkStatic::s_messages{&CControl::s_messages,
                                              {
                                                  {WM_LBUTTONDOWN, &CHyperlinkStatic::OnLButtonDown},
                                                  {WM_SETCURSOR, &CHyperlinkStatic::OnSetCursor},
                                              }};

void CHyperlinkStatic::SetColors(COLORREF ground, COLORREF text)
{
    m_ground = ground;
    m_text = text;
    Invalidate();
}

void CHyperlinkStatic::Paint(CDC& dc)
{
    const ScopedFont font(dc, *GetFont());
    const CRect text = GetClientRect().Centered(GetFont()->GetTextExtent(GetWindowText()));
    dc.FillSolidRect(GetClientRect(), m_ground);
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(m_text);
    dc.TextOut(text.left, text.top, GetWindowText());
    if (IsHot())
        dc.FillSolidRect({text.left, text.bottom + 1, text.right, text.bottom + 2}, m_text);
}

void CHyperlinkStatic::OnLButtonDown()
{
    GetParent()->PostMessage(WM_LINK_CLICKED, GetDlgCtrlID(), static_cast<LPARAM>(GetSafeHwnd()));
}

BOOL CHyperlinkStatic::OnSetCursor()
{
    SetCursor(LoadCursor(IDC_HAND));
    return TRUE;
}
