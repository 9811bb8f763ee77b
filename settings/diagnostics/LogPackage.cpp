#include "settings/diagnostics/LogPackage.h"

#include "app/settings/Config.h"
#include "platform/core/Gzip.h"

#include <fstream>

namespace {

using namespace std::chrono_literals;

constexpr auto AGE_LIMIT = 72h;
constexpr std::size_t MOST_BYTES = 32 << 20;  // how much of the logs is packed: compressed, this still fits into a mail

// True for the main log and the crash reports. All others tell who the user is, what he orders and what he holds, which
// must not go into a mail.
bool IsForSupport(const std::filesystem::directory_entry& log)
{
    const CString name = log.path().filename().string(), start = "vel";
    std::error_code ignored;
    return log.is_regular_file(ignored) && StartsWithNoCase(name, start)
           && std::isdigit(static_cast<unsigned char>(name[start.size()]))
           && log.last_write_time(ignored) > std::filesystem::file_time_type::clock::now() - AGE_LIMIT;
}

std::string EndOf(const Path& file, std::size_t mostBytes)
{
    std::ifstream stream(file, std::ios::binary | std::ios::ate);
    const std::size_t size = stream ? static_cast<std::size_t>(stream.tellg()) : 0;
    std::string bytes(std::min(size, mostBytes), '\0');
    stream.seekg(static_cast<std::streamoff>(size - bytes.size()));
    stream.read(bytes.data(), std::ssize(bytes));
    bytes.resize(stream.gcount());
    return bytes;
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
        text += fmt::format("===== {} =====\n", log.path().filename().string());
        text += EndOf(log.path(), MOST_BYTES / logs.size()) + '\n';
    }
    return WriteFileAtomically(file, Gzip(text));
}
