#pragma once

#include "platform/dialogs/DialogIds.h"
#include "platform/windows/Wnd.h"

#include <deque>

// What the user does when the next dialog shows a text: he types into fields, and presses a button.
struct Step {
    CString text;
    int button = IDOK;
    std::map<int, CString> fields = {};
    std::function<void(CWnd&)> before = {};
};

// Takes the steps in their order, from `start` on until all dialogs have gone.
void TakeSteps(const std::function<void()>& start, std::deque<Step> steps);
