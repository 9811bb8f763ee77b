#include "platform/controls/SliderCtrl.h"

#include "platform/drawing/Theme.h"

#include <cmath>

namespace {

constexpr CSize thumbSize(8, 18);
constexpr int trackHeight = 4;

}  // namespace

const MessageMap CSliderCtrl::s_messages{&CControl::s_messages,
                                         {
                                             {WM_GETDLGCODE, &CSliderCtrl::OnGetDlgCode},
                                             {WM_LBUTTONDOWN, &CSliderCtrl::OnLButtonDown},
                                             {WM_MOUSEMOVE, &CSliderCtrl::OnMouseMove},
                                             {WM_LBUTTONUP, &CSliderCtrl::OnLButtonUp},
                                             {WM_KEYDOWN, &CSliderCtrl::OnKeyDown},
                                         }};

void CSliderCtrl::SetRange(int lowest, int highest)
{
    m_lowest = lowest;
    m_highest = std::max(lowest, highest);
    SetPos(m_position);
}

void CSliderCtrl::SetPos(int position)
{
    m_position = std::clamp(position, m_lowest, m_highest);
    Invalidate();
}

void CSliderCtrl::Paint(CDC& dc)
{
    const Theme& theme = GetTheme();
    const COLORREF color = !IsWindowEnabled() ? theme.faint : IsHot() ? Lighter(theme.accent) : theme.accent;
    FillGround(dc, CTLCOLOR_STATIC);
    CRect track = GetTrack();
    const int passed =
        static_cast<int>(std::int64_t{track.Width()} * (m_position - m_lowest) / std::max(m_highest - m_lowest, 1));
    dc.FillSolidRect(TakeLeft(track, passed), color);
    dc.FillSolidRect(track, theme.line);
    dc.FillSolidRect(TakeLeft(track, 0).Centered(thumbSize), color);
    if (HasFocus())
        DrawFocusFrame(dc, GetClientRect());
}

void CSliderCtrl::OnLButtonDown(UINT flags, CPoint point)
{
    SetFocus();
    SetCapture([this, before = m_position] { MoveByUser(before, SB_THUMBPOSITION); });
    OnMouseMove(flags, point);
}

void CSliderCtrl::OnMouseMove(UINT, CPoint point)
{
    const CRect track = GetTrack();
    const double share = 1.0 * (point.x - track.left) / std::max(track.Width(), 1);
    if (HasCapture())
        MoveByUser(m_lowest + static_cast<int>(std::lround(share * (m_highest - m_lowest))), SB_THUMBTRACK);
}

void CSliderCtrl::OnLButtonUp(UINT, CPoint)
{
    if (!HasCapture())
        return;
    ReleaseCapture();
    MoveByUser(m_position, SB_THUMBPOSITION);
}

void CSliderCtrl::OnKeyDown(UINT key, UINT repeat, UINT flags)
{
    const std::pair<UINT, int> targets[] = {
        {VK_LEFT, m_position - 1},      {VK_RIGHT, m_position + 1}, {VK_PRIOR, m_position - m_page},
        {VK_NEXT, m_position + m_page}, {VK_HOME, m_lowest},        {VK_END, m_highest}};
    for (const auto& [itsKey, position] : targets) {
        if (itsKey == key)
            return MoveByUser(position, SB_THUMBPOSITION);
    }
    CControl::OnKeyDown(key, repeat, flags);
}

CRect CSliderCtrl::GetTrack() const
{
    return GetClientRect().Centered({GetClientRect().Width() - 2 * thumbSize.cx, trackHeight});
}

void CSliderCtrl::MoveByUser(int position, UINT code)
{
    SetPos(position);
    ::SendMessage(HandleOf(GetOwner()), WM_HSCROLL, PackScroll(code, m_position), LPARAM(m_hWnd));
}
