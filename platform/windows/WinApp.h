#pragma once

#include "platform/windows/CmdTarget.h"

struct Theme;

enum class DisplayKind { Desktop, Offscreen };

// Connects to the display. Only the first call counts. Without a call, whatever first needs a display gets
// DisplayKind::Offscreen, as in tests.
void StartPlatform(DisplayKind display);

// CWinApp: the application, at most one. Windows and the message loop also work without it.
class CWinApp : public CCmdTarget {
public:
    CWinApp();
    ~CWinApp() override;

    // Runs InitInstance, the message loop until PostQuitMessage or the end of the main window, then ExitInstance.
    // Returns the exit code.
    int Run();

    virtual BOOL InitInstance() { return TRUE; }
    virtual int ExitInstance() { return m_exitCode; }
    // OnIdle is called after input and posted messages, at most 20 times a second. While it returns TRUE, it is called
    // again with `count` + 1. With 0 it sends WM_IDLEUPDATECMDUI to all visible windows that take input.
    virtual BOOL OnIdle(LONG count);
    // Offers a queued message to its window, then to that window's parents up to the top level, and to the main window.
    virtual BOOL PreTranslateMessage(MSG* message);

    CWnd* GetMainWnd() const;
    void SetMainWnd(CWnd* window);

private:
    HWND m_hwndMain;
    int m_exitCode = 0;
};

CWinApp* AfxGetApp();   // null when the program has no CWinApp, as in tests
CWnd* AfxGetMainWnd();  // the application's main window, else the active one

// Makes `theme` the current one, sends WM_SYSCOLORCHANGE to every window and repaints all.
void ApplyTheme(const Theme& theme);
