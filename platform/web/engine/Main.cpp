// velWebEngine: a process of the client that runs web pages. They can end it or fill its memory, but not the client's.
#include "platform/web/engine/ScriptPage.h"

#include <QClipboard>
#include <QDir>
#include <QFile>
#include <QGuiApplication>
#include <QMimeData>
#include <QSocketNotifier>
#include <clocale>
#include <csignal>
#include <fcntl.h>
#include <fstream>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

namespace {

void LimitHarm()
{
    // In a session of its own the process gets one share of the processor, however many workers its pages start.
    setsid();
    std::ignore = nice(5);  // a lower priority, where the system gives no shares to sessions
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    setlocale(LC_ALL, "");
    if (MB_CUR_MAX == 1)  // without Unicode, a page ends when it is given a file with a Chinese name
        setenv("LC_ALL", "C.UTF-8", true);
    umask(S_IRWXG | S_IRWXO);  // only the user can read the files that pages send him
    signal(SIGXFSZ, SIG_IGN);  // a file that grows too large fails, and doesn't end the process
    rlimit files{};  // this process ends, with all pages, when one of them takes the last file that it may open
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

// Ends the pages that have filled this process, by their time in the kernel. Of several the one used last stays: to get
// data takes such time, too, and a stranger could end the user's bank. isShort: memory is short, and any may be why.
void EndSendingPages(bool isFilled, bool isShort)
{
    // How long each process has worked for itself and in the kernel, and what it has sent lately. All in 10 ms.
    static std::map<pid_t, std::array<long, 3>> pages;
    std::set<pid_t> senders;
    for (const QString& name : QDir("/proc").entryList({"[1-9]*"})) {
        const pid_t process = name.toInt();
        QFile file("/proc/" + name + "/stat");
        if (process == getpid() || getsid(process) != getpid() || !file.open(QIODevice::ReadOnly))
            continue;
        const QList<QByteArray> times = file.readAll().split(' ');
        auto& [own, kernel, lately] = pages[process];
        const long ownNow = times.value(13).toLong(), kernelNow = times.value(14).toLong();
        // Time of its own counts for one processor at most: busy workers would hide what a page sends.
        lately = std::max(0L, lately * 9 / 10 + 4 * (kernelNow - std::exchange(kernel, kernelNow))
                                  - std::min(ownNow - std::exchange(own, ownNow), 100L));
        int rank = 0;  // by which the system chooses what to end first; 300 for a page, 0 for what starts all pages
        std::ifstream(("/proc/" + name + "/oom_score_adj").toStdString()) >> rank;
        if (isFilled && rank == 300 && (isShort || lately > 60))
            senders.insert(process);
    }
    std::map<pid_t, std::time_t> uses = s_lastUses.Get();
    if (senders.size() > 1)
        senders.erase(std::ranges::max_element(senders, {}, [&](pid_t process) { return uses[process]; }));
    for (const pid_t process : senders)
        kill(process, SIGKILL);
}

// Ends the pages, and this process with them, before they fill the machine's memory: no order would leave. Their own
// limits don't bound what waits for them outside. So a page that sends much is ended early, and by itself.
void WatchMemory()
{
    const long much = (512 << 20) / getpagesize();  // more memory pages, within minutes
    std::string name, unit;
    long size = 0, own = 0, usual = 0;  // `usual` follows `own`, this process's memory, as slowly
    int turn = 0;
    for (long all = 1, left = 1; left > all / 16; std::this_thread::sleep_for(std::chrono::milliseconds(50))) {
        std::ifstream("/proc/meminfo") >> name >> all >> unit >> name >> left >> unit >> name >> left;
        if (++turn % 20 != 0)  // once a second
            continue;
        std::ifstream("/proc/self/statm") >> size >> own;
        const bool isFilled = own - usual > much;
        usual += (own - usual) / (isFilled ? 1 : 500);
        EndSendingPages(isFilled, left < all / 4);
    }
    kill(0, SIGKILL);
}

// Keeps a standard stream from the processes of the pages, which would inherit it and could speak to the client.
void TakeOver(FILE* stream, QFile& file, QIODevice::OpenMode mode)
{
    const int own = fcntl(fileno(stream), F_DUPFD_CLOEXEC, STDERR_FILENO + 1);
    if (!file.open(own, mode | QIODevice::Unbuffered) || !freopen("/dev/null", "r+", stream))
        _exit(EXIT_FAILURE);
}

}  // namespace

int main(int argc, char** argv)
{
    LimitHarm();
    const bool isTrusted = std::string_view(argv[argc - 1]) == TRUSTED;
    if (!isTrusted)
        std::thread(WatchMemory).detach();

    QFile input, output;
    TakeOver(stdin, input, QIODevice::ReadOnly);
    TakeOver(stdout, output, QIODevice::WriteOnly);
    PrepareEngine(isTrusted, output);
    QGuiApplication application(argc, argv);
    QGuiApplication::setQuitOnLastWindowClosed(false);

    QClipboard* const clipboard = QGuiApplication::clipboard();
    QObject::connect(clipboard, &QClipboard::dataChanged, [&] {
        if (clipboard->mimeData()->hasText())
            WriteMessage(output, 0, EngineReport::Copied, clipboard->text().left(MOST_LETTERS));
    });
    QSocketNotifier calls(input.handle(), QSocketNotifier::Read);
    QObject::connect(&calls, &QSocketNotifier::activated, [&] {
        QDataStream stream(&input);
        const auto [message] = Read<QByteArray>(stream);
        if (stream.status() != QDataStream::Ok)  // the client has ended
            _exit(EXIT_SUCCESS);
        QDataStream values(message);
        const auto [page, call] = Read<int, EngineCall>(values);
        ServeClient(page, call, values);
    });
    ShowFirstPage();
    return application.exec();
}
