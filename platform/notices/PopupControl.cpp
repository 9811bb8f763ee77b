/*
 * Draws a notice from a list of items and takes it through its states by window timers. Show
 * creates the window if needed and starts the first state; the fade timer then changes the opacity
 * step by step, the stay timer starts the fade out, and Close ends it. Each change of state goes
 * through Enter, which resets both timers and tells the notify window. That window may delete the
 * popup once it is closed or an item is clicked, so no member may be used after those messages.
 */
#include "platform/notices/PopupControl.h"

#include "platform/core/Calendar.h"
#include "platform/drawing/Icon.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Marks.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/WindowDC.h"

#include <ranges>

namespace {

constexpr UINT_PTR fadeTimer = 1, stayTimer = 2;
constexpr UINT fadeStepMs = 20;
constexpr COLORREF linkInk = RGB(0, 61, 178);

}  // namespace

const MessageMap CXTPPopupControl::s_messages{&CWnd::s_messages,
                                              {
                                                  {WM_PAINT, &CXTPPopupControl::OnPaint},
                                                  {WM_TIMER, &CXTPPopupControl::OnTimer},
                                                  {WM_MOUSEMOVE, &CXTPPopupControl::OnMouseMove},
                                                  {WM_MOUSELEAVE, &CXTPPopupControl::OnMouseLeave},
                                                  {WM_LBUTTONDOWN, &CXTPPopupControl::OnLButtonDown},
                                                  {WM_LBUTTONUP, &CXTPPopupControl::OnLButtonUp},
                                              }};

CXTPPopupControl::CXTPPopupControl()
    : m_corner(GetMonitors().front().workArea.BottomRight())
{
}

CXTPPopupItem* CXTPPopupControl::AddItem(CXTPPopupItem item)
{
    item.popup = this;
    RedrawControl();
    // Each item is allocated by itself, so the returned pointer, m_hot and m_pressed stay valid
    // when the vector grows.
    return m_items.emplace_back(std::make_unique<CXTPPopupItem>(std::move(item))).get();
}

CXTPPopupItem* CXTPPopupControl::GetItem(int index) const
{
    return index >= 0 && index < GetItemCount() ? m_items[index].get() : nullptr;
}

void CXTPPopupControl::SetPopupPos(CPoint corner)
{
    m_corner = corner;
    Place();
}

void CXTPPopupControl::SetPopupSize(CSize size)
{
    m_size = size;
    Place();
}

void CXTPPopupControl::SetShowDelay(UINT stayMs)
{
    if (std::exchange(m_stayMs, stayMs) != stayMs && m_state == xtpPopupStateShow)
        SetTimer(stayTimer, stayMs);
}

void CXTPPopupControl::LimitShowDelay(UINT mostMs)
{
    // 0 means no limit and so counts as the longest stay. With a limit of 8000, both 0 and 15000
    // become 8000, while 5000 stays. Repeating the call does not restart the countdown.
    if (m_stayMs == 0 || m_stayMs > mostMs)
        SetShowDelay(mostMs);
}

BOOL CXTPPopupControl::Show(CWnd* notifyWindow)
{
    m_notifyWindow = HandleOf(notifyWindow);
    if (!GetSafeHwnd()
        && !CreateEx(WS_EX_NOACTIVATE | WS_EX_TOOLWINDOW | WS_EX_TOPMOST, "Notice", "", WS_POPUP, {}, nullptr))
        return FALSE;
    // Position and opacity are set before the window is shown, or it would flash up in the wrong
    // place or at full strength before fading in.
    Place();
    SetOpacity(m_fadeMs > 0 ? 0 : m_alpha);
    ShowWindow(SW_SHOWNA);
    Enter(m_fadeMs > 0 ? xtpPopupStateExpanding : xtpPopupStateShow);
    return TRUE;
}

void CXTPPopupControl::Hide()
{
    if (m_state == xtpPopupStateExpanding || m_state == xtpPopupStateShow)
        Enter(xtpPopupStateCollapsing);
}

void CXTPPopupControl::Close()
{
    DestroyWindow();
    // The owner is told of the closing once, however often Close is called, and finds the window
    // already destroyed.
    if (m_state != xtpPopupStateClosed)
        Enter(xtpPopupStateClosed);
}

void CXTPPopupControl::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), Theme::notice);
    dc.SetBkMode(TRANSPARENT);
    for (const auto& item : m_items)
        DrawItem(dc, *item);
    dc.FrameSolidRect(GetClientRect(), MixColors(Theme::notice, Theme::noticeInk, 40));
}

// The stay timer repeats until Enter kills it. Under the pointer a tick does nothing, and the next
// one asks again: with a stay of 15000 ms, a notice that the pointer leaves just after a tick
// stays up to 15 seconds more.
void CXTPPopupControl::OnTimer(UINT_PTR id)
{
    if (id == fadeTimer)
        Fade();
    else if (!GetWindowRect().PtInRect(GetCursorPos()))
        Hide();
}

