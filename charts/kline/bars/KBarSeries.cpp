#include "charts/kline/bars/KBarSeries.h"

#include "market/HistData.h"
#include "modules/utility/Frequency.h"
#include "platform/core/Calendar.h"

#include <utility>

namespace {

constexpr int MOST_TICKS_A_SECOND = 10000;

VELHistData BarOfOnePrice(int date, int seconds, int price, double volume)
{
    return {date, date, ToHhmmss(seconds), 0, price, price, price, price, volume};
}

void Join(VELHistData& bar, const VELHistData& later)
{
    bar.date = later.date;
    bar.displayDate = later.displayDate;
    bar.high = std::max(bar.high, later.high);
    bar.low = std::min(bar.low, later.low);
    bar.close = later.close;
    bar.volume += later.volume;
}

VELHistData DayBarOf(const Quote& quote)
{
    const auto orLast = [&](int price) { return price != NO_VALUE ? price : quote.last; };
    VELHistData day = BarOfOnePrice(quote.tradingDate, 0, quote.last, std::max(quote.totalVolume, 0));
    day.open = orLast(quote.open);
    day.high = orLast(quote.high);
    day.low = orLast(quote.low);
    return day;
}

}  // namespace

BarSources BarSources::Of(const CStockKey& symbol, int clock)
{
    return {symbol.GetQuote(), symbol.GetTrades(), clock};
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

    DropWaitingBar();
    const auto isFiled = [this](const VELHistData& bar) { return bar.date <= GetHistoryDate(); };
    std::erase_if(m_recent, isFiled);
    std::erase_if(m_recentDays, isFiled);
}

std::optional<int> CKBarSeries::Update(const BarSources& sources)
{
    if (sources.quote.tradingDate > 0 && sources.quote.tradingDate != m_today)
        StartDay(sources.quote.tradingDate);
    const bool isLive = sources.quote.tradingDate == m_today && m_today > GetHistoryDate();
    if (isLive && sources.trades.size() < m_tradesRead)
        ForgetTrades();

    // Unless they were rearranged, no more than the last two bars change.
    const int countBefore = GetCount();
    const int firstOpen = std::max(countBefore - 2, 0);
    std::array<VELHistData, 2> before;
    for (int bar = firstOpen; bar < countBefore; ++bar)
        before[bar - firstOpen] = (*this)[bar];

    if (!IsIntraday()) {
        FoldQuote(isLive ? sources.quote : Quote());
    } else if (isLive) {
        DropWaitingBar();
        for (; m_tradesRead < sources.trades.size(); ++m_tradesRead)
            FoldTrade(sources.trades[m_tradesRead]);
        OpenWaitingBar(sources.clock);
    }

    if (std::exchange(m_isRearranged, false))
        return 0;
    int bar = firstOpen;
    while (bar < std::min(countBefore, GetCount()) && before[bar - firstOpen] == (*this)[bar])
        ++bar;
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

bool CKBarSeries::IsIntraday() const
{
    return !CFrequencyUtility::IsDayOrLonger(m_frequency);
}

// A week's bar bears the date of its newest day, which changes while the week lasts.
BarStamp CKBarSeries::GetPeriodOf(BarStamp stamp) const
{
    return IsIntraday() || !IsValidDate(stamp.date) ? stamp : BarStamp{PeriodOf(stamp.date, m_frequency), 0};
}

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

void CKBarSeries::FoldTrade(const Trade& trade)
{
    const bool isTick = m_frequency == FREQ_TICK;
    const int start =
        isTick ? trade.time : StartOfBar(trade.time, CFrequencyUtility::GetMinutes(m_frequency) * 60, m_sessions);
    VELHistData bar = BarOfOnePrice(m_today, start, trade.price, trade.volume);

    // A trade that is reported late counts with the newest ones.
    if (EndsWithToday() && bar.time <= m_recent.back().time) {
        if (!isTick)
            return Join(m_recent.back(), bar);
        bar.time = m_recent.back().time;
        bar.sequence = m_recent.back().sequence + 1;
    }
    m_recent.push_back(bar);
}

void CKBarSeries::OpenWaitingBar(int clock)
{
    const auto holdsClock = [clock](const TradeSession& session) { return session.Contains(clock); };
    if (m_frequency == FREQ_TICK || !EndsWithToday() || std::ranges::none_of(m_sessions, holdsClock))
        return;
    const int start = StartOfBar(clock, CFrequencyUtility::GetMinutes(m_frequency) * 60, m_sessions);
    m_endsWaiting = ToHhmmss(start) > m_recent.back().time;
    if (m_endsWaiting)
        m_recent.push_back(BarOfOnePrice(m_today, start, m_recent.back().close, 0));
}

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
        m_recentDays.back() = DayBarOf(quote);
    }

    m_recent.clear();
    m_historyCount = m_history.size();
    if (m_historyCount > 0)
        m_recent.push_back(m_history[--m_historyCount]);
    for (const VELHistData& day : m_recentDays) {
        if (!m_recent.empty() && PeriodOf(m_recent.back().date, m_frequency) == PeriodOf(day.date, m_frequency))
            Join(m_recent.back(), day);
        else
            m_recent.push_back(day);
    }
}
