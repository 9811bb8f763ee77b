/*
 * Writes each channel's lines to its own file per day, with secrets masked and the length limited.
 * All lines pass through CVELLog::Write, which checks the level, opens the channel's file on first
 * use and logs inside AllChannels().With. VELLogInit and VELLogFini replace the whole shared
 * state, including the open channels; while its levels are 0, nothing is written.
 */
#include "modules/log/Log.h"

#include "platform/core/Guarded.h"

#include <map>
#include <spdlog/logger.h>
#include <spdlog/sinks/daily_file_sink.h>
#include <sys/stat.h>

namespace {

struct DayFileName {
    static spdlog::filename_t calc_filename(const spdlog::filename_t& stem, const std::tm& day)
    {
        // tm_year counts from 1900 and tm_mon from 0, so 125 and 0 become 2025 and 01.
        return fmt::format("{}{:04}{:02}{:02}.log", stem, day.tm_year + 1900, day.tm_mon + 1, day.tm_mday);
    }
};

struct Channels {
    Path folder;
    int levels = 0;
    std::map<std::string, std::unique_ptr<spdlog::logger>> open;  // each log file's writer; null: it cannot be written
};

Guarded<Channels>& AllChannels()
{
    // Never deleted, because static objects may still log while they are destroyed
    static auto* const channels = new Guarded<Channels>;
    return *channels;
}

std::unique_ptr<spdlog::logger> OpenChannel(const Path& folder, const char* name)
{
    spdlog::file_event_handlers events;
    // Runs after every opening, also when a new day starts a new file, and leaves access to the
    // file's owner alone.
    events.after_open = [](const auto&, std::FILE* file) { fchmod(fileno(file), S_IRUSR | S_IWUSR); };
    try {
        using Sink = spdlog::sinks::daily_file_sink<spdlog::details::null_mutex, DayFileName>;
        // Starts a new file at midnight, appends to an existing one and deletes no old files. The
        // sink has no lock of its own because of null_mutex, so it may be used only inside
        // AllChannels().With.
        auto channel =
            std::make_unique<spdlog::logger>(name, std::make_shared<Sink>(folder / name, 0, 0, false, 0, events));
        channel->set_pattern("%n %H:%M:%S.%e %l %v");
        // Lets everything through, because Write has already filtered by level; spdlog's default
        // would drop the debug lines.
        channel->set_level(spdlog::level::debug);
        channel->flush_on(spdlog::level::debug);  // writes each line at once: the last lines before a crash matter most
        return channel;
    } catch (const spdlog::spdlog_ex&) {
        return nullptr;
    }
}

// Chooses only the word shown in the line: Result and Info give info, Detail and Timing give
// debug.
spdlog::level::level_enum WordOf(LogLevel level)
{
    if (level == LogLevel::Error)
        return spdlog::level::err;
    return level <= LogLevel::Info ? spdlog::level::info : spdlog::level::debug;
}

// Bytes of `text` that fit into a line, in whole characters.
std::size_t FittingLength(std::string_view text)
{
    constexpr std::size_t roomForHead = 40, longestCharacter = 4;
    constexpr std::size_t room = CVELLog::MAX_LINE_BYTES - roomForHead;
    if (text.size() <= room)
        return text.size();
    // text[length] is the first byte left out. While it is a UTF-8 continuation byte, the cut
    // moves back: a three-byte character starting at 2007 is cut off whole, at 2007. The result
    // never falls below 2004, so the loop in Content advances even on invalid text.
    std::size_t length = room;
    while (length > room - longestCharacter && (text[length] & 0xC0) == 0x80)
        --length;
    return length;
}

CString AsOneLine(std::string_view text)
{
    CString line = MaskSecrets(text);
    std::ranges::replace_if(
        line, [](char letter) { return letter == '\n' || letter == '\r'; }, ' ');
    // Cut only after masking, which can lengthen the text: a one-letter secret becomes four
    // asterisks.
    line.resize(FittingLength(line));
    return line;
}

bool EndsWithSecretName(std::string_view text)
{
    // Strips what may stand between a name and its sign, as in "token" : with quotes. Only the
    // ending is compared, so access_token counts too.
    text = text.substr(0, text.find_last_not_of("\"' ") + 1);
    constexpr std::string_view names[] = {"password", "passwd", "pwd", "token", "key", "cookie", "secret"};
    return std::ranges::any_of(names, [&](std::string_view name) { return EndsWithNoCase(text, name); });
}

}  // namespace

