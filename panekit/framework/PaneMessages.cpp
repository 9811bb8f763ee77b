/*
 * Packs symbols and lists into the two parameters of a window message, and unpacks a symbol change
 * again. The sending functions wait for the receiver, so their local copies live as long as it
 * needs them.
 */
#include "panekit/framework/PaneMessages.h"

#include "modules/lists/ListID.h"
#include "panekit/framework/SymbolMessages.h"
#include "platform/windows/Wnd.h"

// SendSymbol and SendList copy the text first, because it often lies in settings that the receiver changes.

bool SendSymbol(const CWnd& window, cstr symbol, UINT message)
{
    const CString copy = symbol;
    return window.SendMessage(message, ToParam(copy.c_str())) != 0;
}

bool SendSymbolChange(const CWnd& window, const SymbolChange& change)
{
    const CString copy = change.symbol;
    return window.SendMessage(WM_SYMBOL_TO_ALL_PANES, ToParam(copy.c_str()), static_cast<LPARAM>(change.by)) != 0;
}

SymbolChange ReadSymbolChange(WPARAM symbol, LPARAM by)
{
    return {FromParam<const char>(symbol), static_cast<SymbolChange::By>(by)};
}

// An empty `extra` is sent as 0, which CPaneWnd::OnShowList turns back into an empty string.
bool SendList(const CWnd& window, const CListID& list, cstr extra)
{
    const CListID copy = list;
    return window.SendMessage(WM_SHOW_LIST, ToParam(&copy), extra.empty() ? 0 : ToParam(extra.c_str())) != 0;
}
