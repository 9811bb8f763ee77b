#include "modules/quotes/QuoteModule.h"

#include "modules/quotes/Connection.h"

namespace {

CString CodeOf(const CString& id)
{
    return id.substr(0, id.rfind('.'));
}

bool IsHeadlineEvent(int event)
{
    return event == NyDEvent::NewsSunrise || event == NyDEvent::NewsTick || event == NyDEvent::NewsTickList;
}

bool IsFailure(int status)
{
    constexpr int failures[] = {LineStatus::Lost,      LineStatus::ConnectFailed,   LineStatus::ServerSilent,
                                LineStatus::LostAgain, LineStatus::AliveFrameError, LineStatus::UnknownError};
    return std::ranges::count(failures, status) > 0;
}

}  // namespace

std::vector<CString> SplitSymbols(const CString& symbols)
{
    std::vector<CString> ids = Split(symbols, ',');
    for (CString& id : ids)
        id.Trim();
    return ids;
}

CQuoteModule& CQuoteModule::Get()
{
    static CQuoteModule module;
    return module;
}

CQuoteModule::~CQuoteModule()
{
    SetFeed(nullptr);
}

void CQuoteModule::SetFeed(std::shared_ptr<IQuoteFeed> feed)
{
    Disconnect();
    if (const std::shared_ptr<IQuoteFeed> old = m_feed.Exchange(nullptr)) {
        old->DisconnectDatabase();
        old->SetRights({});
        old->SetListener(nullptr);
        for (const auto& [symbol, holders] : m_wishes.Exchange({}).holders)
            old->Watch(symbol, false);
    }
    line.Exchange({});
    m_feed.Exchange(feed);
    if (feed)
        feed->SetListener(this);
}

bool CQuoteModule::Connect(const ConnectionInfo& info)
{
    m_wishes.With([](Wishes& wishes) { wishes.isConnected = true; });
    const bool hasStarted = TellFeed(&IQuoteFeed::Connect, info);
    if (!hasStarted)
        Disconnect();
    return hasStarted;
}

void CQuoteModule::Disconnect()
{
    m_wishes.With([](Wishes& wishes) { wishes.isConnected = false; });
    notices.DropLineEvents();
    TellFeed(&IQuoteFeed::Disconnect);
}

FrameSummary CQuoteModule::Frames() const
{
    return m_wishes.With([](const Wishes& wishes) { return wishes.frames; });
}

std::optional<CTime> CQuoteModule::LostAt() const
{
    return m_wishes.With([](const Wishes& wishes) { return wishes.lostAt; });
}

Subscription CQuoteModule::Subscribe(Subscription subscription, const CString& symbols)
{
    const std::shared_ptr<IQuoteFeed> feed = Feed();
    if (!feed)
        return 0;
    std::vector<SymbolHandle> handles;
    for (const CString& id : SplitSymbols(symbols)) {
        if (const SymbolHandle handle = feed->Find(id))
            handles.push_back(handle);
    }
    return m_wishes.With([&](Wishes& wishes) {
        if (subscription == 0)
            subscription = ++wishes.lastSubscription;
        else if (!wishes.subscriptions.contains(subscription))
            return 0;
        wishes.CountSubscriptions(*feed, handles, 1);
        wishes.CountSubscriptions(*feed, std::exchange(wishes.subscriptions[subscription], handles), -1);
        return subscription;
    });
}

bool CQuoteModule::Unsubscribe(Subscription subscription)
{
    return subscription != 0 && Subscribe(subscription, {})
           && m_wishes.With([&](Wishes& wishes) { return wishes.subscriptions.erase(subscription); });
}

bool CQuoteModule::CountMonitor(Monitor monitor, SymbolHandle symbol, int change)
{
    const std::shared_ptr<IQuoteFeed> feed = Feed();
    const QuoteSnapshot now = feed ? feed->Snapshot(symbol) : QuoteSnapshot{};
    if (!now.attr)
        return false;
    return m_wishes.With([&](Wishes& wishes) {
        Holders& holders = wishes.holders[symbol];
        if (!holders.IsMonitored())
            holders.read = now;
        int& count = holders.monitors[static_cast<int>(monitor)];
        const bool isCounted = count + change >= 0;
        count = std::max(0, count + change);
        wishes.UpdateWatch(*feed, symbol);
        return isCounted;
    });
}

void CQuoteModule::CountAlertList(const CString& listId, int change)
{
    m_wishes.With([&](Wishes& wishes) {
        if ((wishes.alertLists[CodeOf(listId)] += change) <= 0)
            wishes.alertLists.erase(CodeOf(listId));
    });
}

void CQuoteModule::SetNewsOn(const CString& provider, bool isOn)
{
    m_wishes.With([&](Wishes& wishes) {
        if (isOn)
            wishes.newsProviders.insert(provider);
        else
            wishes.newsProviders.erase(provider);
    });
}

void CQuoteModule::SendSignalsOf(const CString& listId)
{
    if (const SignalBlock block = AskFeed(&IQuoteFeed::Signals, listId); !block.listCode.empty())
        OnSignals(block);
}

