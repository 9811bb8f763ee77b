#pragma once

#include "platform/core/Files.h"

#include <chrono>

// Each level is a bit. A line is written when its bit is set in the `levels` given to VELLogInit.
enum class LogLevel { Error = 8, Result = 32, Info = 64, Detail = 128, Timing = 256 };

// Starts the log in `folder`. Lines written before VELLogInit and after VELLogFini are dropped.
void VELLogInit(const Path& folder, int levels);
void VELLogFini();
Path VELLogFolder();  // empty before VELLogInit

// Hides secrets: "Password=abc&x=1" becomes "Password=****&x=1". Only a safety net: do not log secrets at all.
CString MaskSecrets(std::string_view text);

// CVELLog: a channel of the log. Channels of the same name write to the same file.
class CVELLog {
public:
    static constexpr std::size_t MAX_LINE_BYTES = 2048;

    constexpr explicit CVELLog(const char* name)
        : m_name(name)
    {
    }

    template <class... Args>
    void Error(fmt::format_string<Args...> pattern, Args&&... args) const
    {
        Write(LogLevel::Error, fmt::format(pattern, std::forward<Args>(args)...));
    }

    template <class... Args>
    void Info(fmt::format_string<Args...> pattern, Args&&... args) const
    {
        Write(LogLevel::Info, fmt::format(pattern, std::forward<Args>(args)...));
    }

    void Write(LogLevel level, std::string_view text) const;
    // Logs `text`, then `content`, such as a server's answer, in as many lines as it needs.
    void Content(LogLevel level, std::string_view content, std::string_view text) const;

private:
    const char* m_name;
};

constexpr CVELLog MainLog()
{
    return CVELLog("VEL");
}

constexpr CVELLog TradeLog()
{
    return CVELLog("TS");
}

// Logs how much time has passed between its construction and its destruction.
class CTickMeter {
public:
    explicit CTickMeter(const char* label, CVELLog log = MainLog())
        : m_label(label)
        , m_log(log)
    {
    }
    CTickMeter(const CTickMeter&) = delete;
    ~CTickMeter();

private:
    const char* m_label;
    CVELLog m_log;
    std::chrono::steady_clock::time_point m_start = std::chrono::steady_clock::now();
};

// Writes to the trade log when an action starts and ends, and how long it took.
class CVelLogMgr {
public:
    void WriteProcStart(std::string_view text);
    void WriteProcEnd(std::string_view text) const;

private:
    CVELLog m_log = TradeLog();
    std::chrono::steady_clock::time_point m_start = std::chrono::steady_clock::now();
};
