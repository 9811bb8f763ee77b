// velPageTrial: a program that reads, lays out and paints a web page as the client would. It ends with 0 if this took
// little time and memory: Qt can be busy with a page for minutes, or forever.
#include "platform/core/FreedMemory.h"
#include "platform/drawing/internal/QtBridge.h"
#include "platform/web/internal/TextPage.h"

#include <QDataStream>
#include <QFile>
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

// Ends the program by SIGPROF unless it ends, or calls this again, in time.
void LimitTime()
{
    const itimerval time{.it_value = {.tv_sec = MOST_SECONDS}};
    setitimer(ITIMER_PROF, &time, nullptr);
}

// PaintAll paints the whole page, since the user can scroll to any part of it. Pictures are decoded only here if the
// page states their size.
void PaintAll(const CTextPage& page, CSize size)
{
    constexpr int width = 2000, height = 1000;
    CBitmapDC part({width, height});
    for (int top = 0; top < size.cy; top += height)
        for (int left = 0; left < size.cx; left += width)
            page.Draw(part, {0, 0, width, height}, {left, top});
}

}  // namespace

// The arguments are the font's face and size, the client's style sheet, and the width.
int main(int, char** arguments)
{
    EnsureQtApplication();
    const rlimit memory{MOST_BYTES, MOST_BYTES};
    setrlimit(RLIMIT_DATA, &memory);
    LimitTime();
    QFile input;
    if (!input.open(stdin, QIODevice::ReadOnly))
        return EXIT_FAILURE;
    QDataStream stream(input.readAll());
    PageSource source;
    stream >> source.html >> source.url >> source.parts;
    CTextPage page(std::move(source));
    page.SetLook(CFont(arguments[1], std::atoi(arguments[2])), Theme(), arguments[3]);
    page.SetWidth(std::atoi(arguments[4]));
    const CSize size = page.GetSize();  // Qt lays out the end of a long page only when it is asked for the size
    LimitTime();
    PaintAll(page, size);
    _exit(EXIT_SUCCESS);
}
