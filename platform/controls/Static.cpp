#include "platform/controls/Static.h"

#include "platform/drawing/Icon.h"
#include "platform/drawing/Theme.h"

const MessageMap CStatic::s_messages{&CControl::s_messages,
                                     {
                                         {WM_GETDLGCODE, &CStatic::OnGetDlgCode},
                                         {WM_NCHITTEST, &CStatic::OnNcHitTest},
                                         {WM_LBUTTONDOWN, &CStatic::OnLButtonDown},
                                         {WM_LBUTTONDBLCLK, &CStatic::OnLButtonDblClk},
                                     }};

BOOL CStatic::Create(cstr text, DWORD style, const CRect& rect, CWnd* parent, UINT id)
{
    return CWnd::Create("Static", text, style | WS_CHILD, rect, parent, id);
}

void CStatic::SetBitmap(const CBitmap& picture)
{
    m_picture = picture;
    Invalidate();
}

void CStatic::SetTextColor(COLORREF color)
{
    m_textColor = color;
    Invalidate();
}

void CStatic::Paint(CDC& dc)
{
    const Theme& theme = GetTheme();
    const CRect client = GetClientRect();
    if (GetKind() == SS_GROUPBOX)
        return DrawGroupBox(dc, client, GetWindowText(), IsWindowEnabled() ? theme.label : theme.faint);

    if (GetExStyle() & WS_EX_TRANSPARENT)
        dc.SetTextColor(theme.label);
    else
        FillGround(dc, CTLCOLOR_STATIC);
    switch (GetKind()) {
    case SS_OWNERDRAW: return AskOwnerToDraw(DescribeItem(dc, ODT_STATIC, client));
    case SS_ETCHEDHORZ: return dc.FillSolidRect(client.Centered({client.Width(), 1}), theme.line);
    case SS_ETCHEDVERT: return dc.FillSolidRect(client.Centered({1, client.Height()}), theme.line);
    case SS_ICON:
    case SS_BITMAP: return DrawPicture(dc);
    default: return m_picture.IsEmpty() ? DrawLabel(dc) : DrawPicture(dc);
    }
}

BOOL CStatic::PreCreateWindow(CREATESTRUCT& cs)
{
    if ((cs.style & SS_TYPEMASK) == SS_GROUPBOX)
        cs.dwExStyle |= WS_EX_TRANSPARENT;
    if ((cs.style & SS_TYPEMASK) == SS_LINK) {
        cs.style |= SS_NOTIFY;
        cs.cursor = HCURSOR(IDC_HAND);
    }
    return CControl::PreCreateWindow(cs);
}

LRESULT CStatic::OnNcHitTest(CPoint screen)
{
    return HasStyle(SS_NOTIFY) ? CControl::OnNcHitTest(screen) : HTTRANSPARENT;
}

void CStatic::DrawLabel(CDC& dc)
{
    if (GetKind() == SS_LINK) {
        dc.SetFont(dc.GetFont().WithUnderline());
        dc.SetTextColor(IsHot() ? Lighter(GetTheme().accent) : GetTheme().accent);
    }
    if (m_textColor != CLR_DEFAULT && IsWindowEnabled())
        dc.SetTextColor(m_textColor);

    const CString text = GetWindowText();
    const bool hasRoomToWrap = GetClientRect().Height() >= 2 * dc.GetFont().GetHeight();
    const bool oneLine = HasStyle(SS_CENTERIMAGE | SS_ENDELLIPSIS) || GetKind() == SS_LEFTNOWORDWRAP || !hasRoomToWrap;
    const UINT alignment = GetKind() == SS_CENTER ? DT_CENTER : GetKind() == SS_RIGHT ? DT_RIGHT : DT_LEFT;
    const UINT lines = oneLine && !text.Contains("\n") ? DT_ONE_LINE : DT_WORDBREAK;
    dc.DrawText(text, GetClientRect(), alignment | lines | (HasStyle(SS_NOPREFIX) ? DT_NOPREFIX : 0));
}

void CStatic::DrawPicture(CDC& dc)
{
    const CRect client = GetClientRect();
    if (m_picture.IsEmpty()) {
        const int size = std::min({client.Width(), client.Height(), Measure::largeIcon});
        DrawIconPicture(dc, GetIconId(), client, size, m_textColor == CLR_DEFAULT ? GetTheme().label : m_textColor);
        return;
    }
    const CSize size = m_picture.GetSize();
    const double scale = std::min({1.0, 1.0 * client.Width() / size.cx, 1.0 * client.Height() / size.cy});
    const CSize shown(static_cast<int>(size.cx * scale), static_cast<int>(size.cy * scale));
    dc.DrawBitmap(m_picture, client.Centered(shown), {CPoint(), size});
}
