/*
 * Turns a signal or the desktop's request into a call of the handler from the main loop. A signal
 * writes to an eventfd, whose notifier then posts the same call that commitDataRequest posts. The
 * call takes the handler out of s_handler, so it runs once even if both arrive.
 */
#include "platform/system/SessionEnd.h"

#include "platform/drawing/internal/QtBridge.h"
#include "platform/windows/Messaging.h"

#include <QGuiApplication>
#include <QSocketNotifier>
#include <csignal>
#include <sys/eventfd.h>

namespace {

std::function<void()> s_handler;
int s_signalled = -1;  // descriptor by which the signal handler wakes the program; it may do hardly anything else

void PostHandler()
{
    PostCall([] {
        if (const std::function<void()> handler = std::exchange(s_handler, nullptr))
            handler();
    });
}

void StartWatching()
{
    EnsureQtApplication();
    s_signalled = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    auto* const notifier = new QSocketNotifier(s_signalled, QSocketNotifier::Read, qGuiApp);
    QObject::connect(notifier, &QSocketNotifier::activated, [] {
        eventfd_t count = 0;
        // Reading sets the counter back to zero; otherwise the notifier would fire again and
        // again.
        eventfd_read(s_signalled, &count);
        PostHandler();
    });
    QObject::connect(qGuiApp, &QGuiApplication::commitDataRequest, PostHandler);
}

}  // namespace

void OnSessionEnd(std::function<void()> handler)
{
    s_handler = std::move(handler);
    // The descriptor must exist before the signals are caught, because their handler writes to it.
    if (s_signalled < 0)
        StartWatching();

    struct sigaction action {};
    action.sa_handler = [](int) { eventfd_write(s_signalled, 1); };
    action.sa_flags = SA_RESTART | SA_RESETHAND;
    for (const int number : {SIGTERM, SIGINT, SIGHUP})
        sigaction(number, &action, nullptr);
}
