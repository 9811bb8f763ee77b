#include "services/ServerOrders.h"

#include "app/UserValues.h"
#include "app/settings/Config.h"
#include "app/settings/VersionInfo.h"
#include "modules/login/LoginInfo.h"
#include "modules/quotes/Connection.h"
#include "services/Session.h"
#include "services/SystemMessage.h"
#include "services/VelcMgr.h"

#include <random>

namespace {

constexpr int ANNOUNCEMENT_DAYS = 5;

cstr LoginTime()
{
    return GetVelcMgr().session.GetSnapshot().serverTime;
}

// True for an order that is later than the login and than the last one carried out. Servers repeat their orders.
bool TakeIfNew(cstr orderedAt, const char* lastObeyedName)
{
    const CString lastObeyed = GetUserReg().Load("Settings", lastObeyedName, "");
    if (orderedAt <= std::max(lastObeyed, LoginTime()))
        return false;
    GetUserReg().Save("Settings", lastObeyedName, orderedAt);
    return true;
}

void RaiseSeenSequence(const SystemMessage& message)
{
    const CString name = "RTMsg-" + message.source;
    if (message.source.empty())
        GetUserProfile().SysMsgSeq = std::max(GetUserProfile().SysMsgSeq, message.sequence);
    else if (message.sequence > GetUserReg().Load("Settings", name, 0))
        GetUserReg().Save("Settings", name, message.sequence);
}

// True for an announcement that the user is to see. Each is shown only once, even if the program is started again, and
// none that is older than ANNOUNCEMENT_DAYS.
bool TakeIfUnseen(const SystemMessage& message)
{
    const int oldestDate = AddDays(NyDGetServerDate(), -ANNOUNCEMENT_DAYS);
    const auto isOld = [&](cstr startsWithDate) { return ToInt(startsWithDate) < oldestDate; };
    auto seen = Split(GetUserReg().Load("Settings", "RTMsgReaded", ""), ';', EmptyParts::Skip);
    const CString key = fmt::format("{} {} {}", message.time, message.sequence, message.source);
    if (message.language != GetConfig().GetRegion() || isOld(key) || std::ranges::find(seen, key) != seen.end())
        return false;

    std::erase_if(seen, isOld);
    seen.push_back(key);
    GetUserReg().Save("Settings", "RTMsgReaded", Join(seen, ";"));
    RaiseSeenSequence(message);
    return true;
}

}  // namespace

const MessageMap CServerOrders::s_messages{&CWnd::s_messages,
                                           {
                                               {WM_SYSTEM_MESSAGES, &CServerOrders::OnSystemMessages},
                                               {WM_TIMER, &CServerOrders::OnTimer},
                                           }};

void CServerOrders::OnServerMessage(cstr xml)
{
    m_waiting.With([&](std::vector<CString>& waiting) { waiting.push_back(xml); });
    PostMessage(WM_SYSTEM_MESSAGES);
}

void CServerOrders::ScheduleRelogin(cstr orderedAt)
{
    if (IsLoggedIn() && !GetVelcMgr().GetHost().IsLoginDialogShown() && orderedAt >= LoginTime())
        Schedule(RELOGIN_TIMER);
}

void CServerOrders::CancelScheduled()
{
    for (const Timer timer : {RELOGIN_TIMER, FORCED_LOGOUT_TIMER}) {
        KillTimer(timer);
        m_isScheduled[timer] = false;
    }
}

void CServerOrders::OnSystemMessages()
{
    std::vector<SystemMessage> announcements;
    for (cstr xml : m_waiting.Exchange({})) {
        if (GetMgrNyd().GetState() == QuoteLine::NotConnected)
            // Ignores messages that came before the disconnect: they could bring the connection back, or end the next
            // session.
            break;
        const auto message = SystemMessage::Read(xml, APPID, GetUserValue("USERIDFULL"));
        switch (message ? message->type : 0) {
        case SystemMessage::ForcedLogout:
            if (TakeIfNew(message->time, "ForceLogout")) {
                m_forcedLogoutText = message->text;
                Schedule(FORCED_LOGOUT_TIMER);
            }
            break;
        case SystemMessage::Relogin: ScheduleRelogin(message->time); break;
        case SystemMessage::Announcement:
            if (TakeIfUnseen(*message))
                announcements.push_back(*message);
            break;
        case SystemMessage::ServerGroupChange:
            if (!TakeIfNew(message->time, "GroupServerFrameTime"))
                break;
            if (!message->serverGroup.empty())
                GetMgrNyd().SwapServerGroup(message->serverGroup);
            else if (VELSServerGroupDefault())
                GetMgrNyd().Reconnect();
        }
    }
    if (!announcements.empty())
        GetVelcMgr().GetHost().TakeAnnouncements(announcements);
}

// Logs the user out, or out and in again. Both disconnect, which also ends the timers. Renew waits longer each time,
// for a server that orders a new login after each one.
void CServerOrders::OnTimer(UINT_PTR id)
{
    if (id == RELOGIN_TIMER)
        GetVelcMgr().session.Renew();
    else
        EndSession(m_forcedLogoutText);
}

// Schedule starts the timer with a random delay, so that the servers do not get all their clients back at once.
void CServerOrders::Schedule(Timer timer)
{
    if (!std::exchange(m_isScheduled[timer], true))
        SetTimer(timer, std::random_device()() % (NyDGetLongestLogoutDelaySecs() * 1000 + 1));
}
