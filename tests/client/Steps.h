#pragma once

#include "platform/dialogs/DialogIds.h"
#include "platform/windows/Wnd.h"

#include <deque>

// Step: what the user does when the next dialog shows `text`. He types into fields, and presses a button.
struct Step {
    CString text;
    int button = IDOK;
    std::map<int, CString> fields = {};
    std::function<void(CWnd&)> before = {};
};

// Calls `start` and takes the steps in their order, until all dialogs have gone.
void TakeSteps(const std::function<void()>& start, std::deque<Step> steps);
