// velPageTrial: a program that reads and lays out a web page as the client would. It ends with 0 if this took little
// time and memory: Qt can be busy with a page for minutes, or forever.
#include "platform/core/FreedMemory.h"
#include "platform/drawing/internal/QtBridge.h"
#include "platform/web/internal/TextPage.h"

#include <QDataStream>
#include <QFile>
#include <csignal>
#include <sys/resource.h>
#include <sys/time.h>
#include <unistd.h>

namespace {

#ifdef WATCHES_FREED_MEMORY  // the sanitizers are slow, and reserve all addresses
constexpr int MOST_SECONDS = 5;
constexpr rlim_t MOST_BYTES = RLIM_INFINITY;
#else
constexpr int MOST_SECONDS = 1;  // of the processor's time; the client will be blocked as long
constexpr rlim_t MOST_BYTES = 1 << 30;
#endif

void LimitTimeAndMemory()
{
    std::signal(SIGPROF, [](int) { _exit(EXIT_FAILURE); });
    const itimerval time{.it_value = {.tv_sec = MOST_SECONDS}};
    setitimer(ITIMER_PROF, &time, nullptr);
    const rlimit memory{MOST_BYTES, MOST_BYTES};
    setrlimit(RLIMIT_DATA, &memory);
}

PageSource ReadSource()
{
    QFile file;
    QByteArrayList texts;
    if (file.open(stdin, QIODevice::ReadOnly)) {
        QDataStream input(file.readAll());
        input >> texts;
    }
    PageSource source{texts.takeFirst().toStdString(), texts.takeFirst().toStdString()};
    for (; !texts.isEmpty(); texts.remove(0, 2))
        source.parts[texts[0].toStdString()] = texts[1].toStdString();
    return source;
}

}  // namespace

// The arguments are the font's face and size, the client's style sheet, and the width.
int main(int, char** arguments)
{
    EnsureQtApplication();
    LimitTimeAndMemory();
    CTextPage page(ReadSource());
    page.SetLook(CFont(arguments[1], std::atoi(arguments[2])), Theme(), arguments[3]);
    page.SetWidth(std::atoi(arguments[4]));
    page.GetSize();  // Qt lays out the end of a long page only when it is asked for the size
    _exit(EXIT_SUCCESS);
}
