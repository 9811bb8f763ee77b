#pragma once

#include "modules/records/StockKey.h"
#include "modules/records/TradeSessions.h"
#include "platform/core/Calendar.h"

// Identifies a bar by its trading date and its time (hhmmss), since its index changes when older bars are added. For
// ticks, `time` is made of the second and the tick's number within that second.
struct BarStamp {
    int date = 0;
    int time = 0;

    auto operator<=>(const BarStamp&) const = default;
};

// The data from which a symbol's bars are made at one moment.
struct BarSources {
    static BarSources Of(const CStockKey& symbol);

    Quote quote;
    SharedSeries<Trade> trades;
    std::optional<CTime> clock{};  // the server's time; nothing when trading has paused or quotes are delayed
    int eveningDate = 0;           // the first calendar day of a trading day that crosses midnight; 0: unknown
};

// All bars of one symbol at one frequency, oldest first. Most come from the history, which is shared and never copied.
// The newest are made here from the quote and the trades, and are kept until the history has their day.
//
// A night session belongs to the trading day that it opens; its bars show their calendar date.
//
// When a minute is over, the next bar starts at once, with the last close and no volume. Until its first trade comes it
// moves on with the clock: as in the history, minutes without trades have no bar.
class CKBarSeries {
public:
    CKBarSeries() = default;
    CKBarSeries(int frequency, TradeSessions sessions);

    // Replaces the history, unless the new one ends earlier. Call Update afterwards.
    void SetHistory(SharedSeries<VELHistData> history);
    // Reads only new data. Returns the first bar that was changed, added or removed.
    std::optional<int> Update(const BarSources& sources);
    void ForgetTrades();  // the next Update reads all of today's trades again, for example after a correction

    int GetFrequency() const { return m_frequency; }
    int GetToday() const { return m_today; }
    bool HasHistory() const { return !m_history.empty(); }
    int GetCount() const { return m_historyCount + static_cast<int>(m_recent.size()); }
    const VELHistData& operator[](int bar) const;
    bool EndsWithToday() const;  // true: the last bar is made of today's trades, which the history does not have yet

    BarStamp GetStamp(int bar) const;
    int FindFrom(BarStamp stamp) const;  // the first bar that is not older than `stamp`, else GetCount()
    std::optional<int> Find(BarStamp stamp) const;
    // Returns the bar that overlaps most in time with the bar `stamp` of another symbol: trading days may open at
    // different minutes.
    std::optional<int> FindAlongside(BarStamp stamp) const;

private:
    bool IsIntraday() const;
    int GetHistoryDate() const { return m_history.empty() ? 0 : m_history.back().date; }
    BarStamp GetPeriodOf(BarStamp stamp) const;

    void StartDay(int date);
    int GetCalendarDate(int seconds) const;
    bool FollowsLastBar(int seconds) const;
    int GetStartOfBar(int seconds) const;
    VELHistData MakeBar(int seconds, int price, double volume) const;
    void FoldTrade(const Trade& trade);
    void OpenWaitingBar(CTime clock);
    void DropWaitingBar();
    void FoldQuote(const Quote& quote);

    int m_frequency = 0;
    TradeSessions m_sessions;
    SharedSeries<VELHistData> m_history;
    // The number of bars taken from m_history. For days and longer its last bar is in m_recent, since that bar's period
    // may go on.
    int m_historyCount = 0;
    std::vector<VELHistData> m_recent;
    std::vector<VELHistData> m_recentDays;  // the days that m_recent is made of; empty for minutes and ticks
    int m_today = 0;
    int m_eveningDate = 0;
    int m_tradesRead = 0;
    bool m_endsWaiting = false;
    bool m_isRearranged = false;  // true: any of the bars may have changed since the last Update
};
