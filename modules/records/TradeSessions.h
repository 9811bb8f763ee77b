// The trading hours of a symbol, as seconds of the day or placed on its trading dates.
#pragma once

#include <cstdint>
#include <vector>

class CStockAttr;
class CStockKey;

// TradeSession: the hours of a trading session, with both ends included. In seconds of the day, `end` is smaller than
// `start` if the session runs through midnight.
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

// ToTradingSeconds returns `time`, in seconds of the day. If the trading day begins before midnight, it adds 24 hours
// to the times after midnight, so that times rise through the whole day.
int ToTradingSeconds(int time, const TradeSessions& sessions);
// The session at this time; null outside the trading hours.
const TradeSession* FindSession(int time, const TradeSessions& sessions);

// The second at which the bar with this time starts, for bars of `barSecs` seconds. Bars are counted from the start of
// their session. The closing trade belongs to the last bar.
int StartOfBar(int time, int barSecs, const TradeSessions& sessions);

// True when the two symbols trade at the same time of day. Ignores sessions across midnight.
bool SessionsOverlap(const CStockAttr* a, const CStockAttr* b);

// Converts seconds of the day to seconds since 1970. Times before midnight get the first date, times after it the
// second.
TradeSessions ToSessionDateTimes(const TradeSessions& sessions, int firstDate, int secondDate);
// Converts the sessions with the symbol's own dates. Without them, today is used, and tomorrow for times after
// midnight.
TradeSessions ToSessionDateTimes(const CStockKey& symbol, const TradeSessions& sessions);
