/*
 * Starts other programs and hands addresses and documents to the desktop. Addresses pass MayOpen
 * and then OpenInBrowser, which tell the function set by OnUnopenedAddress when there is no server
 * or no program; documents go straight to OpenOnDesktop, and their failure shows only in the
 * result. StartProgram leaves a program running by itself, while RunProgram waits for its end.
 */
#include "platform/system/Launch.h"

#include "platform/core/PassingFiles.h"
#include "platform/core/ScopeExit.h"
#include "platform/drawing/internal/QtBridge.h"

#include <QDesktopServices>
#include <QFileInfo>
#include <QProcess>
#include <QTemporaryFile>
#include <QTimer>
#include <QUrl>
#include <QUrlQuery>
#include <algorithm>
#include <sys/mman.h>
#include <unistd.h>

namespace {

std::function<void(Unopened)> s_tellUnopened;
int s_handedToDesktop = 0;

bool OpenOnDesktop(const QUrl& url)
{
    EnsureQtApplication();
    // Counts attempts, also those that fail or are held back because the program runs offscreen.
    ++s_handedToDesktop;
    return !IsOffscreen() && QDesktopServices::openUrl(url);
}

bool OpenInBrowser(const QUrl& url)
{
    const bool isOpened = OpenOnDesktop(url);
    if (!isOpened && !IsOffscreen() && s_tellUnopened)
        s_tellUnopened(Unopened::NoProgram);
    return isOpened;
}

bool MayOpen(cstr url)
{
    // port() is -1 for an address that names no port, so only an explicit port 0 means that there
    // is no server.
    const bool hasServer = QUrl(ToQt(url)).port() != 0;
    if (!hasServer && s_tellUnopened)
        s_tellUnopened(Unopened::NoServer);
    return hasServer && IsExternalUrl(url);
}

}  // namespace

bool StartProgram(const Path& program, const std::vector<CString>& arguments, std::string_view input)
{
    QProcess process;
    process.setProgram(ToQt(program.string()));
    process.setArguments(ToQt(arguments));
    if (input.empty())
        return process.startDetached();

    // A file in memory, without a name that others could open.
    const int file = memfd_create("input", MFD_CLOEXEC);
    const ScopeExit closing([&] { close(file); });
    // Also catches a failed memfd_create, since writing to -1 fails. A program is not started with
    // half its input.
    if (write(file, input.data(), input.size()) != std::ssize(input))
        return false;
    // Opening this path reads from the beginning, though the write left `file` at its end. `file`
    // must stay open until startDetached has returned.
    process.setStandardInputFile(QString("/proc/self/fd/%1").arg(file));
    return process.startDetached();
}

std::optional<int> RunProgram(const Path& program, const std::vector<CString>& arguments, std::stop_token stop,
                              std::string_view input)
{
    constexpr int pollMs = 50;
    QProcess process;
    process.setProcessChannelMode(QProcess::ForwardedChannels);
    process.start(ToQt(program.string()), ToQt(arguments));
    if (!process.waitForStarted())
        return std::nullopt;
    process.write(input.data(), std::ssize(input));
    // Gives the program the end of its input; one that reads up to there would otherwise never
    // finish.
    process.closeWriteChannel();
    while (process.state() != QProcess::NotRunning) {
        if (stop.stop_requested())
            process.kill();
        // The short wait lets a stop be noticed within about 50 ms. It also passes on input that
        // is still unwritten.
        process.waitForFinished(pollMs);
    }
    // A program that was killed, by a stop too, or that crashed has no exit code and gives
    // nullopt, as does one that didn't start.
    return process.exitStatus() == QProcess::NormalExit ? std::optional(process.exitCode()) : std::nullopt;
}

bool IsExternalUrl(cstr url)
{
    const QUrl parsed(ToQt(url));
    const bool isWeb = (parsed.scheme() == "http" || parsed.scheme() == "https") && !parsed.host().isEmpty();
    // Only these fields are allowed in a mail address: some mail programs would attach any file that the address names.
    const bool isMail =
        parsed.scheme() == "mailto" && std::ranges::all_of(QUrlQuery(parsed).queryItems(), [](const auto& item) {
            // A single other field, such as "attach", refuses the whole address. An address
            // without fields passes.
            return QStringList{"to", "cc", "bcc", "subject", "body"}.contains(item.first, Qt::CaseInsensitive);
        });
    return parsed.isValid() && (isWeb || isMail);
}

bool OpenDefaultBrowser(cstr url)
{
    return MayOpen(url) && OpenInBrowser(QUrl(ToQt(url)));
}

bool OpenSecretAddress(cstr url)
{
    using namespace std::chrono_literals;
    constexpr auto longestBrowserStart = 60s;
    if (!MayOpen(url))
        return false;
    EnsureQtApplication();
    static QObject pages;  // owns the temporary files, and deletes them when the program ends
    auto* const page =
        // Created with mode 0600: only the user can read the file.
        new QTemporaryFile(ToQt((DataFolder() / PASSING_FILE_START).string()) + "XXXXXX.html", &pages);
    // Set before the page is opened, so that it is also removed when a later step fails. Deleting
    // the object deletes its file.
    QTimer::singleShot(longestBrowserStart, page, &QObject::deleteLater);
    // The desktop is handed only the path of a page, which sends the browser on to the address.
    // Escaping keeps a quote in the address from ending the attribute.
    const QString text = R"(<!doctype html><meta name="referrer" content="no-referrer">)"
                         R"(<meta http-equiv="refresh" content="0;url=%1">)";
    // The order matters: the file has no name before open(), and without flush() the browser could
    // find an empty page.
    return page->open() && page->write(text.arg(ToQt(url).toHtmlEscaped()).toUtf8()) > 0 && page->flush()
           && OpenInBrowser(QUrl::fromLocalFile(page->fileName()));
}

int CountHandedToDesktop()
{
    return s_handedToDesktop;
}

void OnUnopenedAddress(std::function<void(Unopened)> tell)
{
    s_tellUnopened = std::move(tell);
}

bool OpenDocument(const Path& file)
{
    const QFileInfo info(ToQt(file.string()));
    // The desktop might run an executable or a .desktop file instead of showing it, so both are
    // refused. Folders are let through separately, as isFile() is false for them.
    const bool isPlainFile = info.isFile() && !info.isExecutable() && info.suffix() != "desktop";
    return (info.isDir() || isPlainFile) && OpenOnDesktop(QUrl::fromLocalFile(info.absoluteFilePath()));
}
