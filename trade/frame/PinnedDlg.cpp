/*
 * Moves a pinned trade window out of a given screen area, at once or after a delay, and sizes such
 * a window when it is created. A request stores the area in m_keptClear, and both ways end in
 * StepAside, which tests the pin only at that moment.
 */
#include "trade/frame/PinnedDlg.h"

#include "app/FrameMgrInterface.h"
#include "platform/windows/Monitors.h"

namespace {

constexpr int widthPercent = 90, heightPercent = 60;
constexpr int widthOfOrderBar = 1320;  // pixels; room for a whole order bar, including its last button
constexpr int leastHeight = 200;
constexpr UINT_PTR stepAsideTimer = 9240;

}  // namespace

void MoveClearOf(CWnd& window, const CRect& place)
{
    CRect rect = window.GetWindowRect();
    if (!window.IsWindowVisible() || !rect.Intersects(place))
        return;
    const CRect screen = MonitorFromRect(place).workArea;
    const int above = place.top - screen.top, below = screen.bottom - place.bottom;
    if (std::max(above, below) < leastHeight)
        return;
    // The larger gap wins and the horizontal position stays. With a work area from 0 to 1040 and a
    // place from 700 to 1000, the gaps are 700 and 40, so a window 800 high shrinks to 700 and
    // gets top 0.
    const int height = std::min(rect.Height(), std::max(above, below));
    rect.top = above >= below ? place.top - height : place.bottom;
    rect.bottom = rect.top + height;
    window.MoveWindow(rect);
}

const MessageMap CPinnedDlg::s_messages{&CTopMostDlg::s_messages,
                                        {
                                            {WM_SYSCOMMAND, &CPinnedDlg::OnSysCommand},
                                            {WM_TIMER, &CPinnedDlg::OnTimer},
                                        }};

void CPinnedDlg::KeepClearOf(const CRect& place, UINT afterMs)
{
    m_keptClear = place;
    if (afterMs == 0)
        StepAside();
    else
        SetTimer(stepAsideTimer, afterMs);
}

bool CPinnedDlg::CreateOver(CWnd& frame, UINT templateId)
{
    if (!Create(templateId, &GetFrameMgr()->GetManagerWindow()))
        return false;
    // The window may be made very low, because a small screen must show the order bar, too.
    SetMinSize({GetWindowRect().Width(), leastHeight});
    const CRect screen = MonitorFromRect(frame.GetWindowRect()).workArea;
    // A screen 1920 wide gives 1728, one 1366 wide gives 1320 instead of 1229, and one 1280 wide
    // caps the width at 1280.
    const int width = std::min(screen.Width(), std::max(screen.Width() * widthPercent / 100, widthOfOrderBar));
    MoveWindow(screen.Deflated((screen.Width() - width) / 2, screen.Height() * (100 - heightPercent) / 200));
    ApplyTopMost(true);
    return true;
}

void CPinnedDlg::OnSysCommand(UINT command, LPARAM value)
{
    command == SC_MINIMIZE ? void(ShowWindow(SW_HIDE)) : CTopMostDlg::OnSysCommand(command, value);
}

void CPinnedDlg::OnTimer(UINT_PTR id)
{
    if (id != stepAsideTimer)
        return CTopMostDlg::OnTimer(id);
    // A Windows timer repeats until it is killed, so without this the window would step aside
    // again at each interval.
    KillTimer(stepAsideTimer);
    StepAside();
}

void CPinnedDlg::StepAside()
{
    if (IsPinned())
        MoveClearOf(*this, m_keptClear);
}
