/*
 * Turns a SCROLLINFO into the rectangle of a thumb, and presses on the bar into SB_ codes. Nothing
 * here scrolls: a press only reports a code, and nPos stays as it is until SetInfo is called with
 * a new one. During a drag nTrackPos runs ahead of nPos, and the thumb's place is computed from
 * nTrackPos. A report may end the window and this object with it, so the code for presses keeps a
 * copy of the handle and checks it before it touches members again.
 */
#include "platform/windows/ScrollBarTrack.h"

#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/internal/Dragging.h"
#include "platform/windows/internal/Loop.h"

using namespace std::chrono_literals;

namespace {

constexpr int SHORTEST_THUMB = 24;
constexpr int THUMB_INSET = 3;
constexpr auto FIRST_REPEAT = 350ms;
constexpr auto NEXT_REPEAT = 60ms;

// Multiplies in 64 bits, so that large ranges don't overflow, and rounds to the nearest for values
// from zero up. A `per` of zero gives 0.
int Scaled(std::int64_t value, std::int64_t times, std::int64_t per)
{
    return per > 0 ? static_cast<int>((value * times + per / 2) / per) : 0;
}

}  // namespace

bool CScrollBarTrack::SetInfo(const SCROLLINFO& info)
{
    const SCROLLINFO old = m_info;
    if (info.fMask & SIF_RANGE) {
        m_info.nMin = info.nMin;
        m_info.nMax = std::max(info.nMax, info.nMin);
    }
    if (info.fMask & SIF_PAGE)
        m_info.nPage = std::max(info.nPage, 0);
    // Range and page must be set by now, since GetLimit needs both. Without SIF_POS the old
    // position is clamped as well, because the range may have shrunk.
    m_info.nPos = std::clamp(info.fMask & SIF_POS ? info.nPos : m_info.nPos, m_info.nMin, GetLimit());
    m_info.nTrackPos = m_dragging ? std::clamp(m_info.nTrackPos, m_info.nMin, GetLimit()) : m_info.nPos;
    return std::tie(old.nMin, old.nMax, old.nPage, old.nPos)
           != std::tie(m_info.nMin, m_info.nMax, m_info.nPage, m_info.nPos);
}

int CScrollBarTrack::GetLimit() const
{
    // The last position is the one where the page ends at nMax: 0 to 99 with a page of 10 gives
    // 90. Pages of 0 and 1 both give 99.
    return std::max(m_info.nMax - std::max(m_info.nPage - 1, 0), m_info.nMin);
}

CRect CScrollBarTrack::GetThumbRect(const CRect& bar) const
{
    if (!CanScroll())
        return {};
    const int room = Along(bar.BottomRight()) - Along(bar.TopLeft());
    const int share = Scaled(room, m_info.nPage, std::int64_t{m_info.nMax} - m_info.nMin + 1);
    // With 200 pixels, a range of 0 to 99 and a page of 10, the share is 20, so the length becomes
    // 24. The thumb then has 176 pixels to travel, and position 45 of 90 puts its start at 88. On
    // a bar of 30 pixels the minimum drops to 15, which leaves room to move.
    const int length = std::max(share, std::min(SHORTEST_THUMB, room / 2));
    const int start = Scaled(room - length, m_info.nTrackPos - m_info.nMin, GetLimit() - m_info.nMin);
    return m_vertical ? CRect(bar.left, bar.top + start, bar.right, bar.top + start + length)
                      : CRect(bar.left + start, bar.top, bar.left + start + length, bar.bottom);
}

// The inverse of GetThumbRect, whose length doesn't depend on the position: in the example there,
// a start of 88 gives 45 again. Starts beyond the ends of the bar are clamped.
int CScrollBarTrack::PositionOfThumbAt(const CRect& bar, int thumbStart) const
{
    const CRect thumb = GetThumbRect(bar);
    const int travel = std::max(m_vertical ? bar.Height() - thumb.Height() : bar.Width() - thumb.Width(), 0);
    return m_info.nMin
           + Scaled(GetLimit() - m_info.nMin, std::clamp(thumbStart - Along(bar.TopLeft()), 0, travel), travel);
}

bool CScrollBarTrack::SetHot(bool hot)
{
    return std::exchange(m_hot, hot) != hot;
}

void CScrollBarTrack::Draw(CDC& dc, const CRect& bar, COLORREF ground) const
{
    const Theme& theme = GetTheme();
    dc.FillSolidRect(bar, ground);
    const CRect thumb = GetThumbRect(bar).Deflated(m_vertical ? THUMB_INSET : 1, m_vertical ? 1 : THUMB_INSET);
    dc.FillSolidRect(thumb, m_dragging ? theme.accent : m_hot ? theme.line : theme.raised);
}

