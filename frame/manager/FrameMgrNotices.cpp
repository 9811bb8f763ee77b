// CFrameMgr: notices that need no answer.
#include "app/commands/ManagerCommands.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "app/settings/VersionInfo.h"
#include "frame/manager/FrameMgr.h"
#include "frame/manager/MsgRecords.h"
#include "frame/manager/NoticeNone.h"
#include "frame/manager/SessionCommands.h"
#include "platform/resources/Resources.h"
#include "protocol/feed/Events.h"
#include "services/SystemMessage.h"
#include "services/UserProfile.h"
#include "services/VelcMgr.h"
#include "settings/connection/ConnectionWindows.h"
#include "ui/html/Browser.h"
#include "web/WebAccess.h"

namespace {

constexpr UINT IDS_ANNOUNCEMENT = 37029;     // 系統通告
constexpr UINT IDS_LOGGED_OUT = 37030;       // 系統登出
constexpr UINT IDS_MORE = 37066;             // 更多資訊
constexpr UINT IDS_CLICK_TO_LOG_IN = 37067;  // 按一下此處開啟登入畫面
constexpr UINT IDS_PRODUCT_ADDRESS = 37094;
constexpr UINT IDS_CLOSE_ALL = 37240;       // 關閉全部
constexpr UINT IDS_MONITOR_FAILED = 64965;  // 系統無法啟動CPU自動監控模組(錯誤代碼：%d)...
constexpr UINT IDS_WARNING_BASE = 64966;    // 行情揭示延遲警告, then the other types

// Subjects below zero cannot be confused with the command ids that other notices use as their
// subject.
constexpr int warnings = -1;  // subject of the notice that ShowWarning adds to
constexpr int pauses = -2;    // subject of the notice of ShowPause

}  // namespace

void CFrameMgr::ShowLoginPrompt(cstr reason)
{
    // The reason is copied, because the user may click the link long after the caller's text is
    // gone.
    const auto logIn = [this, reason = CString(reason)] {
        if (GetInnermostModal())  // an open dialog must be answered before the login, so it is brought to the front
            ShowLoginPrompt(reason);
        PostCommand(ManagerCommand::LogIn);
    };
    // The subject lets OnConnStateChanged close the prompt once the state is no longer Out. The
    // ShowPopup setting is not asked, since the user must learn of the logout.
    m_notices.Show({.title = LoadString(IDS_LOGGED_OUT),
                    .text = reason,
                    .links = {{LoadString(IDS_CLICK_TO_LOG_IN), logIn}},
                    .subject = ManagerCommand::LogIn,
                    .mustBeSeen = true});
}

void CFrameMgr::ShowNotice(cstr title, cstr text)
{
    if (GetUserProfile().ShowPopup && MayShowNotices())
        m_notices.Show({title, text});
}

void CFrameMgr::ShowLineNotice(cstr text)
{
    // The subject ties the notice to the state of the line: OnLineStateChanged closes it when data
    // flows again.
    if (GetUserProfile().ShowPopup && MayShowNotices())
        m_notices.Show({.text = text, .subject = ManagerCommand::CommunicationStatus});
}

void CFrameMgr::ShowWarning(cstr text)
{
    // Read before the new notice is shown. The newest warning goes on top with its time, then an
    // empty line, then the earlier ones, so a second warning does not hide the first.
    const CString earlier = m_notices.GetTextAbout(warnings);
    m_notices.Show({.text = GetServerTime().Format("%H:%M:%S\n") + text + (earlier.empty() ? "" : "\n\n") + earlier,
                    .subject = warnings,
                    .mustBeSeen = true});
}

void CFrameMgr::ShowPause(cstr text)
{
    m_notices.CloseThoseAbout(pauses);
    // An empty text only removes the notice of the earlier pause.
    if (!text.empty())
        m_notices.Show({.text = GetServerTime().Format("%H:%M:%S\n") + text, .subject = pauses, .mustBeSeen = true});
}

