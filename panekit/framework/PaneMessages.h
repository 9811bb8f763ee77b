// Messages between main frame, page view, pane frames and pane windows. They are always sent, never posted.
#pragma once

#include "app/commands/PaneCommands.h"
#include "platform/core/String.h"
#include "platform/windows/Messaging.h"

class CListID;
class CWnd;

// wParam: const char*, an ID such as "2330.TW", which may be followed by "|" and a symbol list
constexpr UINT WM_SHOW_SYMBOL = WM_USER + 513;
// wParam: const CListID*; lParam: const char*, parameters of the window type, or null
constexpr UINT WM_SHOW_LIST = WM_USER + 514;
constexpr UINT WM_REFRESH_PANE = WM_USER + 517;
// Sent when drawings have changed. wParam: const char*, the symbol to which they belong; lParam: the window that has
// sent the message, or 0.
constexpr UINT WM_DRAWINGS_CHANGED = WM_USER + 519;
constexpr UINT WM_FORCE_SYMBOL = WM_USER + 520;  // like WM_SHOW_SYMBOL, but a locked pane shows the symbol, too
constexpr UINT WM_LAY_OUT_PANE = WM_USER + 524;
// Offers a symbol to all panes of a page; those that follow the order bar show it. wParam: const char*, the symbol;
// lParam: a SymbolChange::By.
constexpr UINT WM_SYMBOL_TO_ALL_PANES = WM_USER + 525;
// Asks which tabs hold what the user would lose with them, such as a payment at his bank. wParam: std::set<int>*, which
// gets their numbers.
constexpr UINT WM_ASK_USED_TABS = WM_USER + 527;

// SendSymbol and SendList return true if the window has accepted the symbol or list.
bool SendSymbol(const CWnd& window, cstr symbol, UINT message = WM_SHOW_SYMBOL);
bool SendList(const CWnd& window, const CListID& list, cstr extra = {});
