#pragma once

class CWnd;

// At most one settings dialog at a time. A command that opens one begins:
//
//     CSingleDBChecker guard;
//     if (!guard.Check(this))
//         return;
class CSingleDBChecker {
public:
    CSingleDBChecker() = default;
    CSingleDBChecker(const CSingleDBChecker&) = delete;
    ~CSingleDBChecker();

    // True when no other guard is held and the window, if any, takes input. This one is then held as long as it lives.
    [[nodiscard]] bool Check(const CWnd* window);

    static bool IsAnyHeld() { return s_holder != nullptr; }

private:
    static inline const CSingleDBChecker* s_holder = nullptr;
};
