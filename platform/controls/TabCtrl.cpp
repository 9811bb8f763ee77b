#include "platform/controls/TabCtrl.h"

#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"

const MessageMap CTabCtrl::s_messages{&CControl::s_messages,
                                      {
                                          {WM_GETDLGCODE, &CTabCtrl::OnGetDlgCode},
                                          {WM_NCHITTEST, &CTabCtrl::OnNcHitTest},
                                          {WM_LBUTTONDOWN, &CTabCtrl::OnLButtonDown},
                                          {WM_MOUSEMOVE, &CTabCtrl::OnMouseMove},
                                          {WM_KEYDOWN, &CTabCtrl::OnKeyDown},
                                      }};

int CTabCtrl::InsertItem(int index, cstr text, DWORD_PTR data)
{
    index = IsTab(index) ? index : GetItemCount();
    m_tabs.insert(m_tabs.begin() + index, {text, data});
    m_chosen = m_chosen < 0 ? index : m_chosen + (m_chosen >= index ? 1 : 0);
    Invalidate();
    return index;
}

BOOL CTabCtrl::DeleteItem(int index)
{
    if (!IsTab(index))
        return FALSE;
    m_tabs.erase(m_tabs.begin() + index);
    m_chosen = m_chosen == index ? -1 : m_chosen - (m_chosen > index ? 1 : 0);
    Invalidate();
    return TRUE;
}

void CTabCtrl::DeleteAllItems()
{
    m_tabs.clear();
    SetCurSel(-1);
}

void CTabCtrl::SetItemText(int index, cstr text)
{
    if (IsTab(index))
        m_tabs[index].text = text;
    Invalidate();
}

int CTabCtrl::SetCurSel(int index)
{
    Invalidate();
    return std::exchange(m_chosen, IsTab(index) ? index : -1);
}

void CTabCtrl::Choose(int index)
{
    if (!IsTab(index) || index == m_chosen || IsRefused(TCN_SELCHANGING, nullptr))
        return;
    SetCurSel(index);
    Notify(TCN_SELCHANGE);
}

// Returns the rectangle of a tab. If there is no room for all tabs, each is made narrower by the same share.
CRect CTabCtrl::GetItemRect(int index) const
{
    if (!IsTab(index))
        return {};
    const int ideal = GetIdealWidth();
    const int room = std::min(GetClientRect().Width(), ideal);
    int left = 0;
    for (int before = 0; before < index; ++before)
        left += MeasureTab(before);
    return {left * room / ideal, 0, (left + MeasureTab(index)) * room / ideal, stripHeight};
}

int CTabCtrl::HitTest(CPoint point) const
{
    for (int index = 0; index < GetItemCount(); ++index) {
        if (GetItemRect(index).PtInRect(point))
            return index;
    }
    return -1;
}

int CTabCtrl::GetIdealWidth() const
{
    int width = 0;
    for (int index = 0; index < GetItemCount(); ++index)
        width += MeasureTab(index);
    return width;
}

void CTabCtrl::AdjustRect(BOOL larger, CRect* rect) const
{
    larger ? rect->InflateRect(1, stripHeight, 1, 1) : rect->DeflateRect(1, stripHeight, 1, 1);
}

void CTabCtrl::Paint(CDC& dc)
{
    CRect frame = GetClientRect();
    dc.FillSolidRect({0, 0, frame.right, stripHeight}, GetTheme().panel);
    frame.top = stripHeight - 1;
    dc.FrameSolidRect(frame, GetTheme().line);
    for (int index = 0; index < GetItemCount(); ++index)
        DrawTab(dc, index);
}

BOOL CTabCtrl::PreCreateWindow(CREATESTRUCT& cs)
{
    cs.dwExStyle |= WS_EX_TRANSPARENT;
    return CControl::PreCreateWindow(cs);
}

LRESULT CTabCtrl::OnNcHitTest(CPoint screen)
{
    ScreenToClient(&screen);
    return HitTest(screen) < 0 ? HTTRANSPARENT : HTCLIENT;
}

void CTabCtrl::OnLButtonDown(UINT, CPoint point)
{
    Choose(HitTest(point));
}

void CTabCtrl::OnMouseMove(UINT, CPoint point)
{
    if (std::exchange(m_hotTab, HitTest(point)) != HitTest(point))
        Invalidate();
}

void CTabCtrl::OnKeyDown(UINT key, UINT repeat, UINT flags)
{
    if (key == VK_LEFT || key == VK_RIGHT)
        Choose(m_chosen + (key == VK_LEFT ? -1 : 1));
    else
        CControl::OnKeyDown(key, repeat, flags);
}

int CTabCtrl::MeasureTab(int index) const
{
    return GetFont()->GetTextWidth(StripMnemonics(m_tabs[index].text)) + 2 * Measure::dialogEdge;
}

void CTabCtrl::DrawTab(CDC& dc, int index)
{
    const Theme& theme = GetTheme();
    const CRect rect = GetItemRect(index);
    const bool chosen = index == m_chosen;
    dc.FillSolidRect(rect, theme.line);
    dc.FillSolidRect({rect.left + (index == 0 ? 1 : 0), rect.top + 1, rect.right - 1, rect.bottom - (chosen ? 0 : 1)},
                     chosen ? theme.panel : theme.ground);
    if (chosen)
        dc.FillSolidRect(rect.left, rect.top, rect.Width(), Measure::focusLine, theme.accent);
    if (chosen && HasFocus())
        DrawFocusFrame(dc, rect);
    dc.SetTextColor(!IsWindowEnabled()                         ? theme.faint
                    : chosen || (IsHot() && index == m_hotTab) ? theme.ink
                                                               : theme.label);
    dc.DrawText(m_tabs[index].text, rect.Deflated(2, 0), DT_ONE_LINE | DT_CENTER);
}
