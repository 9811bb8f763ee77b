#pragma once

#include "platform/core/Calendar.h"

#include <atomic>

// CClock: the time of the embedded services. The market moves it; any thread may read it.
class CClock {
public:
    CTime Now() const { return m_now; }
    void Set(CTime now) { m_now = now; }

    // From this call on, a tester can no longer set the clock back.
    void ForbidRewind() { m_mayRewind = false; }
    bool MayRewind() const { return m_mayRewind; }

private:
    std::atomic<CTime> m_now;
    std::atomic<bool> m_mayRewind = true;
};

// Reads a moment that is written "yyyymmdd-hhmmss", in the years 2000 to 2099.
std::optional<CTime> ParseMoment(std::string_view text);
CString FormatMoment(CTime moment);
