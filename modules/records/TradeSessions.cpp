/*
 * Unpacks a symbol's trade times into sessions in seconds of the day, and places dates, times and
 * bars with their help. SessionsOf builds the lists; FindMidnight then finds where the calendar
 * day changes, which decides both the dates and the shift in ToTradingSeconds. The order of a list
 * matters: a session that starts before the previous one ends is read as lying after midnight.
 */
#include "modules/records/TradeSessions.h"

#include "modules/records/StockKey.h"
#include "platform/core/Calendar.h"

#include <cmath>

namespace {

// The values 15002400 and 500 give {54000, 86400} and {0, 18000}, which merge into the single
// session {54000, 18000}.
TradeSessions SessionsOf(const BaseAttr::Sessions& tradeTimes)
{
    TradeSessions sessions;
    for (const int tradeTime : tradeTimes) {
        if (tradeTime <= 0)
            break;
        const TradeSession session = SessionOfTradeTime(tradeTime);
        // Joins the two parts of a night session, before and after midnight, so that its bars and labels continue
        // through midnight.
        if (session.start == 0 && !sessions.empty() && sessions.back().end == SECONDS_PER_DAY)
            sessions.back().end = session.end;
        else
            sessions.push_back(session);
    }
    return sessions;
}

// Midnight lies inside the session `index` if `isInside` is true, else before this session.
struct Midnight {
    // The defaults put midnight before the first session, so without a midnight the sessions get
    // the second date.
    std::size_t index = 0;
    bool isInside = false;
};

// Takes the first sign of a new day: {54000, 18000} gives index 0 with `isInside` true, while
// {75600, 82800}, {32400, 48600} gives index 1 with `isInside` false.
std::optional<Midnight> FindMidnight(const TradeSessions& sessions)
{
    for (std::size_t index = 0; index < sessions.size(); ++index) {
        const TradeSession& session = sessions[index];
        if (session.start == NO_VALUE || session.end == NO_VALUE)
            break;
        if (session.end < session.start)
            return Midnight{index, true};
        if (index + 1 < sessions.size() && sessions[index + 1].start < session.end)
            return Midnight{index + 1, false};
    }
    return std::nullopt;
}

std::int64_t OnDate(int date, std::int64_t seconds)
{
    return CTime(date, 0).GetTime() + seconds - seconds % 60;
}

int DateOf(std::int64_t moment)
{
    return CTime(moment).GetDate();
}

}  // namespace

TradeSession SessionOfTradeTime(int hhmmHhmm)
{
    return {Hms(hhmmHhmm / 10000 * 100), Hms(hhmmHhmm % 10000 * 100)};
}

TradeSessions GetTradeSessions(const CStockAttr* symbol)
{
    return symbol ? SessionsOf(symbol->GetBaseAttr().sessions) : TradeSessions();
}

TradeSessions GetOddTradeSessions(const CStockAttr* symbol)
{
    return symbol ? SessionsOf(symbol->GetBaseAttr().oddSessions) : TradeSessions();
}

bool SessionsOverlap(const CStockAttr* a, const CStockAttr* b)
{
    for (const TradeSession& one : GetTradeSessions(a)) {
        for (const TradeSession& other : GetTradeSessions(b)) {
            // Both ends count, so sessions that only touch overlap. A session through midnight has
            // its start above its end and cannot meet this condition.
            if (std::max(one.start, other.start) <= std::min(one.end, other.end))
                return true;
        }
    }
    return false;
}

TradeSessions ToSessionDateTimes(const TradeSessions& sessions, int firstDate, int secondDate)
{
    const Midnight midnight = FindMidnight(sessions).value_or(Midnight());
    TradeSessions dated = sessions;
    for (std::size_t index = 0; index < dated.size(); ++index) {
        auto& [start, end] = dated[index];
        // A start beyond one day is taken as already dated and stays as it is.
        if (start > SECONDS_PER_DAY || start == NO_VALUE || end == NO_VALUE)
            continue;
        const bool endsBefore = index < midnight.index;
        const bool startsBefore = endsBefore || (index == midnight.index && midnight.isInside);
        start = OnDate(startsBefore ? firstDate : secondDate, start % SECONDS_PER_DAY);
        // An end at 24:00 would fall on the next date, so it is held at 86399, which OnDate cuts
        // to 23:59.
        end = OnDate(endsBefore ? firstDate : secondDate, std::min<std::int64_t>(end, SECONDS_PER_DAY - 1));
    }
    return dated;
}

TradeSessions ToSessionDateTimes(const CStockKey& symbol, const TradeSessions& sessions)
{
    constexpr std::pair<int, int> dateFields[] = {
        {Field::FirstCalendarDate, Field::SecondCalendarDate},
        {Field::TradingDate, Field::TradingDate},
        {Field::StaticFirstCalendarDate, Field::StaticSecondCalendarDate},
    };
    for (const auto& [firstField, secondField] : dateFields) {
        const double first = symbol.GetDoubleField(firstField);
        const double second = symbol.GetDoubleField(secondField);
        if (first > 0 && second > 0)
            return ToSessionDateTimes(sessions, DateOf(std::llround(first)), DateOf(std::llround(second)));
    }
    const int today = CTime::GetCurrentTime().GetDate();
    // Without a midnight the sessions take the second date, so that one has to be today too.
    return ToSessionDateTimes(sessions, today, FindMidnight(sessions) ? AddDays(today, 1) : today);
}

int ToTradingSeconds(int time, const TradeSessions& sessions)
{
    if (!FindMidnight(sessions))
        return time;
    // Lets the new day begin in the middle of the break between the last session and the first. Trades that are
    // reported a little early or late then keep their day.
    const std::int64_t turn = (sessions.back().end + sessions.front().start) / 2;
    // For {54000, 18000} the turn is 36000: 05:00 becomes 104400, while 10:00 stays 36000.
    return time < turn ? time + SECONDS_PER_DAY : time;
}

const TradeSession* FindSession(int time, const TradeSessions& sessions)
{
    const auto found = std::ranges::find_if(sessions, [time](const TradeSession& session) {
        return session.end < session.start ? time >= session.start || time <= session.end : session.Contains(time);
    });
    return found != sessions.end() ? &*found : nullptr;
}

int StartOfBar(int time, int barSecs, const TradeSessions& sessions)
{
    const TradeSession* session = FindSession(time, sessions);
    if (!session)
        return time - time % barSecs;
    // Counts through midnight: in {54000, 18000}, the time 3600 lies 36000 seconds after the
    // start.
    const auto sinceStart = [&](std::int64_t later) {
        return later - session->start + (later < session->start ? SECONDS_PER_DAY : 0);
    };
    // The second taken off the end keeps a closing trade from opening a bar of its own: with
    // {32400, 48600} and bars of 300 seconds, the time 48600 gives 16199, and its bar starts at
    // 48300.
    const std::int64_t elapsed = std::min(sinceStart(time), sinceStart(session->end) - 1);
    return static_cast<int>((session->start + elapsed - elapsed % barSecs) % SECONDS_PER_DAY);
}
