#include "modules/common/SingleDBChecker.h"

#include "platform/windows/Question.h"
#include "platform/windows/Wnd.h"

CSingleDBChecker::~CSingleDBChecker()
{
    if (m_isHeld)
        Release();
}

bool CSingleDBChecker::Check(const CWnd* window)
{
    const CWnd* topLevel = window ? window->GetTopLevelWindow() : nullptr;
    if (!IsAnyHeld() && (!topLevel || topLevel->IsWindowEnabled())) {
        AddRef();
        m_isHeld = true;
    } else if (CWnd* open = CWnd::GetInnermostModal()) {
        AskForAnswer(*open);  // shows the open dialog, which may lie behind another main window
    }
    return m_isHeld;
}
