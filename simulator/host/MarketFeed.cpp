#include "simulator/host/MarketFeed.h"

#include "simulator/history/LateDay.h"
#include "simulator/history/SymbolSeries.h"
#include "simulator/history/SymbolTables.h"
#include "simulator/history/TextPages.h"
#include "simulator/host/EmbeddedLogin.h"

#include <condition_variable>
#include <json/json.h>

namespace {

NyDNotify StatusNotify(int status)
{
    return {.event = NyDEvent::SystemStatus, .detail = StatusDetail{status}};
}

bool IsStatus(const Announcement& announcement)
{
    const NyDNotify* notice = std::get_if<NyDNotify>(&announcement);
    return notice && notice->event == NyDEvent::SystemStatus;
}

NyDNotify HistoryArrival(SymbolHandle symbol, int dataType, const CString& key = {})
{
    return {.event = dataType == 0 ? NyDEvent::HistDataChange : NyDEvent::TADataChange,
            .handle = symbol,
            .detail = HistoryDetail{0, dataType, key}};
}

NyDNotify TableArrival(SymbolHandle symbol, int block)
{
    return {.event = NyDEvent::DBDataChange, .handle = symbol, .detail = NumberDetail{block}};
}

// RowsUntil returns the rows whose time is not later than `seconds`, a second of the day. If the rows have no time, it
// returns all.
FieldSeries RowsUntil(const FieldSeries& rows, int seconds)
{
    int count = rows.size();
    while (count > 0 && rows.Get(count - 1, Field::Time) > seconds)
        --count;
    return {rows.fields,
            SharedSeries(std::vector(rows.values.begin(), rows.values.begin() + count * rows.fields.size()))};
}

// Sets the price of every `period`-th trade to 0.
void TakePricesAway(QuoteSnapshot& day, int period)
{
    std::vector<Trade> trades(day.trades.begin(), day.trades.end());
    for (std::size_t index = period; index <= trades.size(); index += period)
        trades[index - 1].price = 0;
    if (!trades.empty())
        day.quote.last = trades.back().price;
    day.trades = SharedSeries(std::move(trades));
}

// Sets the lowest price of each minute to 0, as a trade without a price does.
void TakeLowsAway(MinuteSeries& minutes)
{
    std::vector<Minute> finished(minutes.finished.begin(), minutes.finished.end());
    for (Minute& minute : finished)
        minute.low = 0;
    if (minutes.current)
        minutes.current->low = 0;
    minutes.finished = SharedSeries(std::move(finished));
}

// Waits for `time`; false when it was stopped.
bool Sleep(std::chrono::milliseconds time, std::stop_token stop)
{
    std::mutex mutex;
    std::unique_lock lock(mutex);
    return !std::condition_variable_any().wait_for(lock, stop, time, [&] { return stop.stop_requested(); });
}

}  // namespace

// Calls `read` with the symbol's data, and returns its result. For an unknown symbol the result is empty.
template <class Read>
auto CMarketFeed::Ask(SymbolHandle symbol, Read read) const
{
    const CInstrument* instrument = m_table.At(symbol);
    return instrument ? read(*instrument) : decltype(read(*instrument)){};
}

// Reads data that come over the database connection. The result is empty until their simulated download is complete.
template <class Read>
auto CMarketFeed::Download(SymbolHandle symbol, NyDNotify arrival, Read read) const
{
    return Ask(symbol, [&](const CInstrument& found) {
        arrival.handle = symbol;
        arrival.symbol = found.ShareAttr()->id;
        const bool isAtHand = m_downloads.IsAtHand(std::move(arrival), std::chrono::milliseconds(m_delayMs));
        return isAtHand ? read(found) : decltype(read(found)){};
    });
}

CMarketFeed::CMarketFeed(ServiceContext& context, CMarket& market, KeyCheck isKeyValid)
    : m_context(context)
    , m_market(market)
    , m_isKeyValid(std::move(isKeyValid))
{
    AddCommands();
}

