#include "modules/common/SingleDBChecker.h"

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
    }
    return m_isHeld;
}
