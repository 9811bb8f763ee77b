// velPageTrial: lays out and paints a web page, for which Qt can need for ever. It ends with 0 if that took little.
#include "platform/core/FreedMemory.h"
#include "platform/web/internal/TextPage.h"

#include <QDataStream>
#include <iostream>
#include <sys/resource.h>
#include <unistd.h>

namespace {

#ifdef WATCHES_FREED_MEMORY  // the sanitizers are slow, and reserve all addresses
constexpr rlim_t MOST_SECONDS = 10, MOST_BYTES = RLIM_INFINITY;
#else
constexpr rlim_t MOST_SECONDS = 2;  // of the processor's time; the client will be blocked as long
constexpr rlim_t MOST_BYTES = 512 << 20;
#endif

}  // namespace

// The arguments are the font's face and size, the client's style sheet, and the width.
int main(int, char** arguments)
{
    const rlimit time{MOST_SECONDS, MOST_SECONDS}, memory{MOST_BYTES, MOST_BYTES};
    setrlimit(RLIMIT_CPU, &time);
    setrlimit(RLIMIT_DATA, &memory);
    const std::string input(std::istreambuf_iterator<char>(std::cin), {});
    QDataStream stream(QByteArray::fromStdString(input));
    PageSource source;
    stream >> source.html >> source.url >> source.parts;
    CTextPage page(std::move(source));
    page.SetLook(CFont(arguments[1], std::atoi(arguments[2])), Theme(), arguments[3]);
    page.SetWidth(std::atoi(arguments[4]));
    // The user can scroll to any part of the page.
    constexpr int width = 2000, height = 1000;
    CBitmapDC part({width, height});
    for (int top = 0; top < page.GetSize().cy; top += height)
        for (int left = 0; left < page.GetSize().cx; left += width)
            page.Draw(part, {0, 0, width, height}, {left, top});
    _exit(EXIT_SUCCESS);
}
