#pragma once

#include "platform/windows/CmdTarget.h"

struct Theme;

enum class Display { Desktop, Offscreen };

// Connects to the display; the first call decides. Whatever needs a display before that gets Offscreen,
// so tests need not call it.
void StartPlatform(Display display);

// The application: at most one. Windows and the loop also work without.
class CWinApp : public CCmdTarget {
public:
    CWinApp();
    ~CWinApp() override;

    // InitInstance, the loop until PostQuitMessage or the end of the main window, ExitInstance. Answers the exit code.
    int Run();

    virtual BOOL InitInstance() { return TRUE; }
    virtual int ExitInstance() { return m_exitCode; }
    // Called after input and posted messages, at most 20 times a second, and again (count + 1) while it answers TRUE.
    // Count 0 sends WM_IDLEUPDATECMDUI to all visible windows that take input.
    virtual BOOL OnIdle(LONG count);
    // Offers a queued message to its window, that window's parents up to the top level, and the main window.
    virtual BOOL PreTranslateMessage(MSG* message);

    CWnd* GetMainWnd() const;
    void SetMainWnd(CWnd* window);

private:
    HWND m_hwndMain;
    int m_exitCode = 0;
};

CWinApp* AfxGetApp();   // may be null
CWnd* AfxGetMainWnd();  // the application's main window, else the active one

// Makes it the current theme, sends WM_SYSCOLORCHANGE to every window and repaints all.
void ApplyTheme(const Theme& theme);
