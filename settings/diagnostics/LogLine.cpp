/*
 * Splits log lines into three words and a message, and decides by source and level which of them
 * pass the filter.
 */
#include "settings/diagnostics/LogLine.h"

std::optional<LogLine> LogLine::Read(std::string_view text)
{
    constexpr std::string_view blanks = " \t\r\n";
    LogLine line;
    for (CString* word : {&line.source, &line.time, &line.level}) {
        // With nothing left to find, the search returns npos; min limits it to the text's length,
        // so that remove_prefix stays within bounds.
        text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
        const std::size_t end = std::min(text.find_first_of(blanks), text.size());
        *word = std::string(text.substr(0, end));
        text.remove_prefix(end);
    }
    if (line.level.empty())
        return std::nullopt;
    line.message = Trimmed(CString(std::string(text)));
    constexpr const char* words[] = {"error", "warn", "info", "debug"};
    for (int index = 0; index < static_cast<int>(std::size(words)); ++index) {
        // An unmatched word leaves the index at -1, below every level, so Takes never drops the
        // line for its level.
        if (EqualsNoCase(line.level, words[index]))
            line.levelIndex = index;
    }
    return line;
}

bool LogFilter::Takes(const LogLine& line) const
{
    return (source.empty() || EqualsNoCase(source, line.source)) && line.levelIndex <= mostDetailed;
}
