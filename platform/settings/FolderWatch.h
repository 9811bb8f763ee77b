#pragma once

#include "platform/core/Files.h"

#include <functional>
#include <thread>

// Reports that files in a folder, or below it, were made, changed, renamed or removed.
class CFolderWatch {
public:
    // `onChange` runs on the watch's own thread, once for many changes in a row. It should only post a message.
    CFolderWatch(const Path& folder, std::function<void()> onChange);
    ~CFolderWatch();

private:
    void WatchTree() const;
    void Run(const std::stop_token& stop) const;

    Path m_folder;
    std::function<void()> m_onChange;
    int m_changes;  // descriptor from which the changes in the folder are read
    int m_wakeUp;   // descriptor that wakes the thread when the watch ends
    std::jthread m_thread;
};
