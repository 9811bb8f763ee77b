/*
 * Converts yyyymmdd dates to day numbers and back through std::chrono, and builds CTime on top of
 * them. A CTime holds UTC seconds; the Taiwan offset is added when a date or time of day is read
 * and subtracted when one is put in. Date arithmetic expects valid dates, which IsValidDate can
 * check beforehand.
 */
#include "platform/core/Calendar.h"

#include <algorithm>
#include <chrono>
#include <ctime>

namespace chrono = std::chrono;

namespace {

constexpr int TAIWAN_OFFSET_SECS = 8 * 3600;

chrono::year_month_day ToCivil(int date)
{
    return chrono::year(YearOf(date)) / MonthOf(date) / DayOf(date);
}

}  // namespace

bool IsValidDate(int date)
{
    return date > 0 && YearOf(date) <= 9999 && ToCivil(date).ok();
}

int DaysInMonth(int year, int month)
{
    return static_cast<unsigned>((chrono::year(year) / month / chrono::last).day());
}

int DayNumberOf(int date)
{
    return static_cast<int>(chrono::sys_days(ToCivil(date)).time_since_epoch().count());
}

int DateOfDayNumber(int dayNumber)
{
    const chrono::year_month_day civil{chrono::sys_days(chrono::days(dayNumber))};
    return MakeDate(static_cast<int>(civil.year()), static_cast<unsigned>(civil.month()),
                    static_cast<unsigned>(civil.day()));
}

int AddDays(int date, int days)
{
    return DateOfDayNumber(DayNumberOf(date) + days);
}

int AddMonths(int date, int months)
{
    // Counts months from year 0 with January as 0. For 20240331 and -13 the total is 24277: year
    // 2023, remainder 1, so February, and day 31 is cut to 28.
    const int total = YearOf(date) * 12 + MonthOf(date) - 1 + months;
    const int year = total / 12;
    const int month = total % 12 + 1;
    return MakeDate(year, month, std::min(DayOf(date), DaysInMonth(year, month)));
}

int WeekdayOf(int date)
{
    return static_cast<int>(chrono::weekday(chrono::sys_days(ToCivil(date))).c_encoding());
}

// The product is taken in 64 bits, since seconds exceed an int for dates after early 2038.
CTime::CTime(int date, int hhmmss)
    : m_seconds(std::int64_t{DayNumberOf(date)} * SECONDS_PER_DAY + Hms(hhmmss) - TAIWAN_OFFSET_SECS)
{
}

CTime CTime::GetCurrentTime()
{
    return CTime(std::time(nullptr));
}

int CTime::GetDate() const
{
    // Without the seconds of the day the division is exact, also for moments before 1970.
    return DateOfDayNumber(static_cast<int>((m_seconds + TAIWAN_OFFSET_SECS - GetSecondsOfDay()) / SECONDS_PER_DAY));
}

int CTime::GetSecondsOfDay() const
{
    // The second remainder lifts negative values: -1 becomes 86399.
    return static_cast<int>(((m_seconds + TAIWAN_OFFSET_SECS) % SECONDS_PER_DAY + SECONDS_PER_DAY) % SECONDS_PER_DAY);
}

CString CTime::Format(cstr pattern) const
{
    const std::time_t shifted = m_seconds + TAIWAN_OFFSET_SECS;
    std::tm parts{};
    gmtime_r(&shifted, &parts);
    char text[256];
    // strftime returns 0 when the result doesn't fit the buffer, and the text is then empty.
    return CString(text, std::strftime(text, sizeof text, pattern.c_str(), &parts));
}

DWORD GetTickCount()
{
    const auto now = chrono::steady_clock::now().time_since_epoch();
    return static_cast<DWORD>(chrono::duration_cast<chrono::milliseconds>(now).count());
}
