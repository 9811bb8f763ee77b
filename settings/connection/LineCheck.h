// Checks on a worker thread whether a server can be reached.
#pragma once

#include "platform/core/String.h"
#include "platform/windows/Messaging.h"

#include <thread>

class CLineCheck {
public:
    static constexpr UINT WM_CHECKED = WM_USER + 422;  // carries a LineCheckResult

    // Checks in the background whether `target` can be reached. At the end `window` gets WM_CHECKED.
    void Start(HWND window, cstr target);
    void GiveUp();
    bool IsRunning() const { return m_isRunning; }
    // ends the check with this number; false: the result is of an earlier check, and must be ignored
    bool Take(int run);

private:
    int m_run = 0;
    bool m_isRunning = false;
    std::jthread m_worker;  // declared last, so that the thread ends before the other members are destroyed
};

struct LineCheckResult {
    int run = 0;
    CString text;
};