void CQuoteModule::OnNotify(const NyDNotify& notice)
{
    const int status = notice.event == NyDEvent::SystemStatus ? notice.As<StatusDetail>().status : 0;
    const CTime serverNow(NyDGetServerDate(), NyDGetServerTime());
    // Posts the event while the lock is held. Otherwise it could still come after Disconnect.
    const bool hasTradesToSend = m_wishes.With([&](Wishes& wishes) {
        if (!wishes.isConnected)
            return false;
        wishes.NoteLine(status);
        wishes.lastDataAt = serverNow;
        ++wishes.frames.frames;
        wishes.frames.bytes += sizeof notice;
        wishes.frames.lastDataTime = CTime::GetCurrentTime();
        wishes.frames.errors += IsFailure(status);
        if (wishes.Wants(notice))
            notices.Post(notice);
        if (LineStatus::IsUp(status))
            AnnounceHistoryAgain(wishes);

        const auto held = wishes.holders.find(notice.handle);
        if (held == wishes.holders.end() || !held->second.IsMonitored())
            return false;
        // Trades that are reported late are too old to fire a touch order.
        const StretchDetail& late = notice.As<StretchDetail>();
        if (notice.event == NyDEvent::SymbolTickListChange && late.series == TickSeries::Trades)
            held->second.MarkRead(AskFeed(&IQuoteFeed::Snapshot, notice.handle), late.first - 1 + late.count);
        return notice.event == NyDEvent::SymbolTick;
    });
    if (hasTradesToSend)
        SendNewTrades(notice.handle);
}

// Sends events that make windows request history and tables again. What they requested before a reconnection is never
// answered.
void CQuoteModule::AnnounceHistoryAgain(const Wishes& wishes)
{
    for (const auto& [symbol, held] : wishes.holders) {
        if (held.subscriptions == 0)
            continue;
        const SharedAttr attr = AskFeed(&IQuoteFeed::Attr, symbol);
        for (const int event : {NyDEvent::DBDataChange, NyDEvent::HistDataChange})
            notices.Post({.event = event, .symbol = attr ? attr->id : CString(), .handle = symbol});
    }
}

void CQuoteModule::OnMessage(MessageKind kind, const CString& data)
{
    onMessage(kind, data);
}

void CQuoteModule::OnSignals(const SignalBlock& block)
{
    if (m_wishes.With([&](const Wishes& wishes) { return wishes.alertLists.contains(block.listCode); }))
        onSignals(block);
}

void CQuoteModule::OnSecond(TimeDetail now)
{
    onTimer(now.date, now.time);
}

void CQuoteModule::SendNewTrades(SymbolHandle symbol)
{
    const QuoteSnapshot now = AskFeed(&IQuoteFeed::Snapshot, symbol);
    std::array<int, 2> monitors{};
    int index = 0;
    m_wishes.With([&](Wishes& wishes) {
        if (const auto held = wishes.holders.find(symbol); held != wishes.holders.end()) {
            monitors = held->second.monitors;
            index = held->second.FindUnread(now);
            held->second.MarkRead(now, now.trades.size());
        }
    });

    const Quote& quote = now.quote;
    for (; index < now.trades.size(); ++index) {
        const int previous = index > 0 ? now.trades[index - 1].price : NO_VALUE;
        const MatchRecord record{now.attr,        now.trades[index], previous,
                                 quote.reference, quote.limitUp,     quote.limitDown};
        if (monitors[static_cast<int>(Monitor::TouchOrders)] > 0)
            onTouchOrderTrade(record);
        if (monitors[static_cast<int>(Monitor::Matches)] > 0)
            onMatch(record);
    }
}

// Returns the index of the first trade that the monitors have not got. For some seconds a server may have none of the
// day's trades, or only the latest, and then send them all again: an old one would fire a touch order.
int CQuoteModule::Holders::FindUnread(const QuoteSnapshot& now) const
{
    const SharedSeries<Trade>& trades = now.trades;
    if (now.quote.tradingDate != read.quote.tradingDate)
        return now.quote.tradingDate > read.quote.tradingDate ? 0 : trades.size();
    const int count = read.trades.size();
    if (count > 0 && count <= trades.size() && trades[count - 1] == read.trades.back())
        return count;
    const int volumeRead = count > 0 ? read.trades.back().totalVolume : read.quote.totalVolume;
    const auto isRead = [&](const Trade& trade) { return trade.totalVolume <= volumeRead; };
    return static_cast<int>(std::ranges::partition_point(trades, isRead) - trades.begin());
}

// Marks the first `count` trades as read. Never marks a trade as unread, because it would be sent twice.
void CQuoteModule::Holders::MarkRead(const QuoteSnapshot& now, int count)
{
    if (count <= FindUnread(now))
        return;
    read = now;
    read.trades = now.trades.First(count);
}

// Sets lostAt to the time of the last data, not of the failure: a silent connection counts as lost only much later.
void CQuoteModule::Wishes::NoteLine(int status)
{
    if (LineStatus::IsUp(status))
        lostAt.reset();
    else if (NyDStandsStill(status) && !lostAt)
        lostAt = lastDataAt;
}

void CQuoteModule::Wishes::CountSubscriptions(IQuoteFeed& feed, const std::vector<SymbolHandle>& symbols, int change)
{
    for (const SymbolHandle symbol : symbols) {
        holders[symbol].subscriptions += change;
        UpdateWatch(feed, symbol);
    }
}

void CQuoteModule::Wishes::UpdateWatch(IQuoteFeed& feed, SymbolHandle symbol)
{
    const bool isHeld = holders[symbol].subscriptions > 0 || holders[symbol].IsMonitored();
    feed.Watch(symbol, isHeld);
    if (!isHeld)
        holders.erase(symbol);
}

bool CQuoteModule::Wishes::Wants(const NyDNotify& notice) const
{
    if (IsHeadlineEvent(notice.event))
        return newsProviders.contains(notice.As<NewsDetail>().provider);
    if (notice.handle == 0)
        return true;
    const auto held = holders.find(notice.handle);
    return held != holders.end() && held->second.subscriptions > 0;
}
