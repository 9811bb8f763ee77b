/*
 * Decides by weekday and fixed holidays whether the market trades on a date, and finds
 * neighbouring trading days by stepping one calendar day at a time.
 */
#include "simulator/clock/TradingDays.h"

#include "platform/core/Calendar.h"

#include <algorithm>

namespace {

constexpr int SUNDAY = 0;
constexpr int WEDNESDAY = 3;
constexpr int SATURDAY = 6;
constexpr int HOLIDAYS[] = {101, 228, 404, 501, 1010};  // month and day: 101 is January 1

}  // namespace

bool IsTradingDay(int date)
{
    const int weekday = WeekdayOf(date);
    return weekday != SUNDAY && weekday != SATURDAY && std::ranges::count(HOLIDAYS, date % 10000) == 0;
}

int NextTradingDay(int date)
{
    do
        date = AddDays(date, 1);
    while (!IsTradingDay(date));
    return date;
}

int PreviousTradingDay(int date)
{
    return LatestTradingDay(AddDays(date, -1));
}

int LatestTradingDay(int date)
{
    while (!IsTradingDay(date))
        date = AddDays(date, -1);
    return date;
}

int WednesdayOf(int year, int month, int week)
{
    const int first = MakeDate(year, month, 1);
    // The + 7 keeps the remainder from going negative: if the 1st is a Friday, (3 - 5 + 7) % 7 = 5
    // leads to the 6th, and week 3 to the 20th.
    return AddDays(first, (WEDNESDAY - WeekdayOf(first) + 7) % 7 + 7 * (week - 1));
}

int ExpiryDate(int year, int month)
{
    // A third Wednesday lies between the 15th and the 21st, where HOLIDAYS has no entry, so the
    // result is a trading day.
    return WednesdayOf(year, month, 3);
}
