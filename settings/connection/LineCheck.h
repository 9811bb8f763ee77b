// Whether a server can be reached, checked on a worker.
#pragma once

#include "platform/core/String.h"
#include "platform/windows/Messaging.h"

#include <thread>

class CLineCheck {
public:
    static constexpr UINT WM_CHECKED = WM_USER + 422;  // carries a LineCheckResult

    // A result of an earlier check, also of one that was given up, is not this one's.
    void Start(HWND window, cstr target);
    void GiveUp();
    bool IsRunning() const { return m_isRunning; }
    bool Take(int run);  // false: `run` is not the check that runs now

private:
    int m_run = 0;
    bool m_isRunning = false;
    std::jthread m_worker;  // declared last, so that it stops before the rest goes
};

struct LineCheckResult {
    int run = 0;
    CString text;
};
