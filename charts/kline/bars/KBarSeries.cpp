/*
 * Makes a symbol's bars by adding new ones from the quote and the trades to the shared history.
 * BarSources::Of takes a snapshot, which Update turns into bars: FoldQuote rebuilds the end for
 * days and longer, while FoldTrade and OpenWaitingBar extend it for minutes and ticks. Bars below
 * m_historyCount are read from m_history, the others from m_recent. SetHistory and StartDay may
 * change older bars, so they set m_isRearranged, which makes the next Update return 0. Searches
 * compare what GetPeriodOf returns.
 */
#include "charts/kline/bars/KBarSeries.h"

#include "market/HistData.h"
#include "modules/quotes/Connection.h"
#include "modules/records/ExchAuthUtil.h"
#include "modules/utility/Frequency.h"

#include <utility>

namespace {

// A tick's stamp is its second times this number, plus its sequence: the third tick at 9:00:00
// gets 32400 * 10000 + 2 = 324000002. The last second of a day gives at most 863999999, which fits
// into an int.
constexpr int MOST_TICKS_A_SECOND = 10000;
constexpr int LATEST_REPORT_SECS = 600;  // how late a trade may be reported after the end of its session

// Leaves the open and the dates as they are; a caller that needs the newer date sets it.
void Join(VELHistData& bar, const VELHistData& later)
{
    bar.high = std::max(bar.high, later.high);
    bar.low = std::min(bar.low, later.low);
    bar.close = later.close;
    bar.volume += later.volume;
}

VELHistData DayBarOf(const Quote& quote)
{
    const auto orLast = [&](int price) { return price != NO_VALUE ? price : quote.last; };
    return {.date = quote.tradingDate,
            .displayDate = quote.tradingDate,
            .open = orLast(quote.open),
            .high = orLast(quote.high),
            .low = orLast(quote.low),
            .close = quote.last,
            .volume = 1.0 * std::max(quote.totalVolume, 0)};
}

}  // namespace

BarSources BarSources::Of(const CStockKey& symbol)
{
    BarSources sources{symbol.GetQuote(), symbol.GetTrades()};
    const bool isDelayed = CExchAuthUtil::IsDelay(symbol.GetExchID(), symbol.GetField(Field::Entitlement));
    if (sources.quote.state == TradingState::Open && !isDelayed && NyDGetServerTime() >= 0)
        sources.clock = CTime(NyDGetServerDate(), NyDGetServerTime());
    // Stays 0 when the field is not set; Update then assumes the day before the trading day.
    if (const int evening = symbol.GetField(Field::FirstCalendarDate); evening > 0)
        sources.eveningDate = CTime(evening).GetDate();
    return sources;
}

CKBarSeries::CKBarSeries(int frequency, TradeSessions sessions)
    : m_frequency(frequency)
    , m_sessions(std::move(sessions))
{
}

void CKBarSeries::SetHistory(SharedSeries<VELHistData> history)
{
    if (history.empty() || history.back().date < GetHistoryDate())
        return;
    m_history = std::move(history);
    m_historyCount = m_history.size();
    m_isRearranged = true;

    // This must come before bars are erased, since it removes whatever bar is last.
    DropWaitingBar();
    const auto isFiled = [this](const VELHistData& bar) { return bar.date <= GetHistoryDate(); };
    std::erase_if(m_recent, isFiled);
    std::erase_if(m_recentDays, isFiled);
}

std::optional<int> CKBarSeries::Update(const BarSources& sources)
{
    // A quote without a trading date doesn't end the current day.
    if (sources.quote.tradingDate > 0 && sources.quote.tradingDate != m_today)
        StartDay(sources.quote.tradingDate);
    const bool isLive = sources.quote.tradingDate == m_today && m_today > GetHistoryDate();
    // Fewer trades than were read means that the list has started anew, so the day is read from
    // its beginning.
    if (isLive && sources.trades.size() < m_tradesRead)
        ForgetTrades();

    // The last two bars may change, so copies of them are kept to compare. m_isRearranged tells whether older bars have
    // changed.
    const int countBefore = GetCount();
    // Two bars are enough: a waiting bar, and the one before it, into which a late trade may still
    // go.
    const int firstOpen = std::max(countBefore - 2, 0);
    std::array<VELHistData, 2> before;
    for (int bar = firstOpen; bar < countBefore; ++bar)
        before[bar - firstOpen] = (*this)[bar];

    // Without live data an empty quote is folded, which rebuilds the bars from the history and the
    // days seen so far.
    if (!IsIntraday()) {
        FoldQuote(isLive ? sources.quote : Quote());
    } else if (isLive) {
        m_eveningDate = sources.eveningDate > 0 ? sources.eveningDate : AddDays(m_today, -1);
        // The waiting bar goes first, or a late trade would join it instead of the last bar that
        // has trades.
        DropWaitingBar();
        for (; m_tradesRead < sources.trades.size(); ++m_tradesRead)
            FoldTrade(sources.trades[m_tradesRead]);
        if (sources.clock)
            OpenWaitingBar(*sources.clock);
    }

    if (std::exchange(m_isRearranged, false))
        return 0;
    int bar = firstOpen;
    while (bar < std::min(countBefore, GetCount()) && before[bar - firstOpen] == (*this)[bar])
        ++bar;
    // When bars are only added, the loop stops at the old count: going from 2 to 3 bars returns 2.
    return bar == countBefore && bar == GetCount() ? std::nullopt : std::optional(bar);
}

