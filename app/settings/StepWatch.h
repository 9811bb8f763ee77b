#pragma once

#include "platform/core/String.h"

#include <chrono>

// Writes the slow steps of a chart window to the log, while "LogPerformance" is on in vel.ini.
class CStepWatch {
public:
    using Limit = std::chrono::milliseconds;
    static constexpr Limit PLACING{2}, CALCULATING{5}, PAINTING{10};

    explicit CStepWatch(cstr symbolID, const char* window = "TAChartWnd")
        : m_symbolID(symbolID)
        , m_window(window)
    {
    }

    void Check(std::string_view step, Limit limit) const;  // logs the step if it took longer than `limit`
    void Lap(std::string_view step, Limit limit);          // calls Check, and restarts the clock for the next step

private:
    cstr m_symbolID;
    const char* m_window;
    std::chrono::steady_clock::time_point m_start = std::chrono::steady_clock::now();
};
