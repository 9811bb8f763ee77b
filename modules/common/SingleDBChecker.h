#pragma once

#include "platform/windows/Wnd.h"

// Makes sure that only one settings dialog is open at a time. A command that opens a dialog should call AskAlone
// instead.
class CSingleDBChecker {
public:
    CSingleDBChecker() = default;
    CSingleDBChecker(const CSingleDBChecker&) = delete;
    ~CSingleDBChecker();

    // Call Check before opening a dialog. True when no settings dialog is open and `window`, if given, accepts input:
    // no other dialog can then open until this object is destroyed. False: the dialog already open comes to the front.
    [[nodiscard]] bool Check(const CWnd* window);

    // AddRef keeps all settings dialogs from opening until Release is called. The print preview uses it, for example.
    static void AddRef() { ++s_count; }
    static void Release() { --s_count; }

    static bool IsAnyHeld() { return s_count > 0; }

private:
    static inline int s_count = 0;
    bool m_isHeld = false;
};

// Opens a settings dialog for `window` by calling `ask`, unless another one is open. The result is empty if another was
// open, or if `window` was destroyed meanwhile, as at a logout or the end of the program.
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
