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

    void Check(std::string_view step, Limit limit) const;  // the time since the start
    void Lap(std::string_view step, Limit limit);          // Check, and starts again

private:
    cstr m_symbolID;
    const char* m_window;
    std::chrono::steady_clock::time_point m_start = std::chrono::steady_clock::now();
};
