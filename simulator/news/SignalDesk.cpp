#include "simulator/news/SignalDesk.h"

#include "simulator/market/TradingHours.h"

#include <json/json.h>

namespace {

constexpr int LOOK_INTERVAL_SECS = 20;
constexpr int QUIET_SECS_AFTER_OPEN = 300;
constexpr double SUDDEN_MOVE = 0.007;
constexpr double HEAVY_SHARE_OF_DAY = 0.025;

bool IsMet(Condition condition, const Quote& before, const Quote& now)
{
    switch (condition) {
    case Condition::NewHigh: return now.high > before.high;
    case Condition::NewLow: return now.low < before.low;
    case Condition::Surge: return now.last > before.last * (1 + SUDDEN_MOVE);
    case Condition::Plunge: return now.last < before.last * (1 - SUDDEN_MOVE);
    case Condition::HeavyVolume: return now.totalVolume - before.totalVolume > now.previousVolume * HEAVY_SHARE_OF_DAY;
    case Condition::LimitUp: return now.high == now.limitUp && before.high < now.high;
    case Condition::LimitDown: return now.low == now.limitDown && before.low > now.low;
    }
    return false;
}

bool DeservesAlert(Condition condition)
{
    return condition == Condition::HeavyVolume || condition == Condition::LimitUp || condition == Condition::LimitDown;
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
    const Quote& quote = instrument.Current();
    const SignalEntry entry{
        instrument.Attr().id, now.GetSecondsOfDay(), quote.LastOrReference(), std::max(0, quote.volume),
        quote.totalVolume,    quote.reference,       quote.previousVolume,    quote.side};
    const int serial = m_blocks.With([&](auto& blocks) {
        blocks[list.code].entries.push_back(entry);
        return static_cast<int>(blocks[list.code].entries.size());
    });
    m_market.Outbox().Add(
        SignalBlock{SignalBlock::Data, Exchange::Taiwan, list.code, quote.tradingDate, serial, {entry}});
}

void CSignalDesk::SendAlert(const AlertList& list, const CInstrument& instrument, CTime now)
{
    const Quote& quote = instrument.Current();
    const double scale = PriceScale(instrument.Attr());
    const int change = quote.LastOrReference() - quote.reference;
    const CString sensorId = fmt::format("00000000-0000-4000-8000-{:012}", static_cast<int>(list.condition) + 1);

    Json::Value alert;
    alert["SensorID"] = sensorId.c_str();
    alert["Symbol"] = instrument.Attr().id.c_str();
    alert["Time"] = FormatMoment(now).c_str();
    alert["TriggerTime_ms"] = FormatMoment(now) + "000";
    alert["Msg"] = list.name;
    alert["BSType"] = list.isBullish ? 1 : 2;
    alert["WS"] = 0;
    alert["Vol"] = alert["CurrentK_Volume"] = std::max(0, quote.volume);
    alert["TotalVol"] = quote.totalVolume;
    alert["Ratio"] = change / scale;
    alert["RatioChange"] = quote.reference > 0 ? 1.0 * change / quote.reference : 0;
    for (const auto& [key, price] : {std::pair{"Price", quote.LastOrReference()},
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
        if (instrument->HasOddLots() && !instrument->GetProfile().isMadeUp)
            m_watched.push_back({instrument});
    }
    for (const AlertList& list : ALERT_LISTS) {
        m_blocks.With([&](auto& blocks) {
            blocks[list.code] = {SignalBlock::Data, Exchange::Taiwan, list.code, date};
        });
        m_market.Outbox().Add(SignalBlock{SignalBlock::NewDay, Exchange::Taiwan, list.code, date});
    }
}

void CSignalDesk::OnSecond(CTime now)
{
    const int seconds = now.GetSecondsOfDay();
    if (seconds % LOOK_INTERVAL_SECS != 0 || seconds < STOCKS_OPEN + QUIET_SECS_AFTER_OPEN || seconds > CLOSING_AUCTION)
        return;
    for (auto& [stock, before] : m_watched) {
        if (stock->Current().tradeCount == before.tradeCount)
            continue;
        for (const AlertList& list : ALERT_LISTS) {
            if (!before.HasTraded() || !IsMet(list.condition, before, stock->Current()))
                continue;
            Signal(list, *stock, now);
            if (DeservesAlert(list.condition) && m_market.Floor().IsLive())
                SendAlert(list, *stock, now);
        }
        before = stock->Current();
    }
}
