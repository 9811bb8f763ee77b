#include "modules/common/SingleDBChecker.h"

#include "platform/windows/Wnd.h"

CSingleDBChecker::~CSingleDBChecker()
{
    if (s_holder == this)
        s_holder = nullptr;
}

bool CSingleDBChecker::Check(const CWnd* window)
{
    const CWnd* topLevel = window ? window->GetTopLevelWindow() : nullptr;
    if (!s_holder && (!topLevel || topLevel->IsWindowEnabled()))
        s_holder = this;
    return s_holder == this;
}
