/*
 * Turns news from the login service and the state of the user's rights into notices and dialogs.
 * OnLoginNews passes each notification on to the handler for its type, which reads the current
 * lists and shows a notice on m_notices, or refreshes the user dialog if its version page is open.
 * AskForMessages only starts a query and leaves a flag that OnSystemMessages uses up when the news
 * arrives. The links in the notices run later, long after the handler has returned, so they copy
 * the values they need and look up list items anew. Dialogs get their owner from m_dialogOwner at
 * the moment they open.
 */
#include "frame/manager/SessionNews.h"

#include "app/FrameMgrInterface.h"
#include "app/settings/VersionInfo.h"
#include "frame/manager/NoticeNone.h"
#include "frame/manager/NoticeStack.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/login/Login.h"
#include "modules/login/LoginInfo.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/utility/TextUtil.h"
#include "services/Products.h"
#include "services/VelcMgr.h"
#include "settings/updates/CheckComponentDlg.h"
#include "settings/updates/UserVerForceDlg.h"
#include "ui/html/Browser.h"

namespace {

constexpr UINT IDS_CONFIGURATION = 37027;         // 組態設定檔
constexpr UINT IDS_NEWEST_VERSION = 37028;        // 最新版本
constexpr UINT IDS_ANNOUNCEMENT = 37029;          // 系統通告
constexpr UINT IDS_CONFIGURATION_FAILED = 37031;  // 組態設定檔更新失敗
constexpr UINT IDS_PRESS_TO_UPDATE = 37033;       // 請按下方按鈕下載更新
constexpr UINT IDS_WHERE_TO_UPDATE = 37036;       // 請至岳禾錦程策士控制台下載安裝 ...
constexpr UINT IDS_CONFIGURATION_DONE = 37037;    // 組態設定檔更新完成
// OnVersions adds the download state to this number, so the three texts need consecutive numbers
// in the order of the states: state 0 loads 37039, state 2 loads 37041.
constexpr UINT IDS_STATE_BASE = 37039;      // 下載更新, 繼續下載未完成的更新, 安裝下載完成的更新
constexpr UINT IDS_MORE = 37065;            // 按一下此處獲得更多的資訊
constexpr UINT IDS_VERSION_ERROR = 37068;   // 版本錯誤
constexpr UINT IDS_PROGRAM_FAILED = 37171;  // 應用程式 %s 開啟失敗
constexpr UINT IDS_HOURS_AND_MINUTES = 63754;  // %d小時%d分鐘後即將到期
constexpr UINT IDS_RIGHTS_END_SOON = 63756;    // 報價資訊即將到期
constexpr UINT IDS_MINUTES = 63757;            // %d分鐘後即將到期
constexpr UINT IDS_HOURS = 63758;              // %d小時後即將到期
constexpr UINT IDS_RIGHTS_ENDED = 20703;       // 報價資訊已到期

constexpr UINT IDD_START_MESSAGE = 234;
constexpr int BROKER_START_MESSAGE = 10001;

// Big5 takes two bytes for a Chinese character, so a title keeps at most 12 of them.
constexpr int LONGEST_TITLE = 24;  // in bytes of Big5

// MessageMoment: when a system message was sent, and its number, read from "yyyymmddhhmmss,sequence".
struct MessageMoment {
    // If the digits after the year are 0315093000 and ",17" follows, `when` becomes "03/15 09:30"
    // and `sequence` 17. A text of 14 characters or fewer leaves `when` empty, because the
    // positions cut out here may not exist in it.
    explicit MessageMoment(cstr text)
        : sequence(ToInt(GetSubstringAfter(text, ",")))
        , isNone(text.ends_with("-1"))
        , when(text.GetLength() > 14
                   ? fmt::format("{}/{} {}:{}", text.Mid(4, 2), text.Mid(6, 2), text.Mid(8, 2), text.Mid(10, 2))
                   : "")
    {
    }

    int sequence;
    // True for an entry that stands for no message. OnSystemMessages leaves it out of the text but
    // still takes its link.
    bool isNone;
    CString when;
};

// Puts a remaining time into words, rounded down to whole minutes. 5400 seconds are 90 minutes and
// give 1 hour 30 minutes, 7200 give just 2 hours, and anything under 60 gives 0 minutes.
CString TimeLeft(std::int64_t seconds)
{
    const int minutes = static_cast<int>(seconds / 60);
    return minutes >= 60 && minutes % 60 ? Format(LoadString(IDS_HOURS_AND_MINUTES), minutes / 60, minutes % 60)
           : minutes >= 60               ? Format(LoadString(IDS_HOURS), minutes / 60)
                                         : Format(LoadString(IDS_MINUTES), minutes);
}

}  // namespace

CSessionNews::CSessionNews(CWnd& manager, CNoticeStack& notices, std::function<CWnd*()> dialogOwner)
    : m_manager(manager)
    , m_notices(notices)
    , m_dialogOwner(std::move(dialogOwner))
{
}

