/*
 * Turns a stored rectangle into a position that fits the monitors present now, and writes it back
 * later. Restore works out a default place and replaces it if a usable rectangle is stored. It
 * then notes what the window really got, which Save uses to tell whether the frame has moved.
 */
#include "frame/main/FramePlace.h"

#include "app/FrameMgrInterface.h"
#include "app/MainFrameInterface.h"
#include "frame/main/Monitor.h"
#include "modules/xml/AttrText.h"
#include "platform/settings/RegConfig.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/Wnd.h"

void CFramePlace::Restore(const CWnd* opener, int frameNumber)
{
    std::vector<CRect> areas, otherFrames;
    for (const MonitorInfo& monitor : GetMonitors())
        areas.push_back(monitor.workArea);
    for (int index = 0; IMainFrame* frame = GetFrameMgr()->GetFrameAt(index); ++index) {
        if (&frame->GetFrameWindow() != &m_frame && !frame->GetFrameWindow().IsIconic())
            otherFrames.push_back(frame->GetFrameWindow().GetWindowRect());
    }
    const CMonitor monitors(areas, otherFrames);

    // Frame numbers count from 1 and wrap round: with three monitors, frame 4 gets index 0. This
    // index also serves when no monitor is free.
    const int byNumber = (frameNumber - 1) % static_cast<int>(areas.size());
    const CRect screen = opener ? MonitorFromRect(opener->GetWindowRect()).workArea
                                : areas[monitors.FindFreeMonitor(byNumber).value_or(byNumber)];
    WINDOWPLACEMENT place{SW_SHOWMAXIMIZED, screen.Deflated(screen.Width() / 8, screen.Height() / 8)};
    const auto saved = AttrText<CRect>::Read(m_reg.Load("Setting", "WindowRect", ""));
    if (saved && !saved->IsRectEmpty()) {
        const std::optional<int> own = monitors.ChooseMonitorFor(*saved);
        place = {m_reg.Load("Setting", "Maximized", 1) ? SW_SHOWMAXIMIZED : SW_SHOWNORMAL,
                 own ? monitors.FitRectToMonitor(*own, *saved) : MovedIntoWorkArea(*saved)};
    }
    m_frame.SetWindowPlacement(&place);
    if (saved) {
        // Reads the rectangle back, as the system may have adjusted it and Save compares with the
        // result of this same call.
        m_frame.GetWindowPlacement(&place);
        m_atStart = place.rcNormalPosition;
    }
}

void CFramePlace::Save()
{
    if (!m_frame.IsWindowVisible() || m_frame.IsIconic())
        return;
    WINDOWPLACEMENT place;
    m_frame.GetWindowPlacement(&place);
    // An empty m_atStart differs from every rectangle, so a frame that had nothing stored is saved
    // too.
    if (place.rcNormalPosition != m_atStart) {
        m_reg.Save("Setting", "WindowRect", AttrText<CRect>::Write(place.rcNormalPosition));
        // Later saves must store even the starting position, or a place in between would stay in
        // the settings.
        m_atStart.reset();
    }
    m_reg.Save("Setting", "Maximized", place.showCmd != SW_SHOWNORMAL);
}
