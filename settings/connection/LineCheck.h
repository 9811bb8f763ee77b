// Checks on a worker thread whether a server can be reached.
#pragma once

#include "platform/core/String.h"
#include "platform/windows/Messaging.h"

#include <thread>

class CLineCheck {
public:
    static constexpr UINT WM_CHECKED = WM_USER + 422;  // carries a LineCheckResult

    // Starts a check. Results of earlier checks may still arrive: Take tells whether a result belongs to this one.
    void Start(HWND window, cstr target);
    void GiveUp();
    bool IsRunning() const { return m_isRunning; }
    bool Take(int run);  // true if `run` is the latest check, which then counts as ended

private:
    int m_run = 0;
    bool m_isRunning = false;
    std::jthread m_worker;  // declared last, so that the thread ends before the other members are destroyed
};

struct LineCheckResult {
    int run = 0;
    CString text;
};