// A type other than these three is ignored.
void CSessionNews::OnLoginNews(int type)
{
    if (type == VelsNotify::Version)
        OnVersions();
    else if (type == VelsNotify::Configuration)
        OnConfigurations();
    else if (type == VelsNotify::SystemMessages)
        OnSystemMessages();
}

void CSessionNews::ShowStartMessage()
{
    const BrokerMessage message = DealMgr()->GetHtmlTextMessage({}, BROKER_START_MESSAGE).value_or(BrokerMessage());
    // The broker has no message, or the lookup found none and value_or supplied an empty one.
    if (message.url.empty() && message.html.empty())
        return;
    // Create returns at once, unlike a modal dialog, so the object must outlive this method and is
    // kept in a member. A further call replaces the previous message.
    m_startMessage = std::make_unique<CAnnounceDlg>(nullptr, message.width, message.height);
    m_startMessage->SetHtmlText(message.html);
    m_startMessage->SetHtmlUrl(message.url);
    if (!m_startMessage->Create(IDD_START_MESSAGE, m_dialogOwner()))
        return;
    // moves the message to the corner of the screen, beside the login dialog
    m_startMessage->SetWindowPos(nullptr, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
    // Shows the window without activating it, so that the keyboard stays with the login dialog.
    m_startMessage->ShowWindow(SW_SHOWNOACTIVATE);
}

void CSessionNews::AskForMessages()
{
    // Set before the request goes out, so that the flag is there however soon the answer comes.
    m_hasAskedForMessages = true;
    GetMgrVels().MessageCheck();
}

void CSessionNews::ShowUserInfo()
{
    GetUserInfo().Open(m_dialogOwner());
}

void CSessionNews::ShowVersionPage(Action action)
{
    GetUserInfo().ShowVersionPage(m_dialogOwner(), action);
}

// Returns the open dialog, or a new one if there is none or its window is gone. While the window
// exists, callers share one object, so a second command doesn't open a second window. Don't keep
// the reference: a later call may replace the object.
CUserInfoDlg& CSessionNews::GetUserInfo()
{
    if (!m_userInfo || !m_userInfo->m_hWnd)
        m_userInfo = std::make_unique<CUserInfoDlg>(m_updates);
    return *m_userInfo;
}

// Asks the user to update the program. VersionCheck starts before that, so that its answer is there when he has read
// the question.
void CSessionNews::DemandUpdate(cstr reason)
{
    GetMgrVels().VersionCheck();
    // The server's reason is shown if it gave one, otherwise the general text about a wrong
    // version.
    CUserVerForceDlg question(reason.empty() ? LoadString(IDS_VERSION_ERROR) : reason, m_dialogOwner());
    if (GetFrameMgr()->RunModal(question) == IDOK)
        ShowVersionPage(Action::Download);
}

void CSessionNews::CheckRightsAndComponents()
{
    const std::vector<CECOrder> products = ParseProductList(VELSGetLoginInfo(LoginItem::Products));
    // Expiry is measured against the server's clock, so a wrong clock on the user's computer
    // doesn't shift it.
    const CTime now = GetFrameMgr()->GetServerTime();
    CString soon;
    std::vector<CString> expired;
    // Both kinds of rights are collected before anything is shown, so the user gets at most one
    // notice for rights that end soon and one for those that have ended.
    for (const RightKind kind : {RightKind::Exchange, RightKind::News}) {
        const std::vector<LoginRight> rights = VELSGetLoginInfoAuth(kind);
        for (const auto& [name, seconds] : GetSecondsToExpiry(products, rights, now))
            soon += name + TimeLeft(seconds) + "\n";
        std::ranges::copy(GetExpiredNames(products, rights, now), std::back_inserter(expired));
    }
    // The early warning respects the user's choice about popups. The notice of expired rights
    // below is shown regardless of it.
    if (!soon.empty() && GetUserProfile().ShowPopup)
        m_notices.Show(
            {.title = LoadString(IDS_RIGHTS_END_SOON), .text = Trimmed(soon), .subject = IDS_RIGHTS_END_SOON});
    if (!expired.empty()) {
        GetVelcMgr().session.ForgetSystemData();
        m_notices.Show(
            {.title = LoadString(IDS_RIGHTS_ENDED), .text = Join(expired, "\n"), .subject = IDS_RIGHTS_ENDED});
    }
    // The flag is set as the check starts, so later logins don't start another. The callback looks
    // for the window only when the check has finished, since the user may open it in the meantime.
    // It uses this object, which must still exist then.
    if (!std::exchange(m_hasCheckedComponents, true))
        CCheckComponentDlg::CheckInBackground(m_manager, [this] {
            // the open window still shows items of the list that Reload would delete
            if (m_userInfo && m_userInfo->m_hWnd)
                return;
            m_updates.Reload();
            GetMgrVels().VersionCheck();  // the list is new, so asks the login service again which updates there are
        });
}

// Starts a program from the list of applications. The list contains this program, too: started with the same data
// folder, it opens one more frame.
void CSessionNews::StartApplication(UINT command)
{
    const CAppMenuItem* const item = GetApplications().FindByCommand(command);
    // Only this program itself gets the data folder as an argument; the others start without
    // arguments.
    const std::vector<CString> arguments =
        item && item->key == APPID ? std::vector<CString>{"--data", DataFolder().string()} : std::vector<CString>();
    // An unknown command and a failed start lead to the same message. For an unknown command the
    // name in it is empty.
    if (!item || !item->Launch(arguments))
        ShowMessageBox(m_dialogOwner(), Format(LoadString(IDS_PROGRAM_FAILED), item ? item->name : CString()));
}

void CSessionNews::OnVersions()
{
    // Done even when no notice follows, because an open version page is refreshed from the result,
    // including the result that nothing is listed.
    const CUpdates::News news = m_updates.CheckUpdateItems();
    const bool isPageOpen = m_userInfo && m_userInfo->IsVersionPageShown();
    if (isPageOpen)
        m_userInfo->OnVersionInfo(news.isListed);
    // Whoever has the version page open sees the news there and needs no notice.
    if (!news.isListed || isPageOpen)
        return;
    // A finished download can be installed straight from the notice. In any other state the link
    // opens the version page, where the download starts or goes on.
    const bool isReady = news.state == DownloadRecord::Complete;
    // isReady is copied, so the link does what its caption said when the notice appeared, even if
    // the state has changed since.
    const auto follow = [this, isReady] { isReady ? InstallReadyUpdate() : ShowVersionPage(Action::Download); };
    m_notices.Show({.title = LoadString(IDS_NEWEST_VERSION) + "：" + news.version,
                    .text = news.descriptions.empty()
                                ? LoadString(IDS_PRESS_TO_UPDATE) + "\n" + LoadString(IDS_WHERE_TO_UPDATE)
                                : Join(news.descriptions, "\n"),
                    .links = {{LoadString(IDS_STATE_BASE + news.state), follow}},
                    .subject = IDS_NEWEST_VERSION});
}

// Looks up the installer when the link is clicked rather than when the notice is made, because
// reloading the list deletes its items in between. If no finished installer is found, nothing
// happens.
void CSessionNews::InstallReadyUpdate()
{
    if (const CAppMenuItem* const item = GetApplications().FindReadyInstaller())
        m_updates.InstallUpdate(item->download, true, m_dialogOwner());
}

void CSessionNews::OnConfigurations()
{
    // The configuration files of the listed applications, which the update compares with what the
    // login service offers.
    std::vector<CString> known;
    for (const auto& item : GetApplications().Items())
        known.push_back(item->configFile);
    m_configUpdate.Start(m_manager.m_hWnd, VELSGetUpdateInfo(), known, [this](cstr name, bool isUpdated) {
        // Only a successful update is reported to the login service; the user is told of success
        // and failure alike.
        if (isUpdated)
            VELSCall("", -1, VelsCall::ConfigurationFileChanged, name);
        m_notices.Show({LoadString(IDS_CONFIGURATION),
                        name + "\n" + LoadString(isUpdated ? IDS_CONFIGURATION_DONE : IDS_CONFIGURATION_FAILED)});
    });
}

// Shows the system messages. Those whose link the user has followed, or whose window he has closed, come back only when
// he asks for them.
void CSessionNews::OnSystemMessages()
{
    // Reading the flag also clears it, so one request lifts the filter for one answer only.
    const bool wasAsked = std::exchange(m_hasAskedForMessages, false);
    // Messages up to this number are left out. With 17 stored, 16 and 17 are skipped and 18 is
    // shown; after a request the limit is 0, so old messages come back too.
    const int closed = wasAsked ? 0 : GetUserProfile().closedMessages;
    CString text, address;
    int newest = 0;
    for (const UpdateGroup& group : VELSGetUpdateInfo()) {
        for (const auto& [title, time, link, unused] : group.entries) {
            const MessageMoment moment(time);
            // Taken before the entry can be skipped, so that there is an address even if no
            // message is left to show. The last entry's link wins.
            address = link;
            if (moment.isNone || moment.sequence <= closed)
                continue;
            text += moment.when + " " + GetShortText(title, LONGEST_TITLE) + "\n";
            newest = std::max(newest, moment.sequence);
        }
    }
    // No entry passed the filter, since those that pass raise this above 0.
    if (newest == 0) {
        // The user hears that there are no messages only if he asked. wasAsked is tested first, so
        // unrequested news doesn't reach the check for another dialog; the guard lives until the
        // dialog has closed.
        if (CSingleDBChecker guard; wasAsked && guard.Check(m_dialogOwner())) {
            CNoticeNone dialog(address, m_dialogOwner());
            GetFrameMgr()->RunModal(dialog);
        }
        return;
    }
    m_notices.Show({.title = LoadString(IDS_ANNOUNCEMENT),
                    .text = Trimmed(text),
                    .links = {{LoadString(IDS_MORE),
                               [address, newest] {
                                   GetUserProfile().SysMsgSeq = newest;
                                   GetUserProfile().Save();
                                   VELSMessageConfirm(newest);
                                   OpenAnnouncements(address);
                               }}},
                    .subject = IDS_ANNOUNCEMENT,
                    .onClicked = [newest] { GetUserProfile().closedMessages = newest; }});
}
