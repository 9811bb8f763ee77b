/*
 * Keeps the list of open main frames, limits their count and restores count and numbers at the
 * next start. Open makes frames through the factory and brings each up to date with the login, the
 * quote line and the server time. SaveNumbers writes what CountAtStart and NumbersAtStart read
 * back. The list does not own the frames: Remove only forgets the pointer.
 */
#include "frame/manager/MainFrames.h"

#include "app/settings/AppIni.h"
#include "app/settings/Config.h"
#include "app/settings/VersionInfo.h"
#include "frame/manager/ServerPulse.h"
#include "modules/common/Messages.h"
#include "pages/view/VelDoc.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Monitors.h"
#include "services/Session.h"
#include "services/VelcMgr.h"

namespace {

constexpr UINT IDS_TOO_MANY_FRAMES = 20505;  // 每個螢幕最多只能執行 %d 個 %s 程式.

constexpr int FRAMES_PER_SCREEN = 2;

int ScreenCount()
{
    return static_cast<int>(GetMonitors().size());
}

// Returns how many frames to open at the start: as many as were open at the last end, else one for each screen.
int CountAtStart()
{
    const int allowed = ScreenCount() + GetAppIni().extraFrames;
    const int last = GetUserReg().Load("Settings", "LastMonitorOpened", 0);
    // With two screens and no extra frames, a saved 5 is cut to 4, and a saved 0 gives 2, one for
    // each screen.
    return last > 0 ? std::min(last, allowed * FRAMES_PER_SCREEN) : allowed;
}

// Numbers of the main windows that were open at the last end.
std::vector<int> NumbersAtStart()
{
    std::vector<int> numbers;
    for (cstr text : Split(GetUserReg().Load("Settings", "LastFrames", ""), ',', EmptyParts::Skip)) {
        // Drops zero, negative and repeated numbers but keeps the order: "3,0,3,1" gives 3 and 1.
        // Two frames with one number would share their settings.
        if (const int number = ToInt(text); number > 0 && std::ranges::count(numbers, number) == 0)
            numbers.push_back(number);
    }
    return numbers;
}

}  // namespace

CMainFrames::CMainFrames(Factory make)
    : m_make(std::move(make))
{
}

bool CMainFrames::Open(FrameKind kind, const CWnd* placement)
{
    if (GetCount() >= FRAMES_PER_SCREEN * (ScreenCount() + GetAppIni().extraFrames)) {
        ShowMessageBox(GetDialogOwner(), Format(LoadString(IDS_TOO_MANY_FRAMES), FRAMES_PER_SCREEN, GetAppTitle()));
        return false;
    }
    const std::vector<int> last = kind == FrameKind::AtStart ? NumbersAtStart() : std::vector<int>();
    const int count = kind == FrameKind::AtStart ? CountAtStart() : 1;
    for (int index = 0; index < count; ++index) {
        // Saved numbers are used first, then the lowest free ones. Each frame must be in m_frames
        // before the next turn, because GetFreeNumber looks only there.
        IManagedFrame* const frame = m_make(index < std::ssize(last) ? last[index] : GetFreeNumber());
        // Frames made before the failure stay open and in the list.
        if (!frame)
            return false;
        m_frames.push_back(frame);
        frame->InitialShow(kind, placement);
        // A new frame has missed the earlier notifications, so it is given the present states at
        // once.
        frame->OnConnStateChanged(GetLoginState());
        frame->OnLineStateChanged(GetMgrNyd().GetState());
        frame->OnServerTime(CServerPulse::Now());
    }
    (kind == FrameKind::AtStart ? m_frames.front() : m_frames.back())->GetFrameWindow().SetForegroundWindow();
    return true;
}

bool CMainFrames::Remove(const IManagedFrame* frame)
{
    // A frame that is not in the list gives false, even when the list is empty, so the end is
    // reported only once.
    return std::erase(m_frames, frame) > 0 && m_frames.empty();
}

void CMainFrames::CloseForGood()
{
    // Goes through a copy, since a closing frame has itself removed from m_frames, which would
    // invalidate the iterators.
    for (IManagedFrame* frame : std::vector(m_frames.rbegin(), m_frames.rend()))
        frame->CloseForGood();
}

IManagedFrame* CMainFrames::GetAt(int index) const
{
    return index >= 0 && index < GetCount() ? m_frames[index] : nullptr;
}

IManagedFrame* CMainFrames::GetActive() const
{
    // Without an active window the search is for null, which is not in the list, so the first
    // frame is returned.
    const auto active =
        std::ranges::find(m_frames, CWnd::GetActiveWindow() ? GetMainFrame(CWnd::GetActiveWindow()) : nullptr);
    return active == m_frames.end() ? GetAt(0) : *active;
}

CWnd* CMainFrames::GetDialogOwner() const
{
    IManagedFrame* const frame = GetActive();
    return frame ? &frame->GetFrameWindow() : nullptr;
}

void CMainFrames::SaveNumbers() const
{
    // One frame for each screen is saved as 0, so that the next start follows the number of
    // screens then present.
    GetUserReg().Save("Settings", "LastMonitorOpened", GetCount() == ScreenCount() ? 0 : GetCount());
    std::vector<CString> numbers;
    for (const IManagedFrame* frame : m_frames)
        numbers.push_back(std::to_string(frame->GetFrameNo()));
    GetUserReg().Save("Settings", "LastFrames", Join(numbers, ","));
}

bool CMainFrames::SaveModifiedPages() const
{
    return CvelDoc::AskAboutAll([this] {
        // Stops at the first refusal. The index is checked against the current count at each turn,
        // so it stays in range if a frame goes away meanwhile.
        for (int index = 0; index < GetCount(); ++index) {
            if (!m_frames[index]->SaveModified())
                return false;
        }
        return true;
    });
}

std::vector<CString> CMainFrames::SavePagesBeside() const
{
    std::vector<CString> names;
    CvelDoc::SaveAllBeside([&] {
        for (IManagedFrame* frame : m_frames)
            std::ranges::move(frame->SaveBeside(), std::back_inserter(names));
    });
    return names;
}

// Frames 1 and 3 give 2: gaps are filled before higher numbers are used.
int CMainFrames::GetFreeNumber() const
{
    int number = 1;
    while (std::ranges::count(m_frames, number, &IMainFrame::GetFrameNo) > 0)
        ++number;
    return number;
}