void CScrollBarTrack::Track(CWnd& window, const CRect& screenBar, CPoint screenPoint, const Report& report,
                            const std::function<void()>& repaint)
{
    if (!CanScroll())
        return;
    const HWND hwnd = window.m_hWnd;
    if (GetThumbRect(screenBar).PtInRect(screenPoint))
        DragThumb(window, screenBar, screenPoint, report, repaint);
    else
        PageToPointer(window, screenBar, screenPoint, report);
    if (IsWindow(hwnd))
        report(SB_ENDSCROLL, m_info.nPos);
}

void CScrollBarTrack::DragThumb(CWnd& window, const CRect& screenBar, CPoint screenPoint, const Report& report,
                                const std::function<void()>& repaint)
{
    const HWND hwnd = window.m_hWnd;
    // Keeps the point of the thumb that was pressed under the pointer, so that the thumb doesn't
    // jump at the first move.
    const int grip = Along(screenPoint) - Along(GetThumbRect(screenBar).TopLeft());
    const int before = m_info.nPos;
    m_dragging = true;
    repaint();
    const bool isReleased = FollowDrag(window, [&](CPoint point) {
        const int position = PositionOfThumbAt(screenBar, Along(point) - grip);
        // Many moves of the pointer lead to the same position, and only a new one is reported.
        if (std::exchange(m_info.nTrackPos, position) == position)
            return;
        repaint();
        report(SB_THUMBTRACK, position);
    });

    // A drag that ends without a release reports the position from before it. m_dragging is still
    // set, so a SetInfo called from the report leaves nTrackPos to the drag.
    if (IsWindow(hwnd))
        report(SB_THUMBPOSITION, isReleased ? m_info.nTrackPos : before);
    if (IsWindow(hwnd)) {
        m_dragging = false;
        // The thumb goes to the position that was really set, which may differ from the one
        // reported.
        m_info.nTrackPos = m_info.nPos;
        repaint();
    }
}

void CScrollBarTrack::PageToPointer(CWnd& window, const CRect& screenBar, CPoint screenPoint, const Report& report)
{
    const TimerKey repeat{window.m_hWnd, WM_VSCROLL};
    const bool pagesUp = Along(screenPoint) < Along(GetThumbRect(screenBar).TopLeft());
    const auto page = [&] {
        const CRect thumb = GetThumbRect(screenBar);
        // The thumb is measured anew each time, and paging pauses once it has reached the pointer.
        // The direction stays that of the press, so the thumb can't swing to and fro around the
        // pointer.
        if (pagesUp ? Along(screenPoint) < Along(thumb.TopLeft()) : Along(screenPoint) >= Along(thumb.BottomRight()))
            report(pagesUp ? SB_PAGEUP : SB_PAGEDOWN, m_info.nPos);
    };

    page();
    if (!IsWindow(repeat.hwnd))
        return;
    StartTimer(repeat, FIRST_REPEAT, [&] { StartTimer(repeat, NEXT_REPEAT, page); });
    // `page` reads screenPoint by reference, so the timer follows the moving pointer. The timer
    // must be stopped before the return, as its callbacks use variables of this call.
    FollowDrag(window, [&](CPoint point) { screenPoint = point; });
    StopTimer(repeat);
}

std::optional<UINT> ScrollCodeOf(UINT key)
{
    switch (key) {
    case VK_UP: return SB_LINEUP;
    case VK_DOWN: return SB_LINEDOWN;
    case VK_PRIOR: return SB_PAGEUP;
    case VK_NEXT: return SB_PAGEDOWN;
    case VK_HOME: return SB_TOP;
    case VK_END: return SB_BOTTOM;
    default: return std::nullopt;
    }
}

// Serves horizontal bars too, since codes such as SB_LINELEFT have the same values. SB_TOP gives
// 0, so the range is taken to start there. SB_ENDSCROLL changes nothing.
int ScrollPositionAfter(UINT code, int from, int thumb, int line, int page, int last)
{
    switch (code) {
    case SB_LINEUP: return from - line;
    case SB_LINEDOWN: return from + line;
    case SB_PAGEUP: return from - page;
    case SB_PAGEDOWN: return from + page;
    case SB_THUMBTRACK:
    case SB_THUMBPOSITION: return thumb;
    case SB_TOP: return 0;
    case SB_BOTTOM: return last;
    default: return from;
    }
}