void CKBarSeries::ForgetTrades()
{
    if (m_today > 0)
        StartDay(m_today);
}

const VELHistData& CKBarSeries::operator[](int bar) const
{
    return bar < m_historyCount ? m_history[bar] : m_recent[bar - m_historyCount];
}

bool CKBarSeries::EndsWithToday() const
{
    return !m_recent.empty() && m_recent.back().date == m_today && m_today > GetHistoryDate();
}

BarStamp CKBarSeries::GetStamp(int bar) const
{
    const VELHistData& record = (*this)[bar];
    if (m_frequency != FREQ_TICK)
        return {record.date, record.time};
    return {record.date, Hms(record.time) * MOST_TICKS_A_SECOND + std::min(record.sequence, MOST_TICKS_A_SECOND - 1)};
}

int CKBarSeries::FindFrom(BarStamp stamp) const
{
    const auto bars = std::views::iota(0, GetCount());
    const auto periodOf = [this](int bar) { return GetPeriodOf(GetStamp(bar)); };
    return static_cast<int>(std::ranges::lower_bound(bars, GetPeriodOf(stamp), {}, periodOf) - bars.begin());
}

std::optional<int> CKBarSeries::Find(BarStamp stamp) const
{
    const int bar = FindFrom(stamp);
    return bar < GetCount() && GetPeriodOf(GetStamp(bar)) == GetPeriodOf(stamp) ? std::optional(bar) : std::nullopt;
}

// Bars may lie at most half their length apart. With 60-minute bars from 8:45, the stamp 9:00 is
// 2700 seconds from the bar of 9:45, more than the 1800 allowed, but only 900 from that of 8:45,
// which is returned.
std::optional<int> CKBarSeries::FindAlongside(BarStamp stamp) const
{
    if (!CFrequencyUtility::IsMin(m_frequency))
        return Find(stamp);
    const BarStamp wanted = GetPeriodOf(stamp);
    const int next = FindFrom(stamp), mostSecs = CFrequencyUtility::GetMinutes(m_frequency) * 60 / 2;
    for (const int bar : {next, next - 1}) {
        if (bar < 0 || bar >= GetCount())
            continue;
        const BarStamp found = GetPeriodOf(GetStamp(bar));
        if (found.date == wanted.date && std::abs(found.time - wanted.time) <= mostSecs)
            return bar;
    }
    return std::nullopt;
}

bool CKBarSeries::IsIntraday() const
{
    return !CFrequencyUtility::IsDayOrLonger(m_frequency);
}

// GetPeriodOf gives a number that rises from bar to bar. Dates and times don't: a week's bar bears the date of its
// newest day, and the times of a night session start again at midnight.
BarStamp CKBarSeries::GetPeriodOf(BarStamp stamp) const
{
    if (!IsIntraday())
        return IsValidDate(stamp.date) ? BarStamp{PeriodOf(stamp.date, m_frequency), 0} : stamp;
    if (m_frequency != FREQ_TICK)
        return {stamp.date, ToTradingSeconds(Hms(stamp.time), m_sessions)};
    const auto [second, sequence] = std::div(stamp.time, MOST_TICKS_A_SECOND);
    return {stamp.date, ToTradingSeconds(second, m_sessions) * MOST_TICKS_A_SECOND + sequence};
}

// Bars of `date` or later are removed because their trades will be read again from the first;
// keeping them would count volume twice.
void CKBarSeries::StartDay(int date)
{
    DropWaitingBar();
    const auto isToBeRead = [date](const VELHistData& bar) { return bar.date >= date; };
    std::erase_if(m_recent, isToBeRead);
    std::erase_if(m_recentDays, isToBeRead);
    m_today = date;
    m_tradesRead = 0;
    m_isRearranged = true;
}

