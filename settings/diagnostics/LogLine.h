#pragma once

#include "platform/core/String.h"

#include <optional>

// LogLine: a line of a log file: "source time level message".
struct LogLine {
    enum Level : int { Unknown = -1, Error, Warning, Info, Debug };

    static std::optional<LogLine> Read(std::string_view text);  // nothing with fewer than three words

    CString source, time, level, message;
    int levelIndex = Unknown;
};

// LogFilter: the lines that the user wants to see.
struct LogFilter {
    bool Takes(const LogLine& line) const;

    CString source;  // empty: any
    int mostDetailed = LogLine::Info;
};
