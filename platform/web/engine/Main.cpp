// velWebEngine: a process of the client that runs web pages and draws them off the screen. A page can end this process
// or fill its memory, but not the client's.
#include "platform/web/engine/Client.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QSocketNotifier>
#include <csignal>
#include <sys/prctl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

void LimitHarm()
{
    // In a session of its own the process gets one share of the processor, however many workers its pages start. Other
    // pages' processes couldn't start beside them.
    setsid();
    constexpr int lowerPriority = 5;  // where the system gives no shares to sessions
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    [[maybe_unused]] const int priority = nice(lowerPriority);
    umask(S_IRWXG | S_IRWXO);  // only the user can read the files that pages send him
    signal(SIGXFSZ, SIG_IGN);  // a file that grows too large fails, and doesn't end the process
}

}  // namespace

int main(int argc, char** argv)
{
    LimitHarm();

    CClient client;
    PrepareEngine(std::any_of(argv, argv + argc, [](const char* given) { return std::string_view(given) == TRUSTED; }));
    QGuiApplication application(argc, argv);
    QGuiApplication::setQuitOnLastWindowClosed(false);

    QClipboard* const clipboard = QGuiApplication::clipboard();
    QObject::connect(clipboard, &QClipboard::dataChanged, [&] {
        if (clipboard->mimeData()->hasText())
            client.Tell(0, EngineReport::Copied, clipboard->text().left(CClient::MOST_LETTERS));
    });
    QSocketNotifier calls(client.GetInput(), QSocketNotifier::Read);
    QObject::connect(&calls, &QSocketNotifier::activated, [&] { client.Hear(); });
    ShowFirstPage(client);
    return application.exec();
}
