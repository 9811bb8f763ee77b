/*
 * Draws a flat bar whose lit part shows either a position within a range or, while the marquee
 * runs, a piece that moves across. SetMarquee starts and stops the timer, OnTimer advances the
 * frame, and Paint works out the lit part from the frame or the position. The position is kept
 * during the marquee and shows again afterwards.
 */
#include "platform/controls/ProgressCtrl.h"

#include "platform/drawing/Theme.h"

namespace {

// One run of the marquee takes 50 frames of 33 ms, about 1.65 seconds.
constexpr UINT_PTR marqueeTimer = 0x7E03;
constexpr UINT frameMs = 33;
constexpr int framesPerRun = 50;
constexpr int barHeight = 8;

}  // namespace

const MessageMap CProgressCtrl::s_messages{&CControl::s_messages,
                                           {
                                               {WM_GETDLGCODE, &CProgressCtrl::OnGetDlgCode},
                                               {WM_TIMER, &CProgressCtrl::OnTimer},
                                           }};

void CProgressCtrl::SetRange(int lowest, int highest)
{
    m_lowest = lowest;
    m_highest = std::max(lowest, highest);
    // Limits the old position to the new range and repaints.
    SetPos(m_position);
}

int CProgressCtrl::SetPos(int position)
{
    Invalidate();
    return std::exchange(m_position, std::clamp(position, m_lowest, m_highest));
}

void CProgressCtrl::SetMarquee(BOOL running)
{
    // The frame doubles as the sign that the marquee runs. Starting again begins at frame 0.
    m_marqueeFrame = running ? std::optional(0) : std::nullopt;
    running ? SetTimer(marqueeTimer, frameMs) : KillTimer(marqueeTimer);
    Invalidate();
}

void CProgressCtrl::Paint(CDC& dc)
{
    FillGround(dc, CTLCOLOR_STATIC);
    const CRect bar = GetClientRect().Centered({GetClientRect().Width(), barHeight});
    CRect lit = bar;
    if (m_marqueeFrame) {
        const int length = bar.Width() / 4;
        // With a bar 200 wide the piece is 50 long: at frame 0 it lies just left of the bar, at
        // frame 25 it covers 75 to 125, and at frame 49 it has nearly left at the right.
        lit.right = (bar.Width() + length) * *m_marqueeFrame / framesPerRun;
        lit.left = lit.right - length;
    } else {
        // 64 bits keep the product from overflowing with large ranges, and the divisor of at least
        // 1 allows an empty range.
        lit.right =
            static_cast<int>(std::int64_t{bar.Width()} * (m_position - m_lowest) / std::max(m_highest - m_lowest, 1));
    }
    dc.FillSolidRect(bar, GetTheme().line);
    // The intersection cuts off what the marquee piece has outside the bar.
    dc.FillSolidRect(lit & bar, GetTheme().accent);
}

void CProgressCtrl::OnTimer(UINT_PTR id)
{
    if (id != marqueeTimer || !m_marqueeFrame)
        return CControl::OnTimer(id);
    m_marqueeFrame = (*m_marqueeFrame + 1) % framesPerRun;
    Invalidate();
}
