#include "platform/windows/WinApp.h"

#include "platform/core/Encoding.h"
#include "platform/core/ScopeExit.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/internal/Loop.h"
#include "platform/windows/internal/Painting.h"

#include <cstdlib>

namespace {

CWinApp* s_application = nullptr;

// UnfinishedRun: lets the program save and log out as always when Qt calls exit() inside the message loop. Qt does so
// when the desktop's server is gone, for example after the user has left the desktop. Objects of the main thread are
// destroyed before static ones, so the program is still whole then.
struct UnfinishedRun {
    CWinApp* application = nullptr;

    ~UnfinishedRun()
    {
        if (!application)
            return;
        ServeQtNoMore();
        std::exchange(application, nullptr)->ExitInstance();
        std::_Exit(EXIT_FAILURE);
    }
};

thread_local UnfinishedRun t_unfinished;

}  // namespace

void StartPlatform(DisplayKind display)
{
    EnsureQtApplication(display == DisplayKind::Offscreen);
}

CWinApp::CWinApp()
{
    s_application = this;
}

CWinApp::~CWinApp()
{
    if (s_application == this)
        s_application = nullptr;
}

int CWinApp::Run()
{
    if (InitInstance()) {
        // The first conversion makes the thread's text converters. They must exist before t_unfinished, so that they
        // are destroyed after it.
        std::ignore = ToBig5(FromBig5(""));
        const ScopedValue<CWinApp*> unfinished(t_unfinished.application, this);
        RunLoopUntil([this] { return m_hwndMain && !IsWindow(m_hwndMain); });
    }
    m_exitCode = TakeExitCode();
    return ExitInstance();
}

BOOL CWinApp::OnIdle(LONG count)
{
    return count == 0 && DoDefaultIdleWork();
}

BOOL CWinApp::PreTranslateMessage(MSG* message)
{
    const NodePtr target = WindowNode::Find(message->hwnd);
    const bool reachesMain = target && target->Root().hwnd == m_hwndMain;
    if (OfferToParents(*message))
        return TRUE;
    CWnd* const main = reachesMain ? nullptr : GetMainWnd();
    return main && main->PreTranslateMessage(message);
}

CWnd* CWinApp::GetMainWnd() const
{
    return CWnd::FromHandle(m_hwndMain);
}

void CWinApp::SetMainWnd(CWnd* window)
{
    m_hwndMain = HandleOf(window);
}

CWinApp* AfxGetApp()
{
    return s_application;
}

CWnd* AfxGetMainWnd()
{
    CWnd* const main = s_application ? s_application->GetMainWnd() : nullptr;
    return main ? main : CWnd::GetActiveWindow();
}

void ApplyTheme(const Theme& theme)
{
    SetTheme(theme);
    for (const NodePtr& topLevel : std::vector(WindowNode::TopLevels())) {
        topLevel->ForTree([](WindowNode& node) { node.Send(WM_SYSCOLORCHANGE); });
        InvalidateTree(*topLevel);
    }
}
