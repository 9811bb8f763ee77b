#include "platform/controls/SpinButtonCtrl.h"

#include "platform/controls/Edit.h"
#include "platform/drawing/Theme.h"

namespace {

constexpr UINT_PTR repeatTimer = 0x7E02;
constexpr UINT firstTickMs = 340, repeatMs = 60;
constexpr std::chrono::milliseconds longestPause{200};

}  // namespace

const MessageMap CSpinButtonCtrl::s_messages{&CControl::s_messages,
                                             {
                                                 {WM_GETDLGCODE, &CSpinButtonCtrl::OnGetDlgCode},
                                                 {WM_LBUTTONDOWN, &CSpinButtonCtrl::OnLButtonDown},
                                                 {WM_LBUTTONDBLCLK, &CSpinButtonCtrl::OnLButtonDown},
                                                 {WM_LBUTTONUP, &CSpinButtonCtrl::OnLButtonUp},
                                                 {WM_MOUSEMOVE, &CSpinButtonCtrl::OnMouseMove},
                                                 {WM_CAPTURECHANGED, &CSpinButtonCtrl::OnCaptureChanged},
                                                 {WM_TIMER, &CSpinButtonCtrl::OnTimer},
                                             }};

void CSpinButtonCtrl::SetBuddy(CWnd* buddy)
{
    m_hwndBuddy = HandleOf(buddy);
    if (buddy)
        buddy->ModifyStyle(0, ES_NOIME);
    m_buddyKeys = std::make_unique<CMessageObserver>(WM_KEYDOWN, [this](const MSG& key) {
        if (key.hwnd == m_hwndBuddy && HasStyle(UDS_ARROWKEYS) && IsWindowEnabled()
            && (key.wParam == VK_UP || key.wParam == VK_DOWN))
            Step(key.wParam == VK_UP ? 1 : -1);
    });
}

void CSpinButtonCtrl::SetRange(int lowest, int highest)
{
    m_lowest = std::min(lowest, highest);
    m_highest = std::max(lowest, highest);
}

void CSpinButtonCtrl::GetRange(int& lowest, int& highest) const
{
    lowest = m_lowest;
    highest = m_highest;
}

int CSpinButtonCtrl::SetPos(int position)
{
    const int old = GetPos();
    m_position = std::clamp(position, m_lowest, m_highest);
    if (CWnd* buddy = GetBuddy(); buddy && HasStyle(UDS_SETBUDDYINT))
        buddy->SetWindowText(TextOfPos(m_position));
    return old;
}

int CSpinButtonCtrl::GetPos() const
{
    const CWnd* buddy = HasStyle(UDS_SETBUDDYINT) ? GetBuddy() : nullptr;
    const auto typed = buddy ? PosOfText(buddy->GetWindowText()) : std::nullopt;
    return std::clamp(typed.value_or(m_position), m_lowest, m_highest);
}

void CSpinButtonCtrl::Paint(CDC& dc)
{
    const CRect client = GetClientRect();
    const int middle = client.CenterPoint().y;
    for (const int step : {-m_hotStep, m_hotStep}) {
        const CRect half(0, step > 0 ? 0 : middle - 1, client.right, step > 0 ? middle : client.bottom);
        const bool hot = IsHot() && step == m_hotStep;
        DrawButtonFace(dc, half, {.enabled = IsWindowEnabled() != FALSE, .hot = hot, .pressed = hot && HasCapture()});
        DrawChevron(dc, half, step > 0 ? Direction::Up : Direction::Down,
                    IsWindowEnabled() ? GetTheme().label : GetTheme().faint);
    }
}

void CSpinButtonCtrl::PreSubclassWindow()
{
    if (HasStyle(UDS_AUTOBUDDY))
        SetBuddy(GetWindow(GW_HWNDPREV));
}

// DLGC_HASSETSEL makes disabled arrows count as a disabled text field: a click on them takes the focus away from the
// field that was used before.
UINT CSpinButtonCtrl::OnGetDlgCode()
{
    return IsWindowEnabled() ? 0 : DLGC_HASSETSEL;
}

void CSpinButtonCtrl::OnLButtonDown(UINT, CPoint point)
{
    if (CWnd* buddy = GetBuddy())
        buddy->SetFocus();
    m_hotStep = StepAt(point);
    SetCapture();
    SetTimer(repeatTimer, firstTickMs);
    m_tickedAt = {};
    Invalidate();
    Step(m_hotStep);
}

void CSpinButtonCtrl::OnMouseMove(UINT, CPoint point)
{
    if (!HasCapture() && std::exchange(m_hotStep, StepAt(point)) != StepAt(point))
        Invalidate();
}

void CSpinButtonCtrl::OnCaptureChanged(CWnd*)
{
    KillTimer(repeatTimer);
    Invalidate();
}

// OnTimer repeats the step while an arrow is held. The first tick, and one after a long pause, make no step: a busy
// program may handle them before the release of the button.
void CSpinButtonCtrl::OnTimer(UINT_PTR id)
{
    if (id != repeatTimer)
        return CControl::OnTimer(id);
    SetTimer(repeatTimer, repeatMs);
    const auto before = std::exchange(m_tickedAt, std::chrono::steady_clock::now());
    if (m_tickedAt - before < longestPause && IsHot())
        Step(m_hotStep);
}

void CSpinButtonCtrl::Step(int delta)
{
    NMUPDOWN request{.iPos = GetPos(), .iDelta = delta};
    if (IsRefused(UDN_DELTAPOS, &request.hdr))
        return;
    const std::int64_t wanted = std::int64_t{request.iPos} + request.iDelta;
    if (wanted > m_highest)
        SetPos(HasStyle(UDS_WRAP) ? m_lowest : m_highest);
    else if (wanted < m_lowest)
        SetPos(HasStyle(UDS_WRAP) ? m_highest : m_lowest);
    else
        SetPos(static_cast<int>(wanted));
}
