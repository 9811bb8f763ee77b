/*
 * Forms the outer interface of the quote module: starting and ending it, its connections, its line
 * options, the server time and its callbacks. Most functions pass their call to the one
 * CQuoteModule or to the current feed. What must be remembered between calls, such as rights,
 * options, data mode and clock difference, lies in the module's LineState. NyDSetAuth has to come
 * before NyDAddExchange, which checks the stored rights.
 */
#include "modules/quotes/Connection.h"

#include "modules/quotes/QuoteModule.h"
#include "modules/quotes/Refresh.h"
#include "platform/resources/Resources.h"
#include "protocol/servers/Servers.h"

namespace {

constexpr UINT IDS_QUOTES_LOST = 46727;  // 報價中斷，畫面停在 %s，重新連線中…

std::shared_ptr<IServers> s_servers;

// Changes the stored options and hands the feed the complete set, not just the changed member.
// Both happen within one With call, so a setter needs to do no more than change its member.
template <class Change>
void ChangeOptions(Change change)
{
    CQuoteModule::Get().line.With([&](LineState& line) {
        change(line.options);
        TellFeed(&IQuoteFeed::SetLineOptions, line.options);
    });
}

TimeDetail ServerNow()
{
    // The feed's own time comes first; date 0 means that it has none to tell.
    if (const TimeDetail told = AskFeed(&IQuoteFeed::Now); told.date != 0)
        return told;
    const auto aheadSecs = CQuoteModule::Get().line.Get().serverAheadSecs;
    if (!aheadSecs)
        return {0, -1};
    // If the login told 10:00:05 when the local clock stood at 10:00:00, the difference is 5
    // seconds, and at 10:30:00 local time this gives 10:30:05.
    const CTime now = CTime::GetCurrentTime() + *aheadSecs;
    return {now.GetDate(), now.GetHhmmss()};
}

}  // namespace

void NyDInit()
{
    s_servers = GetServers();
}

BOOL NyDInitData()
{
    const std::shared_ptr<IServers> servers = GetServers();
    return servers && NyDInitData(servers->OpenQuoteFeed());
}

BOOL NyDInitData(std::shared_ptr<IQuoteFeed> feed)
{
    // Also runs for a null feed, which replaces the current one just as NyDFiniData does; the
    // result is then FALSE.
    CQuoteModule::Get().SetFeed(feed);
    return feed != nullptr;
}

BOOL NyDSInit(HWND window)
{
    // Fails until NyDInitData has set a feed, which enforces the order of the start.
    if (!window || !CQuoteModule::Get().Feed())
        return FALSE;
    CQuoteModule::Get().notices.SetWindow(window);
    return TRUE;
}

void NyDSFini()
{
    CQuoteModule::Get().notices.SetWindow(nullptr);
}

void NyDFiniData()
{
    CQuoteModule::Get().SetFeed(nullptr);
}

void NyDFini()
{
    NyDRefreshAbort();
    NyDRefreshEnd();
    NyDRemoveTimerEvent();
    NyDRemoveMsgEvent();
    NyDRemoveAlertEvent();
    NyDRemoveAlertTSEvent();
    NyDRemoveCallBackDataEvent();
    s_servers.reset();
}

void NyDSetAuth(const FeedRights& rights)
{
    // Kept here as well as sent to the feed, because NyDAddExchange reads the granted exchanges
    // from it.
    CQuoteModule::Get().line.With([&](LineState& line) { line.rights = rights; });
    TellFeed(&IQuoteFeed::SetRights, rights);
}

void NyDSetExch(const CString& substitutes)
{
    ChangeOptions([&](LineOptions& options) { options.substitutes = substitutes; });
}

void NyDSetServerTime(int date, int time)
{
    // Time 0 is midnight and valid; a negative time or an invalid date clears the stored
    // difference.
    const bool isKnown = IsValidDate(date) && time >= 0;
    CQuoteModule::Get().line.With([&](LineState& line) {
        // Only the difference to the local clock is kept, so no timer has to advance the time.
        line.serverAheadSecs = isKnown ? std::optional(CTime(date, time) - CTime::GetCurrentTime()) : std::nullopt;
    });
}

