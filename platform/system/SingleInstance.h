#pragma once

#include "platform/core/String.h"

#include <functional>
#include <thread>

// Lets one client run for each user and data folder; a further one hands its words to the first and ends.
class CSingleInstance {
public:
    CSingleInstance();  // claims the name; the system frees it when the process ends, also by a crash
    CSingleInstance(const CSingleInstance&) = delete;
    ~CSingleInstance();

    bool IsFirst() const { return m_isFirst; }

    // The first: `received` runs on the main thread, also for what was sent before this call.
    void Listen(std::function<void(cstr text)> received);
    // A further one; false when the first cannot be reached.
    bool SendToFirst(cstr text) const;

private:
    CString m_name;
    int m_socket;
    bool m_isFirst = true;
    std::shared_ptr<std::function<void(cstr)>> m_received;  // a posted text looks whether it is still there
    std::jthread m_listener;
};