void CFrameMgr::TakeAnnouncements(const std::vector<SystemMessage>& announcements)
{
    const std::vector<MsgRecord> records(announcements.begin(), announcements.end());
    // Records are saved and listed before the test for pop-ups, so an announcement that is not
    // shown can still be found later.
    SaveMsgRecords(records);
    if (m_commands)
        m_commands->AddMsgRecords(records);
    if (!GetUserProfile().ShowPopup || !MayShowNotices())
        return;
    for (const MsgRecord& record : records) {
        CNoticeStack::Notice notice{Format("%s [%s]", LoadString(IDS_ANNOUNCEMENT), record.time.Format("%m/%d %H:%M")),
                                    record.title + "\n" + record.content};
        // The address is captured by value, because the record no longer exists when the user
        // clicks.
        if (const CString address = record.link; !address.empty())
            notice.links.push_back({LoadString(IDS_MORE), [address] { OpenAnnouncements(address); }});
        notice.links.push_back({GetAppTitle(), [] {
                                    OpenBrowser({MakeWebRequest(LoadString(IDS_PRODUCT_ADDRESS)), GetAppTitle()});
                                }});
        m_notices.Show(notice);
    }
}

void CFrameMgr::ShowDelayWarning(const WarningDetail& warning)
{
    // The title is computed from the type, so a type outside this range would load an unrelated
    // string.
    if (warning.type < WarningDetail::QuoteDelay || warning.type > WarningDetail::CpuMonitorFailed)
        return;
    // Frames are also told when a warning ends, or when MiniWarningMsg is off, so that an old mark
    // disappears.
    for (IManagedFrame* frame : m_frames)
        frame->SetWarning(warning.type, warning.isOn && GetSysParam().MiniWarningMsg);
    const bool isShown = warning.isOn && MayShowNotices();
    const CString time = GetServerTime().Format("%H:%M:%S ");
    // The titles follow each other in the order of the types: QuoteDelay gives 64966, and the type
    // one above it gives 64967.
    const CString title = LoadString(IDS_WARNING_BASE + warning.type - WarningDetail::QuoteDelay);
    // Logged even if full screen keeps the warning from being shown.
    if (warning.isOn && m_connection)
        m_connection->AddCommLog(CommLogType::Quotes, title);

    if (warning.type == WarningDetail::CpuMonitorFailed) {
        // Closed first in both cases: a new failure replaces the old notice, and the end of the
        // failure just removes it.
        m_notices.CloseThoseAbout(warning.type);
        const CString advice = Format(LoadString(IDS_MONITOR_FAILED), warning.parameter, GetAppTitle(),
                                      GetConfig().GetInstallFolder().string(), GetAppTitle());
        if (isShown)
            m_notices.Show(
                {title, time + advice, {{LoadString(IDS_CLOSE_ALL), [this] { m_notices.CloseAll(); }}}, warning.type});
        return;
    }

    // The strip is closed before the tests below, so a warning that has ended leaves nothing
    // behind.
    m_delayStrip.Close();
    // The strip needs a frame that the user can see and use; a disabled one usually has a dialog
    // in front of it. With MiniWarningMsg on, the frames show the warning themselves and the strip
    // stays closed.
    const auto frame = std::ranges::find_if(m_frames, [](IManagedFrame* candidate) {
        const CWnd& window = candidate->GetFrameWindow();
        return window.IsWindowVisible() && window.IsWindowEnabled() && !window.IsIconic();
    });
    if (isShown && !GetSysParam().MiniWarningMsg && frame != m_frames.end())
        m_delayStrip.Show(time + title, (*frame)->GetFrameWindow().GetWindowRect());
}

bool CFrameMgr::MayShowNotices() const
{
    // A single frame in plain full screen holds notices back. With no frame at all the answer is
    // true.
    return std::ranges::none_of(m_frames, &IMainFrame::IsPlainFullScreen);
}
