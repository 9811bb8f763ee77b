#pragma once

#include "platform/core/String.h"

#include <optional>

// LogLine: a line of a log file: "source time level message".
struct LogLine {
    enum Level : int { Unknown = -1, Error, Warning, Info, Debug };

    // Splits a line of a log file. Returns nothing if it has fewer than three words.
    static std::optional<LogLine> Read(std::string_view text);

    CString source, time, level, message;
    int levelIndex = Unknown;
};

// LogFilter: which lines of the log the user wants to see.
struct LogFilter {
    bool Takes(const LogLine& line) const;

    CString source;  // the source whose lines are shown; empty: any source
    int mostDetailed = LogLine::Info;
};
