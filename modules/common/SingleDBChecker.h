#pragma once

#include "platform/windows/Wnd.h"

// At most one settings dialog at a time. AskAlone below is the short way for a command that opens one.
class CSingleDBChecker {
public:
    CSingleDBChecker() = default;
    CSingleDBChecker(const CSingleDBChecker&) = delete;
    ~CSingleDBChecker();

    // True when no other guard is held and the window, if any, takes input. This one is then held as long as it lives.
    // Otherwise the open dialog comes to the front.
    [[nodiscard]] bool Check(const CWnd* window);

    // Call these for a window that is a modal state without a loop of its own, such as the print preview. They come in
    // pairs.
    static void AddRef() { ++s_count; }
    static void Release() { --s_count; }

    static bool IsAnyHeld() { return s_count > 0; }

private:
    static inline int s_count = 0;
    bool m_isHeld = false;
};

// Runs `ask` as the one settings dialog of the moment, about `window`. The answer is empty when another is open, and
// when the window did not outlive the question: the session may have ended, or the program is on its way out.
//
//     if (const auto name = AskAlone(*this, [&] { return AskTabName(this, oldName, taken); }))
//         Rename(*name);
template <class Ask>
auto AskAlone(const CWnd& window, Ask ask) -> decltype(ask())
{
    CSingleDBChecker guard;
    if (!guard.Check(&window))
        return {};
    const HWND hwnd = window.m_hWnd;
    auto answer = ask();
    return IsWindow(hwnd) ? std::move(answer) : decltype(answer){};
}
