/*
 * Serves finished days as bars of any length. Day bars come first: made-up days up to the market's
 * first day, then the finished ones. Weeks, months, adjusted days, minutes and ticks are built
 * from those day bars by asking Bars again, so one request may fill several entries of the shared
 * cache. Minutes and ticks need trades, which are taken from the kept days or else made up from
 * the day's bar.
 */
#include "simulator/history/PastDays.h"

#include "simulator/history/Dividends.h"
#include "simulator/history/MadeUpDays.h"
#include "simulator/market/PriceModel.h"
#include "simulator/market/TradingHours.h"

#include <algorithm>
#include <ranges>

namespace {

constexpr int MADE_UP_DAYS = 5000;
constexpr int DAYS_OF_MINUTES = 60;
constexpr int DAYS_OF_TICKS = 3;
constexpr std::size_t MOST_CACHED_HISTORIES = 200;

// Adds `bar` to the list. With `joinsLast`, adds it to the last bar instead, as a day to its week.
void Merge(std::vector<VELHistData>& bars, const VELHistData& bar, bool joinsLast)
{
    if (!joinsLast)
        return bars.push_back(bar);
    // Open and time stay those of the first bar, while the dates move on to the newest. The list
    // must not be empty here.
    VELHistData& last = bars.back();
    last.date = bar.date;
    last.displayDate = bar.displayDate;
    last.high = std::max(last.high, bar.high);
    last.low = std::min(last.low, bar.low);
    last.close = bar.close;
    last.volume += bar.volume;
}

double PriceFactorOn(const BaseAttr& attr, const Past& past, int date)
{
    // From the market's first day on, no dividends count.
    return date < past.firstDate ? PriceFactorOf(DividendOn(attr, date)) : 1;
}

int PeriodOf(int date, BarLength length)
{
    if (length.unit == BarLength::Week)
        return DayNumberOf(date) - WeekdayOf(date);
    // Months are counted from year 0: with a count of 3, April to June 2024 are 24291 to 24293,
    // which all give 8097, and July gives 8098.
    return (YearOf(date) * 12 + MonthOf(date) - 1) / length.count;
}

// The start of the minute bar to which a trade belongs, in seconds of the day. The closing trade belongs to the
// session's last bar.
int BarStart(const BaseAttr& attr, int seconds, int minutes)
{
    const int length = minutes * 60;
    if (IsInNight(attr, seconds)) {
        // The night runs over midnight, so time is counted from its start: after a start at 15:00,
        // 0:30 is 34200 seconds in, and falls into the hourly bar of 0:00.
        const int start = SessionStart(attr.sessions[0]);
        const int last = SessionEnd(attr.sessions[1]) + SECONDS_PER_DAY - 1 - start;
        const int elapsed = std::min((seconds - start + SECONDS_PER_DAY) % SECONDS_PER_DAY, last);
        return (start + elapsed - elapsed % length) % SECONDS_PER_DAY;
    }
    const BaseAttr::Sessions sessions = DaySessions(attr);
    int session = sessions[0];
    // Picks the latest session that has begun; unused ones are 0.
    for (const int later : sessions)
        session = later > 0 && SessionStart(later) <= seconds ? later : session;
    // Trades at the very end count as one second earlier: in 5-minute bars from 9:00 to 13:30, the
    // one at 13:30 joins the bar of 13:25.
    const int elapsed = std::min(seconds, SessionEnd(session) - 1) - SessionStart(session);
    return SessionStart(session) + elapsed - elapsed % length;
}

void AppendDay(std::vector<VELHistData>& bars, const QuoteSnapshot& day, BarLength length)
{
    const int date = day.quote.tradingDate;
    const bool isTick = length.unit == BarLength::Tick;
    for (const Trade& trade : day.trades) {
        const int start = isTick ? trade.time : BarStart(*day.attr, trade.time, length.count);
        const int time = ToHhmmss(start);
        const bool isSameTime = !bars.empty() && bars.back().date == date && bars.back().time == time;
        const int sequence = isTick && isSameTime ? bars.back().sequence + 1 : 0;
        Merge(bars,
              {date, CalendarDate(*day.attr, date, start), time, sequence, trade.price, trade.price, trade.price,
               trade.price, 1.0 * trade.volume},
              isSameTime && !isTick);
    }
}

}  // namespace

CPastDays::CPastDays(const CInstrumentTable& table, std::uint64_t seed)
    : m_table(table)
    , m_seed(seed)
{
}

SharedSeries<VELHistData> CPastDays::Bars(const CInstrument& instrument, BarLength length) const
{
    const Past past = instrument.GetPast();
    const bool hasPrices = instrument.GetProfile().pricing != Pricing::Carrier;
    // Counts below 1 would divide by zero in PeriodOf and BarStart.
    if (past.firstDate == 0 || length.count < 1 || !hasPrices)
        return {};

    // The number of finished days is part of the key, so that an ended day leads to new bars.
    const CacheKey key{instrument.ShareAttr()->handle, length, past.firstDate, past.finishedDays.size()};
    auto bars = m_cache.With([&](const Cache& cache) {
        const auto found = cache.bars.find(key);
        return found == cache.bars.end() ? SharedSeries<VELHistData>() : found->second;
    });
    if (!bars.empty())
        return bars;

    // Built outside m_cache.With, because MakeBars calls Bars again. Two threads may build the
    // same bars at once; equal seeds make them equal, so the later may replace the earlier.
    bars = SharedSeries(MakeBars(instrument, length, past));
    const int lastDay = past.finishedDays.empty() ? 0 : past.finishedDays.back().date;
    m_cache.With([&](Cache& cache) {
        // Forgets the stored histories if a day has ended since, because they lack it, or if there are too many.
        if (lastDay > cache.lastDay || cache.bars.size() >= MOST_CACHED_HISTORIES)
            cache.bars.clear();
        // A slower thread may come with an older day, which must not set this back.
        cache.lastDay = std::max(cache.lastDay, lastDay);
        cache.bars[key] = bars;
    });
    return bars;
}

