#include "platform/drawing/internal/QtBridge.h"

#include "platform/drawing/DrawingConstants.h"

#include <QApplication>
#include <clocale>
#include <sys/mman.h>
#include <unistd.h>

namespace {

// OffscreenPlatformName returns the name by which Qt runs without a display. Qt reads the size of its imaginary screen
// from a file, which here lies in memory.
std::string OffscreenPlatformName()
{
    constexpr std::string_view screens =
        R"({"windowFrameMargins": false, "screens": [{"name": "offscreen", "x": 0, "y": 0,
        "width": 1920, "height": 1080, "logicalDpi": 96, "logicalBaseDpi": 96, "dpr": 1}]})";
    const int file = memfd_create("screens", MFD_CLOEXEC);
    if (file < 0 || write(file, screens.data(), screens.size()) < 0)
        return "offscreen";
    return fmt::format("offscreen:configfile=/proc/self/fd/{}", file);
}

}  // namespace

#ifdef __SANITIZE_ADDRESS__
// Memory leaks that the leak checker must ignore: they are faults of the font library and of the desktop's bus library.
extern "C" __attribute__((visibility("default"))) const char* __lsan_default_suppressions()
{
    return "leak:libfontconfig\nleak:libdbus-1";
}
#endif

void EnsureQtApplication(bool offscreen)
{
    if (QCoreApplication::instance())
        return;

    // draws web views without the graphics card; otherwise each repaint of a frame with one is slow
    qputenv("QT_QUICK_BACKEND", "software");

    static std::string program = program_invocation_short_name;
    static std::string option = "-platform";
    // "xcb" means X11. It is used even under Wayland, which knows neither absolute positions nor grabs.
    static std::string platform = offscreen ? OffscreenPlatformName() : "xcb";
    static char* arguments[] = {program.data(), option.data(), platform.data(), nullptr};
    static int argumentCount = 3;
    static auto* const application = new QApplication(argumentCount, arguments);
    application->setQuitOnLastWindowClosed(false);
    // Qt has just taken the user's locale, in which a comma may stand for the decimal point: files and peers need the
    // point
    std::setlocale(LC_NUMERIC, "C");
}

bool IsOffscreen()
{
    return QGuiApplication::platformName() == "offscreen";
}

int RegionKind(const QRegion& region)
{
    if (region.isEmpty())
        return NULLREGION;
    return region.rectCount() == 1 ? SIMPLEREGION : COMPLEXREGION;
}

QRegion CombineRegions(const QRegion& first, const QRegion& second, int mode)
{
    switch (mode) {
    case RGN_AND: return first & second;
    case RGN_OR: return first | second;
    case RGN_XOR: return first ^ second;
    case RGN_DIFF: return first - second;
    default: return first;
    }
}
