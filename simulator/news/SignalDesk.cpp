#include "simulator/news/SignalDesk.h"

#include "simulator/market/TradingHours.h"

#include <json/json.h>

namespace {

constexpr int LOOK_INTERVAL_SECS = 20;
constexpr int QUIET_SECS_AFTER_OPEN = 300;
constexpr double SUDDEN_MOVE = 0.007;
constexpr double HEAVY_SHARE_OF_DAY = 0.025;
constexpr double LARGE_SHARE_OF_DAY = 0.01;  // a single trade with this part of a usual day's volume gives a signal

double GetLargeTradeLots(const BaseAttr& attr)
{
    constexpr double SHARES_OF_HONG_KONG_LIMIT = 10'000;
    const int least = GetLeastSignalledVolume(attr.exchange);
    return attr.exchange == Exchange::HongKong ? least * SHARES_OF_HONG_KONG_LIMIT / attr.tradingUnit : least;
}

// FindTrades returns those of the new `trades` that meet the condition. `before`: the quote before these trades.
std::vector<Trade> FindTrades(Condition condition, const BaseAttr& attr, const Quote& before, const QuoteSnapshot& now,
                              std::span<const Trade> trades)
{
    const Quote& quote = now.quote;
    const auto firstAt = [&](int price) {
        const auto found = std::ranges::find(trades, price, &Trade::price);
        return found == trades.end() ? std::vector<Trade>() : std::vector{*found};
    };
    const auto lastIf = [&](bool isMet) { return isMet ? std::vector{trades.back()} : std::vector<Trade>(); };
    const auto largerThan = [&](double volume) {
        std::vector<Trade> large;
        std::ranges::copy_if(trades, std::back_inserter(large), [&](const Trade& t) { return t.volume >= volume; });
        return large;
    };
    const auto isNewHigh = [&] { return quote.high > before.high; };
    const auto isNewLow = [&] { return quote.low < before.low; };
    switch (condition) {
    case Condition::NewHigh: return isNewHigh() ? firstAt(quote.high) : std::vector<Trade>();
    case Condition::NewLow: return isNewLow() ? firstAt(quote.low) : std::vector<Trade>();
    case Condition::Surge: return lastIf(quote.last > before.last * (1 + SUDDEN_MOVE));
    case Condition::Plunge: return lastIf(quote.last < before.last * (1 - SUDDEN_MOVE));
    case Condition::HeavyVolume:
        return lastIf(quote.totalVolume - before.totalVolume > quote.previousVolume * HEAVY_SHARE_OF_DAY);
    case Condition::LimitUp:
        return isNewHigh() && quote.high == quote.limitUp ? firstAt(quote.limitUp) : std::vector<Trade>();
    case Condition::LimitDown:
        return isNewLow() && quote.low == quote.limitDown ? firstAt(quote.limitDown) : std::vector<Trade>();
    case Condition::LargeTrade: return largerThan(GetLargeTradeLots(attr));
    case Condition::LargeShare: return largerThan(std::max(1.0, quote.previousVolume * LARGE_SHARE_OF_DAY));
    }
    return {};
}

SignalEntry EntryOf(const BaseAttr& attr, const Quote& quote, const Trade& trade)
{
    return {attr.id,           trade.time,      trade.price,          trade.volume,
            trade.totalVolume, quote.reference, quote.previousVolume, trade.side};
}

SignalEntry EntryOf(const CInstrument& instrument, CTime now)
{
    const Quote& quote = instrument.Current();
    return {instrument.Attr().id, now.GetSecondsOfDay(), quote.LastOrReference(), std::max(0, quote.volume),
            quote.totalVolume,    quote.reference,       quote.previousVolume,    quote.side};
}

bool IsWatched(const CInstrument& instrument)
{
    const BaseAttr& attr = instrument.Attr();
    const bool isForeignStock = attr.type == SymbolType::ForeignStock
                                && (attr.exchange == Exchange::HongKong || attr.exchange == Exchange::Shanghai);
    return (instrument.HasOddLots() || isForeignStock) && !instrument.GetProfile().isMadeUp;
}

}  // namespace

CSignalDesk::CSignalDesk(CMarket& market)
    : m_market(market)
{
    market.AddReporter(*this);
}

SignalBlock CSignalDesk::Signals(const CString& listId) const
{
    return m_blocks.With([&](const auto& blocks) {
        const auto found = blocks.find(listId.substr(0, listId.rfind('.')));
        return found == blocks.end() ? SignalBlock{} : found->second;
    });
}

void CSignalDesk::Signal(const AlertList& list, const CInstrument& instrument, CTime now)
{
    Publish(list, {EntryOf(instrument, now)});
}