void CMarketFeed::Deliver()
{
    const std::scoped_lock delivery(m_deliveryMutex);
    std::unique_lock services(m_context.mutex);
    Parcel parcel{Clock::now() + std::chrono::milliseconds(m_delayMs), m_connection, m_market.Outbox().Take()};
    services.unlock();

    if (m_lineStatus != LineStatus::Connected)
        std::erase_if(parcel.announcements, std::not_fn(IsStatus));
    m_underWay.push_back(std::move(parcel));
    while (!m_underWay.empty() && (m_delayMs == 0 || m_underWay.front().due <= Clock::now())) {
        const Parcel arrived = std::move(m_underWay.front());
        m_underWay.pop_front();
        for (const Announcement& announcement : arrived.announcements) {
            if (arrived.connection == m_connection)
                Hand(announcement);
        }
    }

    if (IsDatabaseReachable()) {
        for (const NyDNotify& arrival :
             m_downloads.TakeArrivals(m_delayMs == 0 ? Clock::time_point::max() : Clock::now()))
            Hand(arrival);
    }
}

void CMarketFeed::TellTime()
{
    const std::scoped_lock delivery(m_deliveryMutex);
    if (IFeedListener* listener = m_listener)
        listener->OnSecond(Now());
}

void CMarketFeed::Hand(const Announcement& announcement)
{
    IFeedListener* listener = m_listener;
    if (!listener || !m_isConnected)
        return;
    if (const auto* notify = std::get_if<NyDNotify>(&announcement))
        listener->OnNotify(*notify);
    else if (const auto* message = std::get_if<ServerMessage>(&announcement))
        listener->OnMessage(message->kind, message->data);
    else
        listener->OnSignals(std::get<SignalBlock>(announcement));
}

bool CMarketFeed::IsDatabaseReachable() const
{
    return m_isDatabaseConnected && m_lineStatus == LineStatus::Connected;
}

void CMarketFeed::FollowLine(bool isUp)
{
    if (isUp) {
        if (const std::optional<LastReceived> last = m_lastReceived.Exchange({}))
            AnnounceSince(*last);
        return;
    }
    m_lastReceived.With([&](std::optional<LastReceived>& last) {
        if (last)
            return;
        last = LastReceived{m_context.clock.Now().GetSecondsOfDay(), {}, m_table.Listed()};
        for (SymbolHandle handle = 1; const CInstrument* instrument = m_table.At(handle); ++handle) {
            const auto late = LateDayOf(handle);
            last->symbols.push_back(late ? late->first : instrument->Snapshot());
        }
    });
}

std::optional<std::pair<QuoteSnapshot, int>> CMarketFeed::HeldBack(SymbolHandle symbol) const
{
    const auto received = m_lastReceived.With([&](const std::optional<LastReceived>& last) {
        const bool isKept = last && symbol >= 1 && symbol <= std::ssize(last->symbols);
        return isKept ? std::optional(std::pair(last->symbols[symbol - 1], last->seconds)) : std::nullopt;
    });
    return received ? received : LateDayOf(symbol);
}

// LateDayOf returns nullopt if the user has the right to the symbol's live data. Else it returns the symbol's day as it
// stood LATE_MINUTES ago, and that second of the day. Once the market has closed, it returns the whole day.
std::optional<std::pair<QuoteSnapshot, int>> CMarketFeed::LateDayOf(SymbolHandle symbol) const
{
    const CInstrument* instrument = m_lateExchanges == 0 ? nullptr : m_table.At(symbol);
    if (!instrument || !IsLate(instrument->ShareAttr()->exchange))
        return std::nullopt;
    QuoteSnapshot day = instrument->Snapshot();
    const bool isOver = day.quote.state == TradingState::Closed;
    const int seconds = isOver ? SECONDS_PER_DAY : m_context.clock.Now().GetSecondsOfDay() - LATE_MINUTES * 60;
    if (!isOver)
        day = DayUntil(day, seconds);
    day.attr = MarkedLate(day.attr);
    return std::pair(std::move(day), seconds);
}

