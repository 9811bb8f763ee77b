#pragma once

// The exchange's calendar: weekdays, less the holidays with a fixed date. Dates are yyyymmdd.

bool IsTradingDay(int date);
int NextTradingDay(int date);
int PreviousTradingDay(int date);
int LatestTradingDay(int date);  // `date` itself when it is a trading day, else the one before

// The Wednesday of a month's `week`, which counts from 1; the fifth may lie in the next month.
int WednesdayOf(int year, int month, int week);

// The last trading day of a month's futures and options: its third Wednesday.
int ExpiryDate(int year, int month);
