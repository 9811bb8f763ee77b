/*
 * Answers what the timetable says about a second of the day: whether a session is on, which state
 * and calendar date apply and how busy trading is. A contract has a night if its first session
 * ends at midnight; its day sessions are then the third and fourth. The other functions build on
 * that layout.
 */
#include "simulator/market/TradingHours.h"

#include "simulator/clock/TradingDays.h"

#include <algorithm>
#include <cmath>

bool IsInSession(const BaseAttr::Sessions& sessions, int seconds)
{
    for (const int session : sessions) {
        // Unused sessions are -1 and are skipped. The end is not part of a session.
        if (session > 0 && SessionStart(session) <= seconds && seconds < SessionEnd(session))
            return true;
    }
    return false;
}

bool HasNight(const BaseAttr& attr)
{
    return SessionEnd(attr.sessions[0]) == SECONDS_PER_DAY;
}

bool IsInNight(const BaseAttr& attr, int seconds)
{
    return HasNight(attr) && (seconds < SessionStart(attr.sessions[2]) || seconds >= SessionStart(attr.sessions[0]));
}

BaseAttr::Sessions DaySessions(const BaseAttr& attr)
{
    return HasNight(attr) ? BaseAttr::Sessions{attr.sessions[2], attr.sessions[3], -1, -1} : attr.sessions;
}

int CalendarDate(const BaseAttr& attr, int tradingDate, int seconds)
{
    if (!IsInNight(attr, seconds))
        return tradingDate;
    // For a Monday, 20:00 falls on Friday, and 02:00 on Saturday.
    const int evening = PreviousTradingDay(tradingDate);
    return seconds >= SessionStart(attr.sessions[0]) ? evening : AddDays(evening, 1);
}

bool KeepsLastDay(const BaseAttr& attr)
{
    constexpr int venues[] = {Exchange::Rates, Exchange::HongKong, Exchange::Shanghai, Exchange::Shenzhen};
    return std::ranges::count(venues, attr.exchange) > 0;
}

char ScheduledState(const BaseAttr& attr, int seconds)
{
    const bool hasAuctions = attr.type == SymbolType::Stock;
    const BaseAttr::Sessions sessions = DaySessions(attr);
    // The latest session has the largest number, so its end is the day's close.
    if (attr.exchange == Exchange::UnitedStates || seconds >= SessionEnd(std::ranges::max(sessions)))
        return TradingState::Closed;
    if (seconds < SessionStart(sessions[0]))
        return hasAuctions ? TradingState::OpeningAuction : TradingState::BeforeOpen;
    return hasAuctions && seconds >= CLOSING_AUCTION ? TradingState::ClosingAuction : TradingState::Open;
}

double BusynessAt(int seconds)
{
    if (seconds < STOCKS_OPEN || seconds >= STOCKS_CLOSE)
        return 1;
    const double part = static_cast<double>(seconds - STOCKS_OPEN) / (STOCKS_CLOSE - STOCKS_OPEN);
    // About 3.0 at the open, 0.7 at noon and 1.5 at the close.
    return 0.62 + 2.4 * std::exp(-9 * part) + 0.9 * std::exp(-8 * (1 - part));
}