void VELLogInit(const Path& folder, int levels)
{
    // If the folder cannot be made, the levels become 0 and every line is dropped.
    AllChannels().Exchange({folder, MakeFolders(folder) ? levels : 0});
}

void VELLogFini()
{
    AllChannels().Exchange({});
}

Path VELLogFolder()
{
    return AllChannels().With([](const Channels& channels) { return channels.folder; });
}

CString MaskSecrets(std::string_view text)
{
    CString masked;
    // Each pass copies the text up to the next value and, after a secret name, replaces that
    // value. In "token": "a b" the sign is at 7 and the value at 10; the opening quote was copied
    // last, so the value runs to the closing quote, spaces included. Without a closing quote, all
    // the rest is hidden.
    while (!text.empty()) {
        const std::size_t sign = std::min(text.find_first_of("=:"), text.size());
        // A double colon, as in Key::Find, joins names and does not introduce a value.
        const bool isScope = text.substr(sign).starts_with("::");
        const std::size_t value = std::min(text.find_first_not_of("=:\"' ", sign), text.size());
        const bool isSecret = value < text.size() && !isScope && EndsWithSecretName(text.substr(0, sign));
        masked += text.substr(0, value);
        text.remove_prefix(value);
        if (isSecret) {
            const bool isQuoted = masked.back() == '"' || masked.back() == '\'';
            const std::size_t end = isQuoted ? text.find(masked.back()) : text.find_first_of("& \r\n");
            text.remove_prefix(std::min(end, text.size()));
            masked += "****";
        }
    }
    return masked;
}

void CVELLog::Write(LogLevel level, std::string_view text) const
{
    AllChannels().With([&](Channels& channels) {
        // Levels of 72 (8 + 64) pass Error and Info but not Detail. Returning here also avoids
        // creating a file for a channel that writes nothing.
        if (!(channels.levels & static_cast<int>(level)))
            return;
        // The entry stays even if opening fails, so later lines do not try again until the log is
        // restarted.
        auto [channel, isNew] = channels.open.try_emplace(m_name);
        if (isNew)
            channel->second = OpenChannel(channels.folder, m_name);
        if (channel->second)
            channel->second->log(WordOf(level), spdlog::string_view_t(AsOneLine(text)));
    });
}

void CVELLog::Content(LogLevel level, std::string_view content, std::string_view text) const
{
    Write(level, text);
    // Must come before the text is cut into lines, which could separate a secret from its name
    const CString masked = MaskSecrets(content);
    // 5000 ASCII bytes become lines of 2008, 2008 and 984 bytes.
    for (std::string_view rest = masked; !rest.empty(); rest.remove_prefix(FittingLength(rest)))
        Write(level, rest.substr(0, FittingLength(rest)));
}

CTickMeter::~CTickMeter()
{
    // The steady clock is not affected when the system time is changed.
    const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - m_start;
    m_log.Info("{} took {:.1f} ms", m_label, took.count());
}

void CVelLogMgr::WriteProcStart(std::string_view text)
{
    m_start = std::chrono::steady_clock::now();
    m_log.Info("{} start", text);
}

void CVelLogMgr::WriteProcEnd(std::string_view text) const
{
    // Without a preceding WriteProcStart, the time counts from the object's construction.
    const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - m_start;
    m_log.Info("{} end, {:.0f} ms", text, took.count());
}
