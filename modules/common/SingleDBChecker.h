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

    // For a window that is a modal state without a loop of its own, such as the print preview. They come in pairs.
    static void AddRef() { ++s_count; }
    static void Release() { --s_count; }

    static bool IsAnyHeld() { return s_count > 0; }

private:
    static inline int s_count = 0;
    bool m_isHeld = false;
};
