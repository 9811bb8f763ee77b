// Dates are written yyyymmdd and times of day hhmmss, both as they are in Taiwan, wherever the program runs.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <compare>

constexpr int SECONDS_PER_DAY = 24 * 3600;

// clang-format off
constexpr int MakeDate(int year, int month, int day) { return year * 10000 + month * 100 + day; }
constexpr int YearOf(int date) { return date / 10000; }
constexpr int MonthOf(int date) { return date / 100 % 100; }
constexpr int DayOf(int date) { return date % 100; }

// Hms turns a time of day, written hhmmss, into seconds since midnight. ToHhmmss does the reverse.
constexpr int Hms(int time) { return time / 10000 * 3600 + time / 100 % 100 * 60 + time % 100; }
constexpr int ToHhmmss(int seconds) { return seconds / 3600 * 10000 + seconds / 60 % 60 * 100 + seconds % 60; }
// clang-format on

bool IsValidDate(int date);
int DaysInMonth(int year, int month);

// DayNumberOf returns how many days `date` is after 1970-01-01. DateOfDayNumber does the reverse.
int DayNumberOf(int date);
int DateOfDayNumber(int dayNumber);

int AddDays(int date, int days);
int AddMonths(int date, int months);  // if the resulting month is too short for the day, returns its last day
int WeekdayOf(int date);              // 0 Sunday ... 6 Saturday

// A moment, to the second.
class CTime {
public:
    constexpr CTime() = default;
    constexpr explicit CTime(std::int64_t secondsSince1970)
        : m_seconds(secondsSince1970)
    {
    }
    CTime(int date, int hhmmss);

    // The machine's clock. The time of the market comes from the server.
    static CTime GetCurrentTime();

    std::int64_t GetTime() const { return m_seconds; }
    int GetDate() const;
    int GetSecondsOfDay() const;
    int GetHhmmss() const { return ToHhmmss(GetSecondsOfDay()); }

    // `pattern` has the placeholders of strftime.
    CString Format(cstr pattern) const;

    auto operator<=>(const CTime&) const = default;
    CTime operator+(std::int64_t seconds) const { return CTime(m_seconds + seconds); }
    std::int64_t operator-(CTime earlier) const { return m_seconds - earlier.m_seconds; }

private:
    std::int64_t m_seconds = 0;
};

// Milliseconds of a steady clock. Wraps after 49 days: use differences only.
DWORD GetTickCount();