BOOL NyDDBConnect(const CString& server)
{
    return TellFeed(&IQuoteFeed::ConnectDatabase, server);
}

void NyDDBDisconnect()
{
    TellFeed(&IQuoteFeed::DisconnectDatabase);
}

BOOL NyDRTConnect(const ConnectionInfo& info)
{
    // Stored before the attempt, so NyDRTGetPullState tells the mode last asked for, even if the
    // connection fails.
    CQuoteModule::Get().line.With([&](LineState& line) { line.dataMode = info.dataMode; });
    return CQuoteModule::Get().Connect(info);
}

BOOL NyDRTGetPullState()
{
    return CQuoteModule::Get().line.Get().dataMode == DataMode::HttpPulling;
}

BOOL NyDAddExchange(int exchange)
{
    // The rights list exchanges by number, as text. They are checked only here: later rights do
    // not remove an exchange that was already added.
    const std::vector<CString> granted = SplitSymbols(CQuoteModule::Get().line.Get().rights.exchanges);
    if (std::ranges::none_of(granted, [&](cstr number) { return ToInt(number) == exchange; }))
        return FALSE;
    ChangeOptions([&](LineOptions& options) { options.pushedExchanges.insert(exchange); });
    return TRUE;
}

void NyDRemoveExchange(int exchange)
{
    ChangeOptions([&](LineOptions& options) { options.pushedExchanges.erase(exchange); });
}

void NyDSetPullFreq(int exchange, int frequency)
{
    ChangeOptions([&](LineOptions& options) { options.pullFrequencies[exchange] = frequency; });
}

void NyDRTSetEcho(int echo)
{
    ChangeOptions([&](LineOptions& options) { options.echo = echo; });
}

void NyDRTSetNoDelay(int noDelay)
{
    ChangeOptions([&](LineOptions& options) { options.noDelay = noDelay; });
}

void NyDRTSetEchoPeriod(int period)
{
    ChangeOptions([&](LineOptions& options) { options.echoPeriod = period; });
}

void NyDRTSetMonitorSymbol(const CString& symbol)
{
    ChangeOptions([&](LineOptions& options) { options.monitorSymbol = symbol; });
}

void NyDRTDisconnect()
{
    CQuoteModule::Get().Disconnect();
}

NyDNotify NyDGetNotify(LPARAM handle)
{
    return CQuoteModule::Get().notices.Take(handle);
}

bool NyDStandsStill(int lineStatus)
{
    constexpr int ends[] = {LineStatus::Lost, LineStatus::LostAgain, LineStatus::Suspended, LineStatus::ServerSilent};
    return std::ranges::count(ends, lineStatus) > 0;
}

CString NyDDescribeLoss()
{
    // A loss at 10:15:30 puts "10:15:30" into the text. Without a time of loss the result is
    // empty.
    const std::optional<CTime> lostAt = CQuoteModule::Get().LostAt();
    return lostAt ? Format(LoadString(IDS_QUOTES_LOST), lostAt->Format("%H:%M:%S")) : CString();
}

void NyDAddMsgDataNotify(int kind)
{
    CQuoteModule::Get().notices.Post({.event = NyDEvent::MsgData, .detail = NumberDetail{kind}});
}

int NyDGetServerDate()
{
    return ServerNow().date;
}

int NyDGetServerTime()
{
    return ServerNow().time;
}

int NyDGetLongestLogoutDelaySecs()
{
    return AskFeed(&IQuoteFeed::LongestLogoutDelaySecs);
}

FrameSummary NyDGetFrameSummary()
{
    return CQuoteModule::Get().Frames();
}

void NyDAddTimerEvent(std::function<void(int date, int time)> callback)
{
    CQuoteModule::Get().onTimer.Set(std::move(callback));
}

void NyDRemoveTimerEvent()
{
    CQuoteModule::Get().onTimer.Set(nullptr);
}

void NyDAddMsgEvent(std::function<void(MessageKind kind, const CString& data)> callback)
{
    CQuoteModule::Get().onMessage.Set(std::move(callback));
}

void NyDRemoveMsgEvent()
{
    CQuoteModule::Get().onMessage.Set(nullptr);
}
