#include "modules/utility/NetCheck.h"

#include <QDeadlineTimer>
#include <QProcess>
#include <algorithm>

using namespace std::chrono_literals;

namespace {

constexpr UINT IDS_ENTER_TARGET = 37179;   // 請輸入目標位址
constexpr UINT IDS_CHECK_NOT_RUN = 46710;  // 無法執行系統的網路檢查工具。

constexpr auto TIME_LIMIT = 90s;
constexpr int STOP_POLL_MS = 50;

// Checks what the user has typed. A text that begins with "-" would be taken for an option of the tool.
bool IsHostOrAddress(cstr target)
{
    constexpr std::size_t longestName = 253;
    const auto isAllowed = [](unsigned char letter) {
        return (letter < 0x80 && std::isalnum(letter)) || letter == '.' || letter == '-' || letter == ':';
    };
    return !target.empty() && target.size() <= longestName && target.front() != '-'
           && std::ranges::all_of(target, isAllowed);
}

Result<CString> RunTool(const char* tool, QStringList options, cstr target, const std::stop_token& stop)
{
    if (!IsHostOrAddress(target))
        return Error{IDS_ENTER_TARGET, {}};
    QProcess process;
    process.setProcessChannelMode(QProcess::MergedChannels);
    process.start(tool, options << QString::fromStdString(target), QIODevice::ReadOnly);
    if (!process.waitForStarted())
        return Error{IDS_CHECK_NOT_RUN, tool};

    const QDeadlineTimer deadline(TIME_LIMIT);
    while (process.state() != QProcess::NotRunning) {
        if (stop.stop_requested() || deadline.hasExpired())
            process.kill();
        process.waitForFinished(STOP_POLL_MS);
    }
    if (stop.stop_requested())
        return Error{0, "abandoned"};
    return CString(QString::fromLocal8Bit(process.readAll()).toStdString());
}

}  // namespace

Result<CString> CVelcUtil::GetSysPingResult(cstr target, std::stop_token stop)
{
    return RunTool("ping", {"-c", "4", "-W", "2"}, target, stop);  // sends four echoes; waits two seconds for each
}

Result<CString> CVelcUtil::GetSysTracertResult(cstr target, std::stop_token stop)
{
    return RunTool("traceroute", {"-n", "-w", "2"}, target, stop);  // no host names; waits two seconds for each answer
}