void CSignalDesk::Publish(const AlertList& list, std::vector<SignalEntry> entries)
{
    const int serial = m_blocks.With([&](auto& blocks) {
        std::vector<SignalEntry>& day = blocks[list.code].entries;
        day.insert(day.end(), entries.begin(), entries.end());
        return static_cast<int>(day.size() - entries.size()) + 1;
    });
    m_market.Outbox().Add(
        SignalBlock{SignalBlock::Data, list.exchange, list.code, m_market.TradingDate(), serial, std::move(entries)});
}

void CSignalDesk::SendAlert(const AlertList& list, const CInstrument& instrument, CTime now)
{
    SendRecord(list, instrument, EntryOf(instrument, now), now);
}

void CSignalDesk::SendRecord(const AlertList& list, const CInstrument& instrument, const SignalEntry& entry, CTime now)
{
    const Quote& quote = instrument.Current();
    const double scale = PriceScale(instrument.Attr());
    const int change = entry.price - quote.reference;
    const CString sensorId = fmt::format("00000000-0000-4000-8000-{:012}", static_cast<int>(list.condition) + 1);

    Json::Value alert;
    alert["SensorID"] = sensorId.c_str();
    alert["Symbol"] = instrument.Attr().id.c_str();
    alert["Time"] = FormatMoment(now).c_str();
    alert["TriggerTime_ms"] = FormatMoment(now) + "000";
    alert["Msg"] = list.name;
    alert["BSType"] = list.trend == SignalTrend::Down ? 2 : 1;
    alert["WS"] = 0;
    alert["Vol"] = alert["CurrentK_Volume"] = entry.volume;
    alert["TotalVol"] = entry.totalVolume;
    alert["Ratio"] = change / scale;
    alert["RatioChange"] = quote.reference > 0 ? 1.0 * change / quote.reference : 0;
    for (const auto& [key, price] : {std::pair{"Price", entry.price},
                                     {"PreClose", quote.reference},
                                     {"Bid", quote.bids[0].price},
                                     {"Ask", quote.asks[0].price},
                                     {"Uplimit", quote.limitUp},
                                     {"Downlimit", quote.limitDown}}) {
        if (price != NO_VALUE)
            alert[key] = price / scale;
    }
    constexpr const char* SIGNAL_RECORD = "02";
    m_market.Outbox().Add(ServerMessage{MessageKind::AlertRecord, SIGNAL_RECORD + sensorId + ToJsonLine(alert)});
}

void CSignalDesk::OnDayOpened(int date)
{
    m_watched.clear();
    for (const CInstrument* instrument : m_market.Instruments().Listed()) {
        if (IsWatched(*instrument))
            m_watched.push_back({instrument});
    }
    for (const AlertList& list : ALERT_LISTS) {
        m_blocks.With([&](auto& blocks) { blocks[list.code] = {SignalBlock::Data, list.exchange, list.code, date}; });
        m_market.Outbox().Add(SignalBlock{SignalBlock::NewDay, list.exchange, list.code, date});
    }
}

void CSignalDesk::OnSecond(CTime now)
{
    const int seconds = now.GetSecondsOfDay();
    if (seconds % LOOK_INTERVAL_SECS != 0 || seconds > CLOSING_AUCTION)
        return;
    for (Watched& watched : m_watched)
        LookAt(watched, now);
    for (auto& [list, entries] : std::exchange(m_found, {})) {
        std::ranges::stable_sort(entries, {}, &SignalEntry::time);
        Publish(*list, std::move(entries));
    }
}

void CSignalDesk::LookAt(Watched& watched, CTime now)
{
    const BaseAttr& attr = watched.stock->Attr();
    const QuoteSnapshot day = watched.stock->Snapshot();
    // Counts the trades from 0 again when a new day has begun for the symbol. In foreign markets it begins later.
    if (watched.tradesSeen > std::ssize(day.trades))
        watched = {watched.stock};
    const std::span trades(day.trades.begin() + watched.tradesSeen, day.trades.end());
    const bool isQuiet = now.GetSecondsOfDay() < SessionStart(attr.sessions[0]) + QUIET_SECS_AFTER_OPEN;
    if (trades.empty())
        return;
    for (const AlertList& list : ALERT_LISTS) {
        if (list.exchange != attr.exchange || isQuiet || !watched.before.HasTraded())
            continue;
        const std::vector<Trade> found = FindTrades(list.condition, attr, watched.before, day, trades);
        for (const Trade& trade : found)
            m_found[&list].push_back(EntryOf(attr, day.quote, trade));
        if (!found.empty() && SendsAlerts(list.condition) && m_market.Floor().IsLive())
            SendRecord(list, *watched.stock, EntryOf(attr, day.quote, found.front()), now);
    }
    watched.before = day.quote;
    watched.tradesSeen = day.trades.size();
}
