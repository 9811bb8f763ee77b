#include "settings/diagnostics/LogPackage.h"

#include "app/settings/Config.h"
#include "platform/core/Gzip.h"

namespace {

using namespace std::chrono_literals;

constexpr auto AGE_LIMIT = 72h;
constexpr std::size_t MOST_BYTES = 32 << 20;  // packed, a mail still takes it

// The broker's answers tell what the user holds, which is nothing for a mail.
bool IsForSupport(const std::filesystem::directory_entry& log)
{
    std::error_code ignored;
    return log.is_regular_file(ignored) && !log.path().filename().string().starts_with("TS")
           && log.last_write_time(ignored) > std::filesystem::file_time_type::clock::now() - AGE_LIMIT;
}

}  // namespace

Result<> PackLogs(const Path& file)
{
    std::vector<std::filesystem::directory_entry> logs;
    std::error_code ignored;
    for (const auto& entry : std::filesystem::directory_iterator(GetConfig().GetLogFolder(), ignored)) {
        if (IsForSupport(entry))
            logs.push_back(entry);
    }
    std::ranges::sort(logs);
    std::string text;
    for (const auto& log : logs) {
        const std::string content = ReadFile(log.path()).value_or("");
        text += fmt::format("===== {} =====\n", log.path().filename().string());
        text += content.substr(content.size() - std::min(content.size(), MOST_BYTES / logs.size()));
        text += '\n';
    }
    return WriteFileAtomically(file, Gzip(text));
}