// The calendar date of a time in the trading day. A night session ends on the morning after its evening, also before a
// weekend.
int CKBarSeries::GetCalendarDate(int seconds) const
{
    if (ToTradingSeconds(0, m_sessions) == 0)
        return m_today;
    // Times that ToTradingSeconds leaves unchanged lie before midnight. With an evening on Friday
    // and a trading day on Monday, 23:59 is shown as Friday, 0:01 as Saturday and 8:45 as Monday.
    if (ToTradingSeconds(seconds, m_sessions) == seconds)
        return m_eveningDate;
    const TradeSession& night = m_sessions.front();
    const bool isOfNight = night.end < night.start && seconds <= night.end + LATEST_REPORT_SECS;
    return isOfNight || m_today == m_eveningDate ? AddDays(m_eveningDate, 1) : m_today;
}

// Compares strictly, so a second tick in the same second does not follow the last bar, and
// FoldTrade gives it the next sequence.
bool CKBarSeries::FollowsLastBar(int seconds) const
{
    return !EndsWithToday()
           || ToTradingSeconds(seconds, m_sessions) > ToTradingSeconds(Hms(m_recent.back().time), m_sessions);
}

int CKBarSeries::GetStartOfBar(int seconds) const
{
    return m_frequency == FREQ_TICK ? seconds
                                    : StartOfBar(seconds, CFrequencyUtility::GetMinutes(m_frequency) * 60, m_sessions);
}

VELHistData CKBarSeries::MakeBar(int seconds, int price, double volume) const
{
    return {m_today, GetCalendarDate(seconds), ToHhmmss(seconds), 0, price, price, price, price, volume};
}

// Adds a trade to its bar. A trade that is reported late goes into the newest bar, as older bars no longer change.
void CKBarSeries::FoldTrade(const Trade& trade)
{
    const int start = GetStartOfBar(trade.time);
    VELHistData bar = MakeBar(start, trade.price, trade.volume);
    if (!FollowsLastBar(start)) {
        VELHistData& last = m_recent.back();
        if (m_frequency != FREQ_TICK)
            return Join(last, bar);
        // A late tick takes the time of the last bar, as stamps have to keep rising for the binary
        // search.
        bar = MakeBar(Hms(last.time), trade.price, trade.volume);
        bar.sequence = last.sequence + 1;
    }
    m_recent.push_back(bar);
}

void CKBarSeries::OpenWaitingBar(CTime clock)
{
    const int now = clock.GetSecondsOfDay();
    // A bar waits only behind one that has trades today, and only while the clock is within a
    // session on the matching calendar date.
    if (m_frequency == FREQ_TICK || !EndsWithToday() || !FindSession(now, m_sessions)
        || clock.GetDate() != GetCalendarDate(now))
        return;
    m_endsWaiting = FollowsLastBar(GetStartOfBar(now));
    if (m_endsWaiting)
        m_recent.push_back(MakeBar(GetStartOfBar(now), m_recent.back().close, 0));
}

// m_endsWaiting may be true only while the waiting bar is the last in m_recent.
void CKBarSeries::DropWaitingBar()
{
    if (std::exchange(m_endsWaiting, false))
        m_recent.pop_back();
}

void CKBarSeries::FoldQuote(const Quote& quote)
{
    if (quote.HasTraded()) {
        if (m_recentDays.empty() || m_recentDays.back().date != m_today)
            m_recentDays.emplace_back();
        // The quote covers the whole day so far, so it replaces the day's bar instead of being
        // added to it.
        m_recentDays.back() = DayBarOf(quote);
    }

    m_recent.clear();
    m_historyCount = m_history.size();
    // The history is shared, so its last bar is copied and the count lowered by one. Days can then
    // be joined to the copy, and rebuilding it each time keeps volume from adding up twice.
    if (m_historyCount > 0)
        m_recent.push_back(m_history[--m_historyCount]);
    for (const VELHistData& day : m_recentDays) {
        if (m_recent.empty() || PeriodOf(m_recent.back().date, m_frequency) != PeriodOf(day.date, m_frequency)) {
            m_recent.push_back(day);
        } else {
            Join(m_recent.back(), day);
            // The bar bears the date of its newest day, which still lies in the same period.
            m_recent.back().date = m_recent.back().displayDate = day.date;
        }
    }
}