void CXTPPopupControl::OnMouseMove(UINT, CPoint point)
{
    // `point` is relative to the window, which follows the pointer. Gripped at (10, 10) with the
    // pointer now at (15, 12), the corner moves by (5, 2), and the pointer is at (10, 10) of the
    // window again.
    if (HasCapture())
        return SetPopupPos(m_corner + (point - m_grip));
    SetHot(HitTest(point));
    if (m_hot && m_hot->kind == CXTPPopupItem::Kind::Link)
        SetCursor(LoadCursor(IDC_HAND));
    // Windows reports the leaving only once per request, so each move asks anew.
    TrackMouseEvent();
}

void CXTPPopupControl::OnMouseLeave()
{
    // A press on an item takes no capture, so a release outside would not arrive here. Without
    // this, a later release on the item could pass for a click.
    m_pressed = nullptr;
    SetHot(nullptr);
}

void CXTPPopupControl::OnLButtonDown(UINT, CPoint point)
{
    m_pressed = HitTest(point);
    if (m_pressed)
        return;
    m_grip = point;
    SetCapture([this, before = m_corner] { SetPopupPos(before); });
}

// An item is clicked only when the press began on it, too: popups move as others come and go.
void CXTPPopupControl::OnLButtonUp(UINT, CPoint point)
{
    const CXTPPopupItem* const pressed = std::exchange(m_pressed, nullptr);
    if (HasCapture())
        ReleaseCapture();
    else if (CXTPPopupItem* item = HitTest(point); item && item == pressed)
        ::SendMessage(m_notifyWindow, XTPWM_POPUPCONTROL_NOTIFY, XTP_PCN_ITEMCLICK, ToParam(item));
}

// Tells the owner last, since its handler may delete this popup.
void CXTPPopupControl::Enter(XTPPopupState state)
{
    // Set before the message goes out, since the owner reads the new state from the popup.
    m_state = state;
    m_stateSince = GetTickCount();
    KillTimer(fadeTimer);
    KillTimer(stayTimer);
    if (state == xtpPopupStateExpanding || state == xtpPopupStateCollapsing)
        SetTimer(fadeTimer, fadeStepMs);
    else if (state == xtpPopupStateShow && m_stayMs > 0)
        SetTimer(stayTimer, m_stayMs);
    ::SendMessage(m_notifyWindow, XTPWM_POPUPCONTROL_NOTIFY, XTP_PCN_STATECHANGED, ToParam(this));
}

void CXTPPopupControl::Fade()
{
    // The unsigned difference stays right when the tick count wraps. Testing for the end first
    // also avoids a division by zero when m_fadeMs is 0. Halfway, with alpha 255 and 128 of 256 ms
    // gone, progress is 255 * 128 / 256 = 127; fading out then gives 128.
    const DWORD elapsed = GetTickCount() - m_stateSince;
    const int progress = elapsed >= m_fadeMs ? m_alpha : static_cast<int>(m_alpha * elapsed / m_fadeMs);
    SetOpacity(m_state == xtpPopupStateExpanding ? progress : m_alpha - progress);
    if (elapsed < m_fadeMs)
        return;
    if (m_state == xtpPopupStateExpanding)
        Enter(xtpPopupStateShow);
    else
        Close();
}

void CXTPPopupControl::Place()
{
    // A corner at (1920, 1040) and a size of 320 x 160 put the top left at (1600, 880). A new size
    // therefore keeps the bottom right corner in place.
    MoveWindow({m_corner - m_size, m_size});
}

CXTPPopupItem* CXTPPopupControl::HitTest(CPoint point) const
{
    // Backwards, so that of overlapping items the one drawn on top is hit. Items with id 0 are
    // passed over, so a press on plain text starts a drag.
    for (const auto& item : m_items | std::views::reverse) {
        if (item->id != 0 && item->rect.PtInRect(point))
            return item.get();
    }
    return nullptr;
}

void CXTPPopupControl::SetHot(const CXTPPopupItem* item)
{
    if (std::exchange(m_hot, item) != item)
        RedrawControl();
}

void CXTPPopupControl::DrawItem(CDC& dc, const CXTPPopupItem& item) const
{
    using enum CXTPPopupItem::Kind;
    const bool isHot = &item == m_hot;
    if (isHot && (item.kind == Button || item.kind == CloseButton))
        dc.FillSolidRect(item.rect, Darker(Theme::notice));
    else if (item.backgroundColor)
        dc.FillSolidRect(item.rect, *item.backgroundColor);
    if (item.borderColor)
        dc.FrameSolidRect(item.rect, *item.borderColor);

    const COLORREF ink = item.textColor.value_or(item.kind == Link ? linkInk : Theme::noticeInk);
    if (item.kind == CloseButton)
        return DrawMark(dc, Mark::Cross, item.rect, ink);
    if (item.iconId != 0
        && DrawIconPicture(dc, item.iconId, item.rect, std::min(item.rect.Width(), item.rect.Height()), ink))
        return;
    CFont font = item.fontPixels > 0 ? CFont(FACE_INTERFACE, item.fontPixels) : GetThemeFont();
    font = font.WithWeight(item.bold ? FW_BOLD : FW_NORMAL);
    dc.SetFont(isHot && item.kind == Link ? font.WithUnderline() : font);
    dc.SetTextColor(ink);
    // DT_NOPREFIX keeps an ampersand in the caption from being taken as a shortcut mark.
    dc.DrawText(item.caption, item.rect, item.textFormat | DT_NOPREFIX);
}
