#pragma once

#include "modules/records/StockKey.h"
#include "modules/records/TradeSessions.h"

// Names a bar for good, however bars come and go. Among ticks `time` is a running number of the day.
struct BarStamp {
    int date = 0;
    int time = 0;

    auto operator<=>(const BarStamp&) const = default;
};

// What one symbol's bars are made of at one moment.
struct BarSources {
    static constexpr int NO_CLOCK = -1;

    // `clock`: the second of the trading day while trades can come
    static BarSources Of(const CStockKey& symbol, int clock = NO_CLOCK);

    Quote quote;
    SharedSeries<Trade> trades;
    int clock = NO_CLOCK;
};

// All bars of one symbol at one frequency, oldest first: those of the history, shared and never copied, then those
// made here from the quote and the trades. A day that is over stays among the latter until the history has it.
//
// When the clock leaves a minute bar, the next one opens at its close and without volume. That bar waits for the
// first trade, and moves on with the clock while none comes: minutes without trades leave no bar, as in the history.
class CKBarSeries {
public:
    CKBarSeries() = default;
    CKBarSeries(int frequency, TradeSessions sessions);

    // A history that ends before the one it has is ignored. Update follows.
    void SetHistory(SharedSeries<VELHistData> history);
    // Reads only what is new. Answers the first bar that changed, came or went.
    std::optional<int> Update(const BarSources& sources);
    void ForgetTrades();  // they were corrected: the next Update reads all of today's

    int GetFrequency() const { return m_frequency; }
    int GetToday() const { return m_today; }
    int GetCount() const { return m_historyCount + static_cast<int>(m_recent.size()); }
    const VELHistData& operator[](int bar) const;
    bool EndsWithToday() const;  // and the history does not have it yet

    BarStamp GetStamp(int bar) const;
    int FindFrom(BarStamp stamp) const;  // the first bar that is not older; the count when there is none
    std::optional<int> Find(BarStamp stamp) const;

private:
    bool IsIntraday() const;
    int GetHistoryDate() const { return m_history.empty() ? 0 : m_history.back().date; }
    BarStamp GetPeriodOf(BarStamp stamp) const;

    void StartDay(int date);
    void FoldTrade(const Trade& trade);
    void OpenWaitingBar(int clock);
    void DropWaitingBar();
    void FoldQuote(const Quote& quote);

    int m_frequency = 0;
    TradeSessions m_sessions;
    SharedSeries<VELHistData> m_history;
    int m_historyCount = 0;  // days and longer: without the last, whose period may go on in m_recent
    std::vector<VELHistData> m_recent;
    std::vector<VELHistData> m_recentDays;  // days and longer: what m_recent is made of
    int m_today = 0;
    int m_tradesRead = 0;
    bool m_endsWaiting = false;
    bool m_isRearranged = false;  // since the last Update
};
