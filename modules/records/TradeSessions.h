// The trading hours of a symbol, as seconds of the day or placed on its trading dates.
#pragma once

#include <cstdint>
#include <vector>

class CStockAttr;
class CStockKey;

// TradeSession: both ends are part of it. In seconds of the day a night session ends before it starts.
struct TradeSession {
    std::int64_t start = 0;
    std::int64_t end = 0;

    bool Contains(std::int64_t time) const { return start <= time && time <= end; }
    bool operator==(const TradeSession&) const = default;
};

using TradeSessions = std::vector<TradeSession>;

// A session that is written HHMMhhmm, in seconds of the day.
TradeSession SessionOfTradeTime(int hhmmHhmm);
TradeSessions GetTradeSessions(const CStockAttr* symbol);
TradeSessions GetOddTradeSessions(const CStockAttr* symbol);

// Seconds of the day that go on rising through a night session: after its midnight they count on from 24:00.
int ToTradingSeconds(int time, const TradeSessions& sessions);
// Null outside the trading hours.
const TradeSession* FindSession(int time, const TradeSessions& sessions);

// The second at which the bar of that length starts that a moment belongs to. Bars are counted from the start of
// their session, and its closing trade belongs to the last one.
int StartOfBar(int time, int barSecs, const TradeSessions& sessions);

// Sessions across midnight do not count.
bool SessionsOverlap(const CStockAttr* a, const CStockAttr* b);

// Seconds of the day -> seconds since 1970. What lies before midnight falls on the first date, the rest on the second.
TradeSessions ToSessionDateTimes(const TradeSessions& sessions, int firstDate, int secondDate);
// Places the sessions on the symbol's dates. Without dates they are today, and tomorrow after midnight.
TradeSessions ToSessionDateTimes(const CStockKey& symbol, const TradeSessions& sessions);
