/*
 * A thread sleeps in poll until inotify reports a change or the destructor writes to the eventfd.
 * After a change it lets others gather for 100 ms, discards the events, watches the tree again and
 * calls `onChange` once.
 */
#include "platform/settings/FolderWatch.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <sys/inotify.h>
#include <unistd.h>

namespace fs = std::filesystem;

CFolderWatch::CFolderWatch(const Path& folder, std::function<void()> onChange)
    : m_folder(folder)
    , m_onChange(std::move(onChange))
    , m_changes(inotify_init1(IN_CLOEXEC | IN_NONBLOCK))
    , m_wakeUp(eventfd(0, EFD_CLOEXEC))
{
    if (m_changes < 0 || m_wakeUp < 0)
        return;
    WatchTree();
    m_thread = std::jthread([this](std::stop_token stop) { Run(stop); });
}

CFolderWatch::~CFolderWatch()
{
    // Without a thread, request_stop returns false. The thread must have ended before the
    // descriptors it polls are closed.
    if (m_thread.request_stop()) {
        eventfd_write(m_wakeUp, 1);
        m_thread.join();
    }
    close(m_changes);
    close(m_wakeUp);
}

void CFolderWatch::WatchTree() const
{
    constexpr auto events = IN_CREATE | IN_DELETE | IN_MOVE | IN_CLOSE_WRITE | IN_ONLYDIR;
    inotify_add_watch(m_changes, m_folder.c_str(), events);
    std::error_code failure;
    // IN_ONLYDIR makes the call fail for plain files, so entries needn't be sorted first. Watching
    // a folder twice adds no second watch.
    for (fs::recursive_directory_iterator entry(m_folder, failure), end; entry != end; entry.increment(failure))
        inotify_add_watch(m_changes, entry->path().c_str(), events | IN_DONT_FOLLOW);
}

void CFolderWatch::Run(const std::stop_token& stop) const
{
    constexpr int BURST_MS = 100;
    pollfd sources[] = {{m_wakeUp, POLLIN}, {m_changes, POLLIN}};
    while (!stop.stop_requested()) {
        // The second poll listens to the wake-up alone: it sleeps through the burst, yet ends at
        // once when the watch does.
        if (poll(sources, 2, -1) <= 0 || poll(sources, 1, BURST_MS) > 0)
            continue;
        for (char events[4096]; read(m_changes, events, sizeof events) > 0;) {
        }
        WatchTree();  // also watches the folders that have just been made
        m_onChange();
    }
}
