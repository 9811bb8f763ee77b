/*
 * Converts moments between CTime and text; text of another length, or with an impossible date or
 * time, gives no value.
 */
#include "simulator/clock/Clock.h"

std::optional<CTime> ParseMoment(std::string_view text)
{
    if (text.size() != std::string_view("yyyymmdd-hhmmss").size() || text[8] != '-')
        return std::nullopt;
    const int date = ParseNumber<int>(text.substr(0, 8)).value_or(0);
    // Midnight is a valid 0, so a time that cannot be read becomes -1 instead.
    const int time = ParseNumber<int>(text.substr(9)).value_or(-1);
    // The way to seconds and back exposes minutes or seconds above 59: 126000 comes back as 130000
    // and is refused.
    const bool isTime = time >= 0 && Hms(time) < SECONDS_PER_DAY && ToHhmmss(Hms(time)) == time;
    if (!isTime || YearOf(date) / 100 != 20 || !IsValidDate(date))
        return std::nullopt;
    return CTime(date, time);
}

CString FormatMoment(CTime moment)
{
    return fmt::format("{}-{:06}", moment.GetDate(), moment.GetHhmmss());
}
