#include "panekit/framework/PaneMessages.h"

#include "modules/lists/ListID.h"
#include "platform/windows/Wnd.h"

// SendSymbol and SendList send copies: the text often lies in settings that the receiver changes.

bool SendSymbol(const CWnd& window, cstr symbol, UINT message)
{
    const CString copy = symbol;
    return window.SendMessage(message, ToParam(copy.c_str())) != 0;
}

bool SendList(const CWnd& window, const CListID& list, cstr extra)
{
    const CListID copy = list;
    return window.SendMessage(WM_SHOW_LIST, ToParam(&copy), extra.empty() ? 0 : ToParam(extra.c_str())) != 0;
}
