#pragma once

#include "platform/core/Calendar.h"
#include "protocol/feed/Symbols.h"

// The course of a trading day, in seconds of the day. All times are multiples of five minutes.

constexpr int DAY_START = Hms(84500);
constexpr int STOCKS_OPEN = Hms(90000);
constexpr int CLOSING_AUCTION = Hms(132500);
constexpr int STOCKS_CLOSE = Hms(133000);
constexpr int FUTURES_CLOSE = Hms(134500);
constexpr int AFTER_HOURS_MATCH = Hms(143000);
constexpr int LAST_CLOSE = Hms(160000);  // closing time of rates and foreign markets

// The start of a session in seconds of the day. `session` is written HHMMhhmm.
constexpr int SessionStart(int session)
{
    return Hms(session / 10000 * 100);
}

constexpr int SessionEnd(int session)
{
    return Hms(session % 10000 * 100);
}

bool IsInSession(const BaseAttr::Sessions& sessions, int seconds);

// True for a contract with a night session, which runs from the evening before through midnight.
bool HasNight(const BaseAttr& attr);
bool IsInNight(const BaseAttr& attr, int seconds);

// The sessions of a contract without its night session.
BaseAttr::Sessions DaySessions(const BaseAttr& attr);

// The calendar date on which a moment of the trading day falls.
int CalendarDate(const BaseAttr& attr, int tradingDate, int seconds);

// True for foreign symbols that keep the quotes of their last day until their next session begins, such as those in New
// York.
bool KeepsLastDay(const BaseAttr& attr);

// The TradingState that the timetable gives for this second. Halts are left out.
char ScheduledState(const BaseAttr& attr, int seconds);

// How busy trading usually is at this time of day, 1 on average: much at the open, little at noon, more again towards
// the close.
double BusynessAt(int seconds);