std::vector<VELHistData> CPastDays::NewestDays(const CInstrument& instrument, int count) const
{
    const Past past = instrument.GetPast();
    // `count` limits the made-up days of symbols with a price of their own; derived ones come in
    // full, and finished days are added on top.
    return past.firstDate == 0 ? BarList() : DayBars(instrument, past, count);
}

SharedSeries<VELHistData> CPastDays::IndexDays() const
{
    return Bars(*m_table.Find(MARKET_INDEX_ID), {BarLength::Day});
}

QuoteSnapshot CPastDays::Day(const CInstrument& instrument, int date) const
{
    const SharedSeries<VELHistData> days = Bars(instrument, {BarLength::Day});
    const auto found = std::ranges::lower_bound(days, date, {}, &VELHistData::date);
    if (found == days.end() || found->date != date)
        return {};
    return DayOf(instrument, instrument.GetPast(), days, static_cast<int>(found - days.begin()));
}

const CInstrument& CPastDays::UnderlyingOf(const CInstrument& instrument) const
{
    return *m_table.Find(UnderlyingIdOf(*instrument.ShareAttr()));
}

CPastDays::BarList CPastDays::MakeBars(const CInstrument& instrument, BarLength length, const Past& past) const
{
    if (length.unit == BarLength::Day)
        return length.isAdjusted ? AdjustedDayBars(instrument, past) : DayBars(instrument, past, MADE_UP_DAYS);
    if (length.unit == BarLength::Tick || length.unit == BarLength::Minutes)
        return IntradayBars(instrument, length, past);

    BarList bars;
    for (const VELHistData& day : Bars(instrument, {BarLength::Day, 1, length.isAdjusted}))
        Merge(bars, day, !bars.empty() && PeriodOf(bars.back().date, length) == PeriodOf(day.date, length));
    return bars;
}

CPastDays::BarList CPastDays::DayBars(const CInstrument& instrument, const Past& past, int madeUpCount) const
{
    const SharedAttr attr = instrument.ShareAttr();
    const auto profile = instrument.ShareProfile();
    // Symbols that expire, belong to the futures exchange or copy another price are derived from
    // their underlying, whose bars must therefore not depend on theirs.
    const bool wanders = attr->lastTradingDate == 0 && attr->exchange != Exchange::TaiwanFutures
                         && profile->pricing != Pricing::Mirror && profile->pricing != Pricing::Follower;

    BarList bars;
    if (wanders) {
        bars = MakeUpDays(m_seed, *attr, *profile, past, madeUpCount);
    } else {
        const CInstrument& underlying = UnderlyingOf(instrument);
        bars = DeriveDays(m_seed, *attr, *profile, past, Bars(underlying, {BarLength::Day}),
                          PriceScale(*underlying.ShareAttr()));
    }
    bars.insert(bars.end(), past.finishedDays.begin(), past.finishedDays.end());
    return bars;
}

// Day bars whose prices before each ex-dividend day are lower by what was paid, so that a chart shows no gap.
CPastDays::BarList CPastDays::AdjustedDayBars(const CInstrument& instrument, const Past& past) const
{
    const SharedAttr attr = instrument.ShareAttr();
    const SharedSeries<VELHistData> days = Bars(instrument, {BarLength::Day});
    BarList bars(days.begin(), days.end());
    double factor = 1;
    for (VELHistData& bar : bars | std::views::reverse) {
        for (int* price : {&bar.open, &bar.high, &bar.low, &bar.close})
            *price = std::max(1, static_cast<int>(std::lround(*price * factor)));
        // The factor changes after the bar is scaled, so an ex-dividend day keeps its price and
        // earlier days fall: with a cash dividend, 1000 the day before becomes 970.
        factor *= PriceFactorOn(*attr, past, bar.date);
    }
    return bars;
}

CPastDays::BarList CPastDays::IntradayBars(const CInstrument& instrument, BarLength length, const Past& past) const
{
    const SharedSeries<VELHistData> days = Bars(instrument, {BarLength::Day});
    const int dayCount = length.unit == BarLength::Tick ? DAYS_OF_TICKS : DAYS_OF_MINUTES;
    BarList bars;
    for (int index = std::max(0, days.size() - dayCount); index < days.size(); ++index)
        AppendDay(bars, DayOf(instrument, past, days, index), length);
    return bars;
}

QuoteSnapshot CPastDays::DayOf(const CInstrument& instrument, const Past& past, const SharedSeries<VELHistData>& days,
                               int index) const
{
    // Days with kept trades are returned as they were; making them up would show different trades.
    for (const QuoteSnapshot& kept : past.lastDays) {
        if (kept.quote.tradingDate == days[index].date)
            return kept;
    }
    const SharedAttr attr = instrument.ShareAttr();
    // The oldest day has none before it, and serves as its own.
    VELHistData before = days[std::max(0, index - 1)];
    // On an ex-dividend day the reference price is below the last close, such as 970 instead of
    // 1000 after a cash dividend.
    if (const double factor = PriceFactorOn(*attr, past, days[index].date); factor != 1)
        before.close = NearestPrice(*attr, before.close * factor);
    return MakeUpTrades(m_seed, attr, days[index], before);
}
