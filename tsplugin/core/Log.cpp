/*
 * Masks secrets in trade texts and writes them to rotating log files. Write cuts a line, masks it,
 * converts it from Big5 and blanks out control characters before spdlog gets it. The masking works
 * on plain text instead of a parsed form: it looks at the name before each "=", and then for the
 * signature elements of a batch. A channel whose file can't be opened has no logger and drops its
 * lines.
 */
#include "tsplugin/core/Log.h"

#include "platform/core/Encoding.h"
#include "protocol/envelope/Texts.h"
#include "tsplugin/resources/Resources.h"

#include <spdlog/logger.h>
#include <spdlog/sinks/rotating_file_sink.h>
#include <sys/stat.h>

namespace Ts {
namespace {

constexpr std::size_t mostLineBytes = 32 << 10, mostFileBytes = 8 << 20, olderFiles = 3;
constexpr std::string_view mask = "****";
constexpr std::string_view secretFields[] = {"u3",  "u4",  "u7",  "s0",  "s1",  "t1", "ca0",
                                             "ca1", "ca2", "ca3", "ca5", "ca6", "ca7"};

bool EndsWithSecretField(std::string_view text)
{
    // Just the end of the text is compared, so a longer name such as "xu3" counts as secret, too.
    return std::ranges::any_of(secretFields, [&](std::string_view name) { return text.ends_with(name); });
}

// Masks the signatures of a batch, which are in its elements CA0 to CA7.
void MaskSignatures(CString& text)
{
    // If "</Data>" is missing, as in a line that was cut, everything up to the end is replaced.
    for (std::size_t start = text.find("<CA0>"); start != text.npos; start = text.find("<CA0>", start))
        text.replace(start, text.find("</Data>", start) - start, mask);
}

}  // namespace

CString MaskTradeText(std::string_view text)
{
    CString masked;
    for (std::size_t sign = text.find('='); sign != text.npos; sign = text.find('=')) {
        const bool isSecret = EndsWithSecretField(text.substr(0, sign));
        masked += text.substr(0, sign + 1);
        text.remove_prefix(sign + 1);
        if (isSecret) {
            masked += mask;
            // A value ends at "&", "]" or "<". If there is none, find_first_of gives npos, and
            // std::min limits that to the rest of the text.
            text.remove_prefix(std::min(text.find_first_of("&]<"), text.size()));
        }
    }
    masked += text;
    MaskSignatures(masked);
    return masked;
}

CString FormForLog(std::string_view form)
{
    // Secrets are masked before decoding, too, since a decoded secret may contain the character that ends a field.
    return MaskTradeText(UrlDecode(MaskTradeText(form)));
}

CLogChannel::CLogChannel(const Path& folder, std::string_view name)
{
    const Path file = folder / fmt::format("{}-{}.log", name, LoadText(Text::BrokerCode));
    if (!MakeFolders(folder))
        return;
    spdlog::file_event_handlers events;
    // Runs after each opening, so the files that rotation creates also become readable and
    // writable for their owner alone.
    events.after_open = [](const auto&, std::FILE* opened) { fchmod(fileno(opened), S_IRUSR | S_IWUSR); };
    try {
        m_logger = std::make_shared<spdlog::logger>(
            "", std::make_shared<spdlog::sinks::rotating_file_sink_mt>(file, mostFileBytes, olderFiles, false, events));
        m_logger->set_pattern("%Y-%m-%d %H:%M:%S.%e %L %v");
        // Both levels that Write uses are at or above info, so each line is flushed at once.
        m_logger->flush_on(spdlog::level::info);
    } catch (const spdlog::spdlog_ex&) {
        m_logger.reset();
    }
}

void CLogChannel::Write(bool isFailure, std::string_view line) const
{
    if (!m_logger)
        return;
    // Cutting comes first, so that masking and conversion handle at most 32,768 bytes.
    CString text = FromBig5(MaskTradeText(line.substr(0, mostLineBytes)));
    // Line breaks become blanks as well, which keeps an entry on one line.
    std::ranges::replace_if(
        text, [](unsigned char byte) { return byte < ' '; }, ' ');
    m_logger->log(isFailure ? spdlog::level::err : spdlog::level::info, spdlog::string_view_t(text));
}

}  // namespace Ts