void CMarketFeed::AddCommands()
{
    CCommands& commands = m_context.commands;
    commands.AddPlain("line off", [this] { return SetLine(LineStatus::Lost); });
    commands.AddPlain("line silent", [this] { return SetLine(LineStatus::ServerSilent); });
    commands.AddPlain("line on", [this] { return SetLine(LineStatus::Connected); });

    const auto addNumber = [&](const char* name, std::atomic<int>& number, int most, const char* usage) {
        commands.Add(name, [&number, most, usage](const CCommandArguments& arguments) {
            const std::optional<int> value = arguments.Integer(0, 0, most);
            if (!value || arguments.Count() != 1)
                return CommandAnswer::Error(usage);
            number = *value;
            return CommandAnswer::Ok();
        });
    };
    addNumber("delay data", m_delayMs, 60'000, "usage: delay data MS (0 to 60000)");
    addNumber("wait", m_logoutDelaySecs, 3600, "usage: wait SECONDS (0 to 3600)");

    commands.AddState([this](Json::Value& state) {
        state["quoteLine"] = m_lineStatus == LineStatus::Connected ? "on"
                             : m_lineStatus == LineStatus::Lost    ? "off"
                                                                   : "silent";
        state["quotesConnected"] = m_isConnected.load();
        state["databaseConnected"] = m_isDatabaseConnected.load();
        Json::Value& pushed = state["pushedExchanges"] = Json::arrayValue;
        for (const int exchange : m_options.Get().pushedExchanges)
            pushed.append(exchange);
    });
}

CommandAnswer CMarketFeed::SetLine(int status)
{
    m_lineStatus = status;
    m_market.Outbox().Add(StatusNotify(status));
    if (m_isConnected)
        FollowLine(status == LineStatus::Connected);
    if (status != LineStatus::Connected)
        m_downloads.LoseUnderWay();
    return CommandAnswer::Ok();
}

// Tells the client what has changed since the connection was lost.
void CMarketFeed::AnnounceSince(const LastReceived& last)
{
    if (last.listed != m_table.Listed())
        m_market.AnnounceContracts();
    for (SymbolHandle handle = 1; handle <= std::ssize(last.symbols); ++handle) {
        const CInstrument& instrument = *m_table.At(handle);
        if (instrument.Current().tradingDate != last.symbols[handle - 1].quote.tradingDate)
            m_market.Outbox().AddAbout(instrument, {.event = NyDEvent::Sunrise});
    }
    m_market.AnnounceAllTrades();
    for (const AlertList& list : ALERT_LISTS)
        m_market.Outbox().Add(Signals(list.code));
    for (const NewsProviderInfo& provider : NewsProviders()) {
        const int date = m_market.TradingDate();
        const int count = static_cast<int>(Headlines(provider.id, date).size());
        m_market.Outbox().Add(
            NyDNotify{.event = NyDEvent::NewsTickList, .detail = NewsDetail{provider.id, date, 1, count}});
    }
}

void CMarketFeed::SetListener(IFeedListener* listener)
{
    const std::scoped_lock delivery(m_deliveryMutex);
    m_listener = listener;
}

// Stores the options. The client gets an exchange's data late if `options.substitutes` names a substitute for it.
void CMarketFeed::SetLineOptions(const LineOptions& options)
{
    std::uint64_t late = 0;
    for (cstr pair : Split(options.substitutes, ';', EmptyParts::Skip)) {
        if (const int exchange = ToInt(pair); exchange > 0 && exchange < 64)
            late |= std::uint64_t{1} << exchange;
    }
    m_lateExchanges = late;
    m_options.Exchange(options);
}

bool CMarketFeed::Connect(const ConnectionInfo& info)
{
    if (!m_isKeyValid(m_rights.Get().key))
        return false;
    m_context.clock.ForbidRewind();
    ++m_connection;
    m_isConnected = true;
    const int groupsGivingUp = m_context.habits.Get(Habit::GivesUp);
    if (groupsGivingUp > 1 || (groupsGivingUp == 1 && info.pushServer != SECOND_GROUP_HOST)) {
        Hand(StatusNotify(LineStatus::ServerGivesUp));
        m_isConnected = false;
        return true;
    }
    Hand(StatusNotify(m_lineStatus));
    const std::scoped_lock services(m_context.mutex);
    FollowLine(m_lineStatus == LineStatus::Connected);
    return true;
}

void CMarketFeed::Disconnect()
{
    if (m_isConnected.exchange(false))
        FollowLine(false);
    ++m_connection;
}

bool CMarketFeed::ConnectDatabase(const CString&)
{
    return m_isDatabaseConnected = m_isKeyValid(m_rights.Get().key);
}

// Checks the key, and takes as long as the simulated connection. Nothing is copied: the client reads the market's lists
// directly.
bool CMarketFeed::Refresh(const CString&, const CString& key, unsigned, std::stop_token stop)
{
    return m_lineStatus == LineStatus::Connected && m_isKeyValid(key)
           && Sleep(std::chrono::milliseconds(m_delayMs), stop);
}

void CMarketFeed::Watch(SymbolHandle symbol, bool on)
{
    if (CInstrument* instrument = m_table.At(symbol))
        instrument->isWatched = on;
}

TimeDetail CMarketFeed::Now() const
{
    const CTime now = m_context.clock.Now();
    return {now.GetDate(), now.GetHhmmss()};
}

SharedAttr CMarketFeed::Attr(SymbolHandle symbol) const
{
    const SharedAttr attr = m_market.Attr(symbol);
    return attr && IsLate(attr->exchange) ? MarkedLate(attr) : attr;
}

std::vector<SharedAttr> CMarketFeed::AllSymbols() const
{
    std::vector<SharedAttr> attrs;
    for (const CInstrument* instrument : m_table.Listed())
        attrs.push_back(Attr(instrument->ShareAttr()->handle));
    return attrs;
}

std::vector<SharedAttr> CMarketFeed::Related(SymbolHandle symbol, int relation) const
{
    return Ask(symbol, [&](const CInstrument& found) {
        std::vector<SharedAttr> related = AttrsOf(RelatedIds(m_table.Directory(), *found.ShareAttr(), relation));
        std::ranges::stable_sort(related, {},
                                 [](const SharedAttr& attr) { return std::pair(attr->lastTradingDate, attr->strike); });
        return related;
    });
}

// A fund, which follows an index, is compared with its market from the start.
std::vector<BenchmarkInfo> CMarketFeed::Benchmarks(SymbolHandle symbol) const
{
    return Ask(symbol, [&](const CInstrument& found) {
        const BaseAttr& attr = found.Attr();
        const bool isFund = attr.type == SymbolType::Stock && attr.subType == SubType::Fund;
        std::vector<BenchmarkInfo> benchmarks;
        for (const SharedAttr& benchmark : AttrsOf(BenchmarkIds(*found.ShareAttr(), *found.ShareProfile())))
            benchmarks.push_back({*benchmark, benchmarks.empty() && isFund});
        return benchmarks;
    });
}

QuoteSnapshot CMarketFeed::Snapshot(SymbolHandle symbol) const
{
    if (const auto last = HeldBack(symbol))
        return last->first;
    QuoteSnapshot now = Ask(symbol, [](const CInstrument& found) { return found.Snapshot(); });
    if (m_context.habits.Has(Habit::NoTrades))
        now.trades = {};
    if (const int period = m_context.habits.Get(Habit::ZeroPrices); period > 0)
        TakePricesAway(now, period);
    return now;
}

// The market has all quotes at all times, so only the simulated delay takes time.
bool CMarketFeed::FetchQuotes(std::span<const SymbolHandle>, std::stop_token stop)
{
    return m_isConnected && m_lineStatus == LineStatus::Connected
           && Sleep(std::chrono::milliseconds(m_delayMs), std::move(stop));
}

MinuteSeries CMarketFeed::Minutes(SymbolHandle symbol, Lot lot) const
{
    if (const auto last = HeldBack(symbol))
        return CMinuteBuilder().Update(lot == Lot::Odd ? last->first.oddTrades : last->first.trades);
    MinuteSeries minutes = Ask(symbol, [&](const CInstrument& found) { return found.Minutes(lot); });
    if (m_context.habits.Has(Habit::ZeroPrices))
        TakeLowsAway(minutes);
    return minutes;
}

FieldSeries CMarketFeed::Series(SymbolHandle symbol, int series) const
{
    return Ask(symbol, [&](const CInstrument& found) {
        const auto last = HeldBack(symbol);
        return last ? RowsUntil(SymbolSeries(m_table, found, last->first, series), last->second)
                    : SymbolSeries(m_table, found, found.Snapshot(), series);
    });
}

std::vector<FixPage> CMarketFeed::FixPages(SymbolHandle symbol) const
{
    return Ask(symbol, [&](const CInstrument& found) { return TextPagesOf(m_table, found); });
}

SharedSeries<VELHistData> CMarketFeed::Bars(SymbolHandle symbol, BarLength length) const
{
    return Download(symbol, HistoryArrival(symbol, 0),
                    [&](const CInstrument& found) { return m_past.Bars(found, length); });
}

QuoteSnapshot CMarketFeed::PastDay(SymbolHandle symbol, int date) const
{
    return Download(symbol, {.event = NyDEvent::PastDayLoaded, .detail = TimeDetail{date}},
                    [&](const CInstrument& found) { return m_past.Day(found, date); });
}

int CMarketFeed::DataKind(SymbolHandle symbol, int dataType) const
{
    return Ask(symbol, [&](const CInstrument& found) { return m_data.KindOf(found, dataType); });
}

std::vector<TAData> CMarketFeed::DataSeries(SymbolHandle symbol, int dataType, BarLength length,
                                            const CString& key) const
{
    return Download(symbol, HistoryArrival(symbol, dataType, key),
                    [&](const CInstrument& found) { return m_data.Records(found, dataType, length, key); });
}

std::vector<DBItem> CMarketFeed::Table(SymbolHandle symbol, int block) const
{
    return Download(symbol, TableArrival(symbol, block),
                    [&](const CInstrument& found) { return SymbolTable(m_table, m_past, found, block); });
}

// True while the client has not downloaded the table yet. Without a simulated delay nothing needs a download.
bool CMarketFeed::LacksTable(SymbolHandle symbol, int block) const
{
    return m_delayMs > 0 && !m_downloads.Has(TableArrival(symbol, block));
}

// True while the client has not downloaded the symbol's bars yet. The length doesn't matter: a download brings the bars
// of all lengths.
bool CMarketFeed::LacksHistory(SymbolHandle symbol, int dataType, BarLength, const CString& key) const
{
    return m_delayMs > 0 && !m_downloads.Has(HistoryArrival(symbol, dataType, key));
}

bool CMarketFeed::FetchHistory(SymbolHandle symbol, int dataType, BarLength length, std::stop_token stop)
{
    if (!LacksHistory(symbol, dataType, length, {}))
        return true;
    return IsDatabaseReachable() && Sleep(std::chrono::milliseconds(m_delayMs), stop)
           && m_downloads.IsAtHand(HistoryArrival(symbol, dataType), {});
}

std::vector<NewsHeadline> CMarketFeed::Headlines(const CString& provider, int date) const
{
    return m_news.Headlines(provider, date);
}

CString CMarketFeed::NewsText(const CString& provider, int date, int sequence) const
{
    const NyDNotify arrival{.event = NyDEvent::NewsText, .detail = NewsDetail{provider, date, sequence, 1}};
    const bool isAtHand = m_downloads.IsAtHand(arrival, std::chrono::milliseconds(m_delayMs));
    return isAtHand ? m_news.Text(provider, date, sequence) : CString();
}

std::vector<SharedAttr> CMarketFeed::AttrsOf(const std::vector<CString>& ids) const
{
    std::vector<SharedAttr> attrs;
    for (const CString& id : ids)
        attrs.push_back(Attr(Find(id)));
    return attrs;
}
